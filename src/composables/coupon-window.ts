/*
 * Keeps the window's state and its claim in one reactive object for the modal. `open` sets the
 * coupon, `claim` sends it unless login has to come first, and a success marks that coupon as got
 * before `onClaimed` hears of it. `close` only hides the window; the coupon stays set.
 */
import { shallowReactive } from 'vue'
import type { Coupon } from '@/types/coupon'
import type { Reply } from '@/types/reply'
import { receiveCoupon } from '@/utils/api'
import { eitherSucceeded } from '@/utils/reply'
import { useAction } from './action'
import { useLoginForClaims } from './offer-claim'

interface CouponWindowOptions<Offer extends Coupon> {
  success?: (reply: Reply) => string
  /** The toast when the backend couldn't be reached. */
  unsent?: string
  onClaimed?: (offer: Offer) => void
}

/**
 * One coupon in detail and its claim, one at a time; `CouponDetailModal` draws it.
 *
 *     <CouponDetailModal :visible="way.isOpen" :coupon="way.coupon" @close="way.close" @claim="way.claim" />
 */
export function useCouponWindow<Offer extends Coupon = Coupon>({ success = () => '领取成功', unsent = '领券失败', onClaimed }: CouponWindowOptions<Offer> = {}) {
  const leadsToLogin = useLoginForClaims()
  const { run } = useAction({
    // A rejection becomes a reply with nothing but a message, so it is told as a refusal in the
    // words of `unsent`.
    run: (offer: Offer) => receiveCoupon(offer.id).catch((): Reply => ({ message: unsent })),
    isSuccess: eitherSucceeded,
    success,
    failure: '领取失败',
    onSuccess(_, offer) {
      offer.is_got = true
      onClaimed?.(offer)
    },
  })

  const way = shallowReactive({
    isOpen: false,
    coupon: undefined as Offer | undefined,
    open(offer: Offer) {
      // Wraps the caller's own object, so `is_got` set here also shows in the list it came from.
      way.coupon = shallowReactive(offer) as Offer
      way.isOpen = true
    },
    close() { way.isOpen = false },
    async claim() {
      const { coupon } = way
      if (coupon?.id && !leadsToLogin()) await run(coupon)
    },
  })
  return way
}
