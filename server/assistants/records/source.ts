/** A table as others ask it: how much of a question it understands, what it answers, and how the next question goes on with that. */
import type { Said } from '../../tools/hearing/said'
import { chosen, isOfPerson } from './chosen'
import { headOf, listed, withTold } from './phrases'
import { readByTable } from './read-by-table'
import type { Table } from './table'
import { tell } from './tell'
import type { Before, Step, Told, Understood } from './understood'
import { isAhead, type When } from './when'

/** What a table understood, whatever its rows are. */
export interface Heard {
  name: string
  explained: number
  /** The same, where what they name isn't there: that is told. */
  besides: number
  /** How much it passes over. */
  passed: number
  /** Telling words that nobody took. */
  left: string[]
  isVague: boolean
  isNamed: boolean
  isOfAll: boolean
  /** Of those that were told. */
  isAmong?: boolean
  tell: () => Answer
  /** Why what they name doesn't work now; empty where it does, and nothing where this table doesn't know it. */
  whyOff: () => string | undefined
}

/** What other tables may go on with: whose the rows are, and their time. */
export type Shared = Pick<Before<never>, 'people' | 'whom' | 'when' | 'by'>

export interface Answer {
  text: string
  /** What these records leave out, or where to change them. */
  note: string
  /** Reads what they ask next of those of whom it told. */
  next: (said: Said) => Heard
  shared: Shared
  /** The one of whom it tells, or what several are: 昨天来的客人. */
  name?: string
  /** What they wanted to know of it: 库存. */
  asked?: string
  /** A thing, as they called it: who it belongs to says more of whatever has an owner. */
  thing?: string
  whose?: string
  /** Nothing but their time narrowed them. */
  isOfAll: boolean
  rows: unknown[]
  /** It told of people, not of what they did. */
  arePeople: boolean
}

export interface Source {
  name: string
  hear: (said: Said, before?: Shared) => Heard
  /** For who reads the rows themselves. */
  table: Table<never>
}

/** What is said of the one thing that they ask, or of all of it. */
function noteOf<Row>({ table, aims: asks, ranks }: Understood<Row>): string {
  const values = [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value }) => value)]
  return values.find(value => value?.note)?.note ?? table.note ?? ''
}

const FEW = 3

function whyOff<Row>({ table, said, named, steps, base }: Understood<Row>): string | undefined {
  const { off, call } = table
  const people = steps.filter(isOfPerson)
  // What there is only one of needs no name.
  const isMeant = named.length + people.length > 0 || table.isThing && !table.named && table.said.test(said.about)
  const rows = off && isMeant ? chosen({ table, base, named, steps: people }) : []
  if (!rows.length) return undefined
  const told = rows.flatMap(row => { const why = off!(row); return why ? withTold(call(row), why) : [] })
  // Of two cards the empty one is meant.
  return told.length && (told.length === rows.length || people.length > 0 && rows.length <= FEW) ? `${told.slice(0, FEW).join('；')}。` : ''
}

/** "昨天来过没，花了多少" asks of yesterday; who joined last month may have spent it at any time. */
const timeOf = <Row>(steps: Step<Row>[]) => steps.findLast(({ when, trait }) => when && trait?.isVisit)?.when

/** Of whom the next question speaks, where it goes on with the same table. */
function rowsFor<Row>({ table, steps }: Understood<Row>, said: Said, { rows, all = rows }: Told<Row>): Row[] | undefined {
  const next = readByTable(table, said)
  // "多少单是会员下的，多少单是散客" asks twice of all of them.
  const isOther = ({ trait, isNot }: Step<Row>) => trait !== undefined && steps.some(step => step.trait === trait ? step.isNot !== isNot : trait.kind !== undefined && trait.kind === step.trait?.kind)
  // What happened at another time are other rows.
  if (table.at && (said.days.length || said.hours) || next.steps.some(isOther)) return undefined
  // "哪款最贵，哪款最便宜"
  return next.ranks.length || said.wants.sum || /两[样个款种]/.test(said.about) ? all : rows
}

/** "老徐", of whom the next question may ask something else. */
function whomIn<Row>({ table: { nameOf, call }, steps, named }: Understood<Row>, rows: Row[]): string | undefined {
  const arePeople = nameOf && named.length > 0 && named.every(({ rows: [row] }) => row && nameOf(row) === call(row))
  return steps.find(isOfPerson)?.whom ?? (arePeople ? named.map(({ called }) => called).join('和') : rows.length === 1 ? nameOf?.(rows[0]) : undefined)
}

/** Nothing but a time narrows them. */
const isOfAll = <Row>({ steps, ranks, named, base }: Understood<Row>) => base === undefined && ![steps, ranks, named].some(({ length }) => length)

/** With what the next question goes on in the same table. */
function kept<Row>(one: Understood<Row>, said: Said, told: Told<Row>, when?: When): Before<Row> {
  if (isOfAll(one)) return { when }
  const rows = rowsFor(one, said, told)
  // Of none that they asked for nobody asks more: the next question is of all.
  if (!rows?.length) return { when }
  const own = one.named.map(named => ({ ...named, rows: named.rows.filter(row => rows.includes(row)) })).filter(({ rows }) => rows.length)
  const named = own.length || rows.length > 1 || !one.table.named ? own : [{ rows, called: one.table.call(rows[0]), at: 0 }]
  return named.length ? { named, when } : { rows, when }
}

export function source<Row>(name: string, table: Table<Row>): Source {
  const hear = (said: Said, before?: Before<Row>): Heard => {
    const one = readByTable(table, said, before)
    const { explained, besides, passed, left, isVague, isNamed, isOfAll } = one
    let told: Answer | undefined
    return { name, explained, besides, passed: passed.reduce((sum, { weight }) => sum + weight, 0), left, isVague, isNamed, isOfAll, tell: () => told ??= answerOf(one), whyOff: () => whyOff(one) }
  }
  const answerOf = (one: Understood<Row>): Answer => {
    const told = tell(one)
    const { text, rows } = told
    const when = told.when ?? timeOf(one.steps)
    const whose = one.ranks.length && rows.length <= FEW ? listed(rows.map(table.call)) : headOf(one, when)
    return {
      text, rows, note: text.startsWith('没有找到') ? '' : noteOf(one), ...rows.length === 1 ? { name: table.call(rows[0]) } : rows.length && { whose },
      asked: one.aims.find(({ measure }) => measure?.value)?.measure?.called,
      thing: table.who ? undefined : one.named.at(0)?.called ?? (rows.length === 1 ? table.call(rows[0]) : undefined),
      isOfAll: isOfAll(one), arePeople: table.unit.includes('位') || table.isOfPeople === true, shared: { when, by: name, people: table.who && rows.length ? rows.map(table.who) : undefined, whom: whomIn(one, rows) },
      next(said) {
        const before = kept(one, said, told, when)
        return { ...hear(said, before), isOfAll: false, isAmong: Boolean(before.rows?.length ?? before.named) }
      },
    }
  }
  /** What is to come, and what people mean at any time, was asked of no other days. */
  const hasOwnTime = ({ when, by }: Shared) => by !== name && (table.usual?.name === '' || when !== undefined && isAhead(when))
  return { name, hear: (said, before) => hear(said, before && hasOwnTime(before) ? { ...before, when: undefined } : before), table: table as unknown as Table<never> }
}
