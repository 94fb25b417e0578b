/** What a shop sells, and what of it a question is about. */
import { inFen, inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import type { Search } from '../hear/sentence'
import { coreOf } from '../hear/wording'
import { productsOf, type Town } from './town'

/** The bestsellers first. */
export const menuOf = (shop: Shop, { town }: { town: Town }) => productsOf(town, shop.id).toSorted((a, b) => b.sales - a.sales)

/** Its bestseller, once it has sold any. */
export const hitOf = (menu: Product[]): Product | undefined => menu[0]?.sales ? menu[0] : undefined

export const priced = ({ name, price }: Product) => `${name}${inYuan(price)}元`

/** 牛肉面 is 牛肉热干面 on the menu, 蛋酒 米酒冲蛋, 冰美式 橙汁美式 and 裙子 连衣裙; on a shelf 土鸡蛋 is no 土鸡. */
export function isCalled(product: Product, said: string): boolean {
  const stem = said.replace(/(?<=.)[子店]$/, '').replace(/^[冰热](?=..|[汤茶面])/, '')
  const core = coreOf(product)
  if (`${product.category},${product.tags}`.includes(stem)) return true
  if (product.type !== 1) return Array.from(stem).every(char => core.includes(char))
  return new RegExp(Array.from(stem, char => `\\u{${char.codePointAt(0)!.toString(16)}}`).join('.*') + '$', 'u').test(core)
}

const textOf = ({ name, category, description, tags }: Product) => `${name},${category},${description},${tags}`

/** What they name counts most, then what it should be like, then how else they put it. */
const weightOf = (product: Product, { wording, said = '', need, amenities = [] }: Partial<Search>) =>
  (wording?.fit(product) ?? 0) + (said && !need?.found.includes(said) && (coreOf(product).endsWith(said) || said.length > 1 && coreOf(product).includes(said)) ? NAMED * 2 : 0) + (amenities.some(({ found }) => found.some(word => textOf(product).includes(word))) ? NAMED * 2 : 0)

/** What of its menu is asked for: the closest first, or else all of that kind; without any such thing all of it. Who eats no beef is shown none. */
export function menuFor(shop: Shop, asker: { town: Town }, search: Partial<Search>): Product[] {
  const { without = [], need, asked } = search
  const all = menuOf(shop, asker).filter(({ name, category }) => !without.some(thing => `${name},${category}`.includes(thing)))
  // A dog of 25 pounds is no small one.
  const fitting = all.filter(({ description }) => typeof missed(measuresIn(description), asked?.measures ?? []) !== 'object')
  const menu = fitting.length ? fitting : all
  const weighed = menu.map(product => ({ product, weight: weightOf(product, search) }))
  const most = Math.max(...weighed.map(({ weight }) => weight))
  if (most >= NAMED) return weighed.filter(({ weight }) => weight * 2 >= most).sort((a, b) => b.weight - a.weight).map(({ product }) => product)
  const ofKind = menu.filter(product => need?.found.some(word => textOf(product).includes(word)))
  return ofKind.length ? ofKind : menu
}
/** So much a product fits whose name holds a word of the question. */
export const NAMED = 2

export const within = (products: Product[], budget: number | undefined) => budget ? products.filter(({ price }) => price <= inFen(budget)) : products
