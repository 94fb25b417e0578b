/** The whole report on a shop: two pages read it, the merchant's report and the command center. */
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { elsewhere } from '../../core/area'
import type { MerchantCall } from '../../core/call'
import { averageSale, type DayFigures, type Figures } from '../../sales/figures'
import { type Health, healthOf } from '../../sales/health'
import { type Facts, factsOf } from './facts'
import { findingsIn } from './findings'

/** In the words of the command center. */
const levels: Record<Health['level'], string> = { excellent: 'excellent', good: 'good', warning: 'fair', critical: 'poor' }

export function showReport({ store, ownShop }: MerchantCall) {
  const facts = factsOf(store, ownShop.id)
  const health = healthOf(store, ownShop.id)
  return {
    ai: {
      score: health.score,
      summary: summaryOf(facts, health),
      diagnosis: { member: membersIn(facts), product: productsIn(facts) },
      actions: findingsIn(facts).map(({ type, action, title, why }) => ({ type, label: action, desc: `${title}。${why}`, source: elsewhere<{ type?: string; name: string }>() })),
    },
    score: health.score,
    healthScore: { score: health.score, level: levels[health.level] },
    metrics: metricsOf(facts),
    hotProducts: facts.hot.map(({ name, revenue }) => ({ product_name: name, revenue: inYuan(revenue) })),
    slowProducts: facts.slow.map(({ name, stock }) => ({ product_name: name, stock })),
  }
}

export function summaryOf({ week, growth, isPaidHere }: Facts, health: Health): string {
  if (!health.score) return '店铺还没有经营记录。有了第一笔收款或第一位会员，这里就会有诊断。'
  const change = growth('takings')
  const trend = !isPaidHere ? '店里直接收的钱不在里面' : change ? `比前7天${change > 0 ? '多' : '少'}${Math.abs(change)}%` : '和前7天持平'
  return `近7天收款${yuanWords(week.takings)}元，共${week.sales}笔，${trend}。${health.summary}。（由店铺记录按规则得出）`
}

function membersIn({ members, asleep, buyers, week }: Facts): string {
  if (!members) return '还没有会员。'
  return `${members}位会员里有${buyers}位消费过，${asleep}位超过60天没来，近7天新增${week.newMembers}位。`
}

function productsIn({ onSale, mostBooked, slow }: Facts): string {
  if (!onSale) return '还没有在售的商品。'
  const told = [mostBooked && `预订最多的是${mostBooked}`, slow.length && `${slow.map(({ name }) => name).join('、')}近30天没有人预订`].filter(Boolean)
  return `${told.join('；') || '还没有人预订'}。`
}

const repurchaseIn = ({ visits, repeatVisits }: Figures) => visits ? Math.round(repeatVisits / visits * 100) : 0

/** Heights in percent of the highest day. */
function chart(days: DayFigures[], valueOf: (day: DayFigures) => number): number[] {
  const highest = Math.max(...days.map(valueOf)) || 1
  return days.map(day => Math.round(valueOf(day) / highest * 100))
}

function metricsOf({ week, before, growth, ...facts }: Facts) {
  return {
    revenue7d: inYuan(week.takings),
    revenueGrowth: growth('takings'),
    revenueChart: chart(week.days, ({ takings }) => takings),
    orders7d: week.orders,
    avgValue: inYuan(averageSale(week)),
    newMembers7d: week.newMembers,
    memberGrowth: growth('newMembers'),
    memberChart: chart(week.days, ({ newMembers }) => newMembers),
    couponTotal: week.couponsClaimed,
    couponUsed: week.couponsUsed,
    couponTrend: growth('couponsUsed'),
    couponChart: chart(week.days, ({ couponsUsed }) => couponsUsed),
    repurchaseRate: repurchaseIn(week),
    repurchaseTrend: repurchaseIn(week) - repurchaseIn(before),
    repurchaseChart: chart(week.days, repurchaseIn),
    totalMembers: facts.members,
    sleepingMembers: facts.asleep,
    birthdayMembers: facts.birthdays,
    payingCustomers: facts.buyers,
    productOnShelf: facts.onSale,
    productOffShelf: facts.offSale,
    productTotal: facts.onSale + facts.offSale,
  }
}
