/** What a member of the staff sees at work: their own figures, and the orders that wait at the counter. */
import { inYuan } from '../../billing/money/amounts'
import type { Call, Paging } from '../../core/call'
import { timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { promotions } from '../../loyalty/invites/tables'
import { knownToShop, orderText } from '../../sales/orders/in-words'
import { shopStatusOf } from '../../sales/orders/status'
import { orders } from '../../sales/orders/tables'
import { figuresOf } from './figures'
import { staffRecord } from './record'

const RECENT = 10

export function showDesk(call: Call<object, 'staff'>) {
  const { store, staff: person } = call
  const record = staffRecord(call, person)
  return {
    staff: record,
    stats: figuresOf(store, person),
    promo_code: { promo_code: record.promo_code, qrcode_url: record.qrcode_url },
    recent_promos: store.all(promotions, { staffId: person.id }, { order: '-at', limit: RECENT }).map(({ id, memberId, isNew, at }) => {
      const member = store.find(members, memberId)
      return { id, nickname: member?.nickname ?? '', avatar: member?.avatar ?? '', created_at: timeText(at), is_new_member: isNew }
    }),
  }
}

/** All of them: a code is looked for among them before it is sent. */
export function listWaitingOrders(call: Call<Paging, 'staff'>) {
  const { store, staffShop: { id: shopId } } = call
  const statusOf = shopStatusOf(store, shopId)
  return call.whole(store.all(orders, { shopId, state: 'booked' }, { order: '-createdAt' }).map(order => ({
    ...statusOf(order),
    id: order.id, order_type: order.type, order_type_name: orderText(store, order), status: 1, order_no: order.number,
    contact_name: store.find(members, order.memberId)?.nickname ?? '', contact_phone: knownToShop(order).phone ?? '',
    booking_date: order.day ?? '', booking_time: order.time ?? '',
    pay_amount: inYuan(order.total - (order.discount ?? 0)), total_amount: inYuan(order.total), created_at: timeText(order.createdAt), verify_code: order.verifyCode,
  })))
}
