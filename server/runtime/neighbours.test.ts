/** Every list and record that a login reads, before somebody else of its kind lives through the same, and after: a new one that forgets to ask whose it is fails here. */
import { type SQL, sql } from 'drizzle-orm'
import { getTableConfig, type SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { products } from '../catalog/products/tables'
import { cards } from '../loyalty/cards/tables'
import { shopMembers } from '../loyalty/members/tables'
import { payments } from '../sales/payments/tables'
import { type RunningBackend, startBackend } from './backend'
import { areas, tables } from './folders'

// One of several things to say comes by chance.
vi.mock(import('node:crypto'), async original => {
  const crypto = await original()
  return { ...crypto, randomInt: ((from: number, to?: number) => to ? crypto.randomInt(from, to) : from < 10 ? 0 : crypto.randomInt(from)) as never }
})

let backend: RunningBackend
beforeEach(async () => {
  // Several answers tell the moment at which they were asked for.
  vi.useFakeTimers({ now: Date.now(), toFake: ['Date'] })
  backend = await startBackend({ port: 0, secret: 'test' })
})
afterEach(async () => {
  await backend.close()
  vi.useRealTimers()
})

interface Neighbours { kind: IdentityKind; /** The fields that say whose a row is. */ fields: string[]; others: number; asks: string }
/** Each is the first of its kind, and works for the first shop or partner. */
const neighbours: Neighbours[] = [
  { kind: 'member', fields: ['memberId', 'ownerId'], others: 900, asks: 'member_id=1' },
  { kind: 'merchant', fields: ['shopId', 'fromShopId', 'usedShopId', 'ownerId'], others: 15, asks: 'member_id=26' },
  { kind: 'staff', fields: ['staffId', 'reporterId'], others: 900, asks: '' },
  { kind: 'partner', fields: ['partnerId', 'ownerId'], others: 900, asks: '' },
  { kind: 'employee', fields: ['employeeId', 'reporterId', 'ownerId'], others: 900, asks: '' },
]

const lists = areas.flatMap(({ routes }) => routes.filter(({ method, path }) => method === 'GET' && !path.includes(':')).map(({ path }) => path))

async function readAll({ kind, asks }: Neighbours) {
  const token = backend.tokens.issue({ kind, id: 1 })
  const replies = new Map<string, string>()
  for (const path of lists) {
    replies.set(path, await (await fetch(`${backend.url}${path}?limit=100&${asks}`, { headers: { token } })).text())
  }
  return replies
}

/** Far from all that there are. */
const OTHERS = 100_000
/** What both have to do with; a shop has one partner, and the others are their own. */
const shared = { member: ['shopId'], merchant: ['memberId', 'partnerId'], staff: ['memberId', 'shopId'], partner: ['memberId'], employee: ['memberId', 'partnerId'] }

/** Each row of the one, once more for the other, whose coupons, cards and staff are their own. */
function liveTheSame({ kind, fields, others }: Neighbours) {
  for (const table of tables) {
    const { columns, indexes } = getTableConfig(table)
    const owner = columns.find(column => fields.includes(column.name))
    if (!owner) continue
    // Such as the number on a card: nobody has it twice.
    const unique = indexes.flatMap(({ config }) => config.unique && config.columns.length === 1 ? (config.columns[0] as SQLiteColumn).name : [])
    const copy = (column: SQLiteColumn): SQL => {
      const value = sql`${sql.identifier(column.name)}`
      if (column === owner) return sql`${others}`
      if (unique.includes(column.name)) return sql`${value} || ' again'`
      return column.primary || /Id$/.test(column.name) && !shared[kind].includes(column.name) ? sql`${value} + ${OTHERS}` : value
    }
    backend.store.db.run(sql`insert or ignore into ${table} (${sql.join(columns.map(({ name }) => sql.identifier(name)), sql`, `)})
      select ${sql.join(columns.map(copy), sql`, `)} from ${table} where ${owner} = 1`)
  }
}

/** What anybody may read: offers, goods, what the town's people write, and who sends the other shops most. */
const everybodys = [
  '/job/job-posting/list', '/api/ugc/posts', '/api/promotion/list', '/api/recommend-engine/ad-suggestions', '/api/recommend-engine/list', '/api/plaza/list', '/coupon/recommend',
  '/api/recommend-engine/lucky-bag', '/api/coupon/lucky-bag', '/api/quorvex/announcements', '/api/product/list', '/api/product', '/api/member/discount-products', '/api/business', '/api/search',
  '/api/cross-store-order/business-ranking', '/api/cross-store-order/staff-ranking',
]

test.each(neighbours)('no row and no figure of another $kind stands with one’s own', async neighbour => {
  await readAll(neighbour)
  const before = await readAll(neighbour)
  expect([...before.values()].filter(reply => reply.startsWith('{"status":1')).length).toBeGreaterThan(50)
  expect([...before.values()].filter(reply => reply.includes('"code":500'))).toEqual([])
  liveTheSame(neighbour)
  const after = await readAll(neighbour)
  expect(lists.filter(path => before.get(path) !== after.get(path) && !everybodys.includes(path))).toEqual([])
})

/** Records that a path names by a field: whoever finds out the number of somebody else's gets nothing. */
test.each<[kind: IdentityKind, path: string, numberOf: () => string | number | undefined]>([
  ['member', 'payment/detail?order_id=', () => backend.store.first(payments, { memberId: 1 })?.id],
  ['member', 'card/qrcode?card_no=', () => backend.store.first(cards, { memberId: 1 })?.number],
  ['member', 'member/profile-data?member_id=', () => 1],
  ['merchant', 'card/info?card_no=', () => backend.store.first(cards, { shopId: 1 })?.number],
  ['merchant', 'ai-product/detail?id=', () => backend.store.first(products, { shopId: 1 })?.id],
  ['merchant', 'member/profile-data?member_id=', () => backend.store.first(shopMembers, { shopId: 1, name: null })?.memberId],
])('a %s reads by %s their own alone', async (kind, path, numberOf) => {
  const statusFor = async (id: number) => (await (await fetch(`${backend.url}/api/${path}${numberOf()}`, { headers: { token: backend.tokens.issue({ kind, id }) } })).json() as { status: number }).status
  expect([await statusFor(1), await statusFor(2)]).toEqual([1, 0])
})
