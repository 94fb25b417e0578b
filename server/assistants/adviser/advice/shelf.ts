/** What to do with something that they sell, by how it sells beside all else on the shelf. */
import type { Product } from '../../../catalog/products/tables'
import { lately } from '../../records/when'
import type { Question } from '../question'
import { soldOn } from '../tables/goods'
import { onShelf } from './usual'

/** "一共卖了21份，近30天11份，在售7款里排第2" */
export function howItSells(asked: Question, { id, sales }: Product): string {
  const shelf = onShelf(asked)
  // findIndex gives -1 for something not on the shelf, so the place becomes 0, which is told below
  // as taken down.
  const place = shelf.findIndex(one => one.id === id) + 1
  const recent = soldOn(asked, lately(30)).get(id) ?? 0
  return `一共卖了${sales}份，近30天${recent}份，${place ? `在售${shelf.length}款里排第${place}` : '已经下架了'}`
}

/** Among the last third. */
export const sellsLittle = (asked: Question, { id }: Product): boolean => {
  const shelf = onShelf(asked)
  // Relies on the shelf being ordered best first. Of 7 things the last 3 count, and a thing alone
  // on the shelf counts too; one that is off the shelf never does.
  return shelf.slice(-Math.ceil(shelf.length / 3)).some(one => one.id === id)
}

export function judgeDrop(asked: Question): string | undefined {
  const product = asked.goods?.rows[0]
  const told = product && `${product.name}${howItSells(asked, product)}。`
  // Without a product told is undefined and is returned as it is, so sellsLittle runs only with a
  // product.
  return told && (sellsLittle(asked, product) ? `可以下。${told}舍不得，就先和卖得最好的搭着卖两周，还不动再点“下架”。` : `先别下，还有比它更该下的。${told}`)
}

export function tellSlow(asked: Question): string {
  const product = asked.goods?.rows[0]
  // Without a product the general advice stands alone.
  const seen = product ? `为什么没有记录。${product.name}${howItSells(asked, product)}。` : ''
  return `${seen}先换张照片，和卖得最好的搭着卖，再发一张只能买它的券。两周还不动，就在“商品管理”里点“下架”。`
}
