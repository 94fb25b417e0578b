/** Prices of things that are named together, side by side or added up: "热干面和豆皮哪个便宜", "再带点鸡蛋和油，一共多少". */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import { vocabulary } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import type { Answer } from '../answer'
import { type Asker, districtOf } from '../asker'
import { priced } from '../find/menu'
import { asks } from './suggestions'

const ADDS = /一共|总共|加起来|两样|都要|合计/
const COMPARES = /哪[个样种]?(?:更|要)?(?:便宜|贵|划算)/
/** Goes on with what was shown. */
const FURTHER = /^那|^再|^还|再[带加来买拿]|两样|都要/

/** Nothing where fewer than two things have a price. */
export function tellPrices(asker: Asker, question: string, shown: Product[]): Answer | undefined {
  const text = plainly(question)
  if (!ADDS.test(text) && !COMPARES.test(text)) return undefined
  const { town: { products, shops }, district } = asker
  const near = new Set(shops.filter(shop => shop.open && districtOf(shop) === district).map(({ id }) => id))
  const there = shown.at(0)?.shopId
  const called = (said: string, word = said.replace(/(?<=.)子$/, '')) => products
    .filter(({ name, shopId }) => near.has(shopId) && (word.length > 1 ? name.includes(word) : name.endsWith(word)))
    .sort((a, b) => Number(b.shopId === there) - Number(a.shopId === there) || a.name.length - b.name.length)
    .at(0)
  const named = vocabulary().in(wordsIn(text)).flatMap(({ word }) => called(word) ?? [])
  const before = FURTHER.test(text) ? named.length ? shown.slice(0, 1) : shown : []
  const list = [...new Set([...before, ...named])]
  if (list.length < 2) return undefined
  const nameOf = (id: number) => shops.find(shop => shop.id === id)!.name
  const places = new Set(list.map(({ shopId }) => shopId))
  const each = list.map(product => priced(product) + (places.size > 1 ? `（${nameOf(product.shopId)}）` : '')).join('，')
  const [cheapest] = list.toSorted((a, b) => a.price - b.price)
  const end = ADDS.test(text) ? `各来一份，一共${inYuan(list.reduce((sum, { price }) => sum + price, 0))}元` : `${cheapest.name}便宜`
  return { text: `${places.size > 1 ? '' : `${nameOf(list[0].shopId)}：`}${each}。${end}。`, products: list, suggestions: [asks('有优惠吗'), asks('店在哪里')] }
}
