import type { ShopId } from '../../../src/types/numbers'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { sellPlan } from './plans'

export const after = ['accounts', 'shops', 'partners', 'sample-past']

export default function fill(store: Store) {
  const sold: [shopId: ShopId, plan: string, daysAgo: number][] = [[1, '专业版', 52], [23, '基础版', 41], [15, '旗舰版', 30], [25, '专业版', 17], [31, '专业版', 6], [7, '基础版', 2]]
  for (const [shopId, plan, days] of sold) sellPlan(store, shopId, plan, daysAgo(days))
}
