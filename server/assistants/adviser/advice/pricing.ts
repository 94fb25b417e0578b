/** What things should cost. */
import { type Product, products } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { factsOf } from '../../advice/facts'
import { type Abilities, money } from '../ability'
import { says } from '../fixed'
import { productsNamed } from '../named'
import type { Question } from '../question'
import { breakEven } from '../sums'

const N = `(${NUMBER})`
const CHANGE = new RegExp(`(?:从|卖)?${N}[元块]?[，, ]?(?:要不要|想|能不能)?(?:涨到|涨成|提到|改成|降到|变成)${N}`)
const AGAINST = new RegExp(`(?:隔壁|别[人个家]|人家|同行|对[面门]|他家?).{0,16}?${N}.{0,6}?我.{0,6}?${N}|我.{0,6}?${N}.{0,8}?(?:隔壁|别[人个家]|人家|同行|对[面门]|他家?).{0,8}?${N}`)
const LESS = new RegExp(`(?:便宜|少收?|低)了?${N}[元块]`)
const COST = new RegExp(`(?:进价|进货|收进来|本钱|成本)\\D{0,4}?${N}`)

/** What usually stands over the cost, by what the shop lives from. */
const usualRates = { 1: [1.2, 1.5], 2: [2, 4], 3: [2, 4], 4: [2.5, 3.5] } as const

function judge(from: number, to: number): string {
  const change = Math.round((to / from - 1) * 100)
  return `${Math.abs(change) <= 10 ? '可以试' : Math.abs(change) <= 20 ? '可以，不过动得有点多，分两回更稳' : '一次动得太多，先动一半看看'}。从${from}元到${to}元，是${change < 0 ? `便宜${-change}%` : `贵${change}%`}。`
}

/** From the numbers that they name themselves: a change, what others take, what it costs them. */
export function judgeNumbers({ words, shop }: Question): string | undefined {
  const change = CHANGE.exec(words)
  if (change) return `${judge(numberOf(change[1]), numberOf(change[2]))}提前几天贴出来，老客当面说一声；看两周，人明显少了就退回一半。`
  // "比我便宜两块" names no price.
  const against = LESS.test(words) ? undefined : AGAINST.exec(words)
  if (against) {
    const [theirs, own] = against[1] ? [against[1], against[2]].map(numberOf) : [against[4], against[3]].map(numberOf)
    const more = Math.round((own / theirs - 1) * 100)
    return more > 20 ? `你贵了${more}%，客人看得出来。不用全降：留一样和他差不多价的引人进来，其余说清楚好在哪里。` : more > 0 ? `不用降：只贵${more}%，客人认的是味道和人。把好在哪里写出来，给老客发张小券就够。` : '不用降，你并不比他贵。'
  }
  const cost = COST.exec(words)?.[1]
  if (!cost || !/多少|几|合适|怎么|黑心|贵/.test(words)) return undefined
  const [least, most] = usualRates[shop.type].map(rate => Math.round(numberOf(cost) * rate * 10) / 10)
  return `一般卖${least}到${most}元：进来${numberOf(cost)}元，还要管房租、人工和损耗。附近卖多少也要看一眼，别高出太多。`
}

/** Of all prices at once: how the last weeks went tells whether they are too high. */
function judgeAll({ store, shop, words }: Question): string {
  const { growth, hot: [best] } = factsOf(store, shop.id)
  const change = growth('takings')
  const lately = `近7天收款比前7天${change < 0 ? '少' : '多'}${Math.abs(change)}%`
  if (/新品|新东西|定[多几]|卖[多几]/.test(words)) {
    const prices = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: 'price' }).map(({ price }) => price)
    return prices.length ? `店里现在卖${money(prices[0])}到${money(prices.at(-1)!)}，新东西定在中间最稳妥，大约${money(prices[Math.floor(prices.length / 2)])}。把进价告诉我，能算得更准。` : '把进价告诉我就能算，比如“进价6块，卖多少合适”。'
  }
  if (/降|便宜/.test(words)) return `先别降：${lately}，而且降了很难涨回来。想多卖，发张小券试两周，真的多卖了再说。`
  if (/贵|虚高|偏高|太高|高了|高不高|高吗|合适|合理/.test(words)) return `${change < -10 ? '可能高了一点' : '不算贵，客人没有因为价钱走'}：${lately}。别家的价我看不到，去附近转一圈，同样的东西差在一成以内就不用动。`
  return `可以涨，一次只动一两样：${best ? `先动卖得最稳的${best.name}，` : ''}涨一成以内，老客一般不会走；看两周，再动下一样。告诉我哪一款、涨多少，我帮你算。`
}

/** Of one product: the price that they think of, or how today's stands. */
function judgeOne({ name, price, sales }: Product, words: string): string {
  const first = new RegExp(NUMBER).exec(words.replace(/一下|一点|一样/g, ''))?.[0]
  // "十五块贵不贵" names the price that it has.
  const said = first && numberOf(first) * 100 !== price ? first : undefined
  if (!said && /贵|高[不吗]|[偏太]高|合理/.test(words)) return `不算贵：${name}卖${money(price)}，一共卖了${sales}份，客人是认的。要降先别动标价，发张小券试两周，卖得多了再说。`
  if (!said && /定[多几]|卖[多几]/.test(words)) return `就按现在的${money(price)}：${name}一共卖了${sales}份，客人是认的。想试就只加一块，看两周，卖得明显变少就改回来。`
  // "贵五毛" is half a yuan.
  const named = numberOf(said ?? '一') * (/毛|角/.test(words) ? 10 : 100)
  const isDown = /降|便宜|低|贵/.test(words) && !/涨/.test(words)
  // "卖十六" names the new price, "涨一块" the step.
  const target = named > price / 2 ? named : price + (isDown ? -named : named)
  const change = Math.round((target / price - 1) * 100)
  const verdict = Math.abs(change) <= 10 ? '可以试' : '一次动得有点多，分两回更稳'
  return `${verdict}。${name}现在${money(price)}，改成${money(target)}是${change < 0 ? `便宜${-change}%` : `贵${change}%`}；它一共卖了${sales}份。改完看两周，卖得明显变少就改回来。在“商品管理”点“编辑”改“售价”。`
}

/** "涨一块行不行" wants a yes or no, with what it rests on. */
function tellPrice(asked: Question): string {
  const { store, shop, words } = asked
  const product = productsNamed(store, shop, words)?.rows[0]
  if (!product) return judgeNumbers(asked) ?? judgeAll(asked)
  return /成本|本钱/.test(words) && new RegExp(NUMBER).test(words) ? breakEven(asked) : judgeOne(product, words)
}

export const pricing = {
  price: says({
    要不要涨价: tellPrice,
    不同客人不同价可以吗: '标价只有一个，大家都一样才没话说。想给谁便宜，在“精准营销”里勾上他，单独发一张券。',
    次卡卖多少钱好: '储值卡：充多少由客人，送一成，比如充100送10。次卡：收十次的钱，给十一次。办的人少再加。在“卡模板管理”里创建。',
    打包盒要不要收钱: '可以收，但要先写清楚再点单，结账时才说最招人烦。收一两块客人能接受；不想多嘴，就把它算进价钱里，说“免费”。',
    怎么涨价不得罪老客: '提前一周贴出来，当面跟老客说一声：“材料涨了，我们不想减料，只好加一点，谢谢您理解。”头两周给老客一张小券，抵掉涨的那点，心里就顺了。',
    过年要不要涨价: '可以涨一点，不超过一成，提前贴出来。老客照旧价，他们记得住这份情；过完节马上改回来。',
    按斤卖好还是按个卖好: '看大小齐不齐：大小差得多就按斤，公道，不会吵；个头差不多就按个，好算，结账快。',
  }),
} satisfies Abilities
