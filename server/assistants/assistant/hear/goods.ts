/** Which goods a sentence names, how many of each, and with what: "五斤冰糖橙加一束今日花束". */
import type { Product, ProductChoice } from '../../../catalog/products/tables'
import { amenities } from '../../../tools/hearing/conditions'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import { vocabulary } from '../../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import { packsOf } from '../find/prices'
import { type Count, countOf, eachIn, inFigures } from './counts'
import { placed, saidOf, SHORTEST, without } from './name-words'
import { UNIT } from './units'
import { EVERYDAY, Wording } from './wording'

/** What has a price: a product, or a card for ten of it. */
export type Goods = Product & {
  /** What kind of shop sells it, in its own words. */
  sells?: string
  /** How often a card may be used; none where it holds for a time. */
  card?: { uses?: number; days?: number }
}

/** Counted in their own measure: 5 斤, 两杯. */
export interface Wanted extends Count {
  goods: Goods
  /** The kind that they chose: 大盒. */
  spec?: ProductChoice
  extras: ProductChoice[]
  /** Where their words for it begin in the sentence. */
  at: number
}

const SIZES = /^(?:[斤升克码寸枚枝]|毫升)$/
const PACKS = new RegExp(`(${NUMBER})[个份袋箱包盒回次]$`)
const SPEC_PARTS = new RegExp(`[\\d.]+${UNIT}|[^\\d ]{2,}`, 'g')

/** Counts or compares, though a thing may be called so. */
const NO_THING = new RegExp(`^(?:${UNIT}|比)$`)
const blank = (said: string) => ' '.repeat(said.length)

const COUNTED = new RegExp(`(${NUMBER})(${UNIT})(?!人|小孩|成人|老人|客|小时|钟头|月|星期)`)
/** A card is no thing that one buys with it: "推拿卡里的钱". What only counts names nothing either. */
const NO_GOODS = new RegExp(`[^ ]{1,4}卡(?=里|的?钱|有|还|剩|够|余额|到期|过期)|(?:${NUMBER}|几)(?:${UNIT}|[位口]?人|[块元])(?![卡餐])|满${NUMBER}减${NUMBER}|今日(?!花)`, 'g')

/** The one that a sentence says most of comes first, and no word names two. Of those that are alike the one of their kind is meant, or else the bestseller. */
export function goodsNamed(all: readonly Goods[], sentence: string): { wanted: Wanted[]; /** What they want besides, and nobody sells by that name. */ missing: string[] } {
  const whole = inFigures(sentence).replace(/(?<=[洗剪理做开])个(?=澡|头|脸|锁)/g, '')
  const kinds = kindsIn(sentence)
  const measures = measuresIn(whole)
  const qualities = amenities.in(wordsIn(plainly(sentence))).flatMap(({ means }) => means.found)
  const isFit = ({ description }: Goods) => Number(typeof missed(measuresIn(description), measures) !== 'object') + Number(qualities.some(word => description.includes(word)))
  const found: Wanted[] = []
  // A city sells too much to look at all of it again for each thing.
  let likely = all
  let rest = whole
  for (;;) {
    const text = rest.replace(NO_GOODS, blank).replace(EVERYDAY, blank)
    const words = placed(text)
    const weighed = likely.map(goods => ({ goods, said: saidOf(nameOf(goods), words, text) })).filter(({ said }) => said.size)
    likely = weighed.map(({ goods }) => goods)
    const [best] = weighed.filter(({ goods, said }) => isNamed(goods, said, text, whole, found))
      .sort((a, b) => b.said.size - a.said.size || isOf(b.goods, kinds) - isOf(a.goods, kinds) || isFit(b.goods) - isFit(a.goods) || b.goods.sales - a.goods.sales)
    if (!best) break
    const wanted = { goods: best.goods, at: Math.min(...best.said), extras: [], ...countOf(whole, best.said) }
    found.push(wanted)
    // "热干面加个卤蛋" wants what that shop puts in.
    rest = withExtras(wanted, without(rest, best.said))
  }
  const { served, missing } = servicesIn(all, rest, found, isFit)
  const together = [...found, ...served].flatMap(wanted => ofSpecs(wanted, whole)).sort((a, b) => a.at - b.at)
  const each = eachIn(whole)
  return { wanted: together.map(wanted => each && wanted.count === 1 ? { ...wanted, count: each } : wanted), missing }
}

/** What is done with a thing. */
const WORK = /[洗修配换装擦搬开通补剪染烫]/

const kindsIn = (sentence: string) => vocabulary().in(wordsIn(plainly(sentence))).flatMap(({ means }) => means.found)
const isOf = ({ name, category, sells = '' }: Goods, kinds: string[]) => kinds.filter(word => `${name},${category},${sells}`.includes(word)).length

/** Work has no name on the shelf: 剪头 is 洗剪吹, and six windows are cleaned by 擦玻璃（每扇）. */
function servicesIn(all: readonly Goods[], rest: string, found: Wanted[], isFit: (goods: Goods) => number): { served: Wanted[]; missing: string[] } {
  const served: Wanted[] = []
  const missing: string[] = []
  for (const [clause] of rest.matchAll(/[^ ，,再加]+/g)) {
    const [, count, unit] = COUNTED.exec(clause) ?? []
    const meant = vocabulary().in(wordsIn(clause.replace(COUNTED, ''))).filter(({ word, means }) => (word.length >= SHORTEST || count && !NO_THING.test(word)) && means.found.length && !found.some(({ goods }) => isOf({ ...goods, sells: '' }, means.found)))
    const kinds = meant.filter(({ means }) => count ?? means.verb === '找').flatMap(({ means }) => means.found)
    const wording = new Wording(clause)
    const [best] = all.filter(goods => !goods.card && (count ?? [2, 3].includes(goods.type)) && (isOf(goods, kinds) || unit && goods.name.includes(`每${unit}`) && (found.some(other => other.goods.shopId === goods.shopId) || wording.fit(goods) >= SHORTEST))).sort((a, b) => wording.fit(b) - wording.fit(a) || isFit(b) - isFit(a) || b.sales - a.sales)
    // "擦玻璃的，十扇" counts what was named before.
    const before = found.find(({ goods, count }) => goods === best && count === 1)
    if (before && count) Object.assign(before, { count: numberOf(count), unit })
    else if (best) served.push({ goods: best, count: count ? numberOf(count) : 1, unit, extras: [], at: rest.indexOf(clause) })
    else if (found.length && count) missing.push(...meant.map(({ word }) => word))
  }
  return { served, missing }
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

/** Eggs are counted in 枚 on the shelf, and in 个 by people. */
const specIn = (part: string) => new RegExp(`(?<![\\d.])${part.replace('.', '\\\\.').replace('枚', '[枚个]')}`)

/** "整箱还是两个五斤的" names two kinds of one thing. */
function ofSpecs(wanted: Wanted, text: string): Wanted[] {
  // Nobody washes 25 dogs of a pound.
  const isSize = wanted.unit && SIZES.test(wanted.unit) && !packsOf(wanted.goods).some(({ unit }) => unit === wanted.unit)
  if (isSize) return ofSpecs({ ...wanted, count: 1, unit: undefined }, text)
  const said = wanted.goods.specs.flatMap(spec => {
    const part = spec.name.replaceAll(' ', '').match(SPEC_PARTS)?.find(part => specIn(part).test(text))
    const at = part ? text.search(specIn(part)) : 0
    const packs = PACKS.exec(text.slice(0, at))?.[1]
    return part ? [{ ...wanted, spec, at, count: packs ? numberOf(packs) : 1, unit: undefined }] : []
  })
  // "二十斤新米" may come in two bags of ten.
  return said.length > 1 || said.length && !wanted.unit ? said : [wanted]
}

const partsOf = ({ name }: Goods) => inFigures(name).split(' ')

/** Its end says what a thing is, and so does half of its name, unless that only describes another: 豆皮 is 三鲜豆皮, and 婴儿奶瓶 no 婴儿米粉. Beside another of the shop its kind will do: "整只还是例汤". */
function isNamed(goods: Goods, said: Set<number>, text: string, sentence: string, found: Wanted[]): boolean {
  const [core, kind] = partsOf(goods)
  const words = Array.from(said, at => text[at]).join('')
  if (words.length < SHORTEST) return false
  // Who has a sofa carried wants none cleaned, who lost a key no copy of it, and who speaks of sport no card for it.
  const work = Array.from(core).filter(char => WORK.test(char))
  if (goods.card ? !words.includes(core.slice(-SHORTEST)) && !sentence.includes(`${words.replace(/卡$/, '')}卡`) : [2, 3].includes(goods.type) && work.length > 0 && !work.some(char => sentence.includes(char))) return false
  const [next = ''] = wordsIn(sentence.slice(Math.max(...said) + 1).replace(/^ .*/, ''))
  return words.includes(core.slice(-SHORTEST)) || words.endsWith('子') || words.length * 2 >= core.length && !(isNoun(next) && next.length > 1) || words === kind && found.some(other => other.goods.shopId === goods.shopId)
}

/** 例汤 is 土鸡汤（例）. */
function nameOf(goods: Goods): string {
  const [core, kind = ''] = partsOf(goods)
  return `${core} ${kind} ${kind}${core.at(-1)}`
}
