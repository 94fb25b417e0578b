/** The coupons that somebody can pay with. */
import { heldCoupon, isUsable } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import type { Own } from './shops'

/** Those that they can still use. */
export const couponsHeld = ({ store, member }: Own): Coupon[] => store.all(claims, { memberId: member.id }).filter(isUsable)
  .flatMap(claim => heldCoupon(store, claim) ?? []).filter(({ kind }) => kind !== 5)
