/** Who is to do a service, where its resident chooses somebody: nobody can be with two at once, and what is booked is booked. */
import { gte, isNotNull } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import { products, USUAL_MINUTES } from '../../catalog/products/tables'
import { type Shop, technicians } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, MINUTE } from '../../core/town-time'
import { ownsShop } from '../../identity/accounts/owners'
import { staff } from '../../identity/accounts/tables'
import { type Order, orders } from './tables'

type Wanted = Pick<Order, 'lines' | 'day' | 'time'>

/** Enough for a family with one phone. Booking costs nothing: whoever wants more asks the shop, which has no such limit. */
const MOST_AHEAD = 5

export function technicianOf(call: Call<{ technician_id?: Id }>, shop: Shop, wanted: Wanted): number | undefined {
  const id = call.number('technician_id')
  if (!id) return undefined
  const { store } = call
  const { name } = store.first(technicians, { id, shopId: shop.id }) ?? refuse('所选技师不在本店，请重新选择')
  const { resident } = call
  // Last night's may still go on.
  const ahead = store.all(orders, [{ shopId: shop.id, state: 'booked' }, isNotNull(orders.technicianId), gte(orders.day, dayAfter(dayOf(), -1))])
  // Who works there books for those who call.
  const isForOthers = ownsShop(store, resident.id, shop.id) || store.has(staff, { shopId: shop.id, phone: resident.phone, removedAt: null })
  const own = isForOthers ? [] : ahead.filter(({ memberId }) => memberId === resident.id)
  const other = ahead.find(order => order.technicianId === id && !own.includes(order) && overlap(store, order, wanted))
  if (other) refuse(`${name}${other.time}已有预约，请换个时间或技师`)
  if (own.length >= MOST_AHEAD) refuse(`您在这里已约了${own.length}次，再约请致电商家`)
  return id
}

function overlap(store: Store, one: Wanted, other: Wanted): boolean {
  const [[begins, ends], [otherBegins, otherEnds]] = [one, other].map(({ lines, day, time }) => {
    const begins = Date.parse(`${day}T${time}`)
    return [begins, begins + (store.find(products, lines[0]?.productId)?.duration ?? USUAL_MINUTES) * MINUTE]
  })
  return begins < otherEnds && otherBegins < ends
}
