/** What the assistant remembers of each conversation. After a restart a phone simply begins again. */
import { randomUUID } from 'node:crypto'
import type { MemberId } from '../../../src/types/numbers'
import type { Turn } from '../talk/questions'
import type { Question } from './abilities/ability'
import type { Memory, Thing } from './hear/understand'

export interface Conversation extends Memory {
  turn: number
  /** In which turn it last learned something. */
  noted?: number
  /** Whose it is, once they have logged in. */
  resident?: MemberId
  /** All that the running search has shown. */
  seen: Thing[]
  /** What they asked of their own things last, so that "这个月呢" can go on with it. */
  asked?: Question
  /** What was said so far. */
  turns: Turn[]
}

export const newConversation = (): Conversation => ({ turn: 0, shown: [], seen: [], turns: [] })

const MOST = 1000

export class Conversations {
  #open = new Map<string, Conversation>()

  /** Goes on with a conversation, or begins one under an id of its own. A guest's goes on when they log in; a resident's is nobody else's. */
  resume(id: string, resident?: MemberId): { id: string; conversation: Conversation } {
    const open = this.#open.get(id)
    const known = open?.resident === undefined || open.resident === resident ? open : undefined
    const key = known ? id : randomUUID()
    const conversation = known ?? newConversation()
    conversation.resident = resident
    // The one that was silent for longest is the first to be forgotten.
    this.#open.delete(key)
    this.#open.set(key, conversation)
    if (this.#open.size > MOST) this.#open.delete(this.#open.keys().next().value!)
    return { id: key, conversation }
  }
}
