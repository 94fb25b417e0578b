/** What an offer leaves of the price ("充100送20", "买十送一"), and which of two leaves more. */
import { products } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Question } from '../question'

const N = `(${NUMBER})`

/** What the customer still pays of the full price, from 0 to 1, and how that is said. */
interface Kind { said: RegExp; rate: (...numbers: number[]) => number; tell: (...numbers: number[]) => string; /** Only who buys more gets it. */ isForMore?: true }
const kinds: Kind[] = [
  { said: new RegExp(`[充存储]值?${N}[元块]?[，, ]?(?:就|再)?[送赠]${N}`), rate: (paid, extra) => paid / (paid + extra), tell: (paid, extra) => `客人付${paid}元，能用${paid + extra}元` },
  { said: new RegExp(`[充存储]值?${N}[元块]?[，, ]?[得到]${N}`), rate: (paid, worth) => paid / worth, tell: (paid, worth) => `客人付${paid}元，能用${worth}元` },
  { said: new RegExp(`满?${N}[元块]?[，, ]?(?:就|立)?减${N}`), rate: (least, off) => (least - off) / least, tell: (least, off) => `客人买满${least}元，付${least - off}元`, isForMore: true },
  { said: new RegExp(`买${N}[杯份件个]?[送赠]${N}`), rate: (bought, extra) => bought / (bought + extra), tell: (bought, extra) => `客人付${bought}份的钱，拿走${bought + extra}份`, isForMore: true },
  { said: /第(?:二|2)[杯份件个]?半价/, rate: () => 0.75, tell: () => '两份一共付一份半的钱', isForMore: true },
  { said: new RegExp(`${N}折`), rate: rate => rate > 10 ? rate / 100 : rate / 10, tell: () => '每卖一份都少收这么多' },
]

interface Offer { called: string; at: number; rate: number; told: string; isForMore?: true }

/** In the order in which they are named. */
function offersIn(words: string): Offer[] {
  return kinds.flatMap(({ said, rate, tell, isForMore }) => Array.from(words.matchAll(new RegExp(said, 'g')), ({ 0: called, index: at, ...found }) => {
    const numbers = Object.values(found).filter((one): one is string => typeof one === 'string' && one !== words).map(numberOf)
    return { called, at, rate: rate(...numbers), told: tell(...numbers), isForMore }
  })).filter(({ rate }) => rate > 0 && rate < 1).sort((a, b) => a.at - b.at)
}

export const hasOffer = (words: string) => offersIn(words).length > 0

const percent = (part: number) => Math.round(part * 100)
const inTenths = (rate: number) => Math.round(rate * 100) / 10
const roundly = (fen: number) => Math.round(fen / 10) * 10

/** What it is reckoned with: the price that they name, else that of the product, or of the one that sells best. */
function exampleFor({ store, shop, words, goods }: Question, offers: Offer[]): { name?: string; price: number } | undefined {
  const rest = offers.reduce((rest, { called }) => rest.replace(called, ''), words)
  const named = new RegExp(`${N}[元块]`).exec(rest)?.[1]
  return named ? { price: numberOf(named) * 100 } : goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true }, '-sales')
}

const SHARE = new RegExp(`(毛利|利润|成本|本钱)\\D{0,4}?${N}(成|%|个点)`)
/** What it costs them, as a part of the price: "毛利六成", "成本四成". */
function costIn(words: string): number | undefined {
  const [, of, share, unit] = SHARE.exec(words) ?? []
  const part = share ? numberOf(share) / (unit === '成' ? 10 : 100) : undefined
  return part === undefined || /成本|本钱/.test(of) ? part : 1 - part
}

export function judgeOffer(asked: Question): string {
  const [offer] = offersIn(asked.words)
  if (offer) {
    const { rate, told } = offer
    const example = exampleFor(asked, [offer])
    const reckoned = example ? `${example.name ? `拿${example.name}算：` : ''}卖${money(example.price)}，实收${money(roundly(example.price * rate))}。` : ''
    const cost = costIn(asked.words)
    if (cost !== undefined) return `${cost < rate ? `不亏，还剩售价的${percent(rate - cost)}%` : '会亏'}：等于打${inTenths(rate)}折，成本占${percent(cost)}%。${reckoned}`
    return `等于打${inTenths(rate)}折，让出${percent(1 - rate)}%：${told}。${reckoned}材料成本不到售价的${percent(rate)}%就不亏；能多带人来，就划算。`
  }
  const filled = new RegExp(`[充存储]值?了?${N}`).exec(asked.words)
  if (!filled && !/充值|储值/.test(asked.words)) return '把数目告诉我就能算，比如“充100送20划算吗”“满30减5等于几折”。'
  const sum = filled ? numberOf(filled[1]) : 500
  const told = [0.1, 0.2].map(part => `充${sum}送${sum * part}等于打${Math.round(100 / (1 + part)) / 10}折`)
  return `一般送一成到两成：${told.join('，')}。刚开始先送一成，办的人少再加。`
}

/** "给他们发张券，满25减8行不行" */
export function judgeCoupon(asked: Question): string | undefined {
  const [offer] = offersIn(asked.words)
  if (!offer || !/券/.test(asked.words) || !/行不行|[行好][吗么不]|可以[吗么不]|合适[吗么不]|会不会亏|太[多少]/.test(asked.words) || /怎么|能不能/.test(asked.words)) return undefined
  const verdict = offer.rate >= 0.8 ? '行，让得不多' : offer.rate >= 0.65 ? '行，让得多了点，只发给好久没来的人' : '让得太多，减一半也够'
  const again = /沉睡|没来|不来/.test(asked.words) ? '“自动巡航”开着的话，60天没来的会自动收到一张，别发重了。' : ''
  return `${verdict}：${offer.told}，等于打${inTenths(offer.rate)}折。${again}`
}

/** "第二杯半价和满30减5哪个划算，我毛利大概六成" */
export function compareOffers(asked: Question): string | undefined {
  const offers = offersIn(asked.words)
  const example = exampleFor(asked, offers)
  if (offers.length < 2 || !example || !/还是|哪|比|划/.test(asked.words)) return undefined
  const cost = costIn(asked.words)
  const [best, ...others] = offers.toSorted((a, b) => b.rate - a.rate)
  const tell = ({ called, rate }: Offer) => {
    const earned = cost === undefined ? '' : `，赚${money(roundly(example.price * (rate - cost)))}`
    return `${called}等于打${inTenths(rate)}折，每份收${money(roundly(example.price * rate))}${earned}`
  }
  const isSurer = best.isForMore && others.some(({ isForMore }) => !isForMore)
  const verdict = inTenths(best.rate) === inTenths(others[0].rate) ? '让得一样多' : `${best.called}划算，你让得少`
  return `${verdict}：${[best, ...others].map(tell).join('；')}（照${example.name ?? ''}${money(example.price)}算）。${isSurer ? `${best.called}多买的人才有，不像打折，每一份都少收。` : ''}`
}
