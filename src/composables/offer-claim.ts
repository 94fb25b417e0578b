import { shallowReactive } from 'vue'
import { closeOnBack, pageTimer } from '@/platform/page'
import type { Coupon } from '@/types/coupon'
import type { Reply } from '@/types/reply'
import { claimCashCoupon } from '@/utils/api'
import { isResident, openLogin } from '@/utils/identity/login-step'
import { openShop } from '@/utils/links'
import { isCouponClaimed, markCouponClaimed } from '@/utils/member/claimed-coupons'
import { eitherSucceeded, failureText } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { useAction } from './action'

interface OfferClaimOptions<Offer extends Coupon> {
  /** Sends the claim; every way to claim takes coupons and red packets. */
  claim?: (offer: Offer) => Promise<Reply>
  isSuccess?: (reply: Reply) => boolean
  /** A function may take it from the reply. */
  success?: string | ((reply: Reply, offer: Offer) => string | undefined)
  /** The toast when the backend couldn't be reached. */
  lost?: string
  onClaimed?: (offer: Offer) => void
  onRefused?: (offer: Offer, reason: string) => void
  /** Coupons come in an envelope too. */
  inEnvelope?: boolean
  /** The user closed the sheet without a claim. */
  onDismissed?: (offer: Offer) => void
}

const REFUSED = '领取失败'

/**
 * The way from an offer to its claim: a red packet's envelope, the sheet with its terms, one claim at a time.
 * `OfferPopups` draws it.
 */
export function useOfferClaim<Offer extends Coupon = Coupon>(options: OfferClaimOptions<Offer> = {}) {
  const { claim: send = offer => claimCashCoupon(offer.id) } = options
  const { after } = pageTimer()
  const leadsToLogin = useLoginForClaims()

  const { run, busy } = useAction({
    run: (offer: Offer) => send(offer),
    isSuccess: options.isSuccess ?? eitherSucceeded,
    success: options.success ?? '领取成功',
    failure: REFUSED,
    lost: options.lost,
    onSuccess(_, offer) {
      markCouponClaimed(offer.id)
      // Another offer may have been opened since.
      if (way.offer === offer) way.stage = 'closed'
      options.onClaimed?.(offer)
    },
    onFailure: (cause, offer) => options.onRefused?.(offer, failureText(cause, REFUSED, options.lost)),
  })

  const way = shallowReactive({
    /** The one on show, or the last that was. */
    offer: undefined as Offer | undefined,
    stage: 'closed' as 'closed' | 'envelope' | 'opening' | 'sheet',
    get claiming() { return busy.value },

    /** False for an offer that was claimed already. */
    open(offer: Offer): boolean {
      if (toldAsClaimed(offer)) return false
      way.offer = offer
      way.stage = offer.is_redpacket || options.inEnvelope ? 'envelope' : 'sheet'
      return true
    },
    /** The envelope was tapped, and now it has burst. */
    opening() { way.stage = 'opening' },
    opened() {
      if (way.stage === 'opening') way.stage = 'sheet'
    },
    close() {
      const { offer, stage } = way
      way.stage = 'closed'
      if (stage === 'sheet' && offer?.id) options.onDismissed?.(offer)
    },
    async claim(): Promise<boolean> {
      const { offer } = way
      if (way.stage !== 'sheet' || !offer?.id || leadsToLogin()) return false
      return run(offer)
    },
    /** Claims, and on success shows the shop that gives it. */
    async claimAndGo() {
      const shopId = way.offer?.business_id
      if (await way.claim() && shopId) after(800, () => void openShop(shopId))
    },
  })
  closeOnBack(() => way.stage !== 'closed', way.close)
  return way
}

export type OfferWay = Omit<ReturnType<typeof useOfferClaim>, 'open'>

/** Tells the user when the offer is theirs already. */
export function toldAsClaimed({ id, is_got }: Coupon): boolean {
  const isClaimed = is_got || isCouponClaimed(id)
  if (isClaimed) ui.showToast('已领取，请到卡包查看')
  return isClaimed
}

/** Leads guests, and whoever isn't logged in, to the login and back to this page; true when it did. */
export function useLoginForClaims() {
  const { after } = pageTimer()
  return () => {
    if (isResident()) return false
    ui.showToast('请先登录后再领取')
    after(500, () => void openLogin())
    return true
  }
}
