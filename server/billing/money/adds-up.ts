/** What must always hold of the ledger; tests ask it after everything that moves money. */
import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { moves } from './tables'

/** Gives the wallets and cards whose balance isn't the sum of their movements, or went below nothing without leave, and what appeared or vanished altogether. */
export function faultsOfLedger(store: Store): string[] {
  const wallets = store.db.all<{ purse: string; sum: number; last: number; least: number }>(sql`
    select ${moves.purse} || ' ' || ${moves.ownerId} as purse, sum(${moves.amount}) as sum, min(${moves.balance}) as least,
      (select last.balance from ${moves} as last where last.purse = ${moves}.purse and last.ownerId = ${moves}.ownerId order by last.id desc limit 1) as last
    from ${moves} group by ${moves.purse}, ${moves.ownerId}`)
  const wrong = wallets.filter(({ purse, sum, last, least }) => sum !== last || (least < 0 && !/^(outside|operator|partner|employee) /.test(purse)))
  const lost = wallets.reduce((all, { sum }) => all + sum, 0)
  return [
    ...wrong.map(({ purse, sum, last }) => `${purse} holds ${last}, its movements give ${sum}`), ...lost ? [`${lost} fen have appeared`] : [],
    ...faultsOfCards(store),
  ]
}

/** Stored value and uses alike. */
const faultsOfCards = (store: Store) => store.db.all<{ number: string; held: string; moved: string }>(sql`
  select ${cards.number} as number, ${cards.balance} || ' ' || ${cards.usesLeft} as held, sum(${cardMoves.amount}) || ' ' || sum(${cardMoves.uses}) as moved
  from ${cards} join ${cardMoves} on ${cardMoves.cardId} = ${cards.id} group by ${cards.id} having held != moved`)
  .map(({ number, held, moved }) => `card ${number} holds ${held}, its movements give ${moved}`)
