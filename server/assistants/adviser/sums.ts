/** What one piece earns, or costs with something off. */
import { inFen } from '../../billing/money/amounts'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { plainly } from '../../tools/hearing/words'
import { money } from '../records/measure'
import { productsNamed } from './people-and-goods'
import type { Whose } from './tables/whose'

/** "四块五" */
const YUAN = `(${NUMBER})(?:[块元](${NUMBER}))?`
/**
 * The second number counts tenths of a yuan: “四块五” is 4 + 5 / 10 = 4.5 yuan, so 450 fen.
 */
const costs = (number: string, more = '零') => inFen(numberOf(number) + numberOf(more) / 10)
/** "成本6块，卖13赚多少", "柠檬茶成本四块五，赚多少" */
const COST = new RegExp(`(?:成本|进价|进货)[^\\d，]{0,3}?${YUAN}.*赚`)
const PRICE = new RegExp(`卖[^\\d，]{0,3}?${YUAN}`)
/** "时蔬篮打七折是多少钱", "打八五折" */
const REDUCED = /((\d[\d.]*|[一二三四五六七八九])点?([一二三四五六七八九])?折).*(?:多少|几[块元])/

export function sumFor({ store, shop }: Whose, question: string): string | undefined {
  // "卖二十五一斤"
  const words = plainly(question).replace(/一(?=[斤杯份个袋盒支瓶])/g, '')
  const [cost, sold, reduced] = [COST, PRICE, REDUCED].map(said => said.exec(words))
  if (!cost && !reduced) return undefined
  const product = productsNamed(store, shop, words)?.rows[0]
  // A price spoken in the question goes before the product's own.
  const price = sold ? costs(sold[1], sold[2]) : product?.price
  if (!price) return undefined
  // Cost 6 and price 13 give 1300 - 600 = 700 fen, told as 7 yuan.
  if (cost) return `一份赚${money(price - costs(cost[1], cost[2]))}：卖${money(price)}，进价${money(costs(cost[1], cost[2]))}。房租、人工还没算。`
  const [, called, tenths, more = '零'] = reduced!
  // One digit counts tenths, two count hundredths: 七折 is 7 / 10 = 0.7, 八五折 is (8 + 0.5) / 10 =
  // 0.85, and 85折 is 85 / 100 = 0.85.
  const share = (numberOf(tenths) + numberOf(more) / 10) / (numberOf(tenths) < 10 ? 10 : 100)
  return `打${called}是${money(price * share)}，原来${money(price)}。`
}
