/** Dates, and parts of a month: "15号", "上个月底", "12月头十天". */
import { dayAfter, endOfMonth, isDay, monthBefore, monthOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../numbers'
import { DATE, type Found, MONTH, monthIn, monthMeant, monthNamed, one, pad, type Row, YEAR, yearMeant } from './found'

/** "十二月", "上个月", with what may stand between it and its part. */
const OF_MONTH = `(?:${MONTH}|([上本这下])个?)月份?的?`
const dayIn = (month: string, day: string) => `${month.slice(0, 8)}${pad(numberOf(day))}`

/** In the last month that had them: "31号" in October, as long as it is December. */
const lately = <Days extends string[]>(today: string, daysOf: (month: string) => Days): Days =>
  [0, 1, 2, 3].map(months => daysOf(monthBefore(monthOf(today), months))).find(days => days[0] <= today && days.every(isDay))!

/** On which day of a month each part begins, and how many it has; what has no number goes on to the end. */
const parts: Record<string, [begins: number, days?: number]> = { 初: [0, 10], 上旬: [0, 10], 中旬: [10, 10], 上半: [0, 15], 前半: [0, 15], 下半: [15], 后半: [15] }

function partOfMonth([month, which, part]: string[], today: string): Found {
  const [begins, days] = parts[part.slice(0, 2)] ?? [20]
  const [from] = month ?? which ? [dayAfter(monthMeant(month, which, today), begins)] : lately(today, first => [dayAfter(first, begins)])
  return [`${monthIn(from)}月${part}`, from, days ? dayAfter(from, days - 1) : endOfMonth(from), month ?? which ? undefined : 'month']
}

export const dateRows: Row[] = [
  // "11月3号到10号", "上个月15号到20号" and "20到25号" name the month once or never.
  [`(?:${MONTH}月|([上本这下])个?月)?${DATE}[号日]?(?:到|至|-|~)${DATE}[号日](?!楼|店|桌|线)`, ([month, which, first, last], today) => {
    const daysOf = (from: string): [string, string] => [dayIn(from, first), dayIn(numberOf(last) < numberOf(first) ? dayAfter(endOfMonth(from), 1) : from, last)]
    const isNamed = Boolean(month ?? which)
    const [from, to] = isNamed ? daysOf(monthMeant(month, which, today)) : lately(today, daysOf)
    const other = monthIn(to) === monthIn(from) ? '' : `${monthIn(to)}月`
    return [`${monthIn(from)}月${numberOf(first)}日到${other}${numberOf(last)}日`, from, to, isNamed ? undefined : 'month']
  }],
  [`([上本这下])个?月的?${DATE}[号日]`, ([which, day], today) => one(`${which}个月${numberOf(day)}日`, dayIn(monthMeant(undefined, which, today), day))],
  [`${OF_MONTH}[头前](${NUMBER})天`, ([month, which, days], today) => {
    const from = monthMeant(month, which, today)
    return [`${month ? `${numberOf(month)}月` : `${which}个月`}头${numberOf(days)}天`, from, dayAfter(from, numberOf(days) - 1)]
  }],
  // "12月上半月", "上个月月初", "下旬", and "月底" alone
  [`(?:${OF_MONTH}月?|(?<![个每到至样\\d一二三四五六七八九十满])月)([初底末])(?![到了一二三四五六七八九十])`, partOfMonth],
  [`(?:${OF_MONTH})?([上中下]旬|(?:[上下]|(?<=月的?)[前后])半个?月)`, partOfMonth],
  [`${YEAR}[头第]一个月`, ([which], today) => {
    const from = `${yearMeant(which, today)}-01-01`
    return [`${which}年1月`, from, endOfMonth(from)]
  }],
  [`${YEAR}${MONTH}月份?(?:${DATE}[号日])?`, ([which, month, day], today) => {
    const from = `${yearMeant(which, today)}-${pad(numberOf(month))}-01`
    const name = `${which}年${numberOf(month)}月`
    return day ? one(`${name}${numberOf(day)}日`, dayIn(from, day)) : [name, from, endOfMonth(from)]
  }],
  // "12月20号", "11月22", "12/20"
  [`${MONTH}(?:月${DATE}[号日]|(?:月|/)(3[01]|[12]?\\d)(?![\\d份杯个张单笔次位款样种天元块]))`, ([month, day, digits], today) => one(`${numberOf(month)}月${numberOf(day ?? digits)}日`, dayIn(monthNamed(numberOf(month), today), day ?? digits), 'year')],
  [`(?<![个月周期拜一二两三四五六七八九十])${DATE}[号日](?!楼|店|桌|线)`, ([day], today) => {
    const [past] = lately(today, from => [dayIn(from, day)])
    return one(`${monthIn(past)}月${numberOf(day)}日`, past, 'month')
  }],
]
