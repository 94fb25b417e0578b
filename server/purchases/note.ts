/** Somebody got something at a shop: everything that remembers it hears of it here, whichever way he pays. */
import type { Fen, MemberId, ShopId } from '../../src/types/numbers'
import { noteVisit } from '../footprints/visits'
import { notePurchase } from '../members/membership'
import { products } from '../products/tables'
import { noteReckoned } from '../shops/changes'
import { shops } from '../shops/tables'
import type { Store } from '../store'

interface Purchase {
  shopId: ShopId
  /** Unknown for who paid cash. */
  memberId: MemberId | undefined
  spent: Fen
  /** Where it is known. */
  pieces?: { productId: number; quantity: number }[]
  /** It belongs to what was noted before: he was there, and the sum is new. */
  again?: boolean
  at?: string
}

export function rememberPurchase(store: Store, { shopId, memberId, spent, pieces = [], again = false, at = new Date().toISOString() }: Purchase) {
  notePurchase(store, shopId, memberId, spent, at, again)
  if (memberId) noteVisit(store, memberId, shopId, spent, at)
  const shop = store.find(shops, shopId)
  if (shop && !again) noteReckoned(store, shopId, { monthlySales: shop.monthlySales + 1 })
  for (const { productId, quantity } of pieces) {
    const product = store.find(products, productId)
    if (product) store.change(products, productId, { sales: product.sales + quantity })
  }
}
