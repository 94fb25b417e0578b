/** Offers a logged-in resident the first red packet that the town proposes, now and then, while the app is in the foreground. */
import { emit } from '@/platform/events'
import type { LuckyBagItem } from '@/types/offer'
import { getLuckyBag } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { isCouponClaimed } from '@/utils/member/claimed-coupons'
import { hereFields } from '@/utils/place/here'
import { isSwitchedOn } from '@/utils/privacy-switches'

const FIRST_AFTER = 5000
const EVERY = 120000
/**
 * Longer than the pause between polls, so a coupon that stays first in the list comes at every
 * second poll: 120 s is too soon, 240 s is not.
 */
const SHOWN_FOR = 180000
const MOST_REMEMBERED = 50

type Offer = Partial<LuckyBagItem> & { coupon_id: number }

const log = logger('App')

export function createRedpacketPush() {
  /** Coupon id → when it was offered; lives as long as the app runs. */
  const shown = new Map<string, number>()
  // Holds the first wait, then the interval; `clearTimeout` ends either, since both kinds share
  // their ids.
  let timer: ReturnType<typeof setTimeout> | undefined

  async function poll() {
    // Asked at each poll, so a login or a changed switch counts from the next one without a
    // restart.
    if (!authStore.isMemberLoggedIn() || !isSwitchedOn('offers')) return
    try {
      const { data } = await getLuckyBag(hereFields())
      const offer = data?.list?.[0]
      // `wasShown` must stay last, because it also records the offer as shown. Only the first
      // entry is looked at: if it is ruled out, nothing is offered this time.
      if (!offer || offer.is_claimed || isCouponClaimed(offer.coupon_id) || wasShown(offer)) return
      emit('show-global-redpacket', {
        coupon_id: offer.coupon_id,
        business_id: offer.business_id,
        business_name: offer.business_name || '附近商家',
        title: offer.title || '现金红包',
        discount_value: offer.discount_value || 0,
        min_amount: offer.min_amount || 0,
        valid_end: offer.valid_end,
        distance: offer.distance,
        is_claimed: false,
      } satisfies LuckyBagItem)
    } catch (error) {
      log.error('[红包推送] 接口异常:', error instanceof Error ? error.message : error)
    }
  }

  function wasShown({ coupon_id }: Offer): boolean {
    const key = String(coupon_id)
    const now = Date.now()
    // An unknown coupon gives an infinite distance and passes.
    if (now - (shown.get(key) ?? -Infinity) < SHOWN_FOR) return true
    // Deleting first moves the key to the end of the map, so the first key is the one offered
    // longest ago, and that one goes when a 51st comes in.
    shown.delete(key)
    shown.set(key, now)
    if (shown.size > MOST_REMEMBERED) shown.delete(shown.keys().next().value!)
    return false
  }

  // A poll already under way still finishes and may offer. `shown` is kept, so a restart doesn't
  // repeat an offer early.
  function stop() {
    clearTimeout(timer)
  }

  return {
    stop,
    start() {
      // Without this a second `start` would leave the earlier timer running beside the new one.
      stop()
      timer = setTimeout(() => {
        // The interval first fires after its full two minutes, so the first poll is made here.
        void poll()
        timer = setInterval(poll, EVERY)
      }, FIRST_AFTER)
    },
  }
}
