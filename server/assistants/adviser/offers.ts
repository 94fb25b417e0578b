/** Coupons and red packets: how many were given out, who has them, and what came of them. */
import { gt, gte, isNotNull, isNull, lt } from 'drizzle-orm'
import { couponValueText } from '../../../src/shared/coupon'
import { balanceOf } from '../../billing/money/ledger'
import { DAY, dayOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { couponValue, isClaimable } from '../../promotion/coupons/record'
import { claims, type Coupon, type CouponKind, coupons } from '../../promotion/coupons/tables'
import { welcomes } from '../../promotion/newcomers/tables'
import { campaigns } from '../../promotion/redpackets/tables'
import { FEE, givenBy, redpacketWallet } from '../../promotion/redpackets/wallet'
import { shopFigures } from '../../sales/figures'
import { orders } from '../../sales/orders/tables'
import { visits } from '../../sales/purchases/tables'
import { type Abilities, type Asked, during, money, sentences, within } from './ability'
import { nameOf } from './named'
import { dayText } from './takings/days'
import { isThere } from './wanted'

/** All that the shop ever offered, but no red packets. */
const ownCoupons = ({ store, shop }: Asked) => store.all(coupons, { shopId: shop.id, hidden: false }).filter(({ kind }) => kind !== 5)

const tellUsed = within('开店以来', ({ name, from, to }, asked) => {
  const { store, shop, question } = asked
  const named = openCoupons(asked)
  if (named.length === 1 && name === '开店以来') return `${isThere(question, /[用核划]/.test(question) ? named[0].used : named[0].claimed)}${tellCoupon(named[0])}。`
  const { couponsClaimed, couponsUsed } = shopFigures(store, shop.id, from, to, { byDay: false })
  // Orders are written off at the counter as coupons are.
  if (/核销(?!率)/.test(question) && !/券/.test(question)) {
    const done = store.count(orders, [{ shopId: shop.id, state: 'done' }, during(orders.doneAt, { from, to })])
    return `${isThere(question, done + couponsUsed)}${name}核销了${done}个预订、${couponsUsed}张券。`
  }
  const rate = couponsClaimed ? `，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%` : ''
  // Who asks for those that were used wants them first.
  return /[用核划]/.test(question) ? `${isThere(question, couponsUsed)}${name}用掉${couponsUsed}张券，领出${couponsClaimed}张${rate}。` : `${isThere(question, couponsClaimed)}${name}领出${couponsClaimed}张券，用掉${couponsUsed}张${rate}。`
})

const kinds: [said: RegExp, kind: CouponKind][] = [[/满.{0,4}减/, 1], [/折/, 2], [/代金|抵/, 3], [/礼品|兑换|免费/, 4]]

/** Those that he names, by the end of their title or by their kind; else all. */
function openCoupons(asked: Asked) {
  const { store, question } = asked
  const own = ownCoupons(asked)
  // One that he calls by its whole name may have ended.
  const whole = own.filter(({ title }) => question.includes(title))
  const all = (whole.length ? whole : own.filter(coupon => coupon.active && isClaimable(coupon)))
    .map(coupon => ({ ...coupon, used: store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) }))
  if (/上[次回]|刚发/.test(question)) return all.toSorted((a, b) => b.id - a.id).slice(0, 1)
  const called = all.filter(({ title }) => [title.slice(0, 3), title.slice(-3)].some(part => question.includes(part)))
  const alike = all.filter(({ kind }) => kinds.some(([said, of]) => of === kind && said.test(question)))
  return called.length ? called : alike.length ? alike : all
}

const worthOf = (coupon: Pick<Coupon, 'kind' | 'value' | 'minSpend'>) => `${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}${coupon.minSpend ? `，满${money(coupon.minSpend)}能用` : ''}`

/** What each is worth and until when, where there is a date. */
function tellTerms(asked: Asked): string {
  const welcome = /新人|新客|入会/.test(asked.question) && asked.store.first(welcomes, { shopId: asked.shop.id, enabled: true })
  if (welcome) return `新人券（${worthOf(welcome)}）没有统一的到期日：客人入会拿到以后，${welcome.validDays}天内有效。`
  const open = openCoupons(asked).map(coupon => `${coupon.title}（${worthOf(coupon)}）${coupon.validUntil ? `${dayText(dayOf(coupon.validUntil))}到期` : coupon.validDays ? `领到后${coupon.validDays}天内有效` : '一直有效'}`)
  return open.length ? `${open.join('，')}。` : '现在没有正在发的券。'
}

const tellCoupon = ({ title, total, claimed, used }: ReturnType<typeof openCoupons>[number]) => `${title}（领了${claimed}张，用了${used}张${total < 0 ? '' : `，剩${total - claimed}张`}）`

function tellOpen(asked: Asked): string {
  const open = openCoupons(asked)
  return open.length ? `正在发的有${open.map(tellCoupon).join('、')}。` : '现在没有正在发的券。'
}

/** "哪张券领的人最多". */
function tellMost(asked: Asked): string {
  const byClaims = /领/.test(asked.question)
  const [best, ...others] = openCoupons(asked).sort((a, b) => byClaims ? b.claimed - a.claimed : b.used - a.used)
  return best ? `${byClaims ? '领的人' : '用的人'}最多的是${tellCoupon(best)}${others.length ? `，后面是${others.map(tellCoupon).join('、')}` : ''}。` : '现在没有正在发的券。'
}

const MANY = 10

/** Who has one, or used it: the last ones first. */
const tellHolders = within('近30天', ({ name, from, to }, asked) => {
  const { store, question } = asked
  const isIdle = /没用/.test(question)
  const isUsed = /[用核划]/.test(question) && !isIdle
  const at = isUsed ? claims.usedAt : claims.claimedAt
  const own = ownCoupons(asked)
  const named = own.filter(({ title }) => question.includes(title) || question.includes(title.slice(-3)))
  const found = store.all(claims, [{ couponId: (named.length ? named : own).map(({ id }) => id) }, during(at, { from, to }), isIdle ? isNull(claims.usedAt) : undefined], { order: isUsed ? '-usedAt' : '-claimedAt' })
  const names = [...new Set(found.map(({ memberId }) => nameOf(store, { memberId })))]
  return names.length ? `${name}${isUsed ? '用了券' : isIdle ? '领了券还没用' : '领了券'}的有${names.length}位：${names.slice(0, MANY).join('、')}${names.length > MANY ? '等' : ''}。` : `${name}没有人${isUsed ? '用过' : '领过'}券。`
})

/** Wants to know whether to go on with it. */
const OPINION = /没人用|效果|多少钱|花了|为[啥什]|删|算了|还发|要不要|值|管用|有没有用|有用[吗不没]|没用|划算|[亏赚停撤换]|白发|意思|到底|图个|该/
const ENDS = /(?:什么时候|啥时候|几时|几号|哪天|多久).{0,4}(?:到期|过期|截止|结束|失效|停)|有效期|到(?:什么时候|几号|哪天)|用多久|会不会过期|几折|多少钱(?:的|一张)|面额|门槛|减多少|[一每][张个].{0,3}多少/
const EXPIRING = /^(?!.*(?:拿|给不给|还能)).*(?:过期|到期)/

const WEEK = 7
function tellExpiring(asked: Asked): string {
  const own = ownCoupons(asked)
  const now = new Date().toISOString()
  const soon = own.map(({ id, title }) => ({ title, count: asked.store.count(claims, [{ couponId: id, usedAt: null }, gt(claims.validUntil, now), lt(claims.validUntil, new Date(Date.now() + WEEK * DAY).toISOString())]) })).filter(({ count }) => count)
  return soon.length ? `${WEEK}天内到期、客人还没用的：${soon.map(({ title, count }) => `${title}${count}张`).join('、')}。想提醒他们，在“生意Marrowind”→“标签”→“精准营销”发条站内信。` : `${WEEK}天内没有客人手里的券到期。`
}

const LITTLE = 10
/** Of ten that were claimed at least two come back. */
const USED = 20

/** Which coupons are worth going on with, and what they cost so far. */
function tellWorth(asked: Asked): string {
  const { question } = asked
  const open = openCoupons(asked)
  if (!open.length) return '现在没有正在发的券。'
  const isGood = ({ used, claimed }: typeof open[number]) => shareOf(used, claimed) >= USED
  const tell = (some: typeof open) => some.map(({ title, kind, value, claimed, used }) => `${title}（领${claimed}张，用${used}张${used && (kind === 1 || kind === 3) ? `，让出${money(value * used)}` : ''}）`).join('、')
  const [good, idle, early] = [open.filter(isGood), open.filter(one => !isGood(one) && one.claimed >= LITTLE), open.filter(one => !isGood(one) && one.claimed < LITTLE)]
  return sentences(
    good.length && `值得继续发：${tell(good)}。`,
    idle.length && `没什么用，可以停掉或换个力度：${tell(idle)}。`,
    early.length && `领的人还少，看不出来：${tell(early)}。`,
    /[亏赚]|划算/.test(question) && '券带来的客人多花了多少、成本多少，记录里没有，算不出赚还是亏。',
  )
}

function tellLeft(asked: Asked): string {
  const left = asked.store.count(claims, [{ couponId: ownCoupons(asked).map(({ id }) => id), usedAt: null }, gt(claims.validUntil, new Date().toISOString())])
  return `客人手里还有${left}张没用、也没过期的券。`
}

const tellBrought = within('开店以来', ({ name, from, to }, asked) => {
  const used = asked.store.all(claims, [{ couponId: ownCoupons(asked).map(({ id }) => id) }, during(claims.usedAt, { from, to })])
  return `${name}用券来的客人有${new Set(used.map(({ memberId }) => memberId)).size}位，一共用了${used.length}张。没有券他们来不来，记录里看不出来。`
})

/** Only what is on offer now, without a sum of the past. */
const OPEN = /有哪些|有没有(?:活动|优惠|券)|几种|(?:有|做|搞|设|发)了?(?:什么|啥|哪些|哪几)|什么(?:活动|优惠)|哪些(?:活动|优惠|券)|在[发做]|还在|还?剩|有剩|发完|几张券在/

const ways: [said: RegExp, tell: (asked: Asked) => string][] = [
  [ENDS, tellTerms], [EXPIRING, tellExpiring], [/没用掉|在外面|多少.{0,3}没用/, tellLeft], [/带来|拉来|来了多少/, tellBrought], [/谁|是哪些|哪些人|哪几个人|被.{0,3}人领/, tellHolders], [/哪[张个种].*(?:最|多|好)/, tellMost], [OPINION, tellWorth], [OPEN, tellOpen],
]

/** How many of the packets were taken, by whom, and what became of the money. */
function tellPackets({ store, shop: { id }, question }: Asked): string {
  const own = store.all(coupons, { shopId: id, kind: 5 })
  const couponId = own.map(({ id }) => id)
  const wallet = `红包钱包里还有${money(balanceOf(store, redpacketWallet(id)))}。`
  const given = `红包一共发出${money(givenBy(store, id))}。`
  const taken = `一共被领了${own.reduce((all, { claimed }) => all + claimed, 0)}个`
  if (/谁|哪些人|什么人/.test(question)) {
    const names = [...new Set(own.length ? store.all(claims, { couponId }, { order: '-claimedAt' }).map(({ memberId }) => nameOf(store, { memberId })) : [])]
    return names.length ? `领过红包的有${names.length}位，最近的在前：${names.slice(0, MANY).join('、')}${names.length > MANY ? '等' : ''}。` : `${taken}，是谁没有记录。`
  }
  // Of those who took one, who bought something from that day on.
  if (/带来|效果|有没有用|有用吗|划算|值|消费|到店|来了/.test(question)) {
    const known = own.length ? store.all(claims, { couponId }) : []
    const came = known.filter(({ memberId, claimedAt }) => store.has(visits, [{ memberId, shopId: id }, gte(visits.day, dayOf(claimedAt)), gt(visits.purchases, 0)]))
    const people = (some: typeof known) => new Set(some.map(({ memberId }) => memberId)).size
    return `${given}${known.length ? `领过的有${people(known)}位，后来来消费过的有${people(came)}位。` : '领的人后来来没来消费，没有记录。'}`
  }
  const ends = own.flatMap(({ title, validUntil, value }) => validUntil && dayOf(validUntil) >= dayOf() ? [`${title}每个${money(value)}，${dayText(dayOf(validUntil))}结束`] : [])
  if (ENDS.test(question)) return ends.length ? `${ends.join('；')}，领完就提前停。` : '现在没有定了结束日期的红包。'
  if (/[领抢]|几个|发完/.test(question)) {
    const out = own.filter(coupon => isClaimable(coupon) && store.has(campaigns, { couponId: coupon.id, closedAt: null }))
    return `红包${taken}，${out.length ? `正在发的还剩${out.reduce((all, { total, claimed }) => all + Math.max(0, total - claimed), 0)}个没领` : '现在没有正在发的'}。`
  }
  return /钱包|余额|账[上户]|还[有剩]/.test(question) ? wallet : `${given}${wallet}${/手续费|充/.test(question) ? `充值有${FEE}%的手续费。` : ''}`
}

export const offers = {
  coupons: {
    answer: asked => (ways.find(([said]) => said.test(asked.question))?.[1] ?? tellUsed)(asked),
  },
  packets: {
    answer: tellPackets,
  },
} satisfies Abilities
