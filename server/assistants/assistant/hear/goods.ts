/** Which goods a sentence names, how many of each, and with what: "五斤冰糖橙加一束今日花束". */
import type { Product, ProductChoice } from '../../../catalog/products/tables'
import { amenities, peopleIn } from '../../../tools/hearing/conditions'
import { vocabulary } from '../../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { isNoun, plainly, usually, wordsIn } from '../../../tools/hearing/words'
import { fits, sizesIn } from '../find/sizes'
import { EVERYDAY, Wording } from './wording'

/** What has a price: a product, or a card for ten of it. */
export type Goods = Product & {
  /** What kind of shop sells it, in its own words. */
  sells?: string
  /** How often a card may be used; none where it holds for a time. */
  card?: { uses?: number; days?: number }
}

export interface Wanted {
  goods: Goods
  /** In their own measure: 5 斤, 两杯. */
  count: number
  unit?: string
  /** The kind that they chose: 大盒. */
  spec?: ProductChoice
  extras: ProductChoice[]
  /** Where their words for it begin in the sentence. */
  at: number
}

export const UNIT = '(?:[杯碗份个件瓶盒袋斤束条双串笼只台扇次节天盆包套支把枚枝升克码寸回]|毫升)'
const BEFORE = new RegExp(`(${NUMBER})(${UNIT}|块)的?$`)
const AFTER = new RegExp(`^[来要买点拿订]?(${NUMBER})(${UNIT})(?!人|钱)`)
/** "两只十五斤的狗一起洗澡" */
const ANIMALS = new RegExp(`(${NUMBER})([只台])`)
/** "两个五斤的" */
const OF_SIZE = new RegExp(`(${NUMBER})[个份袋箱包盒只条]${NUMBER}${UNIT}的?$`)
const EACH = new RegExp(`(?:一人|每人|每个人|各)[^ ]{0,2}${NUMBER}${UNIT}的?$`)

const PACKS = new RegExp(`(${NUMBER})[个份袋箱包盒]$`)
const SPEC_PARTS = new RegExp(`\\d+${UNIT}|[^\\d ]{2,}`, 'g')

const SHORTEST = 2
const blank = (said: string) => ' '.repeat(said.length)

const COUNTED = new RegExp(`(${NUMBER})(${UNIT})(?!人)`)
const MEASURED = new RegExp(`${NUMBER}(?=${UNIT})`, 'g')
/** Sizes are written in figures and said in words: 八寸. */
const inFigures = (text: string) => usually(text).replace(MEASURED, said => String(numberOf(said)))
/** A card is no thing that one buys with it: "推拿卡里的钱". What only counts names nothing either. */
const NO_GOODS = new RegExp(`[^ ]{1,4}卡里?的?(?=钱|余额|还|剩|够)|(?:${NUMBER}|几)(?:${UNIT}|[位口]?人|[块元])(?![卡餐])|满${NUMBER}减${NUMBER}|今日(?!花)`, 'g')

/** The one that a sentence says most of comes first, and no word names two. Of those that are alike the one of their kind is meant, or else the bestseller. */
export function goodsNamed(all: readonly Goods[], sentence: string): { wanted: Wanted[]; /** What they want besides, and nobody sells by that name. */ missing: string[] } {
  const whole = inFigures(sentence).replace(/(?<=[洗剪理做])个(?=澡|头|脸)/g, '')
  const kinds = kindsIn(sentence)
  const sizes = sizesIn(whole)
  const qualities = amenities.in(wordsIn(plainly(sentence))).flatMap(({ means }) => means.found)
  const isFit = ({ description }: Goods) => Number(sizes.every(size => fits(description, size) !== false)) + Number(qualities.some(word => description.includes(word)))
  const found: Wanted[] = []
  let rest = whole
  for (;;) {
    const text = rest.replace(NO_GOODS, blank).replace(EVERYDAY, blank)
    const words = placed(text)
    const [best] = all.map(goods => ({ goods, said: saidOf(nameOf(goods), words, text) }))
      .filter(({ goods, said }) => isNamed(goods, said, text, whole, found))
      .sort((a, b) => b.said.size - a.said.size || isOf(b.goods, kinds) - isOf(a.goods, kinds) || isFit(b.goods) - isFit(a.goods) || b.goods.sales - a.goods.sales)
    if (!best) break
    const wanted = { goods: best.goods, at: Math.min(...best.said), extras: [], ...countOf(whole, best.said) }
    found.push(wanted)
    // "热干面加个卤蛋" wants what that shop puts in.
    rest = withExtras(wanted, without(rest, best.said))
  }
  const { served, missing } = servicesIn(all, rest, found)
  return { wanted: [...found.flatMap(wanted => ofSpecs(wanted, whole)), ...served].sort((a, b) => a.at - b.at), missing }
}

const kindsIn = (sentence: string) => vocabulary().in(wordsIn(plainly(sentence))).flatMap(({ means }) => means.found)
const isOf = ({ name, category, sells = '' }: Goods, kinds: string[]) => kinds.filter(word => `${name},${category},${sells}`.includes(word)).length

/** Work has no name on the shelf: 剪头 is 洗剪吹, and six windows are cleaned by 擦玻璃（每扇）. */
function servicesIn(all: readonly Goods[], rest: string, found: Wanted[]): { served: Wanted[]; missing: string[] } {
  const served: Wanted[] = []
  const missing: string[] = []
  for (const [clause] of rest.matchAll(/[^ ，,再加]+/g)) {
    const [, count, unit] = COUNTED.exec(clause) ?? []
    const meant = vocabulary().in(wordsIn(clause.replace(COUNTED, ''))).filter(({ word, means }) => (word.length >= SHORTEST || count && isNoun(word)) && means.found.length && !found.some(({ goods }) => isOf(goods, means.found)))
    const kinds = meant.filter(({ means }) => count ?? means.verb === '找').flatMap(({ means }) => means.found)
    const wording = new Wording(clause)
    const [best] = all.filter(goods => !goods.card && (isOf(goods, kinds) || unit && goods.name.includes(`每${unit}`) && found.some(other => other.goods.shopId === goods.shopId))).sort((a, b) => wording.fit(b) - wording.fit(a) || b.sales - a.sales)
    if (best) served.push({ goods: best, count: count ? numberOf(count) : 1, unit, extras: [], at: rest.indexOf(clause) })
    else if (found.length && count) missing.push(...meant.map(({ word }) => word))
  }
  return { served, missing }
}

const without = (text: string, said: Set<number>) => Array.from(text, (char, at) => said.has(at) ? ' ' : char).join('')

/** The number before one of their words for it, or after all of them. */
function countOf(text: string, said: Set<number>): Pick<Wanted, 'count' | 'unit'> {
  const begins = [...said].filter(at => !said.has(at - 1)).map(at => text.slice(0, at))
  const packs = begins.map(before => OF_SIZE.exec(before)?.[1]).find(Boolean)
  if (packs) return { count: numberOf(packs) }
  const clause = / ?[^ 加再]*$/.exec(text.slice(0, Math.min(...said)))![0]
  const [, count, unit] = begins.map(before => BEFORE.exec(before)).find(Boolean) ?? AFTER.exec(text.slice(Math.max(...said) + 1)) ?? ANIMALS.exec(clause) ?? []
  const people = begins.some(before => EACH.test(before)) ? peopleIn(text) ?? 1 : 1
  return { count: (count ? numberOf(count) : 1) * people, unit }
}

/** Paid extras of what they want: "升到八寸，再插个生日牌". */
function withExtras({ goods, extras }: Wanted, text: string): string {
  for (const extra of goods.addons) {
    const said = saidOf(extra.name, placed(text), text)
    // Its end says what it is: no birthday alone asks for a sign on the cake.
    if (said.size < SHORTEST || !text.includes(extra.name.at(-1)!)) continue
    extras.push(extra)
    text = without(text, said)
  }
  return text
}

/** "整箱还是两个五斤的" names two kinds of one thing. */
function ofSpecs(wanted: Wanted, text: string): Wanted[] {
  const said = wanted.goods.specs.flatMap(spec => {
    const part = inFigures(spec.name).match(SPEC_PARTS)?.find(part => text.includes(part))
    const at = part ? text.indexOf(part) : 0
    const packs = PACKS.exec(text.slice(0, at))?.[1]
    return part ? [{ ...wanted, spec, at, count: packs ? numberOf(packs) : 1, unit: undefined }] : []
  })
  // "二十斤新米" may come in two bags of ten.
  return said.length > 1 || said.length && !wanted.unit ? said : [wanted]
}

const BETWEEN = /[加和跟再与]/g

/** Where the words of a sentence stand that a name holds, whatever their order there: 挂机空调 is 空调清洗（挂机）. "奶茶加芋圆" names two things, "空调加氟" one. */
function saidOf(name: string, words: { word: string; at: number }[], text: string): Set<number> {
  const parted = text.replace(BETWEEN, (sign, at: number) => name.includes(text.slice(at, at + 2)) || name.includes(text.slice(at - 1, at + 1)) ? sign : '|')
  let begins = 0
  return parted.split('|').map(part => {
    const [from, to] = [begins, begins + part.length]
    begins = to + 1
    return saidIn(name, words.filter(({ at }) => at >= from && at < to), part, from)
  }).reduce((most, said) => said.size > most.size ? said : most)
}

function saidIn(name: string, words: { word: string; at: number }[], text: string, from: number): Set<number> {
  const said = new Set<number>()
  const add = (at: number, length: number) => { for (let index = at; index < at + length; index++) said.add(index) }
  // 橙子 is 冰糖橙.
  for (const { word, at } of words) if (word.length >= SHORTEST && (Array.from(word).every(char => name.includes(char)) || word.endsWith('子') && name.split(' ')[0].endsWith(word[0]))) add(at, word.length)
  for (let at = 0; at + SHORTEST <= text.length; at++) {
    const [pair, three] = [text.slice(at, at + SHORTEST), text.slice(at, at + SHORTEST + 1)]
    if (/\s|^\d+$/.test(pair) || !name.includes(pair)) continue
    // 番茄锅 is 番茄菌汤锅.
    add(from + at, three.length > SHORTEST && !/\s/.test(three) && name.indexOf(three.at(-1)!, name.indexOf(pair)) >= 0 ? three.length : SHORTEST)
  }
  return said
}

const partsOf = ({ name }: Goods) => inFigures(name).split(' ')

/** Its end says what a thing is, and so does half of its name, unless that only describes another: 豆皮 is 三鲜豆皮, and 婴儿奶瓶 no 婴儿米粉. Beside another of the shop its kind will do: "整只还是例汤". */
function isNamed(goods: Goods, said: Set<number>, text: string, sentence: string, found: Wanted[]): boolean {
  const [core, kind] = partsOf(goods)
  const words = Array.from(said, at => text[at]).join('')
  if (words.length < SHORTEST) return false
  // Who has a sofa carried wants none cleaned, and who speaks of sport no card for it.
  if (goods.card ? !words.includes(core.slice(-SHORTEST)) && !sentence.includes(`${words}卡`) : goods.type === 3 && !Array.from(core.slice(-SHORTEST)).some(char => sentence.includes(char))) return false
  const [next = ''] = wordsIn(sentence.slice(Math.max(...said) + 1).replace(/^ .*/, ''))
  return words.includes(core.slice(-SHORTEST)) || words.endsWith('子') || words.length * 2 >= core.length && !(isNoun(next) && next.length > 1) || words === kind && found.some(other => other.goods.shopId === goods.shopId)
}

/** 例汤 is 土鸡汤（例）. */
function nameOf(goods: Goods): string {
  const [core, kind = ''] = partsOf(goods)
  return `${core} ${kind} ${kind}${core.at(-1)}`
}

function placed(text: string): { word: string; at: number }[] {
  let end = 0
  return wordsIn(text).map(word => {
    const at = text.indexOf(word, end)
    end = at + word.length
    return { word, at }
  })
}
