/** Times beside each other: what lies before one, and how a time that isn't over is compared. */
import { DAY, dayAfter, dayOf, endOfMonth, monthBefore } from '../../core/town-time'
import { daysIn } from '../../tools/hearing/period'
import type { When } from './when'

export const lengthOf = ({ from, to }: Pick<When, 'from' | 'to'>) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1

/** 本月, 上周 */
export const daysCalled = (name: string): When => { const [{ from, to }] = daysIn(name).days; return { name, from, to } }

/** These have a name of their own. */
const earlier: Record<string, string> = { 本周: '上周', 上周: '上上周', 今年: '去年', 去年: '前年', 今天: '昨天', 昨天: '前天', 本月: '上个月', 上个月: '上上个月' }

/** What lies before it: a month before a month, else as many days. */
export function before(when: When): When {
  const { name, from, to } = when
  if (earlier[name]) return { ...when, ...daysCalled(earlier[name]) }
  if (name.endsWith('月')) { const month = monthBefore(from); return { ...when, name: `${Number(month.slice(5, 7))}月`, from: month, to: endOfMonth(month) } }
  // A Saturday is like the last one, not like the day before.
  const days = lengthOf(when)
  const back = Math.max(days, 7)
  return { ...when, name: days === 1 ? '前一周的同一天' : `再往前${days}天`, from: dayAfter(from, -back), to: dayAfter(to, -back) }
}

/** "比去年好吗" names only what this year is compared with. */
export function nowBeside(then: When): When {
  const unit = lengthOf(then) < 2 ? undefined : ['周', '月', '年'].find(unit => then.name.includes(unit))
  return { ...then, ...unit ? daysCalled({ 周: '本周', 月: '本月', 年: '今年' }[unit]!) : daysCalled('今天') }
}

/** The later one first. Today isn't over: a time that it ends is compared up to yesterday, with as much of the earlier one. */
export function fairly(one: When, other: When): [later: When, earlier: When, told: string] {
  const [later, then] = one.from < other.from ? [other, one] : [one, other]
  // "最近比上个月": one day stands on one side alone.
  if (then.to >= later.from && then.to < dayOf()) return fairly(nowBeside(then), then)
  const days = lengthOf(later) - 1
  if (later.to < dayOf() || !days || later.from === then.from) return [later, then, '']
  const part = lengthOf(then) > days ? { ...then, name: `${then.name}同期`, to: dayAfter(then.from, days - 1) } : then
  return [{ ...later, to: dayAfter(later.to, -1) }, part, '今天还没过完，没算。']
}
