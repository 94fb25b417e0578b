/** What the assistant remembers of each conversation. After a restart a phone simply begins again. */
import { randomUUID } from 'node:crypto'
import type { Question } from './abilities/ability'
import type { Memory, Thing } from './hear/understand'
import type { AbilityName } from './hear/wishes'

export interface Conversation extends Memory {
  turn: number
  /** All that the running search has shown. */
  seen: Thing[]
  /** What they asked of their own things last, so that "这个月呢" can go on with it. */
  asked?: { name: AbilityName; question: Question }
}

export const newConversation = (): Conversation => ({ turn: 0, shown: [], seen: [] })

const MOST = 1000

export class Conversations {
  #open = new Map<string, Conversation>()

  /** Goes on with a conversation, or begins one under an id of its own. */
  resume(id: string): { id: string; conversation: Conversation } {
    const known = this.#open.get(id)
    const key = known ? id : randomUUID()
    const conversation = known ?? newConversation()
    // The one that was silent for longest is the first to be forgotten.
    this.#open.delete(key)
    this.#open.set(key, conversation)
    if (this.#open.size > MOST) this.#open.delete(this.#open.keys().next().value!)
    return { id: key, conversation }
  }
}
