/** What a talk is made of, what an assistant tells of its own questions, and which words of a question ask. */
import type { Opened } from './opening'
import type { Names } from './parts'

/** What they asked, and what they were told. */
export interface Turn { asked: string; answer: string }

export interface Whole {
  text: string
  /** Of what they had spoken, where this has no subject of its own: "有几个是新的". */
  earlier?: string
  /** It holds what they had asked: nothing else of the talk belongs to it. */
  isMade?: boolean
}

/** What an assistant knows of its own questions. */
export interface Ears {
  names: Names
  /** What an answer told of, in its order. */
  told: (answer: string) => string[]
  /** Of several shops the one that is so: "近". */
  which?: (names: string[], how: string) => string | undefined
  /** Whether it says what it is about. */
  hasSubject: (text: string) => boolean
  /** "再短一点" is a wish about the answer to the last question. */
  isOfAnswer: (text: string, last: string, asks: boolean) => boolean
  /** Wants something without asking: "来碗粉". */
  wants: (text: string) => boolean
  /** Thanks and the like. */
  isChat: (text: string) => boolean
}

const WORDS = '怎么|如何|咋|多少|多[久大远长]|几|谁|哪|什么|啥|么[事子]|为何|(.)[不没]\\1|有没有|能不能|可以|还是|帮我|写[个一句条段]'
/** From here on a question asks: "寒假招生|怎么搞". */
export const ASKS = new RegExp(`(?:${WORDS}).*$|[吗么呢没不]$|没有$|吗`)

/** What a question tells by itself: "有个客人要退款怎么办". */
const ASKED = /[开关停][了着](?=吗|没)|怎么(?:样|办)?|为[什啥何]么?|如何|咋|多少|几(?=[个张位条份杯])|谁|哪[里个些]?|什么|有没有|(.)不\1[^，]*|[吗呢，]|没有?$/g
export const toldBy = (question: string) => question.replace(ASKED, '')

export const allOf = ({ text, earlier }: Whole) => [earlier, text].filter(Boolean).join('，')

/** One half-said question, with the last whole one before it. */
export interface Half extends Opened {
  last: Whole
  ears: Ears
  /** It asks or wants something by itself. */
  asks: boolean
  /** Before what points back was spelled out. */
  said: string
}
