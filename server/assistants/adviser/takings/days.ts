/** Days beside each other, in words. */
import { and, eq, sql } from 'drizzle-orm'
import type { Shop } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { cardMoves } from '../../../loyalty/cards/tables'
import { payments } from '../../../sales/payments/tables'
import { endOfMonth, monthBefore, type Period, periodsIn } from '../../../tools/hearing/period'
import { type Asked, during, money } from '../ability'

export const daysOf = ({ from, to }: Pick<Period, 'from' | 'to'>) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1

/** These have a name of their own. */
const earlier: Record<string, string> = { 本周: '上周', 上周: '上上周', 今年: '去年', 去年: '前年', 今天: '昨天', 昨天: '前天' }

/** What lies before it: a month before a month, else as many days. */
export function before(period: Period): Period {
  const [named] = periodsIn(earlier[period.name] ?? '')
  if (named) return asLongAs(period, named)
  if (period.name.endsWith('月')) {
    const from = monthBefore(period.from)
    return asLongAs(period, { name: `${Number(from.slice(5, 7))}月`, from, to: endOfMonth(from) })
  }
  // A Saturday is like the last one, not like the day before.
  const days = daysOf(period)
  const back = Math.max(days, 7)
  return { name: days === 1 ? `前一个${weekdayOf(period.from)}` : days < 7 ? `一周前的${days}天` : `再往前${days}天`, from: dayAfter(period.from, -back), to: dayAfter(period.to, -back) }
}

const beginOf = ({ name, from }: Period, days: number): Period => ({ name: `${name.replace(/的头.*/, '')}${days > 1 ? `的头${days}天` : '第一天'}`, from, to: dayAfter(from, days - 1) })

/** Today isn't over: beside whole days it would make the time that it ends look poor. */
export function withoutToday(later: Period, earlier: Period): [later: Period, earlier: Period, told: string] {
  const days = daysOf(later) - 1
  if (later.to < dayOf() || !days) return [later, earlier, '']
  const shifted = ({ name, from, to }: Period) => ({ name, from: dayAfter(from, -1), to: dayAfter(to, -1) })
  if (/^再往前|^一周前/.test(earlier.name)) return [shifted(later), shifted(earlier), '今天还没过完，没算。']
  return [{ ...later, to: dayAfter(later.to, -1) }, daysOf(earlier) > days ? beginOf(earlier, days) : earlier, '今天还没过完，没算。']
}

/** A week that has only begun is compared with as many days. */
export function asLongAs(period: Period, earlier: Period): Period {
  const days = daysOf(period)
  return period.to === dayOf() && period.name !== '今天' && days < daysOf(earlier) ? beginOf(earlier, days) : earlier
}

/** What lies before the first payment can't be told, and is no bad time. */
export function tellGap({ store, shop }: Asked, { name, from, to }: Period): string {
  const first = store.first(payments, { shopId: shop.id, state: 'success' }, 'paidAt')?.paidAt
  return first && from < dayOf(first) && to >= dayOf(first) ? `${name}的记录不全，从${dayText(dayOf(first))}才开始。` : ''
}

export const changeText = (now: number, before: number) =>
  !before ? '没有可比的数字' : now === before ? '持平' : `${now < before ? '少' : '多'}${Math.abs(Math.round((now / before - 1) * 100))}%`

/** "比去年好吗" names only what this year is compared with. */
export const nowBeside = (then: Period): Period => periodsIn(daysOf(then) < 2 ? '今天' : then.name.includes('周') ? '本周' : then.name.includes('月') ? '本月' : then.name.includes('年') ? '今年' : '今天')[0]

export const weekdayOf = (day: string) => `周${'日一二三四五六'[new Date(`${day}T12:00`).getDay()]}`
export const dayText = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`
export const dayWithWeekday = (day: string) => `${dayText(day)}${weekdayOf(day)}`

/** Who counts his payments misses what cards brought. */
export function tellCards(store: Store, shop: Shop, from: string, to: string): string {
  const { paid } = store.db.select({ paid: sql<number>`coalesce(sum(${cardMoves.paid}), 0)` }).from(cardMoves)
    .where(and(eq(cardMoves.shopId, shop.id), during(cardMoves.at, { from, to }))).get()!
  return paid ? `，其中卖会员卡和充值${money(paid)}` : ''
}
