/** Which days a question is about. */
import { DAY, dayAfter, dayOf, endOfMonth, isDay, monthBefore, monthOf } from '../../core/town-time'
import { dayPatterns } from './days'
import { festivalDay } from './days/festivals'
import { type Again, yearOf } from './days/found'

export interface Days { name: string; from: string; to: string }
export interface Period extends Days {
  /** The same words, as somebody means them who asks for what is to come: "周六" is the next one then, "这个月" all that is left of it. */
  ahead: Days
  /** Of "周六" and "周末" the days of the week, 0 is Sunday: beside a longer time they choose among its days. */
  weekdays?: number[]
  /** Where it stands in the sentence. */
  at: number
}

/** Stands where a time was named, so that nothing moves together that stood apart. */
export const TAKEN = '·'
const taken = (text: string, from: number, to: number) => text.slice(0, from) + TAKEN.repeat(to - from) + text.slice(to)

const moreThanOne = ({ from, to }: Pick<Days, 'from' | 'to'>) => Math.round((Date.parse(to) - Date.parse(from)) / DAY)

/** The same day of a later month, which may not have it. */
const monthsLater = (day: string, months: number): string => months ? monthsLater(`${dayAfter(endOfMonth(monthOf(day)), 1).slice(0, 8)}${day.slice(8)}`, months - 1) : day

/** "31号" comes again in the next month that has one. */
function nextMonthly({ from, to }: Pick<Days, 'from' | 'to'>, today: string): [from: string, to: string] {
  const all = [1, 2, 3].map((months): [string, string] => [monthsLater(from, months), monthsLater(to, months)])
  return all.find(([first, last]) => isDay(first) && isDay(last) && last >= today) ?? all[0]
}

/** How the same words lie ahead. */
function aheadOf({ name, from, to }: Days, again: Again | undefined, today: string): Days {
  const more = moreThanOne({ from, to })
  const beginning = (next: string, called = name): Days => ({ name: called, from: next, to: dayAfter(next, more) })
  if (again === 'lately') return beginning(today, `${name.slice(1)}内`)
  if (to >= today || !again) return { name, from, to }
  if (again === 'festival') return beginning(festivalDay(name, today, true))
  if (again === 'week') return beginning(dayAfter(from, 7), name.replace('上个', ''))
  if (again === 'year') return beginning(`${yearOf(from) + 1}${from.slice(4)}`)
  const [first, last] = nextMonthly({ from, to }, today)
  return { name: name.replace(/^\d+月/, `${Number(first.slice(5, 7))}月`), from: first, to: last }
}

/** As who speaks of bookings means it: "周六" and "25号" are still to come, "昨天" is not, and "15号" is whichever lies nearer. */
export function toCome({ from, to, ahead, weekdays }: Period, today = dayOf()): Days | undefined {
  const isNearer = ahead.from >= today && Date.parse(ahead.from) - Date.parse(today) <= Date.parse(today) - Date.parse(to)
  return from >= today || weekdays || isNearer && !ahead.name.endsWith('内') ? ahead : undefined
}

const names: Record<string, string> = { 上周: '上上周', 本周: '上周', 上个周末: '上上个周末', 上个月: '上上个月', 本月: '上个月', 昨天: '前天' }

/** The day before a day or a festival, the week before a week, the month before a month. */
function spanBefore({ name, from, to }: Days, length: number): Days {
  const days = moreThanOne({ from, to }) + 1
  if (days < length || length === 1) return { name: names[name] ?? `${name}的前${length === 1 ? '一天' : '一周'}`, from: dayAfter(from, -length), to: dayAfter(from, -1) }
  const isMonth = from.endsWith('-01') && days > 27
  const back = Math.max(7, days)
  const [begin, end] = isMonth ? [monthBefore(from), endOfMonth(monthBefore(from))] : [dayAfter(from, -back), dayAfter(to, -back)]
  return { name: names[name] ?? (isMonth ? `${Number(begin.slice(5, 7))}月` : name.startsWith('近') ? name.replace('近', '再往前') : `${name}的前一段`), from: begin, to: end }
}

type Refused = Omit<Period, 'ahead' | 'at'>
interface Named extends Period { end: number; isNow: boolean; isBefore: boolean }
/** What is found so far, and what remains of the sentence. */
interface Read { found: Named[]; refused: Refused[]; rest: string }

/** "上个月的，不是这个月", "除了周末"; "是不是今天" leaves out nothing. */
const REFUSED = /(?:(?<!是)不是|(?<!算)不算|(?<!要)不要|不含|别算|除了)$/
/** "周末的不算" */
const REFUSED_AFTER = /^的?(?:不算|不计|别算|除外|不用[管算])(?=[ ，,。了啊呀吧]|$)/

function findDays(sentence: string, today: string): Read {
  // Up to today goes all that isn't over.
  const read: Read = { found: [], refused: [], rest: sentence.replace(/到(?:今天|现在|目前)为止/, said => TAKEN.repeat(said.length)) }
  for (const { said, days } of dayPatterns) {
    read.rest = read.rest.replace(said, (whole, ...parts: unknown[]) => {
      const place = parts.findIndex(part => typeof part === 'number')
      const [at, end] = [parts[place] as number, (parts[place] as number) + whole.length]
      const [name, from, to, again, weekdays] = days(parts.slice(0, place) as string[], today)
      if (!isDay(from) || !isDay(to)) return whole
      const isRefused = REFUSED.test(read.rest.slice(0, at)) || REFUSED_AFTER.test(read.rest.slice(end))
      if (isRefused) read.refused.push({ name, from, to, weekdays })
      else read.found.push({ name, from, to, weekdays, ahead: aheadOf({ name, from, to }, again, today), at, end, isNow: again === 'now', isBefore: again === 'before' })
      return TAKEN.repeat(whole.length)
    })
  }
  read.found.sort((one, other) => one.at - other.at)
  return read
}

/** "12月以来"; "20号以后", "国庆过后", "从11月开始"; "10号之前" */
const SIDE = /^(?:(以来|算起|至今)|((?:以|之|过|往)后|开始|起(?!码))|以前|之前)/
/** So far ahead nothing is planned. */
const YEAR = 365

type Sided = Days & Pick<Period, 'ahead'>

/** From a day on: up to today, or what is still planned. */
function onwards({ name, from, ahead }: Sided, word: string, today: string): Sided {
  // "上个月15号以后" ends with that month.
  const to = from > today ? dayAfter(from, YEAR) : name.startsWith('上个月') && word === '以后' ? endOfMonth(from) : today
  return { name: name + word, from, to, ahead: { name: ahead.name + word, from: ahead.from, to: dayAfter(ahead.from, YEAR) } }
}

function before({ name, from, ahead }: Sided, today: string): Sided {
  const past = { name: `${name}以前`, from: monthOf(from), to: dayAfter(from, -1) }
  return { ...past, ahead: ahead.from > today ? { name: `${ahead.name}以前`, from: today, to: dayAfter(ahead.from, -1) } : past }
}

/** What stands behind a time may open it to one side. */
function openSides(read: Read, today: string) {
  for (const one of read.found) {
    const [said, since, later] = SIDE.exec(read.rest.slice(one.end)) ?? []
    const isSince = since || later && /[从自打]$/.test(read.rest.slice(0, one.at))
    // A holiday is over then; "三天以后" is no time that was.
    const isAfterAll = !isSince && one.from !== one.to
    if (!said || isAfterAll && (!later?.endsWith('后') || one.to >= today)) continue
    read.rest = taken(read.rest, one.end, one.end + said.length)
    const begun = isAfterAll ? { ...one, from: dayAfter(one.to, 1) } : one
    Object.assign(one, isSince || later ? onwards(begun, isSince ? '以来' : '以后', today) : before(one, today))
  }
}

/** "上个月同期", "去年这个时候": as much of it as there is of the present one. */
const SAME_TIME = /^的?(?:同期|同一?个?时[候间期]|这个?时候)/

function cutToSameTime(read: Read, today: string) {
  for (const one of read.found) {
    const [said] = SAME_TIME.exec(read.rest.slice(one.end)) ?? []
    // Of a single day the hours are cut.
    if (!said || one.from > today || one.from === one.to) continue
    read.rest = taken(read.rest, one.end, one.end + said.length)
    const other = read.found.find(other => other !== one)
    const isYear = moreThanOne(one) > 300
    // Who compares two months has them cut to the same length anyway.
    if (other && !(isYear && moreThanOne(other) < 300)) continue
    const present = other ?? { from: isYear ? monthOf(today) : dayAfter(one.from, moreThanOne(one) + 1), to: today }
    const back = (day: string) => isYear ? `${yearOf(one.from)}${day.slice(4)}` : dayAfter(one.from, moreThanOne({ from: present.from, to: day }))
    Object.assign(one, { name: `${one.name}同期`, from: back(present.from), to: back(present.to < today ? present.to : today) })
  }
}

/** "周一到现在" is one span, and so is "25号到1月3号", which is still to come. */
function spanOf(last: Named, next: Named, rest: string): Named | undefined {
  // "上个月拉的人到现在花了多少" names no span.
  if (!/^[^，,]{0,2}[到至]$/.test(rest.slice(last.end, next.at))) return undefined
  const name = `${last.name}到${next.name}`
  const ahead = { name: `${last.ahead.name}到${next.ahead.name}`, from: last.ahead.from < next.ahead.to ? last.ahead.from : last.from, to: next.ahead.to }
  if (last.from <= next.to) return { ...last, name, to: next.to, weekdays: undefined, ahead }
  return last.ahead.from <= next.ahead.to ? { ...last, ...ahead, weekdays: undefined, ahead } : undefined
}

function spansOf({ found, rest }: Read): Named[] {
  const spans: Named[] = []
  for (const named of found) {
    const last = spans.at(-1)
    const length = moreThanOne(named) + 1
    const next = named.isBefore && last ? { ...named, ...spanBefore(last, length), ahead: spanBefore(last.ahead, length) } : named
    if (last && last.from === next.from && last.to === next.to) continue
    const span = last && spanOf(last, next, rest)
    // "今年第二季度" is one, too, and so is "圣诞前一天".
    const isClose = rest.slice(0, next.at).replace(/的$/, '').endsWith(TAKEN)
    const isPart = last && !next.weekdays && isClose && (last.from <= next.from && next.to <= last.to || next.isBefore)
    if (isPart || span) spans.pop()
    spans.push(isPart ? next : span ?? next)
  }
  return spans
}

/** All days that are named, in their order, those that are left out, and what remains of the sentence. */
export function daysIn(sentence: string, today = dayOf()): { days: Period[]; refused: Refused[]; rest: string } {
  const read = findDays(sentence, today)
  openSides(read, today)
  cutToSameTime(read, today)
  // "现在还有几单" names no day.
  const spans = spansOf(read).filter(({ isNow }) => !isNow)
  const days = spans.map(({ name, from, to, weekdays, ahead, at }) => ({ name, from, to: to > today && from <= today ? today : to, weekdays, ahead, at }))
  return { days, refused: read.refused, rest: read.rest }
}
