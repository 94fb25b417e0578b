import type { Town } from '../town'
import { samplePosts, sampleServices } from './community'
import { sampleCoupons } from './coupons'
import { sampleLogins, sampleMembers } from './people'
import { sampleReviews } from './reviews'
import { sampleShops } from './shops'

export { sampleAccounts } from './people'

/** A town of its own at each call. */
export const sampleTown = (): Town => ({
  members: sampleMembers(),
  ...sampleLogins(),
  ...sampleShops(),
  coupons: sampleCoupons(),
  claims: [],
  posts: samplePosts(),
  services: sampleServices(),
  reviews: sampleReviews(),
  events: [],
})
