/** What the shop sells: how well, for how much, and what runs out. */
import { and, eq, gte, lte, sql } from 'drizzle-orm'
import { type Period, periodsIn } from '../hearing/period'
import { type Product, products } from '../products/tables'
import { soldPieces } from '../purchases/tables'
import { dayOf } from '../town-time'
import { type Abilities, type Asked, money } from './ability'
import { productsNamed } from './named'

const TOP = 3
/**
 * A stock of exactly 5 is still told as scarce.
 */
const SCARCE = 5

/** How many pieces of each were sold on these days. */
const soldIn = ({ store, shop }: Asked, { from, to }: Period): Map<number, number> =>
  new Map(store.db.select({ id: soldPieces.productId, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces)
    .innerJoin(products, eq(products.id, soldPieces.productId)).where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).groupBy(soldPieces.productId).all().map(({ id, count }) => [id, count]))

/**
 * The shelf that the answers below rank and count: on sale and not deleted.
 */
const onShelf = ({ store, shop }: Asked) => store.all(products, { shopId: shop.id, onSale: true, deletedAt: null })

/** By what was ordered on the days that are named, else by all that was ever sold. */
function ranked(asked: Asked, worstFirst: boolean): string {
  // Takes the first named period that has begun. One called "今天" counts only if the question
  // itself has this word; otherwise the ranking goes by all that was ever sold.
  const [period] = periodsIn(asked.question).filter(({ name, from }) => from <= dayOf() && (name !== '今天' || asked.question.includes('今天')))
  const lately = period && soldIn(asked, period)
  // soldIn has no entry for a product without sales in the period, so a missing one counts as 0,
  // not as its lifetime sales.
  const sold = ({ id, sales }: Product) => lately ? lately.get(id) ?? 0 : sales
  // Asked about money, pieces are multiplied by the present price: 10 pieces at 2000 fen weigh
  // 20000 and come before 15 at 800, which weigh 12000.
  const weight = (product: Product) => sold(product) * (/赚|钱/.test(asked.question) ? product.price : 1)
  // "柠檬茶和橙橙茶哪个好卖" is about these two.
  const parts = asked.question.replace(/哪.*/, '').split(/[和跟与、，]|还是/).map(part => part.trim()).filter(part => part.length > 1)
  // Each part of the question is looked for on the shelf first, then through productsNamed. A part
  // that finds nothing yields an empty array, which flatMap drops.
  const compared = parts.flatMap(part => onShelf(asked).find(({ name }) => name.includes(part))?.id ?? productsNamed(asked.store, asked.shop, part)?.rows[0]?.id ?? [])
  // Two parts may find the same product, so different ids are counted. With fewer than two there
  // is nothing to set side by side and the whole shelf stays.
  const shelf = onShelf(asked).filter(({ id }) => new Set(compared).size < 2 || compared.includes(id)).sort((a, b) => worstFirst ? weight(a) - weight(b) : weight(b) - weight(a))
  const when = period?.name ?? ''
  if (!shelf.length) return '店里还没有在售的商品。'
  // The heaviest product stands first here, so if that one sold nothing, there is no best to name.
  if (!worstFirst && !sold(shelf[0])) return `${when || '在售的商品'}还没有卖出过。`
  if (new Set(compared).size > 1) return `${when}${shelf[0].name}卖得${worstFirst ? '少' : '多'}：${shelf.map(product => `${product.name}${sold(product)}份`).join('，')}。`
  // Who asks for each one gets the whole shelf, still in ranked order, not just the top few.
  if (/各|每[样款种个]|分别|都卖/.test(asked.question)) return `${when || '一共'}：${shelf.map(product => `${product.name}${sold(product)}份`).join('，')}。在柜台直接付的不记买了什么。`
  const told = shelf.slice(0, TOP).map(product => `${product.name}（${sold(product)}份）`).join('、')
  return worstFirst ? `${when}卖得最少的是${told}。可以换张照片，或者和热销的搭成套餐；还是不动，就下架。` : `${when}卖得最好的是${told}。`
}

/** "是不是该下了" wants a yes or no. */
const DROP = /要不要|是不是该|该不该|[下撤砍停留]了?[吧吗好呢]|留不留|还.{0,3}不.{0,2}[卖做]|不想[做卖]|[留值]|干脆|淘汰|保留|去掉|可以不/

/**
 * Judges a product by its place among those on sale, ordered by lifetime sales; periods play no
 * part.
 */
function tellDrop(asked: Asked): string {
  const { store, shop, question, before = '' } = asked
  // "是不是该下了" often names nothing, so the product may come from the question before.
  const named = productsNamed(store, shop, question) ?? productsNamed(store, shop, before)
  const shelf = onShelf(asked).sort((a, b) => a.sales - b.sales)
  // If neither question names a product, the one that sold least is judged.
  const product = named?.rows[0] ?? shelf[0]
  if (!product) return '店里还没有在售的商品。'
  // The search gives -1 for a product that was found by name but isn't on the shelf, which the
  // next line tells as already taken off.
  const place = shelf.findIndex(({ id }) => id === product.id)
  if (place < 0) return `${product.name}已经下架了。`
  // place counts from 0, and 0 is told as "最少"; place 2 reads as the third from the bottom.
  const tell = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  // The lowest third may go: of 9 products the places 0, 1 and 2 are below 3, while place 3 is
  // told to stay.
  return place < shelf.length / 3
    ? `可以下。${tell}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${tell}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。`
}

export const goods = {
  bestGoods: {
    answer: asked => ranked(asked, false),
  },
  worstGoods: {
    answer: asked => ranked(asked, true),
  },
  goods: {
    answer: asked => {
      // Comes before the search by name, because tellDrop can do without a name in this question
      // and goods can't.
      if (DROP.test(asked.question)) return tellDrop(asked)
      const named = productsNamed(asked.store, asked.shop, asked.question)
      if (!named) return '商品里没有找到这个名字。'
      const [period] = periodsIn(asked.question)
      const lately = period && soldIn(asked, period)
      // Money for the period is its pieces times the present price, not what was paid then. A
      // stock of 0 is told; just a missing one is passed over.
      return named.rows.map(({ id, name, sales, price, stock, onSale }) =>
        `${name}一共卖了${sales}份${lately ? `，${period.name}卖了${lately.get(id) ?? 0}份${/赚|钱|收入/.test(asked.question) ? `（${money((lately.get(id) ?? 0) * price)}）` : ''}` : ''}，售价${money(price)}${stock === undefined || stock === null ? '' : `，库存${stock}`}${onSale ? '' : '，现在下架了'}。`).join('')
    },
  },
  shelf: {
    answer: asked => {
      // Includes what is off sale but not what is deleted, so the difference to the shelf is the
      // number taken off.
      const all = asked.store.all(products, { shopId: asked.shop.id, deletedAt: null })
      // Dearest first, so the two ends of the array are the dearest and the cheapest; with a
      // single product both are the same.
      const shelf = onShelf(asked).sort((a, b) => b.price - a.price)
      if (!shelf.length) return '店里还没有在售的商品。'
      const off = all.length - shelf.length
      return `在售${shelf.length}个商品${off ? `，下架${off}个` : ''}。最贵的是${shelf[0].name}（${money(shelf[0].price)}），最便宜的是${shelf.at(-1)!.name}（${money(shelf.at(-1)!.price)}）。`
    },
  },
  stock: {
    answer: ({ store, shop: { id: shopId } }) => {
      // In SQL a comparison with NULL isn't true, so products without a stock figure are not
      // reported as scarce.
      const low = store.all(products, [{ shopId, onSale: true, deletedAt: null }, lte(products.stock, SCARCE)], { order: 'stock' })
      return low.length ? `快卖完的有${low.map(({ name, stock }) => `${name}（剩${stock}）`).join('、')}。` : `在售的商品库存都在${SCARCE}件以上，暂时不用补。`
    },
  },
} satisfies Abilities
