/** When a coupon holds, whether somebody has it or would claim it. */
import type { Claim, Coupon } from './tables'

export const hasEnded = ({ validUntil }: Pick<Claim, 'validUntil'>, now = Date.now()): boolean => Boolean(validUntil && Date.parse(validUntil) <= now)

/** Some are given out before they can be used. */
export const hasBegun = ({ validFrom }: Pick<Coupon, 'validFrom'>): boolean => !validFrom || Date.parse(validFrom) <= Date.now()
