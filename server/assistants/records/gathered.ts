/** All rows that a language model asks for: how many, what they have together, in groups, and the first of them. */
import { setImmediate } from 'node:timers/promises'
import { clockOf, dayAfter, dayOf } from '../../core/town-time'
import { weekdayOf } from './aims'
import { type Amount, type AnyTable, standingFor } from './row-text'
import type { PersonId } from './table'
import type { Asked, By } from './wanted'
import { EVER, type When, within } from './when'

/** So many days are read at once: others are answered between them. */
const DAYS = 10

/** The latest days first. What is to come, and what was before `since`, is one piece each. */
function* spansOf(when: When, since: string): Iterable<When> {
  const { from, to } = when
  const span = (first: string, last: string): When[] => first <= to && last >= from ? [{ ...when, from: first > from ? first : from, to: last < to ? last : to }] : []
  yield* span(dayAfter(dayOf(), 1), EVER.to)
  let last = dayOf()
  for (; last >= since && last >= from; last = dayAfter(last, -DAYS)) yield* span(dayAfter(last, 1 - DAYS), last)
  yield* span(EVER.from, last)
}

function* piecesOf(table: AnyTable, when: When, since: string): Iterable<never[]> {
  const { at, isAhead } = table
  if (!at) return yield table.rows(when)
  // What is due depends on the days that are asked for.
  for (const span of isAhead || comesWhole(table) ? [when] : spansOf(when, since)) yield table.rows(span).filter(row => within(span)(at(row)))
}

/** So many rows are read at once: of some people much is told. */
const ROWS = 50

function* partsOf(pieces: Iterable<never[]>): Iterable<never[]> {
  for (const piece of pieces) for (let from = 0; from < piece.length; from += ROWS) yield piece.slice(from, from + ROWS)
}

/** Some tables know their rows only as a whole, whatever days are asked for. */
export const comesWhole = (table: AnyTable) => table.rows({ ...EVER, to: EVER.from }).length > 0

const partOf = ({ parts, call }: AnyTable, row: never) => parts?.[0]?.of(row) ?? call(row)

const keysOf: Record<By, (table: AnyTable, row: never, time: string) => unknown> = {
  day: (_table, _row, time) => dayOf(time), month: (_table, _row, time) => dayOf(time).slice(0, 7), weekday: (_table, _row, time) => weekdayOf(dayOf(time)),
  hour: ({ moments }, row, time) => [...new Set((moments?.(row) ?? [time]).map(one => `${Number(clockOf(one).slice(0, 2))}点`))],
  is: standingFor, part: partOf, who: (table, row) => (table.who ?? table.nameOf ?? partOf.bind(null, table))(row),
}

/** Rows that belong together. */
export interface Group {
  key: unknown
  /** Of whom the words speak: several may be called so. */
  person?: PersonId
  /** The latest. */
  row: never
  count: number
  people: Set<PersonId>
  sums: Record<string, number>
}

const newGroup = (key: unknown, row: never, person?: PersonId): Group => ({ key, person, row, count: 0, people: new Set(), sums: {} })

function add(to: Group, row: never, whose: PersonId, summed: Amount[]) {
  to.count++
  if (whose) to.people.add(whose)
  for (const { key, of } of summed) {
    const amount = of(row)
    if (!Number.isNaN(amount)) to.sums[key] = (to.sums[key] ?? 0) + amount
  }
}

interface Wish { since: string; /** So many of the first are kept. */ limit: number; sizeOf?: (row: never) => number; summed: Amount[]; searched: (row: never) => string }

export async function gather({ table, when, by, timeOf, says, hasEnough, isSo }: Asked, { since, limit, sizeOf, summed, searched }: Wish) {
  const isMeant = (row: never) => isSo(row) && (!hasEnough || hasEnough(row)) && (!says || says(searched(row)))
  const personIn = (row: never) => says && table.nameOf && says(table.nameOf(row)) ? table.who?.(row) : undefined
  const groups = new Map<string, Group>()
  let all: Group | undefined
  let first: never[] = []
  for (const piece of partsOf(piecesOf(table, when, since))) {
    const rows = piece.filter(isMeant)
    for (const row of rows) {
      const whose = table.who?.(row)
      add(all ??= newGroup('', row), row, whose, summed)
      const person = personIn(row)
      for (const key of by ? [keysOf[by](table, row, timeOf?.(row) ?? '')].flat() : ['']) {
        const id = JSON.stringify([key, person])
        if (!groups.has(id)) groups.set(id, newGroup(key, row, person))
        // What several hours share belongs to none of them.
        add(groups.get(id)!, row, whose, by === 'hour' && table.moments ? [] : summed)
      }
    }
    if (sizeOf) first = [...first, ...rows].map(row => ({ row, size: sizeOf(row) })).sort((a, b) => b.size - a.size).slice(0, limit).map(({ row }) => row)
    else first = [...first, ...rows.slice(0, limit - first.length)]
    await setImmediate()
  }
  return { all, groups: [...groups.values()], first }
}
