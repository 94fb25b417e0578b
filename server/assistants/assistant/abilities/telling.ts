/** What a resident asked, and who answers it. */
import type { Shop } from '../../../catalog/shops/tables'
import type { Said } from '../../../tools/hearing/said'
import type { Turn } from '../../talk/turn'
import type { Asker } from '../asker'
import type { Answer } from '../reply'

/** What a resident asked, read once. */
export interface Question {
  text: string
  /** Their words as they are usually written. */
  words: string
  said: Said
  /** The shop of which was told last. */
  shop?: Shop
  /** What was said before. */
  turns?: Turn[]
}

export interface Ability { answer: (asker: Asker, question: Question) => Answer }

/** Finds out first what to say. Where it finds nothing, the next best is told. */
export type Telling = (asker: Asker, question: Question) => Answer | undefined
