/** What a talk is made of, and what an assistant knows of its own answers. */
import type { ShopId } from '../../../src/types/numbers'
import type { Names } from './parts'

/** One thing that was shown, and whose it is. */
export interface Card { called: string; shopId?: ShopId }

/** What they asked, and what they were told. */
export interface Turn { question: string; answer: string; /** In their order: "第二家". */ cards?: Card[]; /** What was shown first. */ shopId?: ShopId; product?: string; /** What neighbours wrote, and was shown. */ notes?: { list: 'services' | 'posts'; id: number }[]; /** It told of what they have themselves. */ isOwn?: true }

/** So many turns back they may speak of the same. */
export const RECENT = 3

const UNCLEAR = /^(?:没太听明白|说的是哪一家|这句我没听懂)/
export const wasUnderstood = ({ answer }: Turn): boolean => !UNCLEAR.test(answer)
/** The last who was understood: what came after it changed no subject. */
export const lastTold = (turns: Turn[]): Turn | undefined => turns.findLast(wasUnderstood)

export interface Reading {
  text: string
  /** The question before it, where only that says what this is about: tables choose among the rows of which it asked. */
  earlier?: string
}

export interface Ears {
  /** The people, goods and shops that a text names. */
  names: Names
  /** What an answer told of, in its order. */
  told: (answer: string) => string[]
  /** What a turn was about: "几点关门" is asked of that. */
  subject: (turn: Turn) => string | undefined
  /** What says nothing of what it is about: a fact that anything has ("几点关门", "远吗"), a condition ("便宜一点的"), or how it is done ("在哪里设"). */
  bareIn?: (text: string, last: string) => 'fact' | 'condition' | 'way' | undefined
}
