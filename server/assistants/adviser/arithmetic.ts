/** What plain arithmetic tells of a price, a big order or a rent, from the numbers that the merchant names themselves. */
import { products } from '../../catalog/products/tables'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { type Abilities, money } from './ability'
import { judgeOffer } from './advice/discounts'
import { tellFigures } from './figures'
import type { Question } from './question'

/**
 * Picks sums out of the merchant's sentence by the words beside them and works out a break-even
 * count, a price for many pieces or a single calculation. Spoken sums are in yuan and stored
 * prices in hundredths of a yuan, so breakEven divides a stored price by 100 before it compares.
 * Where a needed number is missing, the answer shows how to ask. N must stay one capture group
 * with none inside NUMBER, since the matches are read by position.
 */
const N = `(${NUMBER})`

/** "五块五" is 5.5. */
export const inDigits = (words: string) => words.replace(new RegExp(`${N}块([\\d一二三四五六七八九])(?![\\d十百千个杯份串斤瓶碗盒袋件支只张节台])`, 'g'), (_, yuan: string, jiao: string) => `${numberOf(yuan)}.${numberOf(jiao)}元`)

/**
 * Two decimals at most, without trailing zeros: 80 divided by 3 reads 26.67, while 9 stays 9.
 */
const plain = (sum: number) => String(Math.round(sum * 100) / 100)
const productIn = ({ store, shop, goods }: Question) => goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true }, '-sales')

/** What is said of a sum behind these words. */
const sumAfter = (said: string, words: string): number | undefined => {
  // The gap may hold no digit, comma or full stop, so a number is read from its start and not
  // fetched from the next clause.
  const found = new RegExp(`(?:${words})[^\\d零一二两三四五六七八九十百千万，,。]{0,4}${N}`).exec(said)
  return found ? numberOf(found[1]) : undefined
}

/** "成本六块卖十五，房租四千五，一天卖几杯才够"; without a rent, what is left of each, and how many were sold. */
export function breakEven(asked: Question): string {
  const said = inDigits(asked.words)
  const [cost, fixed] = [sumAfter(said, '成本|本钱|料钱|材料|进价'), sumAfter(said, '房租|租金|人工|工资|开销|水电|费用')]
  const price = sumAfter(said, '卖|售价|定价') ?? (productIn(asked)?.price ?? 0) / 100
  // Past this check price minus cost is above zero, which the division below needs. With neither a
  // spoken price nor a product, price is 0 and ends here too.
  if (!cost || price <= cost) return '告诉我三个数就能算：一份的成本、卖多少钱、一个月房租人工一共多少。比如“成本6块卖15，房租4500，一天要卖几杯”。'
  const each = `每份赚${plain(price - cost)}元：卖${price}元，成本${cost}元。`
  // Rounded up over a month of 30 days: cost 6, price 15 and rent 4500 give 4500 / 9 / 30 = 16.67,
  // so 17 portions.
  if (fixed) return `一天要卖${Math.ceil(fixed / (price - cost) / 30)}份才够。${each}再多卖的才是赚的。`
  const [sold, days] = [asked.goods?.rows[0].name, asked.said.days.at(0)?.name]
  return `${each}房租和人工另算。${sold && days ? tellFigures(asked.instead(`${days}${sold}卖了几份`)).text : ''}`
}

/** "一杯成本四块五，上个月赚了多少" */
export const tellEarned = (asked: Question): string | undefined => /(?:成本|本钱|料钱).{0,4}[\d一二两三四五六七八九十].*(?:赚|挣|利润)/.test(asked.words) ? breakEven(asked) : undefined

/** What many at once may cost. */
function quote(asked: Question): string {
  const pieces = numberOf(new RegExp(`${N}[杯份件个盒只桶瓶斤]`).exec(asked.words)?.[1] ?? '零')
  const product = productIn(asked)
  if (!product || pieces < 2) return '告诉我要哪一款、多少份，我帮你算。一般让一成左右。'
  const full = product.price * pieces
  return `${pieces}份${product.name}原价${money(full)}，让一成报${money(Math.round(full * 0.9))}；让到底多少看你的成本。大单先收一部分定金，扫收款码就行。`
}

const signs: [said: string, reckon: (one: number, other: number) => number][] = [
  ['乘以?|[x×*]', (one, other) => one * other], ['除以?|[÷/]', (one, other) => one / other], ['加上?|[+＋]', (one, other) => one + other], ['减去?|减掉|[-－]', (one, other) => one - other],
]
/** "十五乘三十七" */
function reckon({ words }: Question): string {
  for (const [said, of] of signs) {
    const found = new RegExp(`${N}[元块]?\\s*(?:${said})\\s*${N}`).exec(inDigits(words))
    if (found) return `等于${plain(of(numberOf(found[1]), numberOf(found[2])))}。`
  }
  return '写成“15乘37”“80除以40”这样，我就能算。'
}

export const arithmetic = {
  reckon: { answer: reckon }, offerSums: { answer: judgeOffer }, breakEven: { answer: breakEven }, quote: { answer: quote },
} satisfies Abilities
