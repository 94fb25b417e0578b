/*
 * Puts all of an answer's cards under one key, chosen by the first card that is an object.
 */
import type { Raw } from '@/shared/records/fields'
import type { ChatMessage } from '@/types/chat'
import { readProduct } from '@/utils/records/product'
import { readBusiness } from '@/utils/records/shop'

/** Sorts a group of the assistant's cards by its first one. */
export function cardGroup(cards: Raw[]): Pick<ChatMessage, 'merchants' | 'products' | 'cards'> {
  const known = cards.filter(card => card && typeof card === 'object')
  const [first] = known
  if (!first) return {}
  if (first.type === 'search_product') return { products: known.map(readProduct) }
  // Asked after products, which have names too. A nameless card behind a named first one is still
  // read as a shop.
  if (first.type === 'search_shop' || first.name) return { merchants: known.map(readBusiness) }
  return { cards: known }
}
