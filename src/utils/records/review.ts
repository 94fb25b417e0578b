import type { DataOf, RowOf } from '@/types/call'
import type { Review, ReviewAggregate, ReviewTag } from '@/types/review'
import { flagOf, idOf, isRecord, numberOf, type Raw, type RawOf, readList, readTexts, textOf } from '../../shared/records/fields'

export function readReviewAggregate(raw: RawOf<DataOf<`GET /api/review/agg/${string}`>>): ReviewAggregate {
  return {
    review_count: numberOf(raw, 'review_count'),
    score_overall: numberOf(raw, 'score_overall'),
    score_taste: numberOf(raw, 'score_taste'),
    score_env: numberOf(raw, 'score_env'),
    score_service: numberOf(raw, 'score_service'),
    good_rate: numberOf(raw, 'good_rate'),
    review_30d: numberOf(raw, 'review_30d'),
    tag_top10: readList(raw.tag_top10).map(tag => reviewTag(isRecord(tag) ? tag : { tag_name: tag })).filter(tag => tag.tag_name),
  }
}

function reviewTag(raw: Raw): ReviewTag {
  return { tag_name: textOf(raw, 'tag_name'), tag_type: raw.tag_type === 'negative' ? 'negative' : 'positive', count: numberOf(raw, 'count') }
}

export function readReview(raw: RawOf<RowOf<'GET /api/review/list'>>): Review {
  return {
    id: idOf(raw, 'id') ?? 0,
    business_id: idOf(raw, 'business_id'),
    product_id: idOf(raw, 'product_id'),
    product_name: textOf(raw, 'product_name'),
    order_id: idOf(raw, 'order_id'),
    member_id: idOf(raw, 'member_id'),
    nickname: textOf(raw, 'nickname'),
    avatar: textOf(raw, 'avatar'),
    is_anonymous: flagOf(raw, 'is_anonymous'),
    status_text: textOf(raw, 'status_text'),
    reject_reason: textOf(raw, 'reject_reason'),
    score_overall: numberOf(raw, 'score_overall'),
    content: textOf(raw, 'content'),
    images: readTexts(raw.images),
    replies: readList(raw.replies).filter(isRecord).map(reply => textOf(reply, 'content')).filter(Boolean),
    created_at: textOf(raw, 'created_at'),
  }
}
