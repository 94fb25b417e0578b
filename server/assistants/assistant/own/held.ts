/** What somebody can pay with: their coupons, their pocket money and their cards. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { balanceOf, walletOf } from '../../../billing/money/ledger'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import { heldCoupon } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import type { Asker } from '../asker'
import { isKnown, type Own } from './shops'

/** Those that they can still use. */
export const couponsHeld = ({ store, member, now }: Own): Coupon[] => store.all(claims, { memberId: member.id })
  .filter(({ usedAt, validUntil }) => !usedAt && !(validUntil && validUntil <= now.toISOString()))
  .flatMap(claim => heldCoupon(store, claim) ?? []).filter(({ kind }) => kind !== 5)

/** Their wallet, or the cards of one shop. */
export function moneyHeld(asker: Asker, shopId?: ShopId): Fen | undefined {
  if (!isKnown(asker)) return undefined
  const { store, member } = asker
  if (!shopId) return balanceOf(store, walletOf('member', member.id))
  const held = store.all(cards, { memberId: member.id, shopId, kind: 1 }).filter(card => standingOf(card).status === 1)
  return held.length ? held.reduce((sum, { balance }) => sum + balance, 0) as Fen : undefined
}
