/**
 * How a sentence may be meant in a talk, the likeliest first. Whoever answers takes the first that they understand.
 * It is heard for itself: the talk completes only what points back, a bare time, name or number, and what nobody understands alone.
 */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { isOnly, isTime, type Part, partsIn, replaced } from './parts'
import { spelledOut } from './references'
import { type Ears, type Reading, type Turn, wasUnderstood } from './turn'

/** "好的谢谢，那…", "对了，…" */
const ASIDE = /^(?:(?:那?就?(?:好|行|嗯|哦|噢|ok|可以|没事|知道了|明白|算了|不错)[的吧了啊呀]*|(?:好的?)?多?谢谢?[你您啦了]*|对了|另外|还有(?:个|一?件)事|再问(?:一下|你|个)|换个(?:问题|话题)|顺便问(?:一下)?)[，,。.！!～~\s]+)+(?:对了)?(?=[^\s，,。！!]{2})/i
/** "不是今天，是这个月", "我是说豆浆": what they didn't mean is left out. */
const CORRECTED = /^(?:不对|错了|(?:都|我)?不是(?:说|问|要)?[^，,。]{0,12})[，,。\s]+(?=.)|^(?:我|就|只)?(?:是)?(?:说|问|指)的?(?:是|就是)?(?=.)|^是(?=[^否谁什哪不].)/g
/** "不是券，是会员卡" after "券在哪核销" */
const INSTEAD = /^不是([^，,。\s]{1,8})[，,。\s]+(?:是)?([^，,。\s]{1,8})$/
/** "那怎么只发给会员", not "那个" */
const THEN = /^(?:好|行)?那(?:么|就)?(?![个条张位天些里家种款样次边笔份几一两]|不)/

/** "蜂蜜呢 这个月走了几罐" */
const TOPIC = /^([^\s，,]{1,6})呢[\s，,]+(?=.)/

/** "哦还没开门呢 那昨天呢" */
const ASKS_AT_END = /^[^谁哪几多怎什]+[\s，,。](?=那?[^\s，,]{1,8}呢$)/

/** Without what only leads to it, and what they didn't mean: "好的谢谢，那…", "不是火锅，是烧烤". */
export const withoutAsides = (said: string) => {
  const begun = said.trim().replace(ASIDE, '').replace(ASKS_AT_END, '')
  const isCorrected = begun.search(CORRECTED) >= 0
  return { text: begun.replaceAll(CORRECTED, '').replace(THEN, '').replace(TOPIC, '$1') || begun, isCorrected }
}

/** What asks in a question; what is left tells what it is about. */
const ASKED = /[开关停][了着](?=吗|没)|怎么(?:样|办)?|为[什啥何]么?|如何|咋|多少|几(?=[个张位条份杯])|谁|哪[里个些]?|什么|有没有|(.)不\1[^，]*|[吗呢，]|没有?$/g
export const toldBy = (question: string) => question.replace(ASKED, '')

/** So far back a sentence may go on with a talk. */
const REMEMBERED = 5
/** "？" says nothing that could go on. */
export const hasWords = (said: string) => /[\p{L}\p{N}]/u.test(said)

export function readingsOf(said: string, talk: Turn[], ears: Ears): Reading[] {
  const turns = talk.slice(-REMEMBERED).filter(turn => hasWords(turn.question) && wasUnderstood(turn))
  const read = turns.reduce<Reading[]>((before, { question, answer }, at) => [...before, { ...readings(question, turns.slice(0, at), before, ears)[0], isRecorded: ears.isRecorded(answer) }], [])
  return readings(said, turns, read, ears)
}

/** A sentence, and what was asked before it. */
interface InTalk {
  /** Without what only leads to it. */
  bare: string
  /** With what points back spelled out. */
  text: string
  isCorrected: boolean
  last: Reading
  /** The last that the records answered. */
  recorded: Reading
  turns: Turn[]
  ears: Ears
  parts: Part[]
}

/** Each puts something in place of what was asked, or beside it. */
const inOrder: ((talk: InTalk) => Reading | undefined)[] = [afterFirst, together, beside, onTerms, ofAnother]

function readings(said: string, turns: Turn[], before: Reading[], ears: Ears): Reading[] {
  const last = before.at(-1)
  const { text: bare, isCorrected } = withoutAsides(said)
  if (last === undefined || !hasWords(bare)) return [{ text: bare }]
  const [, former, meant] = INSTEAD.exec(said.trim()) ?? []
  if (former && last.text.includes(former)) return [{ ...last, text: last.text.replaceAll(former, meant) }]
  const text = spelledOut(bare, turns, ears)
  const talk: InTalk = { bare, text, isCorrected, last, recorded: before.findLast(({ isRecorded }) => isRecorded) ?? last, turns, ears, parts: partsIn(text, ears.names) }
  const [on, anew] = [{ text, earlier: last }, { text }]
  for (const complete of inOrder) {
    const whole = complete(talk)
    if (whole) return [whole, anew]
  }
  return ears.goesOn(text) ? [on, anew] : [anew, on]
}

const timesIn = (asked: string, { names }: Ears) => partsIn(asked, names).filter(isTime)

/** With these in place of its own, wherever in the talk they were named. */
function instead(reading: Reading, parts: Part[], ears: Ears): Reading | undefined {
  const { names } = ears
  const has = (text: string) => partsIn(text, names).some(({ kind }) => parts.some(part => part.kind === kind))
  if (has(reading.text)) return { ...reading, text: replaced(reading.text, parts, names) }
  const earlier = reading.earlier && instead(reading.earlier, parts, ears)
  return earlier && { ...reading, earlier }
}

const PLACE = new RegExp(`^第(${NUMBER})[名位个]?(?:是(?:谁|什么|哪个)|[呢咧])$`)
const EXCEPT = '，除了'
/** "那第二名呢" asks who is first without the one that was told. */
function afterFirst({ bare, last, turns, ears }: InTalk): Reading | undefined {
  const [, place] = PLACE.exec(bare) ?? []
  if (!place || !last.text.includes('最')) return undefined
  const [asked, except] = last.text.split(EXCEPT)
  const before = [...except?.split('和') ?? [], ...ears.told(turns.at(-1)!.answer)].slice(0, numberOf(place) - 1)
  return before.length && before.every(name => ears.names(name).some(({ called }) => called === name)) ? { ...last, text: `${asked}${EXCEPT}${before.join('和')}` } : undefined
}

/** "这两天加起来呢", "差多少", "多了还是少了" */
const [SUMMED, DIFFERENT] = [/加起来|[加合]在?一起|^(?:一共|总共)/, /^(?:相?差|[多少高低]了?(?:多少|几|还是))/]
const THESE_DAYS = /^[这那][两几]天/
/** The last two times of which they asked stand beside each other. */
function together({ text, last, turns, ears }: InTalk): Reading | undefined {
  const isOfBoth = (SUMMED.test(text) || DIFFERENT.test(text)) && !partsIn(text.replace(THESE_DAYS, ''), ears.names).length
  const times = isOfBoth ? turns.flatMap(({ question }) => timesIn(question, ears).map(({ called }) => called)).slice(-2) : []
  const both = new Set(times).size > 1 ? instead(last, [{ kind: 'time', called: times.join('和'), at: 0 }], ears) : undefined
  return both && { ...both, text: `${both.text}，${SUMMED.test(text) ? '一共' : '比一下'}` }
}

/** "比前天多还是少", "跟橙橙茶比哪个走得快" */
const BESIDE = /^(?:比|[跟和].{1,8}比)/
/** A thing is set beside the one that was told, a time beside that time. */
function beside({ text, last, turns, parts, ears }: InTalk): Reading | undefined {
  if (!BESIDE.test(text)) return undefined
  const other = parts.find(part => !isTime(part))
  const own = other && ears.subject({ ...turns.at(-1)!, question: last.text })
  return own ? { text: `${own}${text}` } : { ...last, text: `${last.text}，${text}` }
}

/** "只要微信的", "除了他呢" */
const CONDITION = /^(?:(?:只|就|光|单)[要算看](?!怎么)|除了?|刨[开去]|不[算含要](?!怎么)).{1,30}[的呢外]$/
function onTerms({ text, last }: InTalk): Reading | undefined {
  return CONDITION.test(text) ? { ...last, text: `${last.text}，${text}` } : undefined
}

/** "那上个月呢", "阿澄呢", "这个月"; who only names a thing looks for that. */
function ofAnother({ text, last: former, recorded, parts, ears, isCorrected }: InTalk): Reading | undefined {
  const last = parts.every(isTime) ? recorded : former
  const isOfLast = isCorrected || /[呢咧]$/.test(text) || parts.every(isTime)
  if (!isOfLast || !isOnly(text, parts, isCorrected ? last.text : '')) return undefined
  const whole = instead(last, parts, ears)
  // "那果茶呢" takes the place of another thing, not of none.
  return whole ?? (parts.some(({ kind }) => kind === 'thing') ? undefined : { ...last, text: replaced(last.text, parts, ears.names) })
}
