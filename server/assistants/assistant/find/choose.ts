/** Chooses among what was found. A condition that leaves nothing is dropped and noted, so that the answer can say so. */
import { distanceBetween } from '../../../../src/shared/format'
import { isOpen, openingHours } from '../../../../src/shared/opening-hours'
import { inFen } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Found } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import type { Amenity, Order } from '../../../tools/hearing/conditions'
import { type Asker, districtOf } from '../asker'
import { ofSize } from '../hear/choices'
import type { Search, Thing } from '../hear/search'
import { closenessTo } from '../hear/wanted'
import { linesOf } from './lines'
import { coreOf, isCalled, menuFor, menuOf, within } from './menu'
import { productsOf } from './town'
import { wareOf } from './wares'

export type Condition = 'district' | 'size' | 'amenities' | 'budget' | 'open' | 'score' | 'away'
interface Choice<Row> { rows: Row[]; dropped: Condition[] }

export const MOST = 6
/** So little buys no meal, in yuan. */
const SNACK = 15
/** So many need a big table. */
const MANY = 5
const DAY = 24 * 60
/** Where one eats a whole meal, and not a single thing. */
export const MEALS = 17

/** The words by which a shop says that it has something, of itself or of what it sells. */
export const wordsOn = (shop: Shop, { town }: Pick<Asker, 'town'>, { found }: Amenity): string | undefined =>
  linesOf(shop, town).toSorted((a, b) => Number(b.from === 'tag') - Number(a.from === 'tag')).find(({ text }) => found.some(word => text.includes(word)))?.text

/** Says of itself that it has all that was wished for. */
export const allows = (shop: Shop, asker: Pick<Asker, 'town'>, { amenities }: Pick<Search, 'amenities'>) => amenities.every(amenity => wordsOn(shop, asker, amenity))

/** A meal costs what people spend there; a single dish, as anything else, what stands on the menu. */
function isWithin(shop: Shop, asker: Asker, search: Search): boolean {
  const { budget = Infinity, said = '', need, isEach } = search
  const isMeal = shop.categoryId === MEALS
  const spendsLess = (shop.averageSpend ?? 0) <= budget * 100
  if (isMeal && isEach) return spendsLess
  if (!isMeal) return within(menuFor(shop, asker, search), budget).length > 0
  const named = menuOf(shop, asker).filter(product => said && !need?.found.includes(said) && coreOf(product).endsWith(said))
  // Who has some coins looks for a bite.
  const few = named.length || budget > SNACK ? named : menuOf(shop, asker)
  return few.length ? within(few, budget).length * 2 > few.length : spendsLess
}

/** What an order goes by: the least comes first. */
const orderKeys: Record<Order, (shop: Shop, asker: Asker) => number> = {
  cheap: ({ averageSpend = Infinity }) => averageSpend,
  dear: ({ averageSpend = 0 }) => -averageSpend,
  rated: ({ score, reviewCount }) => -score - reviewCount / 1000,
  sold: ({ monthlySales }) => -monthlySales,
  new: ({ createdAt }) => -Date.parse(createdAt),
  near: (shop, { place }) => place ? distanceBetween(place, shop) : 0,
  early: ({ hours = '' }) => openingHours(hours)?.opens ?? Infinity,
  late: ({ hours = '' }) => -latest(hours),
}

/** Closing after midnight is later than before it. */
function latest(hours: string): number {
  const { opens, closes } = openingHours(hours) ?? { opens: 0, closes: 0 }
  return closes < opens ? closes + DAY : closes
}

export function chooseShops(asker: Asker, search: Search, found: Found<Shop>[], seen: Thing[]): Choice<Shop> {
  const { budget, open, order, people = 1, said = '', amenities, asked, need } = search
  const choice = choose(found.filter(({ row }) => row.open), isNew(seen, 'shops'), {
    district: shop => districtOf(shop) === asker.district,
    amenities: shop => allows(shop, asker, search),
    budget: shop => !budget || isWithin(shop, asker, search),
    open: shop => !open || isOpenAt(shop, asker.now, open),
    score: ({ score }) => score >= (search.score ?? 0),
    away: shop => !search.away || !asker.place || distanceBetween(asker.place, shop) <= search.away,
  })
  const missing = (shop: Shop) => amenities.filter(amenity => !wordsOn(shop, asker, amenity)).length
  const isCalledSo = (shop: Shop) => said.length > 1 && (shop.name.includes(said) || productsOf(asker.town, shop.id).some(product => isCalled(product, said)))
  const closeness = closenessTo(asked.text, need)
  const by = order ?? (choice.dropped.includes('budget') ? 'cheap' : undefined)
  return inOrder(choice, ({ row, weight }) => [
    missing(row),
    people >= MANY ? Number(!/包间|家宴|聚会/.test(`${row.tags}`)) : 0,
    by ? orderKeys[by](row, asker) : 0,
    budget ? Number((row.averageSpend ?? 0) < budget * 50) : 0,
    Number(!isCalledSo(row)),
    row.type === 2 || row.type === 3 ? -Math.max(0, ...productsOf(asker.town, row.id).map(product => closeness(wareOf(product, row)))) : 0,
    minutesClosed(row, asker.now, open ?? 'now'),
    -weight,
    asker.place ? distanceBetween(asker.place, row) : -row.score,
    -row.monthlySales,
  ])
}

export function chooseProducts(asker: Asker, { asked, need, budget, least = 0, order, away, asides: { size } }: Search, found: Found<Product>[], seen: Thing[]): Choice<Product> {
  const shops = new Map(asker.town.shops.map(shop => [shop.id, shop]))
  const choice = choose(found, isNew(seen, 'products'), {
    district: ({ shopId }) => districtOf(shops.get(shopId)) === asker.district,
    size: product => !size || ofSize(product, size) !== undefined,
    budget: ({ price }) => !budget || price >= inFen(least) && price <= inFen(budget),
    away: ({ shopId }) => !away || !asker.place || distanceBetween(asker.place, shops.get(shopId)!) <= away,
  })
  const closeness = closenessTo(asked.text, need)
  const isTooDear = choice.dropped.includes('budget') && !least
  // "两百到三百的": what costs less comes as close to it as there is.
  if (least && choice.dropped.includes('budget')) choice.found = choice.found.filter(({ row }) => row.price <= inFen(budget!))
  return inOrder(choice, ({ row, weight }) => [
    order === 'cheap' || isTooDear ? row.price : order === 'dear' ? -row.price : 0,
    least ? -row.price : 0,
    need?.name === '礼物' ? -weight : 0,
    need?.name === '礼物' && budget ? -row.price : 0,
    -closeness(wareOf(row, shops.get(row.shopId)!)),
    // What they name they mean to spend.
    budget ? -row.price : 0,
    -weight,
    -row.sales,
  ])
}

const isNew = (seen: Thing[], list: Thing['list']) => ({ id }: { id: number }) => !seen.some(thing => thing.list === list && thing.id === id)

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
function inOrder<Row>({ found, dropped }: ReturnType<typeof choose<Row>>, keysOf: (found: Found<Row>) => number[]): Choice<Row> {
  const rows = found.map(one => ({ row: one.row, keys: keysOf(one) }))
    .sort((a, b) => a.keys.reduce((difference, key, at) => difference || key - b.keys[at], 0))
  return { rows: rows.map(({ row }) => row).slice(0, MOST), dropped }
}

export type Moment = NonNullable<Search['open']>

const minuteOf = (now: Date, minute: number | undefined) => minute ?? now.getHours() * 60 + now.getMinutes()

/** Only a shop that tells its hours is surely open. It keeps them every day. */
export function isOpenAt({ open, hours = '' }: Shop, now: Date, moment: Moment = 'now'): boolean {
  if (moment !== 'now' && moment.at === undefined) return open && openingHours(hours) !== undefined
  const time = new Date(now)
  time.setHours(0, minuteOf(now, moment === 'now' ? undefined : moment.at), 0, 0)
  return open && isOpen({ open_time: hours, status: 0 }, time)
}

/** So early people still call it night. */
const DAWN = 5 * 60

/** Not open yet, in the morning. */
export function isBefore({ hours = '' }: Shop, now: Date, moment: Moment = 'now'): boolean {
  const minute = minuteOf(now, moment === 'now' ? undefined : moment.at)
  return minute >= DAWN && minute < (openingHours(hours)?.opens ?? 0)
}

/** How long one would wait at the door. */
function minutesClosed(shop: Shop, now: Date, moment: Moment): number {
  if (isOpenAt(shop, now, moment)) return 0
  const hours = openingHours(shop.hours ?? '')
  return hours ? (hours.opens - minuteOf(now, moment === 'now' ? undefined : moment.at) + DAY) % DAY : DAY
}
