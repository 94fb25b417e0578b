/** The lists and figures of a shop's members, for all pages that show them. */
import { gt, type SQL, sql } from 'drizzle-orm'
import { monthDayText } from '../../../src/shared/format'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { elsewhere } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { savedWith } from '../../promotion/coupons/saved'
import { claims } from '../../promotion/coupons/tables'
import { newThisMonth, shopFigures, sumOf } from '../../sales/figures'
import { type Footprint, footprints } from '../../sales/footprints/tables'
import { healthOf } from '../../sales/health'
import { dueOf, paymentsFor } from '../../sales/orders/paid-for'
import { orderStatus } from '../../sales/orders/status'
import { type Order, orders } from '../../sales/orders/tables'
import { isBrought } from '../../sales/orders/ways'
import { receivedOf } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import { sumsOf } from '../../sales/purchases/sums'
import { cards } from '../cards/tables'
import { membership } from '../members/membership'
import { type ShopMember, shopMembers } from '../members/tables'
import { partOfDay, usualHour } from './habits'
import { insightsOf } from './insights'
import { customerRecord, hasStayedAway, rhythmOf } from './record'
import { countStages, daysSince, inStage, shareOf, stagesOf, usualSpending } from './standing'

/** The most comes first. */
const sorts: Record<string, string> = { total_amount: 'spent', total_orders: 'purchases', last_visit: 'lastAt' }

/** Who has paid here without joining. */
const strangers = (shopId: ShopId): SQL => sql`${footprints.shopId} = ${shopId} and ${footprints.spent} > 0 and ${footprints.memberId} not in
  (select ${shopMembers.memberId} from ${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null)`

const seenAt = { lastPurchaseAt: footprints.lastAt, joinedAt: footprints.lastAt }

/** Of `type` "stats" it is only how many stand where. */
interface Chosen { type?: 'stats'; lifecycle?: string; status?: string; is_joined?: number; sort?: string; order?: 'desc' }

/** Those who joined, those who only paid here, or both in one list. */
export function listCustomers(call: Call<Chosen & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  if (call.text('type') === 'stats') return stagesOf(store, shopId)
  const usual = usualSpending(store, shopId)
  const wanted = call.flag('is_joined')
  const stage = call.text('lifecycle', 'status')
  const customers = sql.join([
    wanted !== false && sql`select ${shopMembers.id} as id, 1 as hasJoined, ${shopMembers.spent} as spent, ${shopMembers.purchases} as purchases, ${shopMembers.lastPurchaseAt} as lastAt
      from ${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null and ${inStage(stage) ?? true}`,
    wanted !== true && sql`select ${footprints.id}, 0, ${footprints.spent}, ${footprints.visits}, ${footprints.lastAt}
      from ${footprints} where ${strangers(shopId)} and ${inStage(stage, seenAt) ?? true}`,
  ].filter(part => part !== false), sql` union all `)
  const { page, limit } = call.part()
  const rows = store.db.all<{ id: number; hasJoined: number }>(
    sql`${customers} order by ${sql.identifier(choiceOf(sorts, call.text('sort')) ?? 'spent')} desc, id limit ${limit} offset ${(page - 1) * limit}`)
  return {
    list: rows.map(({ id, hasJoined }) => customerRecord(store, hasJoined ? store.find(shopMembers, id)! : strangerAs(store, store.find(footprints, id)!), usual)),
    total: store.db.get<{ total: number }>(sql`select count(*) as total from (${customers})`).total, page,
  }
}

/** Read by the members' home and by the data center, each by fields of its own. */
export function showOverview({ store, ownShop: { id: shopId } }: MerchantCall) {
  const today = dayOf()
  const { days } = shopFigures(store, shopId, dayAfter(today, -13), today)
  const [before, week] = [days.slice(0, 7), days.slice(7)]
  const now = days.at(-1)!
  const stages = { ...stagesOf(store, shopId), newThisMonth: newThisMonth(store, shopId) }
  const others = countStages(store, sql`${footprints} where ${strangers(shopId)}`, seenAt)
  const health = healthOf(store, shopId)
  const growth = sumOf(before, 'takings') ? (sumOf(week, 'takings') / sumOf(before, 'takings') - 1) * 100 : 0
  const onSale = { shopId, onSale: true }
  return {
    health: { level: health.level, score: health.score, summary: health.summary, briefReport: elsewhere<string>() },
    members: { ...stages, joined: stages.total, notJoined: others.total, others },
    today_income: inYuan(now.takings), today_orders: now.orders, today_new_members: now.newMembers, today_visitors: now.visits,
    week_income: inYuan(sumOf(week, 'takings')), week_orders: sumOf(week, 'orders'), week_member_growth: sumOf(week, 'newMembers'), week_income_trend: Math.round(growth * 10) / 10,
    total_members: stages.total, active_members: stages.active, dormant_members: stages.dormant, lost_members: stages.lost,
    member_retention_rate: shareOf(stages.active + stages.new, stages.total),
    total_products: store.count(products, onSale),
    low_stock_count: store.count(products, [onSale, sql`${products.stock} <= 5`]),
    top_products: store.all(products, [onSale, gt(products.sales, 0)], { order: '-sales', limit: 3 }).map(({ name, sales }) => ({ name, qty: sales })),
    health_score: health.score, health_level: health.level, ai_summary: health.summary,
    ai_suggestions: insightsOf(store, shopId, stages),
  }
}

const PART = 10
/** How an order stands that wasn't paid in the app. */
function unpaid(store: Store, order: Order): string {
  if (order.state !== 'done') return orderStatus(store, order).state
  return isBrought(order) ? '当面付款' : '到店付款'
}

function paymentOf(store: Store, order: Order): string {
  const way = paymentsFor(store, order)[0]?.means ?? unpaid(store, order)
  // The page knows a "card" of a bank.
  return way === 'card' ? '会员卡' : way
}

export function showCustomer(call: MerchantCall) {
  const { store, ownShop: { id: shopId } } = call
  const memberId = call.pathId()
  const been = store.first(footprints, [{ memberId }, strangers(shopId)])
  const row = membership(store, shopId, memberId) ?? (been ? strangerAs(store, been) : refuse('会员不存在'))
  const used = store.all(claims, { memberId, usedShopId: shopId })
  const couponSensitivity = row.purchases ? Math.min(100, Math.round(used.length / row.purchases * 10) * 10) : 0
  const isAway = hasStayedAway(row)
  const record = { ...customerRecord(store, row, usualSpending(store, shopId)), preferredTimeSlot: partOfDay(usualHour(store, shopId, memberId)) }
  return {
    ...record,
    lifecycleDays: row.leftAt ? undefined : daysSince(row.joinedAt),
    behaviorTags: [!isAway && rhythmOf(row)! <= 7 ? '每周都来' : '', couponSensitivity >= 40 ? '爱用券' : ''].filter(Boolean),
    couponSensitivity,
    totalCouponsUsed: used.length, totalCouponsSaved: inYuan(used.reduce((sum, claim) => sum + savedWith(store, claim), 0)),
    recentOrders: store.all(orders, { shopId, memberId }, { order: '-createdAt', limit: PART }).map(order => ({
      orderId: order.id, orderTime: order.createdAt, productCount: order.lines.reduce((sum, { quantity }) => sum + quantity, 0), amount: inYuan(dueOf(order)),
      paymentMethod: paymentOf(store, order),
    })),
    paymentRecords: store.all(payments, { shopId, memberId, state: 'success' }, { order: '-paidAt', limit: PART })
      .map(payment => ({ id: payment.id, paidAt: payment.paidAt, payChannel: payment.channel, amount: inYuan(receivedOf(payment)) })),
    aiInsights: insightsInto(record, isAway, store.count(cards, { shopId, memberId })),
  }
}

const strangerAs = (store: Store, { id, shopId, memberId, lastAt }: Footprint): ShopMember => ({ id, shopId, memberId, joinedAt: lastAt, leftAt: lastAt, ...sumsOf(store, shopId, memberId).bought })

/** A word about them by plain rules, each from a figure that stands on the same page. */
function insightsInto({ churnRisk, totalOrders, avgFrequencyDays, preferredTimeSlot, lastOrderAt }: ReturnType<typeof customerRecord>, isAway: boolean, held: number): string[] {
  const slots: Record<string, string> = { morning: '上午', afternoon: '下午', evening: '晚间', night: '深夜' }
  const rhythm = avgFrequencyDays === 1 ? '几乎每天都来' : `大约每${avgFrequencyDays}天来一次`
  return [
    churnRisk < 70 ? '' : totalOrders ? '已经很久没有来了，发一张召回券正是时候。' : '入会以后还没有买过，发一张券请他来试试。',
    avgFrequencyDays && churnRisk < 70 ? isAway ? `上次来是${monthDayText(lastOrderAt)}，在那以前${rhythm}。` : `${rhythm}。` : '',
    preferredTimeSlot ? `多半在${slots[preferredTimeSlot]}到店，消息在那之前发最合适。` : '',
    totalOrders >= 5 && !held && !isAway ? '常来却还没有会员卡，可以向他介绍储值卡。' : '',
  ].filter(Boolean)
}
