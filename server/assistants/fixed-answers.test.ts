import { expect, test } from 'vitest'
import type { Written } from '../tools/hearing/lessons'
import { faultsIn } from './fixed-answers'

const section = (name: string, more: Partial<Written> = {}): Written => ({ name, wish: 'howCoupon', isUsual: false, notes: {}, ...more })
const usual = section('怎么发券', { isUsual: true, text: '点“+”。' })
const inCode = { answers: { 券发了几张: () => '三张' } }

test.each<[fault: RegExp | undefined, files: Written[], code?: Record<string, unknown>]>([
  [undefined, [usual, section('券发了几张')]],
  // A wish that only the records answer needs none.
  [undefined, [usual, section('券发了几张'), section('今天收了多少', { wish: 'takings', isUsual: true })]],
  [/“怎么停券” has no answer/, [usual, section('券发了几张'), section('怎么停券')]],
  [/“怎么发券” has no answer/, [{ ...usual, text: undefined }, section('券发了几张'), section('怎么停券', { text: '点“停用”。' })], { 怎么停券: '点“停用”。' }],
  [/“券发了几张” has two answers/, [usual, section('券发了几张', { text: '很多。' })]],
  [/“怎么发券” names two answers/, [usual, section('券发了几张'), usual]],
  [/“券发了几张” has an answer in the code, and stands nowhere/, [usual]],
  [/nobody tells: the code doesn't name the wish "# howCards"/, [usual, section('券发了几张'), section('怎么办卡', { wish: 'howCards', text: '点“开卡”。' })]],
  [/a place that nobody fills: \{那家点\}/, [{ ...usual, text: '问{那家点}。' }, section('券发了几张')], { 怎么发券: '问{那家点}。' }],
  [/a note that nobody knows: "=hour"/, [{ ...usual, notes: { hour: '不行' } }, section('券发了几张')]],
])('answers and questions that fit together, or not: %s', (fault, files, code = { 怎么发券: '点“+”。' }) => {
  const answers = { ...code, ...inCode.answers }
  const faults = faultsIn(files, new Map(Object.keys(answers).map(name => [name, { answers }])), { notes: ['hours'], places: ['那家店'] })
  expect(faults).toEqual(fault ? [expect.stringMatching(fault)] : [])
})
