/** Whether a line says yes or no to what is asked, under the question's own conditions: "满39元免费送" says no to who buys for thirty. */
import { dayOf } from '../../../core/town-time'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import type { Line } from '../find/lines'
import { isSubject } from '../find/meanings'
import { isAsking, type Question } from '../hear/question'
import { isFestive, visitIn } from './at-the-door'
import { holdsThen, saysYes } from './written'

const AHEAD = /提前|可取|就能取|送[到达]|到$/
/** Nobody knows how many came before. */
const UNSURE = /限量|卖完|售罄|时价/

const DAY = 24 * 60

/** "能", "不要钱": as one answers just that question. Nothing where the line decides nothing. */
export function verdictOn(asked: Question, line: Line, now: Date): string {
  const is = asked.reply && holdsFor(asked, line, now)
  return is === undefined ? '' : is ? asked.reply!.yes : asked.reply!.no
}

function holdsFor(asked: Question, { text: whole, ...told }: Line, now: Date): boolean | undefined {
  // Of goods their price and name decide nothing.
  const line = { ...told, text: told.from === 'goods' ? whole.slice(whole.indexOf('：') + 1) : whole }
  const { text } = line
  const { measures } = asked
  const { isNeed } = asked.reply!
  // Who has to order ahead, or to spend so much, sees for themselves whether that is met.
  const isOpen = measuresIn(text).some(bound => bound.to === Infinity && (bound.of === 'money' || bound.of === 'time' && AHEAD.test(text)) && !measures.some(({ of }) => of === bound.of))
  if (!isNeed && (isOpen || UNSURE.test(text))) return undefined
  const miss = missed(measuresIn(text), measures)
  const part = partOn(text, asked)
  const isMissed = miss !== undefined && miss !== 'kept' || !isThen(asked, line, part, now)
  const says = saysYes(part, isNeed)
  // Two hours are free: what the third costs stands nowhere.
  if (isNeed) return isMissed ? says === false ? undefined : false : says
  // "洗衣机：不转" says what they mend, and "不伤锁" that nothing breaks.
  const isOfIt = line.from !== 'goods' || asked.topics.some(topic => isSubject(topic) && topic.told({ text: part, from: 'goods' }))
  // "有没有不辣的" is granted by what denies.
  if (says === false && line.from !== 'choice' && isOfIt && !WITHOUT.test(asked.text)) return isMissed
  if (isMissed || isLeftOut(asked, part) || asked.lacks && saysYes(text, true)) return false
  return miss === 'kept' || says || speaksOfIt(asked, { ...line, text: whole }) || undefined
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
