/**
 * Shops and products by their words, as pairs of characters: 热干面 stands there as 热干 and 干面.
 * Whoever writes a shop or a product needs to know nothing of it: triggers note the change, the next search catches up.
 */
import { and, desc, eq, inArray, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { products } from '../products/tables'
import { shops } from '../shops/tables'
import { searchChanges } from './tables'

/** What is read for a word, and what it weighs there: a name says more than a kind, a kind more than a description. */
const wordIndexes = {
  shop: { table: 'shopWords', weights: { name: 8, tags: 5, menu: 4, kind: 3, about: 2 } },
  product: { table: 'productWords', weights: { name: 8, kind: 5, about: 3, seller: 2 } },
}
export type Searched = keyof typeof wordIndexes

const shopFields = 'name, tags, profileTags, story, categoryName, intro'
const productFields = 'shopId, name, category, tags, description, onSale, rankedSales'

const note = (kind: Searched, id: string) => `insert or ignore into searchChanges (kind, itemId) select '${kind}', ${id};`
const noteMenu = (row: string) => `insert or ignore into searchChanges (kind, itemId) select 'product', id from products where shopId = ${row}.id;`

const triggers = {
  shopAdded: `after insert on shops begin ${note('shop', 'new.id')} end`,
  shopChanged: `after update of ${shopFields} on shops begin ${note('shop', 'new.id')} ${noteMenu('new')} end`,
  shopRemoved: `after delete on shops begin ${note('shop', 'old.id')} end`,
  productAdded: `after insert on products begin ${note('product', 'new.id')} ${note('shop', 'new.shopId')} end`,
  productChanged: `after update of ${productFields} on products begin ${note('product', 'new.id')} ${note('shop', 'new.shopId')} ${note('shop', 'old.shopId')} end`,
  productRemoved: `after delete on products begin ${note('product', 'old.id')} ${note('shop', 'old.shopId')} end`,
}

/** At each start: makes what is missing or has another form, and then reads everything. */
export function prepareWordIndex(store: Store) {
  const { db } = store
  store.transaction(() => {
    const made = Object.values(wordIndexes).map(({ table, weights }) =>
      make(store, 'VIRTUAL TABLE', table, `using fts5 (${Object.keys(weights).join(', ')}, content='', contentless_delete=1)`))
    // Another trigger watches other fields.
    for (const [name, trigger] of Object.entries(triggers)) made.push(make(store, 'TRIGGER', `words_${name}`, trigger))
    if (made.includes(true)) for (const [kind, table] of [['shop', shops], ['product', products]] as const) {
      db.run(sql`insert or ignore into ${searchChanges} (kind, itemId) select ${kind}, id from ${table}`)
    }
    refreshWordIndex(store)
  })
}

/** Tells whether there was something to make. */
function make({ db }: Store, kind: 'VIRTUAL TABLE' | 'TRIGGER', name: string, form: string): boolean {
  const statement = `CREATE ${kind} ${name} ${form}`
  const [known] = db.all<{ sql: string }>(sql`select sql from sqlite_master where name = ${name}`)
  if (known?.sql === statement) return false
  if (known) db.run(sql.raw(`drop ${kind.replace('VIRTUAL ', '')} ${name}`))
  db.run(sql.raw(statement))
  return true
}

/** More of them take seconds to read: the log says so. */
const MANY = 10_000
/** Read together: one by one they take twice as long, and all of a big town would fill the memory. */
const AT_ONCE = 500

/** Costs next to nothing when nothing has changed. */
export function refreshWordIndex(store: Store) {
  const changes = store.all(searchChanges)
  if (!changes.length) return
  if (changes.length > MANY) console.log(`Reading ${changes.length} shops and products for the search.`)
  for (const kind of ['shop', 'product'] as const) {
    const ids = changes.flatMap(change => change.kind === kind ? change.itemId : [])
    for (let from = 0; from < ids.length; from += AT_ONCE) indexWords(store, kind, ids.slice(from, from + AT_ONCE))
  }
  store.db.run(sql`delete from ${searchChanges}`)
}

function indexWords(store: Store, kind: Searched, ids: number[]) {
  const { table, weights } = wordIndexes[kind]
  const name = sql.identifier(table)
  const rows = (kind === 'shop' ? textsOfShops : textsOfProducts)(store, ids).map(([id, ...texts]) => [id, ...texts.map(pairsOf)])
  const values = sql.raw(['rowid', ...Object.keys(weights)].map((_, place) => `value ->> ${place}`).join(', '))
  store.db.run(sql`delete from ${name} where rowid in (select value from json_each(${JSON.stringify(ids)}))`)
  store.db.run(sql`insert into ${name} (rowid, ${sql.raw(Object.keys(weights).join(', '))}) select ${values} from json_each(${JSON.stringify(rows)})`)
}

/** An id, then what stands in each column of the index. */
type Texts = [id: number, ...string[]]

function textsOfShops(store: Store, ids: ShopId[]): Texts[] {
  const offered = store.db.select({ id: products.id, shopId: products.shopId, name: products.name, category: products.category, sales: products.rankedSales, rank: products.shelfRank })
    .from(products).where(and(inArray(products.shopId, ids), eq(products.onSale, true))).orderBy(desc(products.rankedSales), products.id).all()
  return store.each(shops, ids).map(shop => {
    const menu = offered.filter(({ shopId }) => shopId === shop.id)
    // Every shop's bestseller stands before any shop's second, so that no busy shop fills a list alone.
    menu.forEach(({ id, sales, rank }, place) => {
      const shelfRank = place * 1e6 - Math.min(sales, 999_999)
      if (rank !== shelfRank) store.change(products, id, { shelfRank })
    })
    const words = [...shop.profileTags, ...menu.map(({ name, category }) => `${name},${category}`)]
    return [shop.id, shop.name, shop.tags.join(), words.join(), shop.categoryName, `${shop.intro}\n${shop.story}`]
  })
}

function textsOfProducts({ db }: Store, ids: number[]): Texts[] {
  return db.select({ id: products.id, name: products.name, category: products.category, tags: products.tags, about: products.description, seller: shops.name, trade: shops.categoryName })
    .from(products).innerJoin(shops, eq(shops.id, products.shopId)).where(and(inArray(products.id, ids), eq(products.onSale, true))).all()
    .map(({ id, name, category, tags, about, seller, trade }) => [id, name, `${category},${tags}`, about, `${seller},${trade}`])
}

const runsOf = (text: string) => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []

/** The last character also stands alone, so that a single one is found wherever it is. */
function pairsOf(text: string): string {
  return runsOf(text).flatMap(run => Array.from(run).map((char, index, chars) => char + (chars[index + 1] ?? ''))).join(' ')
}

/** Who searches for a whole text is answered by how it begins: the database can't join hundreds of words, nor of their characters. */
const MOST = 50

/** A word as the index is asked for it; nothing when there is no letter in it. "面$" finds what ends so. */
function asked(word: string): string | undefined {
  const end = word.endsWith('$') ? '' : '*'
  const runs = runsOf(word).map(run => {
    const chars = Array.from(run).slice(0, MOST)
    return chars.length === 1 ? `"${run}"${end}` : `"${chars.slice(0, -1).map((char, index) => char + chars[index + 1]).join(' ')}"`
  })
  return runs.length ? `(${runs.join(' AND ')})` : undefined
}

/** Each inner list holds words that mean the same; all lists must be met. */
export type Wanted = string[][]

/** What answers, as `id` and `weight`, to be joined with the table itself. */
export function matching(kind: Searched, wanted: Wanted): SQL {
  const { table, weights } = wordIndexes[kind]
  const name = sql.identifier(table)
  const parts = wanted.slice(0, MOST).map(words => {
    const anyOf = words.flatMap(word => asked(word) ?? []).join(' OR ')
    const columns = Object.entries(weights).map(([column, weight]) => anyOf
      ? sql`select rowid as id, ${sql.raw(String(weight))} as weight from ${name} where ${name} match ${`${column} : (${anyOf})`}`
      : sql`select 0 as id, 0 as weight where false`)
    return sql`select id, max(weight) as weight from (${sql.join(columns, sql` union all `)}) group by id`
  })
  return sql`select id, sum(weight) as weight from (${sql.join(parts, sql` union all `)}) group by id having count(*) = ${sql.raw(String(parts.length))}`
}
