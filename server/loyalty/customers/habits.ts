/** What a customer likes, as far as their purchases at the shop tell. */
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { clockOf } from '../../core/town-time'
import { orders } from '../../sales/orders/tables'
import { payments } from '../../sales/payments/tables'

const LOOKED_AT = 50

function favourite<Value>(values: Value[]): Value[] {
  const counts = new Map<Value, number>()
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1)
  return [...counts].sort(([, a], [, b]) => b - a).map(([value]) => value)
}

/** The hour in which they pay most often; unknown before they have paid. */
export function usualHour(store: Store, shopId: ShopId, memberId: MemberId): number | undefined {
  const paid = store.all(payments, { shopId, memberId, state: 'success' }, { order: '-paidAt', limit: LOOKED_AT })
  return favourite(paid.map(({ paidAt }) => Number(clockOf(paidAt!).slice(0, 2))))[0]
}

/** Each list has words of its own for the time of day. */
export const mealOf = (hour: number | undefined) =>
  hour === undefined ? undefined : hour < 10 ? 'breakfast' : hour < 14 ? 'lunch' : hour < 17 ? 'afternoon' : hour < 21 ? 'dinner' : 'night'
export const partOfDay = (hour: number | undefined) =>
  hour === undefined ? undefined : hour < 6 || hour >= 22 ? 'night' : hour < 12 ? 'morning' : hour < 18 ? 'afternoon' : 'evening'

/** The headings under which they ordered most. */
export function usualCategories(store: Store, shopId: ShopId, memberId: MemberId): string[] {
  const ordered = store.all(orders, { shopId, memberId }, { order: '-createdAt', limit: LOOKED_AT })
  return favourite(ordered.flatMap(({ lines }) => lines.map(({ productId }) => store.find(products, productId)?.category ?? '')).filter(Boolean)).slice(0, 2)
}
