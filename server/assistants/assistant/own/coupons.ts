/** The coupons that a resident holds. */
import { couponLine, couponValueText } from '../../../../src/shared/coupon'
import { dayAfter, dayOf } from '../../../core/town-time'
import { couponValue, heldCoupon, termsText } from '../../../promotion/coupons/record'
import { claims } from '../../../promotion/coupons/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import { lines } from '../tell/lines'
import { myCoupons } from '../tell/pages'
import { asks, claims as offerChip } from '../tell/suggestions'
import type { Asked } from './asked'
import { type Own, shopCalled } from './shops'

const FEW = 3
const TERMS = new RegExp(`满(${NUMBER})[元块]?减(${NUMBER})`)
const SOON = 7

export const couponMatters: Rather[] = [
  [/过期.*(?:补|还能|通融|算|用)|补.*券/, '券过期了还能不能用', '过期的券不能再用，也补不了，可以去问店家肯不肯照样优惠。'],
  [/取消|退款|退了|退单|退回来/, '订单取消了,券退回来没', '退了单、取消了预约，券有没有退回来，看下面还在不在；不在就问店家。'],
  [/提醒/, '券快到期了会提醒吗', '快到期的不一定有提醒，可以随时来问我。'],
  [/用过了|已使用|没用过|被用/, '店里说券被用过了,我发誓没用过', '哪天用掉的，在“我的优惠券”的“已使用”里点开就能看到；不是你用的，拿给店家对。'],
  [/送[给出]|转给|别人送|谁给我/, '我把券送给同事了,他说没收到', '券不能互相转送；店家送的会直接进“我的优惠券”。'],
  [/膨胀|抽中|抽奖|免单|待激活|补偿/, '我抢到了免单?真的假的', 'App里没有抽奖和膨胀，多半是别的软件里的；这里领到的都在下面。'],
]

/** The coupon that they speak of comes first, also when it can't be used any more. */
export function tellCoupons(asker: Own, { said: { about, days: [period] }, shop, rather }: Asked): Answer {
  const { store, member } = asker
  const now = new Date().toISOString()
  const all = store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap(claim => {
    const coupon = heldCoupon(store, claim)
    return coupon && coupon.kind !== 5 ? [{ claim, coupon, isOver: Boolean(claim.validUntil && claim.validUntil <= now) }] : []
  })
  const held = all.filter(({ claim, isOver }) => !claim.usedAt && !isOver)
  const meant = shop(all.map(({ coupon }) => coupon.shopId))
  const there = all.filter(({ coupon }) => coupon.shopId === meant?.shop.id)
  const claimable = asker.offers.find(({ business_id }) => business_id === meant?.shop.id)
  const [gone] = there.some(one => held.includes(one)) ? [] : there.toReversed()
  const opening = gone ? `你那张${gone.coupon.title}（${meant!.shop.name}）${gone.claim.usedAt ? `${dayOf(gone.claim.usedAt)}已经用掉了` : `${dayOf(gone.claim.validUntil!)}过期了，不能再用`}。`
    : meant && !there.length ? `${meant.sure ? `你没有${meant.shop.name}的券` : '没查到你说的那张券'}${claimable ? `，${meant.shop.name}现在能领${couponLine(claimable)}` : ''}。` : rather(couponMatters)?.text ?? ''
  if (!meant && /用[了掉过](?:什么|啥|哪|几)/.test(about)) {
    const used = all.flatMap(({ claim: { usedAt }, coupon }) => usedAt && (!period || dayOf(usedAt) >= period.from && dayOf(usedAt) <= period.to) ? [{ usedAt, coupon }] : []).sort((a, b) => a.usedAt < b.usedAt ? 1 : -1)
    const told = lines(used.slice(0, FEW), ({ usedAt, coupon }) => `${coupon.title}，${coupon.shopId ? shopCalled(store, coupon.shopId) : '哪家店都能用'}，${dayOf(usedAt)}`)
    return { text: `${period?.name ?? ''}你${used.length ? `用掉了${used.length}张券：${told}` : '没有用过券。'}`, suggestions: [myCoupons] }
  }
  const [, least, off] = TERMS.exec(about) ?? []
  const isSuch = ({ coupon }: typeof held[number]) => coupon.minSpend === numberOf(least) * 100 && coupon.value === numberOf(off) * 100
  if (off && !held.some(isSuch)) return { text: `你没有满${numberOf(least)}减${numberOf(off)}的券。${held.length ? `能用的有${held.slice(0, FEW).map(({ coupon }) => coupon.title).join('、')}。` : ''}`, suggestions: [myCoupons, asks('今天有什么优惠')] }
  const more = [...!there.length && claimable ? [offerChip(claimable)] : [], myCoupons]
  if (!held.length) return { text: `${opening}你现在没有能用的优惠券，领几张再去更划算。`, suggestions: [asks('今天有什么优惠'), ...more] }
  const { name: when, from, to } = period?.ahead ?? { name: `${SOON}天内`, from: dayOf(), to: dayAfter(dayOf(), SOON) }
  const ending = held.filter(({ claim }) => claim.validUntil && dayOf(claim.validUntil) <= to && (/以?[前内]/.test(when) || from === to || dayOf(claim.validUntil) >= from)).length
  const calm = /过期|到期|浪费/.test(about) && !opening ? `${when}${from === to ? '以前' : ''}${ending ? `要过期的有${ending}张` : '没有要过期的券'}。` : ''
  const told = lines(held.slice(0, FEW), ({ claim, coupon }) =>
    `${coupon.title}（${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}，${termsText(store, coupon).replace(' · ', '，')}），${coupon.shopId ? shopCalled(store, coupon.shopId) : '哪家店都能用'}，${claim.validUntil ? `${dayOf(claim.validUntil)}到期` : '一直有效'}`)
  return { text: `${opening}${calm}你有${held.length}张能用的券${held.length > 1 ? '，先到期的在前' : ''}：${told}`, suggestions: [...more, asks('券怎么用')] }
}
