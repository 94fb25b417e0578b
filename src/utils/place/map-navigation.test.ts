/*
 * Checks that a missing, empty or zero coordinate calls `fail` once instead of opening a map.
 */
import { expect, test, vi } from 'vitest'
import { openMapNavigation } from './map-navigation'

test.each([[undefined, 114.31], ['', '114.31'], [30.52, 0]])('the place %o, %o is unknown to any map', async (latitude, longitude) => {
  const fail = vi.fn()
  await openMapNavigation({ latitude, longitude, fail })
  expect(fail).toHaveBeenCalledOnce()
})
