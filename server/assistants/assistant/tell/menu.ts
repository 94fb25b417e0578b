/** What a shop has of what they ask for: "有没有不带奶的，十五块以内", "有哪些汤". */
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import { meantOf, priced, within } from '../find/menu'
import { leftOver } from '../hear/left'
import { withoutRefusals } from '../hear/refusals'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { asks } from './suggestions'

/** Nothing where they name none of its wares, and leave none out. */
export function tellMenu(asker: Asker, shop: Shop, search: Search): Answer & { /** Their conditions chose among its wares. */ isSure: boolean } | undefined {
  const { asked: { text, reply, topics }, budget } = search
  const { products: wanted, isNamed, isChosen } = meantOf(shop, asker, search)
  if (!wanted.length || !isNamed && !isChosen) return undefined
  const fitting = within(wanted, budget)
  const products = fitting.length ? fitting : wanted.toSorted((a, b) => a.price - b.price)
  // "有没有无糖的蛋糕" asks more than whether there is cake.
  const isOther = topics.some(({ said, isAside }) => !isAside && said.test(withoutRefusals(text)))
    || leftOver(withoutRefusals(text), [shop.name, shop.tags, ...wanted.map(({ name, category, description, tags }) => `${name}${category}${description}${tags}`)].join(), search).length > 0
  const first = !fitting.length ? `没有${budget}元以内的，最便宜的是${priced(products[0])}。` : reply?.yes === '有' && !isOther ? '有，' : ''
  return {
    isSure: !isOther && reply?.yes !== '够' && (isChosen || Boolean(budget) || reply?.yes === '有'),
    text: `${first}${shop.name}有${products.slice(0, 3).map(priced).join('、')}。${products[0].description}。`,
    products: products.slice(0, 6), suggestions: [asks('有优惠吗'), asks('几点关门')],
  }
}
