import { expect, test } from 'vitest'
import { verifyPassword } from '../passwords'
import { drawPicture } from '../pictures'
import { sampleAccounts, sampleTown } from '.'

const town = sampleTown()
const lists = Object.entries(town) as [string, { id: number }[]][]

test('ids are unique in each list and every reference leads somewhere', () => {
  const ids = Object.fromEntries(lists.map(([list, rows]) => [list, new Set(rows.map(({ id }) => id))]))
  const targets: Record<string, keyof typeof town> = {
    shopId: 'shops', productId: 'products', memberId: 'members', inviterId: 'members', partnerId: 'partners', giftCouponId: 'coupons', couponId: 'coupons',
    conversationId: 'conversations',
  }
  const broken = lists.flatMap(([list, rows]) => [
    ...ids[list].size === rows.length ? [] : [`${list}: an id comes twice`],
    ...rows.flatMap(row => Object.entries(row)
      .filter(([field, id]) => field in targets && id !== undefined && !ids[targets[field]].has(id))
      .map(([field, id]) => `${list} ${row.id}: no ${field} ${id}`)),
  ])
  expect(broken).toEqual([])
})

test('a review speaks of a product of its shop, a gift comes from the shop that is booked', () => {
  const shopOf = (list: 'products' | 'coupons', id: number) => town[list].find(row => row.id === id)?.shopId
  expect(town.reviews.filter(({ shopId, productId }) => productId && shopOf('products', productId) !== shopId)).toEqual([])
  expect(town.products.filter(({ shopId, giftCouponId }) => giftCouponId && shopOf('coupons', giftCouponId) !== shopId)).toEqual([])
})

test('every picture of the town can be drawn, and nothing else', () => {
  const used = new Set(JSON.stringify(town).match(/\/media\/town\/[^"]+/g))
  expect([...used].filter(path => !drawPicture(path.replace('/media/town/', '')))).toEqual([])
  expect(['dish-nothing-1.svg', 'avatar-.svg', 'logo-999.svg', 'dish-noodles-1.png', 'constructor-1.svg'].filter(drawPicture)).toEqual([])
})

test('the sample accounts sign in with what the list says', () => {
  const people = [...town.merchants, ...town.staff, ...town.partners, ...town.employees]
  for (const { login, password } of sampleAccounts.filter(account => account.password)) {
    const account = people.find(person => person.phone === login || 'username' in person && person.username === login)
    expect(account && verifyPassword(password!, account.passwordHash), login).toBe(true)
  }
  expect(verifyPassword('vorlane124', people[0].passwordHash)).toBe(false)
})
