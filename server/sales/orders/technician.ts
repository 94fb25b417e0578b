/** Who is to do a service, where its resident chooses somebody: nobody can be with two at once. */
import type { Id } from '../../../src/types/id'
import { products, USUAL_MINUTES } from '../../catalog/products/tables'
import { type Shop, technicians } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import type { Row, Store } from '../../core/store'
import { dayAfter, MINUTE } from '../../core/town-time'
import { members, merchants, staff } from '../../identity/accounts/tables'
import { type Order, orders } from './tables'
import { wayOf } from './ways'

type Wanted = Pick<Order, 'lines' | 'day' | 'time'>

export function technicianOf(call: Call<{ technician_id?: Id }>, shop: Shop, wanted: Wanted): number | undefined {
  const { store, maybeMember } = call
  const id = call.number('technician_id')
  if (!id) return undefined
  const technician = store.first(technicians, { id, shopId: shop.id }) ?? refuse('所选技师不在本店，请重新选择')
  const other = keptNear(store, technician, wanted.day).find(other => other.memberId !== maybeMember?.id && overlap(store, other, wanted))
  return other ? refuse(`${technician.name}${other.time}已有预约，请换个时间或技师`) : id
}

/** One phone books for a family; who books more of a day for nothing would keep others away. */
const MOST_OF_A_DAY = 3

/**
 * What keeps a technician's time free: of each resident what they have booked side by side. Where it overlaps, or is too much, the newest alone, since who books again
 * has changed their mind. Guests are easily invented. A shop books for those who call it, and each of its bookings is another customer's.
 */
function keptNear(store: Store, { id: technicianId, shopId }: Row<typeof technicians>, day: string | undefined): Order[] {
  // Some shops are open past midnight.
  const all = day ? store.all(orders, { shopId, technicianId, state: ['booked', 'done'], day: [dayAfter(day, -1), day, dayAfter(day, 1)] }, { order: 'id' }) : []
  const counted = all.filter(order => order.memberId && order.time && ['inShop', 'atHome'].includes(wayOf(order)) && !store.find(members, order.memberId)?.guestDevice)
  const ofShop = [...store.all(merchants, { shopId }), ...store.all(staff, { shopId, removedAt: null })].map(({ memberId }) => memberId)
  return counted.filter(order => {
    const own = ofShop.includes(order.memberId) ? [] : counted.filter(({ memberId, day }) => memberId === order.memberId && day === order.day)
    const newer = own.filter(({ id }) => id > order.id)
    return order.state === 'booked' && (!newer.length || own.length <= MOST_OF_A_DAY && !newer.some(other => overlap(store, other, order)))
  })
}

/** Whose time somebody else was given may come all the same: "小周师傅19:30另有客人". */
export function clashOf(store: Store, order: Order): string | undefined {
  const { id, memberId, state, day } = order
  const technician = state === 'booked' && day && store.find(technicians, order.technicianId)
  if (!technician) return undefined
  const kept = keptNear(store, technician, day)
  const other = kept.some(one => one.id === id) ? undefined : kept.find(one => one.memberId !== memberId && overlap(store, one, order))
  return other && `${technician.name}${other.time}另有客人`
}

function overlap(store: Store, one: Wanted, other: Wanted): boolean {
  const [[begins, ends], [otherBegins, otherEnds]] = [one, other].map(({ lines, day, time }) => {
    const begins = Date.parse(`${day}T${time}`)
    return [begins, begins + (store.find(products, lines[0]?.productId)?.duration ?? USUAL_MINUTES) * MINUTE]
  })
  return begins < otherEnds && otherBegins < ends
}
