/** What a question says and a table can't tell apart: the more it passes over, the less it is meant. */
import { literally } from '../../../src/shared/literally'
import { dayOf } from '../../core/town-time'
import { isThing } from '../../tools/hearing/needs'
import { type Period, toCome } from '../../tools/hearing/period'
import { isNoun, isRare } from '../../tools/hearing/words'
import { wantsDay } from './aims'
import type { Passed, Understood } from './understood'
import { isToCome } from './when'

interface Read<Row> extends Pick<Understood<Row>, 'table' | 'said' | 'aims' | 'ranks' | 'steps' | 'whens'> {
  /** Days that no trait has taken. */
  free: Period[]
  leavesOut: boolean
  /** They ask how many there are of something else. */
  isMissed: boolean
  /** Others tell what they ask. */
  isElsewhere: boolean
}

/** Whether it is another on other days: what members spent is, and how many they are isn't. */
export function isTimed<Row>({ table, said: { about }, aims: asks, ranks, steps }: Pick<Read<Row>, 'table' | 'said' | 'aims' | 'ranks' | 'steps'>): boolean {
  const { at, isThing, values = [] } = table
  const told = [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value = values.at(0) }) => value), ...steps.map(({ limited }) => limited)]
  // Who asks how many there are wants nothing else that they name.
  const named = asks.some(({ measure }) => measure) ? [] : values.filter(({ said }) => said.test(about))
  // "新会员比上个月多吗" asks twice who joined.
  const isOfTimes = steps.some(({ trait, when }) => (trait?.on ?? trait?.during) && !when)
  return Boolean(at ?? isThing) || isOfTimes || asks.some(({ fact }) => fact?.isTimed) || [...told, ...named].some(value => value?.during)
}

/** "哪几样" asks for no payments. */
const UNIT = /(?:哪[一几]?|[这那]几?)([张笔单条封款样种杯份])/g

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

type Rule = [isPassed: unknown, weight: number, name?: string]

export function passedOver<Row>(read: Read<Row>): Passed[] {
  const { table, said, aims: asks, steps, whens, free, leavesOut, isMissed, isElsewhere } = read
  const { about, hours, without, wants } = said
  const { at, isThing, isAhead, unit, who, values = [] } = table
  const hasFact = asks.some(({ fact }) => fact)
  const isCounted = (one: string) => unit.includes(one) || values.some(value => value.unit.includes(one))
  // Rows that stand as they are now have no days.
  const isOfNow = !(at ?? isThing)
  const isUntimed = isOfNow && !isTimed(read)
  const all: Rule[] = [
    [table.never?.test(about), 2],
    [isElsewhere, 4],
    [without && !leavesOut, 2, without],
    [table.hasNoHours && hours, 1, hours?.name],
    [isUntimed && free.length, 1, free.at(0)?.name],
    [isUntimed && hours && !steps.some(({ when }) => when?.hours), 1, hours?.name],
    [isOfNow && free.some(({ from }) => from > dayOf()), 1],
    [isOfNow && !hasFact && wantsDay(said), 2, '哪天、几点'],
    // What is to come hasn't been, and what has been isn't to come.
    [isAhead && (wants.usual || wants.last), 1],
    [isAhead ? free.some(day => !toCome(day)) : at && whens.some(isToCome), 1],
    // They count something else, or people where none are known.
    [isMissed && !hasFact, 2],
    [!Array.from(about.matchAll(UNIT)).every(([, one]) => isCounted(one)), 1],
    [table.isSum && said.counts === 'people' && !wants.usual, 1],
    [!who && !unit.includes('位') && about.includes('谁'), 2],
  ]
  return all.filter(([isPassed]) => isPassed).map(([, weight, name]) => ({ weight, name }))
}
