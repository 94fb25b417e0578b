/** What the readers of records share: replies carry a field under several names, and lists also as text. */
import type { Id } from '@/types/id'

/** A record as it arrives. */
export type Raw = Record<string, unknown>

export const isRecord = (value: unknown): value is Raw => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The first of these fields that is set and neither empty nor zero. */
export function firstOf(raw: Raw, ...names: string[]): unknown {
  return names.map(name => raw[name]).find(value => Boolean(value) && value !== '0')
}

export function textOf(raw: Raw, ...names: string[]): string {
  const value = firstOf(raw, ...names)
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

export function optionalNumberOf(raw: Raw, ...names: string[]): number | undefined {
  const value = Number(firstOf(raw, ...names) ?? NaN)
  return Number.isFinite(value) ? value : undefined
}

export const numberOf = (raw: Raw, ...names: string[]) => optionalNumberOf(raw, ...names) ?? 0
export const idOf = (raw: Raw, ...names: string[]) => firstOf(raw, ...names) as Id | undefined
export const flagOf = (raw: Raw, ...names: string[]) => Boolean(firstOf(raw, ...names))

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
