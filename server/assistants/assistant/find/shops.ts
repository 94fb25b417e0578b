/** Finds the shops and the goods that answer a search, before anything is chosen among them. */
import type { Product } from '../../../catalog/products/tables'
import { type Found, searchAmong } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import { isParticular, isWork, type Need, plainWords } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { type Asker, isIn } from '../asker'
import { isOfPlace } from '../hear/asides'
import type { Search } from '../hear/search'
import { coreOf, isCalled } from './menu'
import { isGeneral } from './missing'
import type { Telling } from './telling'
import { productsOf } from './town'

/** What weighs less is only told in passing. */
export const IN_MENU = 4
const OF_KIND = 3
const IN_NAME = 8

/** Who asks for 热干面 gets it, where there is some, before other noodles. A cake shop has 牛奶吐司, and no milk. */
export function shopsFor(asker: Asker, search: Search, words: string[]): Found<Shop>[] {
  const { need, said = '', amenities } = search
  // A place to be is nobody who comes to the house.
  const fitting = shopsFitting(asker, words, need, said).filter(({ row }) => row.type !== 3 || (!need || need.verb === '找') && (words.length || need?.categories || amenities.length))
  const named = need && said.length > 1 ? shopsWith(asker, [said]).filter(({ weight }) => weight >= IN_MENU) : []
  const kin = named.filter(({ row }) => fitting.some(found => found.row === row))
  // Who grinds knives is found by their own word for it, whoever else comes to the house.
  const isOwnWord = ({ name, tags, profileTags }: Shop) => [name, ...tags, ...profileTags].some(word => word.includes(said))
  const sells = ({ id }: Shop) => productsOf(asker.town, id).some(({ name }) => name.endsWith(said))
  const exact = kin.length ? kin : named.filter(({ row }) => need?.verb === '找' ? isWork(said) || isOwnWord(row) : need && isParticular(need, said) && sells(row))
  if (exact.some(({ row }) => isIn(row, asker.district))) return exact
  return fitting
}

/** Those that have what is known of it, or call themselves by its plain name. Where there are none, that stands on a menu, is a shop's kind or what was said. */
function shopsFitting(asker: Asker, words: string[], need: Need | undefined, said: string): Found<Shop>[] {
  const plain = need ? plainWords(need) : []
  const goods = need?.goods.map(word => word.length > 1 ? word : `${word}$`) ?? []
  const known = shopsWith(asker, [...words, ...goods], need)
  if (!plain.length) return known
  const others = shopsWith(asker, plain, need).filter(({ row }) => !known.some(found => found.row === row))
  // 鲜果茶 makes nobody a fruit shop.
  const named = others.filter(({ row: { name, tags, profileTags } }) => plain.some(word => name.includes(word) || tags.includes(word) || profileTags.includes(word)))
  if (known.length || named.length) return [...known, ...named]
  // Who knows a shop that has it isn't sent to one that is only of the kind.
  if (others.length || asker.besides) return others
  const called = said.replace(/店$/, '')
  return searchAmong(asker.store, 'shop', asker.town.shops, [[need!.name, ...called.length > 1 ? [called] : []]]).filter(({ weight }) => weight === OF_KIND || weight === IN_NAME)
}

const tells = ({ intro }: Shop, word: string) => word.length > 1 && wordsIn(plainly(intro)).includes(word)

/** By name, tags and menu; an introduction counts for what it says as a word, and by no chance of its characters. */
function shopsWith({ store, town }: Asker, words: string[], need?: Need): Found<Shop>[] {
  const categories: number[] | undefined = need?.categories
  const found = searchAmong(store, 'shop', town.shops, words.length ? [words] : [])
    .filter(({ row }) => !categories || categories.includes(row.categoryId))
    .filter(({ row, weight }) => !words.length || weight >= IN_MENU || words.some(word => tells(row, word)))
  // What answers less than half as well as the best is left out.
  return found.filter(({ weight }) => weight * 2 >= found[0].weight)
}

/** "书店几点关" and "24小时便利店" are about the shop, not about its goods. */
const asksForPlace = ({ asked, open, amenities }: Search) => isOfPlace(asked.text) || open === 'now' || open?.at !== undefined || amenities.length > 0

/** What is bought is shown itself, and so is a dish of which the price is asked. */
export function goodsIn({ district }: Pick<Asker, 'district'>, search: Search, told: Telling[]): Found<Product>[] {
  const { need, said = '', fact, asked: { text } } = search
  if (asksForPlace(search)) return []
  const goods = told.flatMap(({ shop, product, share }) => product ? { row: product, weight: share, isNear: isIn(shop, district) } : [])
  // 热干面 is called just so in another town alone.
  const called = goods.filter(({ row, isNear }) => isNear && coreOf(row).length > 2 && text.replaceAll(' ', '').includes(coreOf(row)))
  if (called.length || need?.verb !== '买' && !(fact === 'price' && said.length > 1)) return called
  const named = said ? goods.filter(({ row }) => isCalled(row, said)) : []
  return named.length || need?.verb !== '买' || !isGeneral(search) ? named : goods.filter(({ row: { name, category, tags } }) => !need.found.length || need.found.some(word => `${name},${category},${tags}`.includes(word)))
}
