import { yuanText } from '@/shared/format'
import type { DataOf } from '@/types/call'

/** A card at the counter. Its `status` tells only whether it was switched off; `valid_status`, whether it holds today. */
export type DeskCard = DataOf<'GET /api/card/info'>['card']

/** A word beside a card that doesn't hold today. */
export const validityOf = ({ valid_status }: DeskCard) => valid_status === 'active' ? '' : valid_status === 'pending' ? '未生效' : '已过期'

/** Why nothing can be taken off; empty when something can. */
export function whyRefused(card: DeskCard): string {
  if (card.status !== 1) return '此卡已停用'
  if (card.card_type === 2 && card.remaining_count < 1) return '次数已用完'
  return { '': '', 未生效: '卡尚未生效', 已过期: '卡已过期' }[validityOf(card)]
}

/** What was taken off, and what the backend says is left. */
export function takenText(card: DeskCard | undefined, amount: string): string {
  if (!card) return '核销成功'
  if (card.card_type === 1) return `消费 ¥${amount}，余额 ¥${yuanText(card.balance)}`
  return card.card_type === 2 ? `核销1次，剩余 ${card.remaining_count} 次` : '期限卡核销成功'
}
