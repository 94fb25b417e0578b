/** What the readers of records share: replies carry a field under several names, and lists also as text. */
import type { FieldIn } from '@/types/call'
import type { Id } from '@/types/id'

/** A record as it arrives. */
export type Raw = Record<string, unknown>
declare const like: unique symbol
/** The same, where it is known what the backend sends: `RawOf<RowOf<'GET /api/wish/list'>>`. */
export type RawOf<Row> = { [Name in FieldIn<Row>]?: unknown } & { [like]?: Row }

/** Other replies may have other names, but one must be the backend's own. */
type Named<Row, Name extends string> = unknown extends Row ? Name : [Name & FieldIn<Row>] extends [never] ? 'The backend sends no such field.' : Name

export const isRecord = (value: unknown): value is Raw => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The first of these fields that is set and neither empty nor zero. */
export function firstOf<Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]): unknown {
  return names.map(name => (raw as Raw)[name]).find(value => Boolean(value) && value !== '0')
}

export function textOf<Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]): string {
  const value = firstOf(raw, ...names)
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

export function optionalNumberOf<Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]): number | undefined {
  const value = Number(firstOf(raw, ...names) ?? NaN)
  return Number.isFinite(value) ? value : undefined
}

export const numberOf = <Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]) => optionalNumberOf(raw, ...names) ?? 0
export const idOf = <Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]) => firstOf(raw, ...names) as Id | undefined
export const flagOf = <Row, Name extends string>(raw: RawOf<Row>, ...names: Named<Row, Name>[]) => Boolean(firstOf(raw, ...names))

/** A list, also when it comes as JSON text or as one text joined by ",". */
export function readList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value
  if (typeof value !== 'string' || !value.trim()) return []
  if (value.trim().startsWith('[')) {
    try {
      const list: unknown = JSON.parse(value)
      return Array.isArray(list) ? list : []
    } catch {
      return []
    }
  }
  return value.split(',').map(item => item.trim()).filter(Boolean)
}

export const readTexts = (value: unknown): string[] => readList(value).filter(item => typeof item === 'string' && item !== '') as string[]

/** What somebody wrote, to the letter: "0" is an answer too. */
export const words = (value: unknown) => typeof value === 'string' ? value : ''

/** What stands in `extra_data`: a record or its JSON text; nothing when that can't be read. */
export function extraOf(raw: Raw): Raw {
  let extra = raw.extra_data
  try {
    if (typeof extra === 'string') extra = JSON.parse(extra)
  } catch {
    return {}
  }
  return isRecord(extra) ? extra : {}
}
