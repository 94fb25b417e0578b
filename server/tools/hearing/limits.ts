/** How much or how many it may be: "超过五百", "三次以上", "二十到三十块的". */
import { NUMBER, numberOf } from './numbers'
import { TAKEN } from './period'

export interface Limit {
  number: number
  isBelow: boolean
  /** "二十以下": twenty is enough, "不到二十" isn't. */
  isIncluded: boolean
  /** How often, not how much. */
  isTimes: boolean
  /** "二十到三十块的" */
  upTo?: number
  /** What is counted: 元, 杯, 张. */
  unit?: string
  /** Where it stands in the sentence. */
  at: number
  end: number
}

const ABOVE = new RegExp(`(?:超过?|[过破]了?|满|大于|高于|多于|不止|上(?!一)|够|[挣赚卖]?到了?)(?!一[笔个单张份杯条次])(${NUMBER})(?![\\d十百千万零天个月年周点位人号手]|[元块]?减)([次回趟])?|(${NUMBER})([次回趟])?[元块份杯张位个笔单条天]?(?:钱)?以上`)
const BELOW = new RegExp(`(?<![够到超满足])(?:不到|不超过|不满|不够|便宜过|没[过到破]|低于|少于|不足|只[剩有]了?|连(?=.{1,6}都?没))(${NUMBER})(?![天个月年周点位人号])([次回趟])?|(${NUMBER})([次回趟])?[元块份杯张位个笔单条天]?(?:钱)?(?:以[下内]|或者?更少)`)

const RANGE = new RegExp(`(${NUMBER})[元块]?(?:钱)?[到至](${NUMBER})(?:[元块]|之间|的(?!时候)|(?=[ ，,]|$))`)

/** "只剩一两次的": two digits side by side are from one to the other. */
const ABOUT = /(?<![十百千万\d])([一二两三四五六七八])([二两三四五六七八九])([次回杯份张个位笔])(?=的)/

/** What stands behind a number, or in it. */
const unitIn = (text: string) => /[元块份杯张位个笔单条天]/.exec(text)?.[0].replace('块', '元')

function limitIn(text: string): Limit | undefined {
  const range = RANGE.exec(text)
  if (range) return { number: numberOf(range[1]), upTo: numberOf(range[2]), isBelow: false, isIncluded: true, isTimes: false, unit: '元', at: range.index, end: range.index + range[0].length }
  const about = ABOUT.exec(text)
  if (about) return { number: numberOf(about[1]), upTo: numberOf(about[2]), isBelow: false, isIncluded: true, isTimes: false, unit: about[3], at: about.index, end: about.index + about[0].length }
  const below = BELOW.exec(text)
  const found = below ?? ABOVE.exec(text)
  if (!found) return undefined
  const [said, before, often, after, oftenAfter] = found
  const [number, isTimes] = [numberOf(before ?? after), Boolean(often ?? oftenAfter)]
  const [more] = /^[元块份杯张位个笔单条天]?钱?以[上下内]|/.exec(text.slice(found.index + said.length))!
  const whole = said + more
  const unit = unitIn(whole) ?? unitIn(text.slice(found.index + whole.length).slice(0, 1))
  // Who came once came no more than that.
  return isTimes && number < 2 && !below ? undefined : { number, isBelow: Boolean(below), isIncluded: /以[上下内]|更少|不超过|只|(?<!不)[满够到]/.test(whole), isTimes, unit, at: found.index, end: found.index + whole.length }
}

/** All that are named: "花了五百以上、来过十次以上". */
export function limitsIn(text: string): Limit[] {
  const first = limitIn(text)
  return first ? [first, ...limitsIn(text.slice(0, first.at) + TAKEN.repeat(first.end - first.at) + text.slice(first.end))] : []
}
