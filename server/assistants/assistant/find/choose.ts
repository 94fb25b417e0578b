/** Chooses among what was found. A condition that leaves nothing is dropped and noted, so that the answer can say so. */
import { distanceBetween } from '../../../../src/shared/format'
import { inFen } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Found } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import type { Amenity, Order } from '../../../tools/hearing/conditions'
import { type Asker, isIn } from '../asker'
import type { Search, Thing } from '../hear/search'
import { linesOf } from './lines'
import { menuFor, within } from './menu'
import { closesAt, isOpenAt, minutesClosed, opensAt } from './open'
import { MEALS, productsOf } from './town'

export type Condition = 'district' | 'amenities' | 'budget' | 'open' | 'score' | 'away'
interface Choice<Row> { rows: Row[]; dropped: Condition[] }

export const MOST = 6

/** The words by which a shop says that it has something, of itself or of what it sells. */
export function wordsOn(shop: Shop, { town }: Pick<Asker, 'town'>, { found }: Amenity): string | undefined {
  const lines = linesOf(shop, town).filter(({ text }) => found.some(word => text.includes(word)))
  return (lines.find(({ from }) => from === 'tag') ?? lines.at(0))?.text
}

/** Says of itself that it has all that was wished for. */
export const allows = (shop: Shop, asker: Pick<Asker, 'town'>, { amenities }: Pick<Search, 'amenities'>) => amenities.every(amenity => wordsOn(shop, asker, amenity))

/** What one pays there by the shop's own word, else the middle of its menu; nothing is known of an empty one. */
function spendAt({ id, averageSpend }: Shop, { town }: Asker): number | undefined {
  const prices = averageSpend ? [averageSpend] : productsOf(town, id).map(({ price }) => price).sort((a, b) => a - b)
  return prices[prices.length >> 1]
}

/** A meal costs what people spend there, anything else what stands on the menu. */
const isWithin = (shop: Shop, asker: Asker, search: Search, budget: number): boolean =>
  shop.categoryId === MEALS ? (spendAt(shop, asker) ?? Infinity) <= inFen(budget) : within(menuFor(shop, asker, search), budget).length > 0

/** What an order goes by: the least comes first. */
const orderKeys: Record<Order, (shop: Shop, asker: Asker) => number> = {
  cheap: (shop, asker) => spendAt(shop, asker) ?? Infinity,
  dear: (shop, asker) => -(spendAt(shop, asker) ?? 0),
  rated: ({ score, reviewCount }) => -score - reviewCount / 1000,
  sold: ({ monthlySales }) => -monthlySales,
  new: ({ createdAt }) => -Date.parse(createdAt),
  near: (shop, { place }) => place ? distanceBetween(place, shop) : 0,
  early: opensAt,
  late: shop => -closesAt(shop),
}

/** So many are weighed by all that they write and sell. */
const MANY = 500

/** A city has thousands of shops for "买点东西": only the likeliest by what is quickly known of them. */
export function likeliest(asker: Asker, { order, open, score = 0, amenities }: Search, found: Found<Shop>[]): Found<Shop>[] {
  // Few may have what they wish for, wherever these are.
  if (found.length <= MANY || amenities.length) return found
  const { place, now, district } = asker
  return sorted(found, ({ row, weight }) => [
    Number(!row.open || row.score < score || !isIn(row, district)),
    order ? orderKeys[order](row, asker) : 0,
    minutesClosed(row, now, open),
    -weight,
    place ? distanceBetween(place, row) : -row.score,
  ]).slice(0, MANY)
}

export function chooseShops(asker: Asker, search: Search, found: Found<Shop>[], seen: Thing[]): Choice<Shop> {
  const { place, now } = asker
  const { budget, open, order, amenities, score = 0, away = Infinity } = search
  const choice = choose(found.filter(({ row }) => row.open), isNew(seen, 'shops'), {
    district: shop => isIn(shop, asker.district),
    amenities: shop => allows(shop, asker, search),
    budget: shop => !budget || isWithin(shop, asker, search, budget),
    open: shop => !open || isOpenAt(shop, now, open),
    score: shop => shop.score >= score,
    away: shop => !place || distanceBetween(place, shop) <= away,
  })
  const missing = (shop: Shop) => amenities.filter(amenity => !wordsOn(shop, asker, amenity)).length
  return inOrder(choice, ({ row, weight }) => [
    missing(row),
    order ? orderKeys[order](row, asker) : 0,
    -Math.round(weight * 3),
    minutesClosed(row, now, open),
    place ? distanceBetween(place, row) : -row.score,
    -row.monthlySales,
  ])
}

export function chooseProducts({ town, district, place }: Asker, search: Search, found: Found<Product>[], seen: Thing[]): Choice<Product> {
  const { need, budget = Infinity, least = 0, order, away = Infinity } = search
  const shops = new Map(town.shops.map(shop => [shop.id, shop]))
  const choice = choose(found, isNew(seen, 'products'), {
    district: ({ shopId }) => isIn(shops.get(shopId), district),
    budget: ({ price }) => price >= inFen(least) && price <= inFen(budget),
    away: ({ shopId }) => !place || distanceBetween(place, shops.get(shopId)!) <= away,
  })
  // Where none costs so much, what comes closest to it is first.
  const isBeside = choice.dropped.includes('budget')
  return inOrder(choice, ({ row, weight }) => [
    order === 'cheap' ? row.price : order === 'dear' ? -row.price : isBeside ? Math.abs(row.price - budget * 100) : 0,
    need?.name === '礼物' ? -weight : 0,
    -Math.round(weight * 2.5),
    // What they name they mean to spend.
    search.budget ? -row.price : 0,
    -row.rankedSales,
  ])
}

/** Wasn't shown yet. */
export const isNew = (seen: Thing[], list: Thing['list']) => ({ id }: { id: number }) => !seen.some(thing => thing.list === list && thing.id === id)

/** One condition after the other; what nothing meets is dropped. Who has seen all of the district hears so. */
function choose<Row>(found: Found<Row>[], isFresh: (row: Row) => boolean, conditions: Partial<Record<Condition, (row: Row) => boolean>>): { found: Found<Row>[]; dropped: Condition[] } {
  const dropped: Condition[] = []
  for (const condition of Object.keys(conditions) as Condition[]) {
    const kept = found.filter(({ row }) => conditions[condition]!(row))
    if (!kept.length && found.length) dropped.push(condition)
    else found = kept
    if (condition === 'district') found = found.filter(({ row }) => isFresh(row))
  }
  return { found, dropped }
}

/** The first key that differs decides. */
function sorted<Row>(found: Found<Row>[], keysOf: (found: Found<Row>) => number[]): Found<Row>[] {
  return found.map(one => ({ one, keys: keysOf(one) })).sort((a, b) => {
    const at = a.keys.findIndex((key, place) => key !== b.keys[place])
    return at < 0 ? 0 : a.keys[at] - b.keys[at]
  }).map(({ one }) => one)
}

const inOrder = <Row>({ found, dropped }: ReturnType<typeof choose<Row>>, keysOf: (found: Found<Row>) => number[]): Choice<Row> =>
  ({ rows: sorted(found, keysOf).map(({ row }) => row).slice(0, MOST), dropped })
