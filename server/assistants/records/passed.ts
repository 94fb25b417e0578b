/** What a question says and a table can't tell apart: the more it passes over, the less it is meant. */
import { dayOf } from '../../core/town-time'
import { isThing } from '../../tools/hearing/needs'
import { type Period, toCome } from '../../tools/hearing/period'
import type { Said } from '../../tools/hearing/said'
import { isNoun, isPerson, isRare, personIn } from '../../tools/hearing/words'
import { wantsDay } from './aims'
import type { Passed, Understood } from './understood'
import { isToCome } from './when'

interface Read<Row> extends Pick<Understood<Row>, 'table' | 'said' | 'named' | 'grouping' | 'untold' | 'aims' | 'ranks' | 'steps' | 'whens'> {
  /** Days that no trait has taken. */
  free: Period[]
  leavesOut: boolean
  /** They ask how many there are of something else. */
  isMissed: boolean
  /** Others tell what they ask. */
  isElsewhere: boolean
}

/** Whether it is another on other days: what members spent is, and how many they are isn't. */
export function isTimed<Row>({ table, aims: asks, ranks, steps, whens }: Pick<Read<Row>, 'table' | 'aims' | 'ranks' | 'steps' | 'whens'>): boolean {
  const { at, isThing, values = [] } = table
  const told = [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value = values.at(0) }) => value), ...steps.map(({ limited }) => limited)]
  // "新会员比上个月多吗" asks twice who joined.
  const isOfTimes = whens.length > 1 && steps.some(({ trait, when }) => (trait?.on ?? trait?.during) && !when)
  return Boolean(at ?? isThing) || isOfTimes || asks.some(({ fact }) => fact?.isTimed) || told.some(value => value?.during)
}

/** "哪几样" asks for no payments. */
const UNIT = /(?:哪[一几]?|[这那][几两三四]?)([张笔单条封款样种杯份])/g

/** Said of anything that is counted, paid or done. */
export const ANYTHING = new RegExp(`^(?:${'人 客 客人 老客 顾客 会员 单 单子 笔 钱 块 生意 时候 东西 情况 项目 来 去 完 爱 存 放 发 新 好 最好 领 利 买 做 开 老 掉 出来 进来 回来 过来 多不多 登记 突然 每 提到 算 下来 算下来 超过 行不行 不算 不止 老板 老板娘 老公 老婆 爱人 媳妇 儿子 女儿'.replaceAll(' ', '|')})+$`)

/** Words that nobody took, those side by side as one: 烫染. */
const together = (about: string, left: string[]) => left.reduce<string[]>((all, word) => {
  const last = all.at(-1)
  return last && about.includes(last + word) ? [...all.slice(0, -1), last + word] : [...all, word]
}, [])

/** What nobody took: the answer says so. */
export const leftWords = ({ said: { about }, left }: { said: Pick<Said, 'about'>; left: string[] }): string[] => together(about, left).filter(word => !ANYTHING.test(word))

/** Whom or what they name, and nobody and nothing here is called so: of all the others nobody asked. */
export function unknownIn<Row>({ table, said, left }: Pick<Understood<Row>, 'table' | 'said' | 'left'>): string | undefined {
  const { who, named, text } = table
  if (who && !text) return personIn(said.about) ?? left.find(isPerson)
  // Whatever stands written may be looked for, and in a list of goods what is none of them.
  if (who ? !table.said.test(said.about) : !(named ?? text)) return undefined
  const isCalled = (words: string) => words.length > 1 && !/^\d/.test(words) && (said.about.startsWith(words) || left.some(word => words.includes(word) && (isThing(word) || isRare(word) && isNoun(word))))
  return leftWords({ said, left }).find(isCalled)
}

const WHICH = /什么(?!时|样|都|也)|啥(?!时)/
/** "来了几个人" */
const OF_PEOPLE = /(?:几|多少)多?个?位?(?:人|客|顾客)|(?:客人|顾客|来的?人|客流)(?:数|量|都|比|是|最|变|多|少)|来得?最[多少]/
type Rule = [isPassed: unknown, weight: number, name?: string]

export function passedOver<Row>(read: Read<Row>): Passed[] {
  const { table, said, named, grouping, untold, aims: asks, steps, whens, free, leavesOut, isMissed, isElsewhere } = read
  const { about, hours, without, wants } = said
  const { at, isThing, isAhead, unit, who, values = [] } = table
  const hasFact = asks.some(({ fact }) => fact)
  const isCounted = (one: string) => unit.includes(one) || values.some(value => value.unit.includes(one))
  // Rows that stand as they are now have no days.
  const isOfNow = !(at ?? isThing)
  const isUntimed = isOfNow && !isTimed(read)
  const all: Rule[] = [
    [table.never?.test(about), 2],
    [untold.length, 0.5],
    // Of a setting they speak by its name.
    [isThing && !named.length && !table.said.test(about), 2],
    [isElsewhere, 4],
    [without && !leavesOut, 2, without],
    [table.hasNoHours && hours, 1, hours?.name],
    [isUntimed && !hasFact && free.length, 1, free.at(0)?.name],
    [isUntimed && hours && !steps.some(({ when }) => when?.hours), 1, hours?.name],
    [isOfNow && !hasFact && free.some(({ from }) => from > dayOf()), 1],
    [isOfNow && !hasFact && wantsDay(said), 2, '哪天、几点'],
    // What is to come hasn't been, and what has been isn't to come.
    [isAhead && (wants.usual || wants.last), 1],
    [isAhead ? free.some(day => !toCome(day)) : at && whens.some(isToCome), 1],
    // "什么卡" asks which of several there are.
    [!hasFact && !isThing && !table.text && !grouping && WHICH.test(about), 1],
    // They count something else, or people where none are known.
    [isMissed && !hasFact, 2],
    [!Array.from(about.matchAll(UNIT)).every(([, one]) => isCounted(one)), 1],
    [table.isSum && OF_PEOPLE.test(about), 1],
    [!who && !unit.includes('位') && about.includes('谁'), 2],
  ]
  return all.filter(([isPassed]) => isPassed).map(([, weight, name]) => ({ weight, name }))
}
