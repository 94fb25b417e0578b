import { afterAll, beforeAll, expect, test } from 'vitest'
import type { MemberId } from '../../src/types/numbers'
import { type RunningBackend, startBackend } from '../backend'
import { claims } from '../coupons/tables'
import { faultsOfLedger } from '../money/adds-up'
import { balanceOf, purseOf } from '../money/ledger'
import { orders } from '../orders/tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

async function ask(path: string, body: object, token = '') {
  const response = await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers: { 'Content-Type': 'application/json', token }, body: JSON.stringify(body) })
  return response.json()
}

test('what a guest claimed and booked goes with whoever logs in on his phone, but nobody gains by it', async () => {
  const { store } = backend
  const asGuest = async (device_id: string) => {
    const { data } = await ask('auth/guest-login', { device_id })
    await ask('coupon/receive', { coupon_id: 20 }, data.token)
    await ask('coupon/receive', { coupon_id: 3 }, data.token)
    await ask('food/booking', { business_id: 3, product_id: 301 }, data.token)
    return data.id as number
  }
  const login = async (device_id: string) => (await ask('auth/app-login', { code: 'sim.newcomer', device_id })).member_id as number
  const held = (memberId: MemberId) => [store.count(claims, { memberId }), store.count(orders, { memberId }), balanceOf(store, purseOf('member', memberId))]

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

test('it also goes with the resident whom a merchant’s login brings', async () => {
  const { data: guest } = await ask('auth/guest-login', { device_id: 'shop-phone' })
  await ask('coupon/cash-balance/claim', { couponId: 20 }, guest.token)
  const { data: { member_id } } = await ask('quorvex-business/login', { username: 'anjiacha', password: 'vorlane123', device_id: 'shop-phone' })
  const balances = [guest.id, member_id].map(id => balanceOf(backend.store, purseOf('member', id)))
  expect(balances).toEqual([0, 100])
})

test('passwords are guessed ten times, then the word says until when; others go on', async () => {
  const login = (username: string, password: string) => ask('quorvex-business/login', { username, password })
  const tries = await Promise.all(Array.from({ length: 12 }, () => login('anjiacha', 'wrong')))
  expect(tries.map(({ msg }) => msg as string).sort()).toEqual([
    ...Array(2).fill(expect.stringMatching(/^尝试次数过多，请于\d\d:\d\d后再试$/)), ...Array(10).fill('账号或密码错误'),
  ])
  expect((await login('anjiacha', 'vorlane123')).msg).toContain('尝试次数过多')
  expect(await login('qingheshop', 'vorlane123')).toMatchObject({ status: 1 })
})
