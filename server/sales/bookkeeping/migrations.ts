import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { receivedOf } from '../payments/settle'
import { payments } from '../payments/tables'
import { enterCard, enterPayment } from './entering'
import { ledgerEntries } from './tables'

/** Before, a merchant's book was written when they looked into it. */
function enterEarlier(store: Store) {
  const isMissing = (source: string, id: unknown) =>
    sql`not exists (select 1 from ${ledgerEntries} where ${ledgerEntries.source} = ${source} and ${ledgerEntries.sourceId} = ${id})`
  for (const payment of store.all(payments, [{ state: 'success' }, isMissing('payment', payments.id)])) enterPayment(store, payment, receivedOf(payment))
  for (const move of store.all(cardMoves, [{ kind: ['sale', 'recharge'] }, sql`${cardMoves.paid} > 0`, isMissing('card', cardMoves.id)])) {
    enterCard(store, store.find(cards, move.cardId)!, move)
  }
}

export default { 'every payment stands in the book': enterEarlier }
