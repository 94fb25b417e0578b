/** How much there is of something: how many rows, how many people, or what the rows have together. */
import type { Fen } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { Table, Value } from './table'
import type { When } from './when'

export interface Measure<Row> {
  /** Said before the number: 花了. */
  called: string
  /** Without one they are counted. */
  value?: Value<Row>
  of: (rows: Row[], when?: When) => number
  tell: (amount: number, row?: Row) => string
}

export const money = (fen: number) => `${inYuan(fen as Fen)}元`

export const amountIn = <Row>({ of, during }: Pick<Value<Row>, 'of' | 'during'>, when?: When): (row: Row) => number => during?.(when) ?? of!

export const tellValue = <Row>({ unit, tell }: Pick<Value<Row>, 'unit' | 'tell'>, amount: number, row?: Row): string =>
  tell?.(amount, row) ?? (unit.startsWith('元') ? money(amount) : `${Math.round(amount * 10) / 10}${unit[0]}`)

export const sumOf = <Row>(value: Value<Row>): Measure<Row> => ({
  value, called: value.called,
  of(rows, when) { const of = amountIn(value, when); return rows.reduce((sum, row) => sum + of(row), 0) },
  tell: (amount, row) => tellValue(value, amount, row),
})

export const countOf = <Row>({ unit }: Pick<Table<Row>, 'unit'>): Measure<Row> => ({ called: '', of: rows => rows.length, tell: count => `${Math.round(count * 10) / 10}${unit[0]}` })

/** Two of one name are two. */
export const peopleOf = <Row>({ who }: Table<Row>): Measure<Row> => ({ called: '', of: rows => new Set(rows.map(row => { const { id, name } = who!(row); return id ?? name })).size, tell: count => `${Math.round(count * 10) / 10}位` })

/** The one whose words stand nearest to a place, in its own clause; before it rather than after it. */
export function nearest<Value extends { said: RegExp }>(values: Value[], text: string, from: number, to: number): Value | undefined {
  const [start, end] = [text.lastIndexOf('，', from) + 1, text.indexOf('，', to)]
  const clause = text.slice(start, end < 0 ? undefined : end)
  const distance = ({ said }: Value) => Math.min(...Array.from(clause.matchAll(new RegExp(said, 'g')), match => {
    const [first, last] = [start + match.index, start + match.index + match[0].length]
    return last <= from ? from - last : first >= to ? first - to + 0.5 : 0
  }))
  const known = values.map(value => ({ value, distance: distance(value) })).filter(one => one.distance < Infinity)
  return known.sort((a, b) => a.distance - b.distance).at(0)?.value
}
