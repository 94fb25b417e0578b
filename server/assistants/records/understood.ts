/** One question as one table understands it. */
import type { Period } from '../../tools/hearing/period'
import { Reading } from '../../tools/hearing/reading'
import type { Limit, Said } from '../../tools/hearing/said'
import { type Ask, asksIn, type Grouping, groupingIn } from './asks'
import { leftOut, limitedBy, limitsIn, type Rank, ranksIn, type Step, traitsIn } from './steps'
import type { Named, Table } from './table'
import { lately, today, type When, within } from './when'

export interface Understood<Row> {
  table: Table<Row>
  said: Said
  /** Those of whom was told before: "里面有几个办了卡". */
  base?: Row[]
  named: Named<Row>[]
  steps: Step<Row>[]
  ranks: Rank<Row>[]
  /** Those that no value of a row has. */
  limits: Limit[]
  whens: When[]
  asks: Ask<Row>[]
  grouping?: Grouping<Row>
  /** How much of the sentence is understood, from 0 to 1. */
  explained: number
  /** What was said and can't be told apart here. */
  passed: string[]
}

const EVER: Pick<When, 'name' | 'from'> = { name: '开店以来', from: '2000-01-01' }

/** Which times are meant: several are set beside each other. */
function whensOf<Row>({ at, usual = lately(30) }: Table<Row>, { hours, sides, weekdays, weekdaySides, isEver, isNow, wants }: Said, days: Period[]): When[] {
  const [day] = days
  // "周六一般卖多少" asks of all Saturdays.
  const own = days.length === 1 && wants.usual && day.weekdays ? { name: day.name.replace(/[上这]个?/, ''), days: day.weekdays } : weekdays
  const known = own === weekdays ? days.map(({ name, from, to }) => ({ name, from, to })) : []
  const isTimed = [at, hours, own].some(one => one !== undefined) || sides.length + weekdaySides.length > 0
  const none = isEver ? { ...EVER, to: today().to } : isNow ? today() : own ? lately(60) : usual
  const spans = known.length ? known : isTimed ? [none] : []
  if (sides.length) return spans.slice(0, 1).flatMap(span => sides.map(side => ({ ...span, hours: side, weekdays: own })))
  if (weekdaySides.length) return spans.slice(0, 1).flatMap(span => weekdaySides.map(side => ({ ...span, hours, weekdays: side })))
  return spans.map(span => ({ ...span, hours, weekdays: own }))
}

/** "老徐昨天付了多少": of whatever has its person, those of this one. */
function ofPeople<Row>({ who, people }: Table<Row>, { about }: Said, reading: Reading): Step<Row>[] {
  const named = who && people?.(about) || []
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const ids = new Set(named.flatMap(({ rows }) => rows.map(({ id }) => id)))
  return ids.size ? [{ at: named[0].at, what: named.map(({ called }) => called).join('和'), narrow: rows => rows.filter(row => ids.has(who!(row).id)) }] : []
}

const UNIT = /(?:哪[一几]?|[这那]几?)([张笔单条封款样种杯份])/g
/** "哪几样" asks for no payments. */
const isCounted = <Row>({ unit, values = [] }: Table<Row>, { about }: Said) => Array.from(about.matchAll(UNIT)).every(([, one]) => unit.includes(one) || values.some(value => value.unit.includes(one)))

export function understand<Row>(table: Table<Row>, said: Said, base?: Row[]): Understood<Row> {
  const reading = new Reading(said.about)
  const named = table.named?.(said.about) ?? []
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const people = ofPeople(table, said, reading)
  const grouping = groupingIn(table, said)
  const bounds = limitsIn(table, said, reading)
  const ranks = ranksIn(table, said, reading)
  const { steps, free } = traitsIn(table, said, reading)
  const { asks, isMissed } = asksIn(table, said, reading)
  if (grouping) reading.take(grouping.words)
  for (const { value } of ranks) if (value) reading.take(value.said)
  while (reading.take(table.said));
  const whens = whensOf(table, said, free)
  const isOfGroups = grouping?.isTime === true
  const except = said.without ? leftOut(table, said.without) : undefined
  const passed = [
    said.without && !except ? said.without : '', said.hours && table.hasNoHours ? said.hours.name : '',
    free.length && !table.at && !table.values?.some(({ during }) => during) ? free[0].name : '', isMissed || !isCounted(table, said) ? '？' : '',
    ...bounds.flatMap(({ value }) => value || isOfGroups ? [] : ['？']),
  ].filter(Boolean)
  return {
    table, said, base, named, ranks, asks, grouping, whens, passed, limits: bounds.flatMap(({ limit, value }) => value && !isOfGroups ? [] : [limit]),
    steps: [...people, ...steps, ...bounds.flatMap(({ limit, value }) => value && !isOfGroups ? [limitedBy(limit, value, whens.at(0))] : []), ...except ? [except] : []].sort((a, b) => a.at - b.at),
    explained: reading.explained(),
  }
}

/** Those that are meant, at this time. */
export function chosen<Row>({ table, base, named, steps }: Understood<Row>, when?: When): Row[] {
  const own = new Set(named.flatMap(({ rows }) => rows))
  const { at } = table
  const isMeant = at && when && within(when)
  const rows = base ?? (own.size ? [...own] : isMeant ? table.rows(when).filter(row => isMeant(at(row))) : table.rows(when))
  return steps.reduce((some, { narrow }) => narrow(some), rows)
}
