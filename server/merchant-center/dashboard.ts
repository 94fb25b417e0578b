/** What the merchant sees first: his day, and what there is to date. */
import { gte } from 'drizzle-orm'
import type { Call } from '../call'
import { couponsMadeBy } from '../coupons/templates'
import { shopFigures } from '../figures'
import { type Health, healthOf } from '../health'
import { inYuan } from '../money/amounts'
import { orders } from '../orders/tables'
import { products } from '../products/tables'
import { dayOf, startOf, timeText } from '../town-time'

/** The desk has words of its own for how a shop does. */
const levels: Record<Health['level'], string> = { excellent: 'healthy', good: 'healthy', warning: 'warning', critical: 'poor' }

export function showDashboard({ store, ownShop: { id: shopId, createdAt } }: Call) {
  const today = dayOf()
  const all = shopFigures(store, shopId, dayOf(createdAt), today, { byDay: false })
  const month = shopFigures(store, shopId, `${today.slice(0, 7)}-01`, today, { withVisits: false })
  const now = month.days.at(-1)!
  const offered = couponsMadeBy(store, shopId)
  const shelf = (onSale: boolean) => store.count(products, { shopId, onSale, deletedAt: null })
  const [product_on, product_off] = [shelf(true), shelf(false)]
  const health = healthOf(store, shopId)
  return { dashboard: {
    today_income: inYuan(now.takings),
    total_income: inYuan(all.takings),
    // As the list behind it counts them: whatever became of them.
    today_booking: store.count(orders, [{ shopId }, gte(orders.createdAt, startOf(today))]),
    total_booking: store.count(orders, { shopId }),
    total_members: all.members,
    today_new_members: now.newMembers,
    month_new_members: month.newMembers,
    total_products: product_on + product_off,
    product_on,
    product_off,
    coupon_templates: offered.filter(({ active }) => active).length,
    coupon_issued: offered.reduce((sum, { claimed }) => sum + claimed, 0),
    coupon_used: all.couponsUsed,
    // Nothing while there is nothing to judge.
    health_score: health.score ? {
      score: health.score, level: levels[health.level], suggest: health.summary, dimensions: health.dimensions, calculated_at: timeText(Date.now()),
    } : null,
  } }
}
