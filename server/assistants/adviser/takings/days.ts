/** Days beside each other, in words. */
import { clockOf, DAY, dayAfter, dayOf } from '../../../core/town-time'
import { payments } from '../../../sales/payments/tables'
import { type Days, daysIn, endOfMonth, monthBefore } from '../../../tools/hearing/period'
import { money } from '../ability'
import type { Asked } from '../question'
import { paidOn } from './receipts'

export const lengthOf = ({ from, to }: Pick<Days, 'from' | 'to'>) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1

/** How many of these days are meant. */
export const countDays = ({ said: { weekdays } }: Asked, span: Pick<Days, 'from' | 'to'>): number => Array.from({ length: lengthOf(span) }, (_, at) => new Date(`${dayAfter(span.from, at)}T12:00`).getDay()).filter(day => !weekdays || weekdays.days.includes(day)).length

/** These have a name of their own. */
const earlier: Record<string, string> = { 本周: '上周', 上周: '上上周', 今年: '去年', 去年: '前年', 今天: '昨天', 昨天: '前天' }

/** 本月, 上周 */
export const daysCalled = (name: string): Days => daysIn(name).days[0]

/** What lies before it: a month before a month, else as many days. */
export function before(period: Days): Days {
  if (earlier[period.name]) return asLongAs(period, daysCalled(earlier[period.name]))
  if (period.name.endsWith('月')) {
    const from = monthBefore(period.from)
    return asLongAs(period, { name: `${Number(from.slice(5, 7))}月`, from, to: endOfMonth(from) })
  }
  // A Saturday is like the last one, not like the day before.
  const days = lengthOf(period)
  const back = Math.max(days, 7)
  const name = days === 1 ? `前一个${weekdayOf(period.from)}` : days < 7 ? `一周前的${days}天` : `再往前${days}天`
  return { name, from: dayAfter(period.from, -back), to: dayAfter(period.to, -back) }
}

const beginOf = ({ name, from }: Days, days: number): Days => ({ name: `${name.replace(/的头.*/, '')}${days > 1 ? `的头${days}天` : '第一天'}`, from, to: dayAfter(from, days - 1) })

/** Today isn't over: beside whole days it would make the time that it ends look poor. */
export function withoutToday(later: Days, earlier: Days): [later: Days, earlier: Days, told: string] {
  const days = lengthOf(later) - 1
  if (later.to < dayOf() || !days) return [later, earlier, '']
  const shifted = ({ name, from, to }: Days) => ({ name, from: dayAfter(from, -1), to: dayAfter(to, -1) })
  if (/^再往前|^一周前/.test(earlier.name)) return [shifted(later), shifted(earlier), '今天还没过完，没算。']
  return [{ ...later, to: dayAfter(later.to, -1) }, lengthOf(earlier) > days ? beginOf(earlier, days) : earlier, '今天还没过完，没算。']
}

/** A week that has only begun is compared with as many days. */
export function asLongAs(period: Days, earlier: Days): Days {
  const days = lengthOf(period)
  return period.to === dayOf() && period.name !== '今天' && days < lengthOf(earlier) ? beginOf(earlier, days) : earlier
}

/** What lies before the first payment can't be told, and is no bad time. */
export function tellGap({ store, shop }: Asked, { name, from, to }: Days): string {
  const first = store.first(payments, { shopId: shop.id, state: 'success' }, 'paidAt')?.paidAt
  return first && from < dayOf(first) && to >= dayOf(first) ? `${name}的记录不全，从${dayText(dayOf(first))}才开始。` : ''
}

export const changeText = (now: number, before: number) =>
  !before ? '没有可比的数字' : now === before ? '持平' : `${now < before ? '少' : '多'}${Math.abs(Math.round((now / before - 1) * 100))}%`

/** "比去年好吗" names only what this year is compared with. */
export function nowBeside(then: Days): Days {
  const [, name] = lengthOf(then) < 2 ? [] : [['周', '本周'], ['月', '本月'], ['年', '今年']].find(([unit]) => then.name.includes(unit)) ?? []
  return daysCalled(name ?? '今天')
}

export const weekdayOf = (day: string) => `周${'日一二三四五六'[new Date(`${day}T12:00`).getDay()]}`
export const dayText = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`
/** "今天05:12" */
export const momentText = (time: string) => `${dayOf(time) === dayOf() ? '今天' : dayText(dayOf(time))}${clockOf(time)}`
export const dayWithWeekday = (day: string) => `${dayText(day)}${weekdayOf(day)}`

/** Who counts their payments misses what cards brought. */
export function tellCards(asked: Asked, days: Pick<Days, 'from' | 'to'>): string {
  const byCards = paidOn(asked, days).takings - paidOn(asked.but({ without: '卡' }), days).takings
  return byCards ? `，其中卖会员卡和充值${money(byCards)}` : ''
}
