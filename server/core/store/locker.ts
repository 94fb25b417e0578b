/** Locks single values, such as identity and bank numbers: a copy of the database alone doesn't show them. */
import { createCipheriv, createDecipheriv, hkdfSync, randomBytes } from 'node:crypto'

const CIPHER = 'aes-256-gcm'
const IV = 12
const TAG = 16

export class Locker {
  readonly #key: Buffer
  constructor(secret: string) {
    this.#key = Buffer.from(hkdfSync('sha256', secret, '', 'locked values', 32))
  }

  lock(text: string): string {
    if (!text) return ''
    const iv = randomBytes(IV)
    const cipher = createCipheriv(CIPHER, this.#key, iv)
    const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
    return Buffer.concat([iv, cipher.getAuthTag(), body]).toString('base64url')
  }

  /** Empty for what this town hasn't locked. */
  open(locked: string): string {
    const bytes = Buffer.from(locked, 'base64url')
    if (bytes.length <= IV + TAG) return ''
    const decipher = createDecipheriv(CIPHER, this.#key, bytes.subarray(0, IV))
    decipher.setAuthTag(bytes.subarray(IV, IV + TAG))
    try {
      return Buffer.concat([decipher.update(bytes.subarray(IV + TAG)), decipher.final()]).toString('utf8')
    } catch {
      return ''
    }
  }
}
