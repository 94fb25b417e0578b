/** All that a shop tells people, line by line, wherever it wrote it: each with what it is said of and, where it was said for certain days, for which. */
import { yuanWords } from '../../../billing/money/amounts'
import { described, tipsOf } from '../../../catalog/products/in-words'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { sentencesIn } from '../../../core/text'
import { dayOf } from '../../../core/town-time'
import { usesCompared } from '../../../loyalty/cards/record'
import type { Post } from '../../../messaging/community/tables'
import { notices } from '../../../messaging/notices/tables'
import { type Days, daysIn } from '../../../tools/hearing/period'
import type { Asker } from '../asker'
import { priceOfPost, termsOf } from '../tell/post-words'
import { grouped, ofShop, productsOf, tagsOf, type Town } from './town'

export interface Line {
  text: string
  /** Where it is told: a tip stands under what they sell, a letter reached the asker alone. */
  from: 'intro' | 'tag' | 'tip' | 'goods' | 'people' | 'card' | 'post' | 'letter' | 'review'
  /** The goods of which it is said; none where it holds for the whole shop. */
  goods?: Product[]
  /** The days that it speaks of: "周六上午十点开门", written on a Wednesday. */
  days?: Days
  /** When news were written. */
  day?: string
}

/** What a post is. */
export const [NOTICE, JOB, PROMOTION, SECOND_HAND] = [2, 3, 5, 6] as const

const known = new WeakMap<Shop, { sources: unknown[]; lines: Line[] }>()

/** A city has many shops: the lines of one are put together when it is asked about, and again when something of its own was changed. */
export function linesOf(shop: Shop, town: Town): Line[] {
  const { products, offSale, posts, people, cards, plans } = town
  const sources = [products, offSale, posts, people, cards, plans].flatMap((rows: readonly { shopId?: number | null }[]) => ofShop(rows, shop.id))
  const last = known.get(shop)
  if (last?.sources.length === sources.length && last.sources.every((source, place) => source === sources[place])) return last.lines
  const lines = [...ownLines(shop, town), ...goodsLines(productsOf(town, shop.id)), ...ofShop(posts, shop.id).flatMap(postLines)]
  known.set(shop, { sources, lines })
  return lines
}

/** What it told the asker in a letter counts too: "周六换磨豆机，十点开门". */
export const linesFor = (shop: Shop, { store, town, member }: Pick<Asker, 'store' | 'town' | 'member'>): Line[] => [
  ...member ? store.all(notices, { shopId: shop.id, memberId: member.id, deleted: false }, { order: '-at', limit: LETTERS }).flatMap(({ text, at }) => dated(sentencesIn(text), 'letter', at)) : [],
  ...linesOf(shop, town),
]
const LETTERS = 5

const ownLines = (shop: Shop, town: Town): Line[] => [
  ...[...sentencesIn(shop.intro), ...sentencesIn(shop.story)].map((text): Line => ({ text, from: 'intro' })),
  ...[...new Set([...tagsOf(shop, town), ...shop.type === 3 ? ['上门服务'] : []])].map((text): Line => ({ text, from: 'tag' })),
  ...ofShop(town.people, shop.id).map(({ name, description }): Line => ({ text: `${name}：${description}`, from: 'people' })),
  ...ofShop(town.cards, shop.id).map((card): Line => {
    const { name, price, uses, validDays, description } = card
    return { text: [`${name}${yuanWords(price)}元`, uses && `${uses}次`, usesCompared(card, productsOf(town, shop.id)), validDays && `${validDays}天内用完`, description].filter(Boolean).join('，'), from: 'card' }
  }),
  ...ofShop(town.plans, shop.id).map(({ paid, gift }): Line => ({ text: `储值卡充${yuanWords(paid)}元送${yuanWords(gift)}元`, from: 'card' })),
]

/** Each of its goods, and what is said of several; what is said of all is said of the shop. */
function goodsLines(menu: Product[]): Line[] {
  const said = menu.flatMap(product => {
    const { tastes, addons, serviceArea } = product
    const choices = [tastes.length && `可选${tastes.join('、')}`, ...addons.map(({ name, price }) => `${name}加${yuanWords(price)}元`), serviceArea && `服务区域：${serviceArea}`]
    return [...tipsOf(product), ...choices].flatMap(text => text ? { text, product } : [])
  })
  return [
    ...menu.map((product): Line => ({ text: described(product), from: 'goods', goods: [product] })),
    ...Array.from(grouped(said, ({ text }) => text), ([text, of]): Line => ({ text, from: 'tip', ...of.length < menu.length && { goods: of.map(({ product }) => product) } })),
  ]
}

function postLines(post: Post): Line[] {
  const { type, title, content, createdAt, extra, tags } = post
  if (type === JOB || type === PROMOTION) return [{ text: [title, priceOfPost(post), content.replace(/。$/, ''), extra?.requirements && `要求${extra.requirements}`, termsOf(post), ...tags].filter(Boolean).join('，'), from: 'post' }]
  return dated([title, ...sentencesIn(content)].filter(Boolean), 'post', createdAt)
}

/** One that names no day speaks of the same days as the one before it. */
function dated(texts: string[], from: Line['from'], at: string): Line[] {
  let days: Days | undefined
  return texts.map(text => {
    days = daysIn(text, dayOf(at)).days.at(0)?.ahead ?? days
    return { text, from, days, day: dayOf(at) }
  })
}
