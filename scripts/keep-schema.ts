/**
 * Writes a town's tables with two rows of each, so that a test can open it for ever after:
 * npx tsx scripts/keep-schema.ts .data/town.db > server/core/store/schemas/2026-12-23.sql
 */
import { Database } from '../server/core/store/database'

const literal = (value: unknown) => typeof value === 'string' ? `'${value.replaceAll('\'', '\'\'')}'` : String(value)

const database = new Database(process.argv[2])
const parts = database.prepare('select type, name, sql from sqlite_master where sql is not null and name not like \'sqlite_%\' and name not like \'%Words%\' order by type = \'trigger\', type = \'index\', name').all()

for (const { type, name, sql } of parts) {
  console.log(`${sql};`)
  if (type !== 'table') continue
  for (const row of database.prepare(`select * from "${name}" limit 2`).all()) {
    console.log(`insert into "${name}" (${Object.keys(row).map(field => `"${field}"`).join(', ')}) values (${Object.values(row).map(literal).join(', ')});`)
  }
}
