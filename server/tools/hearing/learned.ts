/** What the listeners learned, kept from one build to the next. The town only reads it. */
import { createHash } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { deserialize, serialize } from 'node:v8'
import { StartupError } from '../../core/startup-error'

const FOLDER = new URL('../../../learned/', import.meta.url)
const fileOf = (name: string) => new URL(name, FOLDER)

/** Learns again only where the texts have changed, or the way to learn. */
export function learnOnce(name: string, texts: string[], learn: () => unknown) {
  const code = ['deeds.ts', 'learn.ts', 'lessons.ts', 'listener.ts', 'words.ts'].map(name => readFileSync(new URL(name, import.meta.url), 'utf8'))
  const from = createHash('sha256').update(JSON.stringify([code, texts])).digest('hex')
  if (from === read(`${name}.from`)?.toString() && read(name)) return
  mkdirSync(FOLDER, { recursive: true })
  // Whoever reads meanwhile finds a whole file.
  const part = fileOf(`${name}.part`)
  writeFileSync(part, serialize(learn()))
  renameSync(part, fileOf(name))
  writeFileSync(fileOf(`${name}.from`), from)
}

function read(name: string): Buffer | undefined {
  try {
    return readFileSync(fileOf(name))
  } catch {
    return undefined
  }
}

export function readLearned<Known>(name: string): Known {
  const known = read(name)
  if (!known) throw new StartupError('The assistants have learned nothing yet: npm run learn')
  return deserialize(known) as Known
}
