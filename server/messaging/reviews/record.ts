import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import type { Review } from './tables'

/** A review in the words that the phone's pages read. */
export function reviewRecord(store: Store, review: Review) {
  const author = store.find(members, review.memberId)
  return {
    id: review.id,
    business_id: review.shopId,
    product_id: review.productId,
    product_name: store.find(products, review.productId)?.name,
    order_id: review.orderId,
    member_id: review.anonymous ? undefined : review.memberId,
    nickname: review.anonymous ? '匿名用户' : author?.nickname ?? '',
    avatar: review.anonymous ? '' : author?.avatar ?? '',
    is_anonymous: review.anonymous,
    status_text: review.rejected !== undefined ? '未通过' : review.published ? '' : '审核中',
    reject_reason: review.rejected,
    score_overall: review.score,
    content: review.content,
    images: review.pictures,
    replies: review.replies.map(content => ({ content })),
    created_at: review.createdAt,
  }
}
