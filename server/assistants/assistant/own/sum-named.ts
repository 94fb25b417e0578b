/** Sums of money that somebody names: "八块", "三块五", "98元". */
import type { Fen } from '../../../../src/types/numbers'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Named } from '../../records/table'

const SUM = new RegExp(`(${NUMBER})[元块]([一二三四五六七八九1-9](?![个张次十百]))?钱?`, 'g')
/** "超过五百", "一百以内" name no single one. */
const LIMIT = { before: /(?:超过|不到|大于|小于|满|至少|最多)$/, after: /^的?(?:以[上下内]|左右|多)/ }

const isLimit = (text: string, { index, 0: said }: RegExpMatchArray) => LIMIT.before.test(text.slice(0, index)) || LIMIT.after.test(text.slice(index! + said.length))

const sumsIn = (text: string): { at: number; called: string; sum: Fen }[] =>
  Array.from(text.matchAll(SUM)).filter(match => !isLimit(text, match)).map(({ index, 0: called, 1: yuan, 2: tenths = '零' }) => ({ at: index, called, sum: Math.round(numberOf(yuan) * 100 + numberOf(tenths) * 10) as Fen }))

/** "那八块钱是哪来的" names the one of just this sum. */
export const namedBySum = <Row>(text: string, rows: Row[], sumOf: (row: Row) => number): Named<Row>[] => sumsIn(text).flatMap(({ at, called, sum }) => {
  const own = rows.filter(row => Math.abs(sumOf(row)) === sum)
  return own.length ? [{ at, called, rows: own, name: '' }] : []
})
