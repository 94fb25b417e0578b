import { daysAgo } from '../sample/dates'
import type { Store } from '../store'
import { openPlatformOrder } from '.'

export default function fill(store: Store) {
  const orders = [
    [1, 62, 'AI额度', 'AI商品识别 100次', 1, 990, 'success'],
    [1, 33, 'AI额度', 'AI经营顾问 100次', 1, 1990, 'success'],
    [1, 12, 'AI额度', 'AI营销文案 100次', 2, 1980, 'closed'],
    [1, 1, 'AI额度', 'AI营销文案 100次', 1, 990, 'pending'],
    [15, 20, 'AI额度', 'AI商品识别 100次', 1, 990, 'success'],
  ] as const
  for (const [shopId, age, kind, name, quantity, amount, state] of orders) {
    const createdAt = daysAgo(age)
    openPlatformOrder(store, { shopId, kind, name, quantity, amount, state, createdAt, paidAt: state === 'success' ? createdAt : undefined })
  }
}
