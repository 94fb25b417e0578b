import { gt, sql } from 'drizzle-orm'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Store } from '.'
import { flag, id, index, integer, list, number, table, text, uniqueIndex } from './columns'
import { steps } from './tables'

const cats = table('cats', { id: id(), name: text().notNull(), age: integer(), tame: flag(), likes: list(), ownerId: number() }, row => [
  uniqueIndex('cats_name').on(row.name), index('cats_owner').on(row.ownerId),
])

let store: Store
beforeEach(() => {
  store = new Store([cats, steps])
  store.add(cats, { name: 'Mi', age: 3, tame: true, likes: ['fish'], ownerId: 1 })
  store.add(cats, { name: 'Hu', ownerId: 1 })
  store.add(cats, { name: 'Bo', age: 9, ownerId: 2 })
})
afterEach(() => store.close())

const names = (where: Parameters<typeof store.all<typeof cats>>[1]) => store.all(cats, where).map(({ name }) => name)

test('a row comes back as it was given, and what is absent is undefined', () => {
  expect(store.find(cats, 1)).toEqual({ id: 1, name: 'Mi', age: 3, tame: true, likes: ['fish'], ownerId: 1 })
  expect(store.find(cats, 2)).toEqual({ id: 2, name: 'Hu', tame: false, likes: [], ownerId: 1 })
})

test.each<[string, Parameters<typeof names>[0], string[]]>([
  ['a field', { ownerId: 1 }, ['Mi', 'Hu']],
  ['one of several values', { name: ['Mi', 'Bo'] }, ['Mi', 'Bo']],
  ['an absent field', { age: null }, ['Hu']],
  ['a boolean', { tame: true }, ['Mi']],
  ['a value that nobody knows', { age: undefined }, []],
  ['several conditions', [{ ownerId: [1, 2] }, gt(cats.age, 3)], ['Bo']],
])('rows are found by %s', (_, where, found) => expect(names(where)).toEqual(found))

test('a change leaves alone what it doesn’t name or what is undefined, and null empties', () => {
  const typed: { name?: string; age?: number } = { name: 'Mimi', age: undefined }
  expect(store.change(cats, 1, typed)).toBe(1)
  expect(store.find(cats, 1)).toMatchObject({ name: 'Mimi', age: 3, tame: true })
  store.change(cats, 1, { age: null })
  expect(store.find(cats, 1)?.age).toBeUndefined()
  const unclear = { tame: true, age: undefined }
  // @ts-expect-error who writes undefined means null
  store.change(cats, 3, unclear)
})

test('nothing empties a table by mistake, and an id is never given again', () => {
  expect(() => store.remove(cats, {})).toThrow('Everything')
  expect(store.remove(cats, { name: undefined })).toBe(0)
  expect(store.remove(cats, 3)).toBe(1)
  expect(store.add(cats, { name: 'Ki', ownerId: 1 }).id).toBe(4)
  expect(store.addOnce(cats, { name: 'Ki', ownerId: 2 })).toBeUndefined()
})

test('what fails leaves nothing behind and tells nobody', () => {
  const told: string[] = []
  const change = (age: number) => store.transaction(() => {
    store.change(cats, 1, { age })
    store.transaction(() => store.add(cats, { name: `Son ${age}`, ownerId: 1 }))
    store.afterwards(() => told.push(`${age}`))
    if (age > 20) throw new Error('No cat is that old.')
  })
  change(4)
  expect(() => change(21)).toThrow('that old')
  expect([store.find(cats, 1)?.age, store.count(cats), told]).toEqual([4, 4, ['4']])
})

test('a full disk is called so, and what it has no room for is taken back', () => {
  store.db.all('pragma max_page_count = 30')
  const fill = () => store.transaction(() => { for (;;) store.add(cats, { name: `Ki ${store.count(cats)}`, likes: ['fish'.repeat(1000)], ownerId: 1 }) })
  expect(fill).toThrow('disk is full')
  expect(store.count(cats)).toBe(3)
})

test('kept rows are read again after a change, and after one that was taken back', () => {
  const old = store.kept(cats, { ownerId: 1 })
  expect(store.kept(cats, { ownerId: 1 })).toBe(old)
  expect(() => store.transaction(() => {
    store.change(cats, 1, { name: 'Ghost' })
    expect(store.kept(cats, { ownerId: 1 })[0].name).toBe('Ghost')
    throw new Error('taken back')
  })).toThrow('taken back')
  expect(store.kept(cats, { ownerId: 1 })).toEqual(old)
})

test('of kept rows only those that changed are read again', () => {
  const [mi, hu] = store.kept(cats, { ownerId: 1 })
  const others = store.kept(cats, { ownerId: 2 })
  store.add(cats, { name: 'Ki', ownerId: 1 })
  store.change(cats, { name: 'Hu' }, { tame: true })
  store.change(cats, { ownerId: 2 }, { ownerId: 3 })
  const now = store.kept(cats, { ownerId: 1 })
  expect(now.map(({ name, tame }) => [name, tame])).toEqual([['Mi', true], ['Hu', true], ['Ki', false]])
  expect([now[0] === mi, now[1] === hu, others.length, store.kept(cats, { ownerId: 2 }).length]).toEqual([true, false, 1, 0])
  store.remove(cats, 1)
  store.db.run(sql`update ${cats} set age = 5`)
  expect(store.kept(cats, { ownerId: 1 }).map(({ age }) => age)).toEqual([5, 5])
})

test('a change of meaning happens once in the life of a town', () => {
  let times = 0
  for (const _ of [1, 2]) store.once('count', () => { times++ })
  expect(times).toBe(1)
})

test('reading one row after the other takes no memory, however long a migration goes on', () => {
  const taken = () => process.memoryUsage().rss - process.memoryUsage().heapTotal
  const before = taken()
  for (let time = 0; time < 100_000; time++) store.find(cats, 1)
  expect(taken() - before).toBeLessThan(30e6)
})

test('a closed store says so', () => {
  store.close()
  expect(() => store.all(cats)).toThrow('closed')
})
