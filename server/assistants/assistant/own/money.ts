/** What somebody can pay with. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { balanceOf, walletOf } from '../../../billing/money/ledger'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import type { Asker } from '../asker'
import { isKnown } from './shops'

/** Their wallet, or the cards of one shop. */
export function moneyHeld(asker: Asker, shopId?: ShopId): Fen | undefined {
  if (!isKnown(asker)) return undefined
  const { store, member } = asker
  // Without a shop only the wallet is read; cards are never added to it.
  if (!shopId) return balanceOf(store, walletOf('member', member.id))
  const held = store.all(cards, { memberId: member.id, shopId, kind: 1 }).filter(card => standingOf(card).status === 1)
  // No card that counts gives undefined, whereas cards with nothing left on them give 0. Balances
  // of 3000 and 500 fen make 3500.
  return held.length ? held.reduce((sum, { balance }) => sum + balance, 0) as Fen : undefined
}
