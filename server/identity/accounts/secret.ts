import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'

/** Made at the first start, so that logins outlast a restart. A file that the machine lost while writing holds none: with an empty secret anybody could sign. */
export function secretIn(folder?: string): string {
  const secret = randomBytes(32).toString('hex')
  if (!folder) return secret
  const file = `${folder}/token-secret`
  const kept = existsSync(file) && readFileSync(file, 'utf8')
  if (kept) return kept
  mkdirSync(folder, { recursive: true })
  writeFileSync(`${file}.new`, secret, { mode: 0o600, flush: true })
  renameSync(`${file}.new`, file)
  return secret
}
