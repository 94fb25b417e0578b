/** What things should cost. */
import { type Product, products } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { factsOf } from '../../advice/facts'
import { type Abilities, money } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { breakEven, inDigits } from '../sums'
import { LETTER } from '../ways/customers'
import { type PriceAsked, priceAsked } from './price-asked'

const N = `(${NUMBER})`
const THEY = '(?:隔壁|别[人个家]|人家|同行|对[面门]|他家?|网上)'
const BY_OTHERS = new RegExp(THEY)
const LESS = new RegExp(`(?:便宜|少收?|低)了?${N}[元块]`)
const MORE = new RegExp(`比.{0,3}${THEY}.{0,3}贵了?${N}`)
const COST = new RegExp(`(?:进价|进货|收进来|本钱|成本)\\D{0,4}?${N}`)

const COST_AND_PRICE = new RegExp(`${COST.source}.{0,5}卖${N}`)

/** What usually stands over the cost, by what the shop lives from. */
const usualRates = { 1: [1.2, 1.5], 2: [2, 4], 3: [2, 4], 4: [2.5, 3.5] } as const

/** What others take, and what the merchant does. */
function besideOthers(asked: Question): [theirs: number, own: number] | undefined {
  const { words, goods } = asked
  const own = (goods?.rows[0].price ?? 0) / 100
  const more = MORE.exec(words)?.[1]
  if (more && own) return [own - numberOf(more), own]
  // "比我便宜两块" names no price.
  if (LESS.test(words)) return undefined
  const clauses = inDigits(words).split(/[，,。 ]|(?=我)/)
  const [theirs, ours] = [true, false].map(isTheirs => clauses.filter(clause => BY_OTHERS.test(clause) === isTheirs).map(clause => priceAsked(asked.instead(clause)).now).find(Boolean))
  return theirs && (ours ?? own) ? [theirs, ours ?? own] : undefined
}

/** From the numbers that they name themselves: what others take, what it costs them. */
export function judgeNumbers(asked: Question): string | undefined {
  const [theirs, own] = besideOthers(asked) ?? []
  if (theirs && own) {
    const more = Math.round((own / theirs - 1) * 100)
    if (more <= 0) return '不用降，你并不比他贵。'
    return more > 20 ? `你贵了${more}%，客人看得出来。不用全降：留一样和他差不多价的引人进来，其余说清楚好在哪里。` : `不用降：只贵${more}%，客人认的是东西和人。把好在哪里写出来，给老客发张小券就够。`
  }
  const cost = COST.exec(asked.words)?.[1]
  if (!cost || !/多少|几|合适|怎么|黑心|贵/.test(asked.words)) return undefined
  const [least, most] = usualRates[asked.shop.type].map(rate => Math.round(numberOf(cost) * rate * 10) / 10)
  return `一般卖${least}到${most}元：进来${numberOf(cost)}元，还要管房租、人工和损耗。附近卖多少也要看一眼，别高出太多。`
}

type Sold = Pick<Product, 'name' | 'price' | 'sales'>

/** Up to so many percent nobody minds, and up to so many it is bearable at once. */
const [SLIGHT, BEARABLE] = [10, 20]

/** There is one price for all: who is to keep the old one gets the rest back. */
const sparing = ({ spared }: PriceAsked, more: number) => spared ? `${spared}不涨也行：标价只有一个，给他们单独发一张减${more}元的券（${LETTER}，选“指定会员”）。` : ''

const yuan = (sum: number) => Math.round(sum * 10) / 10
/** In whole yuan, as prices are; small ones to the half. */
const priceNear = (sum: number) => sum < 10 ? Math.round(sum * 2) / 2 : Math.round(sum)

/** "从168涨到188行不行" */
function judgeChange(price: PriceAsked, product?: Sold): string | undefined {
  const now = price.now ?? (product?.price ?? 0) / 100
  const wanted = price.wanted ?? (price.up ? now + price.up : now - (price.down ?? 0))
  if (!now || now === wanted) return undefined
  const change = Math.round((wanted / now - 1) * 100)
  const told = `${product?.name ?? ''}现在${now}元，改成${yuan(wanted)}元是${change < 0 ? `便宜${-change}%` : `贵${change}%`}${product?.sales ? `；它一共卖了${product.sales}份` : ''}。`
  if (change < -SLIGHT) return `先别改标价，降了很难涨回来。${told}发一张减${yuan(now - wanted)}元的券试两周，真的多卖了再降。`
  const verdict = change <= SLIGHT ? '可以试' : change <= BEARABLE ? '可以，不过动得有点多，分两回更稳' : '一次动得有点多，分两回更稳'
  return `${verdict}。${told}改完看两周，卖得明显变少就改回来。${sparing(price, yuan(wanted - now))}`
}

/** "卖68还是88好" */
function judgeChoice({ choice }: PriceAsked, product?: Sold): string | undefined {
  if (!choice) return undefined
  const [low, high] = choice
  const now = (product?.price ?? 0) / 100
  const more = Math.round((high / (now || low) - 1) * 100)
  const beside = now ? `现在的${now}元` : `${low}元`
  if (more > SLIGHT) return `卖${low}元稳。${high}元比${beside}贵${more}%，要多给一样看得见的才卖得动，比如换个包装、多送一小样。`
  return `卖${high}元：${more > 0 ? `只比${beside}贵${more}%，客人感觉不出来` : `也不比${beside}贵`}，每份比${low}元多收${yuan(high - low)}元。`
}

/** "咖啡加蛋糕", "两瓶装": a little less than each by itself. */
function priceBundle({ bundle, least, most }: PriceAsked): string | undefined {
  if (!bundle.length || bundle.length === 1 && bundle[0].pieces < 2) return undefined
  const told = bundle.map(({ name, pieces, each }) => `${name}${each ? `${each}元` : ''}${pieces > 1 ? `×${pieces}` : ''}${each ? '' : '（多少钱没有记录）'}`).join('，')
  if (bundle.some(({ each }) => !each)) return `几样加起来，再减半成到一成：${told}。`
  const full = bundle.reduce((sum, { pieces, each }) => sum + pieces * each!, 0)
  const [from, to] = [0.9, 0.95].map(rate => priceNear(full * rate))
  return `${from === to ? '' : `${from}到`}${to}元：${told}，分开买${yuan(full)}元，便宜一点客人才愿意一起拿。${beyond([from, to], { least, most })}`
}

/** What they want to take at least, or at most, may not fit. */
function beyond([from, to]: number[], { least, most }: Pick<PriceAsked, 'least' | 'most'>): string {
  if (least && to < least) return `到不了你说的${least}元，再搭一样小的。`
  return most && from > most ? `比你说的${most}元多，换一样便宜的搭。` : ''
}

/** "涨多少合适" */
function proposeRaise(price: PriceAsked, words: string, product?: Sold): string | undefined {
  if (!product || !/[涨加提][价点]?(?:多少|几)/.test(words)) return undefined
  const to = priceNear(product.price / 100 * (1 + SLIGHT / 100))
  return `涨一成以内：${product.name}现在${money(product.price)}，最多到${to}元。提前几天说一声，老客一般不会走。${sparing(price, yuan(to - product.price / 100))}`
}

/** Who wants to know how it is done, or what others take, asks for no verdict. */
const NO_VERDICT = new RegExp(`怎么|如何|咋|在哪|[设弄]|${THEY}|成本|本钱|进价|折|券|满|充|卖了|收了`)
const VERDICT = /行不行|[行好][吗么不]|好不好|好$|合适|会不会|要不要|该不该|可不可以|可以[吗么不]|是不是|还是|[定卖收][多几]|多少(?:钱)?(?:好|稳)?$|贵了?[吗么不]|太贵|卖不卖|敢不敢|想/

/** What something should cost, or whether a price that they think of is bearable; nothing where they name neither. */
export function judgePrice(asked: Question): string | undefined {
  const { words, goods } = asked
  if (NO_VERDICT.test(words) || !VERDICT.test(words)) return undefined
  const price = priceAsked(asked)
  const product = goods?.rows.toSorted((a, b) => b.sales - a.sales)[0]
  const isChange = price.wanted !== undefined || price.up !== undefined || price.down !== undefined
  return priceBundle(price) ?? judgeChoice(price, product) ?? (isChange ? judgeChange(price, product) : undefined) ?? proposeRaise(price, words, product)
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

/** Of one product, where they name no other price. */
function judgeOne({ name, price, sales }: Sold, words: string, now?: number): string {
  if (now && now * 100 !== price) return `${name}记的是${money(price)}，一共卖了${sales}份；${now}元的卖得怎么样，没有记录。附近的价我看不到，问问没再来的客人是不是嫌贵。`
  if (/贵(?!一?点)|高[不吗]|[偏太]高|合理/.test(words)) return `不算贵：${name}卖${money(price)}，一共卖了${sales}份，客人是认的。要降先别动标价，发张小券试两周，卖得多了再说。`
  if (/定[多几]|卖[多几]/.test(words)) return `就按现在的${money(price)}：${name}一共卖了${sales}份，客人是认的。想试就只加一块，看两周，卖得明显变少就改回来。`
  const step = /降|便宜|低/.test(words) ? { down: 1 } : { up: 1 }
  return judgeChange({ ...step, bundle: [] }, { name, price, sales })!
}

/** "涨一块行不行" wants a yes or no, with what it rests on. */
function tellPrice(asked: Question): string {
  const { words, goods } = asked
  if (goods && /成本|本钱/.test(words) && new RegExp(NUMBER).test(words) || COST_AND_PRICE.test(words)) return breakEven(asked)
  return judgePrice(asked) ?? judgeNumbers(asked) ?? (goods ? judgeOne(goods.rows[0], words, priceAsked(asked).now) : judgeAll(asked))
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
