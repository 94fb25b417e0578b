/** Every list that anybody may ask for, before a shop closes and after: a new one that forgets to ask fails here. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { banners } from '../catalog/mall/tables'
import { products } from '../catalog/products/tables'
import { closeShop } from '../catalog/shops/changes'
import { shops } from '../catalog/shops/tables'
import { members, merchants, staff } from '../identity/accounts/tables'
import { posts } from '../messaging/community/tables'
import { announcements } from '../promotion/offers/tables'
import { type RunningBackend, startBackend } from './backend'
import { areas } from './folders'

const NAME = '关了门的小店'
const SHOP = 15

let backend: RunningBackend
let callers: { kind: IdentityKind; id: number }[]
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  const { latitude, longitude } = store.find(shops, SHOP)!
  store.change(shops, SHOP, { name: NAME })
  // It stands wherever a shop can.
  const [product] = store.all(products, { shopId: SHOP, onSale: true })
  store.change(products, { shopId: SHOP }, { listPrice: product.price * 100, name: `${NAME}的东西` })
  store.add(banners, { title: `去${NAME}`, picture: '', linkType: 1, link: String(SHOP) })
  store.add(banners, { title: `买${NAME}的东西`, picture: '', linkType: 2, link: String(product.id) })
  store.add(announcements, { title: `${NAME}开张`, shopId: SHOP })
  for (const type of [1, 5] as const) store.add(posts, { shopId: SHOP, type, status: 1 })
  const { id } = store.add(members, { nickname: '新来的', lastPlace: { latitude: latitude!, longitude: longitude! } })
  const others = { shopId: store.all(shops).map(({ id }) => id).filter(id => id !== SHOP) }
  callers = [{ kind: 'member', id }, { kind: 'merchant', id: store.first(merchants, others)!.id }, { kind: 'staff', id: store.first(staff, others)!.id }, { kind: 'partner', id: 1 }]
})
afterAll(() => backend.close())

/** Their own: what they have had to do with the shop stands there as before. */
const own = [
  '/api/cross-store-order/merchant-orders', '/api/cross-store-order/my-list', '/api/cross-store-order/pending', '/api/cross-store-order/staff-order-stats',
  '/api/merchant-member/my-memberships', '/api/partner-api/business/list', '/api/partner-api/profit/detail', '/api/employee/my-businesses',
]

const lists = areas.flatMap(({ routes }) => routes.filter(({ method, path }) => method === 'GET' && !path.includes(':')).map(({ path }) => path))

/** The lists that name the shop to somebody who has nothing there. */
async function whereItStands(): Promise<string[]> {
  const { latitude, longitude } = backend.store.find(shops, SHOP)!
  const found = new Set<string>()
  for (const caller of callers) {
    for (const path of lists) {
      const reply = await fetch(`${backend.url}${path}?limit=100&latitude=${latitude}&longitude=${longitude}`, { headers: { token: backend.tokens.issue(caller) } })
      if ((await reply.text()).includes(NAME)) found.add(path)
    }
  }
  return [...found].sort()
}

test('a shop that closed for good is in no list, and comes back to all', async () => {
  const before = await whereItStands()
  expect(before.length).toBeGreaterThan(20)
  closeShop(backend.store, SHOP, true)
  expect((await whereItStands()).filter(path => !own.includes(path))).toEqual([])
  closeShop(backend.store, SHOP, false)
  expect(await whereItStands()).toEqual(before)
})
