import { afterAll, beforeAll, expect, test } from 'vitest'
import { monthDayText } from '../../../src/shared/format'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { bookPayment, openPayment, settlePayment } from '../../sales/payments/settle'
import { issueCard } from '../cards/holding'
import { cardTemplates } from '../cards/tables'
import { joinShop } from '../members/membership'

const SHOP = 1
const RESIDENT = 4
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; mid?: number; data: any; summary: Record<string, unknown> } // eslint-disable-line @typescript-eslint/no-explicit-any

async function ask(path: string, body?: object, merchant = 1): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: merchant }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}

test('counts, lists and figures speak of the same members', async () => {
  const { data } = await ask('merchant-dashboard/overview')
  const { total, active, dormant, lost, new: fresh } = data.members
  expect(active + dormant + lost + fresh).toBe(total)
  let strangers = 0
  for (const [stage, count] of Object.entries({ active, dormant, lost, new: fresh })) {
    const others = await ask(`merchant-dashboard/members?lifecycle=${stage}&is_joined=0&pageSize=50`)
    for (const { lifecycle, joinDate } of others.data.list) expect([lifecycle, joinDate]).toEqual([stage, undefined])
    strangers += others.data.total
    const list = await ask(`merchant-dashboard/members?lifecycle=${stage}&is_joined=1&pageSize=50`)
    expect(list.data.total).toBe(count)
    expect(new Set(list.data.list.map(({ lifecycle }: { lifecycle: string }) => lifecycle)).size).toBeLessThanOrEqual(1)
  }
  expect(strangers).toBe(data.members.notJoined)
  const everybody = (await ask('merchant-dashboard/members?sort=total_amount&pageSize=50')).data
  const spent = everybody.list.map(({ totalAmount }: { totalAmount: number }) => totalAmount)
  expect([everybody.total, spent]).toEqual([total + strangers, spent.toSorted((a: number, b: number) => b - a)])
  expect(data.total_members).toBe(total)
  expect((await ask('merchant-dashboard/members?type=stats')).data.total).toBe(total)
})

test('what is paid and put on a card stands in the history at once; cash never enters the shop’s wallet', async () => {
  const { store } = backend
  joinShop(store, SHOP, RESIDENT)
  const card = issueCard(store, store.find(cardTemplates, 1)!, { memberId: RESIDENT, paid: 0, method: 'gift' })
  const before = { ...(await ask(`merchant-dashboard/member/${RESIDENT}`)).data, wallet: balanceOf(store, walletOf('shop', SHOP)) }
  settlePayment(backend, openPayment(store, { shopId: SHOP, memberId: RESIDENT, amount: 2500 }))
  const wallet = balanceOf(store, walletOf('shop', SHOP))

  expect(await ask('card/manual-recharge', { card_id: card.id, member_id: String(RESIDENT), amount: 12.5, payment_method: 'cash' })).toMatchObject({ status: 1, data: { balance: 127.5 } })
  for (const amount of [0, 0.001, -5, 1e9]) expect(await ask('card/manual-recharge', { card_id: card.id, member_id: RESIDENT, amount })).toMatchObject({ status: 0 })
  expect(balanceOf(store, walletOf('shop', SHOP))).toBe(wallet)
  expect(await ask(`card/by-member/${RESIDENT}`)).toMatchObject({ data: [{ balance: 127.5, card_no: card.number }] })

  const history = await ask('card/member-history', { id: RESIDENT, st: 'all', pagenum: 1 })
  expect(history.data.slice(0, 2)).toMatchObject([{ type: 'recharge', amount: '12.50' }, { type: 'consume', amount: '25.00' }])
  const after = (await ask(`merchant-dashboard/member/${RESIDENT}`)).data
  expect(after.totalAmount - Number(before.totalAmount)).toBeCloseTo(25)
})

test('what is said of somebody fits the figures beside it: their hours, and a rhythm only from the second day on', async () => {
  const { store } = backend
  const { id } = store.add(members, { nickname: '夜猫子' })
  const pay = (at: string) => bookPayment(store, openPayment(store, { shopId: SHOP, memberId: id, amount: 1500 }), new Date(at).toISOString())
  const told = async () => {
    const { preferredTimeSlot, avgFrequencyDays, aiInsights } = (await ask(`merchant-dashboard/member/${id}`)).data
    return { preferredTimeSlot, avgFrequencyDays, aiInsights }
  }
  const [first, later] = [dayAfter(dayOf(), -12), dayAfter(dayOf(), -2)]
  pay(`${first}T23:10`)
  pay(`${first}T23:20`)
  expect(await told()).toEqual({ preferredTimeSlot: 'night', avgFrequencyDays: undefined, aiInsights: ['多半在深夜到店，消息在那之前发最合适。'] })
  pay(`${later}T23:30`)
  expect(await told()).toMatchObject({ avgFrequencyDays: 5, aiInsights: ['大约每5天来一次。', expect.any(String)] })
})

test('whoever has stayed away isn’t said to come every day', async () => {
  const { store } = backend
  const { id } = store.add(members, { nickname: '搬走的人' })
  const last = dayAfter(dayOf(), -18)
  for (const before of [4, 3, 2, 1, 0]) bookPayment(store, openPayment(store, { shopId: SHOP, memberId: id, amount: 1500 }), new Date(`${dayAfter(last, -before)}T12:00`).toISOString())
  const { aiInsights, behaviorTags, churnRisk } = (await ask(`merchant-dashboard/member/${id}`)).data
  expect([churnRisk, behaviorTags, ...aiInsights]).toEqual([50, [], `上次来是${monthDayText(last)}，在那以前几乎每天都来。`, expect.stringContaining('到店')])
})

test('a member is found by their card or their id, and only by their own shop', async () => {
  const { data: [{ card_no }] } = await ask(`card/by-member/${RESIDENT}`)
  for (const code of [card_no, card_no.toLowerCase().replace(/.{6}$/, ' $&'), String(RESIDENT)]) expect(await ask('member/search-code', { code })).toMatchObject({ status: 1, mid: RESIDENT })
  expect(await ask('member/search-code', { code: card_no }, 3)).toMatchObject({ status: 0 })
  expect(await ask(`merchant-dashboard/member/${RESIDENT}`, undefined, 3)).toMatchObject({ status: 0 })
  expect(await ask('member/search-code', { code: 'MC0000000000' })).toMatchObject({ status: 0 })
})

test('tags are the shop’s own, come once under a name, and go with all their marks', async () => {
  const { data: { id: tag_id } } = await ask('member-tags/def/create', { name: '挑食辣', description: '', color: '#FF5252' })
  expect(await ask('member-tags/def/create', { name: '挑食辣', color: '#FF5252' })).toMatchObject({ status: 0, msg: '已有同名标签' })
  for (let again = 0; again < 2; again++) expect(await ask('member-tags/add', { member_id: RESIDENT, tag_id })).toMatchObject({ status: 1 })
  expect((await ask(`member-tags/list?tag_id=${tag_id}`)).data).toMatchObject({ total: 1, list: [{ member_id: RESIDENT }] })
  expect(await ask('member-tags/add', { member_id: RESIDENT, tag_id }, 3)).toMatchObject({ status: 0 })
  await ask('member-tags/def/delete', { tag_id })
  expect((await ask('member-tags/ai-tag', {})).data.tagged_count).toBeGreaterThan(0)
  expect((await ask('member-tags/defs')).data.some(({ id }: { id: number }) => id === tag_id)).toBe(false)
})
