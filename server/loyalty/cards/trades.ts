/** Which member cards a shop may sell: its trade says so. */
import { gt, isNull, or, sql } from 'drizzle-orm'
import { products } from '../../catalog/products/tables'
import { type Shop, shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { type Card, type CardKind, cards, type CardTemplate } from './tables'

const kindsOf = new Map<string, CardKind[]>([
  ['beauty', [1, 2, 3]], ['massage', [1, 2]], ['pet', [1, 2]], ['auto', [1, 2]], ['medical', [1, 2]], ['fitness', [1, 3]], ['education', [2, 3]],
  ['restaurant', [1, 2]],
])

export type Trade = Pick<Shop, 'industryCode' | 'type'>

/** A service whose merchant hasn't named its trade yet may sell all of them. */
export const cardKindsOf = (shop: Trade & Partial<Pick<Shop, 'closed'>> | undefined): CardKind[] =>
  !shop || shop.closed ? [] : kindsOf.get(shop.industryCode) ?? (shop.type === 2 || shop.type === 3 ? [1, 2, 3] : [])

/** The merchant's center begins with what its cards do, in place of the day's takings and bookings, which a restaurant lives from. */
export const beginsWithCards = (shop: Trade) => cardKindsOf(shop).length > 0 && !['', 'restaurant'].includes(shop.industryCode)

/** On sale, as is what it is for, and the shop's trade still has such cards. */
export const isOffered = (store: Store, { listed, kind, shopId, productId }: CardTemplate) =>
  listed && cardKindsOf(store.find(shops, shopId)).includes(kind) && (!productId || store.has(products, { id: productId, onSale: true }))

/** Cards that somebody can still use, whatever the shop has become since. */
export const goodCards = (store: Store, whose: Partial<Pick<Card, 'shopId' | 'memberId'>>): Card[] => store.all(cards, [
  { ...whose, disabled: false }, or(isNull(cards.expiresAt), gt(cards.expiresAt, new Date().toISOString()))!,
  sql`(${cards.kind} = 3 or ${cards.usesLeft} > 0 or ${cards.balance} > 0)`,
])
