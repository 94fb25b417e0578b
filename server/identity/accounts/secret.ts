import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { Locker } from '../../core/store/locker'

/** Made at the first start, so that logins outlast a restart. A file that the machine lost while writing holds none: with an empty secret anybody could sign. */
export function secretIn(folder?: string): string {
  const secret = randomBytes(32).toString('hex')
  if (!folder) return secret
  return read(folder, SECRET) || write(folder, SECRET, secret)
}

/** Whether this secret opens the town's identity and bank numbers, which would be empty otherwise. The first start notes which one does. */
export function opensNumbers(folder: string, secret: string): boolean {
  const locker = new Locker(secret)
  return locker.open(read(folder, CHECK) || write(folder, CHECK, locker.lock(CHECK))) === CHECK
}

/** Each town notes it in words of its own, even with the same secret: its backups are known by them. Where a disk has lost them, nothing speaks for another one. */
export function isSameTown(folder: string, other: string): boolean {
  const [one, two] = [read(folder, CHECK), read(other, CHECK)]
  return one === two || !one || !two
}

/** Nothing where the secret is a setting: then a backup doesn't hold it. */
export function secretKeptIn(folder: string): string | undefined {
  const secret = read(folder, SECRET)
  return secret && (!read(folder, CHECK) || opensNumbers(folder, secret)) ? secret : undefined
}

const SECRET = 'token-secret'
const CHECK = 'secret-check'

const read = (folder: string, name: string) => existsSync(`${folder}/${name}`) ? readFileSync(`${folder}/${name}`, 'utf8') : ''

function write(folder: string, name: string, text: string): string {
  mkdirSync(folder, { recursive: true })
  writeFileSync(`${folder}/${name}.new`, text, { mode: 0o600, flush: true })
  renameSync(`${folder}/${name}.new`, `${folder}/${name}`)
  return text
}
