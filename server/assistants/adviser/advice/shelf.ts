/** What to do with something that they sell, by how it sells beside all else on the shelf. */
import type { Product } from '../../../catalog/products/tables'
import { lately } from '../../records/when'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { soldOn } from '../tables/goods'
import { onShelf } from './usual'

/** "一共卖了21份，近30天11份，在售7款里排第2" */
export function howItSells(asked: Question, { id, sales }: Product): string {
  const shelf = onShelf(asked)
  const place = shelf.findIndex(one => one.id === id) + 1
  const recent = soldOn(asked, lately(30)).get(id) ?? 0
  return `一共卖了${sales}份，近30天${recent}份，${place ? `在售${shelf.length}款里排第${place}` : '已经下架了'}`
}

/** Among the last third. */
export const sellsLittle = (asked: Question, { id }: Product): boolean => {
  const shelf = onShelf(asked)
  return shelf.slice(-Math.ceil(shelf.length / 3)).some(one => one.id === id)
}

function judgeDrop(asked: Question): string | undefined {
  const product = asked.goods?.rows[0]
  const told = product && `${product.name}${howItSells(asked, product)}。`
  return told && (sellsLittle(asked, product) ? `可以下。${told}舍不得，就先和卖得最好的搭着卖两周，还不动再点“下架”。` : `先别下，还有比它更该下的。${told}`)
}

function tellSlow(asked: Question): string {
  const product = asked.goods?.rows[0]
  const seen = product ? `为什么没有记录。${product.name}${howItSells(asked, product)}。` : ''
  return `${seen}先换张照片，和卖得最好的搭着卖，再发一张只能买它的券。两周还不动，就在“商品管理”里点“下架”。`
}

/** By the questions that name them. */
export const ofShelf = {
  这款卖不动怎么办: tellSlow, 商品名怎么没人买: tellSlow, 这款要不要下架: judgeDrop,
  哪款该砍掉: '{卖得最少的三款商品}先点“下架”，舍不得以后再上。',
  哪款该主推: '推{招牌}：卖得最好，客人熟，你也做得顺手。',
  '菜单只留几样，留哪几样': '{卖得最好的五款商品}留这几样，客人熟，你也做得顺手。',
  '才上几天没人买，要不要撤': '先别下：才几天，看不出来。放到菜单第一位，拍张照发到社区，老客来了送一小口尝；两周还没人点第二次，再在“商品管理”里点“下架”。',
} satisfies Record<string, Telling>
