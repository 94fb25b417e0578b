/** What somebody asks of their own things. */
import type { Said } from '../../../tools/hearing/said'
import { type Question, type Rather, ratherIn } from '../abilities/ability'
import type { Answer } from '../answer'
import { type Meant, type Own, shopMeant } from './shops'

/** It comes without their words: their records are searched by what was read in them, the same for all. */
export interface Asked {
  said: Said
  /** Each of their clauses by itself: "花了多少，在哪家" asks two things. */
  clauses: Said[]
  /** The shop that they speak of; those of `their` records come first. */
  shop: (his?: (number | undefined)[], among?: string) => Meant | undefined
  /** The fixed answer that is meant for their question. */
  rather: (rows: Rather[]) => Answer | undefined
}

export const askedOf = (asker: Own, question: Question): Asked => ({
  said: question.said, clauses: question.clauses,
  shop: (his, among = question.text) => shopMeant(asker, among, his),
  rather: rows => ratherIn(question, rows),
})
