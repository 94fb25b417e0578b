/**
 * One engine for the shop's records: it counts, names and compares rows under all that was said of days, hours, amounts and people.
 * A record is a small table: which rows there are, when each was, whose it is, what narrows them, and how they are called.
 */
import { dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import type { Days } from '../../../tools/hearing/period'
import { limitText } from '../../../tools/hearing/said'
import { money } from '../ability'
import { type Asked, daysMeant, isAhead, isMeant, notYet, onlyDays, type Usual, whenText } from '../question'
import { dayWithWeekday, nowBeside } from '../takings/days'
import { thereIs } from '../yes-no'

/**
 * Turns dated records into sentences, with each kind of record supplied as a Rows table of wording
 * and functions. tellRows first settles the days: several spans go to compare, a span still ahead
 * gets notYet, and a single one is narrowed by rowsMeant and put into words by tellFound.
 * tellFound is a chain of early returns, so its order decides which wish in a question wins.
 * Groups of people, months, days or things are all made by countBy and then worded by tellPeople
 * or tellBest. Nothing is kept between calls; the question travels along as asked.
 */
export interface Person { id?: number | null; name: string }

/** What a question may narrow them to. */
export interface Kind<Row> {
  said: RegExp
  /** 用掉的券 */
  what: string
  /** 用了券, said of people */
  did: string
  is: (row: Row, asked: Asked) => boolean
}

export interface Rows<Row> {
  /** 张 */
  unit: string
  /** 领走的券 */
  what: string
  /** 领了券 */
  did: string
  usual: Usual
  /** All of these days, the latest first. */
  all: (asked: Asked, days: Days) => Row[]
  /** When it was; a day alone tells no hour, and the answer says so. */
  at: (row: Row) => string
  /** Whose it is; two of one name are two. */
  who: (row: Row, asked: Asked) => Person
  /** In fen, where it has a price. */
  worth?: (row: Row) => number
  /**
   * Tried in order, and the first whose pattern fits is taken, so a question that mentions two
   * kinds is narrowed to the earlier one.
   */
  kinds?: Kind<Row>[]
  /** What it was for: "一般都是哪一款". */
  things?: (row: Row) => string[]
  /** One of them in words: few are listed. */
  one?: (row: Row, asked: Asked) => string
  /** What is said where nobody asks for anything in particular; else they are counted. */
  tell?: (found: Row[], asked: Asked, when: string) => string
}

const FEW = 4
const MANY = 10
const TOP = 3

/**
 * Cuts off after most entries and adds 等, so a shortened list can be told from a full one.
 */
export const listed = (all: string[], most = MANY): string => `${all.slice(0, most).join('、')}${all.length > most ? '等' : ''}`

const chosen = <Row>(rows: Rows<Row>, { said: { about } }: Asked): Kind<Row> | undefined => rows.kinds?.find(({ said }) => said.test(about))

/** Those that are meant. */
export function rowsMeant<Row>(rows: Rows<Row>, asked: Asked, days: Days): Row[] {
  const { said: { limit, without }, member } = asked
  const kind = chosen(rows, asked)
  // Limits are spoken in yuan and worth is in fen, hence the 100. "Below 30" keeps less than 3000
  // fen; 20 to 30 keeps 2000 to 3000 with both ends; without an upper end there is no ceiling.
  const isEnough = (worth: number) => !limit || (limit.isBelow ? worth < limit.number * 100 : worth >= limit.number * 100 && worth <= (limit.upTo ?? Infinity) * 100)
  // In "除了小满" the member recognised is the very one to leave out. Were the name kept as a filter,
  // isHim would demand and refuse it at once, and no row would pass.
  const named = isLeftOut(without, member?.called ?? '') ? undefined : member?.called
  const isHim = (name: string) => !isLeftOut(without, name) && (!named || name.includes(named))
  // A limit in times is passed over here, since one row can't tell how often somebody came;
  // tellFound applies it to the grouped people.
  return timely(rows, asked, days).filter(row =>
    (!kind || kind.is(row, asked)) && (!rows.worth || limit?.isTimes || isEnough(rows.worth(row))) && isHim(rows.who(row, asked).name))
}

/** "除了小满", "除了豆豆那杯珍珠奶茶" */
export const isLeftOut = (without: string | undefined, name: string): boolean =>
  without !== undefined && without.length > 1 && without.replace(/了$/, '').split(/[和跟与、]/).some(one => one.length > 1 && one.split(/[那这][个杯份次单笔条张款位]?|的/).filter(Boolean).every(part => name.includes(part)))

const monthText = (day: string) => `${Number(day.slice(5, 7))}月`

/**
 * A bare day of year, month and day has ten characters; anything longer carries a time.
 */
const knowsHours = (time: string) => time.length > 10
/**
 * Rows without an hour are kept even when hours are asked for, because they can't be judged;
 * tellRows then says that just the days were counted.
 */
const timely = <Row>(rows: Rows<Row>, asked: Asked, days: Days): Row[] => rows.all(asked, days).filter(row => !knowsHours(rows.at(row)) || isMeant(asked, rows.at(row)))

export function tellRows<Row>(rows: Rows<Row>, asked: Asked): string {
  const { said: { days: named, hours, wants } } = asked
  // One named span in a comparison gets its counterpart from nowBeside, so compare has two to
  // count. A question for the most or least is left as it is.
  const spans = named.length === 1 && wants.comparison && !wants.best ? [nowBeside(named[0]), named[0]] : named
  if (spans.length > 1) return compare(rows, asked, spans)
  const days = daysMeant(asked, rows.usual)
  if (isAhead(days)) return notYet(days)
  const found = rowsMeant(rows, asked, days)
  const isDeaf = hours && found.length && !knowsHours(rows.at(found[0]))
  // The hours are taken out of the question so that the wording doesn't claim them, while the rows
  // already found are used again.
  return isDeaf ? `${onlyDays(asked)}${tellFound(rows, asked.but({ hours: undefined }), days, found)}` : tellFound(rows, asked, days, found)
}

function tellFound<Row>(rows: Rows<Row>, asked: Asked, days: Days, found: Row[]): string {
  const { said: { about, wants, limit } } = asked
  // Falls back on the table itself, which has the same what and did; the later test against rows
  // tells whether a kind was chosen.
  const called = chosen(rows, asked) ?? rows
  const beyond = limit && !limit.isTimes && rows.worth ? limitText(limit) : ''
  const [what, did] = [`${beyond && `${beyond}的`}${called.what}`, `${called.did}${beyond}`]
  const when = whenText(asked, days)
  // Rows come newest first, so the last one is at the front and the first one at the end.
  const single = wants.last ? found.at(0) : wants.first ? found.at(-1) : undefined
  if (single && rows.one) return `${when}${wants.last ? '最近' : '最早'}的是${rows.one(single, asked)}。`
  if (rows.worth && /(?:花|消费|付|值)了?多少(?!次)|一共多少钱/.test(about) && !wants.best && !wants.names) return `一共${money(found.reduce((sum, row) => sum + rows.worth!(row), 0))}：${when}${what}${found.length}${rows.unit}。`
  const people = countBy(found, row => rows.who(row, asked))
  if (limit?.isTimes) {
    const isEnough = ({ count }: Group) => limit.isBelow ? count < limit.number : count >= limit.number
    return tellPeople(rows, when, `${did}${limit.number}次${limit.isBelow ? '以下' : '以上'}`, people.filter(isEnough), asked)
  }
  // Made before the branches because both the best month and the month-by-month list need it.
  const months = countBy(found, row => ({ name: monthText(dayOf(rows.at(row))) }))
  if (wants.month) return tellBest(`${when}${what}`, months, rows.unit, wants.best) ?? `${when}没有${what}。`
  // Groups keep the order in which they were first met, newest first; turning them round tells the
  // months from old to new.
  if (wants.monthly && months.length > 1) return `${when}${what}：${months.toReversed().map(({ name, count }) => `${name}${count}${rows.unit}`).join('，')}。`
  // A row can hold several things and each counts, so these are told in 次 and may add up to more
  // than the rows.
  if (rows.things && /哪一?[款样]|(?:订|买|点)(?:了|的)?是?什么/.test(about)) return tellBest(`${when}${what}里`, countBy(found.flatMap(row => rows.things!(row)), name => ({ name })), '次', wants.best) ?? `${when}没有${what}。`
  if (wants.day) return tellBest(`${when}${what}`, countBy(found, row => ({ name: dayWithWeekday(dayOf(rows.at(row))) })), rows.unit, wants.best) ?? `${when}没有${what}。`
  // Must come before the next branch, which would also take these questions but name everybody
  // instead of the top three.
  if (wants.best && (wants.names || wants.people)) return tellBest(`${when}${did}`, people, rows.unit, wants.best) ?? `${when}${did}的一位也没有。`
  if (wants.names || wants.people && rows.unit !== PERSON) return tellPeople(rows, when, did, people, asked)
  // The whole is every row of the same days and hours, before kind, amount and person narrow it: 3
  // used out of 12 gives 25%.
  if (wants.share) return `${when}${what}有${found.length}${rows.unit}，占${shareOf(found.length, timely(rows, asked, days).length)}%。`
  // A record's own wording speaks of all its rows, so it is used just where neither a kind nor an
  // amount has narrowed them.
  if (rows.tell && called === rows && !beyond) return rows.tell(found, asked, when)
  if (!found.length) return `${when}没有${what}。`
  return `${thereIs(asked, found.length)}${when}${what}有${found.length}${rows.unit}${rows.one && found.length <= FEW ? `：${found.map(row => rows.one!(row, asked)).join('；')}` : ''}。`
}

/** What counts people counts nothing else. */
const PERSON = '位'

interface Group { name: string; count: number }

/**
 * Groups by id where there is one, else by name, so two people of one name stay apart if their ids
 * are known. The ?? keeps an id of 0 as an id.
 */
function countBy<Row>(rows: Row[], whoOf: (row: Row) => Person): Group[] {
  const groups = new Map<number | string, Group>()
  for (const row of rows) {
    const { name, id } = whoOf(row)
    const known = groups.get(id ?? name) ?? { name, count: 0 }
    groups.set(id ?? name, { name, count: known.count + 1 })
  }
  return [...groups.values()]
}

/** Who did it, the most diligent first. */
function tellPeople({ unit }: Pick<Rows<never>, 'unit'>, when: string, did: string, people: Group[], { said: { wants } }: Asked): string {
  if (!people.length) return `${when}${did}的一位也没有。`
  // A count of one is left out, so a name in brackets with a number means more than once.
  const names = people.toSorted((a, b) => b.count - a.count).map(({ name, count }) => count > 1 ? `${name}（${count}${unit}）` : name)
  return `${when}${did}的有${people.length}位${wants.names || people.length <= FEW ? `：${listed(names)}` : ''}。`
}

function tellBest(what: string, groups: Group[], unit: string, best: 'most' | 'least' = 'most'): string | undefined {
  // At most three are told, and equal counts keep the order they came in. With no groups the
  // result is undefined, which lets callers say that there was nothing.
  const [first, ...others] = groups.toSorted((a, b) => best === 'least' ? a.count - b.count : b.count - a.count).slice(0, TOP).map(({ name, count }) => `${name}（${count}${unit}）`)
  return first ? `${what}最${best === 'least' ? '少' : '多'}的是${first}${others.length ? `，后面是${others.join('、')}` : ''}。` : undefined
}

/** "这周比上周多几个" */
function compare<Row>(rows: Rows<Row>, asked: Asked, spans: Days[]): string {
  const { what } = chosen(rows, asked) ?? rows
  const counts = spans.map(days => ({ days, count: rowsMeant(rows, asked, days).length }))
  // Sorted by start, so the change is later minus earlier however they were spoken: 5 this week
  // after 8 last week is -3, told as 3 fewer. The counts themselves keep the spoken order.
  const [later, earlier] = counts.toSorted((a, b) => a.days.from < b.days.from ? 1 : -1)
  const change = later.count - earlier.count
  const told = counts.map(({ days, count }) => `${whenText(asked, days)}${count}${rows.unit}`).join('，')
  // With more than two spans a single difference would mean nothing, so the counts stand alone.
  return `${what}：${told}${spans.length > 2 ? '' : change ? `，${change > 0 ? '多' : '少'}了${Math.abs(change)}${rows.unit}` : '，一样多'}。`
}
