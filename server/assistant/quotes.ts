/** What a shop itself writes about something: "他班上几个人" is answered by "每班不超过六个孩子". */
import { inYuan } from '../money/amounts'
import type { Shop } from '../shops/tables'
import { priceOfPost } from './post-words'
import { productsOf, type Town } from './town'

const JOB = 3
const PROMOTION = 5

/** All that it tells people, line by line, also what it posted: jobs and promotions. */
export const linesOf = (shop: Shop, town: Town): string[] => [
  ...shop.intro.split(/[。！？!?\n]/),
  ...shop.tags, ...shop.profileTags,
  ...productsOf(town, shop.id).flatMap(({ name, price, description }) => description.split('。').map(line => line && `${name}${inYuan(price)}元：${line}`)),
  ...town.posts.filter(({ shopId, type }) => shopId === shop.id && (type === JOB || type === PROMOTION)).map(post => [post.title, priceOfPost(post), post.content.replace(/。$/, '')].filter(Boolean).join('，')),
].map(line => line.trim()).filter(Boolean)

/** A word counts twice, a single character once; 班上 is 班. */
const weightIn = (line: string, words: string[]) => words.map(word => word.replace(/(?<=.)[上里中内]$/, '')).reduce((sum, word) => sum + (line.includes(word) ? Math.min(word.length, 2) : 0), 0)

const NUMBER = '[\\d一二两三四五六七八九十半几]+'
/** What a line must hold to answer such a question at all. */
const answers: [asked: RegExp, holds: RegExp][] = [
  [/多久|多长时间|好久|几天|几个小时|几分钟|多少分钟/, new RegExp(`(?<!\\d)(?!24小时)${NUMBER}(?:多|个)?(?:分钟|小时|天|周)|当天`)],
  [/提前|预约/, /约|提前|小时可取/],
  [/(?<![十百])几个人|多少人|几人|几个小孩|多少个小孩/, new RegExp(`${NUMBER}(?:个|位|人|张)`)],
]
const ENOUGH = 2
/** So short is what a shop wants everybody to know: "30分钟到". */
const TAG = 8

/** A tag that has the form of an answer is one; where something is asked, it takes one character of the question. */
function weightOf(line: string, words: string[], trust: 0 | 1 | 2): number {
  const weight = weightIn(line, words)
  const isTag = line.length <= TAG
  if (trust === 2) return weight + (isTag ? 2 : 1)
  return weight && isTag ? weight + trust : weight
}

/** The line that speaks most of these words, if any does. */
export function quoteOn(shop: Shop, town: Town, asked: string, words: string[]): string | undefined {
  const form = answers.find(([form]) => form.test(asked))?.[1]
  const lines = linesOf(shop, town).filter(line => !form || form.test(line)).map(line => ({ line, weight: weightOf(line, words, form ? 2 : asked ? 1 : 0) }))
  const best = lines.sort((a, b) => b.weight - a.weight || a.line.length - b.line.length).at(0)
  return best && best.weight >= ENOUGH ? best.line : undefined
}

/** What it promises whoever isn't content. */
export const promiseOf = (shop: Shop, town: Town): string | undefined => linesOf(shop, town).find(line => /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/.test(line))
