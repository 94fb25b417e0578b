import { type Column, getTableColumns, getTableName, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { reports } from '../../back-office/reports/tables'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { shops } from '../../catalog/shops/tables'
import { beginCommand, runCommand } from '../../core/commands'
import type { NewRow } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { operatorNotices } from '../../messaging/operator-notices/tables'
import { reviews } from '../../messaging/reviews/tables'
import { orders } from '../../sales/orders/tables'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { faultsOfPurchases } from '../../sales/purchases/adds-up'
import { type RunningBackend, startBackend } from '../backend'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

/** Each column of the town in which one of these texts stands. */
function whereItSays(...texts: string[]): string[] {
  const { db, tables } = backend.store
  const isThere = (table: SQLiteTable, column: Column) => texts.some(text => db.all(sql`select 1 from ${table} where instr(cast(${column} as text), ${text}) limit 1`).length)
  return tables.flatMap(table => Object.values(getTableColumns(table)).filter(column => isThere(table, column)).map(column => `${getTableName(table)}.${column.name}`)).sort()
}

const MARK = '只有本人知道的话'

/** A row of the table that has it wherever a text can stand. */
function markedRow(table: SQLiteTable, memberId: number) {
  const values: Record<string, unknown> = { string: MARK, json: [MARK], number: 0, boolean: false }
  return Object.fromEntries(Object.entries(getTableColumns(table)).filter(([name]) => name !== 'id').map(([name, column]) => [name, name === 'memberId' ? memberId : values[column.dataType]]))
}

/** Logins and contracts of shops and partners, which have a name of their own. */
const contracts = ['merchants', 'staff', 'partners', 'employees', 'entryApplications', 'paymentApplications', 'partnerApplications', 'signatures']

/** What the books of others need: who adds a text to one of these tables decides whether it may stay. */
const stays = {
  cardMoves: 'at kind method paidFor', cardOrders: 'at template', cards: 'createdAt expiresAt name number startsAt', claims: 'claimedAt code terms usedAt validUntil',
  footprints: 'lastAt', orders: 'createdAt day doneAt lines number state time verifyCode', packets: 'keptUntil',
  payments: 'channel createdAt number paidAt paidFor state transactionId', promotions: 'at', reviews: 'appearedAt createdAt rejected tags', visits: 'bought day gotAt stoodAt', writeOffs: 'at',
}

test('of all rows of a deleted resident only the books’ stay, without what tells of them', () => {
  const { store } = backend
  const { id } = store.add(members, { nickname: '要走的人' })
  const theirs = store.tables.filter(table => 'memberId' in getTableColumns(table) && !contracts.includes(getTableName(table)))
  for (const table of theirs) store.add(table, markedRow(table, id) as NewRow<SQLiteTable>)
  // What waits to be published goes whole.
  store.change(reviews, { memberId: id }, { published: true })
  runCommand(backend, ['delete-account', String(id), 'yes'])
  expect(whereItSays(MARK)).toEqual(Object.entries(stays).flatMap(([table, columns]) => columns.split(' ').map(column => `${table}.${column}`)).sort())
})

test('nothing tells of a deleted resident: not what they wrote, where they were, nor whom they called', async () => {
  const { store } = backend
  const [nickname, phone, address, latitude] = ['毛小满', '13911112222', '银泉大道118号3栋502', 29.8487654]
  const { id } = store.add(members, { nickname, phone, lastPlace: { latitude, longitude: 114.3 } })
  const ask = (caller: number) => async (path: string, body?: object | FormData) => {
    const headers = { token: backend.tokens.issue({ kind: 'member', id: caller }), 'Idempotency-Key': crypto.randomUUID(), ...!(body instanceof FormData) && { 'Content-Type': 'application/json' } }
    const reply = await (await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body instanceof FormData ? body : body && JSON.stringify(body) })).json()
    expect(reply, path).toMatchObject({ status: 1 })
    return reply.data
  }
  const they = ask(id)
  const form = new FormData()
  form.append('file', new File([Uint8Array.of(0xff, 0xd8, 0xff, 9)], 'photo.jpg'))
  const { url } = await they('upload/image', form)
  store.change(members, id, { avatar: url })
  const post = await they('ugc/post', { title: nickname, content: `${nickname}的帖子`, images: [url], city_code: '421200' })
  await they('review/submit', { business_id: 1, score_overall: 5, content: `${nickname}的评价`, images: [url] })
  const { session_id } = await they('member-cs/create', { business_id: 1 })
  await they('member-cs/send', { session_id, content: `我是${nickname}` })
  await they('merchant-member/join', { merchant_id: 1, phone_consent: 1, member_birthday: '1990-01-02' })
  await they('service/order', {
    business_id: 31, product_id: 3101, booking_date: dayAfter(dayOf(), 1), booking_time: '10:00', contact_phone: phone, service_address: address, latitude, longitude: 114.3, remark: nickname,
  })
  bookPayment(store, openPayment(store, { shopId: 31, memberId: id, amount: 3000 }, store.all(orders, { memberId: id })))
  await ask(1)(`ugc/comment/${post.id}`, { content: `谢谢${nickname}` })
  store.add(reports, { number: '', type: 1, shopId: 1, reporterKind: 'staff', reporterId: 1, customerName: nickname, customerPhone: phone, estimate: 0 })
  const fans = store.find(shops, 1)!.followCount
  await they('merchant/interaction', { business_id: 1, action: 'follow' })
  const told = [nickname, phone, address, url, String(latitude)]
  expect(whereItSays(...told).length).toBeGreaterThan(15)

  const copy = await beginCommand(backend, ['copy-account', phone])
  for (const text of [nickname, phone, address, String(latitude), `我是${nickname}`, `${nickname}的评价`, 'base64,/9j']) expect(copy).toContain(text)
  expect(() => runCommand(backend, ['delete-account', phone])).toThrow(/个未完成的订单（.+，付过¥30）/)
  const token = backend.tokens.issue({ kind: 'member', id })
  runCommand(backend, ['delete-account', phone, 'yes'])
  expect(whereItSays(...told)).toEqual([])
  expect(backend.tokens.read(token)).toBeUndefined()
  expect((await fetch(backend.url + url)).ok).toBe(false)
  expect(store.find(shops, 1)!.followCount).toBe(fans)
  expect(store.first(operatorNotices, { shopId: 31 }, '-id')).toMatchObject({ title: '订单取消了，请不要再准备', text: expect.stringMatching(/^订单\d{16}的顾客注销了账号：\n.+ 10:00\n/) })
  expect(faultsOfLedger(store)).toEqual([])
  expect(faultsOfPurchases(store)).toEqual([])
})
