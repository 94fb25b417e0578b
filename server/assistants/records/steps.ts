/** What a question says of the rows that it means: what is true of them, what there is a limit of, what it leaves out, and who is first. */
import type { Limit } from '../../tools/hearing/limits'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { type Period, TAKEN } from '../../tools/hearing/period'
import type { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { isNoun } from '../../tools/hearing/words'
import { amountIn, nearest } from './measure'
import type { Table, Trait, Value } from './table'
import { lately, type When, whenText } from './when'

/** Each thing that is said narrows them further. */
export interface Step<Row> {
  at: number
  /** 上个月入会, 没用过券, 花了500元以上 */
  what: string
  /** `when` is the time that is compared, where several are. */
  narrow: (rows: Row[], when?: When) => Row[]
  trait?: Trait<Row>
  /** They ask for the opposite of what it is called: "停了吗" of 还能领. */
  isOpposite?: boolean
  isNot?: boolean
  /** Whose they are. */
  isPerson?: boolean
  /** The time that it speaks of. */
  when?: When
  /** It leaves something out. */
  isExcept?: boolean
  /** Of what there is a limit. */
  limited?: Value<Row>
}

/** The first of them, by something that they have. */
export interface Rank<Row> { at: number; isLeast: boolean; count: number; value?: Value<Row>; /** The latest, or the first that there was. */ isOfTime?: boolean; /** "哪款涨得快": by how much more there is than before. */ isChange?: boolean; /** "最大的三笔是谁付的" */ isOfRows?: boolean; /** "第二名": the one that stands there alone. */ place?: number }

const NOT = new RegExp(`(?:(?<!(?<!没)有)没有?|不|未)(?:再|怎么|人|在我这|是(?:店员|员工)?|店员|员工)?${TAKEN}*$`)

const OPPOSITE = /停|关|走|离职|不[干做]/

const clauseOf = (text: string, at: number) => text.slice(0, at).split('，').length

/** "来不来" denies nothing. */
const plainly = (about: string) => about.replace(/(\p{Script=Han})[不没]\1/gu, `$1${TAKEN}${TAKEN}`)

/** All that is true of them, each with its own days; the days that are left belong to the rows, or to what is asked of them. */
export function traitsIn<Row>({ traits = [] }: Table<Row>, said: Said, reading: Reading): { steps: Step<Row>[]; free: Period[] } {
  const { about, days, hours, weekdays, wants } = said
  const found: { trait: Trait<Row>; at: number; end: number; isNot: boolean; isOpposite: boolean }[] = []
  const plain = plainly(about)
  for (const trait of traits) {
    for (let match = reading.take(trait.said); match; match = reading.take(trait.said)) {
      const [at, end] = [match.index, match.index + match[0].length]
      const isOpposite = OPPOSITE.test(match[0]) && !OPPOSITE.test(trait.called)
      // "停用的员工" are those of whom it isn't so, "没停用的" those of whom it is.
      const isNot = (/[没未]/.test(plain.slice(at, end)) || NOT.test(plain.slice(0, at))) !== isOpposite
      found.push({ trait, at, end, isNot, isOpposite })
    }
  }
  // "这个月办的比上个月多吗" asks twice of the same.
  const isTwice = days.length > 1 && wants.comparison && found.length === 1
  const timed = found.filter(({ trait }) => trait.during && !isTwice).sort((a, b) => a.at - b.at)
  // A time belongs to what comes after it: "上个月来过、这个月没来".
  const near = (day: Period) => timed.filter(one => clauseOf(about, one.at) === clauseOf(about, day.at))
  const ownerOf = (day: Period) => near(day).find(({ end }) => end > day.at) ?? near(day).at(-1)
  const steps = found.map(one => {
    const { trait, at, isNot, isOpposite } = one
    const own = days.find(day => ownerOf(day) === one) ?? (trait.isThen ? days.at(0) : undefined)
    const when: When | undefined = own ? { ...trait.isAhead ? own.ahead : { name: own.name, from: own.from, to: own.to }, hours, weekdays } : trait.usual
    const called = isNot ? trait.not ?? `没${trait.called.replace('了', '')}` : trait.called
    return { at, trait, limited: trait.shows, isNot, isOpposite, when, what: `${when ? whenText(when) : ''}${called}`, narrow: (rows: Row[], other?: When) => { const is = trait.during?.(isTwice ? other : when) ?? trait.is!; return rows.filter(row => is(row) !== isNot) } }
  })
  // "卖卡卖了多少" says it once, with its day where it has one; "能不能登录，我记得停了" asks once.
  const isAgain = (one: typeof steps[number], index: number) => steps.some((other, place) => other.trait === one.trait && (other.isNot === one.isNot || one.isOpposite && !other.isOpposite) && (one.when ? other.what === one.what && place < index : other.when !== undefined || place < index))
  return { steps: steps.filter((one, index) => !isAgain(one, index)).sort((a, b) => a.at - b.at), free: days.filter(day => !ownerOf(day)) }
}

const isEnough = (value: number, { number, upTo = Infinity, isBelow, isIncluded }: Limit): boolean =>
  isIncluded && value === number || (isBelow ? value < number : value > number && value <= upTo)

export const isWithinLimit = (value: number, limit: Limit, unit: string) => isEnough(value / (unit.startsWith('元') ? 100 : 1), limit)

export function limitText({ number, upTo, isBelow, isIncluded }: Limit, unit: string): string {
  if (upTo) return `${number}到${upTo}${unit}`
  return isIncluded ? `${number}${unit}以${isBelow ? '下' : '上'}` : `${isBelow ? '不到' : '超过'}${number}${unit}`
}

/** "消费过一千块以上", "库存不到二十" */
export function limitsIn<Row>({ values = [] }: Table<Row>, { about, limits }: Said, reading: Reading): { limit: Limit; value?: Value<Row> }[] {
  return limits.map(limit => {
    const unit = limit.isTimes ? '次' : limit.unit
    const counted = values.filter(value => !unit || value.unit.includes(unit))
    const near = nearest(counted, about, limit.at, limit.end)
    const value = near ?? (unit ? counted.at(0) : undefined)
    if (value) reading.mark(limit.at, limit.end)
    if (near) reading.cover(near.said)
    // Of "消费过一千块以上" nothing is left that says that they bought something.
    const [said] = near ? Array.from(about.slice(0, limit.at).matchAll(new RegExp(`(?:${near.said.source})[过了满有]*$`, 'g'))) : []
    if (said) reading.mark(said.index, limit.at)
    return { limit, value }
  })
}

export function limitedBy<Row>(limit: Limit, value: Value<Row>, when?: When): Step<Row> {
  return { at: limit.at, limited: value, what: `${value.isPlain ? '' : value.called}${limitText(limit, value.unit[0])}`, narrow: (rows, other = when) => { const of = amountIn(value, other); return rows.filter(row => isWithinLimit(of(row), limit, value.unit)) } }
}

const REPEATED = new RegExp(`[了过办买领有来](${NUMBER})([张笔单次])(?!以)`)
/** "办了两张卡的": who has several of them. */
export function repeated<Row>({ who, unit, values = [] }: Table<Row>, { about, limits, wants }: Said): Limit[] {
  const found = who && !limits.length && (wants.people || wants.names || wants.yesNo) ? REPEATED.exec(about) : undefined
  const number = numberOf(found?.[1] ?? '零')
  const isKnown = found && (unit.includes(found[2]) || values.some(value => value.unit.includes(found[2])))
  return isKnown && number > 1 ? [{ number, isBelow: false, isIncluded: true, isTimes: false, unit: found[2], at: found.index + 1, end: found.index + found[0].length }] : limits
}

const HOW = '便宜|受欢迎|冷清|[多少好差久早晚勤高低大小贵惨淡火忙闲空旺]'
const RANK = new RegExp([
  `前(${NUMBER})[名位个款样张天种]?`, `最(?!近|后|新消息|好[是能有在别不]|多[能可只让给])(${HOW}|\\p{Script=Han})(?:没来|没露面)?(?:的?是?[那这前哪]?(${NUMBER})[个位名款样张种天笔])?`,
  // "哪个花得多些"
  `(?<=(?:谁|哪一?[个位款张种样天边])[^，最]{0,12})(${HOW})(?=[些点一]|$|[，呢啊])`, '卖了?(?:些|点)?(?:什么|啥)', '(?<=哪[^，]{0,8})(?:卖不[动出]去?|滞销)',
].join('|'), 'u')
const LEAST = /[没少低差惨淡小近晚新闲空冷慢]|便宜/

const CHANGE = /(?:谁|哪)[^，]*?(?:涨得|越来越[^，]|上升|势头|[上下]滑|跌得|掉得|变[多少])[^，]{0,2}|(?:谁|哪)[^，]{0,8}比(?:以前|之前|原来)[^，]{0,4}[多少]/
const FALLS = /滑|跌|掉|[差少]|不/
const LATEST = /最近的(?=\p{Script=Han}{1,4}(?:是|说|谁|写))|(?:最近|最后|最新|刚才?|上)(?:的?[那这])?(?:[一1][个位]|([\d一两二三四五六七八九十]+)[笔单张条次回封])|上[次回]|最新的?|最后来?的?是?(?=谁|哪)|刚才|刚刚/u
const EARLIEST = /第一[个笔单位张条次]|最早的?|头一[个笔单位]/

const NEAREST = /最近的|哪[^，]{0,3}近/

/** "第二次" and "第二杯" are no places. */
const PLACE = new RegExp(`第(${NUMBER})(?:[名位](?!客)|(?=[多好贵呢]|$))`)

/** "最多的五个", "前三名", "哪个花得多" */
export function ranksIn<Row>({ values = [], at, unit }: Table<Row>, { about, wants: { last: isLast } }: Said, reading: Reading): Rank<Row>[] {
  const ranks: Rank<Row>[] = []
  const change = values.some(({ during }) => during) && !at ? reading.take(CHANGE) : undefined
  if (change) return [{ at: change.index, isLeast: FALLS.test(change[0]), count: 3, isChange: true, value: nearest(values.filter(({ during }) => during), about, 0, about.length) ?? values.find(({ during }) => during) }]
  if (at && isLast && !LATEST.test(about)) ranks.push({ at: 0, isLeast: false, count: 1, isOfTime: true })
  for (const [said, isLeast] of at ? [[LATEST, false], [EARLIEST, true]] as const : []) {
    const match = reading.take(said)
    if (match) ranks.push({ at: match.index, isLeast, count: numberOf(match[1] ?? '一') || 1, isOfTime: true })
  }
  // Else "最近" is a time.
  const distance = values.find(({ least }) => least === '最近')
  const nearestOne = distance && reading.take(NEAREST)
  if (nearestOne) ranks.push({ at: nearestOne.index, isLeast: true, count: 1, value: distance })
  const place = reading.take(PLACE)
  if (place) ranks.push({ at: place.index, isLeast: false, count: 1, place: numberOf(place[1]), value: nearest(values, about, place.index, place.index + place[0].length) })
  for (let match = reading.take(RANK); match; match = reading.take(RANK)) {
    const [words, top, how, several, which] = match
    const value = values.find(({ said }) => said.test(words)) ?? nearest(values, about, match.index, match.index + words.length)
    const word = how ?? which ?? (/不|滞/.test(words) ? '少' : '')
    const isLeast = value?.least.includes(word) && !value.most.includes(word) || LEAST.test(word) && !value?.most.includes(word)
    // "最不划算" says of nothing that they have how much.
    if (!value && how && !new RegExp(HOW).test(how)) continue
    // "充值最多" says more than that they did it.
    if (value) for (const said of about.slice(0, match.index).matchAll(new RegExp(`(?:${value.said.source})[^，]{0,2}$`, 'g'))) reading.mark(said.index, match.index)
    ranks.push({ at: match.index, isLeast: word !== '' && isLeast, count: /卖了?(?:些|点)?(?:什么|啥)/.test(words) ? 3 : numberOf(top ?? several ?? '一') || 1, value, isOfRows: /[笔单张次条]$/.test(words) && unit.includes(words.slice(-1)) })
  }
  return ranks
}

/** Those that have most of it, or least. */
export function first<Row>(rows: Row[], { isLeast, count, value, isOfTime, place }: Rank<Row>, when?: When): Row[] {
  if (isOfTime || !value) return isLeast ? rows.slice(-count) : rows.slice(0, count)
  const of = amountIn(value, when)
  const sorted = rows.map(row => ({ row, has: of(row) })).filter(({ has }) => !Number.isNaN(has)).sort((a, b) => (b.has - a.has) * (isLeast ? -1 : 1))
  if (place) return sorted.slice(place - 1, place).map(({ row }) => row)
  const last = sorted.at(count - 1)
  // Who has as much as the last of them belongs to them.
  return sorted.filter(({ has }, index) => index < count || has === last?.has).map(({ row }) => row)
}

/** Of what was written longer ago nobody knows the words. */
const LATELY = 90

/** What else they name is looked for in what stands written: "提到雨伞的". */
export function writtenIn<Row>({ text, rows, said, usual = lately(LATELY) }: Table<Row>, reading: Reading, isMeant: boolean): Step<Row>[] {
  const left = text && (isMeant || said.test(reading.text)) ? reading.left().filter(word => (word.length > 1 || isNoun(word)) && !/时候|东西|情况/.test(word)) : []
  const all = left.length ? rows(usual.from < lately(LATELY).from || usual.name === '' ? usual : lately(LATELY)) : []
  return left.filter(word => all.some(row => text!(row).includes(word))).map(word => {
    reading.cover(new RegExp(word))
    return { at: reading.text.indexOf(word), what: `说到“${word}”`, narrow: some => some.filter(row => text!(row).includes(word)) }
  })
}

/** "除了小满", "不算卖卡的": a trait, rows that they name, or words that stand in them. */
export function leftOut<Row>(table: Table<Row>, words: string): Step<Row> | undefined {
  const { traits = [], named, call, text, who, people } = table
  const trait = traits.find(({ said }) => said.test(words))
  const isOut = trait?.is ?? trait?.during?.()
  const rows = isOut ? [] : named?.(words).flatMap(one => one.rows) ?? []
  if (isOut || rows.length) {
    const isMeant = isOut ?? ((row: Row) => rows.some(other => other === row || call(other) === call(row)))
    return { at: -1, isExcept: true, what: isOut ? trait!.not ?? `不是${trait!.called}` : `除了${rows.map(call).join('和')}`, narrow: all => all.filter(row => !isMeant(row)) }
  }
  if (!table.at && !text && !people) return undefined
  // "除了豆豆那杯珍珠奶茶", "除了搬家和推拿"
  const all = words.replace(/了$/, '').split(/[和跟与、]/)
  const theirs = all.flatMap(word => people?.(word).filter(({ called }) => called === word).flatMap(({ rows }) => rows) ?? [])
  const said = all.map(one => one.split(/[那这][个杯份次单笔条张款位]?|的/).filter(part => part.length > 1)).filter(parts => parts.length)
  const isSaid = (row: Row) => who !== undefined && theirs.includes(who(row)) || said.some(parts => parts.every(part => `${call(row)}${text?.(row) ?? ''}`.includes(part)))
  return { at: -1, isExcept: true, what: `除了${words}`, narrow: some => some.filter(row => !isSaid(row)) }
}
