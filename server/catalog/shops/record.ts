import { distanceBetween, distanceText } from '../../../src/shared/format'
import { yuanWords } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { firstSentence } from '../../core/text'
import type { Member } from '../../identity/accounts/tables'
import type { Place } from '../../tools/geography/place'
import { standingOf } from '../relations'
import type { Shop } from './tables'

/** Where the shop has no tags of its own, so many words of its search profile stand for them; longer ones are sentences. */
const [MOST_TAGS, LONGEST_TAG] = [6, 12]

/** What it tells at length often begins with what it tells in short. */
const introOf = ({ intro, story }: Shop) => story.includes(intro) ? story : [intro, story].filter(Boolean).join('\n')

/** A shop in the words that the phone's pages read. `near` is where the asker is; without it the shop has no distance. */
export function shopRecord(store: Store, shop: Shop, near?: Place, asker?: Member) {
  const isOpen = shop.open && !shop.closed
  const metres = near ? distanceBetween(near, shop) : Infinity
  return {
    id: shop.id,
    business_id: shop.id,
    name: shop.name,
    business_name: shop.name,
    logo: shop.logo,
    pic: shop.pictures[0] ?? shop.logo,
    cover_image: shop.pictures[0] ?? '',
    images: shop.pictures,
    address: shop.address,
    category_id: shop.categoryId,
    category_name: shop.categoryName,
    business_type: shop.type,
    phone: shop.phone ?? '',
    latitude: shop.latitude,
    longitude: shop.longitude,
    distance: Number.isFinite(metres) ? Math.round(metres / 10) / 100 : undefined,
    juli: distanceText(metres),
    rating: shop.score,
    score_avg: shop.score,
    review_count: shop.reviewCount,
    sales: shop.monthlySales,
    // Hours would call a shop open that has closed for good or for a while.
    open_time: isOpen && shop.hours || '',
    status: isOpen ? 1 : 0,
    is_closed: shop.closed,
    tags: shop.tags.length ? shop.tags : shop.profileTags.filter(({ length }) => length <= LONGEST_TAG).slice(0, MOST_TAGS),
    intro: introOf(shop),
    description: firstSentence(shop.intro),
    price_range: shop.averageSpend ? `人均¥${yuanWords(shop.averageSpend)}` : '',
    view_count: shop.viewCount,
    ...standingOf(store, shop, asker),
  }
}
