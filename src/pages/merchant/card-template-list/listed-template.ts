import { shortYuan } from '@/shared/format'
import type { RowOf } from '@/types/call'

/** A card that the shop sells. Money is in yuan, `duration_days` the length of a period whatever its unit. */
export type ListedTemplate = RowOf<'GET /api/card-template/list'>

/** What somebody gets for it. */
export function contentOf({ card_type, face_value = 0, gift_value = 0, total_count = 0, duration_days = 0, service_name }: ListedTemplate): string {
  if (card_type === 1) return `面值 ¥${shortYuan(face_value)}${gift_value > 0 ? ` (送¥${shortYuan(gift_value)})` : ''}`
  return `${card_type === 2 ? `${total_count}次卡` : `${duration_days}天卡`} · ${service_name || '未关联服务'}`
}
