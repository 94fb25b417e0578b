/** The coupons that a resident holds. */
import { couponLine, couponValueText } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { festivalCalled, festivalNames, nextFestival } from '../../../core/calendar'
import type { Store } from '../../../core/store'
import { dayAfter, dayOf } from '../../../core/town-time'
import { termsText } from '../../../promotion/coupons/record'
import { orders } from '../../../sales/orders/tables'
import { payments } from '../../../sales/payments/tables'
import type { Days } from '../../../tools/hearing/period'
import type { Said } from '../../../tools/hearing/said'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import { costOf } from '../find/prices'
import { waresAt } from '../find/wares'
import { waresMeant } from '../hear/wanted'
import { lines } from '../tell/lines'
import { myCoupons } from '../tell/pages'
import { asks, claims as offerChip } from '../tell/suggestions'
import type { Asked } from './asked'
import { couponNamed, couponsOf, type Held, isUsable, type Named, tellCoupon, worthOf } from './coupon-named'
import { spentBy } from './purchases'
import { dateWords, yuan } from './rows'
import { type Own, shopCalled } from './shops'

/**
 * Answers questions about the coupons that a resident holds. tellCoupons first sends off questions
 * about coupons already used, then tries for one named coupon, whose answer comes from tellCoupon
 * together with a bill from billOf. If neither fits, it goes on to expired coupons, to whether
 * coupons will last until a given time, and finally to a list of the usable ones. That list relies
 * on couponsOf giving claims in order of expiry.
 */
const FEW = 3
const SOON = 7

/**
 * When no shop is meant, tellCoupons puts the matching reply in front of the list of coupons. Some
 * replies point to what stands below them, so they make sense only with that list.
 */
export const couponMatters: Rather[] = [
  [/没有?网|断网|没信号|离线/, '没有网的时候能看我的券不', '没有网打不开：出门前点开券，把二维码截个图，店家照样能扫。'],
  [/过期.*(?:补|延|还能|通融|算|用)|补.*券/, '券过期了还能不能用', '过期的券不能再用，也补不了、延不了，看看活动还在不在，在就再领一张。'],
  [/取消|退款|退了|退单|退回来/, '订单取消了,券退回来没', '退了单、取消了预约，券有没有退回来，看下面还在不在；不在就问店家。'],
  [/提醒/, '券快到期了会提醒吗', '快到期的不一定有提醒，可以随时来问我。'],
  [/用过了|已使用|没用过|被用/, '店里说券被用过了,我发誓没用过', '哪天用掉的，在“我的优惠券”的“已使用”里点开就能看到；不是你用的，拿给店家对。'],
  [/送[给出]|转给|别人送|谁给我/, '我把券送给同事了,他说没收到', '券不能互相转送；店家送的会直接进“我的优惠券”。'],
  [/膨胀|抽中|抽奖|免单|待激活|补偿/, '我抢到了免单?真的假的', 'App里没有抽奖和膨胀，多半是别的软件里的；这里领到的都在下面。'],
]

const USED = /用[了掉过](?:什么|啥|哪|几|多少)|券[^ ]*省了?(?:多少|几)|省了?(?:多少|几)[^ ]*券/

/** The coupon that they speak of, also when it can't be used any more; else all that they can use. */
export function tellCoupons(asker: Own, asked: Asked): Answer {
  const { store } = asker
  const { said: { about, days: [period], without = '' }, shop, rather } = asked
  const all = couponsOf(asker)
  if (USED.test(about)) return tellUsed(asker, all, asked)
  // With an exclusion such as "除了剪发券", the coupon in the words is the one they don't mean, so
  // neither a named coupon nor a shop is looked for.
  const named = without ? undefined : couponNamed(asker, asked)
  if (named) return { text: tellCoupon(asker, named, asked.said, billOf(asker, named, asked.said)), suggestions: [myCoupons, ...named.claim ? [asks('券怎么用')] : [asks('今天有什么优惠')]] }

  const meant = without ? undefined : shop()
  const claimable = asker.offers.find(({ business_id }) => business_id === meant?.shop.id)
  // Reached only when no single coupon was found. A meant shop takes precedence over the general
  // replies, and the outright "you have none" is kept for when the shop was surely understood.
  const missing = meant ? `${meant.sure ? `你没有${meant.shop.name}的券` : '没查到你说的那张券'}${claimable ? `，${meant.shop.name}现在能领${couponLine(claimable)}` : ''}。` : rather(couponMatters)?.text ?? ''
  // The lookbehind lets "快过期的" and "要过期的" pass by: those ask about coupons that still hold, which
  // are counted further down.
  if (/(?<![要会快])过期(?:了)?的|过期了(?:几|多少)|过了期的/.test(about)) {
    // Used coupons don't count as expired, even if their date has passed. The period's own from
    // and to are used here, while questions about what is to come use period.ahead.
    const over = all.filter(({ claim: { validUntil, usedAt }, isOver }) => isOver && !usedAt && (!period || dayOf(validUntil) >= period.from && dayOf(validUntil) <= period.to))
    return { text: over.length ? `${over.length}张：${over.map(({ coupon, claim }) => `${coupon.title}，${dateWords(claim.validUntil!)}过期的`).join('；')}。` : `${period?.name ?? ''}没有过期的券。`, suggestions: [myCoupons] }
  }
  const held = all.filter(isUsable).filter(({ coupon }) => !without || !coupon.title.includes(without.replace(/券$/, '')))
  const more = [...claimable ? [offerChip(claimable)] : [], myCoupons]
  if (!held.length) return { text: `${missing}${without ? `没有了，除了${without}，你没有别的能用的券${goneWords(all)}。` : '你现在没有能用的优惠券，领几张再去更划算。'}`, suggestions: [asks('今天有什么优惠'), ...more] }
  // The period they name comes first, then a festival, and otherwise the next seven days from
  // today.
  const { name: when, from, to } = period?.ahead ?? beforeFestival(about) ?? { name: `${SOON}天内`, from: dayOf(), to: dayAfter(dayOf(), SOON) }
  // The lower bound applies only to a real span of days. For "before", "within" or a single day,
  // whatever ends earlier counts too, since it will be gone by then: asked about Friday, a coupon
  // that ends on Wednesday is included.
  const ending = held.filter(({ claim }) => claim.validUntil && dayOf(claim.validUntil) <= to && (/以?[前内]/.test(when) || from === to || dayOf(claim.validUntil) >= from)).length
  // "放到过年还能用不"
  if (period && /能[^ ]{0,2}用/.test(about)) {
    // A coupon without an end date lasts through any period; others must reach at least its first
    // day. If two of three do, the answer opens with "有的能".
    const then = held.filter(({ claim }) => !claim.validUntil || dayOf(claim.validUntil) >= period.ahead.from)
    const until = held.map(({ coupon, claim }) => `${coupon.title}${claim.validUntil ? `到${dateWords(claim.validUntil)}` : '一直有效'}`).join('，')
    return { text: `${then.length ? then.length < held.length ? '有的能' : '能' : '不能'}：${until}。`, suggestions: [myCoupons] }
  }
  // Left empty when another opening is already there, so that the answer doesn't begin twice.
  const calm = /过期|到期|浪费|作废|失效/.test(about) && !missing ? `${when}${from === to ? '以前' : ''}${ending ? `要过期的有${ending}张` : '没有要过期的券'}。` : ''
  // Names at most three coupons, while the count in the answer covers all that are usable.
  const told = lines(held.slice(0, FEW), ({ claim, coupon }) =>
    `${coupon.title}（${couponValueText(worthOf(coupon))}，${termsText(store, coupon).replace(' · ', '，')}），${coupon.shopId ? shopCalled(store, coupon.shopId) : '哪家店都能用'}，${claim.validUntil ? `${dateWords(claim.validUntil)}到期` : '一直有效'}`)
  return { text: `${missing}${calm}你${without ? `除了${without}还` : ''}有${held.length}张能用的券${held.length > 1 ? '，先到期的在前' : ''}：${told}`, suggestions: [...more, asks('券怎么用')] }
}

/** What they would buy with it: goods that they name, or as much as last time. */
function billOf(asker: Own, { coupon }: Named, { about }: Said): Fen | undefined {
  const shop = asker.town.shops.find(({ id }) => id === coupon.shopId)
  // A coupon that isn't tied to a shop in town gives no bill, and tellCoupon then looks for an
  // amount in the words.
  if (!shop) return undefined
  if (/上[次回][^ ]*一样|一样多/.test(about)) return spentBy(asker).find(({ shopId }) => shopId === shop.id)?.price
  // The words up to "券" are blanked out, or a coupon's own title, such as "剪发券", would be taken
  // for something they want to buy.
  const { wanted } = waresMeant(waresAt(asker, [shop]), about.replace(/[^ ]*券/, ' '))
  return wanted.length ? wanted.reduce((sum, one) => sum + costOf(one).sum, 0) as Fen : undefined
}

/** "元旦之前" */
function beforeFestival(about: string): Days | undefined {
  const name = festivalNames.find(name => new RegExp(`${name}节?[以之]?前`).test(about))
  // The span ends on the day before the festival: "元旦之前" runs from today to December 31.
  return name ? { name: `${name}之前`, from: dayOf(), to: dayAfter(nextFestival(festivalCalled(name)).day, -1) } : undefined
}

/** "（奶茶见面券已用，鸡汤暖胃券已过期）" */
const goneWords = (all: Held[]) => {
  const gone = all.filter(held => !isUsable(held)).slice(0, FEW).map(({ claim, coupon }) => `${coupon.title}${claim.usedAt ? '已经用了' : '已经过期'}`)
  return gone.length ? `（${gone.join('，')}）` : ''
}

/** What it took off a payment or an order. */
const savedBy = (store: Store, claimId: number) => store.first(payments, { claimId, state: 'success' })?.discount ?? store.first(orders, { claimId })?.discount ?? 0

function tellUsed({ store }: Own, all: Held[], { said: { days: [period] }, shop }: Asked): Answer {
  const there = shop(all.map(({ coupon }) => coupon.shopId ?? undefined))
  // Sorted anew with the latest use first, because the claims arrive in order of expiry. A period,
  // if given, is matched against the day of use.
  const used = all.flatMap(({ claim: { id, usedAt }, coupon }) => usedAt && (!there || coupon.shopId === there.shop.id) && (!period || dayOf(usedAt) >= period.from && dayOf(usedAt) <= period.to) ? [{ usedAt, coupon, saved: savedBy(store, id) }] : []).sort((a, b) => a.usedAt < b.usedAt ? 1 : -1)
  const told = lines(used.slice(0, FEW), ({ usedAt, coupon }) => `${coupon.title}，${coupon.shopId ? shopCalled(store, coupon.shopId) : '哪家店都能用'}，${dateWords(usedAt)}`)
  // The total saved is summed over all the used coupons that fit, not just the three that are
  // listed.
  return { text: `${period?.name ?? ''}你${used.length ? `用掉了${used.length}张券，一共省了${yuan(used.reduce((sum, { saved }) => sum + saved, 0))}：${told}` : '没有用过券。'}`, suggestions: [myCoupons] }
}
