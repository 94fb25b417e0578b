/** Weeks, weekends and days of the week. */
import { dayAfter, weekOf } from '../../../core/town-time'
import { one, type Row, WEEK } from './found'

const DAYS = '一二三四五六日'
const placeOf = (day: string) => DAYS.indexOf(day.replace('天', '日'))
/** 0 is Sunday. */
const weekdayOf = (place: number) => (place + 1) % 7

const weeks: Record<string, [name: string, back: number]> = { 再上一: ['上上周', -14], 前一: ['上上周', -14], 上上: ['上上周', -14], 上: ['上周', -7], 本: ['本周', 0], 这: ['本周', 0], 下下: ['下下周', 14], 下: ['下周', 7] }

/** From one day of the week to another, in the last week that has begun so. */
function weekdaysFrom(name: string, places: number[], today: string): ReturnType<Row[1]> {
  const [start, end] = [places[0], places.at(-1)!]
  const from = dayAfter(weekOf(today), weekOf(today) > dayAfter(today, -start) ? start - 7 : start)
  return [name, from, dayAfter(from, end - start), 'week', places.map(weekdayOf)]
}

export const weekRows: Row[] = [
  [`(?<![上本这下个])${WEEK}([一二三四五六日天])[到至]${WEEK}?([一二三四五六日天])(?!点|共)`, ([first, last], today) => {
    const [start, end] = [placeOf(first), placeOf(last)]
    return weekdaysFrom(`周${first}到周${last}`, Array.from({ length: end - start + 1 }, (_, more) => start + more), today)
  }],
  // "周一三五"; "周三四点" is an hour
  [`(?<![上本这下个])${WEEK}([一二三四五六](?:[、和]?[二三四五六日])+)(?![十百点个位人杯天份单块元次])`, ([said], today) => {
    const days = said.replace(/[、和]/g, '')
    return weekdaysFrom(days === '六日' ? '周末' : `周${days}`, Array.from(days, placeOf), today)
  }],
  // "上周五十块以上" has no Friday; "上个周日和前一个周日"
  [`(再上一|(?<=[上·][^，]*)前一|上上|上|本|这|(?<!一)下下|下)?个?(?:${WEEK}的)?${WEEK}(?![一二三四五六]?[十百][\\d一二三四五六七八九]*[元块个杯份笔单张])([一二三四五六日天])(?!共|[个次天月周杯份单笔件样张直均])`, ([which = '', weekday], today) => {
    const place = placeOf(weekday)
    const day = dayAfter(weekOf(today), place + (weeks[which]?.[1] ?? 0))
    const name = `周${DAYS[place]}`
    if (which) return one(`${weeks[which][0].slice(0, -1)}${name}`, day)
    // "周五" alone is the last one that there was.
    const last = day > today ? dayAfter(day, -7) : day
    return [name, last, last, 'week', [weekdayOf(place)]]
  }],
  ['(上上|上|这|本|下)?个?周末', ([which], today) => {
    const saturday = dayAfter(weekOf(today), 5)
    if (which === '上上') return ['上上个周末', dayAfter(saturday, -14), dayAfter(saturday, -13)]
    if (which && which !== '上') return [`${which}周末`, dayAfter(saturday, which === '下' ? 7 : 0), dayAfter(saturday, which === '下' ? 8 : 1)]
    const from = which || saturday > today ? dayAfter(saturday, -7) : saturday
    if (which) return ['上个周末', from, dayAfter(from, 1)]
    return [from < saturday ? '上个周末' : '这个周末', from, dayAfter(from, 1), 'week', [6, 0]]
  }],
  [`(上上|上|本|这|(?<!一)下下|下)个?${WEEK}`, ([which], today) => {
    const [name, back] = weeks[which]
    return [name, dayAfter(weekOf(today), back), dayAfter(weekOf(today), back + 6)]
  }],
]
