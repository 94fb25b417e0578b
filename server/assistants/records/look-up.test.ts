/** What a language model looks up means what it says. */
import { expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { openTown } from '../../runtime/town'
import { tablesOf } from '../adviser/tables'
import { soldByDay } from '../adviser/tables/goods'
import { lookUp } from './look-up'

const store = openTown()
const shop = store.find(shops, 1)!
interface Found { count: number; days?: string; only?: string; groups_in_all?: number; groups?: { days: number; count: number }[] }
const find = (wanted: Parameters<typeof lookUp>[1]) => lookUp([...tablesOf(store, shop, ''), soldByDay({ store, shop })], wanted, dayOf(shop.createdAt)) as Promise<Found>

test('a weekday counts as often as it came since there are records', async () => {
  const { groups } = await find({ table: 'takings', by: 'weekday' })
  expect(groups).toHaveLength(7)
  for (const { days } of groups!) expect(days).toBeLessThan(12)
})

test('groups are as many as were asked for, and may begin with the smallest', async () => {
  const { groups, groups_in_all, only } = await find({ table: 'takings', by: 'day', limit: 3, least_first: true })
  expect(groups).toHaveLength(3)
  expect(groups_in_all).toBeGreaterThan(30)
  expect(only).toContain('最少的3组')
})

test('of what has no date, days choose those of whom the condition was true then', async () => {
  const [all, joined] = [await find({ table: 'members' }), await find({ table: 'members', only: ['入会'], from: dayAfter(dayOf(), -7), to: dayOf() })]
  expect(joined.count).toBeGreaterThan(0)
  expect(joined.count).toBeLessThan(all.count / 2)
  expect(joined.days).toBeUndefined()
})

test('a name is found by what people shorten it to', async () => {
  expect((await find({ table: 'sold', words: '珍珠茶' })).count).toBeGreaterThan(0)
})
