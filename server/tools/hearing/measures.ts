/** How old, how heavy, how long, how many: what somebody says of themselves, and the bounds that a shop sets. */
import { NUMBER, numberOf } from './numbers'
import { TAKEN } from './period'

const [HOUR, HALF_DAY, DAY] = [60, 5 * 60, 24 * 60]

/** What can be compared, each with its units. Time is in minutes, weight in half kilos. */
const units = {
  age: { 岁: 1 },
  weight: { 公斤: 2, 千克: 2, 斤: 1, 克: 1 / 500 },
  money: { 元: 1, 块钱: 1, 块: 1 },
  time: { 分钟: 1, 小时: HOUR, 钟头: HOUR, 天: DAY, 星期: 7 * DAY, 周: 7 * DAY, 月: 30 * DAY, 年: 365 * DAY },
  way: { 公里: 1000, 里路: 500, 米: 1 },
  people: { 个人: 1, 人: 1, 位: 1, 口人: 1, 个小孩: 1, 个孩子: 1 },
  cars: { 辆: 1, 台车: 1 },
  floors: { 楼: 1, 层: 1 },
} satisfies Record<string, Record<string, number>>
export type Kind = keyof typeof units

export interface Measure {
  of: Kind
  /** As it stands there: "十五天". */
  said: string
  from: number
  to: number
}

/** "三月" is a month's name, and "三个月" so long. */
const unitNames = Object.values(units).flatMap(Object.keys).sort((a, b) => b.length - a.length).join('|').replace('月', '(?<=[个半])月')
const kindOf = (unit: string) => (Object.keys(units) as Kind[]).find(kind => unit in units[kind])!
const AMOUNT = `(${NUMBER}|半)(?:多|来)?个?(半)?`
const MEASURE = new RegExp(`(?:${AMOUNT}(?:${unitNames})?[到至-])?${AMOUNT}(${unitNames})(?:(?<=块)([二三四五六七八九]|一(?=$|[，, ]))(?![十百千万个斤两杯盆份条只瓶张件]))?(?!卡|以?后再|付)`, 'g')

const LEAST = /(?:满|超过|至少|最低消费|提前|每次|过了?)$/
const LEAST_AFTER = /^(?:起|以上|才|可取|送[到达]|到(?=$|，))/
const MOST = /(?:不超过|最多|不到|可停|含|免费借|保修|限)$/
const MOST_AFTER = /^(?:以?内|之内|以下|可[换退]|保修|用完)/

const amountOf = (number: string, half?: string) => (number === '半' ? 0.5 : numberOf(number)) + (half ? 0.5 : 0)

/** "五岁起" is from five on, "十五天可退" up to fifteen; what has no bound is just so much. */
export function measuresIn(text: string): Measure[] {
  return Array.from(text.matchAll(MEASURE), ({ 0: said, 1: first, 2: firstHalf, 3: last, 4: lastHalf, 5: unit, 6: tenths = '零', index }) => {
    const of = kindOf(unit)
    const worth = (units[of] as Record<string, number>)[unit]
    const [before, after] = [text.slice(0, index), text.slice(index + said.length)]
    // Half a day is a morning, and "三块五" is 3.5.
    const to = said === '半天' ? HALF_DAY : amountOf(last, lastHalf) * worth + numberOf(tenths) / 10
    if (first) return { of, said, from: amountOf(first, firstHalf) * worth, to }
    if (MOST.test(before) || MOST_AFTER.test(after)) return { of, said, from: 0, to }
    return LEAST.test(before) || LEAST_AFTER.test(after) ? { of, said, from: to, to: Infinity } : { of, said, from: to, to }
  })
}

/** "我今年五十八了" */
const AGE = new RegExp(`(?:今年|${TAKEN}|才|快|都|[我妈爸他她])(${NUMBER})(?:岁|了|(?=[ ，吗]|$))`)

/** What they say of themselves, also where they name no unit. */
export function measuresSaid(text: string): Measure[] {
  const [said = '', years] = AGE.exec(text) ?? []
  return [...measuresIn(text), ...years ? [{ of: 'age' as const, said, from: numberOf(years), to: numberOf(years) }] : []]
}

/** A bound lets more than one value through. */
export const isBound = ({ from, to }: Measure) => from !== to

const sizeOf = ({ from, to }: Measure) => to === Infinity ? from : to
/** Who cancels "提前一小时" does it just then. */
export function exactly(measure: Measure): Measure {
  const value = sizeOf(measure)
  return { ...measure, from: value, to: value }
}

export interface Miss { bound: Measure; value: Measure }

/** Days and minutes are about different things. */
const isAlike = (one: Measure, other: Measure) => one.of === other.of && (one.of !== 'time' || sizeOf(one) >= DAY === sizeOf(other) >= DAY)

/** The first bound that a value doesn't keep; undefined where all are kept, nothing where none can be compared. */
export function missed(bounds: Measure[], values: Measure[]): Miss | 'kept' | undefined {
  const pairs = bounds.filter(isBound).flatMap(bound => values.filter(value => isAlike(bound, value)).slice(0, 1).map(value => ({ bound, value })))
  // A set for four is for four.
  const isSame = !pairs.length && bounds.some(bound => values.some(({ of, from }) => of === bound.of && from === bound.from))
  return pairs.find(({ bound, value }) => value.to < bound.from || value.from > bound.to) ?? (pairs.length || isSame ? 'kept' : undefined)
}
