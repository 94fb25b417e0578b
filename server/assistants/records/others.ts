/** What a question narrows besides by words that stand in the rows: "提到雨伞的", and by what it leaves out: "除了小满". */
import type { Reading } from '../../tools/hearing/reading'
import { isNoun } from '../../tools/hearing/words'
import { ANYTHING } from './passed'
import type { Table } from './table'
import { isSo, type Step } from './traits'
import { lately } from './when'

/** Of what was written longer ago nobody knows the words. */
const LATELY = 90

/** What else they name is looked for in what stands written. */
export function writtenIn<Row>({ text, rows, said, usual = lately(LATELY) }: Table<Row>, reading: Reading, isMeant: boolean): Step<Row>[] {
  const isSearched = text && (isMeant || said.test(reading.text))
  const left = isSearched ? reading.left().filter(word => (word.length > 1 || isNoun(word)) && !ANYTHING.test(word)) : []
  if (!left.length) return []
  const isLonger = usual.from < lately(LATELY).from || usual.name === ''
  const all = rows(isLonger ? usual : lately(LATELY))
  return left.filter(word => all.some(row => text!(row).includes(word))).map(word => {
    reading.cover(new RegExp(word))
    return { at: reading.text.indexOf(word), what: `说到“${word}”`, narrow: some => some.filter(row => text!(row).includes(word)) }
  })
}

/** "除了小满", "不算卖卡的": a trait, rows that they name, or words that stand in them. */
export function leftOut<Row>(table: Table<Row>, words: string): Step<Row> | undefined {
  const { traits = [], named, call, at, text, people } = table
  const rows = named?.(words).flatMap(one => one.rows) ?? []
  const isNamed = (row: Row) => rows.some(other => other === row || call(other) === call(row))
  if (rows.length) return { at: -1, isExcept: true, what: `除了${rows.map(call).join('和')}`, narrow: all => all.filter(row => !isNamed(row)) }
  const trait = traits.find(({ said }) => said.test(words))
  const is = trait && isSo(trait)
  if (is) return { at: -1, isExcept: true, what: trait.not ?? `不是${trait.called}`, narrow: all => all.filter(row => !is(row)) }
  return at ?? text ?? people ? withoutWords(table, words) : undefined
}

/** "除了豆豆那杯珍珠奶茶", "除了搬家和推拿" */
function withoutWords<Row>({ call, text, who, people }: Table<Row>, words: string): Step<Row> {
  const all = words.replace(/了$/, '').split(/[和跟与、]/)
  const theirs = all.flatMap(word => people?.(word).filter(({ called }) => called === word).flatMap(({ rows }) => rows) ?? [])
  const said = all.map(one => one.split(/[那这][个杯份次单笔条张款位]?|的/).filter(part => part.length > 1)).filter(parts => parts.length)
  const isSaid = (row: Row) => who !== undefined && theirs.includes(who(row)) || said.some(parts => parts.every(part => `${call(row)}${text?.(row) ?? ''}`.includes(part)))
  return { at: -1, isExcept: true, what: `除了${words}`, narrow: some => some.filter(row => !isSaid(row)) }
}
