/** A table as others ask it: how much of a question it understands, what it answers, and how the next question goes on with that. */
import type { Said } from '../../tools/hearing/said'
import { type Standing, standingIn } from './off'
import { headOf, listed } from './phrases'
import type { Table } from './table'
import { tell, type Told } from './tell'
import type { Step } from './traits'
import { type Before, understand, type Understood } from './understood'

/** What a table understood, whatever its rows are. */
export interface Heard {
  name: string
  explained: number
  /** How much it passes over. */
  passed: number
  /** Telling words that nobody took. */
  left: string[]
  tell: () => Answer
  /** Whether what they name works now. */
  standing: () => Standing | undefined
}

/** What other tables may go on with: whose the rows are, and their time. */
export type Shared = Pick<Before<never>, 'people' | 'when'>

export interface Answer {
  text: string
  /** What these records leave out, or where to change them. */
  note: string
  /** Reads what they ask next of those of whom it told. */
  next: (said: Said) => Heard
  shared: Shared
  /** Of several: 昨天来的客人. */
  whose?: string
  /** The one of whom it tells. */
  name?: string
  rows: unknown[]
}

export interface Source {
  name: string
  hear: (said: Said, before?: Shared) => Heard
  /** For who reads the rows themselves. */
  table: Table<never>
}

/** What is said of the one thing that they ask, or of all of it. */
function noteOf<Row>({ table, asks, ranks }: Understood<Row>): string {
  const values = [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value }) => value)]
  return values.find(value => value?.note)?.note ?? table.note ?? ''
}

/** "昨天来过没，花了多少" asks of yesterday; who joined last month may have spent it at any time. */
const timeOf = <Row>(steps: Step<Row>[]) => steps.findLast(({ when, trait }) => when && trait?.isVisit)?.when

/** Of whom the next question speaks, where it goes on with the same table. */
function rowsFor<Row>({ table, steps }: Understood<Row>, said: Said, { rows, all = rows }: Told<Row>): Row[] | undefined {
  const next = understand(table, said)
  // "多少单是会员下的，多少单是散客" asks twice of all of them.
  const isOther = ({ trait, isNot }: Step<Row>) => trait !== undefined && steps.some(step => step.trait === trait ? step.isNot !== isNot : trait.kind !== undefined && trait.kind === step.trait?.kind)
  // What happened at another time are other rows.
  if (table.at && (said.days.length || said.hours) || next.steps.some(isOther)) return undefined
  // "哪款最贵，哪款最便宜"
  return next.ranks.length ? all : rows
}

export function source<Row>(name: string, table: Table<Row>): Source {
  const hear = (said: Said, before?: Before<Row>): Heard => {
    const one = understand(table, said, before)
    const { explained, passed, left } = one
    return { name, explained, passed: passed.reduce((sum, { weight }) => sum + weight, 0), left, tell: () => answerOf(one), standing: () => standingIn(one) }
  }
  const answerOf = (one: Understood<Row>): Answer => {
    const told = tell(one)
    const { text, rows } = told
    const when = told.when ?? (one.whens.length === 1 ? one.whens[0] : timeOf(one.steps))
    return {
      text, rows, note: text.startsWith('没有找到') ? '' : noteOf(one), name: rows.length === 1 ? table.call(rows[0]) : undefined,
      whose: rows.length > 1 ? one.ranks.length ? listed(rows.map(table.call)) : headOf(one, when) : undefined,
      shared: { when, people: table.who && rows.length ? rows.map(table.who) : undefined },
      next: said => hear(said, { rows: rowsFor(one, said, told), when }),
    }
  }
  return { name, hear, table: table as unknown as Table<never> }
}
