/** The hours of a day and its parts, as people speak of them. "下午" means the same for whoever asks. */
import { NUMBER, numberOf } from './numbers'
import { TAKEN } from './period'
import { withoutScore } from './score'

/** In minutes from midnight; a night goes on after it. */
export interface Hours {
  /** 晚上, 三点到五点, 十点以后 */
  name: string
  from: number
  to: number
  /** The moment that is meant where one is enough: whether a shop is open "中午". */
  at: number
  /** The part of the day, where all of it is meant. */
  part?: string
}

interface PartOfDay { name: string; from: number; to: number }

const hour = (hours: number) => hours * 60
export const DAY_END = hour(24)
/** So long a night is still the one that began before midnight. */
const NIGHT_END = hour(29)
const EVENING = hour(17)

/** Each hour lies in one of them. */
export const partsOfDay: PartOfDay[] = [
  { name: '早上', from: hour(5), to: hour(11) }, { name: '中午', from: hour(11), to: hour(14) }, { name: '下午', from: hour(14), to: hour(17) }, { name: '晚上', from: hour(17), to: hour(24) }, { name: '深夜', from: hour(24), to: NIGHT_END },
]

/** How they are called, and the moment that each means. */
const called: [said: string, part: string, at: number][] = [
  ['大半夜|半夜|深夜|凌晨|通宵|零点', '深夜', 0.5], ['[今明昨]早(?!点)|[大一]清?早|清早|清晨', '早上', 6.5], ['早上|早晨|早高峰|早市|早班', '早上', 9], ['上午', '早上', 10],
  ['中午|(?<!包)午饭|午餐|(?<!包)中饭|饭点', '中午', 12], ['(?<![坐待呆玩泡聊睡哭带]一)下午(?!茶)|放学(?:时|那|后|的时候)', '下午', 15], ['[今昨明前当]晚(?!点)|晚上(?!好)|夜里|傍晚|(?<!包)晚饭|晚餐|晚高峰|晚市|(?<!下)[晚夜]班|下班以?后', '晚上', 18.5],
]

const NUMERAL = `(?<!周|星期|礼拜)${NUMBER}`
const MINUTES = '\\d{2}(?!个)|[二三四五]?十[一二三四五六七八九]?(?!个)|零?[一二三四五六七八九]分'
/** "八点", "八点半", "八点一刻", "八点二十分", "8:30", and the eight of "八到十点"; "周五九点" is at nine. */
const clock = (which: 'from' | 'to') =>
  `(?<${which}Hour>${NUMERAL})(?:点(?:钟|整|(?<${which}Quarter>半|一刻|三刻)|(?<${which}Minutes>${MINUTES})分?)?|[:：](?<${which}Digits>\\d{2})|(?=[到至~-]${NUMBER}点))`
const PART = `(?:${called.map(([said]) => said).join('|')}|白天)`
/** "三点左右", "三点多"; "三点多少人" asks how many. */
const ROUGHLY = '(?:(?<about>左右)|多(?![少久长远]))?'
const END = `(?:开门|起|开始)?[到至~-](?:(?<toPart>${PART})?${clock('to')}|(?<open>现在|关门|打烊))`
const TIMES = new RegExp(`(?<fromPart>${PART})?的?${clock('from')}${ROUGHLY}(?:${END}|(?<since>再?(?:以?后|过后|之后))|(?<until>以?前|之前))?`)
const ALONE = new RegExp(PART)
/** "昨天这个时候": as much of that day as there is of this one. Who compares them has both cut. */
const UNTIL_NOW = /(?<=^[^比跟和]*[昨前]天的?)这个?(?:时候|点(?!子))/

/** "便宜一点", "差点" and "有几点" are no time; "一点" is one where something says so. */
const NO_CLOCK = /(?<![上午夜晨十\d到至~-])一点(?!钟|半|整|以|之|前|后|[到至])|[几多有]点/g

interface First { hours: Hours; said: string }

/** All hours that a sentence names, and what is left of it without them. */
export function hoursIn(sentence: string): { all: Hours[]; rest: string } {
  const all: Hours[] = []
  let rest = sentence
  for (let first = firstIn(rest); first; first = firstIn(rest)) {
    const { hours, said } = first
    // "昨天晚上和今天晚上" name the same hours twice.
    if (!all.some(({ name }) => name === hours.name)) all.push(hours)
    const at = clockText(rest).indexOf(said)
    rest = rest.slice(0, at) + TAKEN.repeat(said.length) + rest.slice(at + said.length)
  }
  return { all: all.sort((a, b) => sentence.indexOf(a.name) - sentence.indexOf(b.name)), rest }
}

/** Without what only sounds like an hour. */
const clockText = (text: string) => withoutScore(text).replace(NO_CLOCK, said => TAKEN.repeat(said.length))

function firstIn(sentence: string): First | undefined {
  const text = clockText(sentence)
  const [alone] = ALONE.exec(text) ?? []
  const [sameTime] = UNTIL_NOW.exec(text) ?? []
  if (sameTime) return { hours: untilNow(), said: sameTime }
  const times = TIMES.exec(text)
  if (!times) return alone ? { hours: partCalled(alone), said: alone } : undefined
  const [said] = times
  // "昨晚七点" names its day besides.
  const name = said.replace(/^的/, '').replace(/^[今昨明前当]晚上?/, '晚上').replace(/^[今昨明]早上?/, '早上')
  return { hours: { name, ...spanOf(times.groups!, text, alone) }, said }
}

/** Who asks whether a shop is still open means the evening. */
const LATE = /关门|打烊|[开营]业?到|还(?:在?开|营业)|晚|夜(?!班)|加班(?!到)/
const LATE_AFTER = /还|关|打烊|收[摊工]/

type Groups = Partial<Record<string, string>>

function spanOf(said: Groups, text: string, alone?: string): Pick<Hours, 'from' | 'to' | 'at'> {
  const part = said.fromPart ?? said.toPart ?? alone
  const talk = { isLate: LATE.test(text) || Boolean(said.since) && LATE_AFTER.test(text), isEarly: /早|下夜班/.test(text) }
  const from = minuteOf({ hour: said.fromHour!, quarter: said.fromQuarter, minutes: said.fromMinutes ?? said.fromDigits }, part, talk)
  if (said.until) return { from: 0, to: from, at: from - 30 }
  if (said.open) return { from, to: DAY_END, at: from + 30 }
  // "三点以后" ends with its day, and only "晚上十点以后" goes on after midnight.
  if (said.since) return { from, to: from < EVENING ? DAY_END : NIGHT_END, at: from + 30 }
  if (said.about) return { from: from - 30, to: from + 30, at: from }
  const isExact = said.fromQuarter ?? said.fromMinutes ?? said.fromDigits
  if (!said.toHour) return { from, to: from + (isExact ? 30 : 60), at: from }
  const to = minuteOf({ hour: said.toHour, quarter: said.toQuarter, minutes: said.toMinutes ?? said.toDigits }, said.toPart ?? part, talk)
  if (to > from) return { from, to, at: from }
  // "晚上十一点到一点" goes on after midnight, "十点到两点" after noon.
  const isAfternoon = to + hour(12) > from
  return { from, to: to + (isAfternoon ? hour(12) : DAY_END), at: from }
}

function untilNow(): Hours {
  const time = new Date()
  const now = hour(time.getHours()) + time.getMinutes()
  return { name: '到这个点', from: 0, to: now, at: now }
}

/** All that is no evening. */
const DAYTIME: Hours = { name: '白天', from: hour(6), to: hour(17), at: hour(12) }

function partCalled(said: string): Hours {
  if (said === DAYTIME.name) return DAYTIME
  const [, name, at] = called.find(([words]) => new RegExp(words).test(said))!
  const { from, to } = partsOfDay.find(part => part.name === name)!
  // People are answered in their own word for it.
  return { name: /^(?:上午|凌晨|半夜)$/.test(said) ? said : name, from, to, at: hour(at), part: name }
}

const QUARTERS: Partial<Record<string, number>> = { 半: 30, 一刻: 15, 三刻: 45 }

interface Clock { hour: string; quarter?: string; minutes?: string }
/** What else is said tells which of the two eights of a day is meant. */
interface Talk { isLate: boolean; isEarly: boolean }

function minuteOf({ hour: said, quarter = '', minutes = '零' }: Clock, part: string | undefined, talk: Talk): number {
  const past = QUARTERS[quarter] ?? numberOf(minutes.replace('分', ''))
  const number = numberOf(said)
  return hour(part ? hourIn(partCalled(part), number) : hourAlone(number, talk)) + past
}

/** Who speaks of an earlier hour says that it's in the morning. */
const EARLIEST = 8

function hourAlone(said: number, { isLate, isEarly }: Talk): number {
  const isAfternoon = said < EARLIEST && !isEarly || isLate
  return isAfternoon && said > 0 && said <= 12 ? said + 12 : said
}

/** Of the times at which it is that hour, the one in this part of the day, or next to it: "晚上一点" is after midnight, "中午一点" after noon. */
function hourIn({ from, to }: Hours, said: number): number {
  const away = (time: number) => Math.max(from - hour(time), hour(time) - (to === DAY_END ? NIGHT_END : to), 0)
  return said && [said + 12, said + 24].reduce((best, time) => away(time) < away(best) ? time : best, said)
}
