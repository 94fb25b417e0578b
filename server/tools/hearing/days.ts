/** How people name days: each way to say it, and which days it means. */
import { festivalCalled, festivalNames, lastFestival } from '../../core/calendar'
import { dayAfter, endOfMonth, isDay, monthBefore, monthOf, weekOf } from '../../core/town-time'
import { NUMBER, numberOf } from './numbers'

/** When the same name comes again, where the words don't fix it. */
export type Again = 'week' | 'month' | 'year' | 'festival' | 'lately' | 'now' | 'before'
type Found = [name: string, from: string, to: string, again?: Again, weekdays?: number[]]

const pad = (part: number) => String(part).padStart(2, '0')
export const yearOf = (day: string) => Number(day.slice(0, 4))
const one = (name: string, day: string, again?: Again): Found => [name, day, day, again]
const lately = (days: number, today: string): Found => [`近${days}天`, dayAfter(today, 1 - days), today, 'lately']

const lengthOf = (count = '一', unit: string) => Math.max(1, Math.round((count === '半' ? 0.5 : numberOf(count)) * ({ 天: 1, 月: 30, 年: 365 }[unit] ?? 7)))

const relative: Record<string, number> = { 大前: -3, 前: -2, 昨: -1, 今: 0, 明: 1, 后: 2 }
const weeks: Record<string, [name: string, back: number]> = { 再上一: ['上上周', -14], 上上: ['上上周', -14], 上: ['上周', -7], 本: ['本周', 0], 这: ['本周', 0], 下: ['下周', 7] }
const WEEK = '(?:周|星期|礼拜)'
/** No year has a 13月, no month a 35号. */
const MONTH = '(?<![\\d.十])(1[0-2]|0?[1-9]|十[一二]?|[一二三四五六七八九])'
const DATE = '(?<![\\d.十])(3[01]|[12]\\d|0?[1-9]|三十一?|二?十[一二三四五六七八九]?|[一二三四五六七八九])'

/** So many days people don't work. */
const holidays: Record<string, number> = { 国庆节: 7, 春节: 7, 劳动节: 5 }

/** "12月" is the last December that there was. */
function monthNamed(month: number, today: string): string {
  const year = yearOf(today) - Number(month > Number(today.slice(5, 7)))
  return `${year}-${pad(month)}-01`
}

/** "12月", "上个月", "这个月": their first day. */
const monthMeant = (month: string | undefined, which: string, today: string): string => month ? monthNamed(numberOf(month), today) : which === '上' ? monthBefore(today) : monthOf(today)
const yearMeant = (which: string, today: string): number => yearOf(today) + { 前: -2, 去: -1, 今: 0 }[which]!

/** The last such day, today's too. */
const lastOf = (day: string, today: string) => `${yearOf(today) - Number(`${yearOf(today)}-${day}` > today)}-${day}`

function quarter(number: number, today: string): Found {
  const from = `${yearOf(today) - Number(number * 3 - 2 > Number(today.slice(5, 7)))}-${pad(number * 3 - 2)}-01`
  return [`第${'一二三四'[number - 1]}季度`, from, endOfMonth(dayAfter(from, 62))]
}
const quarterOf = (day: string) => Math.ceil(Number(day.slice(5, 7)) / 3)

/** The first row that fits a place of the sentence counts there. */
const rows: [said: string, days: (said: string[], today: string) => Found][] = [
  // "国庆那几天" and "端午节那三天" begin on the day itself.
  [`(?<![\\d一二三四五六七八九十周期拜])(?:([去前])年的?)?(${festivalNames.join('|')})节?(?:[那这当]?(?:(${NUMBER})天|(几天|假期?|长假|黄金周)))?(?!前|之前|共)`, ([which, said, count, several], today) => {
    const own = festivalCalled(said)
    const from = lastFestival(own, which ? `${yearOf(today) - (which === '去' ? 1 : 2)}-12-31` : today)
    const name = which ? `${which}年${own}` : own
    return [name, from, dayAfter(from, (count ? numberOf(count) : holidays[own] ?? (several ? 3 : 1)) - 1), which ? undefined : 'festival']
  }],
  // "11月3号到10号" and "上个月15号到20号" name the month once.
  [`(?:${MONTH}月|([上本这])个?月)${DATE}[号日]?(?:到|至|-)${DATE}[号日]`, ([month, which, first, last], today) => {
    const from = monthMeant(month, which, today)
    const [start, end] = [first, last].map(day => `${from.slice(0, 8)}${pad(numberOf(day))}`)
    return [`${Number(from.slice(5, 7))}月${numberOf(first)}日到${numberOf(last)}日`, start, end]
  }],
  [`([上本这])个?月的?${DATE}[号日]`, ([which, day], today) => one(`${which}个月${numberOf(day)}日`, `${(which === '上' ? monthBefore(today) : today).slice(0, 8)}${pad(numberOf(day))}`)],
  [`([上本这])个?月的?[头前](${NUMBER})天`, ([which, days], today) => {
    const from = monthMeant(undefined, which, today)
    return [`${which}个月头${numberOf(days)}天`, from, dayAfter(from, numberOf(days) - 1)]
  }],
  [`(?:${MONTH}|([上本这])个?)月份?的?[头第]一个?${WEEK}(?![一二三四五六日天末])`, ([month, which], today) => {
    const from = monthMeant(month, which, today)
    return [`${Number(from.slice(5, 7))}月头一周`, from, dayAfter(from, 6)]
  }],
  [`${MONTH}月份?[头前](${NUMBER})天`, ([month, days], today) => {
    const from = monthNamed(numberOf(month), today)
    return [`${numberOf(month)}月头${numberOf(days)}天`, from, dayAfter(from, numberOf(days) - 1)]
  }],
  // "上个月下半个月", "12月底"
  [`(?:${MONTH}|([上本这])个?)月份?的?(?:([上下前后])半个?月|月?([初底末])(?!到))`, ([month, which, half, end], today) => {
    const from = monthMeant(month, which, today)
    const name = `${Number(from.slice(5, 7))}月${half ? `${half}半月` : end}`
    return /[上前初]/.test(half ?? end) ? [name, from, dayAfter(from, half ? 14 : 9)] : [name, dayAfter(from, half ? 15 : 20), endOfMonth(from)]
  }],
  [`(?:(?:${MONTH}|([上本这])个?)月份?的?)?([上中下])旬`, ([month, which, part], today) => {
    const from = monthMeant(month, which, today)
    const start = dayAfter(from, '上中下'.indexOf(part) * 10)
    return [`${Number(from.slice(5, 7))}月${part}旬`, start, part === '下' ? endOfMonth(from) : dayAfter(start, 9)]
  }],
  ['([前去今])年的?[头第]一个月', ([which], today) => { const from = `${yearMeant(which, today)}-01-01`; return [`${which}年1月`, from, endOfMonth(from)] }],
  [`([前去今])年${MONTH}月份?`, ([which, month], today) => {
    const from = `${yearMeant(which, today)}-${pad(numberOf(month))}-01`
    return [`${which}年${numberOf(month)}月`, from, endOfMonth(from)]
  }],
  [`${MONTH}月${DATE}[号日]`, ([month, day], today) => one(`${numberOf(month)}月${numberOf(day)}日`, `${monthNamed(numberOf(month), today).slice(0, 8)}${pad(numberOf(day))}`, 'year')],
  [`(?<![个月一二两三四五六七八九十])${DATE}[号日](?!楼|店|桌)`, ([day], today) => {
    // "31号" is in the last month that had one.
    const past = [0, 1, 2].map(months => `${monthBefore(monthOf(today), months).slice(0, 8)}${pad(numberOf(day))}`).find(day => day <= today && isDay(day))!
    return one(`${Number(past.slice(5, 7))}月${numberOf(day)}日`, past, 'month')
  }],
  [`(?<![上本这下个])${WEEK}([一二三四五六日天])[到至]${WEEK}?([一二三四五六日天])(?!点|共)`, ([first, last], today) => {
    const [start, end] = [first, last].map(day => '一二三四五六日'.indexOf(day.replace('天', '日')))
    const from = dayAfter(weekOf(today), weekOf(today) > dayAfter(today, -start) ? start - 7 : start)
    return [`周${first}到周${last}`, from, dayAfter(from, end - start), 'week', Array.from({ length: end - start + 1 }, (_, more) => (start + more + 1) % 7)]
  }],
  ['明后两?天', (_, today) => ['明后两天', dayAfter(today, 1), dayAfter(today, 2)]],
  // "比再前一个周末" is the one before that which was just named.
  [`(?:再|往)?[前上]一个?(周末|${WEEK}|月|天)(?![一二三四五六日天])`, ([unit], today) => {
    const last = { 月: '上个月', 天: '昨天', 周末: '上个周末' }[unit] ?? '上周'
    const { said, days } = dayPatterns.find(({ said }) => last.search(said) >= 0)!
    const [name, from, to] = days(new RegExp(said.source).exec(last)!.slice(1), today)
    return [name, from, to, 'before']
  }],
  // "上周五十块以上" has no Friday.
  [`(再上一|上上|上|本|这|下)?个?(?:${WEEK}的)?${WEEK}(?![一二三四五六]?[十百][\\d一二三四五六七八九]*[元块个杯份笔单张])([一二三四五六日天])(?!共|[个次天月周杯份单笔件样张直均])`, ([which = '', weekday], today) => {
    const place = '一二三四五六日'.indexOf(weekday.replace('天', '日'))
    const day = dayAfter(weekOf(today), place + (weeks[which]?.[1] ?? 0))
    // "周五" alone is the last one that there was.
    const name = `周${'一二三四五六日'[place]}`
    if (which) return one(`${weeks[which][0].slice(0, -1)}${name}`, day)
    const last = day > today ? dayAfter(day, -7) : day
    return [name, last, last, 'week', [(place + 1) % 7]]
  }],
  [`(?:${MONTH}月份?|([上本这])个?月)的?第([一二三四五])个(周末|${WEEK}[一二三四五六日天])`, ([month, which, count, day], today) => {
    const from = monthMeant(month, which, today)
    const weekday = day === '周末' ? 6 : '日一二三四五六'.indexOf(day.slice(-1).replace('天', '日'))
    const first = dayAfter(from, (weekday - new Date(`${from}T12:00`).getDay() + 7) % 7 + 7 * (numberOf(count) - 1))
    return [`${Number(from.slice(5, 7))}月第${count}个${day}`, first, day === '周末' ? dayAfter(first, 1) : first]
  }],
  ['(上上|上|这|本|下)?个?周末', ([which], today) => {
    const saturday = dayAfter(weekOf(today), 5)
    if (which === '上上') return ['上上个周末', dayAfter(saturday, -14), dayAfter(saturday, -13)]
    if (which && which !== '上') return [`${which}周末`, dayAfter(saturday, which === '下' ? 7 : 0), dayAfter(saturday, which === '下' ? 8 : 1)]
    const from = which || saturday > today ? dayAfter(saturday, -7) : saturday
    if (which) return ['上个周末', from, dayAfter(from, 1)]
    return [from < saturday ? '上个周末' : '这个周末', from, dayAfter(from, 1), 'week', [6, 0]]
  }],
  [`(上上|上|本|这|下)个?${WEEK}`, ([which], today) => {
    const [name, back] = weeks[which]
    return [name, dayAfter(weekOf(today), back), dayAfter(weekOf(today), back + 6)]
  }],
  ['(?:([前去今])年的?)?([上下])半年', ([which = '今', half], today) => {
    const year = yearMeant(which, today)
    return [`${which === '今' ? '' : `${which}年`}${half}半年`, `${year}-${half === '上' ? '01' : '07'}-01`, `${year}-${half === '上' ? '06-30' : '12-31'}`]
  }],
  ['(20\\d\\d)年', ([year]) => [`${year}年`, `${year}-01-01`, `${year}-12-31`]],
  [`(?:最近|近|过去)(${NUMBER}|半)?个?(天|${WEEK}|月|年)`, ([count, unit], today) => lately(lengthOf(count, unit), today)],
  // "一天多少单" asks for no single day.
  [`(?<!最.的|哪|·)(?!一天|1天|半天)(${NUMBER}|半)(?:个(?=${WEEK}|月)|(?=天|年|${WEEK}))(天|${WEEK}|月|年)`, ([count, unit], today) => lately(lengthOf(count, unit), today)],
  ['(?:这|最近|(?<!提)前|近)几天', (_, today) => lately(7, today)],
  ['(大前|前|昨|今|明|后)(?:天|晚|早|日|儿)', ([which], today) => one(`${which}天`, dayAfter(today, relative[which]))],
  ['([上下])半个?月', ([which], today) => {
    const month = which === '下' && today.slice(8) < '16' ? monthBefore(today) : monthOf(today)
    return which === '上' ? ['上半月', month, dayAfter(month, 14)] : ['下半月', dayAfter(month, 15), endOfMonth(month)]
  }],
  ['(?<!个)月初到(?:现在|今天)|[本这当]个?月', (_, today) => ['本月', monthOf(today), endOfMonth(monthOf(today))]],
  ['(双十二|双12|平安夜)', ([name], today) => one(name, lastOf(name === '平安夜' ? '12-24' : '12-12', today), 'year')],
  ['现在|目前|刚才|这会儿', (_, today) => one('今天', today, 'now')],
  ['上上个?月|前个月|大上个月|再上个?月', (_, today) => { const from = monthBefore(today, 2); return ['上上个月', from, endOfMonth(from)] }],
  ['(?<!一)下个?月', (_, today) => { const from = dayAfter(endOfMonth(monthOf(today)), 1); return ['下个月', from, endOfMonth(from)] }],
  ['上个?月', (_, today) => { const from = monthBefore(today); return ['上个月', from, endOfMonth(from)] }],
  [`(?<!个)${MONTH}月份?`, ([month], today) => { const from = monthNamed(numberOf(month), today); return [`${numberOf(month)}月`, from, endOfMonth(from), 'year'] }],
  ['第([一二三四])季度?', ([number], today) => quarter(numberOf(number), today)],
  ['([上本这])个?季度?', ([which], today) => {
    const number = quarterOf(today) - Number(which === '上')
    return quarter(number || 4, today)
  }],
  ['(前|去|今)年', ([which], today) => {
    const year = yearMeant(which, today)
    return [`${which}年`, `${year}-01-01`, `${year}-12-31`]
  }],
  ['全年|整年|这一年|年底|年终', (_, today) => ['今年', `${yearOf(today)}-01-01`, `${yearOf(today)}-12-31`]],
]
export const dayPatterns = rows.map(([said, days]) => ({ said: new RegExp(said, 'g'), days }))
