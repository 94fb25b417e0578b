/** What a shop sells, and what of it a question is about. */
import { inFen, inYuan } from '../../billing/money/amounts'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { isNoun, isTelling, plainly, wordsIn } from '../../tools/hearing/words'
import { likeness } from './names'
import { productsOf, type Town } from './town'

/** The bestsellers first. */
export const menuOf = (shop: Shop, { town }: { town: Town }) => productsOf(town, shop.id).toSorted((a, b) => b.sales - a.sales)

export const priced = ({ name, price }: Product) => `${name}${inYuan(price)}元`

const cores = new WeakMap<Product, string>()

/** A name in everyday words, without what it adds in brackets; a city has too many products to calculate it at each question. */
export function coreOf(product: Product): string {
  const core = cores.get(product) ?? plainly(product.name.replace(/[（(\s].*/, ''))
  cores.set(product, core)
  return core
}

/** 牛肉面 is 牛肉热干面 on the menu, 蛋酒 米酒冲蛋, 冰美式 橙汁美式 and 裙子 连衣裙; on a shelf 土鸡蛋 is no 土鸡. */
export function isCalled(product: Product, said: string): boolean {
  const stem = said.replace(/(?<=.)[子店]$/, '').replace(/^[冰热](?=..|[汤茶面])/, '')
  const core = coreOf(product)
  if (`${product.category},${product.tags}`.includes(stem)) return true
  if (product.type !== 1) return Array.from(stem).every(char => core.includes(char))
  return new RegExp(Array.from(stem, char => `\\u{${char.codePointAt(0)!.toString(16)}}`).join('.*') + '$', 'u').test(core)
}

/** Tells of any product how much of a question its name holds, and half as much what is said of it: 烫头发 is nearest to 纹理烫. */
export function fitFor(text: string): (product: Product) => number {
  const single = wordsIn(text).filter(word => isTelling(word) && !isNoun(word) || /^[狗猫]$/.test(word)).map(word => word[0]).filter(char => !EVERYDAY.includes(char))
  return product => {
    const core = coreOf(product)
    return 2 * (Math.max(likeness(text, core), likeness(text, product.category)) + single.filter(char => core.includes(char)).length) + likeness(text, product.description)
  }
}
const EVERYDAY = '一节次理发带菜有是能要想去来到吃喝买卖找做用开点好店家钱送人大小多少会给看说下上'

/** Who eats no beef is shown none. */
const REFUSES = /(?:不吃|不要|不能吃|不喜欢|不放|对)([^ ]{2})/

/** What of its menu is asked for: the closest first; without any such thing all of it. */
export function menuFor(shop: Shop, asker: { town: Town }, text: string): Product[] {
  const [, refused] = REFUSES.exec(text) ?? []
  const menu = menuOf(shop, asker).filter(({ name }) => !refused || !name.includes(refused))
  const fit = fitFor(text)
  const most = Math.max(...menu.map(fit))
  return most < NAMED ? menu : menu.filter(product => fit(product) * 2 >= most).sort((a, b) => fit(b) - fit(a))
}
/** So much a product fits whose name holds a word of the question. */
export const NAMED = 2

export const within = (products: Product[], budget: number | undefined) => budget ? products.filter(({ price }) => price <= inFen(budget)) : products
