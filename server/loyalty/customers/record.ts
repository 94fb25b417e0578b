/** A shop's member in the words of the pages that list them: the merchant's own lists, and the data center's. */
import { inYuan } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { sumsOf } from '../../sales/purchases/sums'
import { tagsOf } from '../member-tags/tags'
import type { ShopMember } from '../members/tables'
import { mealOf, usualCategories, usualHour } from './habits'
import { churnRisk, daysSince, repurchaseIntent, scoresOf, segmentOf, stageOf } from './standing'

/** Loyal members count as active where there is no word for them. */
const listedStage = (member: ShopMember) => stageOf(member).replace('loyal', 'active')

/** Days between two purchases. Who bought twice within one day has no rhythm yet. */
export function rhythmOf({ firstPurchaseAt, lastPurchaseAt, purchases }: ShopMember): number | undefined {
  const days = firstPurchaseAt && lastPurchaseAt ? daysSince(firstPurchaseAt, Date.parse(lastPurchaseAt)) : 0
  return days && purchases > 1 ? Math.max(1, Math.round(days / (purchases - 1))) : undefined
}

/** They came regularly once, and have missed three times since. */
export const hasStayedAway = (member: ShopMember): boolean =>
  Boolean(member.lastPurchaseAt) && daysSince(member.lastPurchaseAt!) > Math.max(7, 3 * (rhythmOf(member) ?? Infinity))

/** Of those who have one, on average. */
export function usualRhythm(members: ShopMember[]): number | undefined {
  const rhythms = members.flatMap(member => rhythmOf(member) ?? [])
  return rhythms.length ? Math.round(rhythms.reduce((sum, days) => sum + days) / rhythms.length) : undefined
}

/** Days, as the resident's own footprints count them: who bought twice on one was there once. */
export const visitsOf = (store: Store, { shopId, memberId }: ShopMember): number => sumsOf(store, shopId, memberId).been.visits

/** One for each yuan spent at the shop; what they have in the whole town is theirs to know. */
const pointsAt = ({ spent }: ShopMember) => Math.floor(spent / 100)

const LEVEL_EVERY = 20000
export const levelOf = ({ spent }: ShopMember) => Math.min(9, 1 + Math.floor(spent / LEVEL_EVERY))

export function customerRecord(store: Store, row: ShopMember, usual: number) {
  const { memberId, shopId, spent, purchases, joinedAt, leftAt, lastPurchaseAt } = row
  const member = store.find(members, memberId)
  const scores = scoresOf(row, usual)
  const average = purchases ? inYuan(Math.round(spent / purchases)) : 0
  const tags = tagsOf(store, row, usual)
  return {
    id: memberId, memberId, mid: memberId, member_id: memberId,
    avatar: member?.avatar ?? '', nickname: row.name ?? member?.nickname ?? '', phone: row.phone ?? '未授权',
    level: levelOf(row), lifecycle: listedStage(row), status: listedStage(row),
    rfmScore: scores.recency * 100 + scores.frequency * 10 + scores.money, rfmLabel: segmentOf(scores),
    joinDate: leftAt ? undefined : joinedAt, totalPoints: pointsAt(row),
    churnRisk: Math.max(churnRisk(row), hasStayedAway(row) ? 50 : 0), repurchaseIntent: repurchaseIntent(scores),
    totalAmount: inYuan(spent), total_consume: inYuan(spent), avgOrderAmount: average,
    totalOrders: purchases, order_count: purchases, visit_count: visitsOf(store, row), avgFrequencyDays: rhythmOf(row),
    preferredTimeSlot: mealOf(usualHour(store, shopId, memberId)), preferredCategories: usualCategories(store, shopId, memberId),
    systemTags: tags.filter(({ byRule }) => byRule).map(({ name }) => name),
    customTags: tags.filter(({ byRule }) => !byRule).map(({ name }) => name),
    lastOrderAt: lastPurchaseAt, lastVisitAt: lastPurchaseAt, last_consume_at: lastPurchaseAt,
  }
}
