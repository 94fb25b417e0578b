/** Finds the shops and the goods that answer a search, before anything is chosen among them. */
import type { Product } from '../../../catalog/products/tables'
import { type Found, searchAmong } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import { isParticular, isWork, type Need, plainWords } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { type Asker, isIn } from '../asker'
import { isOfPlace } from '../hear/asides'
import type { Search } from '../hear/search'
import { productsLike } from './likely'
import { coreOf, isCalled } from './menu'
import { isGeneral } from './missing'
import { productsOf, shopOf } from './town'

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

/** What is bought is shown itself, and so is a dish that is called by its name. */
export function goodsFor(asker: Asker, search: Search, shops: Found<Shop>[]): Found<Product>[] {
  const { town, district } = asker
  const { need, said = '', asked: { text }, fact } = search
  if (asksForPlace(search)) return []
  const isNear = ({ shopId }: Product) => { const shop = shopOf(town, shopId); return shop !== undefined && isIn(shop, district) }
  const whole = text.replaceAll(' ', '')
  const called = productsLike(asker, text).filter(product => coreOf(product).length > 2 && whole.includes(coreOf(product)) && isNear(product))
  if (called.length) return called.map(row => ({ row, weight: row.name.length }))
  const isServiceName = need?.verb === '找' && [need.name, ...need.found, ...need.any].includes(said)
  const isPriced = fact === 'price' && said.length > 1 && !isServiceName
  if (!isPriced && need?.verb !== '买') return []
  const shelf = shops.flatMap(({ row }) => productsOf(town, row.id)).sort((a, b) => a.id - b.id)
  const priced = isPriced ? shelf.filter(product => isCalled(product, said) && isNear(product)) : []
  if (priced.length || need?.verb !== '买') return priced.map(row => ({ row, weight: 1 }))
  // What is named first is what is meant before all.
  const weightOf = (product: Product) => { const text = goodsText(product); return need.found.length - need.found.findIndex(word => text.includes(word)) }
  // Who buys 草莓 isn't sent to another town for 草莓厚乳.
  const exact = said && isParticular(need, said) ? shelf.filter(product => isCalled(product, said) && (isNear(product) || weightOf(product) <= need.found.length)) : []
  if (exact.length) return exact.map(row => ({ row, weight: 2 }))
  return isGeneral(search) ? shelf.map(row => ({ row, weight: weightOf(row) })).filter(({ weight }) => weight <= need.found.length) : []
}

const goodsText = ({ name, category, tags }: Product) => `${name},${category},${tags}`.toLowerCase()
