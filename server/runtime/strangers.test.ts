/** Each path with an id stands here, so that a new one says whose records it shows: whoever finds out an id of somebody else gets no further than with one that nobody has. */
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { productCategories } from '../back-office/product-editing/tables'
import { reports } from '../back-office/reports/tables'
import { products } from '../catalog/products/tables'
import type { Where } from '../core/store'
import { dayOf } from '../core/town-time'
import { accountTables, members, merchants, partners, staff } from '../identity/accounts/tables'
import { cards, cardTemplates } from '../loyalty/cards/tables'
import { shopMembers } from '../loyalty/members/tables'
import { posts } from '../messaging/community/tables'
import { conversations } from '../messaging/messages/tables'
import { notices } from '../messaging/notices/tables'
import { operatorNotices } from '../messaging/operator-notices/tables'
import { entryApplications, paymentApplications } from '../onboarding/applications/tables'
import { coupons } from '../promotion/coupons/tables'
import { picks } from '../promotion/exclusive/tables'
import { campaigns } from '../promotion/redpackets/tables'
import { cartLines } from '../sales/cart/tables'
import { orders } from '../sales/orders/tables'
import { payments } from '../sales/payments/tables'
import { type RunningBackend, startBackend } from './backend'
import { areas } from './folders'

const NOBODYS = 1e9
const SHOP = 1
const REGULAR = '常来的人'

const everybodys = [
  'GET /api/business/:id', 'GET /api/product/:id', 'GET /api/review/business/:id', 'GET /api/review/agg/:id', 'GET /pay/:id',
  'GET /api/invite/merchant-poster/:id', 'GET /api/invite/merchant-qrcode/:id', 'GET /api/staff/promo-qrcode/:id',
  'GET /api/ugc/post/:id', 'POST /api/ugc/post/:id/like', 'POST /api/ugc/like/:id', 'GET /api/ugc/comments/:id', 'POST /api/ugc/comment/:id',
  'GET /api/ugc-job/:id', 'POST /api/ugc-job/:id/like', 'GET /api/ugc-service/:id', 'POST /api/ugc-service/:id/like',
  'POST /api/product-category/create-from-template/:id',
  // A kind of thing, of which each login has its own.
  'GET /api/card/logs/:ledger', 'GET /api/contract/content/:type', 'GET /api/quorvex-business/ext/connections/:service', 'GET /media/releases/:name',
  // Nobody guesses it: whoever was given it may have it.
  'GET /media/documents/:address', 'GET /api/platform-agreement/:secret', 'POST /api/platform-agreement/:secret', 'GET /api/coupon/qrcode/:code',
  'GET /api/invite/qrcode/:code', 'GET /staff/:code',
]

const owners = { member: 'memberId', merchant: 'shopId', partner: 'partnerId' } as const
type Kind = keyof typeof owners

/** Whose login it takes, the records behind the paths, and the field that holds the id where that isn't their own. */
const somebodys: [kind: Kind, table: SQLiteTable, where: object, paths: string[], idIn?: string][] = [
  ['member', orders, {}, ['GET /api/booking/:id']],
  ['member', cartLines, {}, ['PUT /api/cart/:id', 'DELETE /api/cart/:id']],
  ['member', picks, {}, ['POST /api/member/exclusive-view/:id']],
  ['member', notices, { deleted: false }, ['GET /api/member-notice/:id', 'PUT /api/member-notice/:id/read', 'DELETE /api/member-notice/:id']],
  ['member', conversations, {}, ['GET /api/member-cs/sessions/:id/messages', 'POST /api/member-cs/sessions/:id/read', 'DELETE /api/member-cs/sessions/:id']],
  ['member', posts, { shopId: null, status: 1 }, ['DELETE /api/ugc/post/:id']],
  ['merchant', paymentApplications, {}, ['GET /api/merchant-onboarding/query/:id']],
  ['merchant', conversations, {}, ['GET /api/cs/merchant/sessions/:id/messages', 'GET /api/merchant-cs/sessions/:id/messages', 'DELETE /api/merchant-cs/sessions/:id']],
  ['merchant', cardTemplates, {}, ['GET /api/card-template/detail/:id', 'PUT /api/card-template/update/:id', 'PUT /api/card-template/toggle-status/:id']],
  ['merchant', shopMembers, { name: REGULAR }, ['GET /api/merchant-dashboard/member/:id'], 'memberId'],
  ['merchant', cards, {}, ['GET /api/card/by-member/:id'], 'memberId'],
  ['merchant', coupons, { kind: 1, claimed: 0 }, [
    'GET /api/merchant-coupon/:id', 'PUT /api/merchant-coupon/:id', 'PUT /api/merchant-coupon/:id/status', 'DELETE /api/merchant-coupon/:id',
    'GET /api/merchant-coupon/plaza/:id', 'PUT /api/merchant-coupon/plaza/:id', 'DELETE /api/merchant-coupon/plaza/:id',
  ]],
  ['merchant', campaigns, { closedAt: null }, ['PUT /api/merchant/redpacket/:id/toggle'], 'couponId'],
  ['merchant', posts, { status: 3 }, ['DELETE /api/merchant-posts/:id']],
  ['merchant', notices, {}, ['GET /api/merchant-notice/sent/:id']],
  ['merchant', operatorNotices, {}, ['POST /api/business-notification/:id/read']],
  ['merchant', payments, { state: 'success' }, ['GET /api/merchant-payment/record/:id']],
  ['merchant', products, { type: 1, deletedAt: null }, ['DELETE /api/staff/products/:id']],
  ['merchant', productCategories, {}, ['PUT /api/product-category/:id', 'DELETE /api/product-category/:id']],
  ['merchant', reports, {}, ['GET /api/cross-store-order/detail/:id']],
  ['merchant', staff, { removedAt: null }, [
    'GET /api/merchant/staff/:id/stats', 'GET /api/merchant/staff/:id/poster', 'PUT /api/merchant/staff/:id/toggle', 'DELETE /api/merchant/staff/:id/remove',
  ]],
  ['partner', entryApplications, {}, ['GET /api/partner-api/business/apply-detail/:id']],
  ['partner', entryApplications, {}, ['GET /api/partner-api/business/:id', 'PUT /api/partner-api/business/:id'], 'shopId'],
]

let backend: RunningBackend
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  const { id: memberId } = store.add(members, { nickname: REGULAR })
  store.add(shopMembers, { shopId: SHOP, memberId, name: REGULAR })
  store.add(picks, { memberId, day: dayOf() })
  store.add(posts, { shopId: SHOP, type: 1, status: 3 })
  for (const title of ['满减券', '老客券']) store.add(coupons, { shopId: SHOP, title, kind: 1, value: 100 })
  store.add(partners, { name: '别处的合伙人', phone: '13800000099', passwordHash: '' })
})
afterAll(() => backend.close())

/** The first whose owner can log in. */
function recordIn(kind: Kind, table: SQLiteTable, where: object) {
  const { store } = backend
  for (const row of store.all(table, where as Where<SQLiteTable>) as unknown as Record<string, number>[]) {
    const whose = row[owners[kind]]
    const owner = kind === 'merchant' ? store.first(merchants, { shopId: whose })?.id : whose
    if (owner) return { row, owner }
  }
  throw new Error('Nobody has such a record.')
}

test('each path with an id is somebody’s or everybody’s', () => {
  const paths = areas.flatMap(({ routes }) => routes.map(({ method, path }) => `${method} ${path}`)).filter(path => path.includes(':'))
  expect(somebodys.flatMap(([, , , paths]) => paths).concat(everybodys).sort()).toEqual(paths.sort())
})

const each = somebodys.flatMap(([kind, table, where, paths, idIn = 'id']) => paths.map(path => ({ path, kind, table, where, idIn })))
test.each(each)('$path is for its owner alone', async ({ path, kind, table, where, idIn }) => {
  const { row, owner } = recordIn(kind, table, where)
  const [method, address] = path.split(' ')
  /** The reply, and what has become of the record. */
  async function ask(id: number, caller: number) {
    const headers = { token: backend.tokens.issue({ kind, id: caller }) }
    const reply = await (await fetch(`${backend.url}${address.replace(':id', String(id))}?business_type=1&quantity=2`, { method, headers })).json() as { code: number }
    return { reply, record: backend.store.first(table, { id: row.id } as Where<SQLiteTable>) }
  }
  const stranger = backend.store.all<typeof partners>(accountTables[kind] as typeof partners).findLast(({ id }) => id !== owner)!.id
  const refused = await ask(NOBODYS, stranger)
  const told = await ask(row[idIn], stranger)
  // What all may read says why it isn't theirs to change.
  expect(told).toEqual(told.reply.code === 403 ? { ...refused, reply: told.reply } : refused)
  expect(await ask(row[idIn], owner)).not.toEqual(refused)
})
