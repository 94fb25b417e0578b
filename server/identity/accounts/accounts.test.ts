import { afterAll, beforeAll, expect, test } from 'vitest'
import type { MemberId } from '../../../src/types/numbers'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { products } from '../../catalog/products/tables'
import { relations } from '../../catalog/relations/tables'
import { shops } from '../../catalog/shops/tables'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { sendPacket } from '../../promotion/redpackets'
import { createApp, type RunningBackend, startBackend } from '../../runtime/backend'
import { areas } from '../../runtime/folders'
import { footprints } from '../../sales/footprints/tables'
import { orders } from '../../sales/orders/tables'
import { faultsOfPurchases } from '../../sales/purchases/adds-up'
import { Guesses } from './guesses'
import { members, staff } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test', settings: { proxies: ['127.0.0.1'] } }) })
afterAll(() => backend.close())

async function ask(path: string, body: object, token = '', from = '') {
  const headers = { 'Content-Type': 'application/json', token, 'X-Forwarded-For': from }
  const response = await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return response.json()
}

/** Guests claim nothing themselves; shops may give them something, and older towns let them claim. */
const give = (couponId: number, memberId: MemberId) => giveCoupon(backend.store, backend.store.find(coupons, couponId)!, memberId)

test('what a guest was given and booked goes with whoever logs in on their phone, but nobody gains by it', async () => {
  const { store } = backend
  const asGuest = async (device_id: string) => {
    const { data } = await ask('auth/guest-login', { device_id })
    for (const couponId of [20, 3]) give(couponId, data.id)
    await ask('food/booking', { business_id: 3, product_id: 301 }, data.token)
    return data.id as number
  }
  const login = async (device_id: string) => (await ask('auth/app-login', { code: 'sim.newcomer', device_id })).member_id as number
  const held = (memberId: MemberId) => [store.count(claims, { memberId }), store.count(orders, { memberId }), balanceOf(store, walletOf('member', memberId))]

  const guest = await asGuest('first-phone')
  expect(held(guest)).toEqual([2, 1, 100])
  const member = await login('first-phone')
  expect([held(guest), held(member)]).toEqual([[0, 0, 0], [2, 1, 100]])

  // The same person as a guest on another phone, for the same red packet.
  await asGuest('second-phone')
  expect(await login('second-phone')).toBe(member)
  expect(held(member)).toEqual([2, 2, 100])
  expect(faultsOfLedger(store)).toEqual([])
})

test('what a shop gave by itself goes along however often one person’s accounts are joined', () => {
  const { store, takeAlong } = backend
  const [first, second, last] = ['微信号', '旧手机号', '新手机号'].map(nickname => store.add(members, { nickname }))
  sendPacket(store, 1, first.id, 100, '入会红包')
  takeAlong(store, first, second)
  takeAlong(store, second, last)
  expect([first, second, last].map(({ id }) => balanceOf(store, walletOf('member', id)))).toEqual([0, 0, 100])
})

test('by guests’ logins nobody gets more of a coupon than one member may claim', async () => {
  const { store } = backend
  const { id: coupon_id } = store.add(coupons, { shopId: 1, title: '每人两次，每次两张', kind: 3, value: 500, total: -1, perMember: 2, batchSize: 2 })
  const login = (device_id?: string) => ask('auth/app-login', { code: 'sim.collector', device_id })
  const { member_id, session_id } = await login()
  await ask('coupon/receive', { coupon_id }, session_id)
  for (const device_id of ['one-phone', 'other-phone']) {
    const { data: { id } } = await ask('auth/guest-login', { device_id })
    for (let time = 0; time < 2; time++) give(coupon_id, id)
    await login(device_id)
    expect(store.count(claims, { couponId: coupon_id, memberId: member_id })).toBe(4)
  }
})

test('a guest who turns out to be a resident is one person: to the shops where they bought, to those they follow, and to those they write with', async () => {
  const { store } = backend
  const MERCHANT = backend.tokens.issue({ kind: 'merchant', id: 1 })
  const unread = async () => (await (await fetch(`${backend.url}/api/merchant-cs/unread-count`, { headers: { token: MERCHANT } })).json()).data.count as number
  const live = async (token: string) => {
    const { data: { verify_code } } = await ask('food/booking', { business_id: 1, product_id: 101 }, token)
    await ask('merchant/verify', { verify_code }, MERCHANT)
    await ask('merchant/interaction', { business_id: 1, action: 'follow' }, token)
    await ask('merchant/interaction', { business_id: 1, action: 'share' }, token)
    const { data: { session_id } } = await ask('member-cs/create', { business_id: 1 }, token)
    return { session_id, write: (content: string) => ask('member-cs/send', { session_id, content }, token) }
  }
  const { member_id, session_id: resident } = await ask('auth/app-login', { code: 'sim.one-person' })
  const { data: { id: guest, token } } = await ask('auth/guest-login', { device_id: 'his-phone' })
  const before = await unread()
  const asResident = await live(resident)
  await asResident.write('在吗')
  const asGuest = await live(token)
  await asGuest.write('有位置吗')
  await ask('merchant-cs/send', { session_id: asGuest.session_id, content: '有' }, MERCHANT)

  await ask('auth/app-login', { code: 'sim.one-person', device_id: 'his-phone' })
  const price = store.find(products, 101)!.price
  expect(store.all(footprints, { shopId: 1, memberId: [guest, member_id] })).toMatchObject([{ memberId: member_id, visits: 1, spent: 2 * price }])
  expect(['follow', 'share'].map(kind => store.count(relations, { shopId: 1, memberId: member_id, kind: kind as 'follow' }))).toEqual([1, 2])
  expect(store.find(shops, 1)!.followCount).toBe(store.count(relations, { shopId: 1, kind: 'follow' }))
  expect(await unread()).toBe(before + 1)
  expect(faultsOfPurchases(store)).toEqual([])
})

test('it stays with the phone when a shop logs in there: its owner is a resident by a login of their own', async () => {
  const { data: guest } = await ask('auth/guest-login', { device_id: 'shop-phone' })
  give(20, guest.id)
  expect(await ask('quorvex-business/login', { username: 'anjiacha', password: 'vorlane123', device_id: 'shop-phone' })).toMatchObject({ status: 1 })
  expect(balanceOf(backend.store, walletOf('member', guest.id))).toBe(100)
})

test.each([
  ['a merchant', 'quorvex-business/login', [{ username: 'anjiacha' }, { username: '13800000002' }, { phone: '13800000002' }]],
  ['a partner', 'partner-api/login', [{ phone: '13800000004' }, { phone: '13800000004', username: 'somebody' }, { username: '13800000004' }]],
  ['an employee', 'employee/login', [{ phone: '13800000005' }, { phone: '13800000005', username: 'else' }, { mobile: '13800000005' }]],
  ['a member of the staff', 'staff/login', [{ phone: '13800000003' }, { phone: '13800000003', username: 'again' }]],
])('%s’s password is guessed ten times from one place, whatever they are called; on their own phone they still get in', async (_, path, names) => {
  const login = (names: object, password: string, from: string) => ask(path, { ...names, password }, '', from)
  const tries = await Promise.all(Array.from({ length: 12 }, (_, time) => login(names[time % names.length], 'wrong', '203.0.113.7')))
  expect(tries.map(({ msg }) => msg as string).sort()).toEqual([
    ...Array(2).fill(expect.stringMatching(/^尝试次数过多，请于\d\d:\d\d后再试$/)), ...Array(10).fill('账号或密码错误'),
  ])
  expect((await login(names[0], 'vorlane123', '203.0.113.7')).msg).toContain('尝试次数过多')
  expect(await login(names[0], 'vorlane123', '203.0.113.8')).toMatchObject({ status: 1 })
})

test('many who guess together are stopped too, and lock out neither the shop where it is at home nor its owner elsewhere', async () => {
  const login = (password: string, from: number, token?: string) => ask('quorvex-business/login', { username: 'qingheshop', password }, token, `203.0.113.${from}`)
  const [home, elsewhere] = [100, 101]
  await login('vorlane123', home)
  const tries = await Promise.all(Array.from({ length: 120 }, (_, time) => login('wrong', 10 + time % 20)))
  expect(tries.filter(({ msg }) => msg === '账号或密码错误')).toHaveLength(100)
  backend.store.change(members, 11, { phone: '13800000006' })
  const [owner, neighbour] = [11, 3].map(id => backend.tokens.issue({ kind: 'member', id }))
  const told = [await login('vorlane123', home), await login('vorlane123', elsewhere), await login('vorlane123', elsewhere, neighbour), await login('vorlane123', elsewhere, owner)]
  expect(told.map(({ status }) => status)).toEqual([1, 0, 0, 1])
})

test('who mistypes nine times, gets in and mistypes again isn’t locked out; a login of one’s own under the same phone clears no way to another’s', async () => {
  const { store } = backend
  const mistype = async (phone: string, path: string) => {
    const told: string[] = []
    for (let round = 0; round < 3; round++) {
      for (let time = 0; time < 9; time++) told.push((await ask(path, { phone, password: 'wrong' }, '', '203.0.113.200')).msg)
      await ask(path, { phone, password: 'vorlane123' }, '', '203.0.113.200')
    }
    return told.filter(msg => msg === '账号或密码错误').length
  }
  expect(await mistype('13800000008', 'employee/login')).toBe(27)
  const { id: _, ...own } = store.find(staff, 1)!
  for (const shopId of [1, 2]) store.add(staff, { ...own, shopId, phone: '13900000088', staffCode: `TWO${shopId}` })
  expect(await mistype('13900000088', 'staff/login')).toBe(10)
})

test('from one address nobody tries a password on every account, nor guesses on behind invented names; the shop that is at home there still gets in', async () => {
  const app = createApp({ ...backend, guesses: new Guesses(120) }, areas)
  const login = async (username: string, password: string) => {
    const headers = { 'Content-Type': 'application/json' }
    const reply = await app.request('/api/quorvex-business/login', { method: 'POST', headers, body: JSON.stringify({ username, password }) }, { incoming: { socket: { remoteAddress: '198.51.100.1' } } })
    return (await reply.json()).msg as string
  }
  const wrong = '账号或密码错误', enough = expect.stringContaining('尝试次数过多')
  expect(await login('anjiacha', 'vorlane123')).toBe('操作成功')
  for (let guess = 0; guess < 10; guess++) expect(await login('songzhu', 'wrong')).toBe(wrong)
  const names: string[] = []
  for (let name = 0; name < 300; name++) names.push(await login(`13${name}`, 'vorlane123'))
  expect(names.filter(told => told === wrong)).toHaveLength(40)
  expect(await login('songzhu', 'vorlane123')).toEqual(enough)
  expect(await login('qingheshop', 'vorlane123')).toEqual(enough)
  expect(await login('anjiacha', 'vorlane123')).toBe('操作成功')
})

test('another password ends the account’s other logins; that of whoever changed it goes on, and so do those of others', async () => {
  const login = async (password: string) => (await ask('employee/login', { phone: '13800000008', password })).data.token as string
  const isIn = async (token: string) => (await (await fetch(`${backend.url}/api/employee/profile`, { headers: { token } })).json()).status === 1
  const [own, other] = [await login('vorlane123'), await login('vorlane123')]
  const neighbour = backend.tokens.issue({ kind: 'employee', id: 1 })
  expect(await ask('employee/change-password', { old_password: 'vorlane123', new_password: 'qingqing1' }, own)).toMatchObject({ status: 1 })
  expect([await isIn(own), await isIn(other), await isIn(neighbour), await isIn(await login('qingqing1'))]).toEqual([true, false, true, true])
})
