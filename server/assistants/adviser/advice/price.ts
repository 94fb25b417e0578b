/** What one heeds with a price: how one reckons it, with the sums that they name. Whether it is good they judge. */
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { rechargePlans } from '../../../loyalty/recharge-plans/tables'
import { NUMBER as ANY, numberOf } from '../../../tools/hearing/numbers'
import { namedIn } from '../../records/named'
import type { Question } from '../question'
import { onShelf } from './usual'

/**
 * The parentheses make each number a capture group, and the patterns below are read by the
 * position of their groups.
 */
const NUMBER = `(${ANY})`

/** "蜂蜜搞礼盒，进价40" */
const COST = new RegExp(`(?:成本|进价|进货)[^\\d，]{0,3}?${NUMBER}(?:[块元]([一二三四五六七八九]))?`)
/** "想涨到118", "鸡蛋25一板行不行" */
const WANTED = new RegExp(`[到成]${NUMBER}|${NUMBER}[块元]?一?[板份斤个袋杯盒次]?(?:行不行|怎么样|好不好|可以[吗不]|合适[吗不])`)

const RAISING = '涨一成以内，客人一般不会走：一次只动一两样，提前几天说一声，改完看两周，卖得明显变少就改回来。'
const LOWERING = '想便宜点，先别改标价，发张小券试两周。'

/**
 * Rounds to a tenth of a yuan: 9.75 becomes 9.8.
 */
const yuan = (sum: number) => `${Math.round(sum * 10) / 10}元`

/** Then they are asked what it cost them. */
export const COST_FIRST = '告诉我进价，我帮你算。'

/** Several that are sold as one: what they cost apart, and what of that makes people take both. */
function priceTogether(asked: Question): string {
  const shelf = onShelf(asked)
  const named = namedIn(asked.words, shelf, ({ name }) => name).map(({ rows }) => rows[0])
  // Two or more named things are taken as they are; a single one with "两瓶装" is counted twice;
  // otherwise the first two on the shelf serve as the example.
  const goods = named.length > 1 ? named : named.length && /[两双2]\S?装/.test(asked.words) ? [named[0], named[0]] : shelf.slice(0, 2)
  const apart = inYuan(goods.reduce((sum, { price }) => sum + price, 0) as Fen)
  // Just one alternative of WANTED matches, so the first filled group is the price. "零" makes 0,
  // which stands for no price named.
  const wanted = numberOf(WANTED.exec(asked.words)?.slice(1).find(Boolean) ?? '零')
  const sums = `${goods.map(({ name, price }) => `${name}${yuan(inYuan(price))}`).join('，')}，分开买${yuan(apart)}。`
  const share = wanted / apart
  // A sum below 30% of the price apart is not taken for the bundle's price. For 40 apart, the
  // advice is 36 to 38.
  if (!wanted || share < 0.3) return `${sums}几样一起卖，比分开买便宜半成到一成：${yuan(Math.ceil(apart * 0.9))}到${yuan(Math.floor(apart * 0.95))}合适。`
  const judged = share >= 1 ? '没有便宜，客人不会一起买' : share > 0.96 ? '便宜得少，客人不一定动心' : share >= 0.88 ? '合适' : '让得多，先看看够不够本'
  // Things that cost 60 apart, sold for 50, give a share of 0.83: told as 8.3折, and judged as
  // giving away much.
  return `${sums}卖${yuan(wanted)}等于${Math.round(share * 100) / 10}折，${judged}。`
}

/**
 * The order of the cases decides: a cost that is named wins over a bundle, a bundle over a change
 * of price, and general advice comes last.
 */
export function adviseOnPrice(asked: Question): string {
  const { words, goods } = asked
  const [, whole = '零', tenths = '零'] = COST.exec(words) ?? []
  // "六块五"
  const cost = numberOf(whole) + numberOf(tenths) / 10
  // "六块五" is read as 6 + 5 / 10 = 6.5, so goods come to 7.8 to 9.8 and food to 13 to 22.8.
  if (cost) return `进价${yuan(cost)}：卖货的加两到五成，${yuan(cost * 1.2)}到${yuan(cost * 1.5)}；吃喝的卖两倍到三倍半，${yuan(cost * 2)}到${yuan(cost * 3.5)}。`
  if (/一起|搭|套餐|[两三]\S装/.test(words)) return priceTogether(asked)
  const price = goods && inYuan(goods.rows[0].price)
  const wanted = numberOf(WANTED.exec(words)?.slice(1).find(Boolean) ?? '零')
  // With both prices known the numbers decide the direction, whatever word was used; the words
  // count just when one is lacking.
  const isUp = price && wanted ? wanted > price : /涨|提价/.test(words)
  // From 168 to 188 is 20 / 168, told as 12%. An equal price leaves this empty, so the question
  // goes on to the cases below.
  const change = price && wanted && wanted !== price ? `从${yuan(price)}到${yuan(wanted)}，${isUp ? '涨' : '便宜'}了${Math.round(Math.abs(wanted - price) / price * 100)}%。` : ''
  if (isUp || change) return change + (isUp ? RAISING : LOWERING)
  // Must come before the next test, which would also catch "便宜了".
  if (/[贵高低]|便宜了/.test(words)) return '别家的价我看不到，回到居民首页搜店名就有。'
  if (/便宜|降|减|折/.test(words)) return `${price ? `${goods.rows[0].name}售价${yuan(price)}。` : ''}${LOWERING}`
  return '先算成本：卖货的一般加两到五成，吃喝的卖成本的两倍到三倍半，手艺活两到四倍。' + COST_FIRST
}

/** How much of the price a customer still pays. */
const offers: [said: RegExp, share: (one: number, other: number) => number][] = [
  [new RegExp(`满${NUMBER}[块元]?减${NUMBER}`, 'g'), (least, off) => (least - off) / least],
  [new RegExp(`[充买]${NUMBER}[块元个杯份]?送${NUMBER}`, 'g'), (paid, gift) => paid / (paid + gift)],
  [/第二[杯份件个]半价/g, () => 0.75],
]

/**
 * Pay 100 and get 20 more: 100 / 120 is 83%, told as 8.3折.
 */
const shareOf = (paid: number, gift: number) => `${Math.round(paid / (paid + gift) * 100) / 10}折`

/** What customers can recharge now: another plan stands beside these. */
export function plansNow({ store, shop }: Question): string {
  const plans = store.all(rechargePlans, { shopId: shop.id, enabled: true }, { order: 'paid' }).map(({ paid, gift }) => `充${inYuan(paid)}送${inYuan(gift)}（${shareOf(paid, gift)}）`)
  return plans.length ? `你现在有${plans.join('、')}。` : ''
}

/** "满50减5划得来不" */
export function adviseOnOffer(asked: Question): string {
  const { words } = asked
  // matchAll needs the g flag on each pattern, or it throws. "满50减5" gives 45 / 50, told as 9折.
  // The half-price pattern has no groups, so the defaults fill in and its share ignores them.
  const told = offers.flatMap(([said, share]) => Array.from(words.matchAll(said), ([called, one = '一', other = '一']) => `${called}等于${Math.round(share(numberOf(one), numberOf(other)) * 100) / 10}折`))
  return `${/充/.test(words) ? plansNow(asked) : ''}${told.length ? `${told.join('，')}，用客人付的除以拿到的。` : '看它等于打几折，用客人付的除以拿到的。'}八折以上让得不多，可以；再低就只发给好久没来的人。折后的价高过材料成本就不亏。`
}
