/** How much there is of something: how many rows, how many people, or what the rows have together. */
import type { Fen } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import type { Said } from '../../tools/hearing/said'
import type { Table, Value } from './table'
import type { Measure, Understood } from './understood'
import { daysOf, type When } from './when'

export const money = (fen: number) => `${yuanWords(Math.round(fen) as Fen)}元`

export const amountIn = <Row>({ of, during }: Pick<Value<Row>, 'of' | 'during'>, when?: When): (row: Row) => number => during?.(when) ?? of!

export const tellValue = <Row>({ unit, tell }: Pick<Value<Row>, 'unit' | 'tell'>, amount: number, row?: Row): string =>
  tell?.(amount, row) ?? (unit.startsWith('元') ? money(amount) : `${Math.round(amount * 10) / 10}${unit[0]}`)

export const sumOf = <Row>(value: Value<Row>): Measure<Row> => ({
  value, called: value.called,
  of(rows, when) { const of = amountIn(value, when); return rows.reduce((sum, row) => sum + (of(row) || 0), 0) },
  tell: (amount, row) => tellValue(value, amount, row),
})

export const countOf = <Row>(table: Table<Row>): Measure<Row> =>
  table.isOfPeople ? peopleOf(table) : { called: '', of: rows => rows.length, tell: count => `${Math.round(count * 10) / 10}${table.unit[0]}` }

/** Two of one name are two. */
export const peopleOf = <Row>({ who }: Table<Row>): Measure<Row> => ({ called: '', of: rows => new Set(rows.map(who!)).size, tell: count => `${Math.round(count * 10) / 10}位` })

const OF_EACH = /[一每](?:单|笔|次|张|个?人|个?客|个?会员|位)|客单价|(?:客人|顾客|会员)平均/
export const isMean = ({ about, wants }: Said) => wants.usual || about.includes('客单价')
/** "平均一天几笔"; weekends and workdays are compared by one day of each. */
export const isDaily = <Row>({ at, values = [] }: Table<Row>, said: Said) =>
  isMean(said)
  && !OF_EACH.test(said.about)
  && !(at && values.some(({ isEach, said: words }) => isEach && words.test(said.about)))
  && (at !== undefined || /[一每]天/.test(said.about) && values.some(({ during }) => during))
  || said.weekdaySides.length > 0

/** What the mean is taken of: a day, a person, or one of the rows. */
function meanOf<Row>(table: Table<Row>, said: Said, measure: Measure<Row>): Measure<Row> {
  // Who comes on two days is a customer of both.
  const all = table.isOfPeople && !measure.value ? { ...measure, of: (rows: Row[]) => rows.length } : measure
  if (isDaily(table, said)) return { ...all, by: '天', of: (rows, when) => all.of(rows, when) / (when ? daysOf(when).length : 1) }
  const isOfPeople = table.who && /(?:个?人|个?客|会员|位)/.test(said.about) && !/[单笔次]/.test(said.about)
  const [sum, by] = [measure.value ? measure : sumOf(table.values![0]), isOfPeople ? peopleOf(table) : countOf(table)]
  return { ...sum, by: isOfPeople ? '位' : table.unit[0], of: (rows, when) => sum.of(rows, when) / (by.of(rows) || 1) }
}

/** What they want to know: what they ask for, or what they look for most of. */
export function measureOf<Row>({ aims: asks, ranks, table, said }: Pick<Understood<Row>, 'aims' | 'ranks' | 'table' | 'said'>): Measure<Row> {
  const asked = asks.find(({ measure }) => measure)?.measure
  const value = ranks.find(({ value }) => value)?.value ?? (table.at ? undefined : nearest(table.values ?? [], said.about, 0, 0))
  const measure = asked ?? (value ? sumOf(value) : table.isSum ? sumOf(table.values![0]) : countOf(table))
  return (isMean(said) || said.weekdaySides.length) && table.values ? meanOf(table, said, measure) : measure
}

/** The one whose words stand nearest to a place, in its own clause; before it rather than after it, and what says more rather than less. */
export function nearest<Value extends { said: RegExp }>(values: Value[], text: string, from: number, to: number, most = Infinity): Value | undefined {
  const [start, end] = [text.lastIndexOf('，', from) + 1, text.indexOf('，', to)]
  const clause = text.slice(start, end < 0 ? undefined : end)
  const distance = ({ said }: Value) => Math.min(...Array.from(clause.matchAll(new RegExp(said, 'g')), match => {
    const [first, last] = [start + match.index, start + match.index + match[0].length]
    return (last <= from ? from - last : first >= to ? first - to + 0.5 : 0) - match[0].length / 100
  }))
  const known = values.map(value => ({ value, distance: distance(value) })).filter(one => one.distance < Infinity && one.distance <= most)
  return known.sort((a, b) => a.distance - b.distance).at(0)?.value
}
