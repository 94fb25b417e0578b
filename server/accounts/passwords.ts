import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const LENGTH = 32
const derive = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>

/** The salt and the derived key, both in hex. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, LENGTH).toString('hex')}`
}

/** Slow by design, so it works beside everything else. */
export async function verifyPassword(password: string, hash: string): Promise<boolean> {
  const [salt, key] = hash.split(':').map(part => Buffer.from(part, 'hex'))
  return key?.length === LENGTH && timingSafeEqual(key, await derive(password, salt, LENGTH))
}
