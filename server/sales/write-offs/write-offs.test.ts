import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ShopId } from '../../../src/types/numbers'
import { issueCard } from '../../loyalty/cards/holding'
import { cards, cardTemplates } from '../../loyalty/cards/tables'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../orders/tables'
import { writeOffs } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

/** At the counter of the first shop, or of whoever is named. */
async function take(path: string, body: object, kind: 'merchant' | 'staff' = 'merchant', id = 1) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return response.json()
}
const takeCoupon = (coupon_code: string, merchant = 1) => take('merchant-coupon/verify', { coupon_code }, 'merchant', merchant)

function hold(fields: Partial<typeof claims.$inferInsert>) {
  const claim = backend.store.add(claims, { couponId: 1, memberId: 1, code: `QTEST${backend.store.count(claims)}`, ...fields })
  return claim.code
}

test('a coupon is taken once, by the shop that gave it, on the terms that its holder was promised', async () => {
  const { title, kind, value, minSpend, scope } = backend.store.find(coupons, 1)!
  const code = hold({ terms: { title, kind, value, minSpend, scope } })
  backend.store.change(coupons, 1, { title: '改过的券', value: 100 })

  expect(await takeCoupon(code, 2)).toMatchObject({ status: 0, message: '该券不是本门店发放的' })
  expect(await takeCoupon(code)).toMatchObject({ status: 1, code: 0, data: { coupon_name: title, discount_desc: '¥5 · 满30可用 · 全店通用', coupon_code: code, member_nickname: '小安' } })
  expect(await takeCoupon(code)).toMatchObject({ status: 0, message: expect.stringContaining('使用') })
  expect(backend.store.count(writeOffs, { shopId: 1, memberId: 1 })).toBe(1)
})

test('a code that doesn’t hold is refused with its reason', async () => {
  const yesterday = new Date(Date.now() - 864e5).toISOString()
  expect(await takeCoupon('Q00000000000')).toMatchObject({ status: 0, message: expect.stringContaining('不存在') })
  expect(await takeCoupon(hold({ validUntil: yesterday }))).toMatchObject({ status: 0, message: '该券已过期' })
  // Its holder reads the same day beside it.
  const { title, kind, value, minSpend, scope } = backend.store.find(coupons, 1)!
  const early = hold({ terms: { title, kind, value, minSpend, scope, validFrom: '2099-01-01T00:00:00+08:00' } })
  expect(await takeCoupon(early)).toMatchObject({ status: 0, message: '该券还未到使用时间，1月1日起可用' })
  const own = await fetch(`${backend.url}/api/coupon/my-list`, { headers: { token: backend.tokens.issue({ kind: 'member', id: 1 }) } })
  expect((await own.json()).data.list).toContainEqual(expect.objectContaining({ coupon_code: early, scope: '1月1日起可用 · 满30可用 · 全店通用' }))
})

test('an order is taken once, by the merchant or their staff, at its own shop', async () => {
  const book = (shopId: ShopId, verifyCode: string) => backend.store.add(orders, { number: verifyCode, verifyCode, shopId, type: 4, total: 1800 })
  const mine = book(1, '10000001')
  hold({ terms: { title: '热敷贴一片', kind: 4, value: 0, minSpend: 0, scope: [] } })
  backend.store.change(orders, mine.id, { claimId: backend.store.first(claims, {}, '-id')!.id })
  const other = book(1, '10000003')
  // Who reads out the whole number is understood, too.
  backend.store.change(orders, other.id, { number: '2026122410000003' })
  expect(await take('staff/verify', { verify_code: '2025122410000003' }, 'staff')).toMatchObject({ status: 0, msg: expect.stringContaining('不存在') })
  expect(await take('staff/verify', { verify_code: '2026122410000003' }, 'staff')).toMatchObject({ status: 1, data: { verify_code: '10000003' } })
  book(15, '10000002')
  expect(await take('staff/verify', { verify_code: '10000002' }, 'staff')).toMatchObject({ status: 0, msg: expect.stringContaining('不存在') })
  expect(await take('staff/verify', { verify_code: '10000001' }, 'staff')).toMatchObject({ status: 1, data: { order_no: '10000001', amount: 18 }, message: expect.stringContaining('礼品券【热敷贴一片】') })
  expect(await take('merchant/verify', { verify_code: '10000001' })).toMatchObject({ status: 0, msg: '该订单已核销' })
  expect(backend.store.find(orders, mine.id)?.state).toBe('done')
})

test('the coupon desk takes an order by its code too, and names what was ordered', async () => {
  const line = { productId: 1, name: '红烧肉', choices: ['大份'], price: 1900, quantity: 2 }
  backend.store.add(orders, { number: '56395173', verifyCode: '56395173', shopId: 1, type: 4, total: 3800, lines: [line] })
  expect(await takeCoupon('5639 5173', 2)).toMatchObject({ status: 0, message: expect.stringContaining('不存在') })
  expect(await takeCoupon('5639 5173')).toMatchObject({ status: 1, data: { coupon_name: '红烧肉×2（大份）', discount_desc: '待收¥38', coupon_code: '56395173' } })
  expect(await takeCoupon('5639 5173')).toMatchObject({ status: 0, message: '该订单已核销' })
})

test('the staff’s till takes a coupon as the owner’s takes an order, and says whose work a member card is', async () => {
  const code = hold({ code: 'Q11112222333', terms: { title: '见面券', kind: 1, value: 500, minSpend: 3000, scope: [] } })
  expect(await take('staff/verify', { verify_code: code }, 'staff')).toMatchObject({ status: 1, message: '见面券\n¥5 · 满30可用 · 全店通用' })
  expect(backend.store.first(writeOffs, { shopId: 1 }, '-id')).toMatchObject({ staffId: 1, memberId: 1 })
  expect(await take('staff/verify', { verify_code: code }, 'staff')).toMatchObject({ status: 0, message: expect.stringContaining('该券已于') })
  const card = issueCard(backend.store, backend.store.first(cardTemplates, { shopId: 1, kind: 2 })!, { memberId: 1, paid: 0, method: 'gift' })
  for (const [path, field, who] of [['staff/verify', 'verify_code', 'staff'], ['merchant-coupon/verify', 'coupon_code', 'merchant']] as const) {
    expect(await take(path, { [field]: card.number }, who)).toMatchObject({ status: 0, message: expect.stringContaining('这是会员卡') })
  }
})

test('a code is read as it was typed', async () => {
  const { store } = backend
  for (const verifyCode of ['45845810', '45845811']) store.add(orders, { number: verifyCode, verifyCode, shopId: 1, type: 4, total: 1800 })
  hold({ code: 'Q96012207302' })
  const { id } = issueCard(store, store.first(cardTemplates, { shopId: 1, kind: 2 })!, { memberId: 1, paid: 0, method: 'gift' })
  store.change(cards, id, { number: 'MC3905241516' })
  for (const [path, field, typed, kind] of [
    ['merchant/verify', 'verify_code', '4584 5810'],
    ['staff/verify', 'verify_code', '４５８４－５８１１', 'staff'],
    ['merchant-coupon/verify', 'coupon_code', 'q96012 207302'],
    ['card/verify', 'card_no', 'mc3905 241516'],
  ] as const) expect(await take(path, { [field]: typed }, kind), typed).toMatchObject({ status: 1 })
})
