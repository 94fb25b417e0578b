/** What the shop's own numbers say to a plan: a product that costs so much, a score to reach, the card that gives least away, a present within a limit. */
import { isNotNull } from 'drizzle-orm'
import type { Fen } from '../../../../src/types/numbers'
import { products } from '../../../catalog/products/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { membersOf } from '../../../loyalty/members/membership'
import { reviews } from '../../../messaging/reviews/tables'
import { covers, isClaimable, scopeText } from '../../../promotion/coupons/record'
import { takenOff } from '../../../promotion/coupons/redeem'
import { claims } from '../../../promotion/coupons/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Telling } from '../fixed'
import { nameOf } from '../named'
import type { Question } from '../question'
import { inDigits } from '../sums'
import { couponsNamed, ownCoupons } from '../tables/coupons'
import { billsOf } from './coupon-reasons'
import { couponFor } from './figures'
import { budgetIn } from './measures'

const COST = new RegExp(`(?:成本|本钱|进价|料钱)[^\\d一二两三四五六七八九十]{0,4}(${NUMBER})`)
const PRICE = new RegExp(`卖(${NUMBER})(?!份|杯|天)`)
/** So much of the price must remain for the rent and those who work. */
const ENOUGH = 0.3

/** "成本到九块了，还值不值得卖" */
function weighCost({ words, goods }: Question): string | undefined {
  const [product] = goods?.rows ?? []
  const [cost, named] = [COST, PRICE].map(said => said.exec(inDigits(words))?.[1])
  const price = named ? numberOf(named) : (product?.price ?? 0) / 100
  if (!price || !cost) return undefined
  const left = price - numberOf(cost)
  const isWorth = left / price >= ENOUGH
  return `${isWorth ? '值得' : left > 0 ? '不太值得' : '不值得，卖一份亏一份'}：${product?.name ?? ''}卖${price}元，成本${numberOf(cost)}元${left > 0 ? `，每份赚${Math.round(left * 100) / 100}元` : ''}${product ? `；一共卖了${product.sales}份` : ''}。${isWorth ? '' : '先涨一点价或换便宜的料，不行就下架。'}`
}

const SCORE = /(?:评分|分数|星)\D{0,6}([1-5](?:\.\d)?)|([1-5]\.\d)分?/

/** How many more who are content it takes. */
function weighScore({ store, shop, words }: Question): string | undefined {
  const target = Number(SCORE.exec(words)?.slice(1).find(Boolean))
  const scores = store.all(reviews, { shopId: shop.id, published: true }).map(({ score }) => score)
  const sum = scores.reduce((all, score) => all + score, 0)
  if (!target || !scores.length || target >= 5) return undefined
  const average = Math.round(sum / scores.length * 10) / 10
  const more = Math.ceil(Math.round((target * scores.length - sum) * 100) / 100 / (5 - target))
  return more <= 0 ? `已经到了：${scores.length}条评价平均${average}分。` : `再来${more}条5星就到${target}分：现在${scores.length}条，平均${average}分。不用花钱，常来又满意的客人走的时候说一句：“麻烦您在App里给我们写一句。”`
}

/** The dearest rate first: it gives least away. */
function weighCards({ store, shop, words }: Question): string | undefined {
  const rates = store.all(cardTemplates, { shopId: shop.id, listed: true }).flatMap(({ name, kind, price, value = 0, gift = 0, uses = 0, productId }) => {
    const worth = kind === 1 ? value + gift : kind === 2 ? uses * (store.find(products, productId)?.price ?? 0) : 0
    return worth > 0 ? [{ name, rate: Math.round(price / worth * 100) / 10 }] : []
  }).sort((a, b) => b.rate - a.rate)
  const isForBuyer = /客人|对他/.test(words)
  const [best, ...others] = isForBuyer ? rates.toReversed() : rates
  return best && `${best.name}${isForBuyer ? '最划算' : '让得最少'}，等于打${best.rate}折${others.length ? `；${others.map(({ name, rate }) => `${name}${rate}折`).join('，')}` : ''}。`
}

const FIRST = new RegExp(`前(${NUMBER})`)
/** "给常来的前三名送点东西，一个人不超过二十块" */
function weighPresent({ store, shop, words }: Question): string | undefined {
  const limit = budgetIn(words)
  if (!limit) return undefined
  const [, first = '零'] = FIRST.exec(words) ?? []
  const people = membersOf(store, shop.id).sort((a, b) => b.purchases - a.purchases).slice(0, numberOf(first)).map(member => nameOf(store, member))
  const [present] = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' }).filter(({ price }) => price <= limit * 100)
  return present && `送一份${present.name}（${money(present.price)}，不超过${limit}元），比外面买的礼品划算，人还得再来一趟。${people.length ? `来得最多的${people.length}位是${people.join('、')}。` : ''}`
}

/** "代金券想少让点利": whoever has to buy for more brings more. */
function weighCoupon(asked: Question): string | undefined {
  const { store } = asked
  const [coupon] = couponsNamed(asked, ownCoupons(asked)).filter(({ kind }) => kind === 1 || kind === 3)
  if (!coupon) return undefined
  const used = store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)])
  return `${coupon.minSpend ? '把门槛提一点' : '加个门槛'}，别停：${coupon.title}现在${coupon.minSpend ? `满${money(coupon.minSpend)}` : '不用买满'}就减${money(coupon.value)}，用了${used}张，让出${money(used * coupon.value)}。改成${couponFor(asked)}，客人要多拿一样才用得上：在商户中心点“优惠券”那一格，找到它点“编辑”。`
}

const EACH = new RegExp(`[杯份个件].{0,6}赚(${NUMBER})`)
const MORE = new RegExp(`[一每]天多卖(${NUMBER})[杯份个碗件]`)
const DAILY = new RegExp(`一?天(${NUMBER})`)

/** "一杯赚九块，请个人一天一百，要多卖几杯才够" */
export function weighMore({ store, shop, words, goods }: Question): string | undefined {
  const more = MORE.exec(words)?.[1]
  const sold = goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true, deletedAt: null }, '-sales')
  if (more && sold) return `一个月多收大约${money(numberOf(more) * 30 * sold.price)}：一天${numberOf(more)}份，照${sold.name}卖${money(sold.price)}算。材料成本还要减掉，告诉我一份多少，就能算赚的。`
  const [each, daily] = [EACH, DAILY].map(said => numberOf(said.exec(words)?.[1] ?? '零'))
  return each && daily ? `每天多卖${Math.ceil(daily / each)}份才够：一天多花${daily}元，每份赚${each}元。` : undefined
}

const STEP = new RegExp(`门槛.{0,4}?(${NUMBER})[元块]?.{0,3}?(?:降|改|提|调|涨)(?:到|成)(${NUMBER})`)

/** "门槛从三十降到二十": more can use it, and each takes a larger part off. */
function weighThreshold(asked: Question): string | undefined {
  const [from, to] = STEP.exec(asked.words)?.slice(1).map(numberOf) ?? []
  if (!to) return undefined
  const coupon = ownCoupons(asked).find(({ minSpend }) => minSpend === from * 100)
  const share = (least: number) => Math.round(billsOf(asked).filter(sum => sum >= least * 100).length / Math.max(1, billsOf(asked).length) * 100)
  const off = (coupon?.value ?? 0) / 100
  const rate = (least: number) => Math.round((least - off) / least * 100) / 10
  return `${off && rate(to) < 7.5 ? '让得多了一点' : '多半不亏'}：用得上的单子从${share(from)}%变成${share(to)}%。${off ? `${coupon!.title}减${off}元，满${from}元等于打${rate(from)}折，满${to}元等于打${rate(to)}折；材料成本不到售价的${Math.round(rate(to) * 10)}%就不亏。` : ''}`
}

/** "只留一张留哪张": the one for which people buy more. */
function weighWhich(asked: Question): string | undefined {
  const named = asked.words.split(/[跟和与、，,]|还是/).flatMap(part => couponsNamed(asked.instead(part), ownCoupons(asked)).slice(0, 1))
  const all = named.length > 1 ? named : ownCoupons(asked).filter(coupon => coupon.active && isClaimable(coupon))
  const told = [...new Set(all)].map(coupon => ({ ...coupon, used: asked.store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) })).filter(({ kind }) => kind === 1 || kind === 3).sort((a, b) => a.value / (a.minSpend || 1) - b.value / (b.minSpend || 1))
  return told.length > 1 ? `留${told[0].title}：${told.map(({ title, minSpend, value, used }) => `${title}${minSpend ? `满${money(minSpend)}` : '不用买满'}就减${money(value)}，用了${used}张，让出${money(used * value)}`).join('；')}。要买满才减的，客人会多拿一样。` : undefined
}

const PIECES = new RegExp(`(${NUMBER})(?:[杯份碗件]|个(?!人))`)

/** "买两杯橙橙茶能用奶茶见面券吗", "点了一杯柠檬茶一份小丸子，见面券用不了" */
function tellBill(asked: Question): string | undefined {
  const [coupon] = couponsNamed(asked, ownCoupons(asked)).filter(({ kind }) => kind < 4)
  if (!coupon) return undefined
  // Some coupons are called like a product.
  const rest = [coupon.title, coupon.title.slice(-3)].reduce((words, title) => words.replace(title, '券'), asked.words)
  const lines = rest.split(new RegExp(`[，,和加跟]|(?<=[^，,了])(?=${NUMBER}[杯份碗件个])`)).flatMap(part => {
    const product = asked.instead(part).goods?.rows[0]
    return product ? [{ product, pieces: numberOf(PIECES.exec(part)?.[1] ?? '一') }] : []
  })
  if (!lines.length) return undefined
  const total = lines.reduce((sum, { product, pieces }) => sum + product.price * pieces, 0) as Fen
  const bill = `${lines.map(({ product, pieces }) => `${pieces}份${product.name}`).join('加')}${money(total)}`
  if (!covers(coupon, lines.map(({ product }) => product.id))) return `不能用：${coupon.title}${scopeText(asked.store, coupon)}。`
  if (total < coupon.minSpend) return `不能用：${coupon.title}要满${money(coupon.minSpend)}，${bill}，还差${money(coupon.minSpend - total)}。`
  const off = takenOff(coupon, total)
  return `能用，到手${money(total - off)}：${bill}，${coupon.title}减${money(off)}。`
}

/** "见面券怎么用不了" has a reason where they say what was bought. */
export const tellRefused = (asked: Question): string | undefined => /用不了|不能用|没减|用不上/.test(asked.words) ? tellBill(asked) : undefined

/** By the questions that name them. */
export const plans = {
  多卖几杯才够请个人: weighMore, '买两杯能用这张券吗，到手多少钱': tellBill, '券的门槛从三十降到二十，会不会亏': weighThreshold, '这几张券只留一张，留哪张': weighWhich, '代金券想少让点利，怎么改': weighCoupon, '成本涨了，还值不值得卖': weighCost,
  '怎么让评分上到4.5': weighScore, 哪张卡我让的利最少: weighCards, '送老客什么，一个人不超过二十块': weighPresent,
} satisfies Record<string, Telling>
