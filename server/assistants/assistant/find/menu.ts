/** What a shop sells, and what of it a search means. */
import { inFen } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { plainly } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { isMadeOf, refusalsIn, withoutRefusals } from '../hear/refusals'
import type { Search } from '../hear/search'
import { waresLike } from '../hear/wanted'
import { productsOf, type Town } from './town'
import { waresAt } from './wares'

/** The bestsellers first. */
export const menuOf = (shop: Shop, { town }: { town: Town }) => productsOf(town, shop.id).toSorted((a, b) => b.rankedSales - a.rankedSales)

export const within = (products: Product[], budget: number | undefined) => budget ? products.filter(({ price }) => price <= inFen(budget)) : products

const cores = new WeakMap<Product, string>()

/** A name in everyday words, without what it adds in brackets; a city has too many products to reckon it at each question. */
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
  return Array.from(stem).every(char => core.includes(char)) && (product.type !== 1 || core.endsWith(stem.at(-1)!))
}

interface Meant {
  /** The closest first. */
  products: Product[]
  /** They name such a thing, or its kind. */
  isNamed: boolean
}

/** What of its menu is asked for; without any such thing all of it. Who eats no beef is shown none. */
export function meantOf(shop: Shop, asker: Asker, { asked: { text }, without, need }: Search): Meant {
  const refused = [...without, ...refusalsIn(text)]
  const all = waresAt(asker, [shop]).filter(({ isCard }) => !isCard)
  const free = all.filter(ware => !refused.some(thing => isMadeOf(ware, thing)))
  const like = waresLike(free, withoutRefusals(text), need)
  const ofKind = free.filter(({ name, category }) => need?.found.some(word => `${name},${category}`.includes(word)))
  const others = (ofKind.length ? ofKind : free).toSorted((a, b) => b.rankedSales - a.rankedSales)
  const products = (like.length ? like : others).flatMap(({ product }) => product ?? [])
  return { products, isNamed: like.length > 0 }
}
export const menuFor = (shop: Shop, asker: Asker, search: Search): Product[] => meantOf(shop, asker, search).products
