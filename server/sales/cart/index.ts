/** The cart of each resident. An order is made of its lines by the phone, shop by shop. */
import { inYuan } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import { type Shop, shops } from '../../catalog/shops/tables'
import { area, del, get, put } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { MOST_PIECES } from '../orders/lines'
import { type CartLine, cartLines } from './tables'

declare module '../../core/calls' { interface Areas { cart: typeof cartAnswers } }
export const cartAnswers = area({
  cartDetail: get(({ store, maybeMember }) => ({
    list: maybeMember ? store.all(cartLines, { memberId: maybeMember.id }).flatMap(line => lineRecord(store, line) ?? []) : [],
  })),
  cartUpdate: put('/:id', changeQuantity),
  // One that is gone already is as it should be.
  cartDelete: del('/:id', call => { call.store.remove(cartLines, ownLine(call)) }),
})

const ownLine = (call: Call) => ({ id: call.pathId(), memberId: call.member.id })

function changeQuantity(call: Call<{ quantity: number }>) {
  const quantity = call.count('数量', 1, MOST_PIECES, 'quantity') ?? refuse('请填写数量')
  if (!call.store.change(cartLines, ownLine(call), { quantity })) refuse('该商品已不在购物车')
}

const whyUnsold = ({ onSale, stock }: Product, shop: Shop) => shop.closed ? '店铺已停业' : !onSale ? '已下架' : stock === 0 ? '卖完了' : undefined

/** What is off sale stays until its owner takes it out; what the town no longer knows is not shown. */
function lineRecord(store: Store, { id, productId, quantity }: CartLine) {
  const product = store.find(products, productId)
  const shop = store.find(shops, product?.shopId)
  return product && shop && {
    id,
    product_id: product.id,
    product_name: product.name,
    product_price: inYuan(product.price),
    quantity,
    cover_image: product.pictures[0] ?? '',
    /** Why it can't be ordered now. */
    obstacle: whyUnsold(product, shop),
    business_id: shop.id,
    business_name: shop.name,
    business_type: shop.type,
  }
}
