import { countClaims } from './sample'

export default {
  /** Those of the sample town told of coupons that nobody had. */
  'coupons count what was claimed': countClaims,
}
