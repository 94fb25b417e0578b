/** What plain arithmetic tells of an offer, a big order or a rent, from the numbers that the merchant names themselves. */
import { type Product, products } from '../../catalog/products/tables'
import { cards } from '../../loyalty/cards/tables'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { factsOf } from '../advice/facts'
import { type Abilities, money } from './ability'
import { judgeOffer } from './advice/offers'
import { nameOf } from './named'
import { type Question, whenText } from './question'
import { soldOn } from './tables/goods'

const N = `(${NUMBER})`

/** "五块五" is 5.5. */
export const inDigits = (words: string) => words.replace(new RegExp(`${N}块([\\d一二三四五六七八九])(?![\\d十百千个杯份串斤瓶碗盒袋件支只张节台])`, 'g'), (_, yuan: string, jiao: string) => `${numberOf(yuan)}.${numberOf(jiao)}元`)

const plain = (sum: number) => String(Math.round(sum * 100) / 100)
const percent = (part: number) => Math.round(part * 100)
const product = ({ store, shop, goods }: Question) =>
  goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true }, '-sales')

const COST = '成本|本钱|料钱|材料|进价'
/** What is said of a sum behind these words. */
const sumAfter = (said: string, words: string): number | undefined => {
  const found = new RegExp(`(?:${words})[^\\d零一二两三四五六七八九十百千万，,。]{0,4}${N}`).exec(said)
  return found ? numberOf(found[1]) : undefined
}

/** How much of it was sold in the days that they name, or ever. */
function soldIn(asked: Question, { id, sales }: Product): number {
  const { days: [days], hours, weekdays } = asked.said
  return days ? soldOn(asked, { ...days, hours, weekdays }).get(id) ?? 0 : sales
}

/** "青砖厚乳茶成本六块，这个月赚了多少": how much of each is left, as often as it was sold, or for all that is still there. */
function tellEarned(asked: Question): string | undefined {
  const { said: { days: [days], about, wants }, goods } = asked
  const cost = sumAfter(inDigits(about), COST)
  const sold = goods?.rows[0]
  if (!cost || !sold || !/赚|利润|挣/.test(about) || !(days ?? wants.sum) && !/赚了|到现在|库存|剩/.test(about)) return undefined
  const each = sold.price - cost * 100
  const isRest = /库存|剩/.test(about)
  const count = isRest ? sold.stock ?? 0 : soldIn(asked, sold)
  const how = isRest ? `剩下的${count}份全卖掉` : `${days ? whenText(asked, days) : '到现在'}在App里卖了${count}份`
  return `${money(each * count)}：${sold.name}${how}，每份赚${money(each)}（卖${money(sold.price)}，成本${cost}元）。${isRest ? '' : '在柜台直接付的不记买了什么，'}房租和人工另算。`
}

/** "珍珠奶茶要是涨到十六，按上个月卖的能多收多少" */
function tellRaised(asked: Question): string | undefined {
  const { said: { days: [days], about }, goods } = asked
  const product = goods?.rows[0]
  const [, way, by, sum] = new RegExp(`(涨|加|降|减|便宜)(?:价)?(到|成)?了?${N}`).exec(inDigits(about)) ?? []
  if (!product || !sum || !/[多少]收|[多少]赚|差多少/.test(about)) return undefined
  const price = by ? numberOf(sum) * 100 : product.price + numberOf(sum) * (/[涨加]/.test(way) ? 100 : -100)
  const count = soldIn(asked, product)
  const change = (price - product.price) * count
  const sold = `${product.name}${days ? whenText(asked, days) : '到现在'}在App里卖了${count}份`
  return `${change < 0 ? '少' : '多'}收${money(Math.abs(change))}：${sold}，每份从${money(product.price)}到${money(price)}。`
    + '刷次卡喝的收不到这个差价，客人会不会少买也不知道。'
}

/** "每天多卖20杯金桂，一个月能多收多少" */
function tellMore({ said: { about }, goods }: Question): string | undefined {
  const [each] = /[一每]天|[一每]个?(?:星期|礼拜|周)/.exec(about) ?? []
  const [, count] = new RegExp(`多卖(?:出|掉)?${N}[份杯件个瓶盒单次碗]`).exec(about) ?? []
  const product = goods?.rows[0]
  if (!count || !product || !/多少|几/.test(about)) return undefined
  const inMonth = each?.endsWith('天') ? 30 : 4
  const times = each ? inMonth : 1
  const sum = product.price * numberOf(count) * times
  const more = each ? `${each}多卖${count}份，一个月${numberOf(count) * times}份` : `${count}份`
  return `多收${money(sum)}：${product.name}每份${money(product.price)}，${more}。这是卖价，材料没有减。`
}

/** "他卡里的钱还够喝几杯珍珠奶茶" */
function tellAffords({ store, shop, said: { about }, member, goods }: Question): string | undefined {
  const product = goods?.rows[0]
  if (!member || !product || !/够[^，,]{0,4}(?:几|多少)/.test(about)) return undefined
  const left = store.all(cards, { shopId: shop.id, memberId: member.row.memberId, disabled: false }).reduce((sum, { balance }) => sum + balance, 0)
  return `够${Math.floor(left / product.price)}份：${nameOf(store, member.row)}卡里有${money(left)}，${product.name}每份${money(product.price)}。`
}

/** What follows from a price, a cost or a card, and from how much was sold. */
export const tellSum = (asked: Question): string | undefined => tellEarned(asked) ?? tellAffords(asked) ?? tellMore(asked) ?? tellRaised(asked)

/** "成本六块卖十五，房租四千五，一天卖几杯才够". */
export function breakEven(asked: Question): string {
  const said = inDigits(asked.words)
  const [cost, fixed] = [sumAfter(said, COST), sumAfter(said, '房租|租金|人工|工资|开销|水电|费用')]
  const price = sumAfter(said, '卖|售价|定价') ?? (product(asked)?.price ?? 0) / 100
  if (cost && price && !fixed) {
    if (price <= cost) return `卖${price}元、成本${cost}元，卖一份亏一份。`
    return `每份赚${plain(price - cost)}元：卖${price}元，成本${cost}元，毛利${percent((price - cost) / price)}%。房租和人工另算。`
  }
  if (!cost && fixed && price) return `${breakEven(asked.instead(`成本${Math.round(price * 3) / 10}卖${price}房租${fixed}`))}这是按卖${price}元、料钱占三成算的；把一份的成本告诉我，能算得更准。`
  if (!cost || !fixed || price <= cost) return '告诉我三个数就能算：一份的成本、卖多少钱、一个月房租人工一共多少。比如“成本6块卖15，房租4500，一天要卖几杯”。'
  const pieces = Math.ceil(fixed / (price - cost))
  const { sales } = factsOf(asked.store, asked.shop.id).week
  const now = sales ? `你现在平均每天${Math.round(sales / 7)}笔。` : ''
  return `一天要卖${Math.ceil(pieces / 30)}份才够。每份赚${plain(price - cost)}元，一个月${fixed}元要${pieces}份。再多卖的才是赚的。${now}`
}

/** What many at once may cost. */
function quote(asked: Question): string {
  const found = new RegExp(`${N}[杯份件个盒只桶瓶斤]`).exec(asked.words)
  const [known, pieces] = [product(asked), found ? numberOf(found[1]) : 0]
  if (!known || pieces < 2) return '告诉我要哪一款、多少份，我帮你算。一般让一成左右。'
  const full = known.price * pieces
  const lower = `让一成报${money(Math.round(full * 0.9))}，每份${money(Math.round(known.price * 0.9))}`
  return `${pieces}份${known.name}原价${money(full)}（每份${money(known.price)}）。${lower}；让到底多少看你的成本。大单先收一部分定金，扫收款码就行。`
}

const signs: [said: string, reckon: (one: number, other: number) => number][] = [
  ['乘以?|[x×*]', (one, other) => one * other], ['除以?|[÷/]', (one, other) => one / other], ['加上?|[+＋]', (one, other) => one + other], ['减去?|减掉|[-－]', (one, other) => one - other],
]
/** "十五乘三十七", and what a part of something comes to. */
function reckon(asked: Question): string {
  const words = inDigits(asked.words)
  for (const [said, of] of signs) {
    const found = new RegExp(`${N}[元块]?\\s*(?:${said})\\s*${N}`).exec(words)
    if (found) return `等于${plain(of(numberOf(found[1]), numberOf(found[2])))}。`
  }
  const numbers = (words.replace(/一[个箱天杯份斤袋桶瓶盒碗张]/g, '').match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)
  if (/月.*[一每]天/.test(words) && numbers.length) return `平均一天${plain(numbers[0] / 30)}元。`
  if (/天.*[一每]?个?月/.test(words) && numbers.length) return `一个月大约${plain(numbers[0] * 30)}元。`
  if (numbers.length === 2) return `${plain(numbers[0])}除以${plain(numbers[1])}，每份${plain(numbers[0] / numbers[1])}元。`
  return '把数目说全我就能算，比如“15乘37”“一箱80块做40杯，一杯多少”。'
}

export const sums = {
  reckon: {
    answer: reckon,
  },
  offerSums: {
    answer: judgeOffer,
  },
  breakEven: {
    answer: breakEven,
  },
  quote: {
    answer: quote,
  },
} satisfies Abilities
