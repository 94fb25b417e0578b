/** One question as one table understands it: whom and what it means, which of them, and what it wants to know. */
import type { Limit } from '../../tools/hearing/limits'
import { type Period, TAKEN } from '../../tools/hearing/period'
import { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { type Ask, asksIn, byPerson, type Grouping, groupingIn } from './asks'
import { type Bound, boundsIn, limitedBy, repeatedIn } from './bounds'
import { isDaily, nearest, sumOf } from './measure'
import { leftOut, writtenIn } from './others'
import { type Passed, passedOver } from './passed'
import { first, type Rank, ranksIn } from './ranks'
import { speaksOfStanding, thoseThatStand } from './standing'
import type { Named, PersonId, Table } from './table'
import { timesOf, wholeDays } from './times'
import { type Step, traitsIn } from './traits'
import { type When, within } from './when'

export interface Understood<Row> {
  table: Table<Row>
  said: Said
  /** Those of whom was told before: "里面有几个办了卡". */
  base?: Row[]
  named: Named<Row>[]
  steps: Step<Row>[]
  /** Nothing is said of those that are over. */
  isOfStanding?: boolean
  /** They speak of a single one by what stands in it: "说伞丢了的那条". */
  isDefinite: boolean
  ranks: Rank<Row>[]
  /** What all of them together may reach, or each day: "到一千没有". */
  goals: Limit[]
  whens: When[]
  asks: Ask<Row>[]
  grouping?: Grouping<Row>
  /** How much of the sentence is understood, from 0 to 1. */
  explained: number
  left: string[]
  /** What was said and is known to be told apart nowhere; and what this table alone has no place for. */
  untold: string[]
  passed: Passed[]
}

/** What was told before: its rows, and whose they are, by which another table goes on. */
export interface Before<Row> { rows?: Row[]; people?: PersonId[]; when?: When }

/** "老徐昨天付了多少": of whatever has its person, those of this one, or of whom was just told. */
function ofPeople<Row>({ who, people, isSum }: Table<Row>, { about }: Said, reading: Reading, before?: PersonId[]): Step<Row>[] {
  const named = who && people?.(about) || []
  if (who && before && !named.length) return [{ at: 0, isPerson: true, what: '', narrow: rows => rows.filter(row => before.includes(who(row))) }]
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const ids = new Set(named.flatMap(({ rows }) => rows))
  if (!ids.size) return []
  const names = named.map(({ name, called }) => name ?? called).filter(Boolean).join('和')
  return [{ at: named[0].at, called: named[0].called, isPerson: true, what: `${names}${isSum && named[0].name === undefined ? '付的' : ''}`, narrow: rows => rows.filter(row => ids.has(who!(row))) }]
}

/** "来过十次以上的", "办了两张卡的": of what happened it is counted who did it so often. */
function countsWho<Row>({ at, who, values = [] }: Table<Row>, { limit }: Said, repeated?: Limit): boolean {
  const unit = repeated ? repeated.unit : limit?.isTimes && '次'
  return Boolean((at ?? repeated) && who && unit && !values.some(value => value.unit.includes(unit)))
}

/** By what the rows are put together, unless a mean or a fact is asked of them. */
function groupedBy<Row>(table: Table<Row>, said: Said, ranks: Rank<Row>[], { isOften, isOfSome }: { isOften: boolean; isOfSome: boolean }): ReturnType<typeof groupingIn<Row>> {
  const { about, wants } = said
  const isMean = wants.usual && !/哪|几点|什么时候/.test(about)
  const isOfFact = (isOfSome || !wants.best) && table.facts?.some(({ said: words }) => words.test(about))
  const found = isMean || isOfFact ? undefined : groupingIn(table, said) ?? (isOften ? byPerson(table) : undefined)
  // "最大的三笔是谁付的" looks for payments.
  return found?.by === 'person' && ranks.some(({ isOfRows }) => isOfRows) ? undefined : found
}

/** Of single sums, not of what they make together: "有没有超过五百的单子". */
const ofRows = ({ about }: Said, { end }: Limit) =>
  /^(?:元|块钱?)?(?:以[上下])?的/.test(about.slice(end)) || /[几一哪][笔单]|单子|一次/.test(about)

const SHARE = /占[了比]?|几成|百分之?/
/** "都叫什么名字" */
const CALLED = /都?叫(?:什么|啥)(?:名字)?/
const SUM = /加起来|[加算合]在?一起|总共|合计|总计|合起来/
/** Which times are meant: those of whom was told have theirs already. */
function whensOf<Row>(table: Table<Row>, said: Said, free: Period[], { rows, people, when }: Before<Row>, asked: { isLong: boolean; isOfPerson: boolean }): When[] {
  const namesNone = !free.length && !said.hours && !said.weekdays && !said.sides.length
  const goesOn = when !== undefined || rows !== undefined && !people
  if (!namesNone || !goesOn) return timesOf(table, said, free, asked)
  const isTimed = table.at ?? rows ?? table.values?.some(({ during }) => during)
  return when && isTimed ? [when] : []
}

export function understand<Row>(table: Table<Row>, whole: Said, before: Before<Row> = {}): Understood<Row> {
  const { rows: base } = before
  const repeated = repeatedIn(table, whole)
  const untold = table.untold ? Array.from(whole.about.matchAll(new RegExp(table.untold, 'g')), ([words]) => words) : []
  const about = untold.reduce((rest, words) => rest.replace(words, TAKEN.repeat(words.length)), whole.about)
  const said = { ...whole, about, ...repeated && { limits: [repeated], limit: repeated } }
  const reading = new Reading(said.about)
  // "卖卡的也算" leaves nothing out.
  reading.cover(/[^，]*(?:也算|算上)[^，]*/)
  if (table.who) reading.cover(/有(?:没有)?人/)
  const named = table.named?.(said.about) ?? []
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const people = ofPeople(table, said, reading, before.people)

  // Who reads first takes the words.
  const bounds = boundsIn(table, said, reading)
  const ranks = ranksIn(table, said, reading)
  const { steps: traits, free } = traitsIn(table, said, reading)
  const { asks, isMissed } = asksIn(table, said, reading)

  const isElsewhere = table.elsewhere !== undefined && reading.copy().take(table.elsewhere) !== undefined
  const isOften = countsWho(table, said, repeated)
  const grouping = groupedBy(table, said, ranks, { isOften, isOfSome: base !== undefined })
  for (const words of [grouping?.words, table.said, ...ranks.map(({ value }) => value?.said)]) if (words) reading.cover(words)
  if (said.wants.share) reading.cover(SHARE)
  if (said.wants.sum) reading.cover(SUM)
  if (said.wants.names) reading.cover(CALLED)
  // "卖得怎么样"
  const general = isMissed || asks.some(({ measure }) => measure) || ranks.length || grouping ? undefined : nearest(table.values ?? [], said.about, 0, said.about.length)
  if (general) reading.cover(general.said)
  const isOfKnown = table.isThing || base !== undefined || named.length > 0
  if (general && !asks.length && !traits.length && !table.at && isOfKnown) asks.push({ at: 0, measure: sumOf(general) })
  const written = writtenIn(table, reading, traits.length > 0)

  const isOfDays = isDaily(table, said)
  const isLong = isOfDays || grouping?.isTime === true || said.wants.share || traits.length > 0
  const whens = whensOf(table, said, free, before, { isLong, isOfPerson: people.some(({ what }) => what !== '') })
  const isOfEach = ({ limit }: Bound<Row>) => !grouping?.isTime && !isOften && (!table.isSum || ofRows(said, limit))
  const limited = bounds.flatMap(bound => bound.value && isOfEach(bound) ? [limitedBy(bound.limit, bound.value, whens.at(0))] : [])
  // "前五名里有谁没办卡" chooses first.
  const isChoice = ({ at, count }: Rank<Row>) => count > 1 && traits.some(step => step.at > at)
  const few = ranks.filter(isChoice).map((rank): Step<Row> => ({
    at: rank.at, what: `${rank.isLeast ? rank.value?.least : rank.value?.most}的${rank.count}${table.unit[0]}`, narrow: rows => first(rows, rank, whens.at(0)),
  }))
  const except = said.without ? leftOut(table, said.without) : undefined
  // "按用掉的比例算，哪张最好"
  const asked = asks.find(({ measure }) => measure?.value)?.measure?.value
  return {
    isOfStanding: !base && speaksOfStanding(table, said.about, traits, whens),
    table, said, base, named, asks, grouping, explained: reading.explained(), left: reading.left(),
    ranks: ranks.filter(rank => !isChoice(rank)).map(rank => rank.isOfTime ? rank : { ...rank, value: rank.value ?? asked }),
    whens: whens.map(when => isOfDays ? wholeDays(table, when) : when),
    goals: bounds.filter(bound => !bound.value || !isOfEach(bound)).map(({ limit }) => limit),
    steps: [...except ? [except] : [], ...people, ...[...traits, ...written, ...limited, ...few].sort((a, b) => a.at - b.at)],
    isDefinite: /那[个条张位笔次封]/.test(said.about) || written.length > 0 && /(?:没有?|吗)$/.test(said.about),
    untold, passed: passedOver({ table, said, asks, ranks, steps: [...traits, ...limited], grouping, whens, free, leavesOut: except !== undefined, isMissed, isOften, isElsewhere }),
  }
}

/** Those that are meant, at this time. */
export function chosen<Row>(one: Pick<Understood<Row>, 'table' | 'base' | 'named' | 'steps' | 'isOfStanding'>, when?: When): Row[] {
  const { table, base, named, steps, isOfStanding } = one
  const own = new Set(named.flatMap(({ rows }) => rows))
  const { at } = table
  const isMeant = at && when && within(when)
  // "点心卖得怎么样，吐司呢" asks of one of those.
  const among = base?.filter(row => !own.size || own.has(row))
  const all = among?.length ? among : base ?? (own.size ? [...own] : table.rows(when))
  const meant = steps.reduce((some, { narrow }) => narrow(some, when), isMeant ? all.filter(row => isMeant(at(row))) : all)
  return isOfStanding ? thoseThatStand(table, meant, own.size > 0 || steps.some(({ isPerson, what }) => isPerson && what)) : meant
}
