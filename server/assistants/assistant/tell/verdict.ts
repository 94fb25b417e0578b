/** Whether a line says yes or no to what is asked, under the question's own conditions: "满39元免费送" says no to who buys for thirty. */
import { dayOf } from '../../../core/town-time'
import { type Kind, measuresIn, type Miss, missed } from '../../../tools/hearing/measures'
import type { Line } from '../find/lines'
import { isSubject } from '../find/meanings'
import { isAsking, type Question } from '../hear/question'
import { isFestive, visitIn } from './at-the-door'
import { holdsThen, saysYes } from './written'

interface Verdict {
  is?: boolean
  /** "还差9元" */
  why?: string
}

const AHEAD = /提前|可取|就能取|送[到达]|到$/
/** Nobody knows how many came before. */
const UNSURE = /限量|卖完|售罄|时价/

const DAY = 24 * 60

/** How far from the bound, in everyday words. */
const misses: Record<Kind, (miss: Miss) => string> = {
  money: ({ bound, value, isBelow }) => isBelow ? `还差${bound.from - value.to}元` : '',
  time: ({ isBelow }) => isBelow ? '时间不够' : '过了时候',
  age: ({ isBelow }) => isBelow ? '年纪还小了点' : '年纪大了点',
  weight: ({ isBelow }) => isBelow ? '太轻了' : '太重了',
  people: ({ isBelow }) => isBelow ? '人少了点' : '人多了点',
  way: () => '远了点', cars: () => '停不下这么多', floors: () => '',
}

export function verdictOn(asked: Question, { text: whole, ...told }: Line, now: Date): Verdict {
  // Of goods their price and name decide nothing.
  const line = { ...told, text: told.from === 'goods' ? whole.slice(whole.indexOf('：') + 1) : whole }
  const { text } = line
  const { reply, measures } = asked
  // Who has to order ahead, or to spend so much, sees for themselves whether that is met.
  const isOpen = measuresIn(text).some(bound => bound.to === Infinity && (bound.of === 'money' || bound.of === 'time' && AHEAD.test(text)) && !measures.some(({ of }) => of === bound.of))
  if (reply && !reply.isNeed && isOpen) return {}
  const miss = missed(measuresIn(text), measures)
  const why = miss && miss !== 'kept' ? misses[miss.bound.of](miss) : undefined
  if (!reply) return { why }
  if (UNSURE.test(text) && saysYes(text) !== false) return { why: '说不准' }
  const part = partOn(text, asked)
  const isMissed = why !== undefined || !isThen(asked, line, part, now)
  const says = saysYes(part, reply.isNeed)
  // Two hours are free: what the third costs stands nowhere.
  if (reply.isNeed) return isMissed && says === false ? {} : { is: isMissed ? false : says, why }
  // "有没有不辣的" is granted by what denies.
  // "洗衣机：不转" says what they mend, and "不伤锁" that nothing breaks.
  const isOfIt = line.from !== 'goods' || asked.topics.some(topic => isSubject(topic) && topic.told({ text: part, from: 'goods' }))
  if (says === false && line.from !== 'choice' && isOfIt && !WITHOUT.test(asked.text)) return { is: isMissed }
  if (isMissed || isLeftOut(asked, part) || asked.lacks && saysYes(text, true)) return { is: false, why }
  return { is: miss === 'kept' || says || speaksOfIt(asked, { ...line, text: whole }) || undefined }
}

/** It tells of just what they ask for, and not of what they only state: "我对牛奶过敏，有没有能喝的". */
function speaksOfIt({ words, reply, topics, text: said }: Question, { from, text }: Line): boolean {
  if (['tag', 'choice'].includes(from) || from === 'goods' && reply?.yes === '有' && words.some(word => text.includes(word))) return true
  const asked = said.split(' ').findLast(isAsking) ?? said
  return words.length > 0 && words.every(word => text.includes(word))
    || topics.filter(isSubject).some(({ said, told }) => said.test(asked) && told({ text, from }))
}

/** They ask for a lack themselves: "不办卡行不行", "不甜的"; "能不能" doesn't. */
const WITHOUT = /(?:^| )不[^ ]|([^ ])不(?!\1|[ 吗]|$)/

/** Of "早上学生多，下午三点以后不用排队" the part that tells of queues: the one with most of what they ask. */
function partOn(text: string, { topics, words }: Question): string {
  const weigh = (part: string) => topics.filter(({ told }) => told({ text: part, from: 'intro' })).length + words.filter(word => part.includes(word)).length
  const [best] = text.split('，').map(part => ({ part, weight: weigh(part) })).sort((a, b) => b.weight - a.weight)
  return best.weight ? best.part : text
}

/** "只收现金和扫码" leaves out every other way to pay. */
const isLeftOut = ({ topics, words }: Question, part: string) =>
  /只[收接做限]|(?<!不)限/.test(part) && topics.some(({ said }) => words.some(word => said.test(word) && !part.includes(word)))

/** "工作日下午两点后可以包场" holds for no Saturday, "逢年过节要提前订" on few days, and "当天吃完" for no second one. */
function isThen({ text, said, measures }: Question, line: Pick<Line, 'text' | 'days'>, part: string, now: Date): boolean {
  const visit = visitIn(said, now)
  const isLater = /第二天|隔夜|过夜/.test(text) || said.days.some(({ to }) => to < dayOf(now)) || measures.some(({ of, to }) => of === 'time' && to > DAY)
  if (isLater && /当天/.test(line.text) || isFestive(part) && !isFestive(text)) return false
  // Whether it is open then the door tells.
  if (!visit || line.days || /收摊|[开关]门|打烊/.test(part)) return true
  const { day, minute, name } = visit
  const hours = minute === undefined ? undefined : { name, at: minute, from: minute, to: minute + 1 }
  return holdsThen(part, { days: [], weekdays: { name, days: [new Date(`${day}T12:00`).getDay()] }, hours }) !== false
}
