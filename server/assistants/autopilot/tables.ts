import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, integer, number, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** What a merchant lets the app do by itself. */
export const cruises = table('cruises', { id: id(), shopId: number<ShopId>(), enabled: flag(), plaza: flag() }, row => [uniqueIndex('cruises_shop').on(row.shopId)])

export type RuleKind = 'birthday' | 'sleep_wake' | 'new_customer' | 'repurchase' | 'lost_warning' | 'amount_reward' | 'festival'
export type Parameters = Record<string, string | number | boolean>

/** Whom the app writes to, when, and what. */
export const cruiseRules = table('cruiseRules', {
  id: id(), shopId: number<ShopId>(), kind: text().$type<RuleKind>().notNull(), enabled: flag(true),
  trigger: record<Parameters>(), action: record<Parameters>(),
  /** What it gives; made when it first sends. */
  couponId: integer(),
}, row => [uniqueIndex('cruiseRules_kind').on(row.shopId, row.kind)])
export type CruiseRule = Row<typeof cruiseRules>

export type PlanKind = 'recall' | 'birthday' | 'promo' | 'newbie'
export type PlanState = 'pending' | 'confirmed' | 'completed'

/** Tells a plan without a coupon from an older one, which has no word on it. */
export const NO_COUPON = 0

/** One notice to some members, which the merchant has agreed to. */
export const actionPlans = table('actionPlans', {
  id: id(), shopId: number<ShopId>(), kind: text().$type<PlanKind>().notNull(), title: text().notNull(), text: words(),
  couponId: integer(), state: text().$type<PlanState>().notNull().default('pending'), aimedAt: count(), createdAt: time(),
}, row => [index('actionPlans_shop').on(row.shopId)])
export type ActionPlan = Row<typeof actionPlans>

/** What a merchant was last shown of each kind: if they agree, these words go out. */
export const letterDrafts = table('letterDrafts', {
  id: id(), shopId: number<ShopId>(), kind: text().$type<PlanKind>().notNull(), couponId: number(), text: text().notNull(), at: time(),
}, row => [uniqueIndex('letterDrafts_kind').on(row.shopId, row.kind)])

export type Result = 'sent' | 'limited' | 'spent' | 'outdated'

/** Whom the app wrote to in a shop's name, or why it didn't. A rule has one for each member and occasion. */
export const aiLetters = table('aiLetters', {
  id: id(), shopId: number<ShopId>(), ruleId: integer(), planId: integer(), memberId: number<MemberId>(), occasion: words(),
  noticeId: integer(), couponId: integer(), result: text().$type<Result>().notNull(), at: time(),
}, row => [
  uniqueIndex('aiLetters_once').on(row.ruleId, row.memberId, row.occasion), index('aiLetters_shop').on(row.shopId, row.result, row.at), index('aiLetters_plan').on(row.planId),
  index('aiLetters_reader').on(row.shopId, row.memberId, row.couponId, row.at),
])
