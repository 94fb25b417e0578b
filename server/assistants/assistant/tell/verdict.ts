/** Whether a line says yes or no to what is asked, under the question's own conditions: "满39元免费送" says no to who buys for thirty. */
import { openingHours } from '../../../../src/shared/opening-hours'
import type { Shop } from '../../../catalog/shops/tables'
import { DAY as DAY_LONG, dayOf } from '../../../core/town-time'
import { type Kind, measuresIn, type Miss, missed } from '../../../tools/hearing/measures'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import type { Line } from '../find/lines'
import { isSubject } from '../find/meanings'
import { isAsking, type Question } from '../hear/question'
import { isFestive, visitIn } from './at-the-door'
import { clock } from './shop-words'
import { holdsThen, saysYes } from './written'

interface Verdict {
  is?: boolean
  /** "还差9元" */
  why?: string
  /** What the line leaves open: what the third hour costs where two are free. */
  open?: string
}

/** Nobody knows how many came before. */
const UNSURE = /限量|卖完|售罄|时价/

const [DAY, HOURS] = [24 * 60, 60]

/** How far from the bound, in everyday words. */
const misses: Record<Kind, (miss: Miss) => string> = {
  money: ({ bound, value, isBelow }) => isBelow ? `还差${bound.from - value.to}元` : '',
  time: ({ isBelow }) => isBelow ? '时间不够' : '过了时候',
  age: ({ isBelow }) => isBelow ? '年纪还小了点' : '年纪大了点',
  weight: ({ isBelow }) => isBelow ? '太轻了' : '太重了',
  people: ({ isBelow }) => isBelow ? '人少了点' : '人多了点',
  way: () => '远了点', cars: () => '停不下这么多', floors: () => '',
}

export function verdictOn(asked: Question, { text: whole, ...told }: Line, { hours = '' }: Partial<Pick<Shop, 'hours'>>, now: Date): Verdict {
  // Of goods their price and name decide nothing.
  const line = { ...told, text: told.from === 'goods' ? whole.slice(whole.indexOf('：') + 1) : whole }
  const { text } = line
  const { reply, measures } = asked
  const lead = leadTime(asked, line, hours, now)
  if (lead) return lead
  if (isOtherSeason(asked, line)) return { why: '说不准' }
  const miss = missed(measuresIn(text), measures)
  const why = miss && miss !== 'kept' ? misses[miss.bound.of](miss) : undefined
  if (!reply) return { why }
  if (reply.yes === '够') return enough(miss, why)
  if (UNSURE.test(text) && saysYes(text) !== false) return { why: '说不准' }
  const part = partOn(text, asked)
  const isMissed = why !== undefined || !isThen(asked, line, part, now)
  const says = saysYes(part, reply.isNeed)
  if (reply.isNeed) return isMissed && says === false ? { open: why && '超出的怎么收' } : { is: isMissed ? false : says, why }
  // "有没有不辣的" is granted by what denies.
  if (says === false && line.from !== 'choice' && !WITHOUT.test(asked.text) && !deniesOther(asked, part)) return { is: isMissed }
  if (isMissed || isLeftOut(asked, part) || asked.lacks && saysYes(text, true)) return { is: false, why }
  return { is: miss === 'kept' || says || speaksOfIt(asked, { ...line, text: whole }) || undefined }
}

function enough(miss: Miss | 'kept' | undefined, why?: string): Verdict {
  if (!miss || miss === 'kept') return { is: miss && true }
  return { is: miss.isBelow !== (miss.bound.of === 'money'), why: miss.isBelow ? undefined : why }
}

/** It tells of just what they ask for, and not of what they only state: "我对牛奶过敏，有没有能喝的". */
function speaksOfIt({ words, reply, topics, text: said }: Question, { from, text }: Line): boolean {
  if (['tag', 'choice'].includes(from) || from === 'goods' && reply?.yes === '有') return true
  const asked = said.split(' ').findLast(isAsking) ?? said
  return words.length > 0 && words.every(word => text.includes(word))
    || topics.filter(isSubject).some(({ said, told }) => said.test(asked) && told({ text, from }))
}

/** They ask for a lack themselves: "不办卡行不行", "不甜的"; "能不能" doesn't. */
const WITHOUT = /(?:^| )不[^ ]|([^ ])不(?!\1|[ 吗]|$)/

/** "露天座不接受预订" forbids nobody to sit there. */
function deniesOther({ topics, text }: Question, part: string): boolean {
  const denied = part.slice(part.search(/[不没无勿别]/))
  const isOfIt = topics.filter(isSubject).some(({ told }) => told({ text: denied, from: 'intro' }))
  const things = wordsIn(denied).filter(word => word.length > 1 && isNoun(word))
  return !isOfIt && things.length > 0 && !things.some(thing => text.includes(thing))
}

const seasonIn = (text: string) => /([春夏秋冬])[天季]/.exec(text)?.[1]

/** "夏天有小龙虾" leaves open whether there is any in winter. */
function isOtherSeason(asked: Question, { text }: Pick<Line, 'text'>): boolean {
  const [then, written] = [asked.text, partOn(text, asked)].map(seasonIn)
  return then !== undefined && written !== undefined && then !== written
}

/** Of "早上学生多，下午三点以后不用排队" the part that tells of queues: the one with most of what they ask. */
function partOn(text: string, { topics, words }: Question): string {
  const weigh = (part: string) => topics.filter(({ told }) => told({ text: part, from: 'intro' })).length + words.filter(word => part.includes(word)).length
  const [best] = text.split('，').map(part => ({ part, weight: weigh(part) })).sort((a, b) => b.weight - a.weight)
  return best.weight ? best.part : text
}

/** "只收现金和扫码" leaves out every other way to pay. */
const isLeftOut = ({ topics, words }: Question, part: string) =>
  /只|(?<!不)限/.test(part) && topics.some(({ said }) => words.some(word => said.test(word) && !part.includes(word)))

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

const AHEAD = /提前|可取|就能取|送[到达]|到$/

/** Who orders now, or at the first hour that they name, has it so much later: "三点订，六点能拿到吗". */
function leadTime({ said, measures, reply }: Question, { text }: Line, hours: string | null, now: Date): Verdict | undefined {
  const need = measuresIn(text).find(({ of, to }) => of === 'time' && to === Infinity)?.from
  if (!need || !AHEAD.test(text) || !reply || reply.isNeed || measures.some(({ of }) => of === 'time')) return undefined
  const named = [...said.sides, ...said.hours ? [said.hours] : []].map(({ at }) => at)
  const day = said.days.at(-1)?.ahead.from ?? dayOf(now)
  const ahead = Math.max(0, Math.round((Date.parse(day) - Date.parse(dayOf(now))) / DAY_LONG)) * DAY
  // "七点订，今天拿得到吗" has until closing time.
  const isOrder = named.length === 1 && /·[^ ]{0,2}[订约]/.test(said.about)
  const start = named.length > 1 || isOrder ? named[0] : now.getHours() * HOURS + now.getMinutes()
  const closes = openingHours(hours ?? '')?.closes ?? DAY
  const wantedAt = () => {
    if (isOrder) return closes
    if (named.length) return ahead + named.at(-1)!
    return ahead || /马上|立刻/.test(said.about) ? ahead + start : undefined
  }
  const target = wantedAt()
  if (target === undefined) return undefined
  const ready = start + need
  const span = need < DAY ? `${need / HOURS}小时` : `${need / DAY}天`
  if (target < ready) return { is: false, why: need < DAY && ready < closes ? `最早${clock(ready)}` : `要提前${span}` }
  return { is: true }
}
