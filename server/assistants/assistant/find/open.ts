/** Whether a shop is open at a time of day. It keeps its hours every day. */
import { isOpen, openingHours } from '../../../../src/shared/opening-hours'
import type { Shop } from '../../../catalog/shops/tables'
import type { Search } from '../hear/search'

export type Moment = NonNullable<Search['open']>

const DAY = 24 * 60
/** So early people still call it night. */
const DAWN = 5 * 60

export const opensAt = ({ hours = '' }: Shop): number => openingHours(hours)?.opens ?? Infinity

/** Closing after midnight is later than before it. */
export function closesAt({ hours = '' }: Shop): number {
  const { opens, closes } = openingHours(hours) ?? { opens: 0, closes: 0 }
  return closes < opens ? closes + DAY : closes
}

const minuteOf = (now: Date, moment: Moment): number => (moment === 'now' ? undefined : moment.at) ?? now.getHours() * 60 + now.getMinutes()

/** Only a shop that tells its hours is surely open. */
export function isOpenAt(shop: Shop, now: Date, moment: Moment = 'now'): boolean {
  if (moment !== 'now' && moment.at === undefined) return shop.open && opensAt(shop) < Infinity
  const time = new Date(now)
  time.setHours(0, minuteOf(now, moment), 0, 0)
  return shop.open && isOpen({ open_time: shop.hours ?? '', status: 0 }, time)
}

/** Not open yet, in the morning. */
export function isBefore(shop: Shop, now: Date, moment: Moment = 'now'): boolean {
  const minute = minuteOf(now, moment)
  return minute >= DAWN && opensAt(shop) < Infinity && minute < opensAt(shop)
}

/** How long one would wait at the door. */
export function minutesClosed(shop: Shop, now: Date, moment: Moment = 'now'): number {
  if (isOpenAt(shop, now, moment)) return 0
  return opensAt(shop) < Infinity ? (opensAt(shop) - minuteOf(now, moment) + DAY) % DAY : DAY
}
