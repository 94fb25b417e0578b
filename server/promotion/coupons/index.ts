/** Coupons and red packets in the hands of residents: claiming them, what they hold, and the cash that came of it. */
import { randomInt } from 'node:crypto'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { balanceOf, moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import { isClosed, refuseClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { isFrozen } from '../../identity/appeals/frozen'
import { notices } from '../../messaging/notices/tables'
import { placeOf } from '../../tools/geography/place'
import { drawQrCode } from '../../tools/pictures/qr-code'
import { openEnvelope, whyClosed } from '../redpackets/envelopes'
import { hasEnded } from './period'
import { couponValue, endIfClaimedNow, hasClaimed, heldCoupon, isClaimable, termsOf, termsText } from './record'
import { usableCoupons } from './redeem'
import { type Claim, claims, type Coupon, type CouponKind, coupons } from './tables'
import { kindNames } from './templates'

export { templateAnswers } from './templates'

const states = {
  available: { filter: '1', text: '未使用', color: '#0a9f6b' },
  used: { filter: '2', text: '已使用', color: '#8e8e93' },
  expired: { filter: '3', text: '已过期', color: '#8e8e93' },
}

declare module '../../core/calls' { interface Areas { coupon: typeof couponAnswers } }
export const couponAnswers = area({
  couponReceive: post(claimOffer),
  cashClaim: post(claimOffer),
  platformCouponReceive: post(claimOffer),
  couponsAvailable: get(listUsable),
  myCouponList: get((call: Call<{ status?: string; member_id?: Id } & Paging>) => call.page(holdings(call, kind => kind !== 5))),
  cashClaims: get((call: Call<{ status?: string } & Paging>) => call.page(holdings(call, kind => kind === 5))),
  cashBalance: get(call => ({ balance: inYuan(balanceOf(call.store, walletOf('member', call.member.id))) })),
  cashFlow: get(listCashMoves),
  couponQrcode: get('/:code', showCode),
})

/** `amount` is the bill in fen; pages compute it from what was typed, so it may carry a fraction. */
function listUsable(call: Call<{ business_id: ShopId | string; amount?: number; product_ids?: string[]; product_id?: Id }>) {
  const shopId = call.number('business_id') ?? refuse('缺少商家')
  const amount = call.number('amount')
  const productIds = call.texts('product_ids', 'product_id').map(Number)
  return { list: usableCoupons(call.store, {
    shopId, memberId: call.member.id, total: amount && Math.round(amount), productIds: productIds.length ? productIds : undefined,
  }) }
}

/** All ways to claim take every kind; where it goes depends on the kind alone. Guests are easily invented, and would leave the residents none. */
function claimOffer(call: Call<{ couponId?: Id; coupon_id?: Id; template_id?: Id }>) {
  const { resident: member, store } = call
  const coupon = store.find(coupons, call.number('couponId', 'coupon_id', 'template_id')) ?? refuse('优惠不存在')
  if (hasClaimed(store, coupon, member)) refuse('您已领取过，请到卡包查看')
  if (!isMeantFor(store, coupon, member.id)) refuse('优惠不存在')
  refuseClosed(store, coupon.shopId)
  if (!isClaimable(store, coupon)) refuse(coupon.active && !hasEnded(coupon) ? '来晚了，已被领完' : '活动已结束')

  if (coupon.kind !== 5) {
    giveCoupon(store, coupon, member.id)
    return { coupon_id: coupon.id }
  }
  if (isFrozen(store, member.id)) refuse('您的账号暂时不能领取红包，可以提交申诉', 1, { may_appeal: true })
  const why = whyClosed(store, coupon, placeOf(call) ?? member.lastPlace)
  if (why) refuse(why)
  return { coupon_id: coupon.id, amount: inYuan(givePacket(store, coupon, member.id)) }
}

/** What a shop keeps from the plaza is for those to whom it wrote of it. */
const isMeantFor = (store: Store, { id: couponId, plaza, shopId }: Coupon, memberId: MemberId) =>
  plaza || !shopId || store.has(notices, { shopId, couponId, memberId })

/** A red packet is money at once; gives its sum. */
function givePacket(store: Store, coupon: Coupon, memberId: MemberId): number {
  const amount = openEnvelope(store, coupon, memberId)
  const now = new Date().toISOString()
  store.add(claims, { couponId: coupon.id, memberId, code: newCode(store), terms: { ...termsOf(coupon), value: amount }, claimedAt: now, usedAt: now })
  store.change(coupons, coupon.id, { claimed: coupon.claimed + 1 })
  const from = coupon.shopId ? walletOf('campaign', coupon.id) : outside
  moveMoney(store, { from, to: walletOf('member', memberId), amount, reason: 'redpacket', note: coupon.title, referenceId: coupon.id })
  return amount
}

/** The booking that brings a coupon, and the day from which it holds, where that is still to come. */
interface BroughtBy { orderId?: number; from?: string }

/** Hands out one batch; `claimed` counts what is in residents' hands, and nothing else. */
export function giveCoupon(store: Store, coupon: Coupon, memberId: MemberId, claimedAt = new Date().toISOString(), { orderId, from }: BroughtBy = {}) {
  if (coupon.kind === 5) return void givePacket(store, coupon, memberId)
  const terms = termsOf(coupon)
  if (from && !(terms.validFrom && terms.validFrom > from)) terms.validFrom = from
  const claim = { couponId: coupon.id, memberId, orderId, terms, validUntil: endIfClaimedNow(coupon, Date.parse(from ?? claimedAt)), claimedAt }
  for (let given = 0; given < coupon.batchSize; given++) store.add(claims, { ...claim, code: newCode(store), extra: given > 0 })
  store.change(coupons, coupon.id, { claimed: store.find(coupons, coupon.id)!.claimed + coupon.batchSize })
}

/** Who came earlier than they had booked has what came with it earlier, too, unless the shop gives it to nobody yet. */
export function beginNow(store: Store, given: Claim[]) {
  for (const { id, couponId, terms } of given) if (terms) store.change(claims, id, { terms: { ...terms, validFrom: store.find(coupons, couponId)?.validFrom } })
}

/** What came with a booking that was called off, and isn't used. */
export function takeBack(store: Store, given: Claim[]) {
  for (const { id, couponId } of given) {
    store.remove(claims, id)
    store.change(coupons, couponId, { claimed: store.find(coupons, couponId)!.claimed - 1 })
  }
}

/** Of nobody else's coupon. The letter tells it from a shop's number and from the code of an order. */
function newCode(store: Store): string {
  const code = `Q${randomInt(1e10, 1e11)}`
  return store.has(claims, { code }) ? newCode(store) : code
}

/** What the merchant's scanner reads. Pictures are fetched without a login, so it tells nothing but the code itself. */
function showCode(call: Call) {
  const picture = drawQrCode(`COUPON:${call.context.req.param('code')}`) ?? refuse('券码有误')
  return call.context.body(picture, 200, { 'Content-Type': 'image/svg+xml' })
}

function listCashMoves(call: Call<Paging>) {
  return call.pageOf(moves, { purse: 'member', ownerId: call.member.id }, '-id', ({ id, amount, balance, note, at, otherPurse, otherOwnerId }) => ({
    id,
    flow_type: amount > 0 ? 'receive' : 'consume',
    amount: inYuan(Math.abs(amount)),
    balance_after: inYuan(balance),
    // A shop may have another name since.
    remark: otherPurse === 'shop' ? `在${call.store.find(shops, otherOwnerId)?.name}消费` : note,
    created_at: at,
  }))
}

/** How many coupons they could use now. */
export const countHeld = (store: Store, memberId: MemberId) =>
  store.all(claims, { memberId, usedAt: null }).filter(claim => stateOf(claim) === 'available' && heldCoupon(store, claim)?.kind !== 5).length

/** First what can be used, by when it ends; then the rest, the newest first. */
function holdings(call: Call<{ status?: string }>, wanted: (kind: CouponKind) => boolean) {
  const state = call.text('status')
  const held = call.store.all(claims, { memberId: call.member.id }, { order: '-id' })
    .flatMap(claim => {
      const coupon = heldCoupon(call.store, claim)
      return coupon && wanted(coupon.kind) && (!state || states[stateOf(claim)].filter === state) ? [holding(call.store, claim, coupon)] : []
    })
  const usable = held.filter(({ status }) => status === 'available').sort((one, other) => endOf(one) - endOf(other))
  return [...usable, ...held.filter(({ status }) => status !== 'available')]
}

const endOf = ({ valid_end }: { valid_end: string }) => Date.parse(valid_end || '9999-12-31')

function holding(store: Store, claim: Claim, coupon: Coupon) {
  const shop = store.find(shops, coupon.shopId)
  const state = stateOf(claim)
  return {
    id: claim.id,
    coupon_id: coupon.id,
    title: coupon.title,
    type_code: coupon.kind,
    type: kindNames[coupon.kind],
    discount_value: couponValue(coupon),
    min_amount: inYuan(coupon.minSpend),
    scope: termsText(store, coupon),
    valid_start: coupon.validFrom ?? claim.claimedAt,
    valid_end: claim.validUntil ?? '',
    business_id: shop?.id,
    business_name: shop?.name ?? '',
    business_logo: shop?.logo ?? '',
    status: state,
    ...state === 'available' && isClosed(store, coupon.shopId) ? { status_text: '已停业', status_color: '#ff9500' } : { status_text: states[state].text, status_color: states[state].color },
    coupon_code: claim.code,
    used_at: claim.usedAt ?? '',
  }
}

const stateOf = (claim: Claim): keyof typeof states => claim.usedAt ? 'used' : hasEnded(claim) ? 'expired' : 'available'
