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

const UNIT = '[元块份杯张位个笔单条天]'
const TIMES = '[次回趟]'
/** "五百以上", "三次以上" */
const AMOUNT = `(${NUMBER})(${TIMES})?${UNIT}?(?:钱)?`

/** "到五百" is a limit, and "涨到五百" a price. */
const REACHES = '(?:(?<![涨降调改减加升跌回等提])[挣赚卖]?到了?)'
const MORE_THAN = '(?:超过|大于|高于|多于|不止|不低于|不少于|起码|至少|最少)'
/** These say other things, too: "班上四十个伢", "鸡蛋破了三个". */
const PERHAPS_MORE = `(?:超|[过破]了?|满|上(?!一)|够|${REACHES})(?!${NUMBER}个)`
const LESS_THAN = '(?<![够到超满足不])(?:不到|不超过|不满|不够|便宜过|没[过到破]|低于|少于|不足|只[剩有]了?|顶多|(?<!得)最多)'

/** "超过三天" names a time, "够三个人吃" a party, "二手" a kind; no number ends in the midst of another. */
const NO_AMOUNT = '[\\d十百千万零天月年周点位人号手]|个?(?:月|星期|礼拜|小时|钟头|人)'
/** "满30减5" names an offer, "一笔" no number. */
const ABOVE = new RegExp(`(?:${MORE_THAN}|${PERHAPS_MORE})(?!一[笔个单张份杯条次])(${NUMBER})(?!${NO_AMOUNT}|[元块]?减)(${TIMES})?|${AMOUNT}(?:以上|往上|朝上)`)
const BELOW = new RegExp(`${LESS_THAN}(${NUMBER})(?!${NO_AMOUNT})(${TIMES})?|${AMOUNT}(?:以[下内]|往下|封顶)`)
const INCLUDED = /以[上下内]|[往朝][上下]|封顶|不超过|不低于|不少于|起码|至少|最少|只|顶多|最多|(?<!不)[满够到]|(?<!超)过.*[次回趟]/

const RANGE = new RegExp(`(${NUMBER})[元块]?(?:钱)?[到至](${NUMBER})(?:[元块]|之间|的(?!时候)|(?=[ ，,]|$))`)

/** "只剩一两次的": two digits side by side are from one to the other. */
const ABOUT = /(?<![十百千万\d])([一二两三四五六七八])([二两三四五六七八九])([次回杯份张个位笔])(?=的)/

/** What stands behind a number, or in it. */
const unitIn = (text: string) => new RegExp(UNIT).exec(text)?.[0].replace('块', '元')

/** "超过二十块以上" and "只剩三十份或者更少" say it twice. */
const AGAIN = new RegExp(`^${UNIT}?钱?(?:以[上下内]|或者?更[少多])|`)

function limitIn(text: string): Limit | undefined {
  const range = RANGE.exec(text) ?? ABOUT.exec(text)
  if (range) return { number: numberOf(range[1]), upTo: numberOf(range[2]), isBelow: false, isIncluded: true, isTimes: false, unit: range.at(3) ?? '元', at: range.index, end: range.index + range[0].length }
  const below = BELOW.exec(text)
  const found = below ?? ABOVE.exec(text)
  if (!found) return undefined
  const [said, before, often, after, oftenAfter] = found
  const [number, isTimes] = [numberOf(before ?? after), Boolean(often ?? oftenAfter)]
  // Who came once came no more than that.
  if (isTimes && number < 2 && !below) return undefined
  const whole = said + AGAIN.exec(text.slice(found.index + said.length))![0]
  const end = found.index + whole.length
  return { number, isBelow: Boolean(below), isIncluded: INCLUDED.test(whole), isTimes, unit: unitIn(whole) ?? unitIn(text.slice(end, end + 1)), at: found.index, end }
}

/** All that are named: "花了五百以上、来过十次以上". */
export function limitsIn(text: string): Limit[] {
  const first = limitIn(text)
  return first ? [first, ...limitsIn(text.slice(0, first.at) + TAKEN.repeat(first.end - first.at) + text.slice(first.end))] : []
}
