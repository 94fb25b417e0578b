/** A movement of a member card, as the shop's three ledgers tell it. Money is in yuan. */
import { leftOn } from '@/components/card-kinds'
import { type Tone } from '@/components/tints'
import { yuanText } from '@/shared/format'
import type { AnyOf, RowOf } from '@/types/call'

export type Ledger = 'sold' | 'consume' | 'recharge'

export type CardMove = AnyOf<RowOf<`GET /api/card/logs/${string}`>>

export interface MoveLines { title: string; sum: string; left: string; tag: string; tone?: Tone; note: string }

const standing: Record<number, Tone> = { 1: 'good', 2: 'warn', 3: 'bad' }
const after = (move: CardMove, text: (value: number) => string) => typeof move.balance_after === 'number' ? text(move.balance_after) : '--'
const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' · ')

/** What stands on the move's card: what it was, how much, what was left, how. */
export function linesOf(move: CardMove, ledger: Ledger): MoveLines {
  if (ledger === 'sold') {
    return {
      title: move.card_name ?? '', sum: `¥${yuanText(move.purchase_amount)}`, left: leftOn(move),
      tag: move.status_text ?? '', tone: standing[move.status ?? 0], note: move.purchase_method_text ?? '',
    }
  }
  if (ledger === 'recharge') {
    return {
      title: move.card_name ?? '', sum: `+¥${yuanText(move.amount)}`, left: `余额 ¥${after(move, yuanText)}`,
      tag: move.recharge_method_text ?? '', note: joined(move.order_no, move.operator_name ? `操作人: ${move.operator_name}` : '--'),
    }
  }
  return { ...usedOf(move), title: move.service_name ? `服务: ${move.service_name}` : '', tag: move.verify_method_text ?? '', note: move.operator_name ?? '' }
}

function usedOf(move: CardMove) {
  if (move.card_type === 1) return { sum: `-¥${yuanText(move.amount)}`, left: `余额 ¥${after(move, yuanText)}` }
  if (move.card_type === 2) return { sum: `-${move.count_used || 1}次`, left: `剩余 ${after(move, String)} 次` }
  return { sum: '打卡', left: '' }
}
