/** Which product to give up, to make dearer or to push, out of those that they mean. */
import { type Product, products } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Question } from '../question'
import { tellDrop } from './dropping'
import { festivalIn, weatherIn } from './festivals'
import { inSeason } from './figures'

const HOW_MANY = new RegExp(`(${NUMBER})[款个样种]`)
const SNACKS = /小[食吃]|点心|甜品|零食|糕/

/** "饮料里头", "除了珍珠奶茶" */
function meant(asked: Question): Product[] {
  const { store, shop, words, said: { about, without } } = asked
  const sides = new Map(words.split(/[和跟与、，,]|还是/).flatMap(part => asked.instead(part).goods?.rows.slice(0, 1) ?? []).map(product => [product.id, product]))
  if (sides.size > 1) return [...sides.values()].sort((a, b) => b.sales - a.sales)
  const all = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' })
  const left = all.filter(({ name, category }) => !without || !(name.includes(without) || category.includes(without) || without.includes(name.slice(-4))))
  const kind = left.filter(({ category }) => category && about.includes(category))
  return kind.length ? kind : /饮料|喝的/.test(about) ? left.filter(({ category }) => !SNACKS.test(category)) : left
}

const plans: [said: RegExp, tell: (some: Product[], words: string) => string][] = [
  [/留哪/, (some, words) => { const most = numberOf(HOW_MANY.exec(words)?.[1] ?? '一'); return `留${some.slice(0, most).map(({ name, sales }) => `${name}（${sales}份）`).join('、')}：卖得最多的就是这${most}款。` }],
  [/砍|下架|去掉|[停撤淘]|不[卖做]/, some => {
    const [least] = some.toReversed()
    const all = some.filter(({ sales }) => sales === least.sales)
    return `砍${all.map(({ name }) => name).join('或')}：${all.length > 1 ? '都' : ''}只卖了${least.sales}份，${some.length}款里最少。先点“下架”，舍不得以后再上。`
  }],
  [/涨/, some => {
    // Of what sells well the cheapest bears it best.
    const [least] = some.slice(0, Math.max(1, Math.ceil(some.length / 2))).sort((a, b) => a.price - b.price)
    return `涨${least.name}稳当些：现在${money(least.price)}，在卖得好的里面最便宜，涨一块到${money(least.price + 100)}也不显贵；它卖了${least.sales}份，客人是认的。改完看两周。`
  }],
  [/推|主打|[卖做选]哪/, some => `推${some[0].name}：卖得最好，卖了${some[0].sales}份，客人熟、你也做得顺手。能提前备的先备好${some.length > 2 ? `，费工夫又少人点的${some.at(-1)!.name}可以先“下架”` : ''}。`],
]

/** "砍哪个好"; "哪款涨得快" asks for figures. */
const CHOICE = /(?:[砍涨推撤停做选留]|下架|主打|淘汰)(?:掉|价|[一二两\d]?块钱?)?[，,]?(?:是|的话)?哪|哪一?[款个样].{0,8}(?:可以|该|能|要|先)(?:[砍涨推撤停]|下架)/

const DROPS = /(?:要不要|该不该|是不是该).{0,8}(?:[停撤砍淘]|下架|去掉|不[卖做])/
/** Of what came only days ago nobody knows yet. */
const TOO_EARLY = /(?<!\d)[一二两三四五六七\d几]天.{0,6}(?:没[卖人有]|[一1][杯份个]没|冇).*(?:[下撤停砍]|留不留)/

export function choose(asked: Question): string | undefined {
  const { words } = asked
  if (asked.goods?.rows.length === 1 && DROPS.test(words)) return tellDrop(asked)
  if (TOO_EARLY.test(words)) return '先别下：才几天，看不出来。放到菜单第一位，拍张照发到社区，老客来了送一小口尝；两周还没人点第二次，再在“商品管理”里点“下架”。'
  // What a festival or the weather asks for, the campaigns know; cards and coupons are no products.
  if (festivalIn(words) ?? weatherIn(words) ?? /卡|券|分类|业态|外卖|堂食/.exec(words)) return undefined
  const tell = CHOICE.test(words) && plans.find(([said]) => said.test(words))?.[1]
  const fitting = inSeason(asked, words)
  const some = !tell ? [] : fitting.length > 1 ? fitting : meant(asked)
  return tell && some.length > 1 ? tell(some, words) : undefined
}
