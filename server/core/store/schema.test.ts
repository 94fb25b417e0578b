import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { moves } from '../../billing/money/tables'
import { posts } from '../../messaging/community/tables'
import { openTown } from '../../runtime/town'
import { Store } from '.'
import { count, flag, formerly, gone, id, index, integer, list, number, older, table, text, uniqueIndex } from './columns'
import { Database } from './database'

let folder: string
beforeEach(() => { folder = mkdtempSync(join(tmpdir(), 'town-')) })
afterEach(() => rmSync(folder, { recursive: true }))

/** What is done at the start is noted there, or gains rows by it. */
const writtenAtStart = ['steps', 'searchChanges', 'ledgerEntries', 'footprints', 'tagDefs']
/** What migrations bring to today's meaning. */
const recalculated: Record<string, string[]> = {
  coupons: ['claimed'], members: ['lastPage'], orders: ['place'], products: ['sales', 'shelfRank'], shopMembers: ['purchases', 'spent', 'lastPurchaseAt'], shops: ['intro', 'categoryId', 'monthlySales', 'score', 'reviewCount', 'profileTags'], searchProfiles: ['profile'],
  services: ['latitude', 'longitude'],
}
const calledNow: Record<string, string> = { platformInvitations: 'connectionInvitations', platformNotices: 'operatorNotices', platformOrders: 'operatorOrders' }

test.each(['first', '2026-12-23'])('a town with the schema of "%s" opens with all that it holds', schema => {
  const town = new Database(`${folder}/town.db`)
  town.exec(readFileSync(new URL(`schemas/${schema}.sql`, import.meta.url), 'utf8'))
  const names = town.prepare('select name from sqlite_master where type = \'table\' and name not like \'sqlite_%\'').all()
    .map(({ name }) => String(name)).filter(name => name !== 'events' && !writtenAtStart.includes(name))
  const read = (name: string, rows: Record<string, unknown>[]) => [name, rows.map(row => ({ ...row, ...Object.fromEntries((recalculated[name] ?? []).map(field => [field, 'again'])) }))]
  const before = names.map(name => read(name, town.prepare(`select * from "${name}" order by id`).all()))
  town.close()

  const store = openTown(folder)
  expect(names.map(name => read(name, store.db.all(sql`select * from ${sql.identifier(calledNow[name] ?? name)} order by id`)))).toMatchObject(before)
  // What people did in the app was to go.
  expect(store.db.all(sql`select 1 from sqlite_master where name = 'events' or sql like '%lastPage%'`)).toEqual([])
  expect(store.all(posts).map(({ likeCount }) => likeCount)).toEqual([5, 2])
  const [paid, got] = store.all(moves)
  expect([paid.otherPurse, paid.otherOwnerId]).toEqual([got.purse, got.ownerId])
  store.close()
})

const cats = () => table('cats', { id: id(), name: text().notNull(), age: number(), food: text() }, row => [index('cats_of').on(row.name)])

/** Two cats of an older town, and a third that is gone. */
function keepCats() {
  const town = new Store([cats()], `${folder}/town.db`)
  for (const [name, age] of [['Mi', 3], ['Hu', 5], ['Bo', 9]] as const) town.add(cats(), { name, age })
  town.remove(cats(), 3)
  town.db.run(sql`create trigger words after update on cats begin delete from cats where name = 'nobody'; end`)
  town.close()
}

const withPast = <Table extends SQLiteTable>(now: Table, tell: (now: Table) => void) => { tell(now); return now }
const fields = { id: id(), name: text().notNull(), age: number(), food: text() }

test.each<[string, SQLiteTable, first: object, more: object]>([
  ['a usual value', table('cats', { ...fields, tame: flag(true), likes: list() }), { name: 'Mi', age: 3, tame: true, likes: [] }, { name: 'Ki', age: 1 }],
  ['a required field, with what older rows hold there', withPast(table('cats', { ...fields, legs: number() }), now => older(now, { legs: '4' })), { name: 'Mi', age: 3, legs: 4 }, { name: 'Ki', age: 1, legs: 3 }],
  ['another name for a required field', withPast(table('cats', { id: id(), name: text().notNull(), years: number(), food: text() }), now => older(now, { years: 'age' })), { name: 'Mi', years: 3 }, { name: 'Ki', years: 1 }],
  ['another name for a field with a usual value', withPast(table('cats', { id: id(), name: text().notNull(), food: text(), years: count() }), now => older(now, { years: 'age' })), { name: 'Mi', years: 3 }, { name: 'Ki' }],
  ['a field where another went', withPast(table('cats', { id: id(), name: text().notNull(), age: number(), tame: flag() }), now => gone(now, 'food')), { name: 'Mi', tame: false }, { name: 'Ki', age: 1 }],
  ['a required field less', table('cats', { id: id(), name: text().notNull() }), { name: 'Mi' }, { name: 'Ki' }],
  ['a field that may be absent now', table('cats', { id: id(), name: text().notNull(), age: integer() }), { name: 'Mi', age: 3 }, { name: 'Ki' }],
  ['a field of another kind', table('cats', { id: id(), name: text().notNull(), age: text() }), { name: 'Mi', age: '3' }, { name: 'Ki', age: 'young' }],
  ['another name', withPast(table('felines', fields), now => formerly(now, 'cats')), { name: 'Mi', age: 3 }, { name: 'Ki', age: 1 }],
])('an older town gets %s', (_, now, first, more) => {
  keepCats()
  for (const _ of ['at the change', 'ever after']) {
    const town = new Store([now], `${folder}/town.db`)
    expect(town.all(now)).toMatchObject([{ id: 1, ...first }, { id: 2 }])
    town.close()
  }
  const town = new Store([now], `${folder}/town.db`)
  expect(town.add(now, more)).toMatchObject({ id: 4, ...more })
  town.close()
})

test('an index gets its new definition', () => {
  keepCats()
  const now = table('cats', fields, row => [uniqueIndex('cats_of').on(row.name, row.age)])
  const town = new Store([now], `${folder}/town.db`)
  expect(town.addOnce(now, { name: 'Mi', age: 3 })).toBeUndefined()
  expect(town.addOnce(now, { name: 'Mi', age: 4 })).toBeDefined()
  town.close()
})

test.each<[string, SQLiteTable, string]>([
  ['a required field', table('cats', { ...fields, legs: number() }), 'cats.legs must hold something'],
  ['another name for a field that may be empty', table('cats', { id: id(), name: text().notNull(), age: number(), meal: text() }), 'older(cats, { meal: \'food\' })'],
  ['another name for all of them', table('felines', fields), 'formerly(felines, \'cats\')'],
  ['a field that is required now', table('cats', { ...fields, food: text().notNull() }), 'cats.food must hold something'],
  ['a field of another kind', table('cats', { id: id(), name: number() }), 'cats.name is integer now'],
  ['what must differ', table('cats', { ...fields, legs: flag() }, row => [uniqueIndex('cats_legs').on(row.legs)]), 'alike where cats_legs'],
])('what nobody can guess about %s is asked for, and nothing changes', (_, now, why) => {
  keepCats()
  const before = readFileSync(`${folder}/town.db`)
  expect(() => new Store([now], `${folder}/town.db`)).toThrow(why)
  expect(readFileSync(`${folder}/town.db`).equals(before)).toBe(true)
  const town = new Store([cats()], `${folder}/town.db`)
  expect(town.all(cats())).toHaveLength(2)
  town.close()
})

test('two folders can\'t give the same name', () => {
  const dogs = table('dogs', { id: id(), age: integer() }, row => [index('cats_of').on(row.age)])
  expect(() => new Store([cats(), dogs])).toThrow('called cats_of')
})
