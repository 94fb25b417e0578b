/**
 * Keeps a lost reply from doing things twice. Every change carries a key of its own; when no answer to it came,
 * the same change sent again carries the same key, and the backend gives its first answer again.
 */
import type { Reply } from '@/types/reply'

const MOST_REMEMBERED = 50
/** The keys of the changes that nobody has answered, by what was sent. */
const unanswered = new Map<string, string>()

const newKey = () => Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

export const isReply = (reply: unknown): reply is Reply => typeof reply === 'object' && reply !== null

export async function withIntent<Answer>(sent: string, send: (headers: Record<string, string>) => Promise<Answer>): Promise<Answer> {
  const key = unanswered.get(sent) ?? newKey()
  // Taken while it is on its way: the same change beside it is another one.
  unanswered.delete(sent)
  let reply: Answer | undefined
  try {
    reply = await send({ 'Idempotency-Key': key })
    return reply
  } finally {
    if (!isReply(reply)) remember(sent, key)
  }
}

function remember(sent: string, key: string) {
  unanswered.set(sent, key)
  if (unanswered.size > MOST_REMEMBERED) unanswered.delete(unanswered.keys().next().value!)
}
