/** What the shop sells: how well, for how much, and what runs out. */
import { and, eq, gte, inArray, lt, lte, sql } from 'drizzle-orm'
import { type Period, periodsIn } from '../hearing/period'
import { orders } from '../orders/tables'
import { type Product, products } from '../products/tables'
import { dayAfter, startOf } from '../town-time'
import { type Abilities, type Asked, money } from './ability'
import { productsNamed } from './named'

const TOP = 3
const SCARCE = 5

/** How many of each were ordered on these days: payments at the counter don't say what for. */
function orderedIn({ store, shop }: Asked, { from, to }: Period): Map<number, number> {
  const rows = store.db.select({ productId: sql<number>`line.value ->> 'productId'`, count: sql<number>`sum(line.value ->> 'quantity')` })
    .from(sql`${orders}, json_each(${orders.lines}) as line`)
    .where(and(eq(orders.shopId, shop.id), inArray(orders.state, ['booked', 'done']), gte(orders.createdAt, startOf(from)), lt(orders.createdAt, startOf(dayAfter(to, 1))))).groupBy(sql`1`).all()
  return new Map(rows.map(({ productId, count }) => [productId, count]))
}

const onShelf = ({ store, shop }: Asked) => store.all(products, { shopId: shop.id, onSale: true, deletedAt: null })

/** By what was ordered on the days that are named, else by all that was ever sold. */
function ranked(asked: Asked, worstFirst: boolean): string {
  const [period] = periodsIn(asked.question).filter(({ name }) => name !== '今天' || asked.question.includes('今天'))
  const ordered = period && orderedIn(asked, period)
  const sold = ({ id, sales }: Product) => ordered ? ordered.get(id) ?? 0 : sales
  const weight = (product: Product) => sold(product) * (/赚|钱/.test(asked.question) ? product.price : 1)
  const shelf = onShelf(asked).sort((a, b) => worstFirst ? weight(a) - weight(b) : weight(b) - weight(a))
  const when = period ? `${period.name}预订里` : ''
  if (!shelf.length) return '店里还没有在售的商品。'
  if (!worstFirst && !sold(shelf[0])) return `${when || '在售的商品'}还没有卖出过。`
  const told = shelf.slice(0, TOP).map(product => `${product.name}（${sold(product)}份）`).join('、')
  return worstFirst ? `${when}卖得最少的是${told}。可以换张照片，或者和热销的搭成套餐；还是不动，就下架。` : `${when}卖得最好的是${told}。`
}

export const goods = {
  bestGoods: {
    asked: `什么卖得最好/客人一般点什么/客人爱喝什么/大家都买什么/哪个商品最火/热销商品/哪个菜点得最多/销量排行/畅销的是什么/最受欢迎的是什么/招牌是哪个/客人最喜欢点什么/卖得好的有哪些/爆款是哪个/最近哪个商品卖得最好
      哪款奶茶卖得最火/这个月卖得最好的三样/今天哪个卖得好/哪个项目最受欢迎/哪个卖得最好/哪个项目最赚钱`,
    answer: asked => ranked(asked, false),
  },
  worstGoods: {
    asked: `什么卖不动/哪个菜点得最少/滞销商品/哪些没人买/销量最差的/卖得不好的有哪些/哪个不受欢迎/什么东西没人点/哪个商品可以下架/该下架哪个/卖得最差的是什么/哪些东西可以不卖了/最差的是哪个/哪款最不好卖/有没有卖不出去的`,
    answer: asked => ranked(asked, true),
  },
  goods: {
    asked: `商品名卖了多少份/商品名卖得怎么样/商品名销量/商品名卖了几杯/商品名有人买吗/商品名多少钱/商品名还有货吗/商品名好卖吗/商品名还剩多少/商品名卖得动吗/商品名一共卖了几杯/商品名/商品名这个月做了几次/商品名今天卖了多少`,
    answer: asked => {
      const named = productsNamed(asked.store, asked.shop, asked.question)
      if (!named) return '商品里没有找到这个名字。'
      const [period] = periodsIn(asked.question)
      const ordered = period && orderedIn(asked, period)
      return named.rows.map(({ id, name, sales, price, stock, onSale }) =>
        `${name}一共卖了${sales}份${ordered ? `，${period.name}预订了${ordered.get(id) ?? 0}份` : ''}，售价${money(price)}${stock === undefined || stock === null ? '' : `，库存${stock}`}${onSale ? '' : '，现在下架了'}。`).join('')
    },
  },
  shelf: {
    asked: `最贵的商品是哪个/最便宜的是什么/菜单给我看看/我有多少商品/在售商品有几个/一共上架了多少东西/店里有几样菜/商品有哪些/菜单上有多少个/下架了几个/最贵的东西是啥/我都卖些什么/商品价格列一下/有哪些项目`,
    answer: asked => {
      const all = asked.store.all(products, { shopId: asked.shop.id, deletedAt: null })
      const shelf = onShelf(asked).sort((a, b) => b.price - a.price)
      if (!shelf.length) return '店里还没有在售的商品。'
      const off = all.length - shelf.length
      return `在售${shelf.length}个商品${off ? `，下架${off}个` : ''}。最贵的是${shelf[0].name}（${money(shelf[0].price)}），最便宜的是${shelf.at(-1)!.name}（${money(shelf.at(-1)!.price)}）。`
    },
  },
  stock: {
    asked: `该补什么货/哪些快卖完了/库存还有多少/什么缺货了/要不要补货/哪个没货了/库存不足的有哪些/该进什么货/货够不够/库存不够的有哪些/要进什么货了/哪些要补货/有没有断货的/明天备多少货`,
    answer: ({ store, shop: { id: shopId } }) => {
      const low = store.all(products, [{ shopId, onSale: true, deletedAt: null }, lte(products.stock, SCARCE)], { order: 'stock' })
      return low.length ? `快卖完的有${low.map(({ name, stock }) => `${name}（剩${stock}）`).join('、')}。` : `在售的商品库存都在${SCARCE}件以上，暂时不用补。`
    },
  },
} satisfies Abilities
