/** How each kind of member card is told apart; what isn't known counts as a period. */
import { yuanText } from '@/shared/format'
import type { CardKind, MemberCard } from '@/types/card'
import type { Tint } from './tints'

interface KindOfCard { value: CardKind; name: string; mark: string; tint: Tint; note: string }

export const cardKinds: KindOfCard[] = [
  { value: 1, name: '储值卡', mark: '储', tint: 'green', note: '存余额，扣原价' },
  { value: 2, name: '次卡', mark: '次', tint: 'violet', note: '按次扣减' },
  { value: 3, name: '期限卡', mark: '期', tint: 'blue', note: '期限内无限' },
]

export const cardKindOf = (kind: number): KindOfCard => cardKinds.find(({ value }) => value === kind) ?? cardKinds[2]

/** The kinds to choose from above a list. */
export const cardKindTabs = [{ value: '', name: '全部' }, ...cardKinds.map(({ value, name }) => ({ value: String(value), name }))]

/** What is left on a card, or how long it holds. */
export function leftOn(
  { card_type, balance, remaining_count, start_date, expire_date }: Pick<MemberCard, 'card_type' | 'balance' | 'remaining_count' | 'start_date' | 'expire_date'>,
): string {
  if (card_type === 1) return `余额 ¥${yuanText(balance)}`
  if (card_type === 2) return `剩余 ${remaining_count} 次`
  return `${start_date?.slice(0, 10) || '--'} ~ ${expire_date?.slice(0, 10) || '--'}`
}
