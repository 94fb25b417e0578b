/** What a record says: nothing until it is here, and 0 for what it leaves out. */
import { yuanText } from '../shared/format'

export const countIn = <Row extends object>(record: Row | undefined, field: keyof Row) => record && (record[field] as number | undefined ?? 0)
export const yuanIn = <Row extends object>(record: Row | undefined, field: keyof Row) => record && yuanText(record[field] as number | undefined)
