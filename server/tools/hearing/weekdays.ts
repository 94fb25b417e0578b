/** Days of the week beside a longer time: "上个月的周末", "这个月周六和周日哪天好". */
import { DAY, dayAfter } from '../../core/town-time'
import type { daysIn, Period } from './period'

export interface Weekdays { name: string; days: number[] }

const WEEK = 7
const WEEK_DAYS = [0, 1, 2, 3, 4, 5, 6]
export const WORKDAYS: Weekdays = { name: '工作日', days: [1, 2, 3, 4, 5] }

const lengthOf = ({ from, to }: Pick<Period, 'from' | 'to'>) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1
const isLong = ({ from, to, ahead }: Period) => lengthOf({ from, to: ahead.from === from ? ahead.to : to }) >= WEEK
const called = ({ name, weekdays }: Pick<Period, 'name' | 'weekdays'>): Weekdays => ({ name: name.replace(/[上这]个/, ''), days: weekdays! })

/** "这个月不算今天": what is left out at the end of a span shortens it. */
function cut(span: Period, { name, from, to }: Pick<Period, 'name' | 'from' | 'to'>): Period {
  if (to < span.from || from > span.to) return span
  const less = { ...span, name: `${span.name}（不算${name}）` }
  if (from > span.from && to >= span.to) return { ...less, to: dayAfter(from, -1) }
  return from <= span.from && to < span.to ? { ...less, from: dayAfter(to, 1) } : span
}

interface Chosen { days: Period[]; weekdays?: Weekdays }

/** A day of the week beside a longer time chooses among its days. */
export function weekdaysAmong({ days, refused }: Pick<ReturnType<typeof daysIn>, 'days' | 'refused'>, text: string): Chosen {
  const leftOut = refused.find(({ weekdays }) => weekdays)
  const others = refused.filter(({ weekdays }) => !weekdays)
  if (others.length) return weekdaysAmong({ days: days.map(span => others.reduce(cut, span)), refused: [] }, text)
  if (leftOut) return { days, weekdays: { name: `除${called(leftOut).name}外`, days: WEEK_DAYS.filter(day => !leftOut.weekdays!.includes(day)) } }
  const some = days.find(({ weekdays }) => weekdays)
  if (!some) return /工作日/.test(text) ? { days: days.filter(isLong), weekdays: WORKDAYS } : { days }
  // "周一到周五平均一天多少" asks of all of them.
  const isOfAll = some.weekdays!.length > 2 && /平均|一般|平时|通常/.test(text)
  return isOfAll || days.some(isLong) ? { days: days.filter(one => one !== some), weekdays: called(some) } : { days }
}

const WORKING = '(?:平时|平常|工作日|上班)'
const BESIDE = '(?:比|还是|和|跟)'
const WEEKEND_OR_NOT = new RegExp(`${BESIDE}.*${WORKING}|${WORKING}.*${BESIDE}`)

/** "这个月礼拜六一天卖多少，跟礼拜天比呢", "周末比平时多多少" */
export function weekdaySidesAmong(days: Period[], text: string): Weekdays[] {
  const some = days.filter(({ weekdays }) => weekdays)
  if (some.length === 1 && some[0].weekdays!.length === 2 && WEEKEND_OR_NOT.test(text)) return [{ name: '周末', days: some[0].weekdays! }, { name: '平时', days: WORKDAYS.days }]
  const isAmongMore = days.some(one => !one.weekdays && lengthOf(one) > WEEK)
  return some.length > 1 && isAmongMore ? some.map(({ name, weekdays }) => ({ name, days: weekdays! })) : []
}
