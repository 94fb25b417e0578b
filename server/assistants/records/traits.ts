/** What a question says is true of the rows that it means, each with its own days: "上个月来过、这个月没来的". */
import { dayAfter, dayOf } from '../../core/town-time'
import { type Period, TAKEN } from '../../tools/hearing/period'
import type { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import type { Table, Trait } from './table'
import type { Step } from './understood'
import { type When, whenText, within } from './when'

interface Match<Row> { trait: Trait<Row>; at: number; end: number; isNot: boolean; isOpposite: boolean }

const NOT = new RegExp(`(?:(?<!(?<!没)有)没有?|不|未)(?:再|来|怎么|人|在我这|是(?:店员|员工)?|店员|员工)?${TAKEN}*$`)
const OPPOSITE = /停|关|(?<![取拿领卖带])走|离职|不[干做]/

/** "来不来" denies nothing. */
const plainly = (about: string) => about.replace(/(\p{Script=Han})[不没]\1/gu, `$1${TAKEN}${TAKEN}`)

function matchesIn<Row>(traits: Trait<Row>[], about: string, reading: Reading): Match<Row>[] {
  const plain = plainly(about)
  const found: Match<Row>[] = []
  for (const trait of traits) {
    for (let match = reading.take(trait.said); match; match = reading.take(trait.said)) {
      const [at, end] = [match.index, match.index + match[0].length]
      const isOpposite = OPPOSITE.test(match[0]) && !OPPOSITE.test(trait.called)
      const isDenied = /(?<!快)[没未]/.test(plain.slice(at, end)) || NOT.test(plain.slice(0, at))
      // "停用的员工" are those of whom it isn't so, "没停用的" those of whom it is.
      found.push({ trait, at, end, isNot: isDenied !== isOpposite, isOpposite })
    }
  }
  return found
}

/** Of which rows it is true, at that time. */
export function isSo<Row>({ is, on, during }: Trait<Row>, when?: When): (row: Row) => boolean {
  const isMeant = when ? within(when) : () => true
  return on ? row => [on(row)].flat().some(time => time && isMeant(time)) : during?.(when) ?? is!
}

const clauseOf = (text: string, at: number) => text.slice(0, at).split('，').length

/** "第一次来的，上个月有几个": nothing else in the clause could have that time. */
const ONLY_COUNTS = new RegExp(`^${TAKEN}+(?:又|都)?有?(?:几|多少|谁|哪些|哪几)[个位人]*$`)

/** A time belongs to what comes after it in its clause, else to what stands before it. */
function ownerOf<Row>(day: Period, timed: Match<Row>[], about: string): Match<Row> | undefined {
  const clause = clauseOf(about, day.at)
  const isAlone = ONLY_COUNTS.test(about.split('，')[clause - 1])
  const near = timed.filter(one => isAlone ? one.at < day.at : clauseOf(about, one.at) === clause)
  return near.find(({ end }) => end > day.at) ?? near.at(-1)
}

export const denied = <Row>({ called, not }: Trait<Row>): string => not ?? `没${called.replace('了', '')}`

/** "卖卡卖了多少" says it once, with its day where it has one; "能不能登录，我记得停了" asks once. */
function isSaidAgain<Row>(one: Step<Row>, at: number, steps: Step<Row>[]): boolean {
  const isSame = (other: Step<Row>) => other.trait === one.trait && (other.isNot === one.isNot || one.isOpposite === true && !other.isOpposite)
  const before = steps.slice(0, at).filter(isSame)
  if (one.when) return before.some(({ what }) => what === one.what)
  return before.length > 0 || steps.some(other => isSame(other) && other.when !== undefined)
}

/** The days that no trait takes belong to the rows, or to what is asked of them. */
export function traitsIn<Row>({ traits = [] }: Table<Row>, said: Said, reading: Reading): { steps: Step<Row>[]; free: Period[] } {
  const { about, days, hours, weekdays, wants } = said
  const found = matchesIn(traits, about, reading)
  // "这个月办的比上个月多吗" asks twice of the same.
  const isTwice = days.length > 0 && wants.comparison && found.length === 1
  const timed = isTwice ? [] : found.filter(({ trait }) => trait.on ?? trait.during).sort((a, b) => a.at - b.at)
  const whenOf = (one: Match<Row>): When | undefined => {
    const day = days.find(day => ownerOf(day, timed, about) === one)
    // "上个月来过的哪几个没来了" asks who hasn't come since.
    const before = one.isNot && !day ? days.find(day => timed.some(other => other.trait === one.trait && !other.isNot && ownerOf(day, timed, about) === other)) : undefined
    if (before && before.to < dayOf()) return { name: '后来', from: dayAfter(before.to, 1), to: dayOf() }
    if (!day) return one.trait.usual
    const { name, from, to } = one.trait.isAhead ? day.ahead : day
    return { name, from, to, hours, weekdays }
  }
  const steps = found.map((one): Step<Row> => {
    const { trait, at, isNot, isOpposite } = one
    const when = isTwice ? undefined : whenOf(one)
    return {
      at, trait, limited: trait.shows, isNot, isOpposite, when, what: `${when ? whenText(when) : ''}${isNot ? denied(trait) : trait.called}`,
      narrow(rows, other) {
        const is = isSo(trait, isTwice ? other : when)
        return rows.filter(row => is(row) !== isNot && (trait.can?.(row) ?? true))
      },
    }
  })
  return { steps: steps.filter((one, at) => !isSaidAgain(one, at, steps)).sort((a, b) => a.at - b.at), free: days.filter(day => !ownerOf(day, timed, about)) }
}
