/** One sentence that somebody asks, read for itself. */
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import type { Named } from './hear/names'

export interface ReadQuestion {
  asker: Asker
  text: string
  /** The shops that it names. */
  names: Named[]
  /** Names a shop or asks a price, and says nothing of themselves. */
  isOfTown: boolean
  conversation: Conversation
}
