/** What somebody calls by its name, and the town has none of. */
import type { Shop } from '../../../catalog/shops/tables'
import { isParticular, needOf } from '../../../tools/hearing/needs'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import type { Search } from '../hear/search'
import { linesOf } from './lines'
import { isCalled } from './menu'
import { productsOf } from './town'

/** None of these shops writes of it; empty where they want something that has no name here. */
export function missingFrom({ town }: Asker, search: Search, shops: Shop[]): string | undefined {
  const { need, said } = search
  if (!need || need.verb === '找' && !need.any.length) return undefined
  if (!said) return need.verb === '买' && !isGeneral(search) ? '' : undefined
  // 伙锅 is a slip for what they do have, and 提神 no thing.
  const words = wordsIn(said)
  const isName = said.length !== 2 || words.length === 1 && (isNoun(said) || need.verb === '找')
  // "豆浆油条" are two things, 冬阴功汤 is one.
  const things = words.every(word => needOf(word) === need && isParticular(need, word)) ? words : [said.replace(/^做(?=..)/, '')]
  const isThere = (shop: Shop) => things.some(thing => {
    const menu = productsOf(town, shop.id)
    // A shop that has just opened only writes what it will have: 充电器, for whatever.
    const written = menu.length ? thing : wordsIn(thing).at(-1)!
    return shop.name.includes(thing) || menu.some(product => isCalled(product, thing)) || linesOf(shop, town).some(({ text }) => text.includes(written))
  })
  return isName && isParticular(need, said) && !shops.some(isThere) ? said : undefined
}

/** Wants fruit or flowers, whichever. */
export function isGeneral({ need, said, asked: { text } }: Search): boolean {
  if (said) return !isParticular(need!, said)
  return !need?.found.length || [need.name, ...need.any].some(word => text.replaceAll(' ', '').includes(word))
}
