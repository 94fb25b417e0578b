import { cardMoves, cards } from '../cards/tables'
import { orders } from '../orders/tables'
import { products } from '../products/tables'
import type { Store } from '../store'

export default {
  /** These were figures of the sample alone. */
  'products have sold what was written off': (store: Store) => {
    const sold = new Map<number, number>()
    const note = (productId: number, quantity: number) => sold.set(productId, (sold.get(productId) ?? 0) + quantity)
    for (const { lines } of store.all(orders, { state: 'done' })) for (const { productId, quantity } of lines) note(productId, quantity)
    for (const { id, productId } of store.all(cards)) if (productId) note(productId, store.count(cardMoves, { cardId: id, kind: 'use' }))
    store.change(products, {}, { sales: 0 })
    for (const [id, sales] of sold) store.change(products, id, { sales })
  },
}
