/**
 * The town's records, for the daily work of handlers; `db` is Drizzle itself, for sums and reports.
 *
 * A condition is an id, fields and their values (a list stands for any of its values, null for an absent one),
 * one of Drizzle's own, or a list of such that must all hold. A value that is undefined equals nothing.
 */
import { type Column, getTableColumns, getTableName, type InferInsertModel, type InferSelectModel, is, SQL, sql } from 'drizzle-orm'
// Its inside, which may change with each version: package.json names just one.
import { BetterSQLiteSession } from 'drizzle-orm/better-sqlite3/session'
import { BaseSQLiteDatabase, SQLiteSyncDialect, type SQLiteTable } from 'drizzle-orm/sqlite-core'
import { Database } from './database'
import { completeSchema } from './schema'
import { steps } from './tables'

type Tidy<Fields> = { [Name in keyof Fields]: Fields[Name] }
type Optional<Fields> = { [Name in keyof Fields]: null extends Fields[Name] ? Name : never }[keyof Fields]

/** A record as handlers read it: what is absent is undefined. */
export type Row<Table extends SQLiteTable> = Tidy<
  Omit<InferSelectModel<Table>, Optional<InferSelectModel<Table>>>
  & { [Name in Optional<InferSelectModel<Table>>]?: Exclude<InferSelectModel<Table>[Name], null> }
>
export type NewRow<Table extends SQLiteTable> = InferInsertModel<Table>

type Fields<Table extends SQLiteTable> = Partial<InferSelectModel<Table>>
/** A field may be left out, but one that stands there has a value: undefined would leave it as it is, and null empties it. */
type Said<Given, Known> = { [Name in keyof Given]: Name extends keyof Known ? Exclude<Given[Name], undefined> : string extends Name ? unknown : never }
type Match<Table extends SQLiteTable> = Partial<{
  [Name in keyof InferSelectModel<Table>]: InferSelectModel<Table>[Name] | readonly InferSelectModel<Table>[Name][] | null | undefined
}>
export type IdOf<Table extends SQLiteTable> = InferSelectModel<Table> extends { id: infer Id } ? Id : number
type Condition<Table extends SQLiteTable> = IdOf<Table> | Match<Table> | SQL
export type Where<Table extends SQLiteTable> = Condition<Table> | (Condition<Table> | undefined)[]

type FieldName<Table extends SQLiteTable> = keyof InferSelectModel<Table> & string
/** By these fields in turn, downwards where "-" stands before one. */
export type Order<Table extends SQLiteTable> = FieldName<Table> | `-${FieldName<Table>}` | (FieldName<Table> | `-${FieldName<Table>}`)[]

export interface Choice<Table extends SQLiteTable> { order?: Order<Table>; limit?: number; skip?: number }

interface Shape {
  name: string
  columns: Map<string, Column>
  insert: string
  /** Fields whose values the database holds in another form. */
  coded: Map<string, Column>
}

/** `stale` have changed since; a list whose version is behind has missed a change. */
interface Kept { table: string; version: number; rows: unknown[]; stale: Set<number> }

interface Sentence { text: string; values: never[] }

const dialect = new SQLiteSyncDialect()
const shapes = new WeakMap<SQLiteTable, Shape>()

function shapeOf(table: SQLiteTable): Shape {
  const known = shapes.get(table)
  if (known) return known
  const name = getTableName(table)
  const columns = new Map(Object.entries(getTableColumns(table)))
  const fields = [...columns.keys()]
  const shape = {
    name, columns,
    insert: `insert into "${name}" (${fields.map(field => `"${field}"`).join(', ')}) values (${fields.map(() => '?').join(', ')})`,
    coded: new Map([...columns].filter(([, { dataType }]) => dataType === 'json' || dataType === 'boolean')),
  }
  shapes.set(table, shape)
  return shape
}

export class Store {
  readonly #database: Database
  /** Its own transactions know nothing of the call's. */
  readonly db: Omit<BaseSQLiteDatabase<'sync', unknown>, 'transaction'>
  #afterwards: (() => void)[] = []
  #kept = new Map<string, Kept>()

  /** Without a file it lives as long as the process. */
  constructor(readonly tables: SQLiteTable[], file?: string, copy?: Buffer) {
    this.#database = new Database(file, copy)
    completeSchema(this.#database, tables)
    this.db = new BaseSQLiteDatabase('sync', dialect, new BetterSQLiteSession(this.#database as never, dialect, undefined) as never, undefined)
  }

  find<Table extends SQLiteTable>(table: Table, id: IdOf<Table> | undefined): Row<Table> | undefined {
    return id === undefined ? undefined : this.first(table, id as Where<Table>)
  }

  first<Table extends SQLiteTable>(table: Table, where: Where<Table>, order?: Order<Table>): Row<Table> | undefined {
    const { text, values } = sentence(table, where)
    const row = this.#database.prepare(`select * from "${shapeOf(table).name}"${text}${inOrder(table, order)} limit 1`).get(...values)
    return row && read(table, row)
  }

  /** The oldest first, unless another order is wanted. */
  all<Table extends SQLiteTable>(table: Table, where: Where<Table> = [], { order, limit, skip }: Choice<Table> = {}): Row<Table>[] {
    const { name } = shapeOf(table)
    const { text, values } = sentence(table, where)
    const [part, range] = limit === undefined ? ['', []] : [' limit ? offset ?', [limit, skip ?? 0]]
    return this.#database.prepare(`select * from "${name}"${text}${inOrder(table, order)}${part}`).all(...values, ...range).map(row => read(table, row))
  }

  /** These rows, in the order of their ids here. */
  each<Table extends SQLiteTable>(table: Table, ids: IdOf<Table>[]): Row<Table>[] {
    const rows = new Map(this.all(table, { id: ids } as Where<Table>).map(row => [(row as unknown as { id: IdOf<Table> }).id, row]))
    return ids.flatMap(id => rows.get(id) ?? [])
  }

  /** What a field of these rows holds, each value once. */
  values<Table extends SQLiteTable, Field extends FieldName<Table>>(table: Table, field: Field, where: Where<Table> = []): InferSelectModel<Table>[Field][] {
    const { text, values } = sentence(table, where)
    return this.#database.prepare(`select distinct "${field}" from "${shapeOf(table).name}"${text}`).all(...values).map(row => row[field] as InferSelectModel<Table>[Field])
  }

  count<Table extends SQLiteTable>(table: Table, where: Where<Table> = []): number {
    const { text, values } = sentence(table, where)
    return Number(this.#database.prepare(`select count(*) as number from "${shapeOf(table).name}"${text}`).get(...values)!.number)
  }

  has<Table extends SQLiteTable>(table: Table, where: Where<Table>): boolean {
    const { text, values } = sentence(table, where)
    return this.#database.prepare(`select 1 from "${shapeOf(table).name}"${text} limit 1`).get(...values) !== undefined
  }

  add<Table extends SQLiteTable>(table: Table, row: NewRow<Table>): Row<Table> {
    return this.#insert(table, row, '')!
  }

  /** Nothing when a row stands already that this one must not repeat. */
  addOnce<Table extends SQLiteTable>(table: Table, row: NewRow<Table>): Row<Table> | undefined {
    return this.#insert(table, row, ' on conflict do nothing')
  }

  /** Thousands at once: what they have in common, and what each has of its own. */
  addAll<Table extends SQLiteTable, Own extends Partial<NewRow<Table>>>(table: Table, common: Omit<NewRow<Table>, keyof Own>, rows: Own[]) {
    const { name, columns } = shapeOf(table)
    const fields = [...columns.keys()]
    const own = Object.keys(rows[0] ?? {})
    const values = fields.map(field => own.includes(field) ? `value ->> ${own.indexOf(field)}` : '?')
    const shared = valuesOf(table, common as NewRow<Table>).filter((_, place) => values[place] === '?')
    const each = rows.map(row => own.map(field => write(table, field, row[field as keyof Own])))
    this.#database.prepare(`insert into "${name}" (${fields.map(field => `"${field}"`).join(', ')}) select ${values.join(', ')} from json_each(?)`).run(...shared as never[], JSON.stringify(each))
  }

  /** Gives how many rows were changed. A field that is undefined stays as it is; null empties it. */
  change<Table extends SQLiteTable, Given extends object>(table: Table, where: Where<Table>, fields: Fields<Table> & Given & Said<Given, Fields<Table>>): number {
    const names = Object.keys(fields).filter(name => fields[name as keyof Given] !== undefined)
    if (!names.length) return 0
    const given = names.map(name => write(table, name, fields[name as keyof Given]))
    const set = names.map(name => `"${name}" = ?`).join(', ')
    return this.#alter(table, where, `update "${shapeOf(table).name}" set ${set}`, given)
  }

  /** Never without a condition. */
  remove<Table extends SQLiteTable>(table: Table, where: Where<Table>): number {
    if (!sentence(table, where).text) throw new Error(`Everything in ${shapeOf(table).name} would go.`)
    return this.#alter(table, where, `delete from "${shapeOf(table).name}"`)
  }

  /** All of it or nothing. */
  transaction<Result>(work: () => Result): Result {
    if (this.#database.isBusy) return work()
    try {
      const result = this.#database.transaction(work)
      const news = this.#afterwards
      this.#afterwards = []
      for (const tell of news) tell()
      return result
    } finally {
      this.#afterwards = []
    }
  }

  /** A change of meaning: it happens once in the life of this town. */
  once(name: string, migration: () => void) {
    this.transaction(() => {
      if (this.addOnce(steps, { name })) migration()
    })
  }

  /** Whether this town has a field that the table doesn't name any more, for a migration that brings its values elsewhere. */
  keeps(table: SQLiteTable, field: string): boolean {
    return this.db.all(sql`select 1 from pragma_table_info(${getTableName(table)}) where name = ${field}`).length > 0
  }

  /** For what can't be taken back, such as news to a phone: it waits until the change is kept, and is forgotten with it. */
  afterwards(tell: () => void) {
    if (this.#database.isBusy) this.#afterwards.push(tell)
    else tell()
  }

  /** Reads only what may have changed since the last time. The rows are everybody's: nobody changes them. */
  kept<Table extends SQLiteTable>(table: Table, where: Where<Table> = []): readonly Row<Table>[] {
    const { text, values } = sentence(table, where)
    const { name } = shapeOf(table)
    const key = `${name}${text}${JSON.stringify(values)}`
    const version = this.#database.versionOf(name)
    const known = this.#kept.get(key)
    const isWhole = known?.version === version
    if (isWhole && !known.stale.size) return known.rows as Row<Table>[]
    const rows = isWhole ? this.#renewed(table, where, known) : this.all(table, where)
    this.#kept.set(key, { table: name, version, rows, stale: new Set() })
    return rows
  }

  /** Everything that stands in it, to begin another one with. */
  copy(): Buffer {
    return this.#database.copy()
  }

  get isOpen() { return this.#database.isOpen }
  get hasChanges() { return this.#database.hasChanges }

  close() {
    this.#database.close()
  }

  #renewed<Table extends SQLiteTable>(table: Table, where: Where<Table>, { rows, stale }: Kept): Row<Table>[] {
    const idOf = (row: unknown) => (row as { id: number }).id
    const again = this.all(table, [where, { id: [...stale] } as Match<Table>].flat() as Where<Table>)
    return [...(rows as Row<Table>[]).filter(row => !stale.has(idOf(row))), ...again].sort((a, b) => idOf(a) - idOf(b))
  }

  #alter<Table extends SQLiteTable>(table: Table, where: Where<Table>, statement: string, given: unknown[] = []): number {
    const { text, values } = sentence(table, where)
    const lists = this.#keptOf(table)
    const ids = lists.length ? this.#database.prepare(`select id from "${shapeOf(table).name}"${text}`).all(...values).map(({ id }) => Number(id)) : []
    const { changes } = this.#database.prepare(statement + text).run(...given as never[], ...values)
    this.#outdate(lists, ids)
    return changes
  }

  /** The kept lists of the table that know all of its changes so far. */
  #keptOf(table: SQLiteTable): Kept[] {
    const { name } = shapeOf(table)
    const version = this.#database.versionOf(name)
    return [...this.#kept.values()].filter(list => list.table === name && list.version === version)
  }

  #outdate(lists: Kept[], ids: number[]) {
    for (const list of lists) {
      list.version = this.#database.versionOf(list.table)
      for (const id of ids) list.stale.add(id)
    }
  }

  #insert<Table extends SQLiteTable>(table: Table, row: NewRow<Table>, unless: string): Row<Table> | undefined {
    const { columns, insert } = shapeOf(table)
    const values = valuesOf(table, row)
    const lists = this.#keptOf(table)
    const { changes, lastInsertRowid } = this.#database.prepare(insert + unless).run(...values as never[])
    this.#outdate(lists, changes ? [Number(lastInsertRowid)] : [])
    if (!changes) return undefined
    const added = Object.fromEntries([...columns.keys()].map((field, index) => [field, values[index]]))
    return read(table, { ...added, id: Number(lastInsertRowid) })
  }
}

/** What stands in each column, in their order. */
function valuesOf<Table extends SQLiteTable>(table: Table, row: NewRow<Table>): unknown[] {
  const given = row as Record<string, unknown>
  return [...shapeOf(table).columns].map(([field, column]) => write(table, field, given[field] ?? column.defaultFn?.() ?? column.default))
}

function read<Table extends SQLiteTable>(table: Table, row: Record<string, unknown>): Row<Table> {
  const { columns, coded } = shapeOf(table)
  const fields: Record<string, unknown> = {}
  for (const field of columns.keys()) {
    const value = row[field]
    if (value !== null) fields[field] = coded.get(field)?.mapFromDriverValue(value) ?? value
  }
  return fields as Row<Table>
}

function write(table: SQLiteTable, field: string, value: unknown): unknown {
  const { name, columns, coded } = shapeOf(table)
  if (!columns.has(field)) throw new Error(`${name} has no ${field}.`)
  return value === undefined || value === null ? null : coded.get(field)?.mapToDriverValue(value) ?? value
}

function inOrder(table: SQLiteTable, order: string | string[] = 'id'): string {
  const known = shapeOf(table).columns
  const parts = [order].flat().map(part => {
    const field = part.replace(/^-/, '')
    if (!known.has(field)) throw new Error(`${shapeOf(table).name} has no ${field}.`)
    return `"${field}"${part.startsWith('-') ? ' desc' : ''}`
  })
  return ` order by ${parts.join(', ')}`
}

function sentence<Table extends SQLiteTable>(table: Table, where: Where<Table>): Sentence {
  const parts = (Array.isArray(where) ? where : [where]).filter(part => part !== undefined).flatMap(part => partsOf(table, part))
  return { text: parts.length ? ` where ${parts.map(({ text }) => text).join(' and ')}` : '', values: parts.flatMap(({ values }) => values) }
}

function partsOf<Table extends SQLiteTable>(table: Table, condition: Condition<Table>): Sentence[] {
  if (typeof condition === 'number') return [{ text: '"id" = ?', values: [condition] as never[] }]
  if (is(condition, SQL)) {
    const { sql, params } = dialect.sqlToQuery(condition)
    return [{ text: `(${sql})`, values: params as never[] }]
  }
  return Object.entries(condition as Record<string, unknown>).map(([field, value]) => {
    if (value === null) return { text: `"${field}" is null`, values: [] }
    if (!Array.isArray(value)) return { text: `"${field}" = ?`, values: [write(table, field, value)] as never[] }
    const items = value.map(item => write(table, field, item))
    return { text: `"${field}" in (select value from json_each(?))`, values: [JSON.stringify(items)] as never[] }
  })
}
