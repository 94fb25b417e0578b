/** The columns that tables are made of. A column takes the name of its field; without `.notNull()` it may be absent. */
import { integer, text } from 'drizzle-orm/sqlite-core'

export { formerly, gone, older } from './schema'
export { index, integer, real, sqliteTable as table, text, uniqueIndex } from 'drizzle-orm/sqlite-core'

/** Never given twice. */
export const id = <Of extends number>() => integer().primaryKey({ autoIncrement: true }).$type<Of>()

/** Refers to a row of another table, or counts something, or holds money: `number<Fen>()`. */
export const number = <Of extends number>() => integer().notNull().$type<Of>()
export const count = <Of extends number>() => integer().notNull().default(0).$type<Of>()
export const words = () => text().notNull().default('')

export const flag = (usual = false) => integer({ mode: 'boolean' }).notNull().default(usual)

/** A list within the record; what is looked for by its parts gets a table of its own. */
export const list = <Item = string>() => text({ mode: 'json' }).$type<Item[]>().notNull().default([])
export const record = <Fields>() => text({ mode: 'json' }).$type<Fields>()

/** An ISO text; now, unless another time is given. */
export const time = () => text().notNull().$defaultFn(() => new Date().toISOString())
