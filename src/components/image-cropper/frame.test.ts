/*
 * Checks that `placed` keeps the square frame covered. Both pictures have a shorter side of 500,
 * so they share the least scale 280 / 500 = 0.56; there the longer side leaves (1000 × 0.56 − 280)
 * / 2 = 140 to move each way.
 */
import { expect, test } from 'vitest'
import { coverScale, placed } from './frame'

const FRAME = 280
const wide = { width: 1000, height: 500 }
const high = { width: 500, height: 1000 }

test.each([
  ['a wide picture moves sideways alone', wide, { scale: 0.56, x: 999, y: 50 }, { scale: 0.56, x: 140, y: 0 }],
  ['a high one up and down alone', high, { scale: 0.56, x: -50, y: -999 }, { scale: 0.56, x: 0, y: -140 }],
  ['it never gets smaller than the frame', wide, { scale: 0.1, x: 0, y: 0 }, { scale: 0.56, x: 0, y: 0 }],
  ['nor larger than four times that', wide, { scale: 9, x: 0, y: 0 }, { scale: 2.24, x: 0, y: 0 }],
  ['made smaller, it is pulled back over the frame', wide, { scale: 0.56, x: 500, y: 300 }, { scale: 0.56, x: 140, y: 0 }],
])('%s', (_, picture, wanted, result) => {
  expect(coverScale(picture, FRAME)).toBe(0.56)
  const { scale, x, y } = placed(picture, FRAME, wanted)
  // Rounding hides floating-point remainders. Adding 0 turns -0 into 0, which `toEqual` would
  // otherwise tell apart.
  expect([scale, x + 0, y + 0].map(value => Math.round(value * 100) / 100 + 0)).toEqual([result.scale, result.x, result.y])
})
