import { getTableName } from 'drizzle-orm'
import { getTableConfig } from 'drizzle-orm/sqlite-core'
import { expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { shopSigns } from '../../catalog/shops/sample'
import { verifyPassword } from '../../identity/accounts/passwords'
import { sampleAccounts } from '../../identity/accounts/sample'
import { employees, members, merchants, partners, staff } from '../../identity/accounts/tables'
import { reviews } from '../../messaging/reviews/tables'
import { entryApplications } from '../../onboarding/applications/tables'
import { claims, coupons } from '../../promotion/coupons/tables'
import { tables } from '../../runtime/folders'
import { openTown } from '../../runtime/town'
import { drawPicture } from '../../tools/pictures'
import { isSampleTown } from '.'
import migrations from './migrations'
import { sampleTown } from './tables'

const town = openTown()

test('every reference leads somewhere', () => {
  const targets: Record<string, string> = {
    shopId: 'shops', productId: 'products', memberId: 'members', inviterId: 'members', partnerId: 'partners', giftCouponId: 'coupons', couponId: 'coupons',
    conversationId: 'conversations', orderId: 'orders', claimId: 'claims',
  }
  const ids = Object.fromEntries(tables.map(table => [getTableName(table), new Set(town.all(table).map(row => row.id as number))]))
  // A shop to be has its number already.
  for (const { shopId, standing } of town.all(entryApplications)) if (standing !== 'approved') ids.shops.add(shopId)
  const broken = tables.flatMap(table => getTableConfig(table).columns.filter(({ name }) => name in targets).flatMap(({ name }) =>
    town.all(table).filter(row => row[name] !== undefined && !ids[targets[name]].has(row[name] as number))
      .map(row => `${getTableName(table)} ${row.id}: no ${name} ${row[name]}`)))
  expect(broken).toEqual([])
})

test('a review speaks of a product of its shop, a gift comes from the shop that is booked', () => {
  expect(town.all(reviews).filter(({ shopId, productId }) => productId && town.find(products, productId)?.shopId !== shopId)).toEqual([])
  expect(town.all(products).filter(({ shopId, giftCouponId }) => giftCouponId && town.find(coupons, giftCouponId)?.shopId !== shopId)).toEqual([])
})

test('no coupon counts claims that nobody made', () => {
  expect(town.all(coupons, { kind: [1, 2, 3, 4] }).filter(({ id, claimed }) => claimed !== town.count(claims, { couponId: id }))).toEqual([])
})

test('every picture of the town can be drawn, and nothing else', () => {
  const used = new Set(JSON.stringify(tables.map(table => town.all(table))).match(/\/media\/town\/[^"]+/g))
  expect([...used].filter(path => !drawPicture(path.replace('/media/town/', ''), shopSigns))).toEqual([])
  expect(['dish-nothing-1.svg', 'avatar-.svg', 'logo-999.svg', 'dish-noodles-1.png', 'constructor-1.svg'].filter(name => drawPicture(name, shopSigns))).toEqual([])
})

test('the sample accounts sign in with what the list says', async () => {
  const people = [merchants, staff, partners, employees].flatMap(table => town.all<typeof merchants>(table as typeof merchants))
  for (const { login, password } of sampleAccounts.filter(account => account.password)) {
    const account = people.find(({ phone, username }) => phone === login || username === login)
    expect(account && await verifyPassword(password!, account.passwordHash), login).toBe(true)
  }
  expect(await verifyPassword('vorlane124', people[0].passwordHash)).toBe(false)
})

test('a town knows whether it began with the sample, also one of an earlier version', () => {
  const real = openTown(undefined, false)
  expect([isSampleTown(town), isSampleTown(real)]).toEqual([true, false])
  // Somebody had once tapped "以示例居民登录" there.
  real.add(members, { nickname: '居民0001', openid: 'sample-1' })
  const older = openTown()
  older.remove(sampleTown, 1)
  for (const each of [real, older]) migrations['a town knows whether it began with the sample'](each)
  expect([isSampleTown(older), isSampleTown(real)]).toEqual([true, false])
})
