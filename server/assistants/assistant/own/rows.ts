/**
 * One engine for what a resident has: it chooses among rows by all that was said, and tells of them just what is asked, clause by clause.
 * A record is a table: when each row was, where, what it cost, what narrows them, and what one may ask of each.
 */
import { monthDayText } from '../../../../src/shared/format'
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { clockOf, DAY, dayOf } from '../../../core/town-time'
import { isWithin } from '../../../tools/hearing/hours'
import type { Days } from '../../../tools/hearing/period'
import { limitText, type Said } from '../../../tools/hearing/said'

/** What narrows them: "微信付的". */
export interface Sort<Row> { said: RegExp; called: string; is: (row: Row) => boolean; /** What counts of it then. */ worth?: (row: Row) => Fen }
/** What is asked of each: "用什么付的". */
export interface Facet<Row> { said: RegExp; tell: (row: Row) => string }

export interface Rows<Row> {
  /** 次 */
  unit: string
  /** 花了 and 没花钱: the first words where they ask whether there was any. */
  whether: [yes: string, no: string]
  at: (row: Row) => string
  shop: (row: Row) => string
  worth: (row: Row) => Fen
  /** "12月18日在松竹推拿，肩颈舒缓" */
  one: (row: Row) => string
  sorts: Sort<Row>[]
  facets: Facet<Row>[]
}

/** Those that are meant, and what they are called in an answer: "本月用微信付的". */
export interface Chosen<Row> { found: Row[]; called: string; worth: (row: Row) => Fen }

const FEW = 4
const MOST = 5

/** "12月19日", "明年3月6日" */
export function dateWords(time: string): string {
  const years = Number(dayOf(time).slice(0, 4)) - Number(dayOf().slice(0, 4))
  return `${years === 1 ? '明年' : years === -1 ? '去年' : years ? `${dayOf(time).slice(0, 4)}年` : ''}${monthDayText(time)}`
}

export const yuan = (sum: number): string => `${inYuan(Math.round(sum) as Fen)}元`
export const sumOf = <Row>({ found, worth }: Pick<Chosen<Row>, 'found' | 'worth'>): number => found.reduce((sum, row) => sum + worth(row), 0)

/** The one whose word stands in a clause, or all others: "不是刷的卡", "会员卡的不算". */
export function sortIn<Row>(sorts: Sort<Row>[], { about, without = '' }: Pick<Said, 'about' | 'without'>): Sort<Row> | undefined {
  const named = sorts.find(({ said }) => said.test(about))
  const refused = named ? /(?:不是|没有?用?)$/.test(about.slice(0, about.search(named.said))) && named : sorts.find(({ said }) => said.test(without))
  return refused ? { ...refused, called: `不${refused.called}`, is: row => !refused.is(row), worth: undefined } : named
}

/** On the days and in the hours that are named, and dear enough. */
export function isMeant<Row>({ at, worth }: Pick<Rows<Row>, 'at' | 'worth'>, { hours, weekdays, limit }: Said, days: Days | undefined, row: Row): boolean {
  const time = at(row)
  const [hour, minute] = clockOf(time).split(':').map(Number)
  const [least, most] = limit && !limit.isTimes ? limit.isBelow ? [0, limit.number] : [limit.number, limit.upTo ?? Infinity] : [0, Infinity]
  const sum = inYuan(worth(row))
  return (!days || dayOf(time) >= days.from && dayOf(time) <= days.to) && (!hours || isWithin(hour * 60 + minute, hours)) && (!weekdays || weekdays.days.includes(new Date(time).getDay()))
    && sum >= least && (limit?.isBelow ? sum < most : sum <= most)
}

interface Group { name: string; count: number; sum: number }

function groupsOf<Row>({ found, worth }: Chosen<Row>, nameOf: (row: Row) => string): Group[] {
  const groups = new Map<string, Group>()
  for (const row of found) {
    const { count, sum } = groups.get(nameOf(row)) ?? { count: 0, sum: 0 }
    groups.set(nameOf(row), { name: nameOf(row), count: count + 1, sum: sum + worth(row) })
  }
  return [...groups.values()].sort((a, b) => b.sum - a.sum)
}

/** Where the money went, the most first. */
function partsOf<Row>({ shop }: Rows<Row>, chosen: Chosen<Row>): string {
  const all = groupsOf(chosen, shop)
  return `${all.slice(0, MOST).map(({ name, sum }) => `${name}${yuan(sum)}`).join('、')}${all.length > MOST ? '等' : ''}`
}

type Ask = <Row>(rows: Rows<Row>, chosen: Chosen<Row>, clause: Said) => string

const priced = <Row>(rows: Rows<Row>, row: Row): string => `${rows.one(row)}，${yuan(rows.worth(row))}`

/** "花得最多的是哪一笔", "哪家店去得最多" */
const tellBest: Ask = (rows, chosen, { about, wants }) => {
  const order = wants.best === 'least' ? -1 : 1
  const isSingle = /[笔单]|[次回]是|贵|最大/.test(about) && !/[店家天月]|[去来]得/.test(about)
  if (isSingle) return priced(rows, chosen.found.toSorted((a, b) => order * (chosen.worth(b) - chosen.worth(a)))[0])
  const isCount = /[去来喝吃]得|次数|常/.test(about)
  const nameOf = /哪个?月/.test(about) ? (row: typeof chosen.found[number]) => `${Number(dayOf(rows.at(row)).slice(5, 7))}月` : /哪一?天|几号/.test(about) ? (row: typeof chosen.found[number]) => dateWords(rows.at(row)) : rows.shop
  const [first, ...others] = groupsOf(chosen, nameOf).sort((a, b) => order * (isCount ? b.count - a.count : b.sum - a.sum))
  const tell = ({ name, count, sum }: Group) => isCount ? `${name}（${count}${rows.unit}，${yuan(sum)}）` : `${name}，${yuan(sum)}${count > 1 ? `（${count}${rows.unit}）` : ''}`
  return `${tell(first)}${others.length ? `；后面是${others.slice(0, 2).map(({ name, sum }) => `${name}${yuan(sum)}`).join('、')}` : ''}`
}

const tellSum: Ask = (rows, chosen) => chosen.found.length === 1 ? `${yuan(sumOf(chosen))}，${rows.one(chosen.found[0])}`
  : `${yuan(sumOf(chosen))}：${chosen.called}${chosen.found.length}${rows.unit}，${partsOf(rows, chosen)}`
const tellCount: Ask = (rows, { found, called }) => `${found.length}${rows.unit}：${called && `${called}，`}${found.length > FEW ? `最近一次是${rows.one(found[0])}` : new Set(found.map(row => dayOf(rows.at(row)))).size > 1 ? daysOf(rows, found) : found.map(row => priced(rows, row)).join('；')}`

const daysOf = <Row>({ at }: Pick<Rows<Row>, 'at'>, found: Row[]): string => [...new Set(found.map(row => dateWords(at(row))).reverse())].join('、')
const tellDays: Ask = (rows, { found }) => daysOf(rows, found)
const tellShops: Ask = (rows, chosen, { about }) => {
  const all = [...new Set(chosen.found.map(rows.shop))]
  return `${/[几多]/.test(about) && !/哪/.test(about) ? `${all.length}家：` : ''}${all.slice(0, MOST).join('、')}${all.length > MOST ? '等' : ''}`
}
const tellOnes: Ask = (rows, { found }) => `${found.slice(0, FEW).map(row => priced(rows, row)).join('；')}${found.length > FEW ? '等' : ''}`

/** "平均一次多少", "一个月平均花多少": the length of time that they name is what it is shared by. */
const tellMean: Ask = (rows, chosen, { about, days: [span] }) => {
  const times = /[次回]/.exec(about)?.[0]
  const length = span && UNITS[span.name] ? Number(span.name.slice(1, -1)) : 1
  const days = Math.max(length, Math.ceil((Date.now() - Date.parse(rows.at(chosen.found.at(-1)!))) / DAY))
  return `${times ? `一${times}` : UNITS[span?.name ?? ''] ?? '一天'}平均${yuan(sumOf(chosen) / (times ? chosen.found.length : days / length))}`
}
/** "一个月" and "一周" name no days where something is shared by them. */
export const UNITS: Partial<Record<string, string>> = { 近30天: '一个月', 近7天: '一周' }

/** What of several rows may be asked, in the order in which it is looked for. */
const asks: [said: RegExp, tell: Ask][] = [
  [/平均/, tellMean], [/最[多少贵便大小]|常[去来]/, tellBest], [/几[次回趟笔单](?!花)|多少[次回笔单]/, tellCount], [/哪[几一]?天|几号|什么时候|几时|哪一?日/, tellDays],
  [/哪[几一]?[次回笔单]|哪些(?!店)|什么东西|[买吃做][了过]?(?:些)?什么/, tellOnes], [/[哪几]几?一?家|多少家|哪里|在哪|什么店|哪个?店|哪些店/, tellShops], [/多少|几[块元]/, tellSum],
]

/** The first words are what is asked for; nothing where a clause asks nothing of these rows. */
export function tellClause<Row>(rows: Rows<Row>, chosen: Chosen<Row>, clause: Said): string | undefined {
  const { about, wants, limit } = clause
  const { found, called } = chosen
  const told = [...rows.facets.filter(({ said }) => said.test(about)).map(({ tell }) => (one: Row) => tell(one))]
  const ask = asks.find(([said]) => said.test(about))?.[1]
  if (!ask && !told.length && !wants.yesNo) return undefined
  if (!found.length) return `${called}${rows.whether[1]}`
  if (told.length) {
    const each = found.slice(0, FEW).map(row => told.map(tell => tell(row)).join('，'))
    return new Set(each).size === 1 ? each[0] : found.slice(0, FEW).map((row, at) => `${dateWords(rows.at(row))}${rows.shop(row)}${each[at]}`).join('；')
  }
  if (ask) return ask(rows, chosen, clause)
  return `${rows.whether[0]}${limit ? limitText(limit) : ''}，${found.length > 1 ? tellSum(rows, chosen, clause) : priced(rows, found[0])}`
}

/** "比上个月多花还是少花": the difference first, or which it is. */
export function compare(sides: { name: string; sum: number }[], { about }: Said): string {
  const [one, other] = sides
  const change = one.sum - other.sum
  const first = !change ? '一样多' : /哪|还是.*(?:多|少)$/.test(about) && !/多[花了]?还是少/.test(about) ? `${(change > 0 ? one : other).name}多，多${yuan(Math.abs(change))}` : `${change > 0 ? '多' : '少'}花了${yuan(Math.abs(change))}`
  return `${first}：${sides.map(({ name, sum }) => `${name}${yuan(sum)}`).join('，')}`
}
