/** What a shop has of what they ask for: "有没有不带奶的，十五块以内", "有哪些汤". */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import { meantOf, priced, within } from '../find/menu'
import { ofSize } from '../hear/choices'
import { leftOver } from '../hear/left'
import { withoutRefusals } from '../hear/refusals'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { unwritten } from './shop-words'
import { asks } from './suggestions'

/** What the size costs that they want, or that the shop has none: "八寸的" is no cake of six. */
export function sizeWords(shop: Shop, { asides: { size } }: Search, menu: readonly Product[]): string {
  if (!size) return ''
  const [found] = menu.flatMap(product => ofSize(product, size) ?? [])
  const others = menu.at(0)?.specs.filter(({ name }) => name.replace(/[^寸码]/g, '') === size.replace(/[^寸码]/g, '')) ?? []
  if (!found && others.length) return `没有${size.toUpperCase()}的，有${others.map(({ name }) => name).join('、')}。`
  return found ? `${size.toUpperCase()}的${inYuan(found.price)}元。` : unwritten(`${size.toUpperCase()}的价钱`, shop)
}

/** Nothing where they name none of its wares, and leave none out. */
export function tellMenu(asker: Asker, shop: Shop, search: Search): Answer & { /** Their conditions chose among its wares. */ isSure: boolean } | undefined {
  const { asked: { text, reply, topics }, budget, asides: { size } } = search
  const { products: wanted, isNamed, isChosen } = meantOf(shop, asker, search)
  if (!wanted.length || !isNamed && !isChosen) return undefined
  const fitting = within(wanted, budget)
  const products = fitting.length ? fitting : wanted.toSorted((a, b) => a.price - b.price)
  const sized = sizeWords(shop, search, products)
  // "有没有无糖的蛋糕" asks more than whether there is cake.
  const isOther = topics.some(({ said, isAside }) => !isAside && said.test(withoutRefusals(text)))
    || leftOver(withoutRefusals(text), [shop.name, shop.tags, ...wanted.map(({ name, category, description, tags }) => `${name}${category}${description}${tags}`)].join(), search).length > 0
  const first = !fitting.length ? `没有${budget}元以内的，最便宜的是${priced(products[0])}。` : reply?.yes === '有' && !sized && !isOther ? '有，' : ''
  return {
    isSure: !isOther && reply?.yes !== '够' && (isChosen || Boolean(budget ?? size) || reply?.yes === '有'),
    text: `${sized}${first}${shop.name}有${products.slice(0, 3).map(priced).join('、')}。${products[0].description}。`,
    products: products.slice(0, 6), suggestions: [asks('有优惠吗'), asks('几点关门')],
  }
}
