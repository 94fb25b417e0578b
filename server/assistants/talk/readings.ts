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
  const last = turns.reduce<string | undefined>((before, { question: asked }, at) => readings(asked, turns.slice(0, at), before, ears)[0].text, undefined)
  return readings(said, turns, last, ears)
}

/** A sentence, and the question before it, which is made whole already. */
interface InTalk {
  said: string
  /** Without what only leads to it, and with what points back spelled out. */
  text: string
  isCorrected: boolean
  last: string
  turns: Turn[]
  ears: Ears
  bare?: ReturnType<NonNullable<Ears['bareIn']>>
  parts: Part[]
}

/** Each makes a sentence whole in its way, and the first that can is the likeliest reading. */
const inOrder: ((talk: InTalk) => Reading | undefined)[] = [besideDay, afterFirst, amongThem, besideSpan, onTerms, ofSubject, ofTheseDays, ofAnotherThing, ofKind, ofAnother, ofSameTime]

function readings(said: string, turns: Turn[], last: string | undefined, ears: Ears): Reading[] {
  const { text, isCorrected } = withoutAsides(said)
  if (last === undefined || !hasWords(text)) return [{ text }]
  const [, former, meant] = INSTEAD.exec(said.trim()) ?? []
  if (former && last.includes(former)) return [{ text: last.replaceAll(former, meant) }, { text }]
  const spelled = spelledOut(text, turns, ears)
  const talk: InTalk = { said, text: spelled, isCorrected, last, turns, ears, bare: ears.bareIn?.(spelled, last), parts: partsIn(spelled, ears.names) }
  for (const complete of inOrder) {
    const whole = complete(talk)
    if (whole) return whole.text === spelled && !whole.earlier ? [whole] : [whole, { text: spelled }]
  }
  return [{ text: spelled }]
}

const timesIn = (asked: string, { names }: Ears) => partsIn(asked, names).filter(isTime)
const isThing = ({ kind }: Part) => kind === 'thing'

const BESIDE = /^(?:怎么|咋)比([^，]{2,6}?)[少多差]了/
/** "怎么比前天少了", after yesterday and the day before. */
function besideDay({ text, turns, ears }: InTalk) {
  const other = BESIDE.test(text) && turns.flatMap(({ question }) => timesIn(question, ears).map(({ called }) => called)).findLast(called => !text.includes(called))
  return other ? { text: `${other}${text.slice(text.indexOf('比'))}` } : undefined
}

const PLACE = new RegExp(`^第(${NUMBER})[名位个]?(?:是(?:谁|什么|哪个)|[呢咧])$`)
const EXCEPT = '，除了'
/** "那第二名呢" asks who is first without the one that was told. */
function afterFirst({ said, last, turns, ears }: InTalk) {
  const [, place] = PLACE.exec(withoutAsides(said).text) ?? []
  if (!place || !last.includes('最')) return undefined
  const [asked, except] = last.split(EXCEPT)
  const before = [...except?.split('和') ?? [], ...ears.told(turns.at(-1)!.answer)].slice(0, numberOf(place) - 1)
  return before.length && before.every(name => ears.names(name).some(({ called }) => called === name)) ? { text: `${asked}${EXCEPT}${before.join('和')}` } : undefined
}

/** Those of whom was told: "里面有几个是会员", "他们谁花得多". */
const AMONG = /里[面头]|其中|当中|[他她]们|这些人?|那些人?/
/** "比前天多还是少", "差多少" */
const COMPARED = /^(?:比|[跟和].{1,6}比|相?差|[多少高低贵便宜]+了?(?:多少|几))/

function amongThem({ text, last, bare }: InTalk) {
  return AMONG.test(text) || bare === 'way' && !COMPARED.test(text) ? { text, earlier: last } : undefined
}

const LAST_SPAN = /^[跟和比]上一?个?(周|星期|月)/
/** "跟上周比呢" after last month's takings compares this week. */
function besideSpan({ text, last, ears }: InTalk) {
  const [, span] = LAST_SPAN.exec(text) ?? []
  return span ? { text: `${replaced(last, [{ kind: 'time', called: `这个${span}`, at: 0 }], ears.names)}，${text}` } : undefined
}

function onTerms({ text, last, bare }: InTalk) {
  return bare === 'condition' || COMPARED.test(text) ? { text: `${last}，${text}` } : undefined
}

function ofSubject({ text, last, turns, ears, bare }: InTalk) {
  return bare === 'fact' ? { text: `${ears.subject({ ...turns.at(-1)!, question: last }) ?? timesIn(last, ears).at(0)?.called ?? ''}${text}` } : undefined
}

const THESE_DAYS = new RegExp(`^[这那](${NUMBER})天(?=.*(?:加|合|一共|总共))`)
/** "这两天加起来呢", after each of them was asked. */
function ofTheseDays({ text, last, turns, ears }: InTalk) {
  const [, count] = THESE_DAYS.exec(text) ?? []
  const days = count ? turns.flatMap(({ question }) => timesIn(question, ears).map(({ called }) => called)).slice(-numberOf(count)) : []
  return days.length > 1 ? { text: `${replaced(last, [{ kind: 'time', called: days.join('和'), at: 0 }], ears.names)}，一共` } : undefined
}

const ANOTHER = /^([^\s，,]{2,6})[呢咧]$/
/** "推拿呢" after "肩颈做了多少个" asks of just that, whether or not there is such a thing. */
function ofAnotherThing({ text, last, parts, ears }: InTalk) {
  const [, other] = ANOTHER.exec(text) ?? []
  return other && !parts.length && partsIn(last, ears.names).some(isThing) ? { text: replaced(last, [{ kind: 'thing', called: other, at: 0 }], ears.names) } : undefined
}

const KIND = /^(?:[新老熟]|回头)?(?:客人?|会员|顾客)[呢咧]$/
/** "老客呢" */
function ofKind({ text, last }: InTalk) {
  return KIND.test(text) ? { text: `${last}，${text.slice(0, -1)}` } : undefined
}

/** "那上个月呢", "阿澄呢", "这个月"; who only names a thing looks for that. */
function ofAnother({ text, last, turns, parts, ears, isCorrected }: InTalk) {
  const isOfLast = isCorrected || /[呢咧]$/.test(text) || parts.every(isTime)
  if (!isOfLast || !isOnly(text, parts, isCorrected ? last : '')) return undefined
  // "那果茶呢" takes the place of another thing, not of none.
  if (parts.some(isThing) && !partsIn(last, ears.names).some(isThing)) return { text }
  // "明天呢" after "她电话多少" is asked of what had its day.
  const hasTime = (asked: string) => timesIn(asked, ears).length > 0
  const whole = parts.every(isTime) && !hasTime(last) && !text.endsWith('的吗') ? turns.map(({ question }) => question).findLast(hasTime) ?? last : last
  return { text: replaced(whole, parts, ears.names) }
}

/** "几个客", "微信多少 支付宝多少", "新来的有几个" after "昨天收了多少" mean those of yesterday, and so does "那一共几个客人". */
const SHORT = new RegExp([
  '^(?=.*(?:几|多少)).{1,4}(?:$|，)', '^(?:(?:微信|支付宝|现金)[^，\\s]{0,3}多少[，\\s]*)+$', '^(?:新|老|头一|第一)[^，]{0,6}(?:几|多少)', '^平均[^，]{0,4}(?:几|多少)', '^[收卖赚]了(?:多少|几).{0,2}$', '^都?是[新老].*还是',
].join('|'))
const GOES_ON = /^那(?!么|就|[个家条位]).*(?:几|多少)/

function ofSameTime({ said, text, last, parts, ears }: InTalk) {
  const [time, until] = (SHORT.test(text) || GOES_ON.test(said)) && !parts.some(isTime) ? timesIn(last, ears) : []
  if (!time) return undefined
  // "那客人少了几个" after "这个月比上个月怎么样"
  const isSpan = until && /^[比和跟]$/.test(last.slice(time.at + time.called.length, until.at))
  return { text: `${isSpan ? last.slice(time.at, until.at + until.called.length) : time.called}${text}` }
}
