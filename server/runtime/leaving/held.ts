/** What somebody would lose who leaves, or whose shop closes: whoever decides it is told first. */
import { type SQL, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { goodCards } from '../../loyalty/cards/trades'
import { heldCoupon, isUsable } from '../../promotion/coupons/record'
import { claims, coupons } from '../../promotion/coupons/tables'
import { paymentsFor } from '../../sales/orders/paid-for'
import { orders } from '../../sales/orders/tables'

/** All that people hold of a shop, or all that one person holds. */
type Whose = { shopId: ShopId } | { memberId: MemberId }

/** Also those that they sent without a login. */
export const ordersOf = (store: Store, id: MemberId): SQL =>
  sql`(${orders.memberId} = ${id} or ${orders.memberId} is null and ${orders.phone} = ${store.find(members, id)?.phone ?? null})`

export function heldOf(store: Store, whose: Whose): string[] {
  const named = (rows: { shopId?: ShopId | null }[], paid = 0) => {
    const names = 'memberId' in whose ? [...new Set(rows.map(({ shopId }) => store.find(shops, shopId ?? undefined)?.name).filter(Boolean))] : []
    const told = [names.join('、'), paid && `付过¥${yuanWords(paid)}`].filter(Boolean)
    return told.length ? `（${told.join('，')}）` : ''
  }
  const open = store.all(orders, ['memberId' in whose ? ordersOf(store, whose.memberId) : whose, { state: 'booked' }])
  const paid = open.flatMap(order => paymentsFor(store, order)).reduce((sum, { price }) => sum + price, 0)
  const unused = store.all(claims, ['memberId' in whose ? whose : sql`${claims.couponId} in (select ${coupons.id} from ${coupons} where ${coupons.shopId} = ${whose.shopId})`, { usedAt: null }])
    .filter(isUsable).map(claim => ({ shopId: heldCoupon(store, claim)?.shopId }))
  const cards = goodCards(store, whose)
  const money = cards.reduce((sum, { balance }) => sum + balance, 0)
  const uses = cards.reduce((sum, { usesLeft }) => sum + usesLeft, 0)
  const left = [money && `¥${yuanWords(money)}`, uses && `${uses}次`].filter(Boolean).join('和')
  return [
    open.length && `${open.length}个未完成的订单${named(open, paid)}`,
    unused.length && `${unused.length}张没用的券${named(unused)}`,
    cards.length && `${cards.length}张会员卡${named(cards)}${left && `，卡里还有${left}`}`,
  ].filter(part => typeof part === 'string')
}
