/** What somebody can pay with: their coupons, and the money on their cards. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import { heldCoupon, isUsable } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import type { Asker } from '../asker'
import { isKnown, type Own } from './shops'

/** Those that they can still use. */
export const couponsHeld = ({ store, member }: Own): Coupon[] => store.all(claims, { memberId: member.id }).filter(isUsable)
  .flatMap(claim => heldCoupon(store, claim) ?? []).filter(({ kind }) => kind !== 5)

/**
 * Adds up the balances of the member's cards of kind 1 at this shop whose standing has status 1.
 * Undefined and 0 differ: undefined means there is no such card, no shop was given or the asker
 * isn't known, while 0 means a card with nothing on it.
 */
export function moneyOnCard(asker: Asker, shopId?: ShopId): Fen | undefined {
  const own = isKnown(asker) && shopId ? asker.store.all(cards, { memberId: asker.member.id, shopId, kind: 1 }).filter(card => standingOf(card).status === 1) : []
  return own.length ? own.reduce((sum, { balance }) => sum + balance, 0) as Fen : undefined
}
