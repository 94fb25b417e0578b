/** What the shop sells, and how well. */
import { and, eq, inArray, ne, sql } from 'drizzle-orm'
import type { Product } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { orders } from '../../../sales/orders/tables'
import type { Days } from '../../../tools/hearing/period'
import { wordsIn } from '../../../tools/hearing/words'
import { money, type Records } from '../ability'
import { nameOf, productsNamed } from '../named'
import { type Asked, isAhead, isMeant, lately, notYet, whenText } from '../question'
import { countDays, nowBeside } from '../takings/days'
import { tellBeside } from './beside'
import { MATERIALS, onShelf, shelf, tellDaysLeft } from './shelf'
import { soldOn } from './sold'

/**
 * Turns questions about the shop's products into finished Chinese sentences. A question enters
 * through ranked, which orders the products, or through tellGoods, which looks for special wishes
 * first and then describes each named product. Both test the wording with patterns from top to
 * bottom, so the order of the tests decides which answer wins. Counts have two sources: soldOn
 * when a span of days is known, else the running total in the product's sales. The figures for a
 * span come from orders, which is why COUNTER is added to many answers.
 */
const TOP = 3
const CHOICE = /[冰热]的|糖|口味|规格|[大中小]杯|[加小]料|哪个码|尺码|颜色|[冷热]饮/
const COUNTER = '在柜台直接付的不记买了什么。'

/** "最近" alone are the last weeks. */
const daysOf = ({ said: { days, about, weekdays, hours } }: Asked): Days | undefined => days.at(0) ?? (/最近|流行|这阵子/.test(about) || weekdays || hours ? lately(30) : undefined)

/** What stands beside each other before "哪个". */
const sidesIn = (about: string) => about.replace(/哪.*/, '').split(/[和跟与、，·]|还是/).map(part => part.trim()).filter(part => part.length > 1)

/** "除了奶茶" */
export const isLeftOut = ({ said: { without } }: Asked, { name, category }: Product) => Boolean(without) && without!.split(/[和跟与、]/).some(one => one && (name.includes(one) || category.includes(one) || one.includes(name)))

/** "柠檬茶和橙橙茶哪个好卖" is about these two, "哪款奶茶" about all of that kind. */
export function chosenFrom(asked: Asked, all: Product[]): Product[] {
  // Three attempts, from narrow to wide: products set side by side, then drinks in general, then a
  // kind found by its word. When none of them fits, the full list comes back, the same array and
  // not a copy.
  const { store, shop, said: { about } } = asked
  // Each side is first looked up as part of a name in the given list, then through productsNamed,
  // and a side found by neither is dropped. The Set makes two sides that lead to the same product
  // count once, so they don't pass for a comparison.
  const named = new Set(sidesIn(about).flatMap(part => all.find(({ name }) => name.includes(part))?.id ?? productsNamed(store, shop, part)?.rows[0]?.id ?? []))
  if (named.size > 1) return all.filter(({ id }) => named.has(id))
  if (/饮料|饮品|喝的/.test(about)) return all.filter(({ name, category }) => /[茶奶饮汁]|咖啡|豆浆/.test(name + category))
  // Single characters and words such as "招牌" or "商品" are skipped because they say nothing about
  // the kind. Of the words left, the first that matches a name or category decides alone.
  const kinds = wordsIn(about).filter(word => word.length > 1 && !/招牌|推荐|热销|新品|项目|商品|服务/.test(word)).map(word => all.filter(({ name, category }) => name.includes(word) || category.includes(word))).filter(({ length }) => length)
  return kinds[0] ?? all
}

const TREND = /涨得|越来越|上升|势头|[上下]滑|跌得|掉得/
const MONTH = 30

/** Which sells more than it did, or less. */
function tellTrend(asked: Asked): string {
  // The wording sets the direction: "下滑" or "越来越少" looks for losers, anything else for winners.
  const falls = /滑|跌|掉|越来越[差少不]/.test(asked.said.about)
  // Two windows of 30 days that touch without overlapping: today and the 29 days before it, then
  // the days from 59 to 30 days ago.
  const [now, then] = [0, MONTH].map(ago => soldOn(asked, { from: dayAfter(dayOf(), 1 - MONTH - ago), to: dayAfter(dayOf(), -ago) }))
  // For falling sales the sign is turned, so one filter and one sort serve both directions: from
  // 12 down to 5 is -7, turned into 7. A product missing from a window counts as 0 there, and
  // unchanged ones drop out.
  const changed = onShelf(asked).map(({ id, name }) => ({ name, now: now.get(id) ?? 0, then: then.get(id) ?? 0 })).map(row => ({ ...row, change: (row.now - row.then) * (falls ? -1 : 1) })).filter(({ change }) => change > 0).sort((a, b) => b.change - a.change)
  const told = changed.slice(0, TOP).map(({ name, now, then }) => `${name}（${then}份到${now}份）`).join('、')
  return `近${MONTH}天和前${MONTH}天比，${told ? `${falls ? '跌' : '涨'}得最多的是${told}` : `没有哪款卖得更${falls ? '少' : '多'}`}。${COUNTER}`
}

/** By what was ordered on the days that are named, else by all that was ever sold. */
function ranked(asked: Asked, worstFirst: boolean): string {
  // "周末晚上卖得最好的" asks of all weekends.
  const usual = asked.said.days.find(({ weekdays }) => weekdays)
  // The single span becomes a plain weekday condition and the question is asked again, with "上周末"
  // shortened to "周末". Since days is then empty, this branch isn't taken twice, and daysOf falls
  // back to the last 30 days because weekdays is set.
  if (usual && asked.said.days.length === 1) return ranked(asked.but({ days: [], weekdays: { name: usual.name.replace(/[上这]个?/, ''), days: usual.weekdays! } }), worstFirst)
  const { said: { about, most = TOP, without } } = asked
  if (CHOICE.test(about)) return tellChoices(asked)
  if (TREND.test(about)) return tellTrend(asked)
  const days = daysOf(asked)
  if (days && isAhead(days)) return notYet(days)
  const sold = days && soldOn(asked, days)
  // Without days the running total counts. With days, a product that soldOn doesn't list sold 0.
  const countOf = ({ id, sales }: Product) => sold ? sold.get(id) ?? 0 : sales
  const byMoney = /赚|挣|钱|利[润厚]/.test(about)
  const left = onShelf(asked).some(product => isLeftOut(asked, product)) ? `除了${without}，` : ''
  const when = `${left}${days ? whenText(asked, days) : ''}`
  // By money, the count is multiplied by the price in the product's row, so 20 sold at 12 weigh
  // 240. It isn't what customers really paid, hence the closing remark about the selling price.
  const weight = (product: Product) => countOf(product) * (byMoney ? product.price : 1)
  const all = onShelf(asked).filter(product => !isLeftOut(asked, product))
  if (!all.length) return about.includes('下架') ? '没有下架的商品。' : '店里还没有在售的商品。'
  // The last two characters are enough to meet a category by its ending: "水果茶" becomes "果茶" and
  // fits a category "鲜果茶". Only when at least two different categories are hit are they compared
  // as sums; otherwise the products are compared.
  const compared = sidesIn(about).map(part => part.slice(-2))
  const kinds = all.filter(({ category }) => compared.some(part => category.endsWith(part)))
  if (new Set(kinds.map(({ category }) => category)).size > 1) return tellCategories(kinds, when, weight, byMoney)
  // The sort works in place and may reorder all itself, of which only the length is read
  // afterwards.
  const chosen = chosenFrom(asked, all).sort((a, b) => worstFirst ? weight(a) - weight(b) : weight(b) - weight(a))
  const tell = (product: Product) => `${product.name}（${countOf(product)}份${byMoney ? `，${money(weight(product))}` : ''}）`
  if (/哪[一]?[类种]|分类/.test(about)) return tellCategories(chosen, when, weight, byMoney)
  // Also catches an empty choice, so the lines below have at least one product with sales.
  if (!chosen.some(countOf)) return `${when}在App里还没有卖出过。${COUNTER}`
  // Two out of a larger shelf were picked for comparison. If the shop sells just two, this would
  // turn each general question into a duel, so they are ranked as usual.
  if (chosen.length === 2 && all.length > 2) return `${when}${tellBeside(asked, chosen.map(product => ({ name: product.name, value: byMoney ? weight(product) : countOf(product) })), value => byMoney ? money(value) : `${value}份`)}`
  if (/各|每[样款种个]|分别|都卖了/.test(about)) return `${when || '一共'}：${chosen.map(tell).join('，')}。${COUNTER}`
  if (worstFirst) return tellWorst(asked, chosen, countOf, when, tell)
  return `${when}${byMoney ? '收得最多' : '卖得最好'}的是${chosen.filter(countOf).slice(0, most).map(tell).join('、')}。${byMoney ? '按售价算，成本我不知道。' : ''}`
}

/** The least first, and what to do with it. */
function tellWorst({ said: { about, most = TOP } }: Asked, chosen: Product[], countOf: (product: Product) => number, when: string, tell: (product: Product) => string): string {
  const isEither = /打折.*不做|不做.*打折/.test(about)
  const advice = isEither ? '先别打折：和热销的搭成一份卖两周，还是不动，就下架。' : /怎么|咋|办|处理|[下砍撤停淘清换]/.test(about) ? '可以换张照片，或者和热销的搭成套餐；还是不动，就下架。' : ''
  // Products with no sale at all come before any ranking and are named in full, whatever number
  // was asked for.
  const idle = chosen.filter(product => !countOf(product))
  if (idle.length) return `${when}一份没卖出的有${idle.length}款：${idle.map(({ name }) => name).join('、')}。${COUNTER}${advice}`
  // Of three the best is none of the worst.
  const told = chosen.slice(0, Math.min(most, Math.ceil(chosen.length / 2))).map(tell).join('、')
  // Reached only when nothing is idle, so a question whether something never sold can open with
  // the news that each one did.
  return `${/一[份个样件杯].{0,2}没|没卖出|没销量/.test(about) ? '都卖出过，' : ''}${when}卖得最少的是${told}。${advice}`
}

function tellCategories(all: Product[], when: string, weight: (product: Product) => number, byMoney: boolean): string {
  const sums = new Map<string, number>()
  // Products without a category share one entry, so their sales still show up in the list.
  for (const product of all) sums.set(product.category || '没分类的', (sums.get(product.category || '没分类的') ?? 0) + weight(product))
  const tell = ([name, sum]: [string, number]) => `${name}${byMoney ? money(sum) : `${sum}份`}`
  return `${when}按分类：${[...sums].sort((a, b) => b[1] - a[1]).map(tell).join('，')}。`
}

/** Sizes, tastes and extras stand in the orders alone. */
function tellChoices(asked: Asked): string {
  const { store, shop } = asked
  const days = daysOf(asked)
  const counts = new Map<string, number>()
  for (const { createdAt, lines } of store.all(orders, [{ shopId: shop.id }, ne(orders.state, 'cancelled')])) {
    // Both ends of the span belong to it. isMeant is asked even when there are no days, so its own
    // conditions hold for the whole order history too.
    if (days && (dayOf(createdAt) < days.from || dayOf(createdAt) > days.to) || !isMeant(asked, createdAt)) continue
    // A choice counts as often as its line was ordered: a line of 2 with two choices adds 2 to
    // each of them.
    for (const { choices, quantity } of lines) for (const choice of choices) counts.set(choice, (counts.get(choice) ?? 0) + quantity)
  }
  const told = [...counts].sort((a, b) => b[1] - a[1]).slice(0, 8).map(([choice, count]) => `${choice}（${count}份）`)
  return told.length ? `${days ? whenText(asked, days) : ''}客人下单时选得最多的是${told.join('、')}。${COUNTER}` : `下单的客人还没有选过口味和规格。${COUNTER}`
}

/** "是不是该下了" wants a yes or no. */
const DROP = /要不要|是不是该|该不该|[下撤砍停留]了?[吧吗好呢]|留不留|还.{0,3}不.{0,2}[卖做]|不想[做卖]|[留值]|干脆|淘汰|保留|去掉|可以不/

function tellDrop(asked: Asked): string {
  // "干脆下了吧" often names nothing, so the product of the question before is taken, and failing that
  // the one with the lowest total.
  const named = asked.goods ?? asked.before?.goods
  const shelf = onShelf(asked).sort((a, b) => a.sales - b.sales)
  const product = named?.rows[0] ?? shelf[0]
  if (!product) return '店里还没有在售的商品。'
  // A named product may be absent from the shelf; the answer then is that it's gone already, and
  // no rank is worked out.
  const place = shelf.findIndex(({ id }) => id === product.id)
  if (place < 0) return `${product.name}已经下架了。`
  const tell = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  // The lowest third may go: of 9 products these are places 0 to 2. In the other branch place is
  // at least 1, so shelf[0] is a different product with no higher sales.
  return place < shelf.length / 3
    ? `可以下。${tell}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${tell}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。`
}

/** Who still waits for it, or had it. */
function tellBuyers(asked: Asked, rows: Product[]): string {
  const { store, shop } = asked
  const days = daysOf(asked)
  // The order lines are JSON, so the search for the products happens inside the query. Newest
  // orders come first, and that order carries through to the names.
  const some = store.db.select({ memberId: orders.memberId, state: orders.state, at: orders.createdAt }).from(orders)
    .where(and(eq(orders.shopId, shop.id), ne(orders.state, 'cancelled'), sql`exists (select 1 from json_each(${orders.lines}) as line where ${inArray(sql`line.value ->> 'productId'`, rows.map(({ id }) => id))})`)).orderBy(sql`${orders.createdAt} desc`).all()
    .filter(({ at }) => (!days || dayOf(at) >= days.from && dayOf(at) <= days.to) && isMeant(asked, at))
  // Orders without a member give no name. Repeated orders of one member with the same mark fold
  // into one entry.
  const names = [...new Set(some.flatMap(({ memberId, state }) => memberId ? `${nameOf(store, { memberId })}${state === 'booked' ? '（还没取）' : ''}` : []))]
  const when = days ? whenText(asked, days) : '最近'
  return names.length ? `${when}在App里订过${rows[0].name}的：${names.slice(0, 8).join('、')}。` : `${days ? when : ''}还没有人在App里订过${rows[0].name}。`
}

/** One thing of a product, or how much of it was sold. */
function tellProduct(asked: Asked, product: Product): string {
  const { said: { about, days: named, wants } } = asked
  const { id, name, sales, price, stock, onSale } = product
  const off = onSale ? '' : '，现在下架了'
  if (/上架|下架/.test(about)) return `${name}${onSale ? '在售' : '现在下架了'}。`
  if (/几天/.test(about)) return tellDaysLeft(asked, [product])
  // A missing stock means no limit was set, which differs from 0: that is shown as a stock of 0.
  if (/库存|[有没]货|还[有剩]|够|卖完|料/.test(about)) return `${name}${stock === undefined || stock === null ? '没有设库存，一直能卖' : `库存${stock}`}${off}。${MATERIALS}`
  // "卖多少钱" asks the price, "卖了多少钱" the income, and the latter must fall through to the count
  // below. Named days rule out the price as well.
  if (/什么价|售价|(?<!了)卖多少钱$|^[^卖收赚]*多少钱(?:一.)?$/.test(about) && !named.length) return `${name}售价${money(price)}${off}。`
  if (named.length > 1 || wants.comparison && named.length) {
    // With one span only, nowBeside supplies its counterpart; a third span is ignored.
    const [first, second = nowBeside(first)] = named
    return `${name}${tellBeside(asked, [first, second].map(span => ({ name: whenText(asked, span), value: soldOn(asked, span).get(id) ?? 0 })), count => `${count}份`)}${COUNTER}`
  }
  if (wants.best && wants.yesNo) {
    const ordered = onShelf(asked).sort((a, b) => (a.sales - b.sales) * (wants.best === 'least' ? 1 : -1))
    // Totals are compared, not ids, so a product that ties with the first also gets a yes.
    return `${ordered[0].sales === sales ? '是' : '不是'}，卖得最${wants.best === 'least' ? '少' : '多'}的是${ordered[0].name}（${ordered[0].sales}份），${name}卖了${sales}份。`
  }
  const days = daysOf(asked) ?? (wants.usual ? lately(MONTH) : undefined)
  // Multiplying by 10 before rounding and dividing after keeps one decimal: 47 sold over 30 days
  // give 1.6.
  if (days && wants.usual) return `${name}${whenText(asked, days)}在App里平均每天卖${Math.round((soldOn(asked, days).get(id) ?? 0) / countDays(asked, days) * 10) / 10}份。${COUNTER}`
  const count = days ? soldOn(asked, days).get(id) ?? 0 : sales
  const sum = /[赚挣收]|钱|收入/.test(about) ? `，按售价${money(count * price)}` : ''
  const shelf = onShelf(asked).sort((a, b) => b.sales - a.sales)
  const place = shelf.findIndex(one => one.id === id)
  // The rank follows total sales even if the count is for a span. It is left out for a product off
  // the shelf and when the question is only how many.
  const rank = place >= 0 && !/[几多]少?[杯份碗个件盒袋瓶斤次]|卖了多少/.test(about) ? `，在售的${shelf.length}款里排第${place + 1}` : ''
  return `${name}${days ? `${whenText(asked, days)}在App里卖了${count}份${sum}，一共${sales}份` : `一共卖了${count}份${sum}`}${rank}${off}。${days ? COUNTER : ''}`
}

function tellGoods(asked: Asked): string {
  const { goods: named, said: { about, days, wants } } = asked
  // The \1 demands the same verb twice, as in "喝过拿铁没喝过美式". Such a question needs two groups of
  // buyers set against each other, so it's declined with a way to ask instead.
  if (/([买喝点吃])过.+没有?\1过/.test(about)) return `买过这个、没买过那个的有几位，我数不出来：${COUNTER}分开问“谁买过”，我把名字给你。`
  if (days[0] && isAhead(days[0])) return notYet(days[0])
  if (DROP.test(about)) return tellDrop(asked)
  if (!named && CHOICE.test(about)) return tellChoices(asked)
  // A higher id is taken as newer.
  if (!named && /新[上品款出的]|刚上|最近上/.test(about)) return `最近上的是${onShelf(asked).sort((a, b) => b.id - a.id).slice(0, TOP).map(({ name, sales }) => `${name}（卖了${sales}份）`).join('、')}。`
  // Without a product, question words lead to the ranking; otherwise a name was probably misheard,
  // and up to eight products on the shelf are offered.
  if (!named) return /哪|每|各|卖了(?:些|点)?(?:什么|啥)/.test(about) ? ranked(asked, /砍|撤|停|下掉|少|差/.test(about)) : `商品里没有找到这个名字。在售的有${onShelf(asked).slice(0, 8).map(({ name }) => name).join('、')}。`
  if (wants.names) return tellBuyers(asked, named.rows)
  if (wants.share) {
    const span = daysOf(asked)
    const sold = span && soldOn(asked, span)
    // The same sum serves the named products and the whole shelf, so part and total rest on the
    // same span.
    const sum = (some: Product[]) => some.reduce((all, { id, sales }) => all + (sold ? sold.get(id) ?? 0 : sales), 0)
    return `${span ? whenText(asked, span) : ''}${named.called}卖了${sum(named.rows)}份，占全部的${shareOf(sum(named.rows), sum(onShelf(asked)))}%。${COUNTER}`
  }
  return named.rows.map(product => tellProduct(asked, product)).join('')
}

/**
 * The shelf abilities are spread first, so the three below would win over one of the same name.
 * bestGoods can still rank from the bottom when the question wants the least.
 */
export const goods = {
  ...shelf,
  bestGoods: { answer: asked => ranked(asked, asked.said.wants.best === 'least') },
  worstGoods: { answer: asked => ranked(asked, true) },
  goods: { answer: tellGoods },
} satisfies Records
