/** What all ways to name days have in common. */
import { dayAfter, endOfMonth, monthBefore, monthOf } from '../../../core/town-time'
import { numberOf } from '../numbers'

/** When the same name comes again, where the words don't fix it. */
export type Again = 'week' | 'month' | 'year' | 'festival' | 'lately' | 'now' | 'before'
export type Found = [name: string, from: string, to: string, again?: Again, weekdays?: number[]]
/** How it is said, and which days that means. */
export type Row = [said: string, days: (said: string[], today: string) => Found]

export const WEEK = '(?:周|星期|礼拜)'
/** No year has a 13月, no month a 35号. */
export const MONTH = '(?<![\\d.十])(1[0-2]|0?[1-9]|十[一二]?|[一二三四五六七八九])'
export const DATE = '(?<![\\d.十])(3[01]|[12]\\d|0?[1-9]|三十一?|二?十[一二三四五六七八九]?|[一二三四五六七八九])'
/** 去年, 2025年, 25年 */
export const YEAR = '(大前|[前去今明]|20\\d\\d|(?<!\\d)2\\d)年的?'

export const pad = (part: number) => String(part).padStart(2, '0')
export const yearOf = (day: string) => Number(day.slice(0, 4))
export const monthIn = (day: string) => Number(day.slice(5, 7))
export const one = (name: string, day: string, again?: Again): Found => [name, day, day, again]

/** "12月" is the last December that there was. */
export function monthNamed(month: number, today: string): string {
  const year = yearOf(today) - Number(month > monthIn(today))
  return `${year}-${pad(month)}-01`
}

/** "12月", "上个月", "下个月": their first day. */
export function monthMeant(month: string | undefined, which: string | undefined, today: string): string {
  if (month) return monthNamed(numberOf(month), today)
  if (which === '下') return dayAfter(endOfMonth(monthOf(today)), 1)
  return which === '上' ? monthBefore(today) : monthOf(today)
}

const yearsBack: Record<string, number> = { 大前: 3, 前: 2, 去: 1, 今: 0, 明: -1 }
export const yearMeant = (which: string, today: string): number => which in yearsBack ? yearOf(today) - yearsBack[which] : 2000 + Number(which.slice(-2))
