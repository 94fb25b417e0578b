/** The shop names what shall reach its wallet; the fee comes on top. Sums in yuan, calculated in fen. */
import { typedNumber } from '@/shared/format'

interface TopUp { received: number; fee: number; pay: number }

export function topUpOf(received: string | number, feeRate: number): TopUp {
  const credit = Math.round(typedNumber(String(received)) * 100) || 0
  const paid = credit <= 0 || feeRate >= 100 ? 0 : Math.round(100 * credit / (100 - feeRate))
  return { received: credit / 100, fee: Math.max(0, paid - credit) / 100, pay: paid / 100 }
}
