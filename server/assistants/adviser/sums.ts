/** What their own wares come to: "两袋米加一份鸡蛋，收她多少". */
import { inFen } from '../../billing/money/amounts'
import { couponRecord, openCouponsOf } from '../../promotion/coupons/record'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { plainly } from '../../tools/hearing/words'
import { districtOf } from '../assistant/asker'
import { productsOf, townOf } from '../assistant/find/town'
import { sumAt, sumInTalk } from '../assistant/tell/sum-in-talk'
import { money } from '../records/measure'
import { namedIn } from '../records/named'
import type { Turn } from '../talk/turn'
import { productsNamed } from './people-and-goods'
import type { Whose } from './tables/whose'

const PAYS = /收[他她客]|(?:券|减)[^，]{0,4}收多少|哪个划算|一起|到手|减(?:了|完)|用完?券?.{0,3}多少|(?<!参)加(?!盟|[入班])|搭|[两三四五六七八九十\d][袋瓶份杯个盒桶箱条].*(?:多少|几[块元])/
/** Of what was sold the records tell. */
const SOLD = /[卖收赚花用]了|今天|昨天|[上这本]个?[周月星]|近|每|平均|送|定|合适/

/** "四块五" */
const YUAN = `(${NUMBER})(?:[块元](${NUMBER}))?`
const costs = (number: string, more = '零') => inFen(numberOf(number) + numberOf(more) / 10)
/** "成本6块，卖13赚多少", "柠檬茶成本四块五，赚多少" */
const COST = new RegExp(`(?:成本|进价|进货)[^\\d，]{0,3}?${YUAN}.*赚`)
const PRICE = new RegExp(`卖[^\\d，]{0,3}?${YUAN}`)
/** "时蔬篮打七折是多少钱", "打八五折" */
const REDUCED = /((\d[\d.]*|[一二三四五六七八九])点?([一二三四五六七八九])?折).*(?:多少|几[块元])/

/** What one piece earns, or costs with something off. */
function sumOfOne({ store, shop }: Whose, question: string): string | undefined {
  // "卖二十五一斤"
  const words = question.replace(/一(?=[斤杯份个袋盒支瓶])/g, '')
  const [cost, sold, reduced] = [COST, PRICE, REDUCED].map(said => said.exec(words))
  if (!cost && !reduced) return undefined
  const product = productsNamed(store, shop, words)?.rows[0]
  const price = sold ? costs(sold[1], sold[2]) : product?.price
  if (!price) return undefined
  if (cost) return `一份赚${money(price - costs(cost[1], cost[2]))}：卖${money(price)}，进价${money(costs(cost[1], cost[2]))}。房租、人工还没算。`
  const [, called, tenths, more = '零'] = reduced!
  const share = (numberOf(tenths) + numberOf(more) / 10) / (numberOf(tenths) < 10 ? 10 : 100)
  return `打${called}是${money(price * share)}，原来${money(price)}。`
}

export function sumFor({ store, shop }: Whose, question: string, talk: Turn[]): string | undefined {
  const words = plainly(question)
  const one = sumOfOne({ store, shop }, words)
  if (one) return one
  if (!PAYS.test(words) || SOLD.test(words)) return undefined
  const whole = townOf(store)
  const town = { ...whole, shops: [shop], products: productsOf(whole, shop.id), services: [] }
  const asker = { store, town, now: new Date(), district: districtOf(shop), offers: openCouponsOf(store, shop.id).map(coupon => couponRecord(store, coupon)) }
  const turns = talk.map(turn => ({ ...turn, shopId: shop.id, product: [turn.question, turn.answer].flatMap(text => namedIn(text, town.products, ({ name }) => name)).at(0)?.rows[0].name }))
  const sum = (sumInTalk(asker, question, turns) ?? sumAt(asker, shop, question))?.text
  return sum && /一共|划算：/.test(sum) ? sum : undefined
}
