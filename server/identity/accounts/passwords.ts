import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import type { Caller } from '../../core/call'

const LENGTH = 32
const derive = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>

/** The salt and the derived key, both in hex. */
const hashOf = (salt: Buffer, key: Buffer) => `${salt.toString('hex')}:${key.toString('hex')}`

/** For the sample and the operator; a call hashes beside everything else, as it is slow by design. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return hashOf(salt, scryptSync(password, salt, LENGTH))
}

export async function hashNewPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return hashOf(salt, await derive(password, salt, LENGTH))
}

/** The fields of an account that gets another password; `caller` goes on, everybody else logs in again. */
export const changedPassword = (passwordHash: string, caller?: Caller) => ({ passwordHash, passwordChange: { at: Date.now() / 1000, by: caller?.since } })

export async function verifyPassword(password: string, hash: string): Promise<boolean> {
  const [salt, key] = hash.split(':').map(part => Buffer.from(part, 'hex'))
  return key?.length === LENGTH && timingSafeEqual(key, await derive(password, salt, LENGTH))
}
