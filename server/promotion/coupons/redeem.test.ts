import { afterAll, expect, test } from 'vitest'
import { dayOf, endOf, startOf } from '../../core/town-time'
import { NOBODY } from '../../identity/accounts/deleted'
import { members } from '../../identity/accounts/tables'
import { openTown } from '../../runtime/town'
import { giveCoupon } from '.'
import migrations from './migrations'
import { discountOf, usableCoupons } from './redeem'
import { claims, coupons } from './tables'

const SHOP = 1, RESIDENT = 5, TEA = 101, OTHER = 102
const store = openTown()
afterAll(() => store.close())
giveCoupon(store, store.add(coupons, { title: '奶茶减三元', kind: 3, value: 300, minSpend: 2000, scopeKind: 2, scope: [{ type: 'food', id: TEA }], shopId: SHOP }), RESIDENT)
const { id } = store.first(claims, { memberId: RESIDENT }, '-id')!

test.each<[string, total: number, productIds: number[], off: number | string]>([
  ['exactly its least sum', 2000, [TEA], 300],
  ['a fen less', 1999, [TEA], '未达到优惠券的使用门槛'],
  ['its product among others', 5000, [OTHER, TEA], 300],
  ['another product', 5000, [OTHER], '优惠券不适用于所选商品'],
  ['nobody knows what', 5000, [], '优惠券不适用于所选商品'],
])('a coupon for one product, and a bill for %s', (_, total, productIds, off) => {
  const bill = { shopId: SHOP, memberId: RESIDENT, total, productIds }
  if (typeof off === 'number') expect(discountOf(store, id, bill)).toBe(off)
  else expect(() => discountOf(store, id, bill)).toThrow(off)
  expect(usableCoupons(store, bill).some(({ record_id }) => record_id === id)).toBe(typeof off === 'number')
})

test('an older coupon over more than its threshold pays no whole bill', () => {
  const [, raise] = Object.values(migrations)
  giveCoupon(store, store.add(coupons, { title: '满20减30', kind: 1, value: 3000, minSpend: 2000, shopId: SHOP }), RESIDENT)
  raise(store)
  const { id: claimId, couponId } = store.first(claims, { memberId: RESIDENT }, '-id')!
  expect(store.find(coupons, couponId)).toMatchObject({ minSpend: 3100 })
  const off = (total: number) => discountOf(store, claimId, { shopId: SHOP, memberId: RESIDENT, total })
  expect(() => off(2500)).toThrow('未达到优惠券的使用门槛')
  expect(off(5000)).toBe(3000)
})

test('an older coupon that ended at the minute of its claim holds to the end of that day; whose account was deleted gets none back', () => {
  const lengthen = migrations['coupons hold to the end of their last day']
  const coupon = store.add(coupons, { title: '七天券', kind: 3, value: 300, validDays: 7, shopId: SHOP })
  const [theirs, gone] = [RESIDENT, store.add(members, { nickname: NOBODY }).id].map(memberId => {
    giveCoupon(store, coupon, memberId)
    const { id } = store.first(claims, { memberId }, '-id')!
    store.change(claims, id, { validUntil: startOf(dayOf()) })
    return id
  })
  expect(usableCoupons(store, { shopId: SHOP, memberId: RESIDENT }).map(({ record_id }) => record_id)).not.toContain(theirs)
  lengthen(store)
  expect(usableCoupons(store, { shopId: SHOP, memberId: RESIDENT })).toContainEqual(expect.objectContaining({ record_id: theirs, valid_end: endOf(dayOf()) }))
  expect(store.find(claims, gone)!.validUntil).toBe(startOf(dayOf()))
})
