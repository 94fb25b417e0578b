import type { CardKind } from '@/types/card'
import type { Id } from '@/types/id'

/** A card that the shop sells, as its own list names it. Money is in yuan. */
export interface ListedTemplate {
  id: Id
  card_name: string
  card_type: CardKind
  status: number
  face_value?: number
  gift_value?: number
  total_count?: number
  /** The length of a period in days, whatever its unit. */
  duration_days?: number
  service_name?: string
}

/** What somebody gets for it. */
export function contentOf({ card_type, face_value = 0, gift_value = 0, total_count = 0, duration_days = 0, service_name }: ListedTemplate): string {
  if (card_type === 1) return `面值 ¥${face_value}${gift_value > 0 ? ` (送¥${gift_value})` : ''}`
  return `${card_type === 2 ? `${total_count}次卡` : `${duration_days}天卡`} · ${service_name || '未关联服务'}`
}
