/** Pictures whose record is gone. */
import { basename } from 'node:path'
import { sql } from 'drizzle-orm'
import { getTableConfig } from 'drizzle-orm/sqlite-core'
import type { Backend } from '../../core/call'
import { removeFiles } from './removal'
import { uploads } from './tables'

/** What shows pictures calls its fields so. */
const SHOWS = /^(?:pictures?|photos|logo|avatar)$/

/** Somebody's picture has one path, however often they send it: it stays where anything else shows it. */
export function dropPictures(backend: Backend, pictures: string[]) {
  const { store } = backend
  const fields = store.tables.flatMap(table => getTableConfig(table).columns.filter(({ name }) => SHOWS.test(name)).map(column => ({ table, column })))
  for (const path of pictures.filter(path => path.startsWith('/media/uploads/'))) {
    if (fields.some(({ table, column }) => store.has(table, sql`instr(${column}, ${path})`))) continue
    store.remove(uploads, { path })
    removeFiles(backend, 'uploads', [basename(path)])
  }
}
