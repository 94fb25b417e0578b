/** Who is to do a service, where its resident chooses somebody: nobody can be with two at once. */
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { products, USUAL_MINUTES } from '../../catalog/products/tables'
import { type Shop, technicians } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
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
  const other = bookingsNear(store, shop.id, wanted.day).find(other => other.technicianId === id && other.memberId !== maybeMember?.id && overlap(store, other, wanted))
  return other ? refuse(`${technician.name}${other.time}已有预约，请换个时间或技师`) : id
}

/**
 * What keeps a technician's time free: of each resident the newest booking of a day, also once they have been there, since who books again has changed their mind,
 * and nobody fills a whole day for others. Who books two technicians brings somebody along. Guests are easily invented. A shop books for those who call it, and each
 * of its bookings is another customer's.
 */
function bookingsNear(store: Store, shopId: ShopId, day: string | undefined): Order[] {
  // Some shops are open past midnight.
  const all = day ? store.all(orders, { shopId, state: ['booked', 'done'], day: [dayAfter(day, -1), day, dayAfter(day, 1)] }, { order: 'id' }) : []
  const counted = all.filter(order => order.technicianId && order.memberId && order.time && ['inShop', 'atHome'].includes(wayOf(order)) && !store.find(members, order.memberId)?.guestDevice)
  const ofShop = [...store.all(merchants, { shopId }), ...store.all(staff, { shopId, removedAt: null })].map(({ memberId }) => memberId)
  const newest = new Map(counted.map(order => [ofShop.includes(order.memberId) ? order.id : `${order.memberId} with ${order.technicianId} on ${order.day}`, order]))
  return [...newest.values()].filter(({ state }) => state === 'booked')
}

/** Whose time somebody else was given, since they booked anew that day, may come all the same: the shop has to call them. */
export function clashesOf(store: Store, shopId: ShopId): (order: Order) => string[] {
  const byDay = new Map<string, Order[]>()
  return order => {
    const { id, technicianId, memberId, state, day } = order
    if (state !== 'booked' || !technicianId || !day) return []
    const kept = byDay.get(day) ?? bookingsNear(store, shopId, day)
    byDay.set(day, kept)
    const other = kept.some(one => one.id === id) ? undefined : kept.find(one => one.technicianId === technicianId && one.memberId !== memberId && overlap(store, one, order))
    return other ? [`${store.find(technicians, technicianId)!.name}${other.time}另有客人，请致电改时间`] : []
  }
}

function overlap(store: Store, one: Wanted, other: Wanted): boolean {
  const [[begins, ends], [otherBegins, otherEnds]] = [one, other].map(({ lines, day, time }) => {
    const begins = Date.parse(`${day}T${time}`)
    return [begins, begins + (store.find(products, lines[0]?.productId)?.duration ?? USUAL_MINUTES) * MINUTE]
  })
  return begins < otherEnds && otherBegins < ends
}
