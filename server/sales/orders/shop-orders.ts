import { fenToYuan } from '../../../src/shared/format'
import type { MerchantCall, Paging } from '../../core/call'
import { timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { dueOf } from '../purchases/pairs'
import { waitingText } from './in-words'
import { type Order, orders } from './tables'

const states: Record<Order['state'], { status: number; status_str: string }> = {
  booked: { status: 0, status_str: '待核销' },
  done: { status: 1, status_str: '已核销' },
  cancelled: { status: 3, status_str: '已取消' },
}

/** What residents ordered from the shop whose merchant asks, the newest first. */
export function listShopOrders(call: MerchantCall<Paging>) {
  const { store, ownShop } = call
  return call.pageOf(orders, { shopId: ownShop.id }, '-createdAt', order => ({
    id: order.id,
    title: waitingText(store, order),
    ...states[order.state],
    ordernum: order.number,
    linkman: store.find(members, order.memberId)?.nickname ?? '',
    // For as long as the shop needs it: so its customers are promised.
    tel: order.state === 'booked' ? order.phone ?? '' : '',
    create_time_str: timeText(order.createdAt),
    totalprice: fenToYuan(dueOf(order)),
  }))
}
