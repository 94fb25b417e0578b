/** Whether a product should go, by how it sells beside the others. */
import { products } from '../../../catalog/products/tables'
import type { Question } from '../question'

/** "是不是该下了" wants a yes or no. */
export const DROPS = /要不要|是不是该|该不该|[下撤砍停留]了?[吧吗好呢]|留不留|还.{0,3}不.{0,2}[卖做]|不想[做卖]|干脆|淘汰|保留|去掉/

export function tellDrop({ store, shop, goods, before }: Question): string {
  const shelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: 'sales' })
  const product = (goods ?? before?.goods)?.rows[0] ?? shelf.at(0)
  if (!product) return '店里还没有在售的商品。'
  const place = shelf.findIndex(({ id }) => id === product.id)
  if (place < 0) return `${product.name}已经下架了。`
  const told = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  return place < shelf.length / 3 ? `可以下。${told}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${told}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。`
}
