/** How those get a coupon who don't know of it: by itself it reaches nobody. */
import { fixed } from '../fixed'

export const REACH = fixed.written('howCoupon').怎么让客人看到我的券
