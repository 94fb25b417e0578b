import type { Store } from '../../core/store'
import { priceOf, shareOf } from './holding'
import { cardMoves, cards } from './tables'

export default {
  /** Only stored value counted as spent. */
  'each use of a card is worth its share': (store: Store) => {
    for (const card of store.all(cards)) {
      store.all(cardMoves, { cardId: card.id, kind: 'use' }).forEach(({ id, amount }, before) => {
        store.change(cardMoves, id, { worth: card.kind === 1 ? -amount : shareOf(card, priceOf(store, card), before) })
      })
    }
  },
}
