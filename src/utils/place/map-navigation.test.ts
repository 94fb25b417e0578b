import { expect, test, vi } from 'vitest'
import { navigationLink, openMapNavigation } from './map-navigation'

test.each([
  ['ios', 'iosamap://navi?sourceApplication=Vorlane&lat=30.52&lon=114.31&dev=0&style=2'],
  ['android', 'androidamap://navi?sourceApplication=Vorlane&lat=30.52&lon=114.31&dev=0&style=2'],
  ['harmonyos', 'androidamap://navi?sourceApplication=Vorlane&lat=30.52&lon=114.31&dev=0&style=2'],
  ['windows', undefined],
])('on %s navigation opens by %s', (platform, link) => {
  expect(navigationLink(platform, 30.52, 114.31)).toBe(link)
})

test.each([[undefined, 114.31], ['', '114.31'], [30.52, 0]])('the place %o, %o is unknown to any map', async (latitude, longitude) => {
  const fail = vi.fn()
  await openMapNavigation({ latitude, longitude, fail })
  expect(fail).toHaveBeenCalledOnce()
})
