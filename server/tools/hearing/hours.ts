/** The hours of a day and its parts, as people speak of them. "下午" means the same for whoever asks. */
import { NUMBER, numberOf } from './numbers'
import { TAKEN } from './period'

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
  ['中午|午饭|午餐|中饭|饭点', '中午', 12], ['下午(?!茶)|放学(?:时|那|后|的时候)', '下午', 15], ['[今昨明前当]晚(?!点)|晚上(?!好)|夜里|傍晚|晚饭|晚餐|晚高峰|晚市|[晚夜]班', '晚上', 18.5],
]

/** "四点五分" on a scale of five: no clock has such a minute without 零. */
const SCORE = /[1-5一二三四五]点[\d一二三四五六七八九](?![\d十点])(?=分|星|以上|以下|$|[^\p{Script=Han}])|(?<=(?:评分|打分|评价)[^ ]{0,5})[1-5一二三四五]点[\d一二三四五六七八九](?![\d十点])/u
const CLOCK = `(${NUMBER})(?:点(?:钟|整|(半)|(一刻|三刻)|(\\d{2}(?!个)|[二三四五]?十[一二三四五六七八九]?(?!个)|零?[一二三四五六七八九]分|过[一二三四五]分)分?)?|[:：](\\d{2})|(?=[到至~-]${NUMBER}点))`
const SINCE = '再?(?:以?后|过后|之后)'
const UNTIL = '(?:以?前|之前)'
const PART = `(?:${called.map(([said]) => said).join('|')}|白天)`
const TIMES = new RegExp(`(${PART})?的?${CLOCK}(?:(?:开门|起|开始)?[到至~-](?:(${PART})?${CLOCK}|(现在|关门|打烊))|(${SINCE})|(${UNTIL}))?`)
const ALONE = new RegExp(PART)

/** "便宜一点", "差点" and "有几点" are no time; "一点" is one where something says so. */
const NO_CLOCK = /(?<![上午夜晨十\d到至~-])一点(?!钟|半|整|以|之|前|后|[到至])|[几多有]点/g

/** All hours that a sentence names, what is left of it without them, and a score, which sounds like one. */
export function hoursIn(sentence: string): { all: Hours[]; rest: string; score?: number } {
  const all: Hours[] = []
  const first = firstIn(sentence)
  let { hours, rest } = first
  while (hours) {
    // "昨天晚上和今天晚上" name the same hours twice.
    const { name } = hours
    if (!all.some(known => known.name === name)) all.push(hours);
    ({ hours, rest } = firstIn(rest))
  }
  return { all: all.sort((a, b) => sentence.indexOf(a.name) - sentence.indexOf(b.name)), rest, score: first.score }
}

function firstIn(sentence: string): { hours?: Hours; rest: string; score?: number } {
  const scored = SCORE.exec(sentence)?.[0]
  const text = sentence.replace(SCORE, said => TAKEN.repeat(said.length)).replace(NO_CLOCK, said => TAKEN.repeat(said.length))
  const score = scored ? Number(scored.split('点').map(numberOf).join('.')) : undefined
  const without = (said: string) => sentence.slice(0, text.indexOf(said)) + TAKEN.repeat(said.length) + sentence.slice(text.indexOf(said) + said.length)
  const [said, begins, clock, half, quarter, minutes, digits, ends, endClock, endHalf, endQuarter, endMinutes, endDigits, open, since, until] = TIMES.exec(text) ?? []
  if (!said) {
    const alone = ALONE.exec(text)?.[0]
    return { hours: alone ? partCalled(alone) : undefined, rest: alone ? without(alone) : sentence, score }
  }
  const part = begins ?? ends ?? ALONE.exec(text)?.[0]
  const isLate = /还|关|打烊|收[摊工]/.test(text) && Boolean(since) || /关门|打烊|[开营]业?到|还(?:在?开|营业)|晚|夜|加班/.test(text)
  const isEarly = text.includes('早')
  const from = minuteOf([clock, half, quarter, minutes ?? digits], part, isLate, isEarly)
  // "昨晚七点" names its day besides.
  const name = said.replace(/^的/, '').replace(/^[今昨明前当]晚上?/, '晚上').replace(/^[今昨明]早上?/, '早上')
  const rest = without(said)
  if (until) return { hours: { name, from: 0, to: from, at: from - 30 }, rest, score }
  // "三点以后" ends with its day, and only "晚上十点以后" goes on after midnight.
  if (since ?? open) return { hours: { name, from, to: open || from < EVENING ? DAY_END : NIGHT_END, at: from + 30 }, rest, score }
  if (!endClock) return { hours: { name, from, to: half ?? quarter ?? minutes ?? digits ? from + 30 : from + 60, at: from }, rest, score }
  const to = minuteOf([endClock, endHalf, endQuarter, endMinutes ?? endDigits], ends ?? part, isLate, isEarly)
  // "晚上十一点到一点" goes on after midnight, "十点到两点" after noon.
  return { hours: { name, from, to: to > from ? to : to + (to + hour(12) > from ? hour(12) : DAY_END), at: from }, rest, score }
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

function minuteOf([clock, half, quarter, minutes]: (string | undefined)[], part: string | undefined, isLate: boolean, isEarly: boolean): number {
  const past = QUARTERS[half ?? quarter ?? ''] ?? numberOf(minutes?.replace(/[过分]/g, '') ?? '零')
  return hour(hourOfDay(numberOf(clock!), part ? partCalled(part).at : undefined, isLate, isEarly)) + past
}

/** Who speaks of an earlier hour says that it's in the morning. */
const EARLIEST = 8

/** "晚上一点" is after midnight, "晚上八点" before it, and "中午一点" after noon. */
function hourOfDay(said: number, partAt: number | undefined, isLate: boolean, isEarly: boolean): number {
  if (said > 12 || said === 0) return said
  const at = partAt === undefined ? undefined : partAt / 60
  if (at === undefined) return said < EARLIEST && !isEarly || isLate ? said + 12 : said
  if (at === 0.5) return said === 12 ? 24 : said < 9 ? said + 24 : said + 12
  if (at === 18.5) return said === 12 ? 24 : said < 5 ? said + 24 : said + 12
  if (at === 12) return said > 9 ? said : said + 12
  return at < 12 || said === 12 ? said : said + 12
}

/** Whether a moment of some day lies in these hours. */
export const isWithin = (minute: number, { from, to }: Pick<Hours, 'from' | 'to'>): boolean => minute >= from && minute < to || minute + DAY_END < to
