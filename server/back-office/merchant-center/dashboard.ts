/** What the merchant sees first: their day, and what there is to date. */
import { inYuan } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import type { MerchantCall } from '../../core/call'
import { dayOf, timeText } from '../../core/town-time'
import { couponsMadeBy } from '../../promotion/coupons/templates'
import { newThisMonth, shopFigures } from '../../sales/figures'
import { type Health, healthOf } from '../../sales/health'

/** The desk has words of its own for how a shop does. */
const levels: Record<Health['level'], string> = { excellent: 'healthy', good: 'healthy', warning: 'warning', critical: 'poor' }

export function showDashboard({ store, ownShop: { id: shopId, createdAt } }: MerchantCall) {
  const today = dayOf()
  const all = shopFigures(store, shopId, dayOf(createdAt), today, { byDay: false })
  const now = shopFigures(store, shopId, today, today, { byDay: false })
  const offered = couponsMadeBy(store, shopId)
  const shelf = (onSale: boolean) => store.count(products, { shopId, onSale, deletedAt: null })
  const [product_on, product_off] = [shelf(true), shelf(false)]
  const health = healthOf(store, shopId)
  return { dashboard: {
    today_income: inYuan(now.takings),
    total_income: inYuan(all.takings),
    today_booking: now.orders,
    total_booking: all.orders,
    total_members: all.members,
    today_new_members: now.newMembers,
    month_new_members: newThisMonth(store, shopId),
    total_products: product_on + product_off,
    product_on,
    product_off,
    coupon_templates: offered.filter(({ active }) => active).length,
    coupon_issued: all.couponsClaimed,
    coupon_used: all.couponsUsed,
    // Nothing while there is nothing to judge.
    health_score: health.score ? {
      score: health.score, level: levels[health.level], grade: health.level, suggest: health.summary, dimensions: health.dimensions, calculated_at: timeText(Date.now()),
    } : null,
  } }
}
