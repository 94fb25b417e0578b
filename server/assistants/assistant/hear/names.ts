/** Finds the town's own names and words in what somebody says. */
import { literally } from '../../../../src/shared/literally'
import { type Shop, shops as records } from '../../../catalog/shops/tables'
import { keptWith } from '../../../core/kept-with'
import { pathOf } from '../../../tools/geography/regions'
import { needOf } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { type Asker, isIn } from '../asker'
import { PROMOTION } from '../find/lines'
import { grouped, shopOf, type Town } from '../find/town'
import { waresAt } from '../find/wares'
import { isAsking, WHICH_OF_THEM } from './question'
import { waresMeant } from './wanted'

const SHORTEST = 2

export interface Named { shop: Shop; called: string }

const beginnings = new WeakMap<readonly Shop[], Map<string, Shop[]>>()

/** Those whose names begin with two signs that stand in the text: a city has too many shops to hold each against every sentence. */
export function shopsLike({ shops }: Pick<Town, 'shops'>, text: string): Shop[] {
  const known = beginnings.get(shops) ?? grouped(shops, ({ name }) => name.slice(0, SHORTEST))
  beginnings.set(shops, known)
  const said = new Set(Array.from({ length: text.length - 1 }, (_, at) => text.slice(at, at + SHORTEST)))
  return [...said].flatMap(beginning => known.get(beginning) ?? []).sort((a, b) => a.id - b.id)
}

/** One question is read several times. */
const keep = keptWith<Named[]>()

/** The shops that a text names, each by as little as the beginning of its name when no other record has that word. */
export const shopsNamed = (town: Town, text: string): Named[] => keep(town, text, () => findNamed(town, text))

/** Those that closed for good, where no open one is meant. */
export const closedNamed = ({ store, town }: Pick<Asker, 'store' | 'town'>, text: string): Named[] =>
  shopsNamed(town, text).length ? [] : shopsNamed({ ...town, shops: store.kept(records, { closed: true }) }, text)

function findNamed(town: Town, text: string): Named[] {
  const words = wordsIn(text)
  const like = shopsLike(town, text).map(shop => ({ shop, called: beginningIn(text, shop.name) }))
    // 毛球 isn't named by who plays 羽毛球.
    .filter(({ called }) => !words.some(word => word.indexOf(called) > 0))
  const parts = new Set(like.flatMap(({ shop, called }) => called === shop.name ? [] : called))
  const common = new Set([...parts].filter(called => isCommon(town, called)))
  return like
    .filter(({ shop, called }) => called === shop.name || !common.has(called))
    .sort((a, b) => b.called.length - a.called.length)
}

/** The shop whose promotion they call by its title: "夜宵烤串拼盘那个优惠". */
export const shopPromoting = ({ posts, shops }: Town, text: string): Named[] =>
  posts.filter(({ type, title }) => type === PROMOTION && title.length > SHORTEST && text.includes(title)).flatMap(({ shopId }) => shopOf({ shops }, shopId) ?? []).slice(0, 1).map(shop => ({ shop, called: '' }))

/** Looks for any shop that has it. */
const LOOKS = /[吃喝买送带]点?什么|哪[里家儿吃喝买]|附近|最近的|推荐|找|别的|其他|除了|想(?!问)|买点|请[^ ]{1,3}吃/
export const looksForAny = (text: string) => LOOKS.test(text)
/** Speaks of none that it has in mind. */
const FINDS = new RegExp(`${LOOKS.source}|哪|最|比|有没有|有[^ ]*(?:[吗不没]|没有)(?= |$)|多少钱|订|要[^ ]*的(?= |$)`)
const ENDING = 2

/** What a shop is called by the end of its name, where that begins what they say: 花坊, 老火锅. A cake's 造型 is no barber. */
const endingIn = (text: string, name: string) => !text.includes(name.slice(-ENDING)) ? undefined : Array.from(name, (_, start) => name.slice(start)).find(end => end.length >= ENDING && text.includes(end) && new RegExp(`(?:^|[ ，,去在到家问那吃]|卖[^ ]{1,4}的)${literally(end)}`).test(text))

/** The shop that they mean by the end of its name: 老火锅. */
export function shopMeant({ town, district }: Pick<Asker, 'town' | 'district'>, text: string): Named | undefined {
  const [ended, ...others] = town.shops.flatMap(shop => {
    const called = endingIn(text, shop.name)
    return called && isIn(shop, district) ? [{ shop, called }] : []
  })
  const meant = others.length ? undefined : ended
  return meant && !FINDS.test(text.slice(0, text.indexOf(meant.called)).replace(WHICH_OF_THEM, '')) && text.length > meant.called.length + SHORTEST ? meant : undefined
}

/** "上门看一下收钱不" looks for nobody. */
const asksOfShop = (text: string): boolean => isAsking(plainly(text)) && !FINDS.test(plainly(text).replace(/[^ ]*多少钱[^ ]*/g, '').replace(WHICH_OF_THEM, ''))

/** The one shop that sells the things they name: "奶瓶拆开了还能退吗" is asked of it. */
export function sellerMeant(asker: Asker, text: string): Named | undefined {
  if (!asksOfShop(text)) return undefined
  const { wanted } = waresMeant(waresAt(asker, [], text), text)
  const [id, ...others] = new Set(wanted.map(({ ware }) => ware.shopId))
  const shop = others.length ? undefined : shopOf(asker.town, id)
  return shop && { shop, called: '' }
}

function beginningIn(text: string, name: string): string {
  let length = 0
  while (length < name.length && text.includes(name.slice(0, length + 1))) length++
  return name.slice(0, length)
}

/** The shop whose name begins like a word, but for one character: 安佳茶 means 安家茶. */
export const shopLike = ({ shops }: Town, word: string) =>
  shops.find(({ name }) => word.length > SHORTEST && Array.from(word).filter((char, index) => char !== name[index]).length === 1)

export interface Region { district: string; called: string }

const regions = new WeakMap<readonly Shop[], Region[]>()

/** The districts of a town, by their own names and those of their cities. Thousands of shops stand in a few. */
function regionsOf({ shops }: Town): Region[] {
  const known = regions.get(shops) ?? [...new Set(shops.map(({ districtCode }) => districtCode))].flatMap(code => {
    const { city, district } = pathOf(code)
    return [city, district].map(name => ({ called: name.slice(0, -1), district })).filter(({ called }) => called.length >= SHORTEST)
  })
  regions.set(shops, known)
  return known
}

/** The district that a text names, also by its city, and the word for it: 武汉 leads to 洪山区. Who has something sent there buys it here. */
export const districtNamed = (town: Town, text: string): Region | undefined =>
  regionsOf(town).find(({ called }) => text.includes(called) && new RegExp(`(?<![寄送带发][到去回给]?)${literally(called)}`).test(text))

export const NEXT_TO = ['附近', '旁边', '周边', '门口', '对面', '楼下', '隔壁', '边上', '这边', '那边']

/** Several have a word that the name of one begins with. */
function isCommon({ shops, products }: Town, word: string): boolean {
  if (needOf(word)) return true
  const [own, ...others] = shops.filter(({ name, address }) => name.includes(word) || address.includes(word))
  return others.length > 0 || products.some(({ shopId, name }) => shopId !== own.id && name.includes(word))
}
