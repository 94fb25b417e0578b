/*
 * Gives the chips under an answer their effect. A tap has to pass a pause and must not come while
 * an answer is loading. Then the display type decides: 1 opens a link, 3 shows an offer, and the
 * rest run a named action or send their query as a message. Actions without a branch of their own
 * become questions from the table.
 */
import { navigateTo } from '@/platform/navigation'
import { makePhoneCall } from '@/platform/system'
import { readOffer } from '@/shared/records/coupon'
import type { ChatSuggestion } from '@/types/chat'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { openShop } from '@/utils/links'
import { ui } from '@/utils/ui'
import type { Conversation } from './use-conversation'
import type { Offers } from './use-offers'

const PAUSE = 500

/** The questions that stand for an action. */
const questions: Record<string, string> = {
  show_products: '看看商品',
  search_more: '换一家',
  show_coupons: '有没有优惠',
  search_similar: '还有类似的吗',
  search_food: '附近有什么好吃的',
  search_more_services: '附近还有什么服务',
  search_more_posts: '还有其他帖子吗',
  search_more_coupons: '还有其他优惠吗',
}

/** What the chips under an answer do. */
export function useSuggestions({ isLoading, sendMessage }: Conversation, { openSuggestion, openPlaza }: Offers) {
  let lastTap = 0

  function onSuggestionTap(suggestion: ChatSuggestion) {
    const now = Date.now()
    // A dropped tap doesn't extend the pause: after one at 1000 ms, a tap at 1300 is ignored and
    // one at 1500 gets through.
    if (now - lastTap < PAUSE) return
    lastTap = now
    if (isLoading.value) return

    const { display_type, link_value, action, query, text } = suggestion
    // A chip of this type without a link does nothing, even if it has an action or a query.
    if (display_type === 1) {
      if (link_value) open(link_value)
    } else if (display_type === 3) showOffer(suggestion)
    else if (action) act(action, suggestion)
    else if (query) void sendMessage(query, text)
  }

  function showOffer(suggestion: ChatSuggestion) {
    const { isAd, coupon_id, text, content_type, content_params } = suggestion
    // Only an advertisement with a coupon id opens as an offer. Others are tracked as a tap on the
    // plaza, which opens just for `square_coupon`.
    if (isAd && coupon_id) return openSuggestion(readOffer(suggestion), text)
    behaviorTracker.clickAd(undefined, text || '广场券', 'square_coupon')
    if (content_type === 'square_coupon') void openPlaza(content_params?.limit)
  }

  // An action that the table doesn't know sends the chip's own text, so a new name from the
  // backend still leads to a question.
  function act(action: string, { text, params = {} }: ChatSuggestion) {
    if (action === 'show_merchant_detail') {
      if (params.business_id) void openShop(params.business_id)
    } else if (action === 'call_service') {
      if (params.phone) void makePhoneCall(params.phone)
      else ui.showToast('暂无联系电话')
    } else if (action === 'show_merchant_cards') void sendMessage(`查看认证商家 ${params.keyword ?? ''}`, text)
    else void sendMessage(questions[action] ?? text, text)
  }

  const open = (url: string) => void navigateTo(url).catch(() => ui.showToast('页面暂未开放'))

  return { onSuggestionTap }
}
