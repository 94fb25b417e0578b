/**
 * What is half said is made whole once, before anybody answers it: "那上个月呢" after "昨天收了多少" is "上个月收了多少".
 * From then on it is answered like any question that stands alone.
 */
import { opened } from './opening'
import { isOnly, partsIn, replaced } from './parts'
import { allOf, ASKS, type Ears, type Half, toldBy, type Turn, type Whole } from './questions'
import { PERSON, spelledOut } from './references'
import { hasLike, replacing } from './replacing'

const BY_HOW_MUCH = /^(?:相?差|[多少高低贵便宜]+)了?(?:多少|几|好多)/
/** "那最近一次是谁约的" after "明天有几个预约", "平时几点人最多" after "今天有几单了" */
const OWN_TIME = /最近|平时|平常|一般|上一?次|最后一次/
function spokenBefore(text: string, last: Whole, { names }: Ears): string {
  const before = allOf(last)
  const times = OWN_TIME.test(text) ? partsIn(before, names).filter(({ kind }) => kind === 'time') : []
  return times.reduce((rest, { called }) => rest.replace(called, ''), before)
}

const WHY = /^(?:比[^，,]{2,12}[，,])?(?:是|又|主要)?(?:差在哪|为[什啥何]|怎么(?:会|还|这么|那么|突然|回事)|什么原因|咋(?:会|这么))/

/** "健身房的年卡" says better what "办年卡多少钱" was about. */
const sharesWords = (one: string, other: string) => Array.from(one.slice(1), (sign, at) => one[at] + sign).some(pair => other.includes(pair))

/** What anything has, and can be told in a number. */
const OF_ANYTHING = /^(?:价格?|价钱|售价|单价|定价|数量|库存|销量|电话|余额)$/
const thingsOf = (last: Whole, { names }: Ears) => [...new Set(names(allOf(last)).map(({ called }) => called))].join('和')

/** "初一到初三" after "初一到初五休息": nothing but a part, with its like in what they had said. */
function corrects(text: string, last: Whole, { names }: Ears): boolean {
  const parts = partsIn(text, names)
  return isOnly(text, parts, '') && hasLike(last.text, parts, names)
}

const made = (last: Whole, text: string): Whole => ({ ...last, isMade: true, text })

/** The first that knows how it goes on makes it whole; one that has a subject of its own is whole already. */
const inOrder: ((half: Half) => Whole | false)[] = [
  // "我就想知道几天" asks the last question again.
  ({ text, isMeant, last }) => isMeant && Array.from(text).every(sign => last.text.includes(sign)) && last,
  // "对了昨天收了多少", "好的谢谢"
  ({ text, isAnew, ears }) => (isAnew || ears.isChat(text)) && { text },
  // "差多少" belongs to what was set side by side.
  ({ text, last }) => BY_HOW_MUCH.test(text) && made(last, `${last.text}，${text}`),
  // "不要草莓，换成榛子那个", "改一下，是初一到初三"
  ({ text, refused, isMeant, last, ears }) => ears.isOfAnswer(text, last.text, false)
    && (refused !== undefined && partsIn(text, ears.names).length > 0 || isMeant && corrects(text, last, ears))
    && made(last, replaced(last.text.replace(refused ?? '', ''), partsIn(text, ears.names), ears.names)),
  // "再短一点", "加一句当天能送到"
  ({ text, last, ears, asks }) => ears.isOfAnswer(text, last.text, asks) && made(last, `${last.text}，${text.replaceAll(/[，,]/g, ' ')}`),
  // "那上个月呢", "不是今天，是这个月"
  half => replacing(half) ?? false,
  // "我问价格" asks something else of the same.
  ({ text, asks, isMeant, last, ears }) => !asks && isMeant && OF_ANYTHING.test(text) && made(last, `${thingsOf(last, ears)}${text}多少`),
  // "我是说健身房的年卡" names what the last question was about …
  ({ text, asks, isMeant, last }) => !asks && isMeant && sharesWords(text, last.text) && made(last, `${text}${ASKS.exec(last.text)?.[0] ?? ''}`),
  // … and "他说搬坏了柜子" tells more of it.
  ({ text, asks, last }) => !asks && made(last, `${text}，${last.text}`),
  // A reason is asked of all that was told: "这周卖了，比上周，为什么少了".
  ({ text, last, ears }) => WHY.test(text) && !ears.hasSubject(text) && { text: `${toldBy(allOf(last))}${text}` },
  // "有几个是新的"; "她买了什么" is asked of her among what was told of her.
  ({ text, said, last, ears }) => !ears.hasSubject(PERSON.test(said) ? said : text) && { text, earlier: spokenBefore(text, last, ears) },
]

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
