/** Tells the backend what residents do in the app. Every report is sent and forgotten; a failure is never shown. */
import type { Fields } from '@/platform/request'
import { getStorage, removeStorage, setStorage, storedId } from '@/platform/storage'
import { getDeviceInfo, getInstalledVersion } from '@/platform/system'
import { apiEndpoints } from '../shared/endpoints'
import { apiPost } from './api/client'
import { actingMemberId } from './identity/auth'
import { isSwitchedOn } from './privacy-switches'

type Id = number | string | null | undefined

interface BehaviorEvent {
  event_type: string
  target_type: string
  target_id?: Id
  target_name?: string
  business_id?: Id
  extra?: Fields
}

export const TRACKING_CACHE = '__behavior_cache__'

const isOn = () => isSwitchedOn('tracking')
const getSessionId = () => storedId('__app_session_id__', 'sess', 8)

const who = () => ({ session_id: getSessionId(), member_id: actingMemberId() })
const quietly = <Answer>(report: Promise<Answer>) => report.catch(() => undefined)

/** The tap that is reported comes first. */
function sendBehaviorEvent(event: BehaviorEvent) {
  setTimeout(() => { if (isOn()) void quietly(apiPost(apiEndpoints.behaviorTrack, { ...event, ...who() })) })
}

/** An event about one thing; a missing id counts as 0, a missing name as empty. */
function report(event_type: string, target_type: string, id: Id, name?: string, more: Partial<BehaviorEvent> = {}) {
  sendBehaviorEvent({ event_type, target_type, target_id: id || 0, target_name: name || '', ...more })
}

/** The number of reports that wait in the cache. */
export function cachedReports(): BehaviorEvent[] {
  const cache = getStorage<BehaviorEvent[]>(TRACKING_CACHE)
  return Array.isArray(cache) ? cache : []
}

interface TrackOptions { target_type?: string; target_id?: Id; merchant_id?: Id; business_id?: Id; target_name?: string; name?: string }

export const behaviorTracker = {
  async appOpen() {
    const reply = await quietly(apiPost(apiEndpoints.appOpen, {
      ...who(),
      device_id: storedId('__device_id__', 'dev', 10),
      platform: getDeviceInfo().platform === 'ios' ? 'ios' : 'android',
      app_version: await getInstalledVersion().catch(() => '') || '1.0.0',
    }))
    const interval = reply?.data?.heartbeat_interval
    if (typeof interval === 'number' && interval > 0) setStorage('heartbeat_interval', interval)
  },
  appClose: () => void quietly(apiPost(apiEndpoints.appClose, who())),
  heartbeat(current_page = '', current_page_title = '') {
    if (isOn()) void quietly(apiPost(apiEndpoints.heartbeat, { current_page, current_page_title, ...who() }))
  },
  /** Called after a login, so that the session belongs to the member from here on. */
  bindMember() {
    behaviorTracker.flushCache()
    void quietly(apiPost(apiEndpoints.heartbeat, { current_page: '', current_page_title: '', ...who() }))
  },
  flushCache() {
    const cache = cachedReports() as (BehaviorEvent & { ts?: number })[]
    if (!cache.length) return
    removeStorage(TRACKING_CACHE)
    for (const { ts: _, ...event } of cache) sendBehaviorEvent(event)
  },
  getSessionId,

  pageView: (route: string, title?: string) => report('page_view', 'page', 0, title || route),
  search: (keyword: string) => report('search', 'keyword', 0, keyword),
  aiChat: (question: string) => report('ai_chat', 'message', 0, question.slice(0, 100)),
  scanPromo: (text: string) => report('scan_promo', 'code', 0, text),

  viewMerchant: (id: Id, name?: string) => report('view_merchant', 'merchant', id, name, { business_id: id }),
  shareMerchant: (id: Id, name?: string) => report('share_merchant', 'merchant', id, name, { business_id: id || null }),
  followMerchant: (id: Id, name?: string) => report('follow_merchant', 'merchant', id, name, { business_id: id || null }),
  likeMerchant: (id: Id, name?: string) => report('like_merchant', 'merchant', id, name, { business_id: id || null }),
  joinMerchant: (id: Id, name?: string) => report('join_merchant', 'merchant', id, name, { business_id: id || null }),

  viewProduct: (id: Id, name?: string) => report('view_product', 'product', id, name),
  addCart: (id: Id, name?: string, price?: number) => report('add_cart', 'product', id, name, { extra: { price: price || 0 } }),
  createOrder: (id: Id, name?: string, price?: number) => report('create_order', 'product', id, name, { extra: { price: price || 0 } }),
  placeOrder: (id: Id, merchantId?: Id) => report('place_order', 'order', id, '', { business_id: merchantId || null }),
  payOrder: (id: Id, merchantId?: Id) => report('pay_order', 'order', id, '', { business_id: merchantId || null }),

  clickRecommendation: (id: Id) => report('click_recommend', 'coupon', id),
  clickCoupon: (id: Id, name?: string, source = 'chat_card') => report('click_coupon', 'coupon', id, name, { extra: { source } }),
  clickAd: (id: Id, name?: string, source = 'suggestion') => report('click_ad', 'ad', id, name, { extra: { source } }),
  viewCouponDetail: (id: Id, name?: string) => report('coupon_detail_view', 'coupon', id, name),
  dismissCoupon: (id: Id, name?: string) => report('coupon_dismiss', 'coupon', id, name),
  claimCoupon: (id: Id, merchantId?: Id) => report('claim_coupon', 'coupon', id, '', { business_id: merchantId || null }),
  claimRedpacket: (id: Id, merchantId?: Id, merchantName?: string, amount?: number) =>
    report('claim_redpacket', 'coupon', id, merchantName, { business_id: merchantId || null, extra: { amount: amount || 0 } }),
  claimCouponResult: (id: Id, success: boolean, reason = '') =>
    report(success ? 'claim_coupon_success' : 'claim_coupon_fail', 'coupon', id, reason, { extra: { success, reason } }),

  like: (kind: string | undefined, id: Id, name?: string) => report('like', kind || 'post', id, name),
  favorite: (kind: string | undefined, id: Id, name?: string) => report('favorite', kind || 'merchant', id, name),
  comment: (kind: string | undefined, id: Id) => report('comment', kind || 'post', id),
  register: (memberId: Id, phone?: string) => report('register', 'member', memberId, phone),

  track: (event_type: string, options: TrackOptions = {}) => report(
    event_type, options.target_type || 'merchant', options.merchant_id || options.target_id, options.target_name || options.name,
    { business_id: options.merchant_id || options.business_id || null },
  ),
}
