import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

const derive = (password: string, salt: Buffer) => scryptSync(password, salt, 32)

/** The salt and the derived key, both in hex. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${derive(password, salt).toString('hex')}`
}

export function verifyPassword(password: string, hash: string): boolean {
  const [salt, key] = hash.split(':').map(part => Buffer.from(part, 'hex'))
  return key?.length === 32 && timingSafeEqual(key, derive(password, salt))
}
