import { expect, test } from 'vitest'
import { topUpOf } from './top-up'

test.each([
  [1, 2, 0.02, 1.02], [50, 2, 1.02, 51.02], [100, 2, 2.04, 102.04], [500, 2, 10.2, 510.2], [1000, 2, 20.41, 1020.41],
  ['１００', 2, 2.04, 102.04], ['.5', 2, 0.01, 0.51], [100, 0, 0, 100], ['', 2, 0, 0], ['abc', 2, 0, 0], [100, 100, 0, 0],
])('%s yuan at %i %% cost %d more: %d', (received, rate, fee, pay) => {
  expect(topUpOf(received, rate)).toMatchObject({ fee, pay })
})
