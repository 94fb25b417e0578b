/**
 * What is half said is made whole once, before anybody answers it: "那上个月呢" after "昨天收了多少" is "上个月收了多少".
 * From then on it is answered like any question that stands alone.
 */
import { type Opened, opened } from './opening'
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
const ASKED = /怎么(?:样|办)?|为[什啥何]么?|如何|咋|多少|几(?=[个张位条份杯])|谁|哪[里个些]?|什么|有没有|(.)不\1[^，]*|[吗呢，]|没有?$/g
export const toldBy = (question: string) => question.replace(ASKED, '')

export const allOf = ({ text, earlier }: Whole) => [earlier, text].filter(Boolean).join('，')

/** One half-said question, with the last whole one before it. */
interface Half extends Opened { last: Whole; ears: Ears; /** It asks or wants something by itself. */ asks: boolean; /** Before what points back was spelled out. */ said: string }

/** The first that knows how it goes on makes it whole; one that has a subject of its own is whole already. */
const inOrder: ((half: Half) => Whole | undefined)[] = [
  // "我就想知道几天" asks the last question again.
  ({ text, isMeant, last }) => isMeant && Array.from(text).every(sign => last.text.includes(sign)) ? last : undefined,
  // "对了昨天收了多少", "好的谢谢"
  ({ text, isAnew, ears }) => isAnew || ears.isChat(text) ? { text } : undefined,
  // "差多少" belongs to what was set side by side.
  ({ text, last }) => BY_HOW_MUCH.test(text) ? { ...last, isMade: true, text: `${last.text}，${text}` } : undefined,
  // "不要草莓，换成榛子那个"
  ({ text, refused, last, ears }) => refused && ears.isOfAnswer(text, last.text, false) ? { ...last, isMade: true, text: replaced(last.text.replace(refused, ''), partsIn(text, ears.names), ears.names) } : undefined,
  // "再短一点", "加一句当天能送到"
  ({ text, last, ears, asks }) => ears.isOfAnswer(text, last.text, asks) ? { ...last, isMade: true, text: `${last.text}，${text.replaceAll(/[，,]/g, ' ')}` } : undefined,
  // "那上个月呢", "不是今天，是这个月"
  replacing,
  // "我是说招学生" names what the last question was about, "他说搬坏了柜子" tells more of it.
  ({ text, asks, isMeant, last }) => asks ? undefined : { ...last, isMade: true, text: isMeant && sharesWords(text, last.text) ? `${text}${ASKS.exec(last.text)?.[0] ?? ''}` : `${text}，${last.text}` },
  // A reason is asked of all that was told: "这周卖了，比上周，为什么少了".
  ({ text, last, ears }) => WHY.test(text) && !ears.hasSubject(text) ? { text: `${toldBy(allOf(last))}${text}` } : undefined,
  // "有几个是新的"; "她买了什么" is asked of her among what was told of her.
  ({ text, said, last, ears }) => ears.hasSubject(PERSON.test(said) ? said : text) ? undefined : { text, earlier: allOf(last) },
]

/** "健身房的年卡" says better what "办年卡多少钱" was about. */
const sharesWords = (one: string, other: string) => Array.from(one.slice(1), (sign, at) => one[at] + sign).some(pair => other.includes(pair))

function replacing({ text, last, ears: { names }, refused }: Half): Whole | undefined {
  const known = partsIn(text, names)
  const spoken = partsIn(allOf(last), names).filter(({ kind }) => !isTime(kind))
  // "阿芳呢" after 小满, whom nobody knows either.
  const unknown = known.length || !spoken.length ? undefined : OTHER.exec(text)?.[1]
  const parts = unknown ? [{ kind: spoken[0].kind, called: unknown, at: 0 }] : known
  const asked = ASKS.exec(last.text)?.[0]
  if (!asked || !isOnly(text, parts, asked)) return undefined
  const before = refused ? { ...last, text: last.text.replace(refused, '') } : last
  const isIn = (question: string) => parts.some(({ kind }) => !isTime(kind) && partsIn(question, names).some(part => part.kind === kind))
  const clause = isIn(before.text) ? undefined : before.earlier?.split('，').findLast(isIn)
  if (!clause) return { ...before, isMade: true, text: replaced(before.text, parts, names) }
  // "比上个月多吗" names no eggs: "那新米呢" asks what was asked of them, and "阿芳呢" the same of somebody else.
  const whole = replaced(clause, parts, names)
  return parts.some(({ kind }) => kind === 'person') ? { ...before, isMade: true, earlier: before.earlier!.replace(clause, whole) } : { text: whole, isMade: true }
}
const isTime = (kind: string) => kind === 'time' || kind === 'hour'
const OTHER = /^(?!.*[我你要都也还有会能])([\p{Script=Han}]{1,4}[^的])呢$/u

/** So far back a talk is remembered. */
export const REMEMBERED = 5

export function wholeOf(said: string, talk: Turn[], ears: Ears): Whole {
  const turns = talk.slice(-REMEMBERED)
  const last = turns.reduce<Whole | undefined>((before, { asked }, at) => nextOf(asked, turns.slice(0, at), before, ears), undefined)
  return nextOf(said, turns, last, ears)
}

function nextOf(question: string, turns: Turn[], last: Whole | undefined, ears: Ears): Whole {
  const begun = opened(question)
  const text = spelledOut(begun.text, turns, ears)
  if (!last) return { text }
  const half: Half = { ...begun, text, said: begun.text, last, ears, asks: ASKS.test(text) || !begun.isMeant && ears.wants(text) }
  for (const going of inOrder) {
    const whole = going(half)
    if (whole) return whole
  }
  return { text }
}
