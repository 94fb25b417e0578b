/** The offers that were picked for a member, with the reason why. */
import { readCoupon } from '@/shared/records/coupon'
import { flagOf, idOf, numberOf, optionalNumberOf, type RawOf, textOf } from '@/shared/records/fields'
import type { DataOf, RowOf } from '@/types/call'
import type { Coupon } from '@/types/coupon'
import type { Id } from '@/types/id'

export interface PickedOffer extends Coupon {
  /** Names this recommendation when the backend is told how it fared. */
  record_id?: Id
  /** In percent. */
  match_score?: number
  match_reason: string
}

const reasons: Record<string, string> = {
  category_match: 'AI根据您的喜好推荐',
  distance: 'AI发现这家离您很近',
  popularity: 'AI发现大家都在领',
  recency: 'AI发现新上架优惠',
  redpacket: 'AI为您匹配专属红包',
  exclusivity: 'AI为您专属匹配',
  contribution: 'AI感谢您的支持',
  activity: 'AI发现商家有活动',
  intent_boost: 'AI猜您最近想要',
  profile_boost: 'AI根据您的偏好推荐',
  employee_promotion: 'AI发现专属推广',
  merchant_heat: 'AI发现热门商家',
}

const reasonText = (code: string) => code && (reasons[code] ?? `AI帮你推荐 · ${code}`)

export const readPickedOffer = (raw: RawOf<RowOf<'GET /api/recommend-engine/list'>>): PickedOffer => ({
  ...readCoupon(raw),
  record_id: idOf(raw, 'couponRecordId'),
  match_score: optionalNumberOf(raw, 'matchScore') ?? (Math.round(numberOf(raw, 'totalScore') * 100) || undefined),
  match_reason: reasonText(textOf(raw, 'primaryReason', 'match_reason')),
})

/** The same offer with its terms, as its own page tells it. */
export const readExplainedOffer = (raw: RawOf<DataOf<'GET /api/recommend-engine/explain'>>) => ({
  ...readCoupon(raw),
  explanation: textOf(raw, 'match_reason', 'explain'),
  match_score: optionalNumberOf(raw, 'match_score'),
  address: textOf(raw, 'merchant_address'),
  use_time: textOf(raw, 'use_time'),
  use_scope: textOf(raw, 'use_scope'),
  stackable: flagOf(raw, 'stackable'),
})
