/** Makes what the tables' definitions ask for and the database doesn't have yet. Nothing that stands is changed. */
import { type Column, getTableName } from 'drizzle-orm'
import { getTableConfig, type SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Database } from './database'

export function completeSchema(database: Database, tables: SQLiteTable[]) {
  checkNames(tables)
  database.transaction(() => {
    for (const table of tables) completeTable(database, table)
  })
}

/** A name that two folders give would silently be made once. */
function checkNames(tables: SQLiteTable[]) {
  const names = tables.flatMap(table => [getTableName(table), ...getTableConfig(table).indexes.map(({ config }) => config.name)])
  const twice = names.find((name, place) => names.indexOf(name) !== place)
  if (twice) throw new Error(`Two tables or indexes are called ${twice}.`)
}

function completeTable(database: Database, table: SQLiteTable) {
  const name = getTableName(table)
  const { columns, indexes } = getTableConfig(table)
  const existing = new Set(database.prepare(`select name from pragma_table_info('${name}')`).all().map(column => column.name))
  if (!existing.size) database.exec(`create table "${name}" (${columns.map(definition).join(', ')})`)
  else for (const column of columns.filter(column => !existing.has(column.name))) {
    database.exec(`alter table "${name}" add column ${definition(column)}`)
  }
  for (const { config } of indexes) {
    const parts = config.columns.map(column => `"${(column as Column).name}"`)
    database.exec(`create ${config.unique ? 'unique ' : ''}index if not exists "${config.name}" on "${name}" (${parts.join(', ')})`)
  }
}

function definition(column: Column): string {
  const usual = column.default === undefined ? '' : ` default ${literal(column.mapToDriverValue(column.default))}`
  const kind = column.primary ? ' primary key autoincrement' : column.notNull ? ' not null' : ''
  return `"${column.name}" ${column.getSQLType()}${kind}${usual}`
}

const literal = (value: unknown) => typeof value === 'string' ? `'${value.replaceAll('\'', '\'\'')}'` : String(value)
