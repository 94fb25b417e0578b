import type { Town } from '../town'
import { samplePosts, sampleServices } from './community'
import { sampleClaims, sampleCoupons } from './coupons'
import { sampleAnnouncements, sampleGuideLines, sampleQuickEntries } from './front'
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
  ...sampleClaims(),
  guideLines: sampleGuideLines(),
  announcements: sampleAnnouncements(),
  quickEntries: sampleQuickEntries(),
  posts: samplePosts(),
  services: sampleServices(),
  reviews: sampleReviews(),
  consents: [],
  events: [],
})
