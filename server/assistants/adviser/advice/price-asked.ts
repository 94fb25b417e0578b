/** What a question about prices names, read once: things, sums and pieces, each by what stands beside it. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'
import { inDigits } from '../sums'
import { isThing } from '../writing/thing'

/** In yuan. */
export interface PriceAsked {
  /** "从168", "现在60", "一台80". */
  now?: number
  /** "涨到188", "改成17". */
  wanted?: number
  /** "涨两块", "便宜十块". */
  up?: number
  down?: number
  /** "不低于40" */
  least?: number
  most?: number
  /** "进价6块" */
  cost?: number
  /** "隔壁卖12" */
  theirs?: number
  /** "涨价20%", "便宜一成", below zero. */
  percent?: number
  /** "68还是88", the lower first. */
  choice?: [low: number, high: number]
  /** "两瓶装", "咖啡加蛋糕": what would be sold together, and how much of each. */
  bundle: Bundled[]
  /** Who is to keep the old price: "老客不涨". */
  spared?: string
}
interface Bundled { name: string; pieces: number; /** None where neither they nor the shop's records tell it. */ each?: number }

type Role = 'plain' | 'now' | 'wanted' | 'up' | 'down' | 'least' | 'most' | 'cost'
/** What stands before a sum tells what it is. */
const roles: [before: RegExp, role: Role][] = [
  [/(?:进价|进货价?|收进来|本钱|成本|料钱)\D{0,4}$/, 'cost'], [/(?:不低于|不少于|起码|至少|最低)\D{0,2}$/, 'least'], [/(?:不超过|不高于|最多|顶多)\D{0,2}$/, 'most'], [/(?:[到成至定改]|改卖)$/, 'wanted'],
  [/(?:涨|贵|加|提|多收)[个价了]?$/, 'up'], [/(?:降|便宜|减|少收?|让)[个价了]?$/, 'down'], [/(?:从|现在|原来|原价|本来|以前|平时|标价|一直)\D{0,3}$|··$/, 'now'],
]

const SUM = /^(?:[元块]|毛)/
/** "500克", "六寸" and "第二" are no sums, and no pieces. */
const SIZE = /^(?:克|g|寸|升|毫升|ml|小时|分钟|岁|年|个?月|天|号|点|折|成|次|公里|人|下|样|起|定|直|些|边|分|般|共|周|等|半)/i
const UNIT = '(?:[瓶台杯份件盒袋支束只包张节堂斤箱碗串条桶套]|个(?!人|月|小时)|次(?=卡))'
const PIECES = new RegExp(`(${NUMBER})${UNIT}(?:(?!一起|打包|多少)([\\p{Script=Han}]{2,4}))?`, 'u')
const COUNTS = new RegExp(`^${UNIT}`)

/** Each sum that is named, under what it is. */
function sumsIn(said: string): Partial<Record<Role, number>> {
  const found: Partial<Record<Role, number>> = {}
  for (const { 0: number, index } of said.matchAll(new RegExp(NUMBER, 'g'))) {
    const [before, after] = [said.slice(0, index), said.slice(index + number.length)]
    const role = roles.find(([said]) => said.test(before))?.[1]
    const isSum = SUM.test(after) || !SIZE.test(after) && !COUNTS.test(after) && (/\d/.test(number) || role !== undefined)
    if (isSum) found[role ?? 'plain'] ??= numberOf(number) / (after.startsWith('毛') ? 10 : 1)
  }
  return { ...found, now: found.now ?? found.plain }
}

const CHOICE = new RegExp(`(${NUMBER})[元块]?[，, ]?还是(?:[卖定收])?(${NUMBER})(?![个位天月号点])`)

const TOGETHER = /套餐|次卡|一起|打包|搭|组合|[两三四五六七八九十\d][^，,\d]?装|一套|礼盒/
/** Things stand between these. */
const BETWEEN = /[，,、 ]|和|跟|与|配|加(?!\d|价|[一两二三四五六七八九十]+[元块])|一起/

/** "咖啡加蛋糕" are two things; "蜂蜜58，两瓶装" is one, twice. */
function bundleIn(asked: Question): Bundled[] {
  if (!TOGETHER.test(asked.words)) return []
  return inDigits(asked.words).split(BETWEEN).reduce<Bundled[]>((all, part) => {
    const product = asked.instead(part).goods?.rows.toSorted((a, b) => b.sales - a.sales)[0]
    const [, count = '一', other] = PIECES.exec(part.replace(product?.name ?? '', '')) ?? []
    const pieces = numberOf(count)
    if (product && all.every(({ name }) => name !== product.name)) return [...all, { name: product.name, pieces, each: sumsIn(part).now ?? product.price / 100 }]
    if (other && isThing(other)) return [...all, { name: other, pieces }]
    const last = all.at(-1)
    return last && pieces > 1 ? [...all.slice(0, -1), { ...last, pieces }] : all
  }, [])
}

const SPARED = /((?:老|熟|常)(?:客户|客人|顾客|客|会员|主顾)|会员)[^，,]{0,3}(?:不[涨变动加]|原价|老价|照旧)/

export const OTHERS = /隔壁|别[人个家]|人家|同行|对[面门]|他家|网上/
const PERCENT = new RegExp(`([涨加提贵]|降|便宜|减|少)[价个了收]*(${NUMBER})(%|成|个点)`)

function percentIn(said: string): number | undefined {
  const [, way, share, unit] = PERCENT.exec(said) ?? []
  const part = share && numberOf(share) * (unit === '成' ? 10 : 1)
  return part ? part * (/[涨加提贵]/.test(way) ? 1 : -1) : undefined
}

export function priceAsked(asked: Question): PriceAsked {
  const said = inDigits(asked.said.about)
  const [low, high] = CHOICE.exec(said)?.slice(1).map(numberOf).sort((a, b) => a - b) ?? []
  // "隔壁卖12，我卖15" tells two prices of the same thing.
  const clauses = said.split(/[，,。 ]|(?=我)/)
  const [theirs, own] = [true, false].map(isTheirs => clauses.filter(clause => OTHERS.test(clause) === isTheirs).join('，'))
  return {
    ...sumsIn(own), theirs: sumsIn(theirs).now, percent: percentIn(said), choice: high > low ? [low, high] : undefined, bundle: bundleIn(asked), spared: SPARED.exec(asked.words)?.[1],
  }
}
