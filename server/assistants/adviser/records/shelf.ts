/** What stands in the shop's list: how many things, for how much, and what runs out. */
import { and, gte, inArray, sql } from 'drizzle-orm'
import { type Product, products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { soldPieces } from '../../../sales/purchases/tables'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { money, type Records } from '../ability'
import type { Asked } from '../question'
import { usual } from '../takings/usual'
import { listed } from './rows'

/**
 * Answers questions about the shop's products: what is on sale, at what price, and how much is
 * left. tellShelf and tellStock each read the products afresh and run down early returns, where
 * the first fit decides. tellStock hands questions of how much to prepare to usual.prepare, and
 * those of how long it lasts to tellDaysLeft. A stock that isn't a number means that nobody counts
 * it, so such products stay out of the stock lists. Prices are held in fen, while limits are
 * spoken in yuan.
 */
const SCARCE = 5
const MANY = 20

/** What can be bought; of what was taken down only who asks for it hears. */
export const onShelf = ({ store, shop, said }: Asked): Product[] => store.all(products, { shopId: shop.id, onSale: !/下架的.{0,6}[里中]/.test(said.about), deletedAt: null })

function tellShelf(asked: Asked): string {
  const { store, shop, goods, said: { about, limit } } = asked
  const all = store.all(products, { shopId: shop.id, deletedAt: null })
  const off = all.filter(({ onSale }) => !onSale)
  // Dearest first; the answers for dearest and cheapest take the two ends of this list.
  const priced = onShelf(asked).sort((a, b) => b.price - a.price)
  // The limit itself belongs to both sides: at 30 yuan, a price of 3000 fen passes as "below" and
  // as "above".
  const on = limit ? priced.filter(({ price }) => limit.isBelow ? price <= limit.number * 100 : price >= limit.number * 100) : priced
  // Comes before the check for an empty shelf, so a named product that was taken down still gets
  // its answer.
  if (goods) return goods.rows.map(({ name, price, onSale }) => `${name}${money(price)}，${onSale ? '在售' : '现在下架了'}。`).join('')
  if (!priced.length) return '店里还没有在售的商品。'
  const tell = ({ name, price }: Product) => `${name}（${money(price)}）`
  if (limit) return tellWhich(`${limit.number}元${limit.isBelow ? '以下' : '以上'}`, on)
  if (/没有?图|没照片/.test(about)) return tellWhich('没有照片', all.filter(({ pictures }) => !pictures.length))
  if (/下架|下着|没上架/.test(about)) return tellWhich('下架了', off)
  const [dear, cheap] = [/最贵|[最价].{0,4}高/.test(about), /便宜|最低/.test(about)]
  // No limit is left at this point, so on is the same list as priced, which was found not to be
  // empty; both ends exist.
  if (dear || cheap) return [dear && `最贵的是${tell(on[0])}`, cheap && `最便宜的是${tell(on.at(-1)!)}`].filter(Boolean).join('，') + '。'
  const count = `在售${on.length}个商品${off.length ? `，下架${off.length}个` : ''}`
  return /几|多少[个种样件商项东]|多少$/.test(about) && !/价/.test(about) ? `${count}。` : `${count}：${listed(on.map(tell), MANY)}。`
}

const tellWhich = (what: string, found: Product[]) => found.length ? `${what}的有${found.length}个：${listed(found.map(({ name }) => name), MANY)}。` : `没有${what}的商品。`

export const MATERIALS = '原料、包装和杯子的库存App里不记。'
/** With these they speak of all their goods. */
const OWN_WORDS = /[货店]|库|商品|东西|样|种|件|时候|天|市场|冰箱|架|项目|人/
const LATELY = 30

/** "还够卖几天", at the speed of the last weeks. */
export function tellDaysLeft({ store }: Asked, all: Product[]): string {
  // Zero is a number too, so a product that is sold out stays counted.
  const counted = all.filter(({ stock }) => typeof stock === 'number')
  const sold = new Map(store.db.select({ id: soldPieces.productId, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces)
    .where(and(inArray(soldPieces.productId, counted.map(({ id }) => id)), gte(soldPieces.day, dayAfter(dayOf(), -LATELY)))).groupBy(soldPieces.productId).all().map(({ id, count }) => [id, count]))
  // Products without sales are dropped, since a rate of zero gives no number of days. With 20 in
  // stock and 60 sold in 30 days, 2 go a day and 10 days are left; part days are rounded down.
  const left = counted.flatMap(({ id, name, stock }) => sold.get(id) ? [{ name, stock: stock!, days: Math.floor(stock! / (sold.get(id)! / LATELY)) }] : []).sort((a, b) => a.days - b.days)
  return left.length ? `照近${LATELY}天在App里的卖法，最先卖完的是${left[0].name}：剩${left[0].stock}份，还够${left[0].days}天。${MATERIALS}` : `近${LATELY}天在App里没有卖出过，算不出够几天。${MATERIALS}`
}

/** Something that they name, and that no product is called by. */
export function unknownThing({ store, shop, said: { about } }: Asked): string | undefined {
  const own = store.all(products, { shopId: shop.id, deletedAt: null }).map(({ name, category }) => name + category).join()
  // Gives the first noun of two or more characters that is no general word and appears in no
  // product's name or category; undefined if there is none.
  return wordsIn(about).find(word => word.length > 1 && isNoun(word) && !OWN_WORDS.test(word) && !/饮|茶|价|钱|招牌/.test(word) && !own.includes(word))
}

function tellStock(asked: Asked): string {
  const { said: { about, days }, goods, before } = asked
  if (/(?:备|进|订|要)(?:多少|几)|多备|几杯|准备/.test(about)) return usual.prepare.answer(asked)
  // "还有货吗" goes on with what they spoke of.
  const named = (goods ?? (/[哪都]|什么|啥/.test(about) ? undefined : before?.goods))?.rows
  const other = wordsIn(about).find(word => word.length > 1 && isNoun(word) && !OWN_WORDS.test(word))
  // Without this, a question about something not recognised as a product would be answered with
  // the stock of the whole shelf.
  if (!named && other && /还[有剩够]|够不够|几|多少/.test(about)) return `商品里没有“${other}”。${MATERIALS}`
  // The filter makes a new list, so sorting it leaves the rows of the named goods in their order.
  const counted = (named ?? onShelf(asked)).filter(({ stock }) => typeof stock === 'number').sort((a, b) => a.stock! - b.stock!)
  if (!counted.length) return `${named ? named[0].name : '在售的商品'}没有设库存，一直能卖。${MATERIALS}`
  // A day still to come is taken as asking whether the stock lasts until then.
  if (/几天|多久/.test(about) || days.some(({ from }) => from > dayOf())) return tellDaysLeft(asked, counted)
  const tell = ({ name, stock }: Product) => `${name}${stock}份`
  if (named || /(?<!没)库存(?!.*[够缺不])|盘点|还[有剩]多少|还剩(?:什么|啥|几)|还有(?:什么|啥)(?!没)/.test(about)) return `库存从少到多：${listed(counted.map(tell), MANY)}。${MATERIALS}`
  const low = counted.filter(({ stock }) => stock! <= SCARCE)
  // Zero is told as sold out instead of "0 left". If nothing is at 5 or below, the first of the
  // sorted list has the smallest stock, so every counted product has at least that many.
  return low.length ? `要补的有${low.length}样：${listed(low.map(({ name, stock }) => `${name}（${stock ? `剩${stock}` : '卖完了'}）`), MANY)}。` : `暂时不用补，在售的商品都还有${counted[0].stock}份以上。${MATERIALS}`
}

export const shelf = {
  shelf: { answer: tellShelf, never: 'time' },
  stock: { answer: tellStock, never: 'time' },
} satisfies Records
