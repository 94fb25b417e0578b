/** Who may open which red packet, and what is in it: the sum that an envelope names is the one that is credited. */
import { gte, lt } from 'drizzle-orm'
import { distanceBetween } from '../../../src/shared/format'
import type { MemberId } from '../../../src/types/numbers'
import { moveMoney, walletOf } from '../../billing/money/ledger'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import type { Member } from '../../identity/accounts/tables'
import { payments } from '../../sales/payments/tables'
import type { Place } from '../../tools/geography/place'
import { hasBegun } from '../coupons/period'
import { claims, type Coupon } from '../coupons/tables'
import { type Campaign, campaigns, type Packet, packets } from './tables'
import { aiIsPaused, largestByAi, LEAST_PACKET, redpacketWallet, settingsOf } from './wallet'

const MINUTE = 60_000
const KEPT = 10 * MINUTE

const campaignOf = (store: Store, coupon: Coupon) => store.first(campaigns, { couponId: coupon.id })

/** Why nobody at this place gets anything now; nothing when they do. The operator's own packets are for all. */
export function whyClosed(store: Store, coupon: Coupon, place: Place | undefined): string | undefined {
  const campaign = campaignOf(store, coupon)
  if (!campaign) return undefined
  if (!hasBegun(coupon)) return '活动还未开始'
  const shop = store.find(shops, campaign.shopId)
  if (!shop || !place || distanceBetween(place, shop) > campaign.radius) return '您不在红包的领取范围内'
  return campaign.mode === 'ai' && aiRests(store, campaign, coupon) ? '来晚了，已被领完' : undefined
}

/** The sum of a resident's envelope. Where sums differ, it is settled when they are first shown it, and kept for them a while: a guest on ten phones would choose. */
export function sumFor(store: Store, coupon: Coupon, member: Pick<Member, 'id' | 'guestDevice'> | undefined): number | undefined {
  const campaign = campaignOf(store, coupon)
  if (!campaign || campaign.mode === 'fixed') return coupon.value
  if (!member || member.guestDevice) return undefined
  const now = Date.now()
  const kept = { memberId: member.id, keptUntil: new Date(now + KEPT).toISOString() }
  const own = store.first(packets, { couponId: coupon.id, memberId: member.id })
  if (own?.claimed) return own.amount
  if (campaign.mode === 'ai') {
    const amount = own && isWithinLimits(store, campaign, own) ? own.amount : aiSum(store, campaign)
    if (own) store.change(packets, own.id, { ...kept, amount })
    else store.add(packets, { ...kept, couponId: coupon.id, amount })
    return amount
  }
  // First those that nobody has seen yet.
  const packet = own ?? store.first(packets, { couponId: coupon.id, claimed: false, memberId: null })
    ?? store.first(packets, [{ couponId: coupon.id, claimed: false }, lt(packets.keptUntil, new Date(now).toISOString())], 'keptUntil')
  if (packet) store.change(packets, packet.id, kept)
  return packet?.amount
}

/** Whether there is an envelope for them, where they are. */
export const canOpen = (store: Store, coupon: Coupon, member: Member | undefined, place: Place | undefined) =>
  !whyClosed(store, coupon, place) && sumFor(store, coupon, member) !== undefined

/** Takes the money of a resident's envelope out of its campaign's wallet; gives the sum. */
export function openEnvelope(store: Store, coupon: Coupon, memberId: MemberId): number {
  const campaign = campaignOf(store, coupon)
  if (!campaign || campaign.mode === 'fixed') return coupon.value
  // Somebody else may have been given it after a while; then they are shown another one, with its own sum.
  const packet = store.first(packets, { couponId: coupon.id, memberId, claimed: false })
  if (!packet || !isWithinLimits(store, campaign, packet)) refuse('这个红包已失效，请重新打开')
  store.change(packets, packet.id, { claimed: true })
  if (campaign.mode === 'ai') {
    moveMoney(store, { from: redpacketWallet(campaign.shopId), to: walletOf('campaign', coupon.id), amount: packet.amount, reason: 'freeze', note: coupon.title, referenceId: coupon.id })
  }
  return packet.amount
}

/** The shop may have lowered its limit since the envelope was shown. */
const isWithinLimits = (store: Store, { mode, shopId }: Campaign, { amount }: Packet) => mode !== 'ai' || amount <= largestByAi(settingsOf(store, shopId))

/** Off, without money, or at one of the shop's limits. */
function aiRests(store: Store, { shopId }: Campaign, coupon: Coupon): boolean {
  const settings = settingsOf(store, shopId)
  const today = store.count(claims, [{ couponId: coupon.id }, gte(claims.claimedAt, startOf(dayOf()))])
  return !settings.aiOn || aiIsPaused(store, settings) || coupon.claimed >= settings.aiTotal || today >= settings.aiDaily
}

/** The less is going on in the shop, the more it takes to bring somebody in: less at mealtimes, less when many have just paid. */
function aiSum(store: Store, { shopId }: Campaign): number {
  const largest = largestByAi(settingsOf(store, shopId))
  const hour = new Date().getHours()
  const isMealtime = (hour >= 11 && hour < 13) || (hour >= 17 && hour < 20)
  const visitors = store.count(payments, [{ shopId, state: 'success' }, gte(payments.paidAt, new Date(Date.now() - 60 * MINUTE).toISOString())])
  const share = (isMealtime ? 0.6 : 1) * (visitors >= 5 ? 0.5 : 1)
  return Math.max(LEAST_PACKET, Math.floor(largest * share / 10) * 10)
}
