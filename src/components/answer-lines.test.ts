/*
 * Checks how `lineReader` splits a line of an answer into marked parts. One reader, built for two
 * names, serves all cases, and `told` flattens its result into a string with the line's kind, its
 * mark and brackets around each marked part.
 */
import { expect, test } from 'vitest'
import { lineReader } from './answer-lines'

const read = lineReader(['藕香人家', 'A+'])
const told = (line: string) => {
  const { kind, mark = '', parts } = read(line)
  return `${kind} ${mark}${parts.map(({ text, as }) => as ? `[${as} ${text}]` : text).join('')}`
}

// Near misses count here: 120 is a phone number after 打 but a price in 120元, and 3.5元 doesn't open
// a point numbered 3.
test.each([
  ['藕香人家和A+，人均62元，10:00-20:30', 'text [name 藕香人家]和[name A+]，人均[number 62元]，[number 10:00-20:30]'],
  ['打电话问一声：0715-5550109。', 'text 打电话问一声：[phone 0715-5550109]。'],
  ['方远（电话13800000004）', 'text 方远（电话[phone 13800000004]）'],
  ['先打 12356，再打 120 或 110', 'text 先打 [phone 12356]，再打 [phone 120] 或 [phone 110]'],
  ['写信到 service@vorlane.example。', 'text 写信到 [mail service@vorlane.example]。'],
  ['也可以打 96110', 'text 也可以打 [phone 96110]'],
  ['一共120元，打折后110元', 'text 一共[number 120元]，打折后[number 110元]'],
  ['· 家宴代金券（50元），藕香人家', 'point ·[name 家宴代金券]（[number 50元]），藕香人家'],
  ['1. 3位会员没来了。发一条消息', 'point 1.[name 3位会员没来了]。发一条消息'],
  ['（按本店记录统计）', 'note 按本店记录统计'],
  ['3.5元一份', 'text [number 3.5元]一份'],
])('%s', (line, expected) => expect(told(line)).toBe(expected))
