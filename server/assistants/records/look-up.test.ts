/** What a language model looks up means what it says. */
import { expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { cards } from '../../loyalty/cards/tables'
import { shopMembers } from '../../loyalty/members/tables'
import { openTown } from '../../runtime/town'
import { payments } from '../../sales/payments/tables'
import { tablesOf } from '../adviser/tables'
import { soldByDay } from '../adviser/tables/goods'
import { lookUp } from './look-up'

/**
 * Asks lookUp for records of shop 1 and checks how the answers relate to each other and to the
 * rows in the store. Requests go through find, which builds the tables anew for each call, and
 * figures are then picked out of the Chinese answer text. The tests share one store, and two of
 * them change rows in it without putting them back, so later tests see renamed members and cards
 * with other counts of uses.
 */
const store = openTown()
const shop = store.find(shops, 1)!
interface Found { count?: number; who?: string; sums?: string; only?: string; groups_in_all?: number; groups?: string[]; rows?: string[] }
const find = (wanted: Parameters<typeof lookUp>[1]) => lookUp([...tablesOf(store, { ...shop }, ''), soldByDay({ store, shop })], wanted, dayOf(shop.createdAt)) as Promise<Found>
/**
 * `before` is regex source, so anchors and lookaheads work in it. Where nothing matches the result
 * is NaN, which fails every greater or less comparison, but two NaN pass toBe.
 */
const numberIn = (text: string, before: string) => Number(new RegExp(`${before}([\\d.]+)`).exec(text)?.[1])

test('a weekday counts as often as it came since there are records, and the best is the one with the best day', async () => {
  const { groups } = await find({ table: 'takings', by: 'weekday' })
  expect(groups).toHaveLength(7)
  // In "周日：106笔；收款：5819元；8天平均每天13.3笔，收款：727.38元" the lookahead stops at 8, the number of Sundays.
  for (const text of groups!) expect(numberIn(text, '；(?=\\d+天平均)')).toBeLessThan(12)
  // The greedy part skips the total of 5819 and reaches the daily mean, 727.38.
  const means = groups!.map(text => numberIn(text, '平均.*收款：'))
  expect(means).toEqual(means.toSorted((a, b) => b - a))
})

test('groups are as many as were asked for, and may begin with the smallest', async () => {
  const { groups, groups_in_all, only } = await find({ table: 'takings', by: 'day', limit: 3, least_first: true })
  // Groups equal to the last one are listed too, up to ten, so exactly three needs the third and
  // fourth smallest days to differ.
  expect(groups).toHaveLength(3)
  expect(groups_in_all).toBeGreaterThan(30)
  expect(only).toContain('最少的3组')
})

test('of what has no date, days choose those of whom the condition was true then, and each condition may have its own', async () => {
  const [from, to] = [dayAfter(dayOf(), -30), dayOf()]
  // A limit of 0 leaves out the rows but still counts. The last request ties the days to 入会 alone,
  // with no from or to.
  const [all, joined, again, own] = await Promise.all([{}, { only: ['入会'], from, to }, { only: ['入会', '又来过'], from, to }, { only: [`入会${from}到${to}`, '又来过'] }].map(one => find({ table: 'members', limit: 0, ...one })))
  expect(joined.count).toBeGreaterThan(again.count!)
  expect(joined.count).toBeLessThan(all.count!)
  expect(own.count).toBe(again.count)
  const [users, payers, counters] = await Promise.all(['用过卡', '用过储值卡', '用过次卡'].map(one => find({ table: 'members', only: [one], limit: 0 })))
  for (const { count } of [payers, counters]) expect(count).toBeLessThan(users.count!)
  const cards = await find({ table: 'cards', only: ['卖出'], by: 'month' })
  expect(cards.groups![0]).toMatch(/^20\d\d-\d\d：\d+张/)
  // Without 卖出 there is no day to take a month from, so an error naming that condition comes back
  // instead of groups.
  expect(await find({ table: 'cards', by: 'month' })).toMatchObject({ error: expect.stringContaining('卖出') as string })
})

test('two of one name are told apart, and nobody gets the sum of both', async () => {
  const joined = new Set(store.all(shopMembers, { shopId: 1 }).map(({ memberId }) => memberId))
  // An empty array flattens to nothing, which drops payments without a member.
  const buyers = store.all(payments, { shopId: 1, state: 'success' }).flatMap(({ memberId }) => memberId ?? [])
  const [member, stranger] = [buyers.find(id => joined.has(id))!, buyers.find(id => !joined.has(id))!]
  for (const id of [member, stranger]) store.change(members, id, { nickname: '巷口的阿满' })
  store.change(shopMembers, store.first(shopMembers, { shopId: 1, memberId: member })!.id, { name: null })
  // No `by` is given: groups appear because the words match two people, and only if they have more
  // than two payments between them.
  const { count, sums, groups } = await find({ table: 'takings', words: '阿满' })
  // toEqual ignores undefined properties, so this demands that both are missing.
  expect({ count, sums }).toEqual({})
  expect(groups!.map(text => text.split('：')[0]).sort()).toEqual(['巷口的阿满', '巷口的阿满（不是会员）'])
})

test('whom the words name keeps their place among all, and equals share one', async () => {
  const { rows } = await find({ table: 'members', sort_by: '来过', limit: 40 })
  const places = rows!.map(row => numberIn(row, '^第'))
  const times = rows!.map(row => numberIn(row, '来过：'))
  // Equals take the place of the first among them: 9, 7, 7, 5 visits give 1, 2, 2, 4.
  expect(places).toEqual(times.map(time => times.indexOf(time) + 1))
  const [name] = rows![12].split('；')
  // Only the name is searched, but `name` still holds its place, so the place must be the same
  // when one person is listed alone.
  expect((await find({ table: 'members', words: name.replace(/^第\d+：/, ''), sort_by: '来过' })).rows![0]).toContain(name)
})

test('a limit is one of each row, or of each group', async () => {
  const { count, rows } = await find({ table: 'takings', at_least: 50, at_most: 99, limit: 40 })
  // Holds only while no more than 40 payments fit, since rows are cut there and the count isn't.
  expect(count).toBe(rows!.length)
  for (const row of rows!) expect(numberIn(row, '；收款：')).toBeGreaterThanOrEqual(50)
  const { groups } = await find({ table: 'takings', by: 'who', at_least: 500 })
  for (const group of groups!) expect(numberIn(group, '收款：')).toBeGreaterThanOrEqual(500)
  // Of cards, how many there are.
  const [most, ...others] = (await find({ table: 'cards', by: 'part' })).groups!
  expect(others).not.toHaveLength(0)
  // The largest count becomes the lower limit, so a second part with as many cards would stay as
  // well and fail this.
  expect((await find({ table: 'cards', by: 'part', at_least: numberIn(most, '：') })).groups).toEqual([most])
})

test('of two that are equal nobody is told one', async () => {
  const { rows } = await find({ table: 'goods', sort_by: '库存', least_first: true, limit: 1 })
  expect(new Set(rows!.map(row => numberIn(row, '库存：')))).toEqual(new Set([30]))
  // The limit was 1, but the second row has the same stock as the first, so the list grows to two.
  expect(rows).toHaveLength(2)
})

test('who came for the first time in these days isn’t old by coming again', async () => {
  const days = { from: dayAfter(dayOf(), -25), to: dayOf() }
  const [all, old, begun] = await Promise.all([{}, { only: ['老客'] }, { only: ['新客'] }].map(async one => numberIn((await find({ table: 'visits', ...days, ...one })).who!, '一共')))
  // Anyone counted as both old and new would make the sum larger than the whole.
  expect(old + begun).toBe(all)
})

test('a card that was sold is no payment without a coupon', async () => {
  const counts = await Promise.all([{}, { only: ['用券'] }, { without: ['用券'] }, { only: ['卖卡充值'] }].map(async one => (await find({ table: 'takings', ...one })).count!))
  // Card sales must be missing from both coupon counts, or they would be added twice.
  expect(counts[0]).toBe(counts[1] + counts[2] + counts[3])
})

test('who comes in the morning and again at night spent at each time what they bought then', async () => {
  const spent = await Promise.all([{}, { to_hour: 14 }, { from_hour: 14 }].map(async one => numberIn((await find({ table: 'visits', ...one })).sums!, '花了：')))
  // A visit at 14 has to fall on one side only; closeness allows for decimal fractions.
  expect(spent[1] + spent[2]).toBeCloseTo(spent[0])
})

test('a card is nearly used up where little is left of it, not where nothing is', async () => {
  const [first, second, third] = store.all(cards, { shopId: 1, kind: 2 })
  // The index becomes the uses left: 0, 1 and 2.
  for (const [at, { id }] of [first, second, third].entries()) store.change(cards, id, { usesLeft: at })
  const { rows } = await find({ table: 'cards', only: ['快用完', '次卡'], limit: 40 })
  expect(rows!.filter(row => /还剩：[12]次/.test(row))).toHaveLength(2)
  expect(rows!.join()).not.toContain('还剩：0次')
})

test('a name is found by what people shorten it to', async () => {
  // 珍珠茶 skips a sign in the middle of 珍珠奶茶, so it is no plain substring of it.
  expect((await find({ table: 'sold', words: '珍珠茶' })).count).toBeGreaterThan(0)
})
