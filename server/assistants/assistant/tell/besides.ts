/** Answers what is asked about a shop besides its name, from its own words; what they don't tell is said openly. */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { needOf } from '../../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { plainly } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { answering, askedIn } from '../find/answering'
import { linesFor } from '../find/lines'
import { menuFor, menuOf, priced } from '../find/menu'
import { quoteOn } from '../find/quotes'
import { ofSize } from '../find/sizes'
import { COMMON, type Search } from '../hear/sentence'
import { walkWords } from './shop-words'

/** Few shops name a price by the month: then it follows from what one time costs. */
function monthly(shop: Shop, asker: Asker, search: Search): string {
  const whole = menuOf(shop, asker).find(({ name }) => /月|2\d天|30天/.test(name))
  const [once] = menuFor(shop, asker, search)
  return whole ? `按月算，${priced(whole)}。` : once ? `没有包月价，一次${inYuan(once.price)}元，一周一次的话，一个月大约${inYuan(once.price * 4)}元。` : '按月的价钱店里没写，打电话问一声。'
}

/** What it comes to for so many people, or so many panes. */
function total(shop: Shop, asker: Asker, search: Search): string {
  const { people, budget, need, asides: { is, count } } = search
  if (!is.sum) return ''
  if (people && people > 1 && shop.averageSpend && shop.type !== 3 && need?.verb !== '买') {
    const sum = inYuan(shop.averageSpend * people)
    return `${people}个人大约${sum}元${budget ? sum <= budget * people ? '，够了' : '，不够' : ''}。`
  }
  const by = count && (menuOf(shop, asker).find(({ name }) => name.includes(`每${count.unit}`)) ?? (/[杯碗份束]/.test(count.unit) && count.number > 1 ? menuFor(shop, asker, search)[0] : undefined))
  return by ? `${priced(by)}，${count.number}${count.unit}${inYuan(by.price * count.number)}元。` : ''
}

const SET = new RegExp(`(${NUMBER})人`)

/** A set for as many as come: 三代同堂六人餐. */
function setFor(shop: Shop, asker: Asker, people = 1): string {
  const sets = menuOf(shop, asker).map(product => ({ product, holds: numberOf(SET.exec(product.name)?.[1] ?? '零') })).filter(({ holds }) => holds >= people).sort((a, b) => a.holds - b.holds)
  return people > 2 && sets.length ? `有${priced(sets[0].product)}。` : ''
}

/** 按次 is no word, and still what is asked. */
const pairsIn = (text: string): string[] => Array.from(text.slice(1), (char, index) => text[index] + char).filter(pair => !COMMON.test(pair) && !/^[一二两三几]/.test(pair))

/** So many may find no table. */
const PARTY = 8

/** What the size costs that they want, or that the shop has none: "八寸的" is no cake of six. */
export function sizeWords(shop: Shop, { asides: { size } }: Search, menu: readonly Product[]): string {
  if (!size) return ''
  const [found] = menu.flatMap(product => ofSize(product, size) ?? [])
  const others = menu.at(0)?.specs.filter(({ name }) => name.replace(/[^寸码]/g, '') === size.replace(/[^寸码]/g, '')) ?? []
  if (!found && others.length) return `没有${size.toUpperCase()}的，有${others.map(({ name }) => name).join('、')}。`
  return found ? `${size.toUpperCase()}的${inYuan(found.price)}元。` : `${size.toUpperCase()}的店里没标价，${askThere(shop)}。`
}

const askThere = ({ phone }: Shop) => phone ? `打电话问最快：${phone}` : '去了当面问问'

/** `told` is what was said of the shop already, and of which goods. */
export function answerBesides(shop: Shop, asker: Asker, search: Search, told: string, goods: readonly Product[] = menuFor(shop, asker, search)): string {
  const { need, said = '', demands, clauses, details, people, asides } = search
  const { question, is } = asides
  const sum = total(shop, asker, search)
  const clause = question || demands.length || sum ? undefined : asides.whether
  const pairs = pairsIn(clause?.said.replace(said, '') ?? '').filter(pair => needOf(pair) !== need)
  const whether = pairs.some(pair => plainly(told).includes(pair)) ? undefined : clause
  const quote = question ? is.walk ? undefined : quoteOn(shop, asker.town, [...details, said], asides) : whether && quoteOn(shop, asker.town, pairs, whether)
  // What is said of other goods answers nothing of these.
  const lines = linesFor(shop, asker).filter(line => line.from !== 'post' && (shop.type !== 1 || !line.goods || line.goods.some(({ id }) => goods.some(one => one.id === id))))
  const wished = demands.map(demand => ({ ...demand, line: answering(linesFor(shop, asker), askedIn(demand.said))?.text }))
  const lacking = wished.filter(({ line }) => !line)
  const isParty = people && people >= PARTY && shop.type === 4 && need?.verb !== '买' && is.party
  const unknown = [...isParty ? [`坐不坐得下${people}个人`] : [], ...quote || is.walk || question?.holds.test(told) ? [] : [question?.called, whether && `“${whether.said}”`].filter(Boolean), ...lacking.map(demand => `“${demand.said}”`)]
  return [
    is.month ? monthly(shop, asker, search) : '',
    sum,
    setFor(shop, asker, people),
    is.walk && question ? `${walkWords(shop, asker)}。` : '',
    sizeWords(shop, search, goods),
    ...[quote, ...wished.map(({ line }) => line), ...clauses.map(asked => answering(lines, asked)?.text)].filter((line, index, all) => line && ![told, ...all.slice(index + 1)].some(other => other?.includes(line))).map(line => `店里写着“${line}”。`),
    unknown.length ? `${unknown.join('、')}${isParty && unknown.length === 1 ? '' : '店里没写'}，${askThere(shop)}。` : '',
    ...asides.cautions,
  ].join('')
}
