/** A table as others ask it: how much of a question it understands, what it answers, and how the next question goes on with that. */
import type { Said } from '../../tools/hearing/said'
import { askedAgain, besideTime, isElliptic, isOtherTime } from './again'
import { compares } from './beside'
import { type Standing, standingIn } from './off'
import type { Table } from './table'
import { tell, type Told } from './tell'
import type { Step } from './traits'
import { type Before, chosen, understand, type Understood } from './understood'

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
  /** They call these rows by their name, or by one of them. */
  isNamed: boolean
  /** It says all that was told before, and more: "有几个，都是谁". */
  isWhole?: boolean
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
  /** What they called by its name, in their words: the next question is about it, too. */
  thing: string
  /** That is somebody: whatever else they have may be asked next. */
  isOfPerson: boolean
  /** There were none: whoever asks more of them is answered already. */
  isNone: boolean
  /** Nothing but how much or how many was asked. */
  isOfFigures: boolean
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

/** "桂花冻那张券", "会做饭的王姐的储值卡" */
const thingOf = <Row>({ named, steps }: Understood<Row>): string =>
  [...named, ...steps.filter(({ isPerson, trait }) => isPerson ?? trait?.isName)].sort((a, b) => a.at - b.at).map(({ called }) => called ?? '').join('')

const isOfPerson = <Row>({ table, named, steps }: Understood<Row>): boolean =>
  steps.some(({ isPerson, what }) => isPerson && what) || named.length > 0 && table.who !== undefined && !table.people

/** "昨天来过没，花了多少" asks of yesterday; who joined last month may have spent it at any time. */
const timeOf = <Row>(steps: Step<Row>[], isNone: boolean) => steps.findLast(({ when, trait }) => when && (isNone || trait?.isVisit))?.when

/** Of whom the next question speaks, where it goes on with the same table. */
function rowsFor<Row>(one: Understood<Row>, alone: Understood<Row>, { rows, all = rows, among = all, when }: Told<Row>): Row[] | undefined {
  const { said } = alone
  // What happened at another time are other rows.
  if (one.table.at && (said.days.length || said.hours)) return undefined
  const isOfOne = one.ranks.at(0)?.count === 1
  // "有几个人看了，谁没看" asks twice of all of them.
  // "昨天办了几张卡，谁办的" asks of the same ones.
  const isOther = (step: Step<Row>, { trait, isNot }: Step<Row>) => step.trait === trait ? Boolean(step.isNot) !== Boolean(isNot) : trait?.kind !== undefined && trait.kind === step.trait?.kind
  const isAgain = (step: Step<Row>) => step.trait !== undefined && alone.steps.some(other => isOther(step, other))
  const rest = one.steps.filter(step => !isAgain(step))
  const own = rest.length < one.steps.length ? chosen({ ...one, steps: rest }, when) : undefined
  // "哪款最贵，哪款最便宜": the second is looked for among all, too.
  const isNewRank = isOfOne && alone.ranks.some(({ value }) => value)
  const isOfAll = compares(said) || /各|分别/.test(said.about) || alone.grouping !== undefined || said.wants.sum && isOfOne
  const others = isOfAll ? all : rows
  const found = own ?? (isNewRank ? among : others)
  return found.length ? found : undefined
}

const WHO = /^[都具体分别各]*[是有]?(?:谁(?:[办买领付订写退用点]的)?|哪些|哪[几些]?[个位种张款]|什么|叫什么(?:名字)?)$/
/** "都是谁" wants the names of those who were counted. */
const withNames = <Row>(one: Understood<Row>): Understood<Row> =>
  ({ ...one, said: { ...one.said, wants: { ...one.said.wants, names: true } }, asks: one.asks.filter(({ measure }) => !measure || measure.value) })

export function source<Row>(name: string, table: Table<Row>): Source {
  const heard = (one: Understood<Row>): Heard => ({
    name,
    explained: one.explained,
    passed: one.passed.reduce((sum, { weight }) => sum + weight, 0),
    left: one.left,
    isNamed: one.named.length > 0 || table.said.test(one.said.about),
    tell: () => answerOf(one),
    standing: () => standingIn(one),
  })
  const hear = (said: Said, before?: Before<Row>) => heard(understand(table, said, before))
  const answerOf = (one: Understood<Row>): Answer => {
    const found = tell(one)
    const { text, rows, value } = found
    const when = found.when ?? (one.whens.length === 1 ? one.whens[0] : undefined)
    return {
      text, rows, note: text.startsWith('没有找到') ? '' : noteOf(one), thing: thingOf(one), isOfPerson: isOfPerson(one), isNone: !rows.length, name: rows.length === 1 ? table.call(rows[0]) : undefined,
      isOfFigures: !one.ranks.length && !one.said.wants.names && !one.steps.some(({ trait }) => trait) && !one.asks.some(({ fact }) => fact),
      shared: { when: when ?? timeOf(one.steps, !rows.length), people: table.who && rows.length ? rows.map(table.who) : undefined },
      next(said) {
        const alone = understand(table, said)
        if (isOtherTime(alone)) return heard(besideTime(one, alone))
        if (isElliptic(alone)) return heard(askedAgain(one, alone))
        const isOfPeople = table.who !== undefined || table.unit.includes('位')
        if (WHO.test(said.about) && (isOfPeople || !said.about.includes('谁')) && !one.ranks.length && !one.grouping) return { ...heard({ ...withNames(one), explained: 1 }), isWhole: true }
        // "吃饭花了多少，占几成"
        const isShareOfSame = said.wants.share && !alone.steps.length && !alone.asks.some(({ measure }) => measure?.value?.unit === '%')
        if (isShareOfSame) return heard({ ...one, said, explained: alone.explained })
        return hear(said, { rows: rowsFor(one, alone, { ...found, when }), when: when ?? timeOf(one.steps, false), value })
      },
    }
  }
  return { name, hear, table: table as unknown as Table<never> }
}
