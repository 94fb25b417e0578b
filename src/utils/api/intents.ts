/**
 * Keeps a lost reply from doing things twice. Every change carries a key of its own; when no answer to it came,
 * the same change sent again carries the same key, and the backend gives its first answer again.
 * The keys outlast the app: who starts it again after a lost reply means the same.
 */
import { getStorage, setStorage } from '@/platform/storage'
import type { Reply } from '@/types/reply'
import { accountIn } from './tokens'

/** Later on the same change is another wish. */
const REMEMBERED = 10 * 60_000
const MOST_REMEMBERED = 50
const STORED = 'unanswered_changes'

interface Unanswered { key: string; /** Of what was sent, which may hold a password. */ hash: number; at: number }

/**
 * An order's coupon and sum are filled in by the app, and an address that no map knows is marked wherever the phone is just then:
 * when the lost order has used the coupon up, or the phone has moved, it is still the same order. So is a card's use, when the order that it paid is asked about no more.
 */
const filledIn = new Set(['coupon_record_id', 'totalPrice', 'paid_for'])
const asMeant = (name: string, value: unknown) =>
  filledIn.has(name) ? undefined : name === 'extra_info' ? { ...value as object, latitude: undefined, longitude: undefined } : value

/** The same change beside one that is on its way is another one. */
const underWay = new Set<string>()

const newKey = () => Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

export const isReply = (reply: unknown): reply is Reply => typeof reply === 'object' && reply !== null

/** `token` tells whose change it is; they may log in again before they try again. */
export async function withIntent<Answer>(sent: unknown, token: string, send: (headers: Record<string, string>) => Promise<Answer>): Promise<Answer> {
  const hash = hashOf(JSON.stringify([sent, accountIn(token)], asMeant))
  const key = remembered().find(change => change.hash === hash && !underWay.has(change.key))?.key ?? newKey()
  // Before it goes out: the app may end before the answer comes.
  remember([...others(key), { key, hash, at: Date.now() }])
  underWay.add(key)
  let reply: Answer | undefined
  try {
    reply = await send({ 'Idempotency-Key': key })
    return reply
  } finally {
    underWay.delete(key)
    if (isReply(reply)) remember(others(key))
  }
}

const remembered = () => (getStorage<Unanswered[]>(STORED) ?? []).filter(({ at }) => at > Date.now() - REMEMBERED)
const others = (key: string) => remembered().filter(change => change.key !== key)
const remember = (changes: Unanswered[]) => setStorage(STORED, changes.slice(-MOST_REMEMBERED))

/** Short enough that too many texts share it to guess one, and there where the browser has no hashes, as over plain HTTP. */
function hashOf(text: string): number {
  let hash = 0x811c9dc5
  for (const byte of new TextEncoder().encode(text)) hash = Math.imul(hash ^ byte, 0x01000193) >>> 0
  return hash
}
