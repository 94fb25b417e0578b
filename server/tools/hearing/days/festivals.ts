/** Festivals, also those that are counted from the spring festival or fall on a Sunday. */
import { festivalCalled, festivalNames, festivals, lastFestival, nextFestival } from '../../../core/calendar'
import { dayAfter } from '../../../core/town-time'
import { NUMBER, numberOf } from '../numbers'
import { pad, type Row, yearMeant, yearOf } from './found'

/** So many days people don't work. */
const holidays: Record<string, number> = { 国庆节: 7, 春节: 7, 劳动节: 5 }

const fixed: Record<string, string> = { 冬至: '12-22', 平安夜: '12-24', 双十二: '12-12' }
/** The month, and which of its Sundays. */
const sundays: Record<string, [month: number, count: number]> = { 母亲节: [5, 2], 父亲节: [6, 3] }
const NEW_YEAR = '春节'
/** 除夕, 大年初五: so many days after the spring festival. */
const afterNewYear = (name: string) => name === '除夕' ? -1 : '一二三四五六七八九十'.indexOf(name.slice(-1))

const ofEachYear = (name: string) => (year: number): string => {
  if (name in fixed) return `${year}-${fixed[name]}`
  const [month, count] = sundays[name]
  const first = `${year}-${pad(month)}-01`
  return dayAfter(first, (7 - new Date(`${first}T12:00`).getDay()) % 7 + 7 * (count - 1))
}

/** The last such day, today's too, or the next one. */
export function festivalDay(name: string, today: string, isNext = false): string {
  if (festivals.includes(name)) return isNext ? nextFestival(name, today).day : lastFestival(name, today)
  if (name in fixed || name in sundays) {
    const days = [-1, 0, 1].map(years => ofEachYear(name)(yearOf(today) + years))
    return isNext ? days.find(day => day >= today)! : days.findLast(day => day <= today)!
  }
  const more = afterNewYear(name)
  return dayAfter(festivalDay(NEW_YEAR, dayAfter(today, -more), isNext), more)
}

const spoken: [said: string, name: string][] = [
  ['大年三十|年三十|除夕夜?', '除夕'], ['双12', '双十二'], ['十一(?=期间|那|放?假|长假|黄金|当天|前后|的时候)', '国庆节'],
  ...Array.from('一二三四五六七八九十', (day): [string, string] => [`(?:大年|正月|过年|年)初${day}`, day === '一' ? NEW_YEAR : `大年初${day}`]), ['正月十五', '元宵节'],
]
const called = (said: string): string => spoken.find(([words]) => new RegExp(`^(?:${words.replace(/\(\?=.*\)/, '')})$`).test(said))?.[1] ?? festivalCalled(said)
const NAMES = [...spoken.map(([said]) => said), ...Object.keys(fixed), ...Object.keys(sundays), ...festivalNames].join('|')

export const festivalRows: Row[] = [
  // "国庆那几天" and "端午节那三天" begin on the day itself; "四块五一杯" names no festival.
  [`(?<![\\d一二三四五六七八九十周期拜块点])(?:([去前今明])年的?)?(${NAMES})节?(?:[那这当]?(?:(${NUMBER})天|(几天|假期?|长假|黄金周)))?(?!前(?!后|一[天晚周])|之前|共)`, ([which, said, count, several], today) => {
    const own = called(said)
    const isOther = which && which !== '今'
    const from = festivalDay(own, isOther ? `${yearMeant(which, today)}-12-31` : today)
    const days = count ? numberOf(count) : holidays[own] ?? (several ? 3 : 1)
    return [isOther ? `${which}年${own}` : own, from, dayAfter(from, days - 1), isOther ? undefined : 'festival']
  }],
]
