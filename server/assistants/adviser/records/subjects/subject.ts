/**
 * One engine for whatever a shop has many of: its members, goods, coupons, cards, staff, bookings.
 * A question narrows them step by step, by what it says of them: "上个月入会的人有几个用了券", "消费前三名里哪个最久没来".
 * Here stands what such a table holds; `steps.ts` reads the question by it, `several.ts` answers.
 */
import type { Days } from '../../../../tools/hearing/period'
import type { Asked } from '../../question'

/** Something that is true of some of them. */
export interface Trait<Row> {
  said: RegExp | ((asked: Asked) => RegExp | undefined)
  /** 用过券, said after its days; those of whom it isn't true are called by 没 before it. */
  what: (asked: Asked, days?: Days) => string
  /** Where that would sound wrong. */
  not?: string
  whose: (asked: Asked, days?: Days) => (row: Row) => boolean
  /** The days that are meant where they name none. */
  usual?: (asked: Asked) => Days | undefined
  /** Their own record tells it alone. */
  isUsual?: boolean
  /** It is so now, whatever days are named beside it. */
  isNow?: boolean
}

/** Something that each of them has more or less of. */
export interface Figure<Row> {
  /** 花, 库存 */
  said: RegExp
  /** How it is asked for beside something else: "花了多少". */
  asked?: RegExp
  /** 消费, before a limit. */
  called: string
  /** In what a limit of it is counted. */
  unit?: string
  /** 花得最多 */
  most: string
  least: string
  of: (row: Row, asked: Asked, days?: Days) => number
  tell: (value: number, row: Row) => string
  /** What they have together makes sense. */
  isSum?: boolean
}

export interface Subject<Row> {
  /** 位 and 会员 */
  unit: string
  called: string
  all: (asked: Asked, days?: Days) => Row[]
  /** The days that are meant where they name none. */
  usual?: () => Days
  name: (row: Row, asked: Asked) => string
  /** Whether they leave it out by what it is, not by its name. */
  leaves?: (row: Row, asked: Asked) => boolean
  /** By what they may be left out, where it is more than their name. */
  words?: (row: Row, asked: Asked) => string
  /** Tells two of one name apart. */
  tail?: (row: Row) => string | undefined
  traits: Trait<Row>[]
  /** The last is the usual one. */
  figures: Figure<Row>[]
  /** Those that they name, to set them beside each other. */
  named?: (asked: Asked) => Row[]
  /** What these records leave out. */
  without?: string
  /** What is told here even where nothing else is said: their own record doesn't know it. */
  alone?: ('named' | 'trait' | 'not' | 'rank' | 'sum')[]
  /** How many there are is enough; nobody asks for each. */
  isCounted?: boolean
}
