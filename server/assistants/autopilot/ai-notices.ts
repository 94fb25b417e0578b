/** Notices that the app writes in a shop's name, within what members bear and what the shop's quota holds; and what came of them. */
import { gte, isNotNull, type SQL, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { quotaOf, useAiOften } from '../../billing/ai-usage/quota'
import type { Backend } from '../../core/call'
import type { Store } from '../../core/store'
import type { ShopMember } from '../../loyalty/members/tables'
import { tellMember, withoutCouponYet } from '../../messaging/notices/send'
import { notices } from '../../messaging/notices/tables'
import { claims, type Coupon } from '../../promotion/coupons/tables'
import { payments, received } from '../../sales/payments/tables'
import { aiLetters, type Result } from './tables'

export interface Reader { member: ShopMember; occasion?: string }
/** What was promised comes, however many coupons came this month. */
interface NoticeDraft { title: string; text: string; coupon?: Coupon; isPromised?: boolean; from: { ruleId: number } | { planId: number } }

/** Gives how many it reached. Who is left out stands in the log with the reason. */
export function sendAiNotices(backend: Backend, shopId: ShopId, { title, text, coupon, isPromised, from }: NoticeDraft, readers: Reader[]): number {
  const { store } = backend
  const mayGet = coupon && !isPromised && new Set(withoutCouponYet(store, shopId, readers.map(({ member }) => member)))
  // A coupon is a use of the AI of its own.
  let left = !coupon || quotaOf(store, shopId, 'ai_marketing').remaining ? quotaOf(store, shopId, 'inbox_messages').remaining : 0
  const log = readers.map(({ member, occasion = '' }) => {
    const result: Result = mayGet && !mayGet.has(member) ? 'limited' : left-- > 0 ? 'sent' : 'spent'
    return { memberId: member.memberId, occasion, result }
  })
  const about = { ...from, shopId, couponId: coupon?.id }
  const [reached, others] = [true, false].map(isSent => log.filter(({ result }) => (result === 'sent') === isSent))
  if (reached.length) useAiOften(store, shopId, 'notice', title, reached.length)
  for (const letter of reached) {
    const notice = tellMember(backend, letter.memberId, { shopId, title, text, couponId: coupon?.id, byAi: true })
    store.add(aiLetters, { ...about, ...letter, noticeId: notice.id })
  }
  store.addAll(aiLetters, about, others)
  if (coupon && reached.length) useAi(store, shopId, 'coupon', `${coupon.title}，${reached.length}人`)
  return reached.length
}

/** Those that the cruise wrote by itself; the merchant's plans are their own. */
export const byCruise = isNotNull(aiLetters.ruleId)

/** What came through the notices since then, and nothing else: a coupon that a notice brought and its reader used, and what they paid with it. */
export function effectsOf(store: Store, shopId: ShopId, since: string, which: SQL = sql`true`) {
  const during = sql`${aiLetters.shopId} = ${shopId} and ${aiLetters.at} >= ${since} and ${aiLetters.result} = 'sent' and ${which}`
  const [{ letters, coupons }] = store.db.all<{ letters: number; coupons: number }>(
    sql`select count(*) as letters, count(${aiLetters.couponId}) as coupons from ${aiLetters} where ${during}`,
  )
  const used = store.db.all<{ memberId: MemberId; paid: number | null; given: number | null }>(sql`
    select ${claims.memberId} as memberId, sum(${payments.discount}) as given, sum(${received}) as paid
    from ${claims} left join ${payments} on ${payments.claimId} = ${claims.id} and ${payments.state} = 'success'
    where ${claims.usedAt} is not null and ${claims.couponId} in (select ${aiLetters.couponId} from ${aiLetters} where ${during})
      and exists (select 1 from ${aiLetters}
        where ${during} and ${aiLetters.memberId} = ${claims.memberId} and ${aiLetters.couponId} = ${claims.couponId} and ${aiLetters.at} <= ${claims.claimedAt})
    group by ${claims.id}`)
  const percent = (part: number, whole: number) => whole ? Math.min(100, Math.round(part / whole * 100)) : 0
  const people = new Set(used.map(({ memberId }) => memberId)).size
  return {
    letters, coupons, used: used.length, people,
    /** What the coupons took off. */
    given: used.reduce((sum, { given }) => sum + (given ?? 0), 0),
    revenue: used.reduce((sum, { paid }) => sum + (paid ?? 0), 0),
    purchases: used.filter(({ paid }) => paid).length,
    conversion: percent(people, letters), redemption: percent(used.length, coupons),
  }
}

/** Somebody who was written to lately waits for the next occasion. */
const REST = 7 * 86400000
export const writtenToLately = (store: Store, shopId: ShopId) => new Set(
  store.all(aiLetters, [{ shopId, result: 'sent' }, gte(aiLetters.at, new Date(Date.now() - REST).toISOString())]).map(({ memberId }) => memberId),
)

export const openedOf = (store: Store, planId: number) =>
  store.db.all<{ count: number }>(
    sql`select count(*) as count from ${aiLetters} join ${notices} on ${notices.id} = ${aiLetters.noticeId} where ${aiLetters.planId} = ${planId} and ${notices.read} = 1`,
  )[0].count
