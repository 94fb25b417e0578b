/** What a talk is made of, and what an assistant knows of its own answers. */
import type { ShopId } from '../../../src/types/numbers'
import type { Wanted } from '../assistant/find/wares'
import type { Thread } from '../records/answer-from-records'
import type { When } from '../records/when'
import type { Names } from './parts'

/** One thing that was shown, and whose it is. */
export interface Card { called: string; shopId?: ShopId }

/** What they asked, and what they were told. */
export interface Turn { question: string; answer: string; /** In their order: "第二家". */ cards?: Card[]; /** What was shown first. */ shopId?: ShopId; product?: string; /** What was added up. */ priced?: Wanted[]; /** What neighbours wrote, and was shown. */ notes?: { list: 'services' | 'posts'; id: number }[]; /** It told of what they have themselves. */ isOwn?: true; /** What the written answer was about. */ about?: string; thread?: Thread; /** Nobody has what they looked for. */ isNowhere?: boolean }

/** So many turns back they may speak of the same. */
export const RECENT = 3

const UNCLEAR = /^(?:没太听明白|说的是哪一家|您问的是哪|这句我没听懂)/
export const wasUnderstood = ({ answer }: Turn): boolean => !UNCLEAR.test(answer)
/** The last who was understood: what came after it changed no subject. */
export const lastTold = (turns: Turn[]): Turn | undefined => turns.findLast(wasUnderstood)

export interface Reading {
  text: string
  /** What was asked before it, where this goes on with that: whatever it doesn't name itself, it has from there. */
  earlier?: Reading
  /** The records answered it: of how something is done they know nothing. */
  isRecorded?: boolean
  /** Of which days the records told last: who names none means these. */
  when?: When
  /** It sets something beside what was told: whoever asks on goes on with that. */
  isBeside?: boolean
}

export interface Ears {
  /** The people, goods and shops that a text names. */
  names: Names
  /** What else of a text may be another one: a kind of card, a sum. */
  kinds: Names
  /** What a turn was about: "几点关门" is asked of that. */
  subject: (turn: Turn) => string | undefined
  /** How likely a sentence is asked of what was told, the last question with something else in it, or one of its own. */
  next: (text: string) => Record<'of' | 'otherwise' | 'anew', number>
}
