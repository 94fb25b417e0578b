/**
 * How a sentence may be meant in a talk, the likeliest first. Whoever answers takes the first that they understand.
 * It is heard for itself: the talk completes only what points back, a bare time, name or number, and what nobody understands alone.
 */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { TAKEN } from '../../tools/hearing/period'
import { isQuestion } from './apart'
import { isOnly, isTime, type Part, partsIn, replaced } from './parts'
import { spelledOut } from './references'
import { toldIn } from './told'
import type { Ears, Reading, Turn } from './turn'

/** "好的谢谢，那…", "对了，…" */
const ASIDE = /^(?:(?:那?就?(?:好|行|嗯|哦|噢|ok|可以|没事|知道了|明白|算了|不错)[的吧了啊呀]*|(?:好的?)?多?谢谢?[你您啦了]*|对了|另外|还有(?:个|一?件)事|再问(?:一下|你|个)|换个(?:问题|话题)|顺便问(?:一下)?)[，,。.！!～~\s]+)+(?:对了)?(?=[^\s，,。！!]{2})/i
/** "不是今天，是这个月", "我是说豆浆": what they didn't mean is left out. */
const CORRECTED = /^(?:不对|错了|(?:都|我)?不是(?:说|问|要)?[^，,。]{0,12})[，,。\s]+(?=.)|^(?:我|就|只)?(?:是)?(?:说|问|指)的?(?:是|就是)?(?=.)|^是(?=[^否谁什哪不].)/g
/** "我要买衣服 不是奶瓶" */
const NOT_MEANT = /[，,。\s]+不是[^，,。\s吗么]{1,10}(?=[，,。\s]|$)/g
/** "那怎么只发给会员", not "那个" */
const THEN = /^(?:好|行)?那(?:么|就)?(?![个条张位天些里家种款样次边笔份几一两]|不)/

/** "蜂蜜呢 这个月走了几罐" */
const TOPIC = /^([^\s，,]{1,6})呢[\s，,]+(?=.)/

/** Without what only leads to it, and what they didn't mean: "好的谢谢，那…", "不是火锅，是烧烤". */
export const withoutAsides = (said: string) => {
  const whole = said.trim().replace(ASIDE, '')
  const begun = whole.replace(NOT_MEANT, '')
  const isCorrected = begun !== whole || begun.search(CORRECTED) >= 0
  return { text: begun.replaceAll(CORRECTED, '').replace(THEN, '').replace(TOPIC, '$1') || begun, isCorrected }
}

/** What asks in a question; what is left tells what it is about. */
const ASKED = /[开关停][了着](?=吗|没)|怎么(?:样|办)?|为[什啥何]么?|如何|咋|多少|几(?=[个张位条份杯])|谁|哪[里个些]?|什么|有没有|(.)不\1[^，]*|[吗呢，]|没有?$/g
export const toldBy = (question: string) => question.replace(ASKED, '')

/** "？" says nothing that could go on. */
export const hasWords = (said: string) => /[\p{L}\p{N}]/u.test(said)

/** How a sentence may be meant, and how likely that is by the way in which it is said. */
export interface Meant extends Reading { likely: number; isAlone?: true }

/** "里面有几个是会员", "这个券": asked of those that were told. */
const POINTS_BACK = /里[面头]|其中|当中|[他她]们|[这那](?:些|[几两三四]?[个张条笔种款样杯](?![月周年]|星期|礼拜|季|人))/

const LESS = 0.9
const ANOTHER = /[呢咧]$/

/** As a question of its own, one that is asked of what was told, or the last one with something else in it. */
export function readingsOf(said: string, before: Reading[], turns: Turn[], ears: Ears): Meant[] {
  const last = before.at(-1)
  const { text: bare, isCorrected } = withoutAsides(said)
  if (last === undefined || !hasWords(bare)) return [{ text: bare, likely: 1 }]
  const text = spelledOut(bare, turns, ears.names)
  const next = ears.next(bare)
  const talk: InTalk = { bare, text, last, before, recorded: before.findLast(({ isRecorded }) => isRecorded) ?? last, turns, ears, parts: partsIn(text, ears.names) }
  const formed = inOrder.reduce<Reading | undefined>((found, complete) => found ?? complete(talk), undefined)
  const other = formed ?? ofAnother(talk)
  const isOfLast = other !== undefined && isOfTimes(talk) || (isCorrected || ANOTHER.test(bare)) && !isQuestion(bare.replace(ANOTHER, ''))
  const otherwise = isOfLast ? 1 : next.otherwise
  return [
    ...other ? [{ ...other, likely: formed ? Math.max(otherwise, 1 - next.anew) : otherwise }] : [],
    // "用了的呢" goes on with what was told, "超过一个月没来的呢" with how that was asked.
    ...other || isQuestion(text.replace(ANOTHER, '')) ? [] : [{ ...last, text: `${last.text}，${text.replace(ANOTHER, '')}`, likely: otherwise * LESS }],
    { text: other ? text : text.replace(ANOTHER, isQuestion(text.replace(ANOTHER, '')) ? '$&' : '有多少'), earlier: last, likely: POINTS_BACK.test(bare) ? 1 : Math.max(next.of, other ? 0 : otherwise) }, { text, likely: isOfLast ? 0 : next.anew, isAlone: true, when: before.findLast(({ when }) => when)?.when },
  ]
}

/** A sentence, and what was asked before it. */
interface InTalk {
  /** Without what only leads to it. */
  bare: string
  /** With what points back spelled out. */
  text: string
  last: Reading
  before: Reading[]
  /** The last that the records answered. */
  recorded: Reading
  turns: Turn[]
  ears: Ears
  parts: Part[]
}

/** Each puts something in place of what was asked, or beside it. */
const inOrder: ((talk: InTalk) => Reading | undefined)[] = [afterFirst, together, beside]

/** What of a text may be another of its kind. */
const likeIn = (text: string, { names, kinds }: Ears): Part[] => {
  const parts = partsIn(text, names)
  return [...parts, ...kinds(parts.reduce((rest, { called }) => rest.replace(called, TAKEN.repeat(called.length)), text))]
}

const PLACE = new RegExp(`^第(${NUMBER})[名位个多]?的?(?:是(?:谁|什么|哪个)|[呢咧])$`)
const EXCEPT = '，除了'
/** "那第二名呢" asks who is first without the one that was told. */
function afterFirst({ bare, last, turns, ears }: InTalk): Reading | undefined {
  const [, place] = PLACE.exec(bare) ?? []
  if (!place || !last.text.includes('最')) return undefined
  const [asked, except] = last.text.split(EXCEPT)
  const before = [...except?.split('和') ?? [], ...toldIn(turns.at(-1)!.answer)].slice(0, numberOf(place) - 1)
  return before.length && before.every(name => ears.names(name).some(({ called }) => called === name)) ? { ...last, text: `${asked}${EXCEPT}${before.join('和')}` } : undefined
}

/** "这两天加起来呢", "差多少", "多了还是少了", "哪个卖得多" */
const [SUMMED, DIFFERENT, WHICH] = [/加起来|[加合]在?一起|^(?:[这那]?[两几三]天)?(?:一共|总共)/, /^(?:相?差|[多少高低]了?(?:多少|几|还是))/, /^(?:那?哪[个款张种天]|谁)[^最]{0,4}[多少好快贵高低]$|便宜$/]
const THESE_DAYS = /^[这那]?[两几三]天/
/** Who asked the same of two hears of both. */
function together({ text, last, before, ears }: InTalk): Reading | undefined {
  const isOfBoth = [SUMMED, DIFFERENT, WHICH].some(said => said.test(text)) && !partsIn(text.replace(THESE_DAYS, ''), ears.names).length
  const former = before.at(-2)
  if (!isOfBoth || !former) return undefined
  const own = likeIn(former.text, ears)
  const [one, other] = likeIn(last.text, ears).flatMap(part => own.filter(({ kind, called }) => kind === part.kind && called !== part.called).map(like => [like, part])).at(0) ?? []
  if (!one) return undefined
  const both = { ...last, text: last.text.replace(other.called, `${one.called}和${other.called}`) }
  return isTime(one) ? { ...both, isBeside: true, text: `${both.text}，${SUMMED.test(text) ? '一共' : '比一下'}` } : { text, earlier: both, isBeside: true }
}

/** "比前天多还是少", "跟橙橙茶比哪个走得快" */
const BESIDE = /^(?:比|[跟和].{1,8}比)/
/** A thing is set beside the one that was told, a time beside that time. */
function beside({ text, last, turns, parts, ears }: InTalk): Reading | undefined {
  if (!BESIDE.test(text)) return undefined
  const other = parts.find(part => !isTime(part))
  const own = other && ears.subject({ ...turns.at(-1)!, question: last.text })
  return own ? { text: `${own}${text}` } : { ...last, isBeside: true, text: `${last.text}，${text}` }
}

/** "再往前一周" goes back from the time that was told. */
const BEFORE_IT = /^(?:再|往|前一)/
/** "上周有没有" asks nothing else. */
const isOfTimes = ({ text, parts }: InTalk) => parts.every(isTime) && isOnly(text, parts, '')
const ASKS_OF_IT = /[呢咧吗]$/

/** "那上个月呢", "阿澄呢", "2000的呢" take the place of what is like them, wherever it was asked. */
function ofAnother(talk: InTalk): Reading | undefined {
  const { text: bare, last: former, recorded, parts, ears } = talk
  const last = parts.length && parts.every(isTime) ? recorded : former
  if (!isOfTimes(talk) && isQuestion(bare.replace(ASKS_OF_IT, ''))) return undefined
  const all = likeIn(bare, ears)
  const isAlone = isOnly(bare, all, '')
  const like = (reading: Reading): Reading | undefined => {
    const own = likeIn(reading.text, ears)
    const pairs = all.flatMap(part => own.filter(({ kind }) => kind === part.kind).slice(0, 1).map(former => ({ former, part })))
    // Another day is asked for as a whole, another thing for what was asked of it last.
    if (!pairs.length) {
      const earlier = reading.earlier && like(reading.earlier)
      return earlier && !parts.every(isTime) ? { ...reading, earlier } : earlier
    }
    const text = isAlone
      ? pairs.reduce((whole, { former, part }) => whole.replace(former.called, `${BEFORE_IT.test(part.called) ? former.called : ''}${part.whole ?? part.called}`), reading.text)
      : reading.text.replace(pairs[0].former.called, bare.replace(ANOTHER, ''))
    return { ...reading, text }
  }
  return like(last) ?? (parts.length && parts.every(isTime) && isAlone ? { ...last, text: replaced(last.text, parts, ears.names) } : undefined)
}
