/** What the assistant remembers of each conversation. After a restart a phone simply begins again. */
import { randomUUID } from 'node:crypto'
import type { MemberId } from '../../../src/types/numbers'
import type { Turn } from '../talk/turn'
import type { Search, Thing } from './hear/search'

export interface Conversation {
  id: string
  /** Whose it is, once they have logged in. */
  resident?: MemberId
  /** What was said so far. */
  turns: Turn[]
  /** What they looked for last, and all that this has shown: "还有别的吗" wants others. */
  search?: Search
  seen: Thing[]
}

export const newConversation = (id: string = randomUUID()): Conversation => ({ id, turns: [], seen: [] })

const MOST = 1000

declare module '../../core/call' { interface Backend { conversations: Conversations } }

export class Conversations {
  #open = new Map<string, Conversation>()

  /** Goes on with a conversation, or begins one under an id of its own. A guest's goes on when they log in; a resident's is nobody else's. */
  resume(id: string, resident?: MemberId): { id: string; conversation: Conversation } {
    const open = this.#open.get(id)
    const known = open?.resident === undefined || open.resident === resident ? open : undefined
    const key = known ? id : randomUUID()
    const conversation = known ?? newConversation(key)
    conversation.resident = resident
    // The one that was silent for longest is the first to be forgotten.
    this.#open.delete(key)
    this.#open.set(key, conversation)
    if (this.#open.size > MOST) this.#open.delete(this.#open.keys().next().value!)
    return { id: key, conversation }
  }

  /** Their account is deleted. */
  forget(resident: MemberId) {
    for (const [id, conversation] of this.#open) if (conversation.resident === resident) this.#open.delete(id)
  }
}
