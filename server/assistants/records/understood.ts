/** One question as one table understands it: whom and what it means, which of them, and what it wants to know. */
import type { Limit } from '../../tools/hearing/limits'
import type { Said } from '../../tools/hearing/said'
import type { Fact, Named, Part, PersonId, Table, Trait, Value } from './table'
import type { When } from './when'

/** How much there is of something. */
export interface Measure<Row> {
  /** Said before the number: 花了. */
  called: string
  /** Of what it is the mean: 天, 笔. */
  by?: string
  /** Without one they are counted. */
  value?: Value<Row>
  of: (rows: Row[], when?: When) => number
  tell: (amount: number, row?: Row) => string
}

export interface Aim<Row> { at: number; measure?: Measure<Row>; fact?: Fact<Row> }

/** By what the rows are put together, so that each of it is told: days, hours, people. */
export interface Grouping<Row> { of: Part<Row>['of']; /** The words that say so. */ words: RegExp; unit: string; by?: 'day' | 'week' | 'month' | 'hour' | 'weekday' | 'person'; /** In a time's own order, not by size. */ isTime?: boolean }

/** Who is first among the rows: "花得最多的五个". */
export interface Rank<Row> {
  at: number
  isLeast: boolean
  count: number
  value?: Value<Row>
  /** The latest, or the first that there was. */
  isOfTime?: boolean
}

/** Each thing that is said narrows the rows further. */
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
  /** Whose they are, as they were called. */
  isPerson?: boolean
  whom?: string
  /** The time that it speaks of. */
  when?: When
  /** It leaves something out. */
  isExcept?: boolean
  /** Of what there is a limit. */
  limited?: Value<Row>
}

/** What the table can't tell apart; the answer says so where it has a name: "晚上的分不出来". */
export interface Passed { weight: number; name?: string }

export interface Understood<Row> {
  table: Table<Row>
  said: Said
  /** Those of whom was told before: "里面有几个办了卡". */
  base?: Row[]
  named: Named<Row>[]
  steps: Step<Row>[]
  /** They ask of one thing what nothing here knows: all of it is told. */
  isOfWhole: boolean
  /** Nothing is said of those that are over. */
  isOfStanding?: boolean
  /** They speak of a single one by what stands in it: "说伞丢了的那条". */
  isDefinite: boolean
  ranks: Rank<Row>[]
  /** What all of them together may reach, or each day: "到一千没有". */
  goals: Limit[]
  whens: When[]
  aims: Aim<Row>[]
  grouping?: Grouping<Row>
  /** How much of the sentence is understood, from 0 to 1. */
  explained: number
  left: string[]
  /** Whom or what they name, and nobody and nothing is called so; and how much is understood besides. */
  unknown?: string
  besides: number
  /** Words are left over, and nothing that they say chooses or asks for anything: all there is would be told. */
  isVague: boolean
  /** They speak of this table, or of one of its rows. */
  isNamed: boolean
  /** They name nothing of it, nor what it is about: "总共花了多少" after one regular is asked of him. */
  isOfAll: boolean
  /** What was said and is known to be told apart nowhere. */
  untold: string[]
  passed: Passed[]
}

/** What was told before: its rows, and whose they are, by which another table goes on. */
export interface Before<Row> {
  rows?: Row[]
  /** The same, where they have names: whoever asks on means these. */
  named?: Named<Row>[]
  people?: PersonId[]
  /** How these were called. */
  whom?: string
  when?: When
  /** Which table told of that time. */
  by?: string
}

export interface Told<Row> {
  text: string
  /** Of whom it told: of those the next question may go on. */
  rows: Row[]
  /** All that were compared. */
  all?: Row[]
  /** The day that was found. */
  when?: When
}
