/** From a week's figures to a notice that reaches members, each step agreed to by the merchant. */
import { gte } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { area, elsewhere, get, post } from '../../core/area'
import { daysUntil } from '../../core/calendar'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { stageOf } from '../../loyalty/customers/standing'
import { membersOf } from '../../loyalty/members/membership'
import type { ShopMember } from '../../loyalty/members/tables'
import { countSending, withoutCouponYet } from '../../messaging/notices/send'
import { openCouponsOf } from '../../promotion/coupons/record'
import type { Coupon } from '../../promotion/coupons/tables'
import { shopInWords } from '../../promotion/offers/shop-in-words'
import { written } from '../../tools/language-model/written'
import { type Facts, factsOf } from '../advice/facts'
import { openedOf, sendAiNotices } from './ai-notices'
import { type ActionPlan, actionPlans, aiLetters, letterDrafts, NO_COUPON, type PlanKind, type Result } from './tables'

declare module '../../core/calls' { interface Areas { plan: typeof planAnswers } }
export const planAnswers = area({
  actionPlanWeekly: post(showWeek),
  actionPlanList: get(({ store, ownShop }: MerchantCall) => store.all(actionPlans, { shopId: ownShop.id }, { order: '-id' }).map(planRecord)),
  agentSmartScripts: post(preview),
  actionPlanGenerate: post(generate),
  actionPlanSave: post(save),
  actionPlanConfirm: post(confirm),
  actionPlanExecute: post(execute),
  actionPlanReport: get(report),
})

const plans: Record<PlanKind, { title: string; reason: string; text: string; aimsAt: (member: ShopMember) => boolean }> = {
  recall: { title: '沉睡会员召回', reason: '超过60天没有来过，一张有期限的券最容易把人请回来', text: '好久不见，最近还好吗？有需要随时找我们。', aimsAt: member => ['dormant', 'lost'].includes(stageOf(member)) },
  birthday: { title: '生日祝福', reason: '一周内过生日，一句祝福能让人记住很久', text: '生日快乐！愿您这一岁平安顺心。', aimsAt: ({ birthday }) => daysUntil(birthday) <= 7 },
  newbie: { title: '新会员首单', reason: '刚入会的一个月最容易养成习惯', text: '欢迎您加入！第一次来，报会员手机号就行。', aimsAt: member => stageOf(member) === 'new' },
  promo: { title: '全员促销', reason: '营收比上周少，先把客流带回来', text: '这周有空档，想先留给老朋友。', aimsAt: () => true },
}
const planNames = Object.keys(plans) as PlanKind[]

const planKind = (call: Call<{ plan_type?: string }>) => planNames.find(kind => kind === call.text('plan_type'))
const aimedAt = (store: Store, shopId: ShopId, kind: PlanKind, people = membersOf(store, shopId)) => people.filter(plans[kind].aimsAt)

const bestCoupon = (store: Store, shopId: ShopId): Coupon | undefined => openCouponsOf(store, shopId)[0]

/** What the notice brings, and how many it will reach. Where everybody has had this month's coupon, it goes without one. */
function offerTo(store: Store, shopId: ShopId, kind: PlanKind, people?: ShopMember[]): { coupon?: Coupon; readers: number } {
  const aimed = aimedAt(store, shopId, kind, people)
  const coupon = bestCoupon(store, shopId)
  const readers = coupon ? withoutCouponYet(store, shopId, aimed).length : 0
  return readers ? { coupon, readers } : { readers: aimed.length }
}

/** It promises the coupon that comes with it, and no other. */
function textOf(call: MerchantCall, kind: PlanKind, coupon?: Coupon) {
  const { store, ownShop: shop } = call
  const { title, text } = plans[kind]
  return written(call, {
    facts: shopInWords(store, shop, coupon ? [coupon] : []), longest: 150,
    wish: `店主发给会员的一封短信，为了“${title}”，像熟人说话，落款是店名${coupon ? `，请他收下附上的券“${coupon.title}”` : '，不附优惠券'}。意思是：${text}`,
  }) ?? `${text}${coupon ? `这张“${coupon.title}”请收下。` : ''}——${shop.name}`
}

function preview(call: MerchantCall<{ plan_type?: string }>) {
  const { store, ownShop: { id: shopId } } = call
  const kind = planKind(call) ?? 'recall'
  const { coupon } = offerTo(store, shopId, kind)
  const text = textOf(call, kind, coupon)
  store.remove(letterDrafts, { shopId, kind })
  store.add(letterDrafts, { shopId, kind, couponId: coupon?.id ?? NO_COUPON, text })
  return { composed: text }
}

/** Members get the words that the merchant has read; written anew they would be others. */
const shownText = ({ store, ownShop: { id: shopId } }: MerchantCall, kind: PlanKind, coupon?: Coupon) =>
  store.first(letterDrafts, [{ shopId, kind, couponId: coupon?.id ?? NO_COUPON }, gte(letterDrafts.at, new Date(Date.now() - DAY).toISOString())])?.text

const trendOf = (growth: number) => growth > 5 ? '上升' : growth < -5 ? '下滑' : '平稳'

function showWeek({ store, ownShop }: MerchantCall) {
  const facts = factsOf(store, ownShop.id)
  const { week, growth } = facts
  const people = membersOf(store, ownShop.id)
  useAi(store, ownShop.id, 'strategy', '本周经营诊断')
  return {
    ai: {
      summary: `近7天收款${yuanWords(week.takings)}元，共${week.sales}笔；新增${week.newMembers}位会员，${facts.asleep}位超过60天没来。（由店铺记录按规则得出）`,
      trend: trendOf(growth('takings')), highlights: highlights(facts), warnings: warnings(facts),
    },
    metrics: {
      orders: week.orders, orderChange: growth('orders'), revenue: inYuan(week.takings), revChange: growth('takings'),
      newMembers: week.newMembers, totalMembers: facts.members,
      sleeping: facts.asleep,
    },
    suggestedPlans: planNames.filter(kind => kind !== 'promo' || growth('takings') < 0)
      .map(type => ({ type, title: plans[type].title, reason: plans[type].reason, target_count: offerTo(store, ownShop.id, type, people).readers, estimated_count: elsewhere<number>() }))
      .filter(({ target_count }) => target_count > 0),
  }
}

const highlights = ({ week, growth, mostBooked }: Facts) => [
  growth('takings') > 0 && `收款比前7天多${growth('takings')}%`, mostBooked !== undefined && `${mostBooked}预订最多`, week.newMembers > 0 && `新增${week.newMembers}位会员`,
].filter(line => line !== false)
const warnings = ({ growth, asleep, slow: [first] }: Facts) => [
  growth('takings') < 0 && `收款比前7天少${-growth('takings')}%`, asleep > 0 && `${asleep}位会员沉睡`, first !== undefined && `${first.name}30天没有人预订`,
].filter(line => line !== false)

interface Draft { plan_type: string; title: string; content: string; target_count: number; coupon_id: number }

function generate(call: MerchantCall<Pick<Draft, 'plan_type'>>): { plan: Draft } {
  const { store, ownShop } = call
  const plan_type = planKind(call) ?? refuse('没有这种方案')
  const { coupon, readers: target_count } = offerTo(store, ownShop.id, plan_type)
  if (!target_count) refuse('现在没有符合条件的会员')
  return { plan: { plan_type, title: plans[plan_type].title, content: shownText(call, plan_type, coupon) ?? textOf(call, plan_type, coupon), target_count, coupon_id: coupon?.id ?? NO_COUPON } }
}

function save(call: Call<Draft>) {
  const kind = planKind(call) ?? refuse('没有这种方案')
  const text = call.text('content').slice(0, 500) || refuse('方案没有内容')
  const title = call.text('title').slice(0, 100) || plans[kind].title
  return { id: call.store.add(actionPlans, { shopId: call.ownShop.id, kind, title, text, couponId: call.number('coupon_id') }).id }
}

const ownPlan = (call: MerchantCall<{ plan_id: Id }>): ActionPlan => call.store.first(actionPlans, { id: call.number('plan_id'), shopId: call.ownShop.id }) ?? refuse('方案不存在')

function confirm(call: MerchantCall<{ plan_id: Id }>) {
  const { id, state } = ownPlan(call)
  if (state === 'completed') refuse('方案已经执行过了')
  call.store.change(actionPlans, id, { state: 'confirmed' })
}

/** The one that was written about, even if a better one has come since. Older plans know it by its title in the notice alone. */
function promisedCoupon(store: Store, { shopId, couponId, text }: ActionPlan): Coupon | undefined {
  const isNamed = couponId === undefined ? text.includes('“') : couponId !== NO_COUPON
  if (!isNamed) return undefined
  return openCouponsOf(store, shopId).find(({ id, title }) => couponId === undefined ? text.includes(`“${title}”`) : id === couponId)
    ?? refuse('方案里的优惠券已经结束，请重新生成方案')
}

/** Once: whoever asks again is told so, and nobody gets a second notice. */
function execute(call: MerchantCall<{ plan_id: Id }>) {
  const { store, ownShop } = call
  const plan = ownPlan(call)
  const { id, kind, state, title, text } = plan
  if (state !== 'confirmed') refuse(state === 'pending' ? '请先确认方案' : '方案已经执行过了')
  const members = aimedAt(store, ownShop.id, kind)
  if (!members.length) refuse('现在没有符合条件的会员')
  const coupon = promisedCoupon(store, plan)
  countSending(store, ownShop.id)
  const sent = sendAiNotices(call.backend, ownShop.id, { title, text, coupon, from: { planId: id } }, members.map(member => ({ member })))
  store.change(actionPlans, id, { state: 'completed', aimedAt: members.length })
  return { message: sent < members.length ? `已发送${sent}人，${members.length - sent}人因限额跳过` : `已发送${sent}人` }
}

const results: Record<Result, string> = { sent: '已发送', limited: '本月已收过券，跳过', spent: '额度用完，跳过', outdated: '早已过去，跳过' }

function report(call: MerchantCall<{ plan_id: Id }>) {
  const plan = ownPlan(call)
  const log = call.store.all(aiLetters, { planId: plan.id })
  return {
    plan: planRecord(plan), stats: { sent: log.filter(({ result }) => result === 'sent').length, opened: openedOf(call.store, plan.id) },
    logs: log.map(({ id, memberId, result, at }) => ({ id, member_id: memberId, status: results[result], sent_at: at })),
  }
}

const planRecord = ({ id, kind, title, state, aimedAt, createdAt }: ActionPlan) => ({ id, title, plan_type: kind, status: state, created_at: createdAt, executed_count: aimedAt })
