/** The rules of the cruise: whom each writes to, and on which occasion. Nobody gets two notices for one. */
import { eq, sql } from 'drizzle-orm'
import { thresholdFault } from '../../../src/shared/coupon'
import type { ShopId } from '../../../src/types/numbers'
import { inFen, inYuan } from '../../billing/money/amounts'
import { isClosed } from '../../catalog/shops/closed'
import { comingDays, daysUntil, festivals } from '../../core/calendar'
import { type Backend, refuse } from '../../core/call'
import { logFault } from '../../core/faults'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { daysSince, lastSeen } from '../../loyalty/customers/standing'
import { membersOf } from '../../loyalty/members/membership'
import type { ShopMember } from '../../loyalty/members/tables'
import { makeCoupon } from '../../promotion/coupons/changes'
import { isClaimable, membersWith, termsOf } from '../../promotion/coupons/record'
import { type Coupon, coupons } from '../../promotion/coupons/tables'
import { type Reader, sendAiNotices, writtenToLately } from './ai-notices'
import { aiLetters, type CruiseRule, cruiseRules, cruises, type Parameters, type RuleKind } from './tables'

interface Kind {
  name: string
  trigger: Parameters
  action: Parameters
  /** What the notice is about; nothing when there is no reason to write. */
  occasion: (member: ShopMember, trigger: Record<string, never>) => string | undefined
}

const away = (member: ShopMember) => daysSince(lastSeen(member))
const letter = (title: string, content: string): Parameters => ({ action_type: 'send_message', title, content })
const withCoupon = (coupon_amount: number, min_amount: number, valid_days: number, title: string, content: string): Parameters =>
  ({ action_type: 'send_coupon', coupon_amount, min_amount, valid_days, title, content })

export const kinds: Record<RuleKind, Kind> = {
  birthday: {
    name: '生日关怀', trigger: { days_before_birthday: 3 }, action: withCoupon(10, 30, 15, '生日快乐', '小店给您备了一份生日心意，半个月内都能用。'),
    // Named by the birthday's own year: the notice for one in January may go out in December.
    occasion({ birthday }, { days_before_birthday }) {
      const days = daysUntil(birthday)
      return days <= days_before_birthday ? `birthday ${dayAfter(dayOf(), days).slice(0, 4)}` : undefined
    },
  },
  sleep_wake: {
    name: '沉睡唤醒', trigger: { sleep_days: 60 }, action: withCoupon(8, 25, 14, '好久不见', '有一阵没见到您了，这张券等您回来。'),
    occasion: (member, { sleep_days }) => away(member) >= sleep_days ? `asleep since ${member.lastPurchaseAt ?? ''}` : undefined,
  },
  new_customer: {
    name: '新客欢迎', trigger: { event: 'member_join' }, action: letter('欢迎加入', '谢谢您成为本店会员。有什么需要、想问的，直接在这里告诉我们。'),
    occasion: ({ joinedAt }) => daysSince(joinedAt) < 3 ? 'joined' : undefined,
  },
  repurchase: {
    name: '复购奖励', trigger: { min_visits: 5 }, action: withCoupon(5, 20, 30, '谢谢常来', '您已经是老朋友了，送您一张下次用的券。'),
    occasion: ({ purchases }, { min_visits }) => purchases >= min_visits ? 'comes often' : undefined,
  },
  lost_warning: {
    name: '流失挽回', trigger: { lost_days: 180 }, action: withCoupon(15, 40, 14, '想请您再来', '半年没见了，一直记着您，这张券请收下。'),
    occasion: (member, { lost_days }) => away(member) >= lost_days ? `lost since ${member.lastPurchaseAt ?? ''}` : undefined,
  },
  amount_reward: {
    name: '消费满额奖励', trigger: { min_amount: 1000 }, action: withCoupon(20, 60, 30, '一份回礼', '谢谢您一直照顾小店，这张券是我们的心意。'),
    occasion: ({ spent }, { min_amount }) => spent >= inFen(min_amount) ? 'spent much' : undefined,
  },
  festival: {
    name: '节日问候', trigger: { event: '春节' }, action: letter('节日快乐', '祝您和家人节日快乐，有需要随时找我们。'),
    occasion(_, { event }) {
      const festival = comingDays().find(({ name, daysLeft }) => name === event && daysLeft <= 1)
      return festival && `${event} ${festival.day}`
    },
  },
}

/** Each shop begins with one of each kind. */
export function makeRules(store: Store, shopId: ShopId) {
  for (const [kind, { trigger, action }] of Object.entries(kinds) as [RuleKind, Kind][]) {
    store.addOnce(cruiseRules, { shopId, kind, trigger, action, enabled: kind !== 'amount_reward' })
  }
}

/** Every rule that is due sends what it says. */
export function runCruise(backend: Backend, shopId: ShopId) {
  Array.from(ruleByRule(backend, shopId))
}

/** The same for who lets others be answered before each rule. */
export function* ruleByRule(backend: Backend, shopId: ShopId) {
  const { store } = backend
  if (!store.first(cruises, { shopId, enabled: true }) || isClosed(store, shopId)) return
  const people = membersOf(store, shopId)
  for (const rule of store.all(cruiseRules, { shopId, enabled: true })) {
    yield rule
    store.transaction(() => runRule(backend, rule, people))
  }
}

function runRule(backend: Backend, rule: CruiseRule, people: ShopMember[]) {
  const { store } = backend
  const { shopId, action } = rule
  const due = dueFor(store, rule, people)
  // Whoever joins is promised a coupon before their birthday: it waits for no other letter.
  const isPromised = rule.kind === 'birthday'
  const rested = due.length && !isPromised ? writtenToLately(store, shopId) : new Set()
  const readers = due.filter(({ member }) => !rested.has(member.memberId))
  if (!readers.length) return
  const coupon = action?.action_type === 'send_coupon' ? couponOf(store, rule, readers) : undefined
  // Its merchant has ended the coupon: without it the notice would promise nothing.
  if (action?.action_type === 'send_coupon' && !coupon) return
  sendAiNotices(backend, shopId, { title: String(action?.title), text: String(action?.content), coupon, isPromised, from: { ruleId: rule.id } }, readers)
}

/** For all shops. What is wrong with the records of one stops neither the others nor the town. */
export function runCruises(backend: Backend) {
  for (const { shopId } of backend.store.all(cruises, { enabled: true })) {
    try {
      backend.store.transaction(() => runCruise(backend, shopId))
    } catch (error) {
      logFault(`The cruise of shop ${shopId} failed:`, error)
    }
  }
}

export function dueFor(store: Store, { id, shopId, kind, trigger }: CruiseRule, people = membersOf(store, shopId)) {
  // One text is read much faster than thousands of rows.
  const { letters } = store.db.get<{ letters: string }>(sql`select json_group_array(${aiLetters.memberId} || ' ' || ${aiLetters.occasion}) as letters from ${aiLetters} where ${eq(aiLetters.ruleId, id)}`)
  const written = new Set(JSON.parse(letters) as string[])
  return people.flatMap(member => {
    const occasion = kinds[kind].occasion(member, trigger as Record<string, never>)
    return occasion && !written.has(`${member.memberId} ${occasion}`) ? [{ member, occasion }] : []
  })
}

/** For older records of a shop that get another meaning: what becomes due by that alone counts as written. */
export function withoutNotices(store: Store, shopId: ShopId, change: () => void) {
  const rules = store.all(cruiseRules, { shopId, kind: Object.keys(kinds) as RuleKind[] })
  const due = () => rules.flatMap(rule => dueFor(store, rule).map(({ member: { memberId }, occasion }) => ({ shopId, ruleId: rule.id, memberId, occasion })))
  const before = new Set(due().map(letter => JSON.stringify(letter)))
  change()
  for (const letter of due()) if (!before.has(JSON.stringify(letter))) store.add(aiLetters, { ...letter, result: 'outdated' })
}

/** What is wrong with the coupon that it sends, if it sends one. */
export const whyUnsound = ({ coupon_amount = 0, min_amount = 0 }: Parameters) =>
  thresholdFault({ discount_type: 3, discount_value: Number(coupon_amount), min_amount: Number(min_amount) })

/** It stands among the shop's other coupons, where its merchant can end it. Who had it on an earlier occasion gets another like it. */
function couponOf(store: Store, rule: CruiseRule, readers: Reader[]): Coupon | undefined {
  const made = store.find(coupons, rule.couponId)
  if (made && !isClaimable(store, made)) return undefined
  const had = made && membersWith(store, made)
  if (made && !readers.some(({ member }) => had!.has(member.memberId))) return made
  const { coupon_amount, min_amount, valid_days } = rule.action as Record<string, number>
  const coupon = makeCoupon(store, rule.shopId, {
    title: `${kinds[rule.kind].name}${coupon_amount}元券`, kind: 3, value: inFen(coupon_amount), minSpend: inFen(min_amount),
    validDays: valid_days, plaza: false,
    ...made && { ...termsOf(made), validDays: made.validDays, validUntil: made.validUntil },
  })
  store.change(cruiseRules, rule.id, { couponId: coupon.id })
  return coupon
}

/** Forms send texts: each takes the kind of the value that it replaces. */
export function converted(known: Parameters = {}, given: unknown): Parameters {
  const fields = Object(given) as Record<string, unknown>
  return Object.fromEntries(Object.entries(known).map(([name, before]) => {
    const value = String(fields[name] ?? before).trim()
    if (!value) refuse('请把内容填写完整')
    if (typeof before === 'boolean') return [name, value === 'true' ? true : value === 'false' ? false : refuse('请填写 true 或 false')]
    const words = choices[name]?.(known)
    if (words && !words.includes(value)) refuse(`只能填写：${words.join('、')}`)
    if (typeof before === 'string') return [name, value.slice(0, LONGEST)]
    const number = Number(value)
    if (!(number > 0 && number <= MOST || number === 0 && name === 'min_amount')) refuse('请填写大于0的数字')
    if (sums.includes(name) ? inYuan(inFen(number)) !== number : !Number.isInteger(number)) refuse(sums.includes(name) ? '金额最多两位小数' : '请填写整数')
    return [name, number]
  }))
}
/** Values that mean something to the app. A rule without a coupon's terms has none to send. */
const choices: Record<string, (known: Parameters) => string[]> = {
  action_type: known => 'coupon_amount' in known ? ['send_coupon', 'send_message'] : ['send_message'],
  event: ({ event }) => event === 'member_join' ? ['member_join'] : festivals,
}
/** In yuan; all other numbers count days or visits. */
const sums = ['coupon_amount', 'min_amount']
const LONGEST = 500
const MOST = 1e6
