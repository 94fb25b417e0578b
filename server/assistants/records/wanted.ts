/** What a language model asks of a table. What can't be read says how it can: the model mends it. */
import { literally } from '../../../src/shared/literally'
import { endOfMonth } from '../../core/town-time'
import { type Amount, amountsOf, type AnyTable, traitsOf } from './row-text'
import type { Source } from './source'
import { isSo } from './traits'
import { EVER, isEver, type When } from './when'

export interface Wanted {
  table: string
  from?: string
  to?: string
  from_hour?: number
  to_hour?: number
  weekdays?: number[]
  only?: string[]
  without?: string[]
  words?: string
  by?: By
  sort_by?: string
  /** In yuan where it is money. */
  at_least?: number
  at_most?: number
  least_first?: boolean
  limit?: number
}
export const parts = ['day', 'month', 'weekday', 'hour', 'who', 'part', 'is'] as const
export type By = typeof parts[number]
const OF_TIME: By[] = ['day', 'month', 'weekday', 'hour']

/** "2026-11", "2026-11-01到2026-11-20" */
function daysSaid(text: string): When | undefined {
  const days = text.match(/\d{4}-\d\d(?:-\d\d)?/g) ?? []
  const last = days.at(-1)
  return last && { name: '', from: `${days[0]}-01`.slice(0, 10), to: last.length < 10 ? endOfMonth(`${last}-01`) : last } || undefined
}

/** All that there ever was, unless days are named. */
function timeOf({ from, to, from_hour, to_hour, weekdays }: Wanted): When | undefined {
  const [first, last] = [daysSaid(from ?? EVER.from)?.from, daysSaid(to ?? EVER.to)?.to]
  const hours = from_hour === undefined && to_hour === undefined ? undefined : { name: '', from: (from_hour ?? 0) * 60, to: (to_hour ?? 24) * 60, at: 0 }
  return first && last ? { name: '', from: first, to: last, hours, weekdays: weekdays && { name: '', days: weekdays.map(day => day % 7) } } : undefined
}

/** "来过2026-11", "入会2026-11-01到2026-11-20": a condition may have days of its own. */
const OWN_DAYS = /[（(\s]*\d{4}-\d\d.*$/

function conditionsOf(table: AnyTable, wanted: Wanted, when: When) {
  // Small models write a single one without its list.
  const [only, without] = [wanted.only ?? [], wanted.without ?? []].map(said => [said].flat())
  const all = [...only, ...without].map((said, at) => {
    const called = said.replace(OWN_DAYS, '')
    return { called, own: daysSaid(said), isMeant: at < only.length, trait: traitsOf(table).find(one => one.called === called || one.not === called) }
  })
  // Who joined in those days may have come again at any time.
  const first = table.at ? undefined : all.find(({ trait, isMeant }) => isMeant && trait?.on)
  const isNarrowed = (one: typeof all[number]) => !one.own && (!first || one === first) && !one.trait?.is
  const conditions = all.flatMap(one => {
    if (!one.trait) return []
    const { trait, own, called, isMeant } = one
    const is = isSo(trait, own ?? (isNarrowed(one) && !isEver(when) ? when : undefined))
    return (row: never) => (is(row) !== (trait.not === called)) === isMeant && (trait.can?.(row) ?? true)
  })
  return {
    unknown: all.flatMap(({ trait, called }) => trait ? [] : called), on: first?.trait?.on,
    /** Those that the days narrow. */
    narrowed: all.filter(isNarrowed).map(({ called }) => called),
    /** Of some rows nobody knows them. */
    unsure: all.flatMap(({ trait, called }) => trait?.can ? called : []), isSo: (row: never) => conditions.every(is => is(row)),
  }
}

/** People shorten names: 肩颈十次卡 is 肩颈舒缓十次卡. Of several each is meant: 老徐和陈叔. */
function saysIn(words: string) {
  const said = new RegExp([words, ...words.split(/[、，,和跟]/).filter(one => one.length > 1)].map(one => Array.from(one, literally).join('[^，；：]{0,4}')).join('|'))
  return (text: string) => said.test(text)
}

export interface Asked extends Omit<ReturnType<typeof conditionsOf>, 'unknown' | 'on'> {
  table: AnyTable
  when: When
  by?: By
  /** When each row was, or what is said of it. */
  timeOf?: (row: never) => string
  says?: (text: string) => boolean
  amounts: Amount[]
  sorting?: Amount
  /** How much each row must have, or each group. */
  hasEnough?: (row: never) => boolean
  hasEnoughInAll?: (group: { count: number; sums: Record<string, number> }) => boolean
}

const listed = (names: string[]) => [...new Set(names)].join('、') || '没有'

export function read(sources: Source[], wanted: Wanted): Asked | { error: string } {
  const { by, words, sort_by: sortBy, at_least: least = -Infinity, at_most: most = Infinity } = wanted
  const table = sources.find(({ name }) => name === wanted.table)?.table
  if (!table) return { error: `没有这张表，有：${listed(sources.map(({ name }) => name))}` }
  const when = timeOf(wanted)
  if (!when) return { error: '日期写成2026-12-01这样' }
  const { unknown, on, ...conditions } = conditionsOf(table, wanted, when)
  if (unknown.length) return { error: `这张表不分“${unknown.join('、')}”，能分的：${listed(traitsOf(table).map(({ called }) => called))}。名字写在words里` }
  const both = [wanted.only ?? []].flat().find(one => [wanted.without ?? []].flat().includes(one))
  if (both) return { error: `“${both}”不能又要又不要：说的是两段日子，就各写各的，比如${both}2026-11` }
  const time = table.at ?? (on && ((row: never) => [on(row)].flat()[0]!))
  if (by && OF_TIME.includes(by) && !time) return { error: `这张表没有日期，要按日子分，先在only里写一个：${listed(traitsOf(table).flatMap(({ on, called }) => on ? called : []))}` }
  const amounts = amountsOf(table, when)
  const sorting = amounts.find(({ key, value }) => [key, value.called].includes(sortBy ?? ''))
  if (sortBy && !sorting) return { error: `这张表没有“${sortBy}”这个数，有：${listed(amounts.map(({ key }) => key))}` }

  const isLimited = least > -Infinity || most < Infinity
  // "谁办了两张卡" counts cards, no money.
  const amount = sorting ?? (by && !table.isSum ? undefined : amounts.at(0))
  const isOfGroups = by !== undefined && !amount?.value.isEach
  const isWithin = (number: number) => { const told = amount?.value.unit.startsWith('元') ? number / 100 : number; return told >= least && told <= most }
  return {
    table, when, by, ...conditions, timeOf: time, says: words ? saysIn(words) : undefined, amounts, sorting,
    ...isLimited && (isOfGroups ? { hasEnoughInAll: ({ count, sums }) => isWithin(amount ? sums[amount.key] : count) } : amount && { hasEnough: row => isWithin(amount.of(row)) }),
  }
}
