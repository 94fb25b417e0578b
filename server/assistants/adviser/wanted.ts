/** What kind of answer a question wants: a yes or no, names, reasons, or those beyond a limit. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { periodsIn } from '../../tools/hearing/period'

/** "涨了吗", "有没有人办卡", "多不多". */
export const wantsYesOrNo = (question: string): boolean =>
  /(?:[吗么没不]|没有|不是|没得)[啊呀呢的]*$|有没有|是不是|有冇|(.)[不没]\1|[对是]吧$/.test(question.replace(/[\s?？。！!，,]+$/, '')) && !/怎么|为什么|多少|(?<!前)几[个位张笔单天]/.test(question)

/** Begins the answer for whoever wants one. */
export const yesOrNo = (question: string, isSo: boolean, [yes, no] = ['是的', '没有']): string => wantsYesOrNo(question) ? `${isSo ? yes : no}，` : ''

/** "有人充值吗" is answered by what there is, or by 没有; "多不多" by the number. */
export const isThere = (question: string, count: number): string => /[多高快]不?[多高快]?[吗么不]?$/.test(question) ? '' : yesOrNo(question, count > 0, ['有', '没有'])

/** Who, not how many. */
export const wantsNames = (question: string): boolean =>
  /谁|哪个(?!月|时|点|星期|礼拜)|哪[些几]?(?:个|位)?(?:人|客|会员|顾客|熟)|哪[几些]?位|哪[几些]个|名单|名字|叫(?:什么|啥)|有哪些|列一?[下个]|拉个/.test(question)

/** Reasons are told for what is true: nobody asks why it went well who finds it poor. */
export const findsMore = (question: string): boolean => /[多好火高旺]/.test(question.replace(/多少|好像/g, '')) && !/[掉跌降少差低惨淡]|冷|不好|没/.test(question.replace(/多少/g, ''))

export const wantsReasons = (question: string): boolean => /为[什啥何么]|怎么(?!样|办|看|卖|弄)|咋(?!样|办)|原因|怎么回事|出了什么事/.test(question)

const BY_DAY = '说个日期，比如“12号比平时怎么样”，我就能查。'
/** On what a question of the takings may turn, and no record has. */
const unknown: [said: RegExp, told: string][] = [
  [/下雨|雨天|落雨|下雪|天气|天[太一]?[冷热]|降温/, `哪天下雨、哪天冷，App没有记，分不出来。${BY_DAY}`],
  [/(?:活动|促销|会员日|团购).{0,3}(?:那天|那几天|时候|期间|[以之]?后)|(?:涨价|降价|装修|发券|搬家|换.{1,4}|上新)(?:了)?[以之]后/, `那是哪几天，App没有记。${BY_DAY}`],
  [/(?:年轻人|老年?人|学生|小孩|孩子|男的|女的|情侣|上班族).{0,3}[多少]/, '客人的年龄、性别和职业App不记，分不出来。'],
  [/(?:坐|等|待|排队?)(?:了|要)?多久|翻.{0,3}台/, '客人坐多久、等多久，App没有记。'],
]

/** A day that he names can be looked up all the same; what is to come is only guessed. */
export const unknownIn = (question: string): string | undefined =>
  periodsIn(question).length || /备|要|能卖|会(?!员)/.test(question) ? undefined : unknown.find(([said]) => said.test(question))?.[1]

const UP = /[涨增升]|进步|好转|起色|[更越变]好|强|[多好高]/
const DOWN = /[跌降]|[下变]?滑|下坡|退步|不如|[少低差淡坏]|没.{0,4}好/

/** Which way he thinks that it went: "下降了吗" expects less. */
export function expectedChange(question: string): 1 | -1 | undefined {
  const [up, down] = [UP.test(question.replace(/好像|不[多好]|没.{0,4}好|多少/g, '')), DOWN.test(question.replace(/多少|有没有/g, ''))]
  return !wantsYesOrNo(question) || /还是/.test(question) || up === down ? undefined : up ? 1 : -1
}

interface Limit { number: number; isBelow: boolean }

const NOT_DAYS = '(?![天个次月年周点回位人号])'
const ABOVE = new RegExp(`(?:超过?|[过破]了?|满|大于|高于|上|[挣赚卖]到了?)(${NUMBER})${NOT_DAYS}|(${NUMBER})[元块]?以上`)
const BELOW = new RegExp(`(?:不到|没[过到破]|低于|少于|不足)(${NUMBER})${NOT_DAYS}|(${NUMBER})[元块]?以下`)

/** What he measures a day or a bill by: "超过五百", "不到300". */
export function limitIn(question: string): Limit | undefined {
  const below = BELOW.exec(question)
  const found = below ?? ABOVE.exec(question)
  return found ? { number: numberOf(found[1] ?? found[2]), isBelow: Boolean(below) } : undefined
}

const MOST = 10

/** "前十名" and "三样" name how many he wants to hear. */
export function countNamed(question: string, usual: number): number {
  const found = new RegExp(`前(${NUMBER})|(${NUMBER})[名位个样款种单笔](?!月|星期|礼拜)`).exec(question)
  return Math.min(MOST, numberOf(found?.[1] ?? found?.[2] ?? '零') || usual)
}
