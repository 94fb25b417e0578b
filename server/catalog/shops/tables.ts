import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, gone, id, index, integer, list, number, real, table, text, time, words } from '../../core/store/columns'

/** 1 retail, 2 in-store service, 3 home service, 4 food. */
export type BusinessType = 1 | 2 | 3 | 4

export const shops = table('shops', {
  id: id<ShopId>(),
  name: text().notNull(),
  type: integer().$type<BusinessType>().notNull(),
  categoryId: number(),
  categoryName: words(),
  /** As the industries of the member cards are named. */
  industryCode: words(),
  /** Absent while only a typed address is known. */
  latitude: real(),
  longitude: real(),
  logo: words(),
  pictures: list(),
  address: words(),
  /** Six digits, as the district tree has them. */
  districtCode: words(),
  phone: text(),
  /** Whom the operator talks to; customers call `phone`. */
  contactName: words(),
  contactPhone: words(),
  /** Where it sells: STORE, ONLINE or BOTH. */
  scene: words(),
  /** Opening, "-", closing: 09:00-22:00. Past midnight it wraps. */
  hours: text(),
  /** Its merchant may rest for a while; see `closed` for good. */
  open: flag(true),
  /** For good, by the operator's word: see `closed.ts`. */
  closed: flag(),
  tags: list(),
  /** What its search profile says, the most telling first: people find it by these words too. */
  profileTags: list(),
  /** What its merchant tells of it. The first sentence stands under the name. */
  intro: words(),
  /** What its search profile tells at length: people find it by this, too. */
  story: words(),
  /** Per person, in fen; food shops and services have one. */
  averageSpend: integer().$type<Fen>(),
  /** Of thirty days, as far as it counts in rankings. */
  monthlySales: count(),
  viewCount: count(),
  /** How often somebody scanned its join code. */
  joinScans: count(),
  // Kept by those who write reviews and relations, because lists are sorted by them.
  score: real().notNull().default(0),
  reviewCount: count(),
  followCount: count(),
  likeCount: count(),
  createdAt: time(),
}, row => [
  // Lists choose and sort by these without reading the whole shops.
  index('shops_map').on(row.type, row.categoryId, row.districtCode, row.latitude, row.longitude),
  index('shops_district').on(row.districtCode), index('shops_category').on(row.categoryId), index('shops_sales').on(row.monthlySales), index('shops_score').on(row.score),
  index('shops_closed').on(row.closed),
])
gone(shops, 'description')
export type Shop = Row<typeof shops>

/** Of one that closed for good, to whoever wanted to order, to pay or to join. */
export const CLOSED = '该商家已停业'

/** Whom customers may choose. Who has left belongs to no shop: only the bookings with them name them. */
export const technicians = table('technicians', {
  id: id(), shopId: integer().$type<ShopId>(), name: text().notNull(), avatar: words(), description: words(), staffId: integer(),
}, row => [index('technicians_shop').on(row.shopId)])
