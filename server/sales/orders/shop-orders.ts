import { fenToYuan } from '../../../src/shared/format'
import type { MerchantCall, Paging } from '../../core/call'
import { timeText } from '../../core/town-time'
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
  return call.pageOf(orders, { shopId: ownShop.id }, '-createdAt', order => ({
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
}
