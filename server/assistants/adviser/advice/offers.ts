/** What an offer leaves of the price, whether it is bearable, and which of several leaves more: "充100送20", "买十送一还是九折", "见面券和代金券留哪张". */
import { isNotNull } from 'drizzle-orm'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { isClaimable } from '../../../promotion/coupons/record'
import { claims } from '../../../promotion/coupons/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { couponsNamed, ownCoupons } from '../tables/coupons'
import { couponFor, onShelf } from './usual'

/**
 * The brackets capture, so each use of it in a pattern hands one more number to the reckoning
 * beside that pattern.
 */
const N = `(${NUMBER})`

/**
 * A higher rate means that the shop gives less away; all comparing and sorting below rests on
 * this.
 */
interface Offer { called: string; /** What the customer still pays of the full price, from 0 to 1. */ rate: number; told: string; /** Only who buys more gets it. */ isForMore?: true }

/**
 * "充100送20" comes in as 100 and 120, so the rate is 100 / 120, about 0.83.
 */
const filling = (paid: number, worth: number): Omit<Offer, 'called'> => ({ rate: paid / worth, told: `客人付${paid}元，能用${worth}元` })
/**
 * The rate is that of a bill just at the minimum, where the offer costs the shop most: "满30减5"
 * gives 25 / 30, about 0.83, and a larger bill gives up a smaller part.
 */
const minus = (least: number, off: number): Omit<Offer, 'called'> => ({ rate: (least - off) / least, told: `客人买满${least}元，付${least - off}元`, isForMore: true })

/**
 * Other groups in these patterns must not capture, since each capture is passed on as a number, in
 * order. "充100得120" names the worth itself and needs no adding. For 折, a number above 10 is read
 * as hundredths, so "85折" and "8.5折" both give 0.85.
 */
const kinds: [said: string, offer: (...numbers: number[]) => Omit<Offer, 'called'>][] = [
  [`[充存储]值?${N}[元块]?[，, ]?(?:就|再)?[送赠]${N}`, (paid, extra) => filling(paid, paid + extra)],
  [`[充存储]值?${N}[元块]?[，, ]?[得到]${N}`, filling],
  [`满?${N}[元块]?[，, ]?(?:就|立)?减${N}`, minus],
  [`买${N}[杯份件个]?[送赠]${N}`, (bought, extra) => ({ rate: bought / (bought + extra), told: `客人付${bought}份的钱，拿走${bought + extra}份`, isForMore: true })],
  ['第(?:二|2)[杯份件个]?半价', () => ({ rate: 0.75, told: '两份一共付一份半的钱', isForMore: true })],
  [`${N}折`, rate => ({ rate: rate > 10 ? rate / 100 : rate / 10, told: '每卖一份都少收这么多' })],
]

/**
 * The offers come in the order of the kinds, not of the words. The filter drops what is no real
 * offer: "满5减5" leaves 0 and "10折" leaves 1.
 */
const offersIn = (words: string): Offer[] => kinds
  .flatMap(([said, offer]) => Array.from(words.matchAll(new RegExp(said, 'g')), ([called, ...numbers]) => ({ called, ...offer(...numbers.map(numberOf)) })))
  .filter(({ rate }) => rate > 0 && rate < 1)

export const hasOffer = (words: string) => offersIn(words).length > 0

const percent = (part: number) => Math.round(part * 100)
/**
 * Turns a rate into 折 with one decimal: 0.833 becomes 8.3.
 */
const inTenths = (rate: number) => Math.round(rate * 100) / 10
/**
 * Rounds to ten fen, so 1333 fen are told as 1330.
 */
const roundly = (fen: number) => money(Math.round(fen / 10) * 10)

/** What it is reckoned with: the price that they name, else that of the product, or of the one that sells best. */
function exampleFor(asked: Question, offers: Offer[]): { name?: string; price: number } | undefined {
  // The offers are cut out first, or the 30 in "奶茶15元，满30元减5" could pass for a price; what remains
  // gives 15 yuan, kept as 1500 fen. With no price, no product and an empty shelf there is no
  // example, and the answers leave the sums out.
  const rest = offers.reduce((rest, { called }) => rest.replace(called, ''), asked.words)
  const named = new RegExp(`${N}[元块]`).exec(rest)?.[1]
  return named ? { price: numberOf(named) * 100 } : asked.goods?.rows[0] ?? onShelf(asked)[0]
}

const SHARE = new RegExp(`(毛利|利润|成本|本钱)\\D{0,4}?${N}(成|%|个点)`)
/** What it costs them, as a part of the price: "毛利六成", "成本四成". */
function costIn(words: string): number | undefined {
  const [, of, share, unit] = SHARE.exec(words) ?? []
  const part = share ? numberOf(share) / (unit === '成' ? 10 : 100) : undefined
  // A margin is turned into a cost: "毛利六成" gives 1 - 0.6 = 0.4, the same as "成本四成". The check for
  // undefined must come first, as without a match there is no word to test either.
  return part === undefined || /成本|本钱/.test(of) ? part : 1 - part
}

/**
 * A known cost decides alone: at 0.4 against a rate of 0.83, 43% of the price remains, while a
 * cost equal to the rate already counts as a loss. Without one the limits are 0.8 and 0.65, so
 * "第二杯半价" with 0.75 falls in the middle.
 */
function verdictOn({ rate }: Offer, cost?: number): string {
  if (cost !== undefined) return cost < rate ? `不亏，还剩售价的${percent(rate - cost)}%` : `会亏，成本占${percent(cost)}%`
  if (rate >= 0.8) return '可以，让得不多'
  return rate >= 0.65 ? '让得有点多，只发给好久没来的人' : '让得太多，减一半也够'
}

/** Which of them leaves more. */
function compare(asked: Question, offers: Offer[], cost?: number): string {
  // Needs at least two offers, since the verdict reads the second one. The profit may rely on the
  // example because it is asked for only where there is one.
  const example = exampleFor(asked, offers)
  const [best, ...others] = offers.toSorted((a, b) => b.rate - a.rate)
  const earned = (rate: number) => cost === undefined ? '' : `，赚${roundly(example!.price * (rate - cost))}`
  const tell = ({ called, rate }: Offer) => `${called}等于打${inTenths(rate)}折${example ? `，每份收${roundly(example.price * rate)}${earned(rate)}` : ''}`
  // Compared as rounded for the reader, so that "83折" and "满30减5", both told as 8.3, aren't called
  // different.
  const verdict = inTenths(best.rate) === inTenths(others[0].rate) ? '让得一样多' : `${best.called}划算，你让得少`
  // "买十送一还是九折" gives 9.1 against 9, and the winner there binds only those who buy more, which the
  // other doesn't; that is worth a sentence of its own.
  const more = best.isForMore && others.some(({ isForMore }) => !isForMore) ? `${best.called}多买的人才有，不像打折，每一份都少收。` : ''
  return `${verdict}：${[best, ...others].map(tell).join('；')}${example ? `（照${example.name ?? ''}${money(example.price)}算）` : ''}。${more}`
}

const USUAL = '一般送一成到两成：充500送50等于打9.1折，送100等于打8.3折。刚开始先送一成，办的人少再加。别的数目告诉我就能算，比如“满30减5等于几折”。'

export function judgeOffer(asked: Question): string {
  const offers = offersIn(asked.words)
  const [offer] = offers
  const cost = costIn(asked.words)
  if (offers.length > 1) return compare(asked, offers, cost)
  if (!offer) return USUAL
  const example = exampleFor(asked, offers)
  const reckoned = example ? `${example.name ?? ''}卖${money(example.price)}，实收${roundly(example.price * offer.rate)}。` : ''
  // The break-even share is told only where they gave no cost; otherwise the verdict has already
  // used it.
  return `${verdictOn(offer, cost)}：${offer.told}，等于打${inTenths(offer.rate)}折。${reckoned}${cost === undefined ? `材料成本不到售价的${percent(offer.rate)}%就不亏。` : ''}`
}

/** "给他们发张券，满25减8行不行", "第二杯半价和满30减5哪个划算" */
export function offerJudged(asked: Question): string | undefined {
  const { words } = asked
  const isChoice = offersIn(words).length > 1 && /还是|哪|比|划/.test(words)
  // Besides a choice, a single offer is judged only if they speak of a coupon and ask for an
  // opinion; words such as "怎么" mean that they want to know how, and get no verdict here.
  const isAsked = hasOffer(words) && /券/.test(words) && /行不行|[行好][吗么不]|可以[吗么不]|合适[吗么不]|会不会亏|太[多少]/.test(words) && !/怎么|能不能/.test(words)
  return isChoice || isAsked ? judgeOffer(asked) : undefined
}

/** The coupons that they name, else all that can be claimed: how much each gives away, and how often it was used. */
function judgeOwn(asked: Question): string | undefined {
  // Looked up part by part, so that each side of "见面券和代金券" brings its own coupon.
  const named = asked.words.split(/[跟和与、，,]|还是/).flatMap(part => couponsNamed(asked.instead(part), ownCoupons(asked)).slice(0, 1))
  const all = named.length ? named : ownCoupons(asked).filter(coupon => coupon.active && isClaimable(coupon))
  // The set drops a coupon named twice. Sums are kept in fen and told in yuan, hence the division
  // by 100. A coupon without a minimum has no fixed rate; its 0 sorts it last and keeps 折 out of
  // its text.
  const offers = [...new Set(all)].filter(({ kind }) => kind === 1 || kind === 3).map(({ id, title, minSpend, value }) => (
    { title, ...minSpend ? minus(minSpend / 100, value / 100) : { rate: 0, told: `不用买满就减${money(value)}` }, used: asked.store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)]) }))
  const [least, ...others] = offers.sort((a, b) => b.rate - a.rate)
  if (!least) return undefined
  const told = [least, ...others].map(({ title, told, rate, used }) => `${title}${told}${rate ? `，等于打${inTenths(rate)}折` : ''}，用了${used}张`).join('；')
  return `${others.length ? `留${least.title}，你让得最少：` : ''}${told}。想少让一点，别停，点“编辑”改成${couponFor(asked)}：客人要多拿一样才用得上。`
}

/** The dearest rate first: it gives least away. */
function judgeCards({ store, shop, words }: Question): string | undefined {
  // The rate is the price over all that the card holds: 100 yuan for 100 and a gift of 20 gives
  // 0.83. A missing gift counts as 0.
  const rates = store.all(cardTemplates, { shopId: shop.id, listed: true }).filter(({ kind, value }) => kind === 1 && value)
    .map(({ name, price, value = 0, gift = 0 }) => ({ name, rate: price / (value + gift) }))
  // Where the words speak of the customer the order turns round, and the card that gives most away
  // comes first.
  const [best, ...others] = rates.sort((a, b) => /客人|对他/.test(words) ? a.rate - b.rate : b.rate - a.rate)
  return best && `${best.name}：等于打${inTenths(best.rate)}折${others.map(({ name, rate }) => `；${name}${inTenths(rate)}折`).join('')}。折数越高，你让得越少。`
}

/** By the questions that name them. */
export const ofOffers = {
  '这几张券只留一张，留哪张': judgeOwn, '代金券想少让点利，怎么改': judgeOwn, '券的门槛从三十降到二十，会不会亏': judgeOwn, 哪张卡我让的利最少: judgeCards,
} satisfies Record<string, Telling>
