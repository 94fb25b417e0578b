/**
 * What a sentence says besides its wish, read once and the same for everybody: days, hours, how much, how many, without what, and what kind of answer is wanted.
 * Whoever answers gets this record. In what is left of the sentence no time stands any more, so nobody reads one alone.
 */
import { DAY, dayAfter, dayOf } from '../../core/town-time'
import { type Hours, hoursIn } from './hours'
import { type Limit, limitsIn } from './limits'
import { NUMBER, numberOf } from './numbers'
import { daysIn, type Period, TAKEN } from './period'

export interface Said {
  /** The sentence without its days, hours and exceptions: what it is about. */
  about: string
  /** The days that it names, in their order. */
  days: Period[]
  /** All that there ever was. */
  isEver: boolean
  /** "现在", "到现在" */
  isNow: boolean
  hours?: Hours
  /** Those that they set beside each other: "中午还是晚上". */
  sides: Hours[]
  /** The days of the week that count alone: "上个月的周末". */
  weekdays?: { name: string; days: number[] }
  /** Those that they set beside each other among longer days: "这个月周六和周日". */
  weekdaySides: { name: string; days: number[] }[]
  /** "超过五百", "三次以上"; the first of all that are named. */
  limit?: Limit
  limits: Limit[]
  /** "前三名" */
  most?: number
  /** "四点五分以上" */
  score?: number
  /** What they want none of, in their words: "除了奶茶", "不要烧烤". */
  without?: string
  counts: 'money' | 'sales' | 'people' | 'pieces'
  wants: Wants
}

/** What kind of answer they want. */
interface Wants {
  /** "有没有人办卡"; "多不多" wants a number. */
  yesNo: boolean
  /** Who, not how many. */
  names: boolean
  /** How many people, not how many things. */
  people: boolean
  /** Who or what has most of it, or least. */
  best?: 'most' | 'least'
  share: boolean
  why: boolean
  /** What there usually is. */
  usual: boolean
  /** One beside another. */
  comparison: boolean
  /** By how much: "多几杯", "差多少". */
  difference: boolean
  /** What it makes together. */
  sum: boolean
  last: boolean
  /** Which way they think that it went: "下降了吗" expects less. */
  expects?: 'more' | 'less'
}

/** "四星以上的火锅" */
export const STARS = /([1-5一二三四五])颗?[星分](?:级)?以上的?/

/** What tells where the words end that are left out: "除了周杰谁最多". */
const THEN = `(?=的?[，, ${TAKEN}]|还[有约订买去点要能]|谁|收|花|消费|哪|别的|其[他它]|最|卖|一共|总共|都|什么|$)`
const EXCEPT = new RegExp([
  `(?:除[了开掉去]|(?<![算含包])不(?:算|含|包括)|[抛刨][开去])([^ ，,。${TAKEN}]{1,8}?)(?:以外的?|之外的?|外(?!卖)|${THEN})`,
  `([^ ，,。的${TAKEN}]{1,6})以外的?`,
  // "小丸子不算", "搬家那次除外", "五星的不用管"
  `([^ ，,。的${TAKEN}]{1,8}?)(?:的|[那这][个家次笔回])?(?:不算|不计|别算|除外|(?:不用|不|别)[管看理])(?:在内|进去)?(?=[ ，,。了啊呀吧]|$)`,
].join('|'))
const DISLIKES = /(?:(?<![要想能去吃喝买看])不(?:(?:想|要|能|爱|喜欢)?(?:再)?[吃喝去]|想|要)|(?<![分特个])别(?=[吃喝去推]))(?:推荐)?([^ ，,。的了吗么不]{1,6})/

const COUNT = '(?:几|多少|好多|几多)'
const counted: [what: Said['counts'], said: RegExp][] = [
  ['pieces', new RegExp(`${COUNT}(?:大|小)?[杯份碗件瓶盒袋斤支束条双串笼]`)], ['sales', new RegExp(`${COUNT}张?[笔单]|单子?(?:量|数|多|少|变)|笔数|多少(?:次|交易|订单)|几次`)],
  ['people', new RegExp(`${COUNT}多?个?位?(?:人|客|顾客)|(?:客人|顾客|来的?人|客流|人(?=[最多少]))(?:数|量|都|比|是|最|变|多|少)|来得?最[多少]`)],
]

const MOST = new RegExp(`前(${NUMBER})|(${NUMBER})[名位个样款种单笔](?!月|星期|礼拜)`)

const WHETHER = /(?:(?<!什)[吗么没不]|没有|不是|没得)[啊呀呢的]*$|有没|是不是|(.)[不没]\1|[对是]吧$/
const HOW_MANY = /怎么|为什么|多少|(?<!前)几[个位张笔单天]|[多高快]不?[多高快]?[吗么不]?$/
const END = /[\s?？。！!，,]+$/

const UP = /[涨增升]|进步|好转|起色|[更越变]好|强|[多好高]/
const DOWN = /[跌降]|[下变]?滑|下坡|退步|不如|[少低差淡坏]|没.{0,4}好/

function expectedIn(text: string): Wants['expects'] {
  const [up, down] = [UP.test(text.replace(/好像|不[多好]|没.{0,4}好|多少/g, '')), DOWN.test(text.replace(/多少|有没有/g, ''))]
  const isAsked = WHETHER.test(text.replace(END, '')) && !/怎么|为什么|多少|还是/.test(text)
  return !isAsked || up === down ? undefined : up ? 'more' : 'less'
}

const wantsOf = (text: string): Wants => ({
  // "收到一千块没有，卖卡的也算" asks in its first clause.
  yesNo: text.replace(END, '').split(/[，,]/).some(clause => WHETHER.test(clause)) && !HOW_MANY.test(text.replace(END, '')),
  names: /谁|哪个(?!月|时|点|星期|礼拜)|哪[些几]?(?:个|位)?(?:人|客|会员|顾客|熟)|哪[几些]?位|哪[几些]个|名单|名字|叫(?:什么|啥)|[有是]哪些|列一?[下个]|拉个/.test(text),
  people: /几个?(?:新|老|熟|回头)?(?:客|人|会员|顾客)|几位|多少(?:个|位)?(?:人|客|会员|顾客)|人数/.test(text),
  best: /最(?:[差低少小冷惨淡]|没)/.test(text) ? 'least' : /最(?!近|后|早|晚|新|先)/.test(text) ? 'most' : undefined,
  share: /率|比例|占|几成|百分之/.test(text),
  why: /为[什啥何么]|[多少高低差]在哪|怎么(?!样|办|看|卖|弄)|咋(?!样|办)|原因|怎么回事|出了什么事/.test(text),
  usual: /一般|平时|通常|平均|往常|平常|往日/.test(text),
  comparison: /(?<!占)比(?!例|赛|较好)|相差|不如/.test(text),
  difference: /[多少高低贵][^，,。多少几]{0,3}(?:多少|几(?![点号月]))|差(?:了|别)?(?:多少|几)|相差/.test(text),
  sum: /加起来|[加算合]在?一起|一共|总共|合计|总计|拢共|统共|合起来|加拢|少收|损失/.test(text),
  last: /最后|(?:最近|最新|上)一[个笔单位张次回](?!月|星期|礼拜|周)|刚才|刚刚/.test(text),
  expects: expectedIn(text),
})

const WEEK = 7
const lengthOf = ({ from, to }: { from: string; to: string }) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1
const WEEK_DAYS = [0, 1, 2, 3, 4, 5, 6]
const WORKDAYS = { name: '工作日', days: [1, 2, 3, 4, 5] }

/** "这个月不算今天": what is left out at the end of a span shortens it. */
function cut(span: Period, { name, from, to }: Pick<Period, 'name' | 'from' | 'to'>): Period {
  if (to < span.from || from > span.to) return span
  if (from > span.from && to >= span.to) return { ...span, name: `${span.name}（不算${name}）`, to: dayAfter(from, -1) }
  return from <= span.from && to < span.to ? { ...span, name: `${span.name}（不算${name}）`, from: dayAfter(to, 1) } : span
}

/** A day of the week beside a longer time chooses among its days. */
function weekdaysAmong({ days, refused }: Pick<ReturnType<typeof daysIn>, 'days' | 'refused'>, text: string): Pick<Said, 'days' | 'weekdays'> {
  const leftOut = refused.find(({ weekdays }) => weekdays)
  const others = refused.filter(({ weekdays }) => !weekdays)
  if (others.length) return weekdaysAmong({ days: days.map(span => others.reduce(cut, span)), refused: [] }, text)
  if (leftOut) return { days, weekdays: { name: `除${leftOut.name.replace(/[上这]个/, '')}外`, days: WEEK_DAYS.filter(day => !leftOut.weekdays!.includes(day)) } }
  const isLong = ({ from, to, ahead }: Period) => lengthOf({ from, to: ahead.from === from ? ahead.to : to }) >= WEEK
  const some = days.find(({ weekdays }) => weekdays)
  const isWork = /工作日/.test(text) && !some
  // "周一到周五平均一天多少" asks of all of them.
  if (!days.some(isLong) && !isWork && !(some && some.weekdays!.length > 2 && /平均|一般|平时|通常/.test(text))) return { days }
  if (isWork) return { days: days.filter(isLong), weekdays: WORKDAYS }
  return some ? { days: days.filter(one => one !== some), weekdays: { name: some.name.replace(/[上这]个/, ''), days: some.weekdays! } } : { days }
}

/** What is said here, in the words that everybody has. None gets longer or shorter: all that is read keeps its place. */
const local: [form: RegExp, usual: string][] = [
  [/[冇没莫]得/g, '没有'], [/冇/g, '没'], [/几多|好多(?=[钱杯份张个笔单人次位天元块]|$)/g, '多少'], [/么[事子]|啥子/g, '什么'], [/莫(?=[算要把])/g, '别'], [/里头/g, '里面'], [/前头/g, '前面'],
]
const inUsualWords = (text: string) => local.reduce((told, [form, usual]) => told.replace(form, usual), text)

/** "这个月礼拜六一天卖多少，跟礼拜天比呢", "周末比平时多多少" */
function sidesAmong(days: Period[], text: string): Said['weekdaySides'] {
  const some = days.filter(({ weekdays }) => weekdays)
  if (some.length === 1 && some[0].weekdays!.length === 2 && /(?:比|还是|和|跟).*(?:平时|平常|工作日|上班)|(?:平时|平常|工作日|上班).*(?:比|还是|和|跟)/.test(text)) return [{ name: '周末', days: some[0].weekdays! }, { name: '平时', days: WORKDAYS.days }]
  return some.length > 1 && days.some(one => !one.weekdays && lengthOf(one) > WEEK) ? some.map(({ name, weekdays }) => ({ name, days: weekdays! })) : []
}

const HIDDEN = '＊'

/** `names` are of things that stand in it: "圣诞红包" names no day, and "夜宵拼盘" no hour. */
export function read(words: string, today = dayOf(), names: string[] = []): Said {
  const sentence = inUsualWords(words)
  const nameless = names.reduce((rest, name) => rest.replaceAll(name, HIDDEN.repeat(name.length)), sentence)
  const { rest: dayless, ...named } = daysIn(nameless, today)
  const { all: hours, rest: hourless, score } = hoursIn(nameless)
  const timed = weekdaysAmong(named, sentence)
  const timeless = Array.from({ length: dayless.length }, (_, at) => hourless[at] === TAKEN ? TAKEN : dayless[at] === HIDDEN ? sentence[at] : dayless[at]).join('').replace(timed.weekdays === WORKDAYS ? '工作日' : TAKEN, TAKEN.repeat(timed.weekdays === WORKDAYS ? 3 : 1))
  const except = EXCEPT.exec(timeless)
  const limits = limitsIn(timeless)
  const stars = STARS.exec(timeless)?.[1]
  return {
    about: except ? timeless.replace(except[0], TAKEN.repeat(except[0].length)) : timeless,
    ...timed, weekdaySides: sidesAmong(named.days, sentence),
    isEver: /一共|总共|所有|累计|以来|开业到|至今|总的|历史|从来|纪录/.test(sentence),
    isNow: /现在|目前|刚才|这会儿/.test(sentence),
    hours: hours.length === 1 ? hours[0] : undefined, sides: hours.length > 1 ? hours : [], score: score ?? (stars ? numberOf(stars) : undefined), limit: limits.at(0), limits, most: numberOf(MOST.exec(timeless)?.slice(1).find(Boolean) ?? '零') || undefined,
    without: except?.slice(1).find(Boolean) ?? DISLIKES.exec(timeless)?.[1],
    counts: counted.find(([, said]) => said.test(timeless))?.[0] ?? 'money', wants: wantsOf(sentence),
  }
}
