/** Chooses among what was found. A condition that leaves nothing is dropped and noted, so that the answer can say so. */
import { distanceBetween } from '../../src/utils/format'
import { isOpen, openingHours } from '../../src/utils/opening-hours'
import type { Product } from '../products/tables'
import type { Found } from '../shops/search'
import type { Shop } from '../shops/tables'
import { type Asker, districtOf } from './asker'
import { likeness } from './names'
import type { Search } from './sentence'
import type { Thing } from './understand'

/**
 * Narrows the rows that a search found and puts them in order. Shops and products each go through
 * a chain of `Conditions`: every `keep` works on what the one before left, so an earlier condition
 * outweighs a later one, and `inOrder` ends the chain. Conditions that had to be given up travel
 * along in `dropped`. Opening hours serve both to filter shops and to rank them.
 */
export type Condition = 'district' | 'amenities' | 'budget' | 'open'
export interface Choice<Row> { rows: Row[]; dropped: Condition[] }

const MOST = 6
/** So little more than he wants to spend still fits: it is an average. */
const NEARLY = 1.2
/** So many need a big table. */
const MANY = 5
const DAY = 24 * 60

/** Says of itself that it has all that was wished for. */
export const allows = ({ tags, profileTags, intro }: Shop, { amenities }: Pick<Search, 'amenities'>) => amenities.every(({ found }) => found.some(word => [...tags, ...profileTags, intro].join().includes(word)))

export function chooseShops(asker: Asker, search: Search, found: Found<Shop>[], seen: Thing[]): Choice<Shop> {
  const { budget, open, order } = search
  // Shops that are not `open` go first and cannot return, whatever is dropped later. Budgets are
  // in yuan and averages in hundredths: 50 lets through up to 50 * 100 * 1.2 = 6000. A shop
  // without an average passes.
  const choice = new Conditions(found.filter(({ row }) => row.open))
    .keep('district', shop => districtOf(shop) === asker.district)
    .leaveOut(seen, 'shops')
    .keep('amenities', shop => allows(shop, search))
    .keep('budget', ({ averageSpend = 0 }) => !budget || averageSpend <= budget * 100 * NEARLY)
    .keep('open', shop => !open || isOpenAt(shop, asker.now, open))

  // Still counts after the amenities were dropped: of two wishes, a shop that has one ranks before
  // a shop with neither.
  const missing = (shop: Shop) => search.amenities.filter(amenity => !allows(shop, { amenities: [amenity] })).length
  // Which keys are present depends on the search and the asker, not on the row, so the lists line
  // up by index. Negative keys put the larger value first, and Infinity puts shops of unknown
  // price last.
  return choice.inOrder(({ row, weight }) => [
    missing(row),
    ...search.people && search.people >= MANY ? [Number(!/包间|家宴|聚会/.test(`${row.tags}`))] : [],
    ...order === 'cheap' || choice.dropped.includes('budget') ? [row.averageSpend ?? Infinity] : [],
    ...order === 'dear' ? [-(row.averageSpend ?? 0)] : [],
    ...order === 'rated' ? [-row.score] : [],
    ...order === 'near' && asker.place ? [distanceBetween(asker.place, row)] : [],
    minutesClosed(row, asker.now, open ?? 'now'),
    -weight,
    asker.place ? distanceBetween(asker.place, row) : -row.score,
    -row.monthlySales,
  ])
}

export function chooseProducts(asker: Asker, { text, budget, order }: Search, found: Found<Product>[], seen: Thing[]): Choice<Product> {
  const shops = new Map(asker.town.shops.map(shop => [shop.id, shop]))
  // A product has an exact price, so its budget gets no allowance as the average of a shop does.
  return new Conditions(found)
    .keep('district', ({ shopId }) => districtOf(shops.get(shopId)) === asker.district)
    .leaveOut(seen, 'products')
    .keep('budget', ({ price }) => !budget || price <= budget * 100)
    .inOrder(({ row, weight }) => [
      ...order === 'cheap' ? [row.price] : order === 'dear' ? [-row.price] : [],
      -likeness(text, row.name + row.category),
      // What he names he means to spend.
      ...budget ? [-row.price] : [],
      -weight,
      -row.sales,
    ])
}

class Conditions<Row extends Shop | Product> {
  readonly dropped: Condition[] = []

  constructor(private found: Found<Row>[]) {}

  keep(condition: Condition, fits: (row: Row) => boolean): this {
    const kept = this.found.filter(({ row }) => fits(row))
    // If nothing was left even before, this condition is not to blame and is not noted.
    if (!kept.length && this.found.length) this.dropped.push(condition)
    else this.found = kept
    return this
  }

  /**
   * Unlike `keep` this may leave nothing, which is how asking for more comes to an end. Ids are
   * compared within one list only, since a shop and a product can share a number.
   */
  leaveOut(seen: Thing[], list: Thing['list']): this {
    const ids = new Set(seen.filter(thing => thing.list === list).map(({ id }) => id))
    this.found = this.found.filter(({ row }) => !ids.has(row.id))
    return this
  }

  /** The first key that differs decides. */
  inOrder(keysOf: (found: Found<Row>) => number[]): Choice<Row> {
    const rows = this.found
      .map(found => ({ row: found.row, keys: keysOf(found) }))
      .sort((a, b) => a.keys.map((key, index) => key === b.keys[index] ? 0 : key - b.keys[index]).find(Boolean) ?? 0)
      .map(({ row }) => row)
    // Cut only after sorting, so the six best remain.
    return { rows: rows.slice(0, MOST), dropped: this.dropped }
  }
}

export type Moment = NonNullable<Search['open']>

const minuteOf = (now: Date, moment: Moment) => moment === 'now' ? now.getHours() * 60 + now.getMinutes() : moment.minute

/** Only a shop that tells its hours is surely open. */
export function isOpenAt({ open, hours = '' }: Shop, now: Date, moment: Moment = 'now'): boolean {
  const time = new Date(now)
  // Minutes above 59 roll over into hours: 870 becomes 14:30. It works on a copy, because
  // `setHours` changes the date it is called on.
  time.setHours(0, minuteOf(now, moment), 0, 0)
  return open && isOpen({ open_time: hours, status: 0 }, time)
}

/** How long one would wait at the door. */
function minutesClosed(shop: Shop, now: Date, moment: Moment): number {
  if (isOpenAt(shop, now, moment)) return 0
  const hours = openingHours(shop.hours ?? '')
  // Asked for 22:00 with opening at 9:00: (540 - 1320 + 1440) % 1440 = 660 minutes. A shop without
  // readable hours gets a whole day and ranks behind those that tell theirs.
  return hours ? (hours.opens - minuteOf(now, moment) + DAY) % DAY : DAY
}
