/** The coupons that somebody can pay with. */
import { heldCoupon } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import type { Own } from './shops'

/** Those that they can still use. */
export const couponsHeld = ({ store, member, now }: Own): Coupon[] => store.all(claims, { memberId: member.id })
  .filter(({ usedAt, validUntil }) => !usedAt && !(validUntil && validUntil <= now.toISOString()))
  .flatMap(claim => heldCoupon(store, claim) ?? []).filter(({ kind }) => kind !== 5)
