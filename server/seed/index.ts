import type { Town } from '../town'
import { sampleCardTemplates } from './cards'
import { samplePosts, sampleServices } from './community'
import { sampleClaims, sampleCoupons } from './coupons'
import { sampleAnnouncements, sampleGuideLines, sampleQuickEntries } from './front'
import { sampleMessages, sampleNotices } from './messages'
import { sampleLogins, sampleMembers } from './people'
import { sampleMemberships, sampleRelations } from './relations'
import { sampleReviews } from './reviews'
import { sampleShops } from './shops'

export { sampleAccounts } from './people'

/** A town of its own at each call. */
export const sampleTown = (): Town => ({
  members: sampleMembers(),
  ...sampleLogins(),
  ...sampleShops(),
  relations: sampleRelations(),
  memberships: sampleMemberships(),
  cardTemplates: sampleCardTemplates(),
  coupons: sampleCoupons(),
  ...sampleClaims(),
  guideLines: sampleGuideLines(),
  announcements: sampleAnnouncements(),
  quickEntries: sampleQuickEntries(),
  posts: samplePosts(),
  services: sampleServices(),
  bookings: [],
  reviews: sampleReviews(),
  ...sampleMessages(),
  notices: sampleNotices(),
  uploads: [],
  consents: [],
  events: [],
  guestQuestions: [],
  differences: [],
})
