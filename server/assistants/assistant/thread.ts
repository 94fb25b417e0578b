/** All that was told in a talk, and which of it a sentence speaks of: by what they say of it, and how long ago that was. */
import { literally } from '../../../src/shared/literally'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Post } from '../../messaging/community/tables'
import { amenities } from '../../tools/hearing/conditions'
import { needOf } from '../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { isTelling, plainly } from '../../tools/hearing/words'
import { isOnly, partsIn, replaced } from '../talk/parts'
import { withoutAsides } from '../talk/readings'
import { lastTold, RECENT, type Turn } from '../talk/turn'
import type { Asker } from './asker'
import { type Note, noteIn, noteOfService } from './community/notes'
import { PROMOTION } from './find/lines'
import { productsOf, shopOf } from './find/town'
import { wareOf } from './find/wares'
import { inFigures, UNIT } from './hear/counts'
import { namesIn } from './hear/ears'
import { hearWares, type Sentence } from './hear/kinds'
import { shopsLike } from './hear/names'
import { type Placed, placed, type Places, without } from './hear/places'
import { weigh } from './hear/weighing'
import type { Answer } from './reply'
import { promotionsOf } from './tell/lists'

/** What an answer shows first; a promotion is its shop's. */
export function shownBy({ products, shops, told = products?.at(0), services = [], posts = [], priced }: Answer): Pick<Turn, 'cards' | 'shopId' | 'product' | 'notes' | 'priced'> {
  const promoted = posts.at(0)?.type === PROMOTION ? posts[0].shopId : undefined
  const notes = [...services.map(({ id }) => ({ list: 'services' as const, id })), ...posts.map(({ id }) => ({ list: 'posts' as const, id }))]
  const cards = products?.map(({ name, shopId }) => ({ called: name, shopId })) ?? shops?.map(({ name, id }) => ({ called: name, shopId: id }))
  return { cards, product: told?.name, shopId: told?.shopId ?? shops?.at(0)?.id ?? promoted ?? undefined, notes, priced }
}

type Shown = NonNullable<Turn['notes']>[number]
/** A shop, one thing of it, or what neighbours wrote. */
export type Told = { shop: Shop; product?: Product; note?: undefined; shown?: undefined } | { shop?: undefined; product?: undefined; note: Note; shown: Shown }

/** An answer that showed nothing may name a shop: "你的推拿卡在松竹推拿". All their cards name none. */
function shopOfTurn({ town }: Asker, { answer, shopId, notes, isOwn }: Turn): Shop | undefined {
  const named = shopId || notes?.length ? [] : shopsLike(town, answer).filter(({ name }) => answer.includes(name))
  return shopOf(town, shopId) ?? (isOwn && named.length > 1 ? undefined : named.at(0))
}

/** What comes first is meant by who names nothing. */
function toldIn(asker: Asker, turn: Turn): Told[] {
  const { town } = asker
  const thingOf = (shop: Shop | undefined, name?: string): Told[] => shop ? [{ shop, product: productsOf(town, shop.id).find(product => product.name === name) }] : []
  const notes = (turn.notes ?? []).flatMap((shown): Told[] => {
    const post = shown.list === 'posts' && town.posts.find(({ id }) => id === shown.id)
    const service = shown.list === 'services' && town.services.find(({ id }) => id === shown.id)
    return post ? [noted(asker, post)] : service ? [{ note: noteOfService(service), shown }] : []
  })
  const first = thingOf(shopOfTurn(asker, turn), turn.product)
  return [...first, ...(turn.cards ?? []).flatMap(({ called, shopId }) => thingOf(shopOf(town, shopId), called)), ...notes]
}

const noted = ({ store }: Asker, post: Post): Told => ({ note: noteIn(store, post), shown: { list: 'posts', id: post.id } })

/** The last first, then what else these shops have, and neighbours at whom they point: "阿强那个". */
function thingsTold(asker: Asker, turns: Turn[], said: string): Told[] {
  const things = turns.slice(-RECENT).toReversed().flatMap(turn => toldIn(asker, turn))
  const shops = [...new Set(things.flatMap(({ shop }) => shop ?? []))]
  const called = asker.town.services.flatMap((service): Told[] => turns.length && service.contactName && said.includes(`${service.contactName}那`) && !needOf(service.contactName) ? [{ note: noteOfService(service), shown: { list: 'services', id: service.id } }] : [])
  return [...things, ...shops.flatMap(shop => productsOf(asker.town, shop.id).map(product => ({ shop, product }))), ...promotionsOf(shops, asker).map(post => noted(asker, post)), ...called]
}

interface Spoken { weight: number; places: Places }

const runOf = (at: number, { length }: string) => Array.from({ length }, (_, index) => at + index)
/** A price or a person tells it from all others; what any of the kind is called tells less than its own name. */
const [PRICE, PERSON, KIND] = [3, 3, 0.6]

/** Where a sentence speaks of it, and how surely: by its name, its kind or its price. */
function spokenOf({ shop, product, note }: Told, words: Placed[], sentence: Sentence): Spoken {
  if (product) {
    const price = new RegExp(`(?<![\\d.])${product.price / 100}(?![\\d.个人位点号米])`).exec(sentence.text)
    const named = weigh(wareOf(product, shop), words, sentence)
    return { weight: (price ? PRICE : 0) + (named?.weight ?? 0), places: new Set([...named?.places ?? [], ...price ? runOf(price.index, price[0]) : []]) }
  }
  if (shop) {
    const called = [shop.name, ...shop.tags, ...shop.profileTags].join()
    const places = sentence.kinds.filter(({ word, found }) => !amenities.get(word) && [word, ...found].some(one => called.includes(one))).flatMap(({ places }) => places)
    return { weight: places.length * KIND, places: new Set(places) }
  }
  const places = words.filter(({ word }) => word.length > 1 && isTelling(word) && note.title.includes(word)).flatMap(({ word, at }) => runOf(at, word))
  const whom = note.whom ? sentence.text.indexOf(note.whom) : -1
  return { weight: places.length + (whom < 0 ? 0 : PERSON), places: new Set([...places, ...whom < 0 ? [] : runOf(whom, note.whom)]) }
}

/** Points at something that was told. */
const POINTS = /的?[这那](?!么)[家个款种张份条套位样次边里]?(?:店|家)?|(?<!其)[他她它]们?家?/g

export interface Meant { told?: Told; isNamed: boolean; /** What they say besides naming it. */ rest: string }

export function meantIn(asker: Asker, turns: Turn[], said: string): Meant {
  const sentence = hearWares(said)
  const words = placed(sentence.rest)
  const all = thingsTold(asker, turns, said).map(told => ({ told, ...spokenOf(told, words, sentence) }))
  // Of what is spoken of alike the last is meant; a single sign is a chance: "一节课".
  const named = all.filter(({ places }) => places.size > 1)
  const best = named.reduce((best, one) => best.weight >= one.weight ? best : one, named[0]) ?? all.at(0)
  const isNamed = named.length > 0
  // Where nothing was found, what was told before is meant by nobody who doesn't name it.
  return { told: isNamed || !lastTold(turns)?.isNowhere ? best?.told : undefined, isNamed, rest: without(sentence.text, best?.places ?? new Set()).replace(POINTS, ' ').replace(/ +/g, ' ').trim() }
}

const NTH = new RegExp(`第(${NUMBER})[家个款]`)
const SHOP = /(?<!其)[他她它]们?家|[他它]们|[这那]家店?|[这那]店/
const THING = /(?<=的)那[个款份碗杯](?!人|月|时)/
/** "四个小时的" */
const FIGURED = new RegExp(`${NUMBER}个?(?:${UNIT}|钟头)的`, 'g')
const WHICH = /^(?:[这那]?两家)?哪[家个](?:离我)?[更比较]*(?:[近远好贵]|便宜|划算|评分|环境)/

/** With the names of what it points to, "第二家", "火锅那家", "36的那个"; and whole, where it only names another: "那夜潮呢". */
export function completed(asker: Asker, said: string, turns: Turn[]): string {
  const { text: core, isCorrected } = withoutAsides(said)
  const last = turns.at(-1)
  if (!last) return core
  const names = (text: string) => namesIn(asker, text)
  const shopsIn = (text: string) => names(text).filter(({ kind }) => kind === 'shop').map(({ called }) => called)
  const list = turns.findLast(({ cards = [] }) => cards.length > 1)?.cards
  const [named] = shopsIn(core)
  const { told, isNamed } = meantIn(asker, turns, named ? '' : plainly(core))
  // "安家茶那家" says which, and so does "烧烤那家" where none was told.
  const isOther = named ? new RegExp(`${literally(named)}的?[这那]`).test(core) : !isNamed && names(core).some(({ called }) => new RegExp(`${literally(called)}的?[这那]家`).test(core))
  const shop = told?.shop?.name ?? turns.flatMap(({ question }) => shopsIn(question)).at(-1)
  const shelf = told?.shop ? productsOf(asker.town, told.shop.id) : []
  const figured = (said: string) => shelf.filter(({ name }) => inFigures(name).startsWith(inFigures(said).slice(0, -1)))
  const text = core.replace(NTH, (nth, number: string) => list?.at(numberOf(number) - 1)?.called ?? nth).replace(SHOP, they => isOther ? they : shop ?? they)
    .replace(THING, it => isNamed && !last.isOwn && !last.priced && told!.product?.name.replace(/[（(].*/, '') || it).replace(FIGURED, said => figured(said).length === 1 ? figured(said)[0].name : said)
  const parts = partsIn(text, names)
  const isBare = isOnly(text, parts, '')
  const two = WHICH.test(text) ? new Set(turns.slice(-2).flatMap(({ answer }) => shopsIn(answer))) : undefined
  if (two?.size === 2) return `${[...two].join('和')}${text}`
  // "那第二家呢" asks how that one is, "那夜潮呢" the last question of another, and so does "不是这种，是高压锅".
  if (isBare && NTH.test(core)) return parts[0].called
  return isBare && (isCorrected || /[呢咧]$/.test(text)) ? replaced(completed(asker, last.question, turns.slice(0, -1)), parts, names) : text
}
