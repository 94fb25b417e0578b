/** What a shop itself writes about something: "他班上几个人" is answered by "每班不超过六个孩子". */
import type { Shop } from '../../../catalog/shops/tables'
import { linesOf } from './lines'
import type { Town } from './town'

/** A word counts twice, a single character once; 班上 is 班. */
const weightIn = (line: string, words: string[]) => words.map(word => word.replace(/(?<=.)[上里中内]$/, '')).reduce((sum, word) => sum + (line.includes(word) ? Math.min(word.length, 2) : 0), 0)

const NUMBER = '[\\d一二两三四五六七八九十半几]+'
/** Questions that a shop may answer by what it writes: what a line must hold to answer at all, how the question is called when none does, and by which words the line is found. */
const questions: [asked: RegExp, holds: RegExp, called: string, ...words: string[]][] = [
  [/配送费|运费|送货费|送[^ ]*(?:[要收加]钱|多少钱)/, /免费送|包邮|满\d+元/, '配送费', '送'],
  [/(?:[今明当]天|今晚|[上下]午|晚上|现在|马上|几点)[^ ]{0,4}(?:[取拿]|做好|做出来|要(?= |$))/, /小时.{0,5}取/, '什么时候能拿', '取'],
  [/[修弄搞通查]不[好了通开]|开不[了开](?!门)|没[修弄搞通]好|上门费|检查费|上门[^ ]{0,6}[收要][^ ]{0,3}钱|白跑/, /不收|报价|报了价/, '收不收钱', '报价', '不收'],
  [/提前(?!.*取消)|[要用]预约|要不要预约/, /提前|可(?:当天)?约|只接预约|小时可取/, '要不要提前订'],
  [/(?:今天|今晚|现在|马上)[^ 送]{0,2}[来约到](?:[^ ]?[吗不]|(?= |$))/, /当天约|当天来|分钟到/, '能不能来', '当天'],
  [/保修|[包保管]多久/, /保修/, '保修多久', '保修'],
  [/[放存留](?:得了?)?(?:几天|多久)|保质期|会不会坏/, /保质|[放存]\S{0,3}天|第二天/, '能放几天'],
  [/一斤|每斤|论斤/, /[一每]斤/, '一斤多少钱', '斤'],
  [/[点前][^ ]{0,3}(?:送到|要到|能到|送达)/, /小时送达|分钟到|当天送/, '几点能送到', '送达'],
  [/多久|多长时间|好久(?!没)|几天[^前没]|几个小时|几分钟|多少分钟/, new RegExp(`(?<!\\d|保修)(?!24小时)${NUMBER}(?:多|个)?(?:分钟|小时|天|周)|当天`), '要多久'],
  [/(?<![十百])几个?人|多少人一|多少个小孩|几个小孩/, new RegExp(`${NUMBER}(?:个|位|人|张)`), '几个人', '个人'],
  [/招(?![牌待呼])/, /招(?![牌待呼])/, '招不招人', '招'],
  [/[年季]卡|办卡/, /年卡|办卡/, '办卡的事', '年卡', '办卡'],
  [/排队|人多[吗不]|要等|有没有位/, /排队/, '要不要等', '排队'],
  [/写[^ ]{0,4}(?:名字?|字|卡片|祝福)/, /写字|贺卡|卡片/, '能不能写字', '写字', '贺卡', '卡片'],
  [/多大[^ ]*够|几寸/, /够/, '要多大'],
  [/指定|[选挑]师傅/, /约/, '能不能选人', '约谁', '可约'],
  [/有证|证件|证书|身份证/, /证/, '证件的事', '身份证', '证明', '证'],
  // Mostly the price that is told answers that.
  [/(?:要|收|加|另外算)(?:钱|费|价)[吗不]?(?= |$)|免费吗/, /不收|免费|不加|一口价|报价/, '', '免费', '不加', '一口价', '报价'],
]
export interface ShopQuestion {
  /** What a line must hold to answer at all. */
  holds: RegExp
  /** How the question is called when none does; mostly the price that is told answers it. */
  called: string
  words: string[]
}

export function questionIn(text: string): ShopQuestion | undefined {
  const [, holds, called, ...words] = questions.find(([form]) => form.test(text)) ?? []
  return holds && { holds, called: called!, words }
}

const ENOUGH = 2
/** So short is what a shop wants everybody to know: "30分钟到". */
const TAG = 8

/** The line that speaks most of these words, if any does. A tag that has the form of an answer is one; where something is asked, it takes one character of the question. */
export function quoteOn(shop: Shop, town: Town, words: string[], asked?: { question?: ShopQuestion }): string | undefined {
  const { holds, words: telling = [] } = asked?.question ?? {}
  const best = linesOf(shop, town).map(({ text }) => text).filter(line => !holds || holds.test(line)).map(line => {
    const weight = weightIn(line, [...words, ...telling])
    return { line, weight: weight + (holds ? 1 : 0) + (line.length <= TAG && asked && (holds || weight) ? 1 : 0) }
  }).sort((a, b) => b.weight - a.weight || a.line.length - b.line.length).at(0)
  return best && best.weight >= ENOUGH ? best.line : undefined
}

/** What it promises whoever isn't content. */
export const promiseOf = (shop: Shop, town: Town): string | undefined => linesOf(shop, town).map(({ text }) => text).find(line => /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/.test(line))
