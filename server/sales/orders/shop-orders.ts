import { gte } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import type { ShopId } from '../../../src/types/numbers'
import type { MerchantCall, Paging } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, startOf, timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { knownToShop, orderText } from './in-words'
import { dueOf } from './paid-for'
import { shopStatusOf } from './status'
import { type Order, orders } from './tables'

const states: Record<Order['state'], number> = { booked: 0, done: 1, cancelled: 3 }

/** What residents ordered from the shop whose merchant asks, the newest first. */
export function listShopOrders(call: MerchantCall<Paging>) {
  const { store, ownShop } = call
  const statusOf = shopStatusOf(store, ownShop.id)
  const page = call.pageOf(orders, { shopId: ownShop.id }, '-createdAt', order => ({
    ...statusOf(order),
    id: order.id,
    title: orderText(store, order),
    status: states[order.state],
    ordernum: order.number,
    linkman: store.find(members, order.memberId)?.nickname ?? '',
    tel: knownToShop(order).phone ?? '',
    create_time_str: timeText(order.createdAt),
    totalprice: fenToYuan(dueOf(order)),
  }))
  return { ...page, stats: todays(store, ownShop.id) }
}

/** Nobody pays for what was cancelled. */
function todays(store: Store, shopId: ShopId) {
  const placed = store.all(orders, [{ shopId }, gte(orders.createdAt, startOf(dayOf()))])
  return { todayCount: placed.length, todayAmount: fenToYuan(placed.reduce((sum, order) => order.state === 'cancelled' ? sum : sum + dueOf(order), 0)) }
}
