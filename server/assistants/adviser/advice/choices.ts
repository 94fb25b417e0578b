/** Which product to give up, to make dearer or to push, out of those that they mean. */
import { type Product, products } from '../../../catalog/products/tables'
import { firstSentence } from '../../../core/text'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { inSeason } from './figures'

const HOW_MANY = new RegExp(`(${NUMBER})[款个样种]`)
/** "要热的" is said of them by their own words. */
const KEPT = /要(\p{Script=Han}{1,3})的$/u
const SNACKS = /小[食吃]|点心|甜品|零食|糕/

/** The best first: those for the season, the ones that they name, else all of the kind. */
function meant(asked: Question): Product[] {
  const { store, shop, words, said: { about, without } } = asked
  const [, kept] = KEPT.exec(words) ?? []
  const wanted = kept ? store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' }).filter(({ name, description }) => `${name}${description}`.includes(kept)) : []
  if (wanted.length) return wanted
  const fitting = inSeason(asked, words)
  if (fitting.length > 1) return fitting
  const sides = new Map(words.split(/[和跟与、，,]|还是/).flatMap(part => asked.instead(part).goods?.rows.slice(0, 1) ?? []).map(product => [product.id, product]))
  if (sides.size > 1) return [...sides.values()].sort((a, b) => b.sales - a.sales)
  const all = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' })
  const left = all.filter(({ name, category }) => !without || !(name.includes(without) || category.includes(without) || without.includes(name.slice(-4))))
  const kind = left.filter(({ category }) => category && about.includes(category))
  return kind.length ? kind : /饮料|喝的/.test(about) ? left.filter(({ category }) => !SNACKS.test(category)) : left
}

const among = (tell: (some: Product[], words: string) => string) => (asked: Question): string | undefined => { const some = meant(asked); return some.length ? tell(some, asked.words) : undefined }

function dropOne(some: Product[]): string {
  const [least] = some.toReversed()
  const all = some.filter(({ sales }) => sales === least.sales)
  return `砍${all.map(({ name }) => name).join('或')}：${all.length > 1 ? '都' : ''}只卖了${least.sales}份，${some.length}款里最少。先点“下架”，舍不得以后再上。`
}

/** Of what sells well the cheapest bears it best. */
function raiseOne(some: Product[]): string {
  const [least] = some.slice(0, Math.max(1, Math.ceil(some.length / 2))).sort((a, b) => a.price - b.price)
  return `涨${least.name}稳当些：现在${money(least.price)}，在卖得好的里面最便宜，涨一块到${money(least.price + 100)}也不显贵；它卖了${least.sales}份，客人是认的。改完看两周。`
}

function keepSome(some: Product[], words: string): string {
  const most = numberOf(HOW_MANY.exec(words)?.[1] ?? (some.length > 5 ? '五' : '一'))
  return `留${some.slice(0, most).map(({ name, sales }) => `${name}（${sales}份）`).join('、')}：卖得最多的就是${most > 1 ? `这${most}款` : '它'}。`
}

/** What nothing of the shop is said to be is told first. */
function missing(some: Product[], words: string): string {
  const [, kept = ''] = KEPT.exec(words) ?? []
  return !kept || /[热冰凉]|清爽/.test(kept) || some.some(({ name, description }) => `${name}${description}`.includes(kept)) ? '' : `介绍里写着“${kept}”的一款也没有。`
}

const pushOne = (some: Product[], words: string): string => some.length === 1 ? `推${some[0].name}：${firstSentence(some[0].description)}${KEPT.test(words) ? `，${KEPT.exec(words)![1]}的只有它` : ''}。`
  : `${missing(some, words)}推${some[0].name}：卖得最好，卖了${some[0].sales}份，客人熟、你也做得顺手。能提前备的先备好${some.length > 2 ? `，费工夫又少人点的${some.at(-1)!.name}可以先“下架”` : ''}。`

/** Whether a product should go, by how it sells beside the others. */
function judgeDrop({ store, shop, words, goods }: Question): string | undefined {
  const shelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: 'sales' })
  const product = goods?.rows[0]
  if (!product) return undefined
  const cheaper = /降价|便宜|打折/.test(words) ? `也先别降价，降了难涨回来：和${shelf.at(-1)!.name}搭着卖两周，看动不动。` : ''
  const place = shelf.findIndex(({ id }) => id === product.id)
  if (place < 0) return `${product.name}已经下架了。`
  const told = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  return place < shelf.length / 3 ? `可以下。${told}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${told}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。${cheaper}`
}

/** By the questions that name them. */
export const choices = {
  哪款该砍掉: among(dropOne), 涨价先涨哪款: among(raiseOne), 哪款该主推: among(pushOne), '菜单只留几样，留哪几样': among(keepSome), 这款要不要下架: judgeDrop,
  '才上几天没人买，要不要撤': '先别下：才几天，看不出来。放到菜单第一位，拍张照发到社区，老客来了送一小口尝；两周还没人点第二次，再在“商品管理”里点“下架”。',
} satisfies Record<string, Telling>
