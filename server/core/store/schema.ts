/**
 * Brings the database to the schema that the tables' definitions name, with all its records, or changes nothing and says what is missing.
 * A field that the code no longer names keeps its values, and may be empty from then on.
 */
import { type Column, getTableName } from 'drizzle-orm'
import { getTableConfig, type Index, type SQLiteTable } from 'drizzle-orm/sqlite-core'
import { StartupError } from '../startup-error'
import type { Database } from './database'

const olderValues = new WeakMap<SQLiteTable, Partial<Record<string, string>>>()
const olderNames = new WeakMap<SQLiteTable, string>()
const goneFields = new WeakMap<SQLiteTable, string[]>()
const goneTables = new Set<string>()

/**
 * What older rows hold in a field that they didn't have, or not in this form: SQL over such a row. It stands beside the table:
 * `older(orders, { people: '1', wish: 'note' })` gives each order one guest, and as its wish what was called its note.
 */
export function older<Table extends SQLiteTable>(table: Table, values: Partial<Record<keyof Table['$inferSelect'], string>>) {
  olderValues.set(table, values)
}

/** For a table that got another name: `formerly(orders, 'bookings')`. */
export function formerly(table: SQLiteTable, name: string) {
  olderNames.set(table, name)
}

/** For what went without anything taking its place: fields, `gone(orders, 'seat')`, or a whole table, `gone('seats')`. */
export function gone(table: SQLiteTable | string, ...fields: string[]) {
  if (typeof table === 'string') goneTables.add(table)
  else goneFields.set(table, fields)
}

interface Field { name: string; type: string; notnull: number }
type Fields = Map<string, Field>

export function completeSchema(database: Database, tables: SQLiteTable[]) {
  checkNames(tables)
  database.transaction(() => {
    for (const table of tables) takeFormerName(database, table)
    findLostTable(database, tables)
    for (const table of tables) completeTable(database, table)
    completeIndexes(database, tables)
  })
}

/** A name that two folders give would silently be made once. */
function checkNames(tables: SQLiteTable[]) {
  const names = tables.flatMap(table => [getTableName(table), ...getTableConfig(table).indexes.map(({ config }) => config.name)])
  const twice = names.find((name, place) => names.indexOf(name) !== place)
  if (twice) throw new Error(`Two tables or indexes are called ${twice}.`)
}

function takeFormerName(database: Database, table: SQLiteTable) {
  const name = getTableName(table)
  const former = olderNames.get(table)
  // Where it was started before anybody said that the table has a past, an empty one stands in the way.
  if (!former || !fieldsOf(database, former).size || fieldsOf(database, name).size && hasRows(database, name)) return
  withoutTriggers(database, [former, name], () => database.exec(`drop table if exists "${name}"; alter table "${former}" rename to "${name}"`))
}

/** A table with another name would begin empty, and nobody would see that its records are still there. */
function findLostTable(database: Database, tables: SQLiteTable[]) {
  const known = database.prepare('select name from pragma_table_list where schema = \'main\' and type = \'table\' and name not like \'sqlite_%\'').all().map(({ name }) => String(name))
  const names = tables.map(getTableName)
  const lost = known.find(name => !names.includes(name) && !goneTables.has(name) && hasRows(database, name))
  const added = names.find(name => !known.includes(name))
  if (lost && added) throw new StartupError(`The town keeps ${lost}, which no table is called any more, and ${added} is new: write beside the table that took its place formerly(${added}, '${lost}'), or gone('${lost}') where none did.`)
}

/** Nor would anybody see it of a field. */
function findLostField(table: SQLiteTable, fields: Fields, unnamed: Fields) {
  const name = getTableName(table)
  const told = [...goneFields.get(table) ?? [], ...Object.values(olderValues.get(table) ?? {})].join(' ')
  const lost = [...unnamed.keys()].find(field => !new RegExp(`\\b${field}\\b`).test(told))
  const added = getTableConfig(table).columns.find(column => !fields.has(column.name))?.name
  if (lost && added) throw new StartupError(`The town keeps ${name}.${lost}, which the table doesn't name any more, and ${name}.${added} is new: write beside the table older(${name}, { ${added}: '${lost}' }) if that took its place, or gone(${name}, '${lost}') if nothing did.`)
}

function completeTable(database: Database, table: SQLiteTable) {
  const name = getTableName(table)
  const { columns } = getTableConfig(table)
  const fields = fieldsOf(database, name)
  if (!fields.size) return createTable(database, name, columns)
  const unnamed = new Map(fields)
  for (const column of columns) unnamed.delete(column.name)
  findLostField(table, fields, unnamed)
  const fits = columns.every(column => column.primary || hasForm(column, fields.get(column.name)))
  if (!fits || [...unnamed.values()].some(({ notnull }) => notnull)) rebuild(database, table, fields, [...unnamed.values()])
}

const hasForm = (column: Column, field: Field | undefined) => field?.type === column.getSQLType() && Boolean(field.notnull) === column.notNull

function rebuild(database: Database, table: SQLiteTable, fields: Fields, unnamed: Field[]) {
  const name = getTableName(table)
  const { columns } = getTableConfig(table)
  const values = columns.map(column => valueOf(table, column, fields.get(column.name)))
  columns.forEach((column, place) => {
    if (column.notNull && hasRows(database, name, `${values[place]} is null`)) missing(name, column, 'must hold something, and older rows hold nothing there')
  })

  const next = `${name}, next`
  createTable(database, next, columns, unnamed)
  const names = [...columns, ...unnamed].map(({ name }) => `"${name}"`)
  database.exec(`insert into "${next}" (${names.join(', ')}) select ${[...values, ...names.slice(columns.length)].join(', ')} from "${name}"`)
  // The id of a deleted row is never given again.
  database.exec(`delete from sqlite_sequence where name = '${next}'; insert into sqlite_sequence select '${next}', seq from sqlite_sequence where name = '${name}'`)
  withoutTriggers(database, [name], () => database.exec(`drop table "${name}"; alter table "${next}" rename to "${name}"`))

  for (const column of columns.filter(column => fields.get(column.name)?.type !== column.getSQLType())) {
    if (hasRows(database, name, `typeof("${column.name}") not in ('null', '${column.getSQLType()}')`)) missing(name, column, `is ${column.getSQLType()} now, and older rows hold something else`)
  }
}

/** Where a row of the table as it stands has what belongs into the column. */
function valueOf(table: SQLiteTable, column: Column, field: Field | undefined): string {
  const given = olderValues.get(table)?.[column.name]
  const isKept = field && (field.type === column.getSQLType() || !given)
  if (isKept && !column.notNull) return `"${column.name}"`
  const values = [isKept ? `"${column.name}"` : 'null', given ?? 'null']
  if (column.default !== undefined) values.push(literal(column))
  return `coalesce(${values.join(', ')})`
}

function missing(name: string, column: Column, why: string): never {
  throw new StartupError(`${name}.${column.name} ${why}: write beside the table what it is for them, such as older(${name}, { ${column.name}: '…' }).`)
}

function completeIndexes(database: Database, tables: SQLiteTable[]) {
  const wanted = new Map(tables.flatMap(table => getTableConfig(table).indexes.map(index => [indexStatement(table, index), { table, index }])))
  for (const { name, sql } of database.prepare('select name, sql from sqlite_master where type = \'index\' and sql is not null').all()) {
    if (!wanted.delete(String(sql))) database.exec(`drop index "${name}"`)
  }
  for (const [statement, { table, index }] of wanted) {
    try {
      database.exec(statement)
      // Every version drops the indexes that it doesn't know. The migration of the same name runs again then.
      if (fieldsOf(database, 'steps').size) database.prepare('delete from steps where name = ?').run(index.config.name)
    } catch (error) {
      if (!String(error).includes('UNIQUE')) throw error
      throw new StartupError(`${getTableName(table)} has rows that are alike where ${index.config.name} wants each to differ: part them before this version starts.`)
    }
  }
}

/** As the database keeps it, so that a changed one is noticed. */
function indexStatement(table: SQLiteTable, { config }: Index): string {
  const parts = config.columns.map(column => `"${(column as Column).name}"`)
  return `CREATE ${config.unique ? 'UNIQUE ' : ''}INDEX "${config.name}" on "${getTableName(table)}" (${parts.join(', ')})`
}

/** They can't stand while a table is replaced. Those that speak of it go with it: whoever made them makes them again. */
function withoutTriggers(database: Database, replaced: string[], work: () => void) {
  const triggers = database.prepare('select name, sql from sqlite_master where type = \'trigger\'').all().map(({ name, sql }) => ({ name, sql: String(sql) }))
  for (const { name } of triggers) database.exec(`drop trigger "${name}"`)
  work()
  for (const { sql } of triggers) if (!replaced.some(table => sql.includes(table))) database.exec(sql)
}

const fieldsOf = (database: Database, table: string): Fields =>
  new Map((database.prepare(`select name, lower(type) as type, "notnull" from pragma_table_info('${table}')`).all() as unknown as Field[]).map(field => [field.name, field]))

const hasRows = (database: Database, table: string, where = 'true') => database.prepare(`select 1 from "${table}" where ${where} limit 1`).all().length > 0

function createTable(database: Database, name: string, columns: Column[], unnamed: Field[] = []) {
  database.exec(`create table "${name}" (${[...columns.map(definition), ...unnamed.map(({ name, type }) => `"${name}" ${type}`)].join(', ')})`)
}

function definition(column: Column): string {
  const usual = column.default === undefined ? '' : ` default ${literal(column)}`
  const kind = column.primary ? ' primary key autoincrement' : column.notNull ? ' not null' : ''
  return `"${column.name}" ${column.getSQLType()}${kind}${usual}`
}

function literal(column: Column): string {
  const value = column.mapToDriverValue(column.default)
  return typeof value === 'string' ? `'${value.replaceAll('\'', '\'\'')}'` : String(value)
}
