/** What things should cost, and whether a price that they think of is bearable. */
import type { Product } from '../../../catalog/products/tables'
import { type Abilities, money } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { breakEven } from '../sums'
import { LETTER } from '../ways/customers'
import { howItSells, sellsLittle } from './goods'
import { OTHERS, type PriceAsked, priceAsked } from './price-asked'
import { bestOf, onShelf } from './usual'

/** Up to so many percent nobody minds, and up to so many it is bearable at once. */
const [SLIGHT, BEARABLE] = [10, 20]

const yuan = (sum: number) => Math.round(sum * 10) / 10
/** In whole yuan, as prices are; small ones to the half. */
const priceNear = (sum: number) => sum < 10 ? Math.round(sum * 2) / 2 : Math.round(sum)
const percentOver = (sum: number, other: number) => Math.round((sum / other - 1) * 100)

const UNSEEN = '别家的价我看不到，回到居民首页搜店名就有。'
const RAISES = /[涨加提]价?|贵一?点/

/** There is one price for all: who is to keep the old one gets the rest back. */
const sparing = ({ spared }: PriceAsked, more: number) =>
  spared ? `${spared}不涨也行：标价只有一个，给他们单独发一张减${more}元的券（${LETTER}，选“指定会员”）。` : ''

function verdictOn(change: number, isSlow: boolean): string {
  if (change < 0) return isSlow ? '可以试，先别改标价' : '不用降，它卖得不差'
  if (change <= SLIGHT) return '可以试'
  return change <= BEARABLE ? '可以，不过动得有点多，分两回更稳' : '一次动得有点多，分两回更稳'
}

/** "从168涨到188行不行", "涨价20%合适不" */
function judgeChange(asked: Question, price: PriceAsked, product?: Product): string | undefined {
  const { up, down, percent = 0 } = price
  const now = price.now ?? (product?.price ?? 0) / 100
  const by = up ?? (down ? -down : now * percent / 100)
  const wanted = price.wanted ?? now + by
  const change = now ? percentOver(wanted, now) : percent
  if (!change) return undefined
  const isSlow = !product || sellsLittle(asked, product)
  const beside = `${change < 0 ? '便宜' : '贵'}${Math.abs(change)}%`
  const seen = product ? `；${howItSells(asked, product)}` : ''
  const told = now ? `${product?.name ?? ''}现在${now}元，改成${yuan(wanted)}元是${beside}${seen}。` : ''
  const next = change < 0 ? `发一张减${yuan(now - wanted)}元的券试两周，真的多卖了再降。`
    : `提前说一声，改完看两周，卖得明显变少就改回来。${sparing(price, yuan(wanted - now))}`
  return `${verdictOn(change, isSlow)}。${told}${next}`
}

/** Of the price that it has, where they name no other. */
function judgeNow(asked: Question, price: PriceAsked, product: Product): string {
  const now = product.price / 100
  const seen = `${product.name}${now}元，${howItSells(asked, product)}。`
  const most = priceNear(now * (1 + SLIGHT / 100))
  if (RAISES.test(asked.words)) return `可以涨一成以内，最多到${most}元。${seen}提前几天说一声，老客一般不会走。${sparing(price, yuan(most - now))}`
  const less = Math.max(1, yuan(now - priceNear(now * 0.9)))
  return sellsLittle(asked, product) ? `可以便宜点试试，先别改标价：发一张减${less}元的券试两周，真的多卖了再降。${seen}`
    : `就按现在的，客人没有嫌贵。${seen}`
}

/** "卖68还是88好" */
function judgeChoice({ choice }: PriceAsked, product?: Product): string | undefined {
  if (!choice) return undefined
  const [low, high] = choice
  const beside = product ? product.price / 100 : low
  const more = percentOver(high, beside)
  return more > SLIGHT ? `卖${low}元稳：${high}元比${beside}元贵${more}%，要多给一样看得见的才卖得动，比如换个包装、多送一小样。`
    : `卖${high}元：和${beside}元差不多，客人感觉不出来，每份比${low}元多收${yuan(high - low)}元。`
}

/** "咖啡加蛋糕", "两瓶装": a little less than each by itself. */
function priceBundle({ bundle, least, most }: PriceAsked): string | undefined {
  if (!bundle.length || bundle.length === 1 && bundle[0].pieces < 2) return undefined
  const told = bundle.map(({ name, pieces, each }) => `${name}${each ? `${each}元` : '（多少钱没有记录）'}${pieces > 1 ? `×${pieces}` : ''}`).join('，')
  if (bundle.some(({ each }) => !each)) return `几样加起来，再减半成到一成：${told}。`
  const full = bundle.reduce((sum, { pieces, each }) => sum + pieces * each!, 0)
  const [from, to] = [0.9, 0.95].map(rate => priceNear(full * rate))
  const beyond = [least && to < least && `到不了你说的${least}元，再搭一样小的。`, most && from > most && `比你说的${most}元多，换一样便宜的搭。`].find(Boolean) || ''
  return `${from === to ? '' : `${from}到`}${to}元：${told}，分开买${yuan(full)}元，便宜一点客人才愿意一起拿。${beyond}`
}

/** "隔壁卖12，我卖15" */
export function judgeBeside(asked: Question): string | undefined {
  const { theirs, now = (asked.goods?.rows[0].price ?? 0) / 100 } = priceAsked(asked)
  if (!theirs || !now) return undefined
  const more = percentOver(now, theirs)
  if (more <= 0) return '不用降，你并不比他贵。'
  return more > BEARABLE ? `你贵了${more}%，客人看得出来。不用全降：留一样和他差不多价的引人进来，其余说清楚好在哪里。`
    : `不用降：只贵${more}%，客人认的是东西和人。把好在哪里写出来，给老客发张小券就够。`
}

/** What usually stands over the cost, by what the shop lives from. */
const usualRates = { 1: [1.2, 1.5], 2: [2, 4], 3: [2, 4], 4: [2.5, 3.5] } as const

/** "进价6块，卖多少合适": beside what the like costs there. */
function priceFromCost(asked: Question, { cost }: PriceAsked): string | undefined {
  if (!cost || !HOW_MUCH.test(asked.words) && !/卖(?:多少|几)/.test(asked.words)) return undefined
  const [least, most] = usualRates[asked.shop.type].map(rate => yuan(cost * rate))
  const own = asked.goods?.rows.map(({ price }) => price).sort((a, b) => a - b) ?? []
  const like = own.length ? `店里同类的现在卖${money(own[0])}到${money(own.at(-1)!)}，别差太远。` : ''
  return `照成本${cost}元，一般卖${least}到${most}元，还要管房租、人工和损耗。${like}${UNSEEN}`
}

const HOW_MUCH = /[定涨降加]价?[点到]?(?:多少|几)|(?:多少|几)[块元钱]?[^，]{0,2}(?:合适|好$|稳)|怎么(?:定价?|收费)|定价/
const DEAR = /贵(?!一?点)|太高|偏高|[涨降加提]一?点?价/
const ASKS = /行不行|[行好][吗么不]|好不好|好$|合适|会不会|要不要|该不该|可不可以|可以[吗么不]|是不是|还是|贵了?[吗么不]|太贵|卖不卖|敢不敢|想/
/** Who wants to know how it is done, or what was sold, asks for no verdict. */
const NO_VERDICT = /怎么(?!定|收费|卖)|如何|咋|在哪|[设弄]|折|券|满|充|卖了|收了|一天/

const productIn = ({ goods }: Question) => goods?.rows.toSorted((a, b) => b.sales - a.sales)[0]

/** Whether a price that they think of is bearable, or what something should cost; nothing where they name neither. */
export function judgePrice(asked: Question): string | undefined {
  const { words } = asked
  if (NO_VERDICT.test(words) || !ASKS.test(words) && !HOW_MUCH.test(words)) return undefined
  const price = priceAsked(asked)
  const product = productIn(asked)
  const told = priceBundle(price) ?? judgeChoice(price, product) ?? judgeBeside(asked) ?? priceFromCost(asked, price)
  if (told || price.cost) return told
  const isOfNow = product && (HOW_MUCH.test(words) || DEAR.test(words))
  const judged = judgeChange(asked, price, product) ?? (isOfNow ? judgeNow(asked, price, product) : undefined)
  return judged && `${judged}${OTHERS.test(words) ? UNSEEN : ''}`
}

/** Of all prices at once. */
function judgeAll(asked: Question): string {
  const prices = onShelf(asked).map(({ price }) => price).sort((a, b) => a - b)
  const own = prices.length ? `店里现在卖${money(prices[0])}到${money(prices.at(-1)!)}，新东西定在中间最稳。` : ''
  const told = [
    [/降|便宜|贵|高/, '先别降，降了很难涨回来。想多卖，发张小券试两周，真的多卖了再说。'],
    [RAISES, `可以涨，一次只动一两样，一成以内，提前说一声，老客一般不会走。先动卖得最稳的${bestOf(asked)}。`],
  ].find(([said]) => (said as RegExp).test(asked.words))?.[1] ?? own
  return `${told}${UNSEEN}告诉我哪一款、成本多少、想卖多少，我帮你算。`
}

function tellPrice(asked: Question): string {
  const price = priceAsked(asked)
  if (price.cost && (price.now || asked.goods) && !HOW_MUCH.test(asked.words)) return breakEven(asked)
  const product = productIn(asked)
  return judgePrice(asked) ?? judgeBeside(asked) ?? (product ? judgeNow(asked, price, product) : judgeAll(asked))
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
