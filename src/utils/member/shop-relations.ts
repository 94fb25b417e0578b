/** What a member does to a shop. */
import { apiEndpoints } from '@/shared/endpoints'
import type { Business } from '@/types/shop'
import { apiGet, apiPost } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { authStore } from '@/utils/identity/auth'
import { askForLogin } from '@/utils/identity/login-step'
import { logger } from '@/utils/log'
import { eitherSucceeded, failureText } from '@/utils/reply'
import { ui } from '@/utils/ui'

const log = logger('utils/shop-relations')

const act = (shop: Business, action: 'follow' | 'unfollow' | 'like' | 'share') =>
  apiPost(apiEndpoints.merchantInteraction, { business_id: shop.id, action })

/**
 * Fills in the member's marks and the counts on the shop object itself. A failure is only logged,
 * and the shop keeps what it showed.
 */
export async function loadRelations(shop: Business) {
  if (!authStore.isMemberLoggedIn()) return
  // If this is 3 and the member taps any shop's mark before the reply, `toggles` is 4 and the
  // reply is dropped; otherwise it would overwrite the tapped mark.
  const before = toggles
  try {
    const reply = await apiGet(`${apiEndpoints.merchantInteraction}/status`, { business_id: shop.id })
    // What the member has tapped meanwhile is newer.
    if (!eitherSucceeded(reply) || before !== toggles) return
    const { is_followed = false, is_liked = false, follow_count = 0, like_count = 0 } = reply.data ?? {}
    Object.assign(shop, { is_followed, is_liked, follow_count, like_count })
  } catch (error) {
    log.warn('互动状态加载失败:', error)
  }
}

const marks = {
  follow: { flag: 'is_followed', count: 'follow_count', report: behaviorTracker.followMerchant },
  like: { flag: 'is_liked', count: 'like_count', report: behaviorTracker.likeMerchant },
} as const

export const toggleFollow = (shop: Business) => toggle(shop, 'follow')
export const toggleLike = (shop: Business) => toggle(shop, 'like')

/** Marks that wait for the server, as "like 12". */
const waiting = new Set<string>()
let toggles = 0

/** The mark changes at once, and back when the server doesn't agree; true when it does. */
async function toggle(shop: Business, kind: keyof typeof marks): Promise<boolean> {
  if (!authStore.isMemberLoggedIn()) {
    void askForLogin()
    return false
  }
  // The kind is part of the key, so a waiting follow doesn't hold up a like of the same shop.
  const key = `${kind} ${shop.id}`
  if (waiting.has(key)) return false
  waiting.add(key)
  // Counted before the request goes out, so that a `loadRelations` still under way is already
  // outdated. It isn't counted back on failure.
  toggles++

  const { flag, count, report } = marks[kind]
  // Holds just the two fields of this kind, so that going back leaves the other mark alone.
  const before = { [flag]: shop[flag], [count]: shop[count] }
  const isOn = !shop[flag]
  // The count stays at 0 or above: taking a like off a shop that shows 0 leaves 0.
  Object.assign(shop, { [flag]: isOn, [count]: Math.max(0, shop[count] + (isOn ? 1 : -1)) })
  try {
    // The server turns a like off by the same action.
    const reply = await act(shop, kind === 'follow' && !isOn ? 'unfollow' : kind)
    if (eitherSucceeded(reply)) {
      // Only turning a mark on is reported to the tracker, and only once the server has agreed.
      if (isOn) report(shop.id, shop.name)
      return true
    }
    Object.assign(shop, before)
    if (kind === 'follow') ui.showToast(failureText(reply, '操作失败'))
  } catch {
    Object.assign(shop, before)
    ui.showToast('操作失败')
  } finally {
    waiting.delete(key)
  }
  return false
}

/**
 * Isn't awaited by the caller: the server hears only of members' shares, the tracker of guests'
 * too.
 */
export function recordShare(shop: Business) {
  if (authStore.isMemberLoggedIn()) act(shop, 'share').catch(error => log.warn('分享记录失败:', error))
  behaviorTracker.shareMerchant(shop.id, shop.name)
}
