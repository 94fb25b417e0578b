/** What the shop sells, and how well. */
import { and, eq, gte, inArray, lte, ne, sql } from 'drizzle-orm'
import { type Product, products } from '../../catalog/products/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { orders } from '../../sales/orders/tables'
import { soldPieces } from '../../sales/purchases/tables'
import { type Period, periodsIn } from '../../tools/hearing/period'
import { wordsIn } from '../../tools/hearing/words'
import { type Abilities, type Asked, money } from './ability'
import { nameOf, productsNamed } from './named'
import { MATERIALS, onShelf, shelf, tellDaysLeft } from './shelf'
import { countNamed, limitIn, wantsNames } from './wanted'

/**
 * Trends and the newest goods name no more than this; ranked passes it to countNamed along with
 * the question.
 */
const TOP = 3
/**
 * Words for sizes, tastes and extras. They are tested before any ranking, because such choices are
 * no products of their own.
 */
const CHOICE = /[冰热]的|糖|口味|规格|[大中小]杯|[加小]料|哪个码|尺码|颜色|[冷热]饮/
/**
 * Added to figures that come from orders in the app, so that nobody takes them for all that the
 * shop sold.
 */
const COUNTER = '在柜台直接付的不记买了什么。'

/** How many pieces of each were sold on these days. */
const soldIn = ({ store, shop }: Asked, { from, to }: Period): Map<number, number> =>
  new Map(store.db.select({ id: soldPieces.productId, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces)
    .innerJoin(products, eq(products.id, soldPieces.productId)).where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).groupBy(soldPieces.productId).all().map(({ id, count }) => [id, count]))

/** "最近" alone are the last weeks. */
function daysIn(question: string): Period | undefined {
  // Periods that begin after today are dropped, as nothing can have been sold in them. One called
  // 今天 counts only if the question itself says so.
  const [named] = periodsIn(question).filter(({ name, from }) => from <= dayOf() && (name !== '今天' || question.includes('今天')))
  // Both ends are included, so today and the 29 days before it make 30.
  return named ?? (/最近|流行|这阵子/.test(question) ? { name: '近30天', from: dayAfter(dayOf(), -29), to: dayOf() } : undefined)
}

/** What stands beside each other before "哪个". */
const sidesIn = (question: string) => question.replace(/哪.*/, '').split(/[和跟与、，]|还是/).map(part => part.trim()).filter(part => part.length > 1)

/** "柠檬茶和橙橙茶哪个好卖" is about these two, "哪款奶茶" about all of that kind. */
function chosenFrom(asked: Asked, all: Product[]): Product[] {
  const { store, shop, question } = asked
  // "柠檬茶和橙橙茶哪个好卖" gives two sides. Each is looked for in the names on the shelf first, and by
  // productsNamed only after that. The set lets two sides that hit one product count once, which
  // is then no comparison.
  const named = new Set(sidesIn(question).flatMap(part => all.find(({ name }) => name.includes(part))?.id ?? productsNamed(store, shop, part)?.rows[0]?.id ?? []))
  if (named.size > 1) return all.filter(({ id }) => named.has(id))
  // General words such as 招牌 or 商品 would say nothing of the kind, so they are skipped. The first
  // word found in a name or category decides; without one, the whole shelf is ranked.
  const kinds = wordsIn(question).filter(word => word.length > 1 && !/招牌|推荐|热销|新品|项目|商品|服务/.test(word)).map(word => all.filter(({ name, category }) => name.includes(word) || category.includes(word))).filter(({ length }) => length)
  return kinds[0] ?? all
}

const TREND = /涨得|越来越|上升|势头|[上下]滑|跌得|掉得/
const MONTH = 30

/** Which sells more than it did, or less. */
function tellTrend(asked: Asked): string {
  const falls = /滑|跌|掉|越来越[差少不]/.test(asked.question)
  // Two windows of 30 days that touch but don't overlap: from 29 days ago to today, and from 59 to
  // 30 days ago.
  const [now, then] = [0, MONTH].map(ago => soldIn(asked, { name: '', from: dayAfter(dayOf(), 1 - MONTH - ago), to: dayAfter(dayOf(), -ago) }))
  // For falls the sign is turned, so one filter and one sort serve both ways: from 12 pieces to 5
  // is a change of 7. Goods missing from a window count as 0 there, and those that didn't move the
  // asked way are dropped.
  const changed = onShelf(asked).map(({ id, name }) => ({ name, now: now.get(id) ?? 0, then: then.get(id) ?? 0 })).map(row => ({ ...row, change: (row.now - row.then) * (falls ? -1 : 1) })).filter(({ change }) => change > 0).sort((a, b) => b.change - a.change)
  const told = changed.slice(0, TOP).map(({ name, now, then }) => `${name}（${then}份到${now}份）`).join('、')
  return `近${MONTH}天和前${MONTH}天比，${told ? `${falls ? '跌' : '涨'}得最多的是${told}` : `没有哪款卖得更${falls ? '少' : '多'}`}。${COUNTER}`
}

/** By what was ordered on the days that are named, else by all that was ever sold. */
function ranked(asked: Asked, worstFirst: boolean): string {
  const { question } = asked
  if (CHOICE.test(question)) return tellChoices(asked)
  if (TREND.test(question)) return tellTrend(asked)
  const period = daysIn(question)
  const lately = period && soldIn(asked, period)
  // Without a period the product's own running total is used. With one, a product that has no row
  // in the map sold 0.
  const sold = ({ id, sales }: Product) => lately ? lately.get(id) ?? 0 : sales
  const byMoney = /赚|挣|钱|利[润厚]/.test(question)
  const when = period?.name ?? ''
  // Money is pieces times the price of today, not what was really paid: 10 pieces at 1800 fen
  // weigh 18000.
  const weight = (product: Product) => sold(product) * (byMoney ? product.price : 1)
  const all = onShelf(asked)
  if (!all.length) return '店里还没有在售的商品。'
  // The last two characters of each side are held against the ends of the categories. "奶茶和果茶哪个好卖"
  // so compares categories, provided that products of more than one are hit.
  const compared = sidesIn(question).map(part => part.slice(-2))
  const kinds = all.filter(({ category }) => compared.some(part => category.endsWith(part)))
  if (new Set(kinds.map(({ category }) => category)).size > 1) return tellCategories(kinds, when, weight, byMoney)
  // The sort is in place, and chosenFrom may hand back `all` itself. That is fine as long as only
  // the length of `all` is read from here on.
  const chosen = chosenFrom(asked, all).sort((a, b) => worstFirst ? weight(a) - weight(b) : weight(b) - weight(a))
  const best = chosen[0]
  const tell = (product: Product) => `${product.name}（${sold(product)}份${byMoney ? `，${money(weight(product))}` : ''}）`
  if (/哪[一]?[类种]|分类/.test(question)) return tellCategories(chosen, when, weight, byMoney)
  // With the best first, nothing sold of it means that there is nothing to rank.
  if (!worstFirst && !sold(best)) return `${when}在App里下单的还没有。${COUNTER}`
  // Two picked out of a larger shelf are a comparison, so both are told. On a shelf of only two,
  // the pair may simply be everything.
  if (chosen.length === 2 && all.length > 2) return `${when}${best.name}卖得${worstFirst ? '少' : '多'}：${chosen.map(tell).join('，')}。`
  if (/各|每[样款种个]|分别|都卖了/.test(question)) return `${when || '一共'}：${chosen.map(tell).join('，')}。${COUNTER}`
  const idle = chosen.filter(product => !sold(product))
  // Whoever rules out a discount is heard first, since such a question may also hold 怎么 or 办 and
  // would get the general advice.
  const advice = /打折.*不做|不做.*打折/.test(question) ? '先别打折：和热销的搭成一份卖两周，还是不动，就下架。' : /怎么|咋|办|处理|[下砍撤停淘清换]/.test(question) ? '可以换张照片，或者和热销的搭成套餐；还是不动，就下架。' : ''
  // Goods without a single sale are named all together and stand in for the ranking of the worst.
  if (worstFirst && idle.length) return `${when}一份没卖出的有${idle.length}款：${idle.map(({ name }) => name).join('、')}。${COUNTER}${advice}`
  // Of three the best is none of the worst.
  const most = worstFirst ? Math.ceil(chosen.length / 2) : chosen.length
  // Three products give a limit of 2 for the worst, however many the question asks for; the best
  // may name all three.
  const told = chosen.slice(0, Math.min(countNamed(question, TOP), most)).map(tell).join('、')
  // Unsold goods have returned above, so a question about them that gets here can be told that all
  // have sold.
  return worstFirst ? `${/一[份个样件杯].{0,2}没|没卖出|没销量/.test(question) ? '都卖出过，' : ''}${when}卖得最少的是${told}。${advice}` : `${when}${byMoney ? '收得最多' : '卖得最好'}的是${told}。${byMoney ? '按售价算，成本我不知道。' : ''}`
}

function tellCategories(all: Product[], when: string, weight: (product: Product) => number, byMoney: boolean): string {
  const sums = new Map<string, number>()
  // The weight is the caller's, pieces or fen, and byMoney has to agree with it or the sums get
  // the wrong unit. Products without a category share one heading.
  for (const product of all) sums.set(product.category || '没分类的', (sums.get(product.category || '没分类的') ?? 0) + weight(product))
  const tell = ([name, sum]: [string, number]) => `${name}${byMoney ? money(sum) : `${sum}份`}`
  return `${when}按分类：${[...sums].sort((a, b) => b[1] - a[1]).map(tell).join('，')}。`
}

/** Sizes, tastes and extras stand in the orders alone. */
function tellChoices({ store, shop }: Asked): string {
  // Each order's lines are unpacked, then each line's choices. A line of 2 cups with two choices
  // adds 2 to both of them. Cancelled orders don't count, and no period is applied.
  const counts = store.db.all<{ choice: string; count: number }>(sql`select choice.value as choice, sum(line.value ->> 'quantity') as count
    from ${orders}, json_each(${orders.lines}) as line, json_each(line.value -> 'choices') as choice where ${and(eq(orders.shopId, shop.id), ne(orders.state, 'cancelled'))} group by 1 order by 2 desc limit 8`)
  return counts.length ? `客人下单时选得最多的是${counts.map(({ choice, count }) => `${choice}（${count}份）`).join('、')}。${COUNTER}` : `下单的客人还没有选过口味和规格。${COUNTER}`
}

/** "是不是该下了" wants a yes or no. */
const DROP = /要不要|是不是该|该不该|[下撤砍停留]了?[吧吗好呢]|留不留|还.{0,3}不.{0,2}[卖做]|不想[做卖]|[留值]|干脆|淘汰|保留|去掉|可以不/

function tellDrop(asked: Asked): string {
  const { store, shop, question, before = '' } = asked
  // A product named in this question wins over one named before; if neither names any, the least
  // sold on the shelf is meant.
  const named = productsNamed(store, shop, question) ?? productsNamed(store, shop, before)
  // Sorted from the least sold up, so the first is the likeliest to go, the last is the one to
  // pair it with, and the index is the rank.
  const shelf = onShelf(asked).sort((a, b) => a.sales - b.sales)
  const product = named?.rows[0] ?? shelf[0]
  if (!product) return '店里还没有在售的商品。'
  const place = shelf.findIndex(({ id }) => id === product.id)
  // The name may belong to a product that isn't on the shelf, and then it has no rank.
  if (place < 0) return `${product.name}已经下架了。`
  const tell = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  // Only the lowest third may go: of 9 products, places 0 to 2. On the other branch the place is
  // above 0, so the one named as more fitting to drop is always another product.
  return place < shelf.length / 3
    ? `可以下。${tell}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${tell}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。`
}

/** Who still waits for it, or had it. */
function tellBuyers({ store, shop }: Asked, rows: Product[]): string {
  // Finds orders with at least one line for any of these products. Only the latest 20 are read, so
  // the names are recent buyers and not all of them.
  const some = store.db.select({ memberId: orders.memberId, state: orders.state }).from(orders)
    .where(and(eq(orders.shopId, shop.id), ne(orders.state, 'cancelled'), sql`exists (select 1 from json_each(${orders.lines}) as line where ${inArray(sql`line.value ->> 'productId'`, rows.map(({ id }) => id))})`)).orderBy(sql`${orders.createdAt} desc`).limit(20).all()
  // Orders without a member give no name. The set works on the finished label, so somebody with
  // one order still booked and another not can appear twice, once with each label.
  const names = [...new Set(some.flatMap(({ memberId, state }) => memberId ? `${nameOf(store, { memberId })}${state === 'booked' ? '（还没取）' : ''}` : []))]
  return names.length ? `最近在App里订过${rows[0].name}的：${names.slice(0, 8).join('、')}。` : `还没有人在App里订过${rows[0].name}。`
}

/** One thing of a product, or how much of it was sold. */
function tellProduct(asked: Asked, product: Product): string {
  const { question } = asked
  const { id, name, sales, price, stock, onSale } = product
  const off = onSale ? '' : '，现在下架了'
  // Narrow questions return first: shelf, days left, stock, price. Whatever none of them catches
  // is taken as a question about sales.
  if (/上架|下架/.test(question)) return `${name}${onSale ? '在售' : '现在下架了'}。`
  if (/几天/.test(question)) return tellDaysLeft(asked, [product])
  // Stock that is null or undefined means no limit, while 0 is a real figure and is told as such.
  if (/库存|[有没]货|还[有剩]|够|卖完|料/.test(question)) return `${name}${stock === undefined || stock === null ? '没有设库存，一直能卖' : `库存${stock}`}${off}。${MATERIALS}`
  // "柠檬茶多少钱" asks the price. With 卖了, or with a period in the question, the same words ask for
  // takings and go on to the sales below.
  if (/什么价|售价|(?<!了)卖多少钱$|^[^卖收赚]*多少钱(?:一.)?$/.test(question) && !periodsIn(question).length) return `${name}售价${money(price)}${off}。`
  const period = daysIn(question)
  const count = period ? soldIn(asked, period).get(id) ?? 0 : sales
  const sum = /[赚挣收]|钱|收入/.test(question) ? `，按售价${money(count * price)}` : ''
  const shelf = onShelf(asked).sort((a, b) => b.sales - a.sales)
  const place = shelf.findIndex(one => one.id === id)
  // The rank is left out where only a number of pieces is wanted, or where the product isn't on
  // the shelf and its place is -1.
  const rank = place >= 0 && !/[几多]少?[杯份碗个件盒袋瓶斤次]|卖了多少/.test(question) ? `，在售的${shelf.length}款里排第${place + 1}` : ''
  return `${name}${period ? `${period.name}在App里卖了${count}份${sum}，一共${sales}份` : `一共卖了${count}份${sum}`}${rank}${off}。${period ? COUNTER : ''}`
}

/** "十五块以上的卖了多少杯" */
function tellPriced(asked: Asked, { number, isBelow }: NonNullable<ReturnType<typeof limitIn>>): string {
  const period = daysIn(asked.question)
  const lately = period && soldIn(asked, period)
  // The question speaks of yuan and prices are in fen, hence the 100. The limit itself belongs to
  // both sides: "十五块以上" includes 1500.
  const rows = onShelf(asked).filter(({ price }) => isBelow ? price <= number * 100 : price >= number * 100)
  const sold = rows.map(({ id, name, sales }) => ({ name, count: lately ? lately.get(id) ?? 0 : sales })).sort((a, b) => b.count - a.count)
  const told = sold.map(({ name, count }) => `${name}${count}份`).join('、')
  return `${number}元${isBelow ? '以下' : '以上'}的有${rows.length}款${rows.length ? `，${period?.name ?? '一共'}卖了${sold.reduce((sum, { count }) => sum + count, 0)}份：${told}` : ''}。${COUNTER}`
}

function tellGoods(asked: Asked): string {
  const { store, shop, question } = asked
  // The \1 wants the same verb twice, as in "买过…没买过…". It has to come before the names are looked
  // up, or the question would be answered as one about a single product.
  if (/([买喝点吃])过.+没有?\1过/.test(question)) return `买过这个、没买过那个的有几位，我数不出来：${COUNTER}分开问“谁买过”，我把名字给你。`
  const limit = /[元块]钱?以[上下]的/.test(question) ? limitIn(question) : undefined
  if (limit) return tellPriced(asked, limit)
  // Runs before the lookup below because tellDrop finds its own product, even from what was said
  // before.
  if (DROP.test(question)) return tellDrop(asked)
  const named = productsNamed(store, shop, question)
  if (!named && CHOICE.test(question)) return tellChoices(asked)
  // The highest id stands for the newest.
  if (!named && /新[上品款出的]|刚上|最近上/.test(question)) return `最近上的是${onShelf(asked).sort((a, b) => b.id - a.id).slice(0, TOP).map(({ name, sales }) => `${name}（卖了${sales}份）`).join('、')}。`
  // Without a known name, a word like 哪 or 每 asks for a ranking, turned to the worst by words such
  // as 砍 or 少. Otherwise some names from the shelf are offered to ask about.
  if (!named) return /哪|每|各/.test(question) ? ranked(asked, /砍|撤|停|下掉|少|差/.test(question)) : `商品里没有找到这个名字。在售的有${onShelf(asked).slice(0, 8).map(({ name }) => name).join('、')}。`
  if (wantsNames(question)) return tellBuyers(asked, named.rows)
  if (/占|几成|比例/.test(question)) {
    const sum = (some: Product[]) => some.reduce((all, { sales }) => all + sales, 0)
    // The share is of pieces sold in all time, with the goods now on the shelf as the whole. No
    // period is applied.
    return `${named.called}卖了${sum(named.rows)}份，占全部的${shareOf(sum(named.rows), sum(onShelf(asked)))}%。${COUNTER}`
  }
  return named.rows.map(product => tellProduct(asked, product)).join('')
}

/**
 * The shelf's abilities are spread in first, so a key of the same name below would replace one of
 * them.
 */
export const goods = {
  ...shelf,
  bestGoods: {
    answer: asked => ranked(asked, false),
  },
  worstGoods: {
    answer: asked => ranked(asked, true),
  },
  goods: {
    answer: tellGoods,
  },
} satisfies Abilities
