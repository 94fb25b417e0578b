/** The town that the backend serves: the one in its folder, or a new one, with the sample's people or without anybody. */
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { prepareWordIndex } from '../catalog/full-text/word-index'
import { sampleTown } from '../core/sample/tables'
import { Store } from '../core/store'
import { keepTime } from '../core/town-time'
import { bringForward, hasEarlierTown } from './earlier-town'
import { fillSampleTown, migrations, tables } from './folders'

/** Without a folder it ends with the process. */
export function openTown(folder?: string, withSample = true): Store {
  const file = folder && `${folder}/town.db`
  const isEarlier = folder !== undefined && hasEarlierTown(folder)
  const store = new Store(tables, file, isEarlier || (file && existsSync(file)) ? undefined : withSample ? newSample() : newTown())
  keepTime(store.first(sampleTown, [])?.zone)
  if (isEarlier) bringForward(store, folder)
  for (const [name, migration] of Object.entries(migrations)) {
    store.once(name, () => {
      console.log(`Migrating it: ${name}.`)
      migration(store)
    })
  }
  prepareWordIndex(store)
  return store
}

const here = fileURLToPath(new URL('..', import.meta.url))
const shelf = fileURLToPath(new URL('../../node_modules/.cache/town/', import.meta.url))

const thisHour = () => new Date().toISOString().slice(0, 13)
let sample: { hour: string; copy: Buffer } | undefined

/** Its dates are counted from now: whoever lives at another time gets another one. */
function newSample(): Buffer {
  if (sample?.hour !== thisHour()) sample = { hour: thisHour(), copy: keptSample() }
  return sample.copy
}

/** Its past takes a second to happen, and a hundred tests begin with it: it is kept for as long as nobody changes the backend, an hour at most. */
function keptSample(): Buffer {
  const name = `${fingerprint()}.db`
  try {
    return readFileSync(shelf + name)
  } catch {
    // Nobody has made it yet.
  }
  const copy = makeSampleTown()
  keep(name, copy)
  return copy
}

/** The file of a new sample town, with its dates counted from now. */
export const makeSampleTown = (): Buffer => newTown(fillSampleTown)

function newTown(fill: (store: Store) => void = () => {}): Buffer {
  const store = new Store(tables)
  fill(store)
  prepareWordIndex(store)
  // It was made as things are now.
  for (const name of Object.keys(migrations)) store.once(name, () => {})
  const copy = store.copy()
  store.close()
  return copy
}

function fingerprint(): string {
  const files = readdirSync(here, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.ts') && !file.endsWith('.test.ts')).sort()
  const state = files.map(file => `${file} ${statSync(here + file).mtimeMs}`)
  return createHash('sha256').update([thisHour(), process.env.TZ, ...state].join('\n')).digest('hex').slice(0, 16)
}

function keep(name: string, copy: Buffer) {
  try {
    mkdirSync(shelf, { recursive: true })
    for (const old of readdirSync(shelf)) if (old.endsWith('.db') && old !== name) rmSync(shelf + old, { force: true })
    writeFileSync(`${shelf}${process.pid}`, copy)
    renameSync(`${shelf}${process.pid}`, shelf + name)
  } catch {
    // Where nothing can be kept, it is made each time.
  }
}
