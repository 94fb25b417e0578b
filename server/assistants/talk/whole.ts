/**
 * What is half said is made whole once, before anybody answers it: "那上个月呢" after "昨天收了多少" is "上个月收了多少".
 * From then on it is answered like any question that stands alone.
 */
import { opened } from './opening'
import { isOnly, type Names, partsIn, replaced } from './parts'
import { PERSON, spelledOut } from './references'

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

/** From here on a question asks: "寒假招生|怎么搞". */
const ASKS = /(?:怎么|如何|咋|多少|多[久大远长]|几|谁|哪|什么|啥|么[事子]|为何|(.)[不没]\1|有没有|能不能|可以|还是|帮我|写[个一句条段]).*$|[吗么呢没不]$|没有$|吗/

const BY_HOW_MUCH = /^(?:相?差|[多少高低贵便宜]+)了?(?:多少|几|好多)/
const WHY = /^(?:是|又|主要)?(?:差在哪|为[什啥何]|怎么(?:会|还|这么|那么|突然|回事)|什么原因|咋(?:会|这么))/

/** What a question tells by itself: "有个客人要退款怎么办". */
const ASKED = /怎么(?:样|办)?|如何|咋|多少钱?|几(?=[个张位条份杯])|谁|哪[里个些]?|什么|有没有|(.)不\1[^，]*|[吗呢，]|没有?$/g
export const toldBy = (question: string) => question.replace(ASKED, '')

export const allOf = ({ text, earlier }: Whole) => [earlier, text].filter(Boolean).join('，')

/** So far back a talk is remembered. */
export const REMEMBERED = 5

export function wholeOf(said: string, talk: Turn[], ears: Ears): Whole {
  const turns = talk.slice(-REMEMBERED)
  const last = turns.reduce<Whole | undefined>((before, { asked }, at) => nextOf(asked, turns.slice(0, at), before, ears), undefined)
  return nextOf(said, turns, last, ears)
}

function nextOf(said: string, turns: Turn[], last: Whole | undefined, ears: Ears): Whole {
  const { text: rest, isAnew, isMeant, refused } = opened(said)
  const text = spelledOut(rest, turns, ears)
  // They say the last question again.
  if (last && isMeant && Array.from(text).every(sign => last.text.includes(sign))) return last
  if (!last || isAnew || ears.isChat(text)) return { text }
  const asks = ASKS.test(text) || !isMeant && ears.wants(text)
  // "差多少" belongs to what was set side by side.
  if (BY_HOW_MUCH.test(text)) return { ...last, isMade: true, text: `${last.text}，${text}` }
  const parts = partsIn(text, ears.names)
  const before = refused ? { ...last, text: last.text.replace(refused, '') } : last
  if (ears.isOfAnswer(text, last.text, asks)) return { ...last, isMade: true, text: `${last.text}，${text.replaceAll(/[，,]/g, ' ')}` }
  if (isOnly(text, parts, ASKS.exec(last.text)?.[0] ?? '') && ASKS.test(last.text)) return { ...before, isMade: true, text: replaced(before.text, parts, ears.names) }
  // "我是说招学生" names what the last question was about, "他说搬坏了柜子" tells more of it.
  if (!asks) return { ...last, isMade: true, text: isMeant ? `${text}${ASKS.exec(last.text)?.[0] ?? ''}` : `${text}，${last.text}` }
  // A reason is asked of all that was told: "这周卖了，比上周，为什么少了".
  if (WHY.test(text) && !ears.hasSubject(text)) return { text: `${toldBy(allOf(last))}${text}` }
  // "她买了什么" goes on with her whom the answer named, among what was told of her.
  return ears.hasSubject(PERSON.test(rest) ? rest : text) ? { text } : { text, earlier: allOf(last) }
}
