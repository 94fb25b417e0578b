import type { Tone } from '@/components/tints'
import { yuanText } from '@/shared/format'
import type { RowOf } from '@/types/call'

/** A card as its holder sees it: `status` 1 can be used now. */
export type OwnCard = RowOf<'GET /api/card/my-cards'>

const tones: Record<number, Tone> = { 1: 'good', 2: 'warn', 3: 'bad' }
export const toneOf = ({ status, is_closed }: OwnCard): Tone | undefined => is_closed ? 'warn' : tones[status]

export const expiryText = ({ expire_date }: OwnCard) => expire_date || '永久'

/** What leads its ticket: what is left on it. */
export function worthOf({ card_type, balance, remaining_count, total_count }: OwnCard): { value: string; before?: string; unit?: string } {
  if (card_type === 1) return { before: '¥', value: yuanText(balance) }
  return card_type === 2 ? { value: String(remaining_count), unit: `/${total_count}次` } : { value: '不限次' }
}
