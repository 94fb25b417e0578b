/** What a question narrows besides by words that stand in the rows: "提到雨伞的", and by what it leaves out: "除了小满". */
import type { Reading } from '../../tools/hearing/reading'
import { isNoun } from '../../tools/hearing/words'
import { ANYTHING } from './passed'
import { LATELY } from './phrases'
import type { Table } from './table'
import { isSo } from './traits'
import type { Step } from './understood'
import { lately } from './when'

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

/** "除了小满", "不算卖卡的", "除了豆豆那杯珍珠奶茶": rows that they name, a trait, or words that stand in them. */
export function leftOut<Row>({ traits = [], named, call, at, text, who, people }: Table<Row>, words: string): Step<Row> | undefined {
  const without = (what: string, isMeant: (row: Row) => boolean): Step<Row> => ({ at: -1, isExcept: true, what, narrow: all => all.filter(row => !isMeant(row)) })
  const rows = named?.(words).flatMap(one => one.rows) ?? []
  if (rows.length) return without(`除了${rows.map(call).join('和')}`, row => rows.some(other => call(other) === call(row)))
  const trait = traits.find(({ said }) => said.test(words))
  if (trait) return without(trait.not ?? `不是${trait.called}`, isSo(trait))
  if (!(at ?? text ?? people)) return undefined
  const all = words.split(/[和跟与、]/)
  const theirs = all.flatMap(word => people?.(word).filter(({ called }) => called === word).flatMap(one => one.rows) ?? [])
  const said = all.map(one => one.split(/[那这][个杯份次单笔条张款位]?|的/).filter(part => part.length > 1)).filter(parts => parts.length)
  return without(`除了${words}`, row => theirs.includes(who?.(row)) || said.some(parts => parts.every(part => `${call(row)}${text?.(row) ?? ''}`.includes(part))))
}
