/*
 * Handles the offers of the chat. Suggestions, guides and announcements open an offer in one
 * shared claim flow, `way`, and tag it with its origin, which later picks the claim call and goes
 * into the feedback. The plaza loads its own list for a popup. Coupon cards in the conversation
 * take a shorter way: they are claimed by a second action without `way`.
 */
import { ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { toldAsClaimed, useLoginForClaims, useOfferClaim } from '@/composables/offer-claim'
import { navigateTo } from '@/platform/navigation'
import { apiEndpoints } from '@/shared/endpoints'
import { readCoupon } from '@/shared/records/coupon'
import type { Coupon } from '@/types/coupon'
import type { Announcement, Guide } from '@/types/offer'
import { apiGet, claimCashCoupon, receiveCoupon, sendRecommendEngineFeedback } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { openShop } from '@/utils/links'
import { listOf, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

interface ChatOffer extends Coupon { from: 'suggestion' | 'announcement' }

export type Offers = ReturnType<typeof useOffers>

/** The offers that the chat leads to, and how they are claimed. */
export function useOffers() {
  const way = useOfferClaim<ChatOffer>({
    // The origin picks the call: a suggested offer is claimed as a cash coupon, one from a guide
    // or an announcement is received as a plain coupon. A new origin needs a decision here, or it
    // falls to `receiveCoupon`.
    claim: ({ id, from }) => from === 'suggestion' ? claimCashCoupon(id) : receiveCoupon(id),
    onClaimed({ id, from }) {
      behaviorTracker.claimCouponResult(id, true)
      void sendRecommendEngineFeedback(id, 'claim', from)
    },
    onRefused: ({ id }, reason) => behaviorTracker.claimCouponResult(id, false, reason),
    onDismissed: ({ id, title }) => behaviorTracker.dismissCoupon(id, title),
  })

  function openSuggestion(offer: Coupon, text: string) {
    behaviorTracker.clickAd(offer.id, text, 'suggestion')
    void sendRecommendEngineFeedback(offer.id, 'click', 'suggestion')
    // The click is recorded in any case, the view of the details only if `open` reports that it
    // went ahead.
    if (way.open({ ...offer, from: 'suggestion' })) behaviorTracker.viewCouponDetail(offer.id, offer.title || text)
  }

  function onFixedGuideTap({ offer }: Guide) {
    // A guide without an offer stands for the plaza, so there is no id to track.
    if (!offer) {
      behaviorTracker.clickAd(undefined, '广场券', 'square_coupon')
      return void openPlaza()
    }
    void sendRecommendEngineFeedback(offer.id, 'click', 'fixed_guide')
    way.open({ ...offer, from: 'announcement' })
  }

  function onAnnouncementTap({ type, targetId, offer, url, title, content }: Announcement) {
    // The first match wins: shop, coupon, link, plain notice. A merchant or coupon announcement
    // without a `targetId` falls through to its link, or to the notice if it has none.
    if (type === 'merchant' && targetId) return openShop(targetId)
    if (type === 'coupon' && targetId) {
      void sendRecommendEngineFeedback(targetId, 'click', 'announcement')
      return void way.open({ ...offer, from: 'announcement' })
    }
    if (url) return void navigateTo(url).catch(() => ui.showToast('页面暂未开放'))
    void ui.inform({ title, content: content || '点击查看详情' })
  }

  /** Today's coupons of the town. */
  const popupCoupons = shallowRef<Coupon[]>()
  const showCouponPopup = ref(false)

  const { run: loadPlaza } = useAction({
    async run(limit: number) {
      const reply = await apiGet(apiEndpoints.plazaList, { limit })
      if (!succeeded(reply)) throw '暂无优惠券'
      return reply
    },
    loading: '加载中...',
    failure: '加载失败',
    onSuccess({ data }) {
      // Filled before the popup is shown, so that it doesn't open on the list from last time.
      popupCoupons.value = listOf(data).map(readCoupon)
      showCouponPopup.value = true
    },
  })
  // The default also covers a caller that passes undefined, as a suggestion without a limit does:
  // it gets 5.
  const openPlaza = (limit = 5) => loadPlaza(limit)

  const leadsToLogin = useLoginForClaims()
  const cardClaim = useAction({
    run: ({ id }: Coupon) => receiveCoupon(id),
    loading: '领取中...',
    success: '领取成功！',
    failure: '领取失败',
    lost: '网络错误，请重试',
    // The mark goes on the coupon object that was passed in, not on a copy.
    onSuccess: (_, coupon) => { coupon.is_got = true },
  })

  /** A coupon card marks itself as claimed at once; `takeBack` undoes that. */
  async function onCouponTap(coupon: Coupon, takeBack: () => void) {
    behaviorTracker.clickCoupon(coupon.id, coupon.title, 'chat_card')
    // No `takeBack` here: the coupon has been claimed, so the card's mark is right.
    if (toldAsClaimed(coupon)) return
    if (!coupon.id) ui.showToast('优惠券信息不完整')
    // The order counts. A missing id ends it before the login is brought up, and the login comes
    // before the request. Whichever of the three stops the claim, the card gets its mark taken
    // back.
    if (!coupon.id || leadsToLogin() || !await cardClaim.run(coupon)) takeBack()
  }

  return { way, popupCoupons, showCouponPopup, openSuggestion, openPlaza, onFixedGuideTap, onAnnouncementTap, onCouponTap }
}
