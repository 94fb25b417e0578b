/** Every list that anybody may ask for, before a shop closes and after: a new one that forgets to ask fails here. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { banners } from '../catalog/mall/tables'
import { products } from '../catalog/products/tables'
import { closeShop } from '../catalog/shops/changes'
import { shops } from '../catalog/shops/tables'
import { members, merchants, staff } from '../identity/accounts/tables'
import { issueCard } from '../loyalty/cards/holding'
import { cardTemplates } from '../loyalty/cards/tables'
import { posts } from '../messaging/community/tables'
import { giveCoupon } from '../promotion/coupons'
import { makeCoupon } from '../promotion/coupons/changes'
import { announcements } from '../promotion/offers/tables'
import { orders } from '../sales/orders/tables'
import { type RunningBackend, startBackend } from './backend'
import { areas } from './folders'

/**
 * The lists are searched for this text in their raw replies, so it must be a name that no other
 * record in the town carries.
 */
const NAME = '关了门的小店'
const SHOP = 15

let backend: RunningBackend
/**
 * The order counts: the second test takes the first caller as its member.
 */
let callers: { kind: IdentityKind; id: number }[]
// Both tests share this one backend, and the second relies on the first having opened the shop
// again at its end.
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  const { latitude, longitude } = store.find(shops, SHOP)!
  store.change(shops, SHOP, { name: NAME })
  // It stands wherever a shop can.
  const [product] = store.all(products, { shopId: SHOP, onSale: true })
  // The products bear the shop's name too, so a list that shows goods without naming their shop is
  // still caught.
  store.change(products, { shopId: SHOP }, { listPrice: product.price * 100, name: `${NAME}的东西` })
  store.add(banners, { title: `去${NAME}`, picture: '', linkType: 1, link: String(SHOP) })
  store.add(banners, { title: `买${NAME}的东西`, picture: '', linkType: 2, link: String(product.id) })
  store.add(announcements, { title: `${NAME}开张`, shopId: SHOP })
  // The posts themselves don't hold the name; they count only where a reply adds the name of their
  // shop.
  for (const type of [1, 5] as const) store.add(posts, { shopId: SHOP, type, status: 1 })
  // A new member has no orders, cards or visits here, and stands exactly where the shop is, so
  // that distance can't keep it out of a list.
  const { id } = store.add(members, { nickname: '新来的', lastPlace: { latitude: latitude!, longitude: longitude! } })
  // Merchant and staff are taken from other shops, or they would rightly see this one as their
  // own.
  const others = { shopId: store.all(shops).map(({ id }) => id).filter(id => id !== SHOP) }
  callers = [{ kind: 'member', id }, { kind: 'merchant', id: store.first(merchants, others)!.id }, { kind: 'staff', id: store.first(staff, others)!.id }, { kind: 'partner', id: 1 }]
})
afterAll(() => backend.close())

/** Their own: what they have had to do with the shop stands there as before. */
const own = [
  '/api/cross-store-order/merchant-orders', '/api/cross-store-order/my-list', '/api/cross-store-order/pending', '/api/cross-store-order/staff-order-stats',
  '/api/merchant-member/my-memberships', '/api/partner-api/business/list', '/api/partner-api/profit/detail', '/api/employee/my-businesses',
]

/**
 * Paths with a parameter need an id and are left out; any other GET route joins by itself as soon
 * as it is in an area.
 */
const lists = areas.flatMap(({ routes }) => routes.filter(({ method, path }) => method === 'GET' && !path.includes(':')).map(({ path }) => path))

/** The lists that name the shop to somebody who has nothing there. */
async function whereItStands(): Promise<string[]> {
  const { latitude, longitude } = backend.store.find(shops, SHOP)!
  // A path counts once, however many callers see the name there, and it stays in as long as one of
  // them does.
  const found = new Set<string>()
  for (const caller of callers) {
    for (const path of lists) {
      const reply = await fetch(`${backend.url}${path}?limit=100&latitude=${latitude}&longitude=${longitude}`, { headers: { token: backend.tokens.issue(caller) } })
      // The status isn't looked at: a route that refuses a caller just doesn't contain the name.
      if ((await reply.text()).includes(NAME)) found.add(path)
    }
  }
  return [...found].sort()
}

test('a shop that closed for good is in no list, and comes back to all', async () => {
  const before = await whereItStands()
  // Without this, a search that found nothing at all would pass the two comparisons below.
  expect(before.length).toBeGreaterThan(20)
  closeShop(backend.store, SHOP, true)
  expect((await whereItStands()).filter(path => !own.includes(path))).toEqual([])
  closeShop(backend.store, SHOP, false)
  // Nothing is filtered here: the lists in `own` must be back or still there as well.
  expect(await whereItStands()).toEqual(before)
})

test('whoever holds something of it reads there that it closed', async () => {
  const { store } = backend
  const [{ id: memberId }] = callers
  const order = { shopId: SHOP, memberId, total: 0 }
  // Type 2 has no address and is answered with a request to phone; type 3 shows its address, as in
  // '上门：桂语花园'.
  store.add(orders, { ...order, number: '1', verifyCode: '1', type: 2 })
  store.add(orders, { ...order, number: '2', verifyCode: '2', type: 3, address: '桂语花园' })
  issueCard(store, store.add(cardTemplates, { shopId: SHOP, name: '储值卡', kind: 1, price: 10000, value: 10000 }), { memberId, paid: 10000, method: 'wechat' })
  giveCoupon(store, makeCoupon(store, SHOP, { title: '代金券', kind: 3, value: 500 }), memberId)
  const told = async () => {
    const lists = await Promise.all(['booking/list', 'card/my-cards', 'coupon/my-list'].map(async path => {
      const reply = await fetch(`${backend.url}/api/${path}`, { headers: { token: backend.tokens.issue(callers[0]) } })
      return ((await reply.json()) as { data: { list: Record<string, string>[] } }).data.list
    }))
    // The three lists name their text differently, so the first field present is taken. Sorting
    // makes the order of lists and records irrelevant.
    return lists.flat().map(({ next, status_name, status_text }) => next ?? status_name ?? status_text).sort()
  }
  expect(await told()).toEqual(['上门：桂语花园', '请致电商家，约定时间', '正常', '未使用'].sort())
  closeShop(store, SHOP, true)
  // Two orders, one card and one coupon make four texts: the orders each advise a call first,
  // while card and coupon both read '已停业', which therefore stands twice. The shop stays closed
  // after this, which matters to any test added below.
  expect(await told()).toEqual(['商家已停业，请先打电话', '商家已停业，去之前先打电话', '已停业', '已停业'].sort())
})
