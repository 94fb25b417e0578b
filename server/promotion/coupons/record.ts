import { sql } from 'drizzle-orm'
import { couponConditionText } from '../../../src/shared/coupon'
import { distanceBetween, monthDayText } from '../../../src/shared/format'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { isClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import { elsewhere } from '../../core/area'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, endOf } from '../../core/town-time'
import type { Member } from '../../identity/accounts/tables'
import type { Place } from '../../tools/geography/place'
import { sumFor } from '../redpackets/envelopes'
import { hasBegun, hasEnded } from './period'
import { type Claim, claims, type Coupon, coupons, type CouponTerms } from './tables'

export const isClaimable = (store: Store, coupon: Coupon, now = Date.now()) => !isClosed(store, coupon.shopId) && !whyOver(coupon, now)

/** Why nobody gets one any more, whatever becomes of the shop. */
export const whyOver = (coupon: Coupon, now = Date.now()) =>
  !coupon.active ? '停用了' : hasEnded(coupon, now) ? '到期了' : batchesLeft(coupon) > 0 ? undefined : '领完了'

/** The same in a word, for its shop and for whom it wrote to of it. */
export function restsSince(store: Store, coupon: Coupon): string | undefined {
  if (!coupon.active) return '已下架'
  if (isClosed(store, coupon.shopId)) return '已停业'
  return hasEnded(coupon) ? '已过期' : batchesLeft(coupon) ? undefined : '已领完'
}

/** How many people can still claim it. */
export const batchesLeft = ({ total, claimed, batchSize }: Coupon) => total < 0 ? Infinity : Math.floor((total - claimed) / batchSize)

/** The coupons that a shop offers to everybody now; red packets are found, not asked for. */
export const openCouponsOf = (store: Store, shopId: ShopId): Coupon[] =>
  store.all(coupons, { shopId, plaza: true, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(store, coupon))

/** How often a member has claimed a coupon, however many came with each claim. */
export const claimsOf = (store: Store, coupon: Coupon, member: Member | undefined): number =>
  member ? store.count(claims, { memberId: member.id, couponId: coupon.id, extra: false }) : 0

/** They have claimed it as often as one member may. */
export const hasClaimed = (store: Store, coupon: Coupon, member: Member | undefined) =>
  claimsOf(store, coupon, member) >= coupon.perMember

/** All who have. */
export const membersWith = ({ db }: Store, { id, perMember }: Coupon): Set<MemberId> => new Set(db.all<{ memberId: MemberId }>(sql`
  select ${claims.memberId} as memberId from ${claims} where ${claims.couponId} = ${id} and ${claims.extra} = 0 group by 1 having count(*) >= ${perMember}`).map(({ memberId }) => memberId))

/** Not used yet, and in time. */
export const isUsable = (claim: Pick<Claim, 'usedAt' | 'validUntil'>): boolean => !claim.usedAt && !hasEnded(claim)

export const termsOf = ({ title, kind, value, minSpend, validFrom, scope }: Coupon): CouponTerms => ({ title, kind, value, minSpend, validFrom, scope })

/** The coupon as it was when its holder got it. */
export function heldCoupon(store: Store, claim: Claim): Coupon | undefined {
  const coupon = store.find(coupons, claim.couponId)
  return coupon && { ...coupon, ...claim.terms }
}

/** "礼品券【免费加一份】": what a shop hands over beside what was paid or ordered. */
export function giftText(store: Store, claimId: number | null | undefined): string {
  const claim = store.find(claims, claimId ?? undefined)
  const coupon = claim && heldCoupon(store, claim)
  return coupon?.kind === 4 ? `礼品券【${coupon.title}】` : ''
}

/** A coupon that somebody was told of: as they hold it, once they have it, whatever the shop has made of it since. */
export function couponFor(store: Store, couponId: number | undefined, memberId: MemberId): { coupon?: Coupon; isTheirs: boolean } {
  const claim = couponId ? store.first(claims, { couponId, memberId }, '-id') : undefined
  return { coupon: claim ? heldCoupon(store, claim) : store.find(coupons, couponId), isTheirs: claim !== undefined }
}

/** When it ends for whoever claims it now: with the last of its days, as pages say. A red packet is money, which stays. */
export const endIfClaimedNow = ({ kind, validDays, validUntil }: Coupon, now = Date.now()): string | undefined =>
  validDays && kind !== 5 ? endOf(dayAfter(dayOf(now), validDays)) : validUntil

/** What it can be used for. */
export function scopeText(store: Store, { scope, shopId }: Pick<Coupon, 'scope' | 'shopId'>): string {
  if (!scope.length) return shopId ? '全店通用' : '全城商家App内付款可用'
  const [first, ...others] = store.all(products, { id: scope.map(({ id }) => id) })
  return first ? `限${first.name}${others.length ? `等${others.length + 1}款` : ''}` : '指定商品可用'
}

/** What its holder and the counter have to keep to. */
export const termsText = (store: Store, coupon: Pick<Coupon, 'scope' | 'shopId' | 'minSpend' | 'validFrom'>): string =>
  [beginText(coupon), coupon.minSpend && couponConditionText(inYuan(coupon.minSpend)), scopeText(store, coupon)].filter(Boolean).join(' · ')

/** "1月1日起可用", until then. */
export const beginText = (coupon: Pick<Coupon, 'validFrom'>): string => hasBegun(coupon) ? '' : `${monthDayText(dayOf(coupon.validFrom))}起可用`

/** Whether it holds for something that is bought. */
export const covers = ({ scope }: Pick<Coupon, 'scope'>, productIds: number[]) =>
  !scope.length || scope.some(({ id }) => productIds.includes(id))

/** A rate's value leaves as tenths of the price: 8.5. */
export const couponValue = ({ kind, value }: Pick<Coupon, 'kind' | 'value'>) => kind === 2 ? value / 10 : inYuan(value)

/** A coupon in the words that the phone's pages read. */
export function couponRecord(store: Store, coupon: Coupon, asker?: Member, near?: Place) {
  const shop = store.find(shops, coupon.shopId)
  const value = coupon.kind === 5 ? inYuan(sumFor(store, coupon, asker) ?? coupon.value) : couponValue(coupon)
  const isClaimed = hasClaimed(store, coupon, asker)
  const end = endIfClaimedNow(coupon) ?? ''
  return {
    id: coupon.id,
    coupon_id: coupon.id,
    title: coupon.title,
    name: coupon.title,
    value_desc: coupon.title,
    business_id: coupon.shopId,
    business_name: shop?.name ?? '',
    merchant_name: shop?.name ?? '',
    category_name: shop?.categoryName ?? '',
    discount_type: coupon.kind,
    discount_value: value,
    money: value,
    min_amount: inYuan(coupon.minSpend),
    minprice: inYuan(coupon.minSpend),
    valid_end: end,
    endtime: end,
    expire_text: elsewhere<string>(),
    remain_count: elsewhere<number>(),
    total: Math.max(coupon.total, 0),
    stock: Math.max(coupon.total, 0),
    claimed_count: coupon.claimed,
    getnum: coupon.claimed,
    batch_size: coupon.batchSize,
    is_redpacket: coupon.kind === 5,
    is_claimed: isClaimed,
    is_got: isClaimed,
    distance: shop?.latitude && near && Math.round(distanceBetween(near, shop)),
    rating: shop?.score ?? 0,
  }
}
