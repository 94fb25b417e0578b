/** What is said of a shop: its hours, how far it is, what it costs. */
import { distanceBetween, distanceText } from '../../../../src/shared/format'
import { openingHours } from '../../../../src/shared/opening-hours'
import { yuanWords } from '../../../billing/money/amounts'
import type { Shop } from '../../../catalog/shops/tables'
import { firstSentence } from '../../../core/text'
import type { Asker } from '../asker'
import { isOpenAt, type Moment } from '../find/open'

/**
 * Words the facts of a shop as short phrases that others join into sentences. Distance, walking
 * time and spending are empty strings when there is nothing to tell, which lets shopWords filter
 * them out and set commas between the rest. openWords deals with a wished time and hands the other
 * cases to hoursWords, which goes by the present moment. Times of day are minutes since midnight.
 */
const DAY = 24 * 60

/**
 * 1350 becomes 22:30, and 150 becomes 凌晨2:30, as hours before five get that word.
 */
export function clock(minute: number): string {
  const hour = Math.floor(minute / 60)
  return `${hour < 5 ? '凌晨' : ''}${hour}:${String(minute % 60).padStart(2, '0')}`
}

/**
 * Adding DAY keeps hours past midnight positive: 20:00 to 2:00 is (120 - 1200 + 1440) % 1440 =
 * 360. From 0:00 to 23:59 is 1439, which counts as the whole day.
 */
const isAllDay = ({ opens, closes }: { opens: number; closes: number }) => (closes - opens + DAY) % DAY >= DAY - 1

export const CLOSED = '最近没有营业'

export function hoursWords(shop: Shop, now: Date): string {
  // A closed shop may give its reason in its intro: the first clause with one of these words is
  // added.
  if (!shop.open) return [CLOSED, shop.intro.split(/[。，]/).find(line => /装修|停业|歇业|搬/.test(line))].filter(Boolean).join('，')
  const hours = openingHours(shop.hours ?? '')
  if (!hours) return `营业时间不固定${shop.phone ? '，去之前打个电话更稳妥' : ''}`
  const { opens, closes } = hours
  if (isAllDay(hours)) return '全天营业'
  if (isOpenAt(shop, now)) return `现在开着，到${clock(closes)}`
  // At 8:20, minute 500, a shop that opens at 540 still opens today; once the opening minute has
  // passed it is tomorrow.
  return `现在关着，${now.getHours() * 60 + now.getMinutes() < opens ? '今天' : '明天'}${clock(opens)}开门，到${clock(closes)}`
}

export function distanceWords(shop: Shop, { place }: Asker): string {
  const distance = distanceText(place ? distanceBetween(place, shop) : Infinity)
  return distance && `离你${distance}`
}

const METRES_A_MINUTE = 65
const WALKABLE = 3000

export function walkWords(shop: Shop, { place }: Asker): string {
  // An unknown place becomes Infinity, which fails the test below and gives no words.
  const distance = place ? distanceBetween(place, shop) : Infinity
  // 800 metres come to 12 minutes; the floor of 1 keeps a shop next door from being 0 minutes
  // away.
  return distance < WALKABLE ? `走路大约${Math.max(1, Math.round(distance / METRES_A_MINUTE))}分钟` : ''
}

export const spendWords = ({ averageSpend, type }: Shop) => averageSpend && type !== 3 ? `人均${yuanWords(averageSpend)}元` : ''

/** Who asks for a time hears of that time. */
export function openWords(shop: Shop, now: Date, moment: Moment): string {
  const hours = openingHours(shop.hours ?? '')
  // Without readable hours, or when closed for good or open all day, the wished time changes
  // nothing, so the general words serve.
  if (moment === 'now' || !hours || !shop.open || isAllDay(hours)) return hoursWords(shop, now)
  return `${moment.at === undefined ? '' : `${moment.name}${isOpenAt(shop, now, moment) ? '开着' : '关着'}，`}每天${shop.hours}`
}

/** Only the shop itself can tell. */
export const unwritten = (what: string, { phone }: Pick<Shop, 'phone'>): string => `${what}店里没写，${phone ? `打电话问：${phone}` : '去了当面问问'}。`

/** Its own first line; a new shop has none. */
export const introduced = (shop: Shop) => shop.intro ? `：${firstSentence(shop.intro)}` : ''

/** What every shop is asked about, in a few words. */
export const factWords = {
  phone: ({ phone }: Shop) => phone ? `电话是${phone}` : '没有留电话',
  address: ({ address }: Shop) => `地址是${address}`,
  hours: ({ hours }: Shop) => hours ? `每天${hours}` : '',
  reviews: ({ score, reviewCount }: Shop) => reviewCount ? `${reviewCount}条评价，平均${score}分` : '还没有人评价过',
}

/** How one asks the shop itself. */
export const callWords = (shop: Shop, now: Date) => shop.phone ? `打电话问最快：${shop.phone}，${hoursWords(shop, now)}` : '进店点“客服”可以给店家留言'

/** "离你350m，人均16元，现在开着，到22:30" */
export const shopWords = (shop: Shop, asker: Asker, moment: Moment = 'now') =>
  [distanceWords(shop, asker), spendWords(shop), openWords(shop, asker.now, moment)].filter(Boolean).join('，')
