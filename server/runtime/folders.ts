/**
 * Finds what the backend's folders hold, so that nobody registers anything. A folder may have
 * `index.ts` (answers), `tables.ts`, `sample.ts` (its part of the sample town), `commands.ts` (for `npm run town`) `migrations.ts`,
 * and `guests.ts` (what becomes of a guest's records when they log in).
 */
import { existsSync, readdirSync } from 'node:fs'
import { is } from 'drizzle-orm'
import { SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Area } from '../core/area'
import type { Command } from '../core/commands'
import type { Store } from '../core/store'
import type { Member } from '../identity/accounts/tables'

type Found = Record<string, unknown>
/** `after` names the folders whose sample must stand before. */
interface Sample { default: (store: Store) => void; after?: string[] }

const here = new URL('..', import.meta.url)
const foldersIn = (place: string) => readdirSync(new URL(place, here), { withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ name }) => name)
/** Each with its place. Its name is the area's own, whatever layer it stands in: `after` goes by it, and the order of the migrations. */
const folders = foldersIn('.').flatMap(layer => foldersIn(layer).map(folder => [folder, `${layer}/${folder}`] as const)).sort()

async function load<Part = Found>(part: string): Promise<Map<string, Part>> {
  const found = folders.map(([folder, place]) => [folder, [`${place}/${part}.ts`, `${place}/${part}/index.ts`].find(file => existsSync(new URL(file, here)))] as const)
  const loaded = found.flatMap(([folder, file]) => file ? [import(new URL(file, here).href).then((module: Part) => [folder, module] as const)] : [])
  return new Map(await Promise.all(loaded))
}

const isArea = (value: unknown): value is Area => typeof value === 'object' && value !== null && 'routes' in value && 'keys' in value

export const areas: Area[] = [...await load('index')].flatMap(([folder, module]) =>
  Object.values(module).filter(isArea).map(area => ({ ...area, folder })))

export const tables: SQLiteTable[] = [...(await load('tables')).values()].flatMap(module => Object.values(module).filter(value => is(value, SQLiteTable)))

/** What the folders call by name. Of two that are called the same, one would never be heard of. */
async function named<One>(part: string): Promise<Record<string, One>> {
  const all: Record<string, One> = {}
  for (const [folder, module] of await load<{ default: Record<string, One> }>(part)) {
    const taken = Object.keys(module.default).find(name => Object.hasOwn(all, name))
    if (taken) throw new Error(`${part} of ${folder}: another folder has "${taken}" already.`)
    Object.assign(all, module.default)
  }
  return all
}

export const commands = await named<Command>('commands')

/** They bring the records of an older town to today's meaning, each once in its life. */
export const migrations = await named<(store: Store) => void>('migrations')

/** `apart` names tables whose rows don't simply go over to the resident. */
interface GuestPart { default: (store: Store, guest: Member, member: Member) => void; apart?: SQLiteTable[] }
export const guestParts: GuestPart[] = [...(await load<GuestPart>('guests')).values()]

const samples = await load<Sample>('sample')

/** Every folder adds its part, each after those that it builds on. */
export function fillSampleTown(store: Store) {
  const filled = new Set<string>()
  const fill = (folder: string) => {
    if (filled.has(folder)) return
    filled.add(folder)
    const sample = samples.get(folder)
    sample?.after?.forEach(fill)
    sample?.default(store)
  }
  store.transaction(() => [...samples.keys()].forEach(fill))
}
