/** The merchant's cockpit: what needs attention, what the app brought, and which days are coming. */
import { lt, sql } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { area, get, post } from '../../core/area'
import { comingDays, daysUntil } from '../../core/calendar'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { DAY, dayAfter, dayOf, startOf, timeText } from '../../core/town-time'
import { usualRhythm } from '../../loyalty/customers/record'
import { isValued, shareOf, stagesOf, usualSpending } from '../../loyalty/customers/standing'
import { tagDefs } from '../../loyalty/member-tags/tables'
import { countCarriers } from '../../loyalty/member-tags/tags'
import { membersOf } from '../../loyalty/members/membership'
import { shopMembers } from '../../loyalty/members/tables'
import { aheadOf, averageSale, newThisMonth, shopFigures } from '../../sales/figures'
import { healthOf } from '../../sales/health'
import { receivedOf } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import { factsOf } from '../advice/facts'
import { summaryOf } from '../advice/report'
import { answersMerchant } from '../adviser'
import { effectsOf } from './ai-notices'

declare module '../../core/calls' { interface Areas { cockpit: typeof cockpitAnswers } }
export const cockpitAnswers = area({
  commandForwardWarnings: get(({ store, ownShop }: MerchantCall) => ({ warnings: warningsFor(store, ownShop.id) })),
  commandMarketingCalendar: get(() => ({ marketingEvents: comingDays().slice(0, 5).map(({ day, name, desc, daysLeft }) => ({ date: day.slice(5), name, desc, daysLeft })) })),
  commandAiMarketingEffect: get(showEffect),
  commandMetricAnalysis: get(analyse),
  commandBusinessSummary: get(summarise),
  agentAsk: post(answersMerchant('chat')),
})

interface Warning { level: 'high' | 'medium' | 'low'; type: string; shortText: string; text: string; action: string; actionText: string }

const SOON = 14

function warningsFor(store: Store, shopId: ShopId) {
  const { growth, slow } = factsOf(store, shopId)
  const people = membersOf(store, shopId)
  const vips = store.count(shopMembers, [{ shopId, leftAt: null }, isValued(usualSpending(store, shopId)), lt(shopMembers.lastPurchaseAt, ago(30))])
  const birthdays = people.filter(({ birthday }) => daysUntil(birthday) <= 7).length
  const [short] = store.all(products, [{ shopId, onSale: true, deletedAt: null }, sql`${products.stock} <= 5`], { limit: 1 })
  const [festival] = comingDays().filter(({ daysLeft }) => daysLeft > 0 && daysLeft <= SOON)
  const found: (Warning | false | undefined)[] = [
    vips > 0 && { level: 'high', type: '会员预警', shortText: 'VIP沉睡', text: `${vips}名VIP已30天未消费`, action: 'recall', actionText: '一键召回' },
    growth('takings') <= -10 && { level: 'high', type: '营收预警', shortText: '营收下滑', text: `近7天营收比前7天少${-growth('takings')}%`, action: 'marketing', actionText: '生成方案' },
    festival && { level: 'medium', type: '营销节点', shortText: `${festival.name}倒计时`, text: `${festival.name}倒计时${festival.daysLeft}天`, action: 'marketing', actionText: '准备活动' },
    short && { level: 'medium', type: '库存预警', shortText: '库存不足', text: `${short.name}只剩${short.stock}份`, action: 'report', actionText: '查看报告' },
    birthdays > 0 && { level: 'low', type: '会员关怀', shortText: '会员生日', text: `${birthdays}位会员一周内过生日`, action: 'remind', actionText: '发送祝福' },
    slow.length > 0 && { level: 'low', type: '商品预警', shortText: '商品滞销', text: `${slow[0].name}30天没有人预订`, action: 'optimize', actionText: '优化话术' },
  ]
  return found.filter(warning => typeof warning === 'object').map(warning => ({ ...warning, priority: warning.level, time: timeText(Date.now()).slice(0, 16) }))
}

function showEffect(call: Call<{ days?: number }>) {
  const { letters, coupons, used, redemption, revenue, given } = effectsOf(call.store, call.ownShop.id, ago(call.count('天数', 1, 365, 'days') ?? 30))
  return {
    ai_issued: coupons, ai_redeemed: used, redemption_rate: `${redemption}%`, ai_revenue: inYuan(revenue),
    // What came in for each yuan that the coupons took off.
    ai_roi: given ? Math.round(revenue / given * 10) / 10 : 0,
    insight: used ? `${letters}封站内信带回${used}次用券，收款${yuanWords(revenue)}元` : letters ? `已发出${letters}封站内信，还没有人用券` : '',
  }
}

const ago = (days: number) => new Date(Date.now() - days * DAY).toISOString()

const money = (fen: Fen) => `¥${yuanWords(fen)}`

/** What of a figure the app's own notices and coupons brought. */
interface AiShare { amount?: number; orderCount?: number; newMembers?: number; usedCount?: number; percentage?: number }

/** What stands behind a figure, and that share of it. */
function analyse(call: Call<{ type: string }>) {
  const { store, ownShop: { id: shopId } } = call
  const type = call.text('type')
  const today = dayOf()
  const week = shopFigures(store, shopId, dayAfter(today, -6), today)
  const ai = effectsOf(store, shopId, ago(type === 'ai-marketing' ? 30 : 7))
  const people = membersOf(store, shopId)
  const { active, total } = stagesOf(store, shopId)
  const buyers = people.filter(({ purchases }) => purchases > 0)
  const regulars = buyers.filter(({ purchases }) => purchases > 1)
  const rhythm = usualRhythm(regulars)
  const subjects: Record<string, { words: string; share: AiShare; details: [label: string, value: string][] }> = {
    revenue: {
      words: `近7天收款${money(week.takings)}，共${week.sales}笔，其中AI营销带来${money(ai.revenue)}。`,
      share: { amount: inYuan(ai.revenue), orderCount: ai.purchases, percentage: shareOf(ai.revenue, week.takings) },
      details: [
        ['日均营收', money(Math.round(week.takings / 7))],
        ['最高单日', money(Math.max(...week.days.map(({ takings }) => takings)))],
        ['客单价', week.sales ? money(averageSale(week)) : '--'],
        ['订单数', `${week.orders}单`],
      ],
    },
    members: {
      words: `近7天新增${week.newMembers}位会员，全店现在有${week.members}位。`,
      // Notices go to members: they bring nobody new.
      share: { newMembers: 0, percentage: 0 },
      details: [
        ['累计会员', `${week.members}人`],
        ['活跃率', `${shareOf(active, total)}%`],
        ['本月新增', `+${newThisMonth(store, shopId)}人`],
        ['会员消费占比', `${shareOf(buyers.length, total)}%`],
      ],
    },
    coupon: {
      words: `近7天领出${week.couponsClaimed}张券，用掉${week.couponsUsed}张，其中${ai.used}张来自AI营销。`,
      share: { usedCount: ai.used, percentage: shareOf(ai.used, week.couponsUsed) },
      details: [['发放优惠券', `${week.couponsClaimed}张`], ['已核销', `${week.couponsUsed}张`], ['带动消费', money(paidWithCoupons(store, shopId, ago(7)))], ['ROI', '--']],
    },
    repurchase: {
      words: `近7天到店${week.visits}人次，其中${week.repeatVisits}人次是回头客。`,
      share: { orderCount: ai.purchases, percentage: shareOf(ai.purchases, week.repeatVisits) },
      details: [
        ['复购会员', `${regulars.length}人`], ['平均复购周期', rhythm ? `${rhythm}天` : '--'],
        ['复购客单价', regulars.length ? money(Math.round(regulars.reduce((sum, { spent }) => sum + spent, 0) / regulars.reduce((sum, { purchases }) => sum + purchases, 0))) : '--'],
        ['3次以上复购', `${regulars.filter(({ purchases }) => purchases > 3).length}人`],
      ],
    },
    'ai-marketing': { words: ai.letters ? `近30天发出${ai.letters}封站内信，带回${ai.used}次用券。` : '近30天没有发出站内信。', share: {}, details: [] },
  }
  const { words, share, details } = choiceOf(subjects, type) ?? refuse('没有这项指标')
  return { aiSummary: `${words}（由店铺记录按规则得出）`, aiContribution: share, details: details.map(([label, value]) => ({ label, value })) }
}

const paidWithCoupons = (store: Store, shopId: ShopId, since: string) =>
  store.all(payments, [{ shopId, state: 'success' }, sql`${payments.claimId} is not null and ${payments.paidAt} >= ${since}`])
    .reduce((sum, payment) => sum + receivedOf(payment), 0)

function summarise({ store, ownShop: { id: shopId } }: MerchantCall) {
  const facts = factsOf(store, shopId)
  const week = startOf(facts.week.days[0].day)
  const rank = (label: string, name: 'takings' | 'newMembers' | 'couponsUsed', since = week) =>
    ({ label, percent: aheadOf(store, shopId, name, since), trend: Math.sign(facts.growth(name)) })
  const usual = usualSpending(store, shopId)
  const tags = store.all(tagDefs, { shopId })
  return {
    summary: summaryOf(facts, healthOf(store, shopId)),
    // All members, whenever they joined.
    peerBenchmark: [rank('营收', 'takings'), rank('会员', 'newMembers', ''), rank('核销', 'couponsUsed')],
    tagInsight: tags.map(tag => ({ name: tag.name, count: countCarriers(store, shopId, [tag], usual) })).filter(({ count }) => count).slice(0, 5)
      .map(tag => ({ ...tag, percent: shareOf(tag.count, facts.members) })),
    taggedMembers: countCarriers(store, shopId, tags, usual),
  }
}
