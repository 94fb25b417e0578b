/** Coupons and red packets: how many were given out, and what came of them. */
import { gt, isNotNull, lt } from 'drizzle-orm'
import { isClaimable } from '../coupons/record'
import { claims, coupons } from '../coupons/tables'
import { shareOf } from '../customers/standing'
import { balanceOf } from '../money/ledger'
import { FEE, givenBy, walletOf } from '../redpackets/wallet'
import { DAY } from '../town-time'
import { type Abilities, type Asked, inFigures, money, sentences } from './ability'

/**
 * The rate is left out when nothing was claimed and held at 100, for more may be used than
 * claimed: 5 used against 4 claimed would read 125%.
 */
const used = inFigures('开店以来', ({ couponsClaimed, couponsUsed }, when) =>
  `${when}领出${couponsClaimed}张券，用掉${couponsUsed}张${couponsClaimed ? `，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%` : ''}。`)

function tellOpen({ store, shop }: Asked): string {
  const open = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  // A negative total has no remainder to tell. Otherwise it is total less claimed: 100 and 37
  // leave 63.
  return open.length ? `正在发的有${open.map(({ id, title, total, claimed }) => `${title}（领了${claimed}张，用了${store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)])}张${total < 0 ? '' : `，剩${total - claimed}张`}）`).join('、')}。` : '现在没有正在发的券。'
}

/** Wants to know whether to go on with it. */
const OPINION = /没人用|为[啥什]|删|算了|还发|要不要|值|管用|有没有用|有用[吗不没]|没用|划算|[亏赚停撤换]|白发|意思|到底|图个|该/
/**
 * The lookahead turns away the whole question if 拿, 给不给 or 还能 stands anywhere in it. 快过期的券有几张
 * matches, 过期的券还能用吗 doesn't.
 */
const EXPIRING = /^(?!.*(?:拿|给不给|还能)).*(?:过期|到期)/

const WEEK = 7
function tellExpiring({ store, shop }: Asked): string {
  // Unlike tellOpen this doesn't ask for active ones: a coupon that is no longer given out may
  // still be in customers' hands.
  const own = store.all(coupons, { shopId: shop.id, hidden: false }).filter(({ kind }) => kind !== 5)
  const now = new Date().toISOString()
  // Counts claims that are unused, still valid now and lapse within the week. ISO times in the
  // same form compare correctly as text. Coupons with no such claim drop out.
  const soon = own.map(({ id, title }) => ({ title, count: store.count(claims, [{ couponId: id, usedAt: null }, gt(claims.validUntil, now), lt(claims.validUntil, new Date(Date.now() + WEEK * DAY).toISOString())]) })).filter(({ count }) => count)
  return soon.length ? `${WEEK}天内到期、客人还没用的：${soon.map(({ title, count }) => `${title}${count}张`).join('、')}。想提醒他们，在“生意Marrowind”→“标签”→“精准营销”发条站内信。` : `${WEEK}天内没有客人手里的券到期。`
}

/**
 * With fewer claims than this a low rate proves nothing, and the coupon is put under early instead
 * of idle.
 */
const LITTLE = 10
/** Of ten that were claimed at least two come back. */
const USED = 20

/** Which coupons are worth going on with, and what they cost so far. */
function tellWorth({ store, shop, question }: Asked): string {
  const all = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  // The last three characters of a title are enough to name it. If the question names none, all
  // open coupons are judged.
  const named = all.filter(({ title }) => question.includes(title) || question.includes(title.slice(-3)))
  const open = (named.length ? named : all).map(coupon => ({ ...coupon, used: store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) }))
  if (!open.length) return '现在没有正在发的券。'
  const isGood = ({ used, claimed }: typeof open[number]) => shareOf(used, claimed) >= USED
  // What was given away is told only for kinds 1 and 3, as value times uses: 500 cents used 12
  // times make 60 yuan.
  const tell = (some: typeof open) => some.map(({ title, kind, value, claimed, used }) => `${title}（领${claimed}张，用${used}张${used && (kind === 1 || kind === 3) ? `，让出${money(value * used)}` : ''}）`).join('、')
  // Each coupon falls into just one group, and a good rate goes before a small number: 1 used of 3
  // claimed is good, 1 of 12 is idle, 0 of 4 is early.
  const [good, idle, early] = [open.filter(isGood), open.filter(one => !isGood(one) && one.claimed >= LITTLE), open.filter(one => !isGood(one) && one.claimed < LITTLE)]
  return sentences(
    good.length && `值得继续发：${tell(good)}。`,
    idle.length && `没什么用，可以停掉或换个力度：${tell(idle)}。`,
    early.length && `领的人还少，看不出来：${tell(early)}。`,
    /[亏赚]|划算/.test(question) && '券带来的客人多花了多少、成本多少，记录里没有，算不出赚还是亏。',
  )
}

export const offers = {
  coupons: {
    // The order decides where both patterns match: 券快到期了还发吗 is answered with what expires, not
    // with an opinion.
    answer: asked => EXPIRING.test(asked.question) ? tellExpiring(asked) : OPINION.test(asked.question) ? tellWorth(asked) : `${used(asked)}${tellOpen(asked)}`,
  },
  packets: {
    answer: ({ store, shop: { id } }) => sentences(
      `红包一共发出${money(givenBy(store, id))}，红包钱包里还有${money(balanceOf(store, walletOf(id)))}。`,
      `充值有${FEE}%的手续费。`,
    ),
  },
} satisfies Abilities
