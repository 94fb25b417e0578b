/** Whom a text names. */
import { type SQL, sql } from 'drizzle-orm'
import { members } from './tables'

/** No name is longer that anybody says. */
const LONGEST = 12

/** Whatever part of it may be a name. */
const partsOf = (text: string) =>
  Array.from({ length: text.length - 1 }, (_, at) => Array.from({ length: LONGEST - 1 }, (_, more) => text.slice(at, at + more + 2))).flat()

/** Their nickname stands in the text: found by its index, however many members a town has. */
export const isCalledIn = (text: string): SQL => sql`length(${members.nickname}) > 1 and ${members.nickname} in (select value from json_each(${JSON.stringify(partsOf(text))}))`
