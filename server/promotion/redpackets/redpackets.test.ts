/*
 * Starts a fresh backend for each test and talks to it over HTTP as merchants and residents.
 * Operator commands and direct changes to the store bring about what those requests can't: an
 * exact balance, a period that is over, a place to stand. Requests and answers name sums in yuan,
 * the store and the ledger in fen, so 0.5 there is 50 here. After each test the ledger is checked
 * for faults, which is why the tests move money and don't overwrite balances.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { yuanText } from '../../../src/shared/format'
import type { Fen, MemberId } from '../../../src/types/numbers'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { balanceOf, moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { notices } from '../../messaging/notices/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { coupons } from '../coupons/tables'
import { shares } from './campaigns'
import { campaigns } from './tables'
import { creditOf, redpacketWallet } from './wallet'

/**
 * The helpers read this when they are called, not when they are defined, so they reach the backend
 * that was started for the running test.
 */
let backend: RunningBackend
// Port 0 lets the system pick a free port; requests therefore take their address from backend.url.
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test', settings: { proxies: ['127.0.0.1'] } }) })
afterEach(async () => {
  expect(faultsOfLedger(backend.store)).toEqual([])
  await backend.close()
})

/**
 * Takes who is asking first and the request second. A body makes it a POST unless a method is
 * named. The HTTP status isn't looked at, so a refusal resolves like a success: tests tell them
 * apart by code (0 is success) or status (1 is success).
 */
const person = (kind: 'member' | 'merchant', id: number) => async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })
  return response.json()
}
/**
 * Merchant 2 acts for this shop: tests set its wallet through the store and read the result
 * through that merchant's requests.
 */
const SHOP = 15
const packets = (path: string, body?: object, method?: string) => person('merchant', 2)(`merchant/redpacket/${path}`, body, method)
const balance = async () => (await packets('balance')).data

const HOUR = 3600_000
/**
 * Unless told otherwise, ten packets of 50 fen, so 500 fen leave the wallet. The period began an
 * hour ago, so the campaign runs at once. The given fields come last and win over these.
 */
const campaign = (fields: object) => packets('create', {
  title: '进店有礼', amount_mode: 'fixed', discount_value: 0.5, total_count: 10, radius: 3000,
  activity_start: timeText(Date.now() - HOUR), activity_end: timeText(Date.now() + HOUR), ...fields,
})

/** Residents who stand before the shop, or as far away as is said. */
function bringResidents(metresAway = 0) {
  const { latitude, longitude } = backend.store.find(shops, SHOP)!
  // The empty filter moves all members there are at this moment; whoever is added later needs a
  // place of their own. A degree of latitude is about 111 km, so 1500 metres become roughly 0.0135
  // degrees north.
  backend.store.change(members, {}, { lastPlace: { latitude: latitude! + metresAway / 111_000, longitude: longitude! } })
}

/** What the lucky bag shows a resident of a campaign, and what they then get. */
async function envelope(memberId: MemberId, couponId: number): Promise<number | undefined> {
  // Looking isn't without effect: the envelope shown is kept for this resident. Undefined means
  // the campaign wasn't offered to them.
  const { data } = await person('member', memberId)('recommend-engine/lucky-bag')
  return data.list.find(({ coupon_id }: { coupon_id: number }) => coupon_id === couponId)?.discount_value
}
const open = (memberId: MemberId, couponId: number) => person('member', memberId)('coupon/cash-balance/claim', { couponId })

/** Leaves exactly this much in the wallet. */
function leave(fen: Fen) {
  const wallet = redpacketWallet(SHOP)
  const held = balanceOf(backend.store, wallet)
  // Just the difference is moved: from 5000 down to 499, 4501 fen go out. This counts as a
  // withdrawal in the shop's totals, so a test that compares those must read them after this call.
  if (held > fen) moveMoney(backend.store, { from: wallet, to: outside, amount: held - fen, reason: 'withdraw' })
  else if (held < fen) moveMoney(backend.store, { from: outside, to: wallet, amount: fen - held, reason: 'charge' })
}

test.each([[102, 100], [5102, 5000], [10204, 10000], [51020, 50000], [102041, 100000]])('who pays %i fen is credited %i', (paid, credit) => {
  // The sums paid are those that leave a round credit after the fee of 2%: 5102 × 98 / 100 is
  // 4999.96, rounded to 5000.
  expect(creditOf(paid)).toBe(credit)
})

test('a top-up reaches the wallet when it was paid, once', async () => {
  const before = Number((await balance()).withdrawable_balance)
  const { data } = await packets('charge', { amount: 51.02, openid: 'x' })
  expect(Number((await balance()).withdrawable_balance)).toBe(before)
  // The payment notice is delivered twice. Both deliveries must be answered with success, but the
  // 5102 fen paid may bring their credit of 5000 just once.
  const pay = () => person('member', 1)('wechat-pay/notify', data.pay_params)
  expect([(await pay()).status, (await pay()).status]).toEqual([1, 1])
  expect(Number((await balance()).withdrawable_balance)).toBe(before + 50)
  expect((await packets('flow-logs?flow_type=charge')).data.list[0]).toMatchObject({ flow_type: 'charge', amount: '50.00' })
})

test('the operator notes what they paid out of the wallet: never more than is free, and the merchant sees it', async () => {
  leave(5000)
  // Ten packets of 2 yuan put 20 of the 50 aside, so 30 are free and 30.01 is one fen too many.
  const { data: { id } } = await campaign({ discount_value: 2 })
  const { total_withdrawn } = await balance()
  expect(() => runCommand(backend, ['pay-redpackets', '15', '30.01'])).toThrow('最多还能拿 ¥30。')
  // Without a sum the command merely tells what could be paid out; the next call still finds the
  // full 30 yuan.
  expect(runCommand(backend, ['pay-redpackets', '15'])).toContain('最多能退 ¥30，还没有收款账户')
  expect(runCommand(backend, ['pay-redpackets', '15', '29.99'])).toContain('还剩 ¥0.01')
  expect(() => runCommand(backend, ['pay-redpackets', '15', '29.99'])).toThrow('最多还能拿 ¥0.01。')
  expect(await balance()).toMatchObject({ withdrawable_balance: '0.01', total_withdrawn: yuanText(Number(total_withdrawn) + 29.99) })
  expect((await packets('flow-logs?flow_type=withdraw')).data.list[0]).toMatchObject({ amount: '29.99', balance_after: '0.01' })
  // Its campaign is over by now, though nobody has looked.
  backend.store.change(coupons, id, { validUntil: new Date(Date.now() - HOUR).toISOString() })
  // 20.01 is the 0.01 left over plus the campaign's 20, so the command has to bring back the money
  // of ended campaigns before it checks the sum.
  expect(runCommand(backend, ['pay-redpackets', '15', '20.01'])).toContain('还剩 ¥0')
})

test('a campaign takes its whole sum or isn’t made; what residents don’t claim comes back when it is stopped', async () => {
  // One fen short of the 500 that the campaign needs. The refusal must leave no coupon behind
  // either.
  leave(499)
  const count = () => backend.store.count(coupons)
  const before = count()
  expect(await campaign({})).toMatchObject({ code: 1, message: '余额不足' })
  expect(count()).toBe(before)
  leave(500)
  const { data: { id } } = await campaign({})
  // Read after the campaign was made, so its 5 yuan are included. Stopping it takes all 5 out of
  // the frozen sum: 0.50 went to resident 3 and nine times 0.50 returns to the wallet.
  const frozen = Number((await balance()).frozen_balance)
  expect(await balance()).toMatchObject({ withdrawable_balance: '0.00' })

  bringResidents()
  expect(await envelope(3, id)).toBe(0.5)
  expect(await open(3, id)).toMatchObject({ data: { amount: 0.5 } })
  expect(await packets(`${id}/toggle`, { status: 0 }, 'PUT')).toMatchObject({ code: 0 })
  expect(await open(4, id)).toMatchObject({ code: 1, message: '活动已结束' })
  expect(await balance()).toMatchObject({ withdrawable_balance: '4.50', frozen_balance: yuanText(frozen - 5) })
  expect((await packets('flow-logs')).data.list[0]).toMatchObject({ flow_type: 'refund', amount: '4.50', balance_after: '4.50' })
})

test('only residents within its distance and its time are offered a packet', async () => {
  // Nothing sets the wallet here, so the data the backend starts with must leave at least 10 yuan
  // free for the two campaigns.
  const { data: { id } } = await campaign({ radius: 1000 })
  bringResidents(1500)
  expect(await envelope(3, id)).toBeUndefined()
  // The claim checks the distance by itself; leaving the campaign out of the lucky bag wouldn't
  // stop a direct request.
  expect(await open(3, id)).toMatchObject({ code: 1, message: '您不在红包的领取范围内' })
  const later = await campaign({ activity_start: timeText(Date.now() + HOUR), activity_end: timeText(Date.now() + 2 * HOUR) })
  bringResidents()
  expect([await envelope(3, id), await envelope(3, later.data.id)]).toEqual([0.5, undefined])
})

test('a shop without a position makes no red packets, nor does its AI: nobody could be near it', async () => {
  leave(5000)
  backend.store.change(shops, SHOP, { latitude: null, longitude: null })
  const refused = { code: 1, message: '请先在店铺设置里选择店铺位置' }
  expect(await campaign({})).toMatchObject(refused)
  expect(await packets('ai-config', { ai_auto_send: true, ai_daily_limit: 5, ai_single_limit: 1 }, 'PUT')).toMatchObject(refused)
  // Switching the AI off needs no position, so a shop that has lost its own can still do it.
  expect(await packets('ai-config', { ai_auto_send: false }, 'PUT')).toMatchObject({ code: 0 })
  expect(await balance()).toMatchObject({ withdrawable_balance: '50.00' })
})

test('random envelopes hold what they name, and together the campaign’s sum', async () => {
  const { data: { id } } = await campaign({ amount_mode: 'random', total_amount: 10.01, total_count: 10 })
  bringResidents()
  const residents = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]
  const named = []
  // One after the other, so that each resident has an envelope kept before the next one looks.
  for (const resident of residents) named.push(await envelope(resident, id))
  // Each of the ten is kept for somebody: an eleventh sees none.
  const late = backend.store.add(members, { nickname: '来晚的人', lastPlace: backend.store.find(members, 1)!.lastPlace })
  expect(await envelope(late.id, id)).toBeUndefined()
  const got = []
  // Claims run in the opposite order to the looks, and unshift restores the residents' order. The
  // lists match only if each gets the envelope they were shown, not simply the next free one.
  for (const resident of residents.toReversed()) got.unshift((await open(resident, id)).data.amount)
  expect(got).toEqual(named)
  // The amounts are yuan with fractions, so their sum is rounded to whole fen before it is
  // compared with 1001.
  expect(Math.round(got.reduce((sum, amount) => sum + amount, 0) * 100)).toBe(1001)
  expect(await open(late.id, id)).toMatchObject({ code: 1, message: '来晚了，已被领完' })
})

test('a packet goes whole with whoever turns out to have another account, whatever others of its campaign hold', async () => {
  const { store } = backend
  const { data: { id } } = await campaign({ amount_mode: 'random', total_amount: 10.01, total_count: 10 })
  const [former, resident] = [store.add(members, { nickname: '微信里的他' }), store.add(members, { nickname: '新居民' })]
  bringResidents()
  const named = await envelope(former.id, id)
  await open(former.id, id)
  // The coupon now names 1 fen, less than any envelope holds. Whatever reckons with the coupon's
  // value and not with the money received would show up below.
  store.change(coupons, id, { value: 1 })
  const used = async () => (await packets('overview')).data.used_amount
  const before = await used()
  backend.takeAlong(store, former, resident)
  const won = Math.round(named! * 100)
  expect([former, resident].map(member => balanceOf(store, walletOf('member', member.id)))).toEqual([0, won])
  // Handing money to another member isn't spending: spentOf leaves such moves out, and still
  // counts the money as the shop's through the coupon that the move refers to.
  expect(await used()).toBe(before)
  moveMoney(store, { from: walletOf('member', resident.id), to: walletOf('shop', 1), amount: won, reason: 'payment' })
  expect(await used()).toBeCloseTo(before + named!)
})

test('a sum is parted exactly, whatever the luck', () => {
  // The edges: 100 among ten forces 10 each, 20000 forces 2000 each, and 101 and 19999 leave a
  // single fen of play. 3333 among 77 lies well between 770 and 7700.
  for (const [sum, count, largest] of [[100, 10, 2000], [101, 10, 2000], [20000, 10, 2000], [19999, 10, 2000], [3333, 77, 100]]) {
    const parts = shares(sum, count, largest)
    expect([parts.length, parts.reduce((all, part) => all + part, 0)]).toEqual([count, sum])
    expect(Math.min(...parts)).toBeGreaterThanOrEqual(10)
    expect(Math.max(...parts)).toBeLessThanOrEqual(largest)
  }
})

test('what ended while nobody looked gives its money back at the next look', async () => {
  leave(500)
  const { data: { id } } = await campaign({})
  backend.store.change(coupons, id, { validUntil: new Date(Date.now() - HOUR).toISOString() })
  // Asking for the balance is itself the look that closes the campaign, so the 5 yuan are already
  // back in this answer.
  expect(await balance()).toMatchObject({ withdrawable_balance: '5.00' })
  expect((await packets('list?status=expired')).data).toMatchObject({ list: [{ id, status: 2 }] })
})

test('the AI gives within the shop’s limits, and rests while the wallet is low', async () => {
  const limits = { ai_auto_send: true, ai_daily_limit: 1, ai_single_limit: 5, ai_radius: 3000, ai_total_count: 99 }
  const setAi = (fields: object = {}) => packets('ai-config', { ...limits, ...fields }, 'PUT')
  bringResidents()
  // One fen below LEAST_FOR_AI, the 2000 fen under which the AI rests.
  leave(1999)
  expect(await setAi()).toMatchObject({ code: 1, message: expect.stringContaining('余额不足') })
  leave(2500)
  expect(await setAi({ ai_daily_limit: null })).toMatchObject({ code: 1 })
  expect(await setAi()).toMatchObject({ code: 0 })
  const { id } = (await packets('list?status=active')).data.list.find((row: { redpacket_type: string }) => row.redpacket_type === 'ai')

  const named = await envelope(3, id)
  expect(named).toBeGreaterThanOrEqual(0.1)
  expect(named).toBeLessThanOrEqual(5)
  leave(1999)
  // Paused isn't switched off: the setting stays on, and the AI goes on once the wallet is filled
  // again, without the merchant doing anything.
  expect(await balance()).toMatchObject({ ai_auto_send: true, ai_paused_by_balance: true })
  expect(await envelope(3, id)).toBeUndefined()
  leave(2500)
  // The envelope shown before the pause was kept, so the same sum is paid.
  expect(await open(3, id)).toMatchObject({ data: { amount: named } })
  // The daily limit is 1, and resident 3 has used it up.
  expect(await envelope(4, id)).toBeUndefined()
  // An AI packet is paid straight from the wallet and nothing was put aside beforehand, so the 25
  // yuan shrink by this one packet.
  expect(await balance()).toMatchObject({ withdrawable_balance: yuanText(25 - named!) })
})

test('one packet goes straight to a member; what they spend counts as used, their oldest money first', async () => {
  const { data: before } = await packets('overview')
  const wallet = walletOf('member', 6)
  // Older money that came from no shop, and so must be spent before the packet.
  moveMoney(backend.store, { from: outside, to: wallet, amount: 300, reason: 'redpacket' })
  expect(await packets('targeted', { member_id: 3, amount: 1 })).toMatchObject({ code: 1, message: '该会员不属于本店' })
  expect(await packets('targeted', { member_id: 6, amount: 20.01 })).toMatchObject({ code: 1 })
  expect(await packets('targeted', { member_id: 6, amount: 5, remark: '' })).toMatchObject({ code: 0 })
  expect(backend.store.first(notices, { memberId: 6 }, '-id')?.text).toBe('5元已存入您的余额，付款时就能抵扣，付款前问助手“零钱怎么用”。')
  // Of the 400 fen spent, the first 300 are the older money, so min(500, 400 - 300) = 100 fen of
  // this shop's packet count as used: 1 yuan of the 5 claimed.
  moveMoney(backend.store, { from: wallet, to: walletOf('shop', 1), amount: 400, reason: 'payment' })
  const { data: after } = await packets('overview')
  expect([after.claimed_amount - before.claimed_amount, after.used_amount - before.used_amount]).toEqual([5, 1])
})

test('a frozen resident is refused red packets, not coupons, until their appeal is granted', async () => {
  const { data: { id } } = await campaign({})
  bringResidents()
  const resident = person('member', 3)
  const appeal = (reason: string) => resident('appeal/submit', { reason })
  const explained = '我带孩子在店里等位的时候连续点了几次，是误操作，以后会注意的。'
  runCommand(backend, ['freeze', '3', '触发防刷规则'])
  expect(await resident('member/info')).toMatchObject({ data: { status: 'frozen', frozen_reason: expect.stringContaining('防刷') } })
  expect(await open(3, id)).toMatchObject({ code: 1, message: expect.stringContaining('申诉') })
  expect(await resident('coupon/receive', { coupon_id: 3 })).toMatchObject({ status: 1 })

  // One character thirty times over is long but explains nothing. The rejection doesn't bar
  // another try, as the next appeal shows.
  expect(await appeal('求'.repeat(30))).toMatchObject({ data: { status: 'auto_rejected' } })
  expect(await appeal(explained)).toMatchObject({ data: { status: 'auto_approved' } })
  expect(await open(3, id)).toMatchObject({ code: 0 })

  runCommand(backend, ['freeze', '3', '刷红包'])
  // The same words that freed the resident the first time now go to the operator, because an
  // appeal was granted before. While it waits, a further one is refused.
  expect(await appeal(explained)).toMatchObject({ data: { status: 'escalated' } })
  expect(await appeal(explained)).toMatchObject({ status: 0 })
  expect(runCommand(backend, ['appeal'])).toContain(explained)
  runCommand(backend, ['appeal', '3', 'approve'])
  expect(await resident('appeal/status')).toMatchObject({ data: { status: 'approved' } })
  expect(await resident('member/info')).toMatchObject({ data: { status: 'normal' } })
})

test('who was frozen by mistake is freed without an appeal, and the next time it is as if it hadn’t been', async () => {
  const resident = person('member', 4)
  runCommand(backend, ['freeze', '4', '刷红包'])
  // Rejecting needs an appeal that waits; approving also works without one, as long as the
  // resident is frozen.
  expect(() => runCommand(backend, ['appeal', '4', 'reject'])).toThrow('没有等待处理的申诉')
  runCommand(backend, ['appeal', '4', 'approve'])
  expect(await resident('member/info')).toMatchObject({ data: { status: 'normal' } })
  expect(() => runCommand(backend, ['appeal', '4', 'approve'])).toThrow('没有被冻结')

  runCommand(backend, ['freeze', '4', '刷红包'])
  // Being freed by the operator left no granted appeal behind, so this counts as the first and
  // isn't escalated.
  expect(await resident('appeal/submit', { reason: '我带孩子在店里等位的时候连续点了几次，是误操作，以后会注意的。' })).toMatchObject({ data: { status: 'auto_approved' } })
})

test('the shop’s limit for one red packet holds for those of the AI too, where it is the smaller one', async () => {
  leave(5000)
  bringResidents()
  await packets('ai-config', { ai_auto_send: true, ai_daily_limit: 5, ai_single_limit: 5, ai_radius: 3000, ai_total_count: 9 }, 'PUT')
  const { couponId } = backend.store.first(campaigns, { shopId: SHOP, mode: 'ai' })!
  expect(await envelope(3, couponId)).toBeGreaterThan(1)
  await packets('amount-config', { redpacket_max_amount: 1 }, 'PUT')
  // The envelope was shown under the old limit and holds more than the new one allows. It is
  // refused, and the resident must look again to be offered one they can claim.
  expect(await open(3, couponId)).toMatchObject({ status: 0 })
  expect(await envelope(3, couponId)).toBeLessThanOrEqual(1)
  expect(await open(3, couponId)).toMatchObject({ status: 1 })
  // The list names the smaller of the two limits: min(1, 5) is 1 yuan.
  expect((await packets('list')).data.list).toContainEqual(expect.objectContaining({ coupon_id: couponId, discount_value: 1 }))
})
