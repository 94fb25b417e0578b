/** What somebody asks of their own things. */
import type { Shop } from '../../../catalog/shops/tables'
import type { Said } from '../../../tools/hearing/said'
import { type Question, type Rather, ratherIn } from '../abilities/ability'
import type { Answer } from '../answer'
import { answering } from '../find/answering'
import { linesFor } from '../find/lines'
import { questionOf } from '../hear/question'
import { type Meant, type Own, shopMeant } from './shops'

/** It comes without their words: their records are searched by what was read in them, the same for all. */
export interface Asked {
  said: Said
  /** Each of their clauses by itself: "花了多少，在哪家" asks two things. */
  clauses: Said[]
  /** The shop that they speak of; those of `their` records come first. */
  shop: (his?: (number | undefined)[], among?: string) => Meant | undefined
  /** What a shop writes of what they ask. */
  written: (shop: Shop) => string | undefined
  /** The fixed answer that is meant for their question. */
  rather: (rows: Rather[]) => Answer | undefined
}

export const askedOf = (asker: Own, question: Question): Asked => ({
  said: question.said, clauses: question.clauses,
  shop: (his, among = question.text) => shopMeant(asker, among, his),
  written: shop => answering(linesFor(shop, asker), questionOf(question.text))?.text,
  rather: rows => ratherIn(question, rows),
})
