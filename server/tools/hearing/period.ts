/** Which days a question is about. */
import { nextFestival } from '../../core/calendar'
import { DAY, dayAfter, dayOf, endOfMonth, isDay, monthBefore, monthOf } from '../../core/town-time'
import { type Again, dayPatterns, yearOf } from './days'

export interface Days { name: string; from: string; to: string }
export interface Period extends Days {
  /** The same words, as somebody means them who asks for what is to come: "周六" is the next one then, "这个月" all that is left of it. */
  ahead: Days
  /** Of "周六" and "周末" the days of the week, 0 is Sunday: beside a longer time they choose among its days. */
  weekdays?: number[]
  /** Where it stands in the sentence. */
  at: number
}

/** How the same words lie ahead. */
function aheadOf({ name, from, to }: Days, again: Again | undefined, today: string): Days {
  const more = Math.round((Date.parse(to) - Date.parse(from)) / DAY)
  if (again === 'lately') return { name: `${name.slice(1)}内`, from: today, to: dayAfter(today, more) }
  if (to >= today || !again) return { name, from, to }
  if (again === 'festival') { const { day } = nextFestival(name, today); return { name, from: day, to: dayAfter(day, more) } }
  if (again === 'week') { const next = dayAfter(from, 7); return { name: name.replace('上个', ''), from: next, to: dayAfter(next, more) } }
  const next = again === 'year' ? `${yearOf(from) + 1}${from.slice(4)}` : `${dayAfter(endOfMonth(monthOf(from)), 1).slice(0, 8)}${from.slice(8)}`
  return { name: again === 'year' ? name : `${Number(next.slice(5, 7))}月${Number(next.slice(8))}日`, from: next, to: dayAfter(next, more) }
}

/** As who speaks of bookings means it: "周六" and "25号" are still to come, "昨天" is not, and "15号" is whichever lies nearer. */
export function toCome({ from, to, ahead, weekdays }: Period, today = dayOf()): Days | undefined {
  const isNearer = ahead.from >= today && Date.parse(ahead.from) - Date.parse(today) <= Date.parse(today) - Date.parse(to)
  return from >= today || weekdays || isNearer && !ahead.name.endsWith('内') ? ahead : undefined
}

const names: Record<string, string> = { 上周: '上上周', 本周: '上周', 上个周末: '上上个周末', 上个月: '上上个月', 本月: '上个月', 昨天: '前天' }

/** The week before a week, the weekend before a weekend, the month before a month. */
function spanBefore({ name, from, to }: Days): Days {
  const days = Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1
  const isMonth = from.endsWith('-01') && days > 27
  const back = days === 1 ? 1 : Math.max(7, days)
  const [begin, end] = isMonth ? [monthBefore(from), endOfMonth(monthBefore(from))] : [dayAfter(from, -back), dayAfter(to, -back)]
  return { name: names[name] ?? (isMonth ? `${Number(begin.slice(5, 7))}月` : `${name}的前${days === 1 ? '一天' : '一段'}`), from: begin, to: end }
}

/** "20号以后" */
const SIDE = /^(?:以后|之后|过后|往后|开始|以前|之前)/

/** "从十一月算起" */
const SINCE = /^(?:以来|算起|开始|起(?!来))/

type Refused = Omit<Period, 'ahead' | 'at'>

const REFUSED = /(?:不是|不算|不要|不含|别算|除了)$/
/** "周末的不算" */
const REFUSED_AFTER = /^的?(?:不算|不计|别算|除外)(?=[ ，,。了啊呀吧]|$)/

/** All days that are named, in their order, those that are left out, and what remains of the sentence. */
export function daysIn(sentence: string, today = dayOf()): { days: Period[]; refused: Refused[]; rest: string } {
  // Up to today goes all that isn't over.
  let rest = sentence.replace(/到(?:今天|现在|目前)为止/, said => TAKEN.repeat(said.length))
  const found: (Period & { at: number; end: number; isNow: boolean; isBefore: boolean })[] = []
  const refused: Refused[] = []
  for (const { said, days } of dayPatterns) {
    rest = rest.replace(said, (whole, ...parts: unknown[]) => {
      const at = parts.findIndex(part => typeof part === 'number')
      const [name, from, to, again, weekdays] = days(parts.slice(0, at) as string[], today)
      if (!isDay(from) || !isDay(to)) return whole
      // "上个月的，不是这个月", "除了周末"
      if (REFUSED.test(rest.slice(0, parts[at] as number)) || REFUSED_AFTER.test(rest.slice((parts[at] as number) + whole.length))) {
        refused.push({ name, from, to, weekdays })
        return TAKEN.repeat(whole.length)
      }
      found.push({ name, from, to, weekdays, ahead: aheadOf({ name, from, to }, again, today), at: parts[at] as number, end: (parts[at] as number) + whole.length, isNow: again === 'now', isBefore: again === 'before' })
      return TAKEN.repeat(whole.length)
    })
  }
  for (const one of found) {
    const [side] = one.from === one.to ? SIDE.exec(rest.slice(one.end)) ?? [] : []
    if (!side) continue
    rest = rest.slice(0, one.end) + TAKEN.repeat(side.length) + rest.slice(one.end + side.length)
    Object.assign(one, side.endsWith('前') ? { name: `${one.name}以前`, from: monthOf(one.from), to: dayAfter(one.from, -1) } : { name: `${one.name}以后`, to: one.name.startsWith('上') ? endOfMonth(one.from) : today })
  }
  for (const one of found) {
    const [since] = one.to < today ? SINCE.exec(rest.slice(one.end)) ?? [] : []
    if (!since) continue
    rest = rest.slice(0, one.end) + TAKEN.repeat(since.length) + rest.slice(one.end + since.length)
    Object.assign(one, { name: `${one.name}以来`, to: today })
  }
  const spans: typeof found = []
  for (const named of found.sort((a, b) => a.at - b.at)) {
    const last = spans.at(-1)
    const next = named.isBefore && last ? { ...named, ...spanBefore(last) } : named
    // "周一到现在" is one span.
    if (last && last.from === next.from && last.to === next.to) continue
    // "上个月拉的人到现在花了多少" names no span.
    const isEnd = last && /^[^，,]{0,2}[到至]$/.test(rest.slice(last.end, next.at)) && last.from <= next.to
    // "今年第二季度" is one, too.
    const isPart = last && !next.weekdays && last.from <= next.from && next.to <= last.to && rest.slice(0, next.at).replace(/的$/, '').endsWith(TAKEN)
    if (isPart) spans[spans.length - 1] = next
    else if (isEnd) spans[spans.length - 1] = { ...last, name: `${last.name}到${next.name}`, to: next.to, weekdays: undefined, ahead: { name: `${last.ahead.name}到${next.ahead.name}`, from: last.ahead.from < next.ahead.to ? last.ahead.from : last.from, to: next.ahead.to } }
    else spans.push(next)
  }
  // "现在还有几单" names no day.
  return { days: spans.filter(({ isNow }) => !isNow).map(({ name, from, to, weekdays, ahead, at }) => ({ name, from, to: to > today && from <= today ? today : to, weekdays, ahead, at })), refused, rest }
}

/** Stands where a time was named, so that nothing moves together that stood apart. */
export const TAKEN = '·'
