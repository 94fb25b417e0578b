/** Whether a line says yes or no to what is asked, under the question's own conditions: "满39元免费送" says no to who buys for thirty. */
import { openingHours } from '../../../../src/shared/opening-hours'
import type { Shop } from '../../../catalog/shops/tables'
import { DAY as DAY_LONG, dayOf } from '../../../core/town-time'
import { hoursIn } from '../../../tools/hearing/hours'
import { type Kind, measuresIn, type Miss, missed } from '../../../tools/hearing/measures'
import { read } from '../../../tools/hearing/said'
import { weekdaysOf } from '../community/terms'
import type { Line } from '../find/lines'
import { topicsIn } from '../find/meanings'
import type { Question } from '../hear/question'
import { type Visit, visitIn } from './at-the-door'
import { clock } from './shop-words'

interface Verdict {
  is?: boolean
  /** "还差9元" */
  why?: string
  /** What the line leaves open: what the third hour costs where two are free. */
  open?: string
}

const DENIES = /勿|不宜|不接受|暂不|不能|不可|谢绝|不提供|不代|不打/
const NEEDS = /需|要看|未拆|须|要(?!求)|请|只接|出示|提前|自带|自备/
const FREE = /免费|(?<!不)含|全包|满\d+元[^，。]{0,4}送|不收|不加|不另|不用|不需|由[^，]*准备|我们带|自带工具|就免|包[退赔邮]|照赔/
const COSTS = /加收|收费|费?\d+(?:\.\d+)?元/
const GRANTS = /可|能|免费|包[退赔邮]|照赔|即赔|赔两|有|支持|送|收|随|换|管够|就免/

/** Nobody knows how many came before. */
const UNSURE = /限量|卖完|售罄|时价/

const [DAY, HALF_DAY, HOURS] = [24 * 60, 12 * 60, 60]

/** How far from the bound, in everyday words. */
const misses: Record<Kind, (miss: Miss) => string> = {
  money: ({ bound, value, isBelow }) => isBelow ? `还差${bound.from - value.to}元` : '',
  time: ({ isBelow }) => isBelow ? '时间不够' : '过了时候',
  age: ({ isBelow }) => isBelow ? '年纪还小了点' : '年纪大了点',
  weight: ({ isBelow }) => isBelow ? '太轻了' : '太重了',
  people: ({ isBelow }) => isBelow ? '人少了点' : '人多了点',
  way: () => '远了点', cars: () => '停不下这么多', floors: () => '',
}

export function verdictOn(asked: Question, { text, ...told }: Line, shop: Shop, now: Date): Verdict {
  // Of goods their price and name decide nothing.
  const line = { ...told, text: told.from === 'goods' ? text.slice(text.indexOf('：') + 1) : text }
  const { reply, measures, lacks } = asked
  const lead = leadTime(asked, line, shop, now)
  if (lead) return lead
  if (isOtherSeason(asked, line)) return { why: '说不准' }
  const miss = missed(measuresIn(line.text), measures)
  const isLater = /第二天|隔夜|过夜/.test(asked.text) || asked.said.days.some(({ to }) => to < dayOf(now))
  const isMissed = miss !== undefined && miss !== 'kept' || !isThen({ ...line, text: partOf(line.text, asked) }, visitIn(asked.said, now), shop) || isLater && /当天/.test(line.text)
  const why = miss && miss !== 'kept' ? misses[miss.bound.of](miss) : undefined
  if (!reply) return { why }
  // Whether fifteen find a seat no line tells that names no number.
  if (reply.yes.endsWith('得下') && !miss) return { open: `坐不坐得下${measures.find(({ of }) => of === 'people')?.said ?? '这么多人'}` }
  if (UNSURE.test(line.text) && !DENIES.test(line.text)) return { why: '说不准' }
  if (reply.yes === '够') return miss === 'kept' ? { is: true } : miss ? { is: miss.isBelow !== (miss.bound.of === 'money'), why: miss.isBelow ? undefined : why } : {}
  if (reply.isNeed) return isMissed && FREE.test(line.text) ? { open: why && '超出的怎么收' } : { is: needed(line.text, isMissed), why }
  if (DENIES.test(line.text) && !deniesOther(asked, line.text)) return { is: isMissed }
  if (/^[包给送]$/.test(reply.yes) && /自备|自带|加\d+元/.test(line.text)) return { is: false }
  if (lacks && NEEDS.test(line.text) || isLeftOut(asked, line)) return { is: false }
  return { is: isMissed ? false : miss === 'kept' || grants(asked, line) || undefined, why }
}

/** It speaks of all that they ask, and forbids none of it. */
const grants = ({ words, topics, reply }: Question, line: Line): boolean => GRANTS.test(line.text) || ['tag', 'choice'].includes(line.from) || line.from === 'goods' && reply?.yes === '有'
  || words.length > 0 && words.every(word => line.text.includes(word))
  || topics.some(({ told, isForm, isAside }) => !isForm && !isAside && told(line))

/** "露天座不接受预订" forbids nobody to sit there. */
function deniesOther({ topics }: Question, text: string): boolean {
  const denied = topicsIn(text.slice(text.search(DENIES)), []).filter(({ isForm, isAside }) => !isForm && !isAside)
  return denied.length > 0 && !topics.some(({ said }) => denied.some(other => other.said === said))
}

const seasonIn = (text: string) => /([春夏秋冬])[天季]/.exec(text)?.[1]

/** "夏天有小龙虾" leaves open whether there is any in winter. */
function isOtherSeason({ text, words }: Question, line: Pick<Line, 'text' | 'from'>): boolean {
  const part = line.from === 'goods' ? line.text : line.text.split('，').find(part => words.some(word => part.includes(word)))
  const [then, written] = [text, part ?? ''].map(seasonIn)
  return then !== undefined && written !== undefined && then !== written
}

/** "夜里十点后加收30元" tells that nothing is added before. */
function needed(text: string, isMissed: boolean): boolean | undefined {
  // "检查费30元，修了就免": who only asks has to reckon with it.
  if (/元[^。]*就免/.test(text)) return true
  if (FREE.test(text)) return false
  return COSTS.test(text) || NEEDS.test(text) ? !isMissed : undefined
}

/** Of "早上学生多，下午三点以后不用排队" the part that tells of queues. */
const partOf = (text: string, { topics }: Question) => text.split('，').find(part => topics.some(({ told }) => told({ text: part, from: 'intro' }))) ?? text

/** "只收现金和扫码" leaves out every other way to pay. */
const isLeftOut = ({ topics, words }: Question, { text }: Line) =>
  /只|限/.test(text) && topics.some(({ said }) => words.some(word => said.test(word) && !text.includes(word)))

/** "工作日下午两点后可以包场" holds for no Saturday. */
function isThen({ text, days }: Line, visit: Visit | undefined, shop: Shop): boolean {
  if (!visit || days) return true
  const [said] = hoursIn(text).all
  // Where breakfast is sold "七点以后" is no evening.
  const early = openingHours(shop.hours ?? '')
  const hours = said && early && early.closes > early.opens && said.from > early.closes && said.from - HALF_DAY >= early.opens ? { from: said.from - HALF_DAY, to: said.to } : said
  const weekday = new Date(`${visit.day}T12:00`).getDay()
  const weekdays = weekdaysOf(read(text))
  const { minute } = visit
  return (!weekdays || weekdays.includes(weekday)) && (!hours || minute === undefined || [minute, minute + DAY].some(minute => minute >= hours.from && minute < hours.to))
}

const AHEAD = /提前|可取|就能取|送[到达]|到$/

/** Who orders now, or at the first hour that they name, has it so much later: "三点订，六点能拿到吗". */
function leadTime({ said, measures, reply }: Question, { text }: Line, { hours = '' }: Shop, now: Date): Verdict | undefined {
  const need = measuresIn(text).find(({ of, to }) => of === 'time' && to === Infinity)?.from
  if (!need || !AHEAD.test(text) || !reply || reply.isNeed || measures.some(({ of }) => of === 'time')) return undefined
  const named = [...said.sides, ...said.hours ? [said.hours] : []].map(({ at }) => at)
  const day = said.days.at(-1)?.ahead.from ?? dayOf(now)
  const ahead = Math.max(0, Math.round((Date.parse(day) - Date.parse(dayOf(now))) / DAY_LONG)) * DAY
  // "七点订，今天拿得到吗" has until closing time.
  const isOrder = named.length === 1 && /·[^ ]{0,2}[订约]/.test(said.about)
  const start = named.length > 1 || isOrder ? named[0] : now.getHours() * HOURS + now.getMinutes()
  const closes = openingHours(hours)?.closes ?? DAY
  const target = isOrder ? closes : named.length ? ahead + named.at(-1)! : ahead || /马上|立刻/.test(said.about) ? ahead + start : undefined
  if (target === undefined) return undefined
  const ready = start + need
  if (target < ready) return { is: false, why: need < DAY && ready < closes ? `最早${clock(ready)}` : `要提前${need < DAY ? `${need / HOURS}小时` : `${need / DAY}天`}` }
  return { is: true }
}
