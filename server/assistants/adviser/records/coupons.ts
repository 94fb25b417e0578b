/** Coupons and red packets: how many were given out, who has them, and what came of them. */
import { gt, gte, isNotNull, lt } from 'drizzle-orm'
import { couponValueText } from '../../../../src/shared/coupon'
import { balanceOf } from '../../../billing/money/ledger'
import { DAY, dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { couponValue, isClaimable } from '../../../promotion/coupons/record'
import { savedWith } from '../../../promotion/coupons/saved'
import { type Claim, claims, type Coupon, type CouponKind, coupons } from '../../../promotion/coupons/tables'
import { welcomes } from '../../../promotion/newcomers/tables'
import { campaigns } from '../../../promotion/redpackets/tables'
import { FEE, givenBy, redpacketWallet } from '../../../promotion/redpackets/wallet'
import { orders } from '../../../sales/orders/tables'
import { visits } from '../../../sales/purchases/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records, sentences } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, isMeant, notYet, onlyNow, whenText } from '../question'
import { dayText } from '../takings/days'
import { thereIs } from '../yes-no'
import { type Rows, tellRows } from './rows'

const RED_PACKET = 5
/** All that the shop ever offered, but no red packets. */
export const ownCoupons = ({ store, shop }: Asked) => store.all(coupons, { shopId: shop.id, hidden: false }).filter(({ kind }) => kind !== RED_PACKET)

const kinds: [said: RegExp, kind: CouponKind][] = [[/满.{0,4}减/, 1], [/折/, 2], [/代金|抵/, 3], [/礼品|兑换|免费/, 4]]

/** Those that they name, by the end of their title or by their kind. */
export function couponsNamed<Own extends Coupon>({ said: { about } }: Asked, all: Own[]): Own[] {
  const called = all.filter(({ title }) => [title, title.slice(0, 3), title.slice(-3)].some(part => about.includes(part)))
  return called.length ? called : all.filter(({ kind }) => kinds.some(([said, of]) => of === kind && said.test(about)))
}

/** What is on offer now: those that they name, else all. */
function openCoupons(asked: Asked) {
  const { store, said: { about } } = asked
  const own = ownCoupons(asked)
  // One that they call by its whole name may have ended.
  const whole = own.filter(({ title }) => about.includes(title))
  const all = (whole.length ? whole : own.filter(coupon => coupon.active && isClaimable(coupon)))
    .map(coupon => ({ ...coupon, used: store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) }))
  if (/上[次回]|刚发/.test(about)) return all.toSorted((a, b) => b.id - a.id).slice(0, 1)
  const named = couponsNamed(asked, all)
  return named.length ? named : all
}

const IDLE = /没用/
const USED = /(?<!没)[用核划]/

/** What newcomers get: one of the coupons, or one that is made of the shop's own words. */
function welcomeOf({ store, shop: { id: shopId } }: Asked): Coupon[] {
  const chosen = store.first(welcomes, { shopId })?.couponId
  return store.all(coupons, chosen ? { id: chosen } : { shopId, hidden: true })
}
const isOfNewcomers = ({ said: { about } }: Asked) => /新人券|新客券|入会.{0,3}券/.test(about)

const claimsOn = (asked: Asked, at: 'usedAt' | 'claimedAt', days: Pick<Days, 'from' | 'to'>): Claim[] => {
  const own = ownCoupons(asked)
  const named = couponsNamed(asked, own)
  const meant = isOfNewcomers(asked) ? welcomeOf(asked) : named.length ? named : own
  return asked.store.all(claims, [{ couponId: meant.map(({ id }) => id) }, during(claims[at], days)], { order: `-${at}` }).filter(claim => isMeant(asked, claim[at]!))
}
/** "最后一张券是谁用的" */
const oneOf = (claim: Claim, asked: Asked) => `${holder(claim, asked).name}的${asked.store.find(coupons, claim.couponId)?.title ?? '券'}（${dayText(dayOf(claim.usedAt ?? claim.claimedAt))}）`

const holder = ({ memberId }: Claim, { store }: Asked) => ({ id: memberId, name: nameOf(store, { memberId }) })

const claimed: Rows<Claim> = {
  unit: '张', what: '领走的券', did: '领了券', usual: '近30天', all: (asked, days) => claimsOn(asked, 'claimedAt', days), at: ({ claimedAt }) => claimedAt, who: holder, one: oneOf,
  kinds: [{ said: IDLE, what: '领了还没用的券', did: '领了券还没用', is: ({ usedAt }) => !usedAt }],
}
const used: Rows<Claim> = { unit: '张', what: '用掉的券', did: '用了券', usual: '近30天', all: (asked, days) => claimsOn(asked, 'usedAt', days), at: ({ usedAt }) => usedAt!, who: holder, one: oneOf }

/** What the used ones took off, and of each at the counter what it is worth. */
function tellSaved(asked: Asked): string {
  const days = daysMeant(asked, '开店以来')
  if (isAhead(days)) return notYet(days)
  const back = claimsOn(asked, 'usedAt', days)
  return `${whenText(asked, days)}用掉${back.length}张券，一共减了${money(back.reduce((sum, claim) => sum + savedWith(asked.store, claim), 0))}。`
}

const tellHolders = (asked: Asked) => tellRows(USED.test(asked.said.about) ? used : claimed, asked)

function tellUsed(asked: Asked): string {
  const { store, shop, said: { about, wants } } = asked
  if (wants.comparison || wants.day || asked.said.days.length > 1) return tellHolders(asked)
  const days = daysMeant(asked, '开店以来')
  if (isAhead(days)) return notYet(days)
  const isUsed = /[用核划]/.test(about)
  const named = openCoupons(asked)
  if (named.length === 1 && days.name === '开店以来' && !asked.said.hours) return `${thereIs(asked, isUsed ? named[0].used : named[0].claimed)}${tellCoupon(named[0])}。`
  const [out, back] = [claimsOn(asked, 'claimedAt', days).length, claimsOn(asked, 'usedAt', days).length]
  const when = whenText(asked, days)
  // Orders are written off at the counter as coupons are.
  if (/核销(?!率)/.test(about) && !/券/.test(about)) {
    const done = store.all(orders, [{ shopId: shop.id, state: 'done' }, during(orders.doneAt, days)]).filter(({ doneAt }) => isMeant(asked, doneAt!)).length
    return `${thereIs(asked, done + back)}${when}核销了${done}个预订、${back}张券。`
  }
  const what = isOfNewcomers(asked) ? '新人券' : '券'
  const rate = out >= back && out ? `，核销率${shareOf(back, out)}%` : ''
  // Who asks for those that were used wants them first.
  return isUsed ? `${thereIs(asked, back)}${when}用掉${back}张${what}，领出${out}张${rate}。` : `${thereIs(asked, out)}${when}领出${out}张${what}，用掉${back}张${rate}。`
}

const worthOf = (coupon: Pick<Coupon, 'kind' | 'value' | 'minSpend'>) => `${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}${coupon.minSpend ? `，满${money(coupon.minSpend)}能用` : ''}`

/** What each is worth and until when, where there is a date. */
function tellTerms(asked: Asked): string {
  const welcome = /新人|新客|入会/.test(asked.said.about) && asked.store.first(welcomes, { shopId: asked.shop.id, enabled: true })
  if (welcome) return `新人券（${worthOf(welcome)}）没有统一的到期日：客人入会拿到以后，${welcome.validDays}天内有效。`
  const endOf = ({ validUntil, validDays }: Coupon) => validUntil ? `${dayText(dayOf(validUntil))}到期` : validDays ? `领到后${validDays}天内有效` : '一直有效'
  const open = openCoupons(asked).map(coupon => `${coupon.title}（${worthOf(coupon)}）${endOf(coupon)}`)
  return open.length ? `${open.join('，')}。` : NONE
}

const NONE = '现在没有正在发的券。'
const tellCoupon = ({ title, total, claimed, used }: ReturnType<typeof openCoupons>[number]) => `${title}（领了${claimed}张，用了${used}张${total < 0 ? '' : `，剩${total - claimed}张`}）`

function tellOpen(asked: Asked): string {
  const open = openCoupons(asked)
  return open.length ? `正在发的有${open.map(tellCoupon).join('、')}。` : NONE
}

/** "哪张券领的人最多". */
function tellMost(asked: Asked): string {
  const byClaims = /领/.test(asked.said.about)
  const isLeast = asked.said.wants.best === 'least'
  const [best, ...others] = openCoupons(asked).sort((a, b) => (byClaims ? b.claimed - a.claimed : b.used - a.used) * (isLeast ? -1 : 1))
  const what = `${byClaims ? '领的人' : '用的人'}最${isLeast ? '少' : '多'}`
  return best ? `${what}的是${tellCoupon(best)}${others.length ? `，后面是${others.map(tellCoupon).join('、')}` : ''}。` : NONE
}

const WEEK = 7
/** Soon over in their hands, or on the days that they name. */
function tellExpiring(asked: Asked): string {
  const { name, to } = asked.said.days.at(0)?.ahead ?? { name: `${WEEK}天内`, to: dayOf(Date.now() + WEEK * DAY) }
  const soon = ownCoupons(asked).map(({ id, title }) => ({ title, count: asked.store.all(claims, [{ couponId: id, usedAt: null }, gt(claims.validUntil, new Date().toISOString())]).filter(({ validUntil }) => dayOf(validUntil!) <= to).length })).filter(({ count }) => count)
  return soon.length ? `${name}到期、客人还没用的：${soon.map(({ title, count }) => `${title}${count}张`).join('、')}。想提醒他们，在“生意Marrowind”→“标签”→“精准营销”发条站内信。` : `${name}没有客人手里的券到期。`
}

const LITTLE = 10
/** Of ten that were claimed at least two come back. */
const ENOUGH = 20

/** Which coupons are worth going on with, and what they cost so far. */
function tellWorth(asked: Asked): string {
  const open = openCoupons(asked)
  if (!open.length) return NONE
  const isGood = ({ used, claimed }: typeof open[number]) => shareOf(used, claimed) >= ENOUGH
  const costOf = ({ kind, value, used }: typeof open[number]) => used && (kind === 1 || kind === 3) ? `，让出${money(value * used)}` : ''
  const tell = (some: typeof open) => some.map(coupon => `${coupon.title}（领${coupon.claimed}张，用${coupon.used}张${costOf(coupon)}）`).join('、')
  const [good, idle, early] = [open.filter(isGood), open.filter(one => !isGood(one) && one.claimed >= LITTLE), open.filter(one => !isGood(one) && one.claimed < LITTLE)]
  return sentences(
    good.length && `值得继续发：${tell(good)}。`,
    idle.length && `没什么用，可以停掉或换个力度：${tell(idle)}。`,
    early.length && `领的人还少，看不出来：${tell(early)}。`,
    /[亏赚]|划算/.test(asked.said.about) && '券带来的客人多花了多少、成本多少，记录里没有，算不出赚还是亏。',
  )
}

function tellLeft(asked: Asked): string {
  // Those of some days are counted by when they were given out.
  if (asked.said.days.length) return tellRows(claimed, asked)
  const [own, named] = [ownCoupons(asked), couponsNamed(asked, ownCoupons(asked))]
  const left = asked.store.count(claims, [{ couponId: (named.length ? named : own).map(({ id }) => id), usedAt: null }, gt(claims.validUntil, new Date().toISOString())])
  return `${onlyNow(asked)}客人手里还有${left}张没用、也没过期的券。`
}

function tellBrought(asked: Asked): string {
  const days = daysMeant(asked, '开店以来')
  if (isAhead(days)) return notYet(days)
  const back = claimsOn(asked, 'usedAt', days)
  return `${whenText(asked, days)}用券来的客人有${new Set(back.map(({ memberId }) => memberId)).size}位，一共用了${back.length}张。没有券他们来不来，记录里看不出来。`
}

/** Wants to know whether to go on with it. */
const OPINION = /没人用|效果|多少钱|花了|为[啥什]|删|算了|还发|要不要|值|管用|有没有用|有用[吗不没]|没用|划算|[亏赚停撤换]|白发|意思|到底|图个|该/
/** "够再发一百个两块的吗" */
const MORE_PACKETS = new RegExp(`够[^，,]{0,4}发(${NUMBER})个(${NUMBER})[元块]`)
const ENDS = /(?:什么时候|啥时候|几时|几号|哪天|多久).{0,4}(?:到期|过期|截止|结束|失效|停)|有效期|到(?:什么时候|几号|哪天)|用多久|会不会过期|几折|多少钱(?:的|一张)|面额|门槛|减多少|[一每][张个].{0,3}多少/
const EXPIRING = /^(?!.*(?:拿|给不给|还能)).*(?:过期|到期)/
/** Only what is on offer now, without a sum of the past. */
const OPEN = /有哪些|有没有(?:活动|优惠|券)|几种|(?:有|做|搞|设|发)了?(?:什么|啥|哪些|哪几)|什么(?:活动|优惠)|哪些(?:活动|优惠|券)|在[发做]|还在|还?剩|有剩|发完|几张券在/

const ways: [said: RegExp, tell: (asked: Asked) => string][] = [
  [/(?:减|让|抵|优惠|省|便宜)(?:了|掉|出去?)+(?:多少|几)/, tellSaved], [ENDS, tellTerms], [EXPIRING, tellExpiring], [/没用掉|在外面|(?:多少|几张).{0,3}没用/, tellLeft], [/带来|拉来|来了多少/, tellBrought], [/谁|是哪些|哪些人|几个人|几位|多少人|被.{0,3}人领/, tellHolders], [/哪[张个种].*(?:最|多|好)/, tellMost], [OPINION, tellWorth], [OPEN, tellOpen],
]

export const packetsOf = ({ store, shop }: Asked) => store.all(coupons, { shopId: shop.id, kind: RED_PACKET })

const taken: Rows<Claim> = {
  unit: '个', what: '领走的红包', did: '领过红包', usual: '开店以来', at: ({ claimedAt }) => claimedAt, who: holder,
  all: (asked, days) => asked.store.all(claims, [{ couponId: packetsOf(asked).map(({ id }) => id) }, during(claims.claimedAt, days)], { order: '-claimedAt' }),
}

/** Of those who took one, who bought something from that day on. */
function tellCame({ store, shop: { id } }: Asked, known: Claim[]): string {
  const came = known.filter(({ memberId, claimedAt }) => store.has(visits, [{ memberId, shopId: id }, gte(visits.day, dayOf(claimedAt)), gt(visits.purchases, 0)]))
  const people = (some: Claim[]) => new Set(some.map(({ memberId }) => memberId)).size
  return known.length ? `领过的有${people(known)}位，后来来消费过的有${people(came)}位。` : '领的人后来来没来消费，没有记录。'
}

/** How many of the packets were taken, by whom, and what became of the money. */
function tellPackets(asked: Asked): string {
  const { store, shop: { id }, said: { about, days, hours, wants } } = asked
  const all = packetsOf(asked)
  const named = all.filter(({ title }) => about.includes(title))
  const own = named.length ? named : all
  const count = own.reduce((all, { claimed }) => all + claimed, 0)
  const known = store.all(claims, [{ couponId: own.map(({ id }) => id) }, lt(claims.claimedAt, new Date().toISOString())])
  // Of older ones only their number was kept.
  const isCounted = wants.names || wants.people && !about.includes('带来') || /[领抢]/.test(about) && (days.length > 0 || hours !== undefined)
  if (isCounted) return known.length < count ? `一共被领了${count}个，是谁、哪天领的${known.length ? `只记了${known.length}个：${tellRows(taken, asked)}` : '没有记录。'}` : tellRows(taken, asked)
  const given = `${onlyNow(asked)}红包一共发出${money(givenBy(store, id))}。`
  if (/带来|效果|有没有用|有用吗|划算|值|消费|到店|来了/.test(about)) return `${given}${tellCame(asked, known)}`
  if (ENDS.test(about)) {
    const ends = own.flatMap(({ title, validUntil, value }) => validUntil && dayOf(validUntil) >= dayOf() ? [`${title}每个${money(value)}，${dayText(dayOf(validUntil))}结束`] : [])
    return ends.length ? `${ends.join('；')}，领完就提前停。` : '现在没有定了结束日期的红包。'
  }
  if (/[领抢]|几个|发完/.test(about)) {
    const out = own.filter(coupon => isClaimable(coupon) && store.has(campaigns, { couponId: coupon.id, closedAt: null }))
    return `${named.at(0)?.title ?? '红包'}一共被领了${count}个，${out.length ? `正在发的还剩${out.reduce((all, { total, claimed }) => all + Math.max(0, total - claimed), 0)}个没领` : '现在没有正在发的'}。`
  }
  const wallet = `红包钱包里还有${money(balanceOf(store, redpacketWallet(id)))}。`
  const [, many, each] = MORE_PACKETS.exec(about) ?? []
  if (many) {
    const short = numberOf(many) * numberOf(each) * 100 - balanceOf(store, redpacketWallet(id))
    return `${short > 0 ? `不够，还差${money(short)}` : '够'}。${wallet}`
  }
  return /钱包|余额|账[上户]|还[有剩]/.test(about) ? wallet : `${given}${wallet}${/手续费|充/.test(about) ? `充值有${FEE}%的手续费。` : ''}`
}

export const offers = {
  coupons: { answer: asked => (ways.find(([said]) => said.test(asked.said.about))?.[1] ?? tellUsed)(asked) },
  packets: { answer: tellPackets },
} satisfies Records
