/** What a question says and a table can't tell apart: the more it passes over, the less it is meant. */
import { literally } from '../../../src/shared/literally'
import { dayOf } from '../../core/town-time'
import { isThing } from '../../tools/hearing/needs'
import { type Period, toCome } from '../../tools/hearing/period'
import type { Said } from '../../tools/hearing/said'
import { isNoun, isRare } from '../../tools/hearing/words'
import { asksWhen } from './asks'
import type { Table } from './table'
import type { Understood } from './understood'
import { isToCome } from './when'

export interface Passed { weight: number; /** The answer says so: "晚上的分不出来". */ name?: string }

interface Read<Row> extends Pick<Understood<Row>, 'table' | 'said' | 'asks' | 'ranks' | 'steps' | 'grouping' | 'whens'> {
  /** Days that no trait has taken. */
  free: Period[]
  leavesOut: boolean
  /** They ask how many there are of something else. */
  isMissed: boolean
  /** How often somebody did it is counted. */
  isOften: boolean
  /** Others tell what they ask. */
  isElsewhere: boolean
}

/** Whether it is another on other days: what members spent is, and how many they are isn't. */
export function isTimed<Row>({ table, said: { about }, asks, ranks, steps }: Pick<Read<Row>, 'table' | 'said' | 'asks' | 'ranks' | 'steps'>): boolean {
  const { at, isThing, values = [] } = table
  const told = [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value = values.at(0) }) => value), ...steps.map(({ limited }) => limited)]
  // Who asks how many there are wants nothing else that they name.
  const named = asks.some(({ measure }) => measure) ? [] : values.filter(({ said }) => said.test(about))
  return Boolean(at ?? isThing) || asks.some(({ fact }) => fact?.isTimed) || [...told, ...named].some(value => value?.during)
}

const UNIT = /(?:哪[一几]?|[这那]几?)([张笔单条封款样种杯份])/g
/** "哪几样" asks for no payments. */
const isCounted = <Row>({ unit, values = [] }: Table<Row>, { about }: Said) =>
  Array.from(about.matchAll(UNIT)).every(([, one]) => unit.includes(one) || values.some(value => value.unit.includes(one)))

type Rule = [isPassed: unknown, weight: number, name?: string]

/** Rows that stand as they are now have no days and no single payments. */
function asNow<Row>(read: Read<Row>): Rule[] {
  const { said, free, asks } = read
  return [
    [!isTimed(read) && free.length, 1, free.at(0)?.name],
    [free.some(({ from }) => from > dayOf()), 1],
    [asksWhen(said) && !asks.some(({ fact }) => fact), 1],
    [said.hours && !isTimed(read) && !read.steps.some(({ when }) => when?.hours), 1, said.hours?.name],
  ]
}

/** What is to come hasn't been, and what has been isn't to come. */
function ahead<Row>({ said: { about, wants, days }, grouping, free }: Read<Row>): Rule[] {
  const isOfPast = wants.usual || wants.last || /[订买约点]过/.test(about) || grouping?.isTime && !days.length
  return [[isOfPast, 1], [free.some(day => !toCome(day)), 1]]
}

/** They count something else, or people where none are known. */
function counted<Row>({ table, said, asks, ranks, isMissed, isOften }: Read<Row>): Rule[] {
  const { about, counts, limit } = said
  const hasFact = asks.some(({ fact }) => fact)
  return [
    [isMissed && !hasFact, 2],
    [!isCounted(table, said), 1],
    [!table.at && /一[单笔](?:就|超过|满|付|花|买)/.test(about), 1],
    // "谁拉得最多" of those who were brought.
    [hasFact && ranks.some(({ value }) => !value) && /(?:谁|哪)[^，]*得最/.test(about), 2],
    [table.isSum && counts === 'people', 1],
    [isOften && limit?.isTimes, 1],
    [!table.who && !table.unit.includes('位') && about.includes('谁'), 2],
  ]
}

/** Said of anything that is counted, paid or done. */
export const ANYTHING = /^(?:人|客人?|老客|顾客|会员|单子?|钱|块|生意|时候|东西|情况)$/

/** Words that nobody took, those side by side as one: 烫染. */
const together = (about: string, left: string[]) => left.reduce<string[]>((all, word) => {
  const last = all.at(-1)
  return last && about.includes(last + word) ? [...all.slice(0, -1), last + word] : [...all, word]
}, [])

/** What narrows the rows and none of them tells: "用余额付的", "烫染的顾客", "男客人". */
export function untoldThings<Row>({ table, said: { about }, left }: Pick<Understood<Row>, 'table' | 'said' | 'left'>): string[] {
  const isOfPeople = (word: string) => new RegExp(`${literally(word)}的?(?:客人?|顾客|会员)`).test(about)
  const isNamed = (word: string) => table.at !== undefined && (isThing(word) || word.length > 1 && isRare(word) && isNoun(word))
  return together(about, left).filter(word => !ANYTHING.test(word) && (isNamed(word) || table.who !== undefined && isOfPeople(word)))
}

export function passedOver<Row>(read: Read<Row>): Passed[] {
  const { table, said: { about, hours, without }, whens, leavesOut } = read
  const all: Rule[] = [
    [table.never?.test(about), 2],
    [read.isElsewhere, 4],
    [without && !leavesOut, 2, without],
    [table.hasNoHours && hours, 1, hours?.name],
    ...table.at ?? table.isThing ? [] : asNow(read),
    ...table.isAhead ? ahead(read) : [[table.at && whens.some(isToCome), 1] satisfies Rule],
    ...counted(read),
  ]
  return all.filter(([isPassed]) => isPassed).map(([, weight, name]) => ({ weight, name }))
}
