/** Whoever makes a sample town at whatever moment finds it alive, and its pages tell one story. */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { shopMembers } from '../../loyalty/members/tables'
import { startBackend } from '../../runtime/backend'
import { makeSampleTown } from '../../runtime/town'
import { placesOf, toldOf } from '../../sales/figures/one-word'
import { faultsOfPurchases } from '../../sales/purchases/adds-up'
import { clockOf, keepTime } from '../town-time'

afterEach(() => {
  vi.useRealTimers()
  keepTime()
})

test.each<[string, moment: string, zone?: string]>([
  ['New Year’s Eve, late', '2026-12-31T23:30'], ['the first of a month, after midnight', '2027-03-01T00:10'], ['a Monday morning', '2027-05-10T08:00'],
  ['the Spring Festival', '2027-02-06T12:00'], ['a day that most years lack', '2028-02-29T12:00'], ['the 31st', '2027-03-31T18:00'],
  ['noon in Boston, a month after summer time ended', '2027-12-08T12:00', 'America/New_York'],
])('%s', async (_, moment, zone) => {
  keepTime(zone)
  vi.useFakeTimers({ now: new Date(moment), toFake: ['Date'] })
  const folder = mkdtempSync(join(tmpdir(), 'moment-'))
  writeFileSync(join(folder, 'town.db'), makeSampleTown())
  // It is opened elsewhere.
  keepTime()
  const { store, tokens, url, close } = await startBackend({ port: 0, dataFolder: folder })
  onTestFinished(async () => { await close(); rmSync(folder, { recursive: true }) })
  expect(clockOf()).toBe(moment.slice(11))
  expect([...faultsOfLedger(store), ...faultsOfPurchases(store)]).toEqual([])

  const ask = async (path: string, body?: object, kind: 'merchant' | 'member' = 'merchant', id = 1) => {
    const headers = { 'Content-Type': 'application/json', token: tokens.issue({ kind, id }) }
    return (await (await fetch(`${url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })).json()).data
  }
  const { memberId } = store.first(shopMembers, { shopId: 1 }, '-purchases')!
  const places = placesOf(ask, memberId, store.count(shopMembers, { shopId: 1 }))
  const told = await Promise.all(Object.entries(places).map(async ([word, places]) => ({ word, numbers: await toldOf(places) })))
  expect(told.filter(({ numbers }) => new Set(Object.values(numbers)).size > 1)).toEqual([])
})
