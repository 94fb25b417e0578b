/** What to do with something that they sell, by how it sells beside all else on the shelf. */
import type { Product } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { lately } from '../../records/when'
import { money } from '../ability'
import { tellFigures } from '../figures'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { soldOn } from '../tables/goods'
import { inSeason } from './festivals'
import { bestOf, onShelf } from './usual'

/** "一共卖了21份，近30天11份，在售7款里排第2" */
export function howItSells(asked: Question, { id, sales }: Product): string {
  const shelf = onShelf(asked)
  // A product that isn't on the shelf has index -1, so its place becomes 0 and the text says that
  // it is off sale instead of giving a rank; real ranks start at 1.
  const place = shelf.findIndex(one => one.id === id) + 1
  // A product without an entry for the last 30 days counts as 0 sold.
  const recent = soldOn(asked, lately(30)).get(id) ?? 0
  return `一共卖了${sales}份，近30天${recent}份，${place ? `在售${shelf.length}款里排第${place}` : '已经下架了'}`
}

/** Among the last third. */
export const sellsLittle = (asked: Question, { id }: Product): boolean => {
  const rest = onShelf(asked).toReversed()
  // Rounded up, so 7 products give the last 3, and a product alone on the shelf counts as selling
  // little. One that isn't on the shelf never does.
  return rest.slice(0, Math.ceil(rest.length / 3)).some(one => one.id === id)
}

/** "珍珠奶茶卖得好，抹茶怎么没人点" asks of the latter. */
const lastNamed = (asked: Question): Product | undefined => /[次值]卡/.test(asked.words) ? undefined
  : asked.words.split(/[，,]/).map(clause => asked.instead(clause).goods?.rows[0]).findLast(Boolean)

function judgeDrop(asked: Question): string | undefined {
  const product = lastNamed(asked)
  if (!product) return undefined
  const told = `${product.name}${howItSells(asked, product)}。`
  return sellsLittle(asked, product) ? `可以下。${told}舍不得，就先和${bestOf(asked)}搭着卖两周，还不动再点“下架”。`
    : `先别下，还有比它更该下的。${told}也别急着降价，降了难涨回来。`
}

/** What the page itself shows of it comes first. */
function whySlow(asked: Question, product: Product): string {
  // Only the first lack is told, in this order: off sale, no photo, no description. Sales are
  // weighed only where none of these holds.
  const lacks = [!product.onSale && '它下架了，客人买不到', !product.pictures.length && '它还没有照片', !product.description && '它没写介绍'].find(Boolean)
  if (lacks) return `多半是因为${lacks}`
  return sellsLittle(asked, product) ? '为什么没有记录' : '和别的比，它不算少'
}

/**
 * Answers even where no product is named, then with the general steps alone; an entry that must
 * stay silent in that case has to check lastNamed first, as one in ofGoods does.
 */
function tellSlow(asked: Question): string {
  const product = lastNamed(asked)
  const seen = product ? `${whySlow(asked, product)}：${product.name}${howItSells(asked, product)}。` : ''
  return `${seen}先换张照片，和卖得最好的搭着卖，再发一张只能买它的券。两周还不动，就在“商品管理”里点“下架”。`
}

/**
 * Serves both to recognise the question and to rewrite it: "鸡蛋要不要多进点" becomes "鸡蛋够不够卖", which goes
 * to tellFigures.
 */
const ORDERS = /(?:要不要|该不该|用不用)[^，,]{0,3}[进补备订][点些货一]/

/** "鸡蛋要不要多进点": by how long it lasts as it sells now. */
export const judgeStock = (asked: Question): string | undefined =>
  ORDERS.test(asked.words) && asked.goods?.rows.length === 1 ? tellFigures(asked.instead(asked.words.replace(ORDERS, '够不够卖'))).text : undefined

const SNACKS = /小[食吃]|点心|甜品|零食|糕/

/** Out of these they choose: what they name, what fits the season, a kind of their goods, else all; the best first. */
function meant(asked: Question): Product[] {
  const { words, said: { about, without } } = asked
  const all = onShelf(asked)
  // Each part between the separators gives at most its first product, and parts without one vanish
  // in the flattening.
  const sides = words.split(/[和跟与、，,]|还是/).flatMap(part => asked.instead(part).goods?.rows[0]?.id ?? [])
  // What they rule out is matched both ways: the name with its category may contain it, or it may
  // contain the last four characters of the name. So "大杯珍珠奶茶" also drops "招牌珍珠奶茶".
  const left = all.filter(({ name, category }) => !without || !`${name}${category}`.includes(without) && !without.includes(name.slice(-4)))
  // The order is the priority. The set keeps one product named twice from passing for a choice,
  // and the check for a category is needed because every string includes the empty one.
  const kinds = [
    new Set(sides).size > 1 ? all.filter(({ id }) => sides.includes(id)) : [], inSeason(asked, words), left.filter(({ category }) => category && about.includes(category)),
    /饮料|喝的/.test(about) ? left.filter(({ category }) => !SNACKS.test(category)) : [],
  ]
  // A list of one leaves nothing to choose, so it falls through to the next kind and at last to
  // all that wasn't ruled out.
  return kinds.find(({ length }) => length > 1) ?? left
}

interface Choice { verb: string; why: string; pick: (some: Product[], count: number) => Product[] }
const HOW_MANY = new RegExp(`(${NUMBER})[款个样种]`)

/**
 * Makes an answer out of a way of picking. Without a number in the words the count is one; "留三样"
 * gives three. An empty pick gives no answer.
 */
const choose = ({ verb, why, pick }: Choice) => (asked: Question): string | undefined => {
  const count = numberOf(HOW_MANY.exec(asked.words)?.[1] ?? '一')
  const chosen = pick(meant(asked), count)
  return chosen.length ? `${verb}${chosen.map(({ name, price, sales }) => `${name}（${money(price)}，卖了${sales}份）`).join('、')}：${why}。` : undefined
}

/**
 * Takes the better-selling half, rounded up, and of it the lowest price: of 5 products, the
 * cheapest of the first 3. The slice copies, so sorting leaves the caller's list in order. It
 * ignores the count.
 */
const cheapest = (some: Product[]) => some.slice(0, Math.ceil(some.length / 2)).sort((a, b) => a.price - b.price).slice(0, 1)

/** By the questions that name them. */
export const ofGoods = {
  这款卖不动怎么办: tellSlow, 商品名怎么没人买: asked => lastNamed(asked) && tellSlow(asked), 这款要不要下架: judgeDrop,
  哪款该砍掉: choose({ verb: '砍', why: '卖得最少。先点“下架”，舍不得以后再上', pick: (some, count) => some.slice(-count) }),
  哪款该主推: choose({ verb: '推', why: '卖得最好，客人熟，你也做得顺手', pick: (some, count) => some.slice(0, count) }),
  '菜单只留几样，留哪几样': choose({ verb: '留', why: '卖得最好', pick: (some, count) => some.slice(0, count) }),
  涨价先涨哪款: choose({ verb: '涨', why: '卖得稳，在卖得好的里面又最便宜，涨一块也不显贵。改完看两周', pick: cheapest }),
  '才上几天没人买，要不要撤': '先别下：才几天，看不出来。放到菜单第一位，拍张照发到社区，老客来了送一小口尝；两周还没人点第二次，再在“商品管理”里点“下架”。',
} satisfies Record<string, Telling>
