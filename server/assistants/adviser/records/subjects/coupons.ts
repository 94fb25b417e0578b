/** The shop's coupons, each by how many were taken and used, and each that somebody holds. */
import { isNotNull } from 'drizzle-orm'
import { dayOf } from '../../../../core/town-time'
import { savedWith } from '../../../../promotion/coupons/saved'
import { type Claim, claims, type Coupon, coupons } from '../../../../promotion/coupons/tables'
import { receivedOf } from '../../../../sales/payments/settle'
import { payments } from '../../../../sales/payments/tables'
import type { Days } from '../../../../tools/hearing/period'
import { during, money } from '../../ability'
import { nameOf } from '../../named'
import type { Asked } from '../../question'
import type { Subject } from './subject'

/**
 * Answers questions on a shop's coupons from two sides: each coupon with counts and money reckoned
 * from its claims, and each single claim with the member who holds it. Both sides share one list
 * of the shop's own coupons and one way to find those a question names. Index.ts tries the coupons
 * first and turns to the claims when that gives no answer.
 */
const RED_PACKET = 5
/**
 * Inactive coupons stay in, so one that is no longer given out can still be asked for by name;
 * only the unnamed list of ofCoupons narrows to active ones.
 */
const own = ({ store, shop }: Asked) => store.all(coupons, { shopId: shop.id, hidden: false }).filter(({ kind }) => kind !== RED_PACKET)
/**
 * A kind without an entry falls back to the whole title in namedIn. There Math.max is -1 only if
 * none of the three parts is in the question, so one hit is enough to keep a coupon.
 */
const KINDS: Partial<Record<Coupon['kind'], string>> = { 1: '满减', 2: '折扣', 3: '代金', 4: '礼品' }
/** By the end of their title, by its beginning, or by their kind: 代金券, 桂花冻, 满减券. */
const namedIn = (asked: Asked) => own(asked).map(coupon => ({ coupon, at: Math.max(...[coupon.title.slice(0, 3), coupon.title.slice(-3), KINDS[coupon.kind] ?? coupon.title].map(part => asked.said.about.indexOf(part))) })).filter(({ at }) => at >= 0).sort((a, b) => a.at - b.at).map(({ coupon }) => coupon)

/**
 * Gives rows and not a count, because the money figures need each claim to find its payment or its
 * saving. Without days, any claim with a usedAt counts.
 */
const usedOf = ({ id }: Coupon, { store }: Asked, days?: Days): Claim[] => store.all(claims, [{ couponId: id }, days ? during(claims.usedAt, days) : isNotNull(claims.usedAt)])
/**
 * Days go by when the claim was taken, not by when it was used.
 */
const takenOf = ({ id }: Coupon, { store }: Asked, days?: Days) => store.count(claims, [{ couponId: id }, ...days ? [during(claims.claimedAt, days)] : []])
/**
 * A coupon that nobody took gives 0 instead of dividing by zero; 3 used of 8 is 37.5 and becomes
 * 38.
 */
const percent = (part: number, whole: number) => whole ? Math.round(part / whole * 100) : 0

/**
 * 没用 also fits the pattern for 用, and stands ahead of it. Money brought in counts only claims with
 * a payment in state success; the others add 0. A total below zero gives 0 left, while 100 with 30
 * claimed gives 70.
 */
export const ofCoupons: Subject<Coupon> = {
  unit: '种', called: '券', alone: ['trait', 'rank'],
  traits: [{ said: /一张[^，,]{0,3}没[^，,]{0,3}用?[^，,]{0,2}/, what: () => '用掉过', whose: (asked, days) => coupon => usedOf(coupon, asked, days).length > 0 }], name: ({ title }) => title, all: asked => own(asked).filter(({ active }) => active), named: namedIn,
  figures: [
    { said: /率|比例|几成/, called: '用掉的比例', most: '用掉的比例最高', least: '用掉的比例最低', of: (coupon, asked, days) => percent(usedOf(coupon, asked, days).length, takenOf(coupon, asked, days)), tell: value => `${value}%` },
    { said: /没用/, asked: /没用[^，,]{0,4}(?:几|多少)/, called: '没用掉', unit: '张', most: '没用掉的最多', least: '没用掉的最少', of: (coupon, asked, days) => takenOf(coupon, asked, days) - usedOf(coupon, asked, days).length, tell: value => `${value}张没用`, isSum: true },
    { said: /生意|带|收/, asked: /生意|带来/, called: '带来', unit: '元', most: '带来的收款最多', least: '带来的收款最少', of: (coupon, asked, days) => usedOf(coupon, asked, days).reduce((sum, { id }) => { const payment = asked.store.first(payments, { claimId: id, state: 'success' }); return sum + (payment ? receivedOf(payment) : 0) }, 0), tell: value => `带来收款${money(value)}`, isSum: true },
    { said: /[让省]|优惠了|减[了掉]/, asked: /[减让省]了?(?:多少|得|的)/, called: '让出', unit: '元', most: '让得最多', least: '让得最少', of: (coupon, asked, days) => usedOf(coupon, asked, days).reduce((sum, claim) => sum + savedWith(asked.store, claim), 0), tell: value => `让出${money(value)}`, isSum: true },
    { said: /剩/, called: '剩下', unit: '张', most: '剩得最多', least: '剩得最少', of: ({ total, claimed }) => total < 0 ? 0 : total - claimed, tell: value => `剩${value}张`, isSum: true },
    { said: /领/, asked: /领[^，,]{0,4}(?:几|多少)/, called: '领走', unit: '张', most: '领的人最多', least: '领的人最少', of: takenOf, tell: value => `${value}张`, isSum: true },
    { said: /用|核销/, asked: /用[^，,]{0,4}(?:几|多少)/, called: '用掉', unit: '张', most: '用得最多', least: '用得最少', of: (coupon, asked, days) => usedOf(coupon, asked, days).length, tell: value => `${value}张`, isSum: true },
  ],
}

/**
 * Takes in both ends. Each trait of ofClaims passes its own time, so "十一月领的" looks at claimedAt
 * and 用掉 at usedAt.
 */
const isOn = (time: string, { from, to }: Days) => dayOf(time) >= from && dayOf(time) <= to

/** "十一月领的见面券用掉了几张" */
export const ofClaims: Subject<Claim> = {
  unit: '张', called: '券', isCounted: true, name: ({ memberId }, { store }) => nameOf(store, { memberId }), figures: [],
  all(asked) {
    const named = namedIn(asked)
    // Without a named coupon the claims of all the shop's own coupons are taken, and the traits
    // then narrow them.
    return asked.store.all(claims, { couponId: (named.length ? named : own(asked)).map(({ id }) => id) }, { order: '-claimedAt' })
  },
  traits: [
    { said: /过期|到期|作废/, what: () => '过期', whose: (_, days) => ({ validUntil }) => Boolean(validUntil) && (days ? isOn(validUntil!, days) : validUntil! < new Date().toISOString()) },
    { said: /领(?:了|走|过|出去?)?的?/, what: () => '领走', whose: (_, days) => ({ claimedAt }) => !days || isOn(claimedAt, days) },
    { said: /(?<!新)用(?!户)(?:了|掉|过|完)?的?|核销/, what: () => '用掉', whose: (_, days) => ({ usedAt }) => Boolean(usedAt) && (!days || isOn(usedAt!, days)) },
  ],
}
