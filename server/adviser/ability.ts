/**
 * What the adviser can do. To teach him something, write it into the file of its subject: questions as merchants type them, the more kinds the better, and a function that answers.
 * Examples say 客人名 and 商品名 where a name would stand. Words that he doesn't know yet belong into `hearing/lexicon.ts`.
 */
import type { Fen } from '../../src/types/numbers'
import { type Figures, shopFigures } from '../figures'
import type { Hearable } from '../hearing/listener'
import { isAhead, type Period, periodIn, type Usual } from '../hearing/period'
import { inYuan } from '../money/amounts'
import type { Shop } from '../shops/tables'
import type { Store } from '../store'
import { dayOf } from '../town-time'

export interface Asked { store: Store; shop: Shop; question: string }

export interface Ability extends Hearable { answer: (asked: Asked) => string }

export type Abilities = Record<string, Ability>

export const money = (fen: number) => `${inYuan(fen as Fen)}元`

/** Only where something is known is there a sentence. */
export const sentences = (...parts: (string | false | undefined | 0)[]) => parts.filter(Boolean).join('')

/** What is told of the days that a question names. */
export const within = (usual: Usual, tell: (period: Period, asked: Asked) => string) => (asked: Asked) => {
  const period = periodIn(asked.question, { usual, opened: dayOf(asked.shop.createdAt) })
  return isAhead(period) ? `${period.name}还没到，到时候再问我。` : tell(period, asked)
}

/** The same from the shop's figures. */
export const inFigures = (usual: Usual, say: (figures: Figures & { members: number }, when: string) => string) =>
  within(usual, ({ name, from, to }, { store, shop }) => say(shopFigures(store, shop.id, from, to, { byDay: false }), name))

export const says = (asked: string, text: string): Ability => ({ asked, answer: () => text })
