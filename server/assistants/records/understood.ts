/** One question as one table understands it. */
import type { Limit } from '../../tools/hearing/limits'
import { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { type Ask, asksIn, byPerson, type Grouping, groupingIn } from './asks'
import { isDaily, nearest, sumOf } from './measure'
import { type Passed, passedOver } from './passed'
import { first, leftOut, limitedBy, limitsIn, type Rank, ranksIn, repeated, type Step, traitsIn, writtenIn } from './steps'
import type { Named, PersonId, Table, Value } from './table'
import { timesOf, wholeDays } from './times'
import { type When, within } from './when'

export interface Understood<Row> {
  table: Table<Row>
  said: Said
  /** Those of whom was told before: "里面有几个办了卡". */
  base?: Row[]
  named: Named<Row>[]
  steps: Step<Row>[]
  /** They speak of a single one by what stands in it: "说伞丢了的那条". */
  isDefinite: boolean
  ranks: Rank<Row>[]
  /** What all of them together may reach, or each day: "到一千没有". */
  goals: Limit[]
  whens: When[]
  /** Of when was told before, and of what. */
  former?: When
  formerly?: Value<Row>
  asks: Ask<Row>[]
  grouping?: Grouping<Row>
  /** How much of the sentence is understood, from 0 to 1. */
  explained: number
  left: string[]
  /** What was said and can't be told apart here. */
  passed: Passed[]
}

/** What was told before: its rows, and whose they are, by which another table goes on. */
export interface Before<Row> { rows?: Row[]; people?: PersonId[]; when?: When; value?: Value<Row> }

/** "老徐昨天付了多少": of whatever has its person, those of this one, or of whom was just told. */
function ofPeople<Row>({ who, people, isSum }: Table<Row>, { about }: Said, reading: Reading, before?: Before<Row>['people']): Step<Row>[] {
  const named = who && people?.(about) || []
  if (who && before && !named.length) return [{ at: 0, isPerson: true, what: '', narrow: rows => rows.filter(row => before.includes(who(row))) }]
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const ids = new Set(named.flatMap(({ rows }) => rows))
  return ids.size ? [{ at: named[0].at, isPerson: true, what: `${named.map(({ name, called }) => name ?? called).filter(Boolean).join('和')}${isSum && named[0].name === undefined ? '付的' : ''}`, narrow: rows => rows.filter(row => ids.has(who!(row))) }] : []
}

/** Of single sums, not of what they make together: "有没有超过五百的单子". */
const ofRows = ({ about, wants }: Said, { end }: Limit) => !wants.sum && (/^(?:元|块钱?)?(?:以[上下])?的/.test(about.slice(end)) || /[几一哪][笔单]|单子|一次/.test(about))

const SHARE = /占[了比]?|几成|百分之?/
const SUM = /加起来|[加算合]在?一起|总共|合计|总计|合起来/

/** "哪个最便宜，多少钱" */
const BARE = /^(?:要|是|有)?多少(?:钱|元)?$/

export function understand<Row>(table: Table<Row>, whole: Said, { rows: base, people: before, when: former, value }: Before<Row> = {}): Understood<Row> {
  const limits = repeated(table, whole)
  const said = { ...whole, limits, limit: limits.at(0) }
  const reading = new Reading(said.about)
  // "卖卡的也算" leaves nothing out.
  reading.cover(/[^，]*(?:也算|算上)[^，]*/)
  if (table.who) reading.cover(/有(?:没有)?人/)
  const named = table.named?.(said.about) ?? []
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const people = ofPeople(table, said, reading, before)
  // "来过十次以上的": of what happened to them it is counted who did it so often.
  const often = said.limit?.isTimes ? '次' : limits === whole.limits ? undefined : said.limit!.unit!
  const isOften = (table.at ?? limits !== whole.limits) && table.who && often && !table.values?.some(({ unit }) => unit.includes(often))
  const isMean = said.wants.usual && !/哪|几点|什么时候/.test(said.about)
  const isOfFact = isMean || table.facts?.some(({ said: words }) => words.test(said.about)) && (base !== undefined || !said.wants.best)
  const found = isOfFact ? undefined : groupingIn(table, said) ?? (isOften ? byPerson(table) : undefined)
  const bounds = limitsIn(table, said, reading)
  const ranks = ranksIn(table, said, reading)
  const grouping = found?.by === 'person' && ranks.some(({ isOfRows }) => isOfRows) ? undefined : found
  const { steps, free } = traitsIn(table, said, reading)
  const { asks, isMissed } = asksIn(table, said, reading)
  // "余额最多的三个是谁，加起来多少"
  if (value && (BARE.test(said.about) || said.wants.sum && !asks.some(({ measure }) => measure?.value))) asks.splice(0, Infinity, { at: 0, measure: sumOf(value) })
  for (const words of [grouping?.words, table.said, ...ranks.map(({ value }) => value?.said)]) if (words) reading.cover(words)
  if (said.wants.share) reading.cover(SHARE)
  if (said.wants.sum) reading.cover(SUM)
  // "卖得怎么样"
  const general = isMissed || asks.some(({ measure }) => measure) || ranks.length || grouping ? undefined : nearest(table.values ?? [], said.about, 0, said.about.length)
  if (general) reading.cover(general.said)
  if (general && !asks.length && !steps.length && !table.at && (table.isThing || (base ?? (named.length || undefined)))) asks.push({ at: 0, measure: sumOf(general) })
  const written = writtenIn(table, reading, steps.length > 0)
  const isOfDays = isDaily(table, said)
  // "按用掉的比例算，哪张最好"
  const asked = asks.find(({ measure }) => measure?.value)?.measure?.value
  // Those of whom was told have their time already.
  const isSame = !free.length && !said.hours && !said.weekdays && !said.sides.length && (base ?? before ?? former) !== undefined
  const whens = isSame && (former ?? !before) ? former && (table.at ?? base ?? table.values?.some(({ during }) => during)) ? [former] : [] : timesOf(table, said, free, { isLong: isOfDays || grouping?.isTime === true || said.wants.share || steps.length > 0, isOfPerson: people.some(({ what }) => what !== '') })
  const isOfEach = (limit: Limit) => !grouping?.isTime && !isOften && (!table.isSum || ofRows(said, limit))
  const limited = bounds.flatMap(({ limit, value }) => value && isOfEach(limit) ? [limitedBy(limit, value, whens.at(0))] : [])
  // "前五名里有谁没办卡" chooses first.
  const isChoice = ({ at, count }: Rank<Row>) => count > 1 && steps.some(step => step.at > at)
  const few = ranks.filter(isChoice).map((rank): Step<Row> => ({ at: rank.at, what: `${rank.isLeast ? rank.value?.least : rank.value?.most}的${rank.count}${table.unit[0]}`, narrow: rows => first(rows, rank, whens.at(0)) }))
  const except = said.without ? leftOut(table, said.without) : undefined
  return {
    table, said, base, named, former, formerly: value, ranks: ranks.filter(rank => !isChoice(rank)).map(rank => ({ ...rank, value: rank.value ?? (rank.isOfTime ? undefined : asked) })), asks, grouping, whens: whens.map(when => isOfDays ? wholeDays(table, when) : when),
    goals: bounds.filter(({ limit, value }) => !value || !isOfEach(limit)).map(({ limit }) => limit),
    steps: [...except ? [except] : [], ...people, ...[...steps, ...written, ...limited, ...few].sort((a, b) => a.at - b.at)],
    explained: reading.explained(), left: reading.left(), isDefinite: /那[个条张位笔次封]/.test(said.about) || written.length > 0 && /(?:没有?|吗)$/.test(said.about),
    passed: passedOver({ table, said, asks, ranks, steps: [...steps, ...limited], formerly: value, grouping, whens, free, leavesOut: except !== undefined, isMissed, isOften: Boolean(isOften) }),
  }
}

/** Those that are meant, at this time. */
export function chosen<Row>({ table, base, named, steps }: Pick<Understood<Row>, 'table' | 'base' | 'named' | 'steps'>, when?: When): Row[] {
  const own = new Set(named.flatMap(({ rows }) => rows))
  const { at } = table
  const isMeant = at && when && within(when)
  const all = base ?? (own.size ? [...own] : table.rows(when))
  return steps.reduce((some, { narrow }) => narrow(some, when), isMeant ? all.filter(row => isMeant(at(row))) : all)
}
