/** What things should cost, and what to do when others take less. */
import { factsOf } from '../../advice/facts'
import { NUMBER, numberOf } from '../../hearing/numbers'
import { products } from '../../products/tables'
import { type Abilities, type Asked, money, says } from '../ability'
import { productsNamed } from '../named'
import { breakEven } from '../sums'

const N = `(${NUMBER})`
const CHANGE = new RegExp(`(?:从|卖)?${N}[元块]?[，, ]?(?:要不要|想|能不能)?(?:涨到|涨成|提到|改成|降到|变成)${N}`)
const AGAINST = new RegExp(`(?:隔壁|别[人个家]|人家|同行|对[面门]|他家?).{0,8}?${N}.{0,6}?我.{0,6}?${N}|我.{0,6}?${N}.{0,8}?(?:隔壁|别[人个家]|人家|同行|对[面门]|他家?).{0,8}?${N}`)
const COST = new RegExp(`(?:进价|进货|收进来|本钱|成本)\\D{0,4}?${N}`)

/** What usually stands over the cost, by what the shop lives from. */
const usualRates = { 1: [1.2, 1.5], 2: [2, 4], 3: [2, 4], 4: [2.5, 3.5] } as const

function judge(from: number, to: number): string {
  const change = Math.round((to / from - 1) * 100)
  return `${Math.abs(change) <= 10 ? '可以试' : Math.abs(change) <= 20 ? '可以，不过动得有点多，分两回更稳' : '一次动得太多，先动一半看看'}。从${from}元到${to}元，是${change < 0 ? `便宜${-change}%` : `贵${change}%`}。`
}

/** From the numbers that he names himself. */
function fromNumbers({ question, shop }: Asked): string | undefined {
  const change = CHANGE.exec(question)
  if (change) return `${judge(numberOf(change[1]), numberOf(change[2]))}提前几天贴出来，老客当面说一声；看两周，人明显少了就退回一半。`
  const against = AGAINST.exec(question)
  if (against) {
    const [theirs, own] = against[1] ? [against[1], against[2]].map(numberOf) : [against[4], against[3]].map(numberOf)
    const more = Math.round((own / theirs - 1) * 100)
    return more > 20 ? `你贵了${more}%，客人看得出来。不用全降：留一样和他差不多价的引人进来，其余说清楚好在哪里。` : more > 0 ? `不用降：只贵${more}%，客人认的是味道和人。把好在哪里写出来，给老客发张小券就够。` : '不用降，你并不比他贵。'
  }
  const cost = COST.exec(question)?.[1]
  if (!cost || !/多少|几|合适|怎么|黑心|贵/.test(question)) return undefined
  const [least, most] = usualRates[shop.type].map(rate => Math.round(numberOf(cost) * rate * 10) / 10)
  return `一般卖${least}到${most}元：进来${cost}元，还要管房租、人工和损耗。附近卖多少也要看一眼，别高出太多。`
}

const GENERAL = '要涨价就一次只动一两样，先动卖得最稳的，看两周再动下一样。'

/** "涨一块行不行" wants a yes or no, with what it rests on. */
function tellPrice(asked: Asked): string {
  const { store, shop, question } = asked
  const product = productsNamed(store, shop, question)?.rows[0]
  if (!product) {
    const told = fromNumbers(asked)
    if (told) return told
    const prices = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: 'price' })
    return `${prices.length ? `店里现在卖${money(prices[0].price)}到${money(prices.at(-1)!.price)}，新东西定在中间最稳妥。` : ''}${GENERAL}告诉我哪一款、涨多少，我帮你算。`
  }
  if (/成本|本钱/.test(question) && new RegExp(NUMBER).test(question)) return breakEven(asked)
  const said = new RegExp(NUMBER).exec(question.replace(/一下|一点|一样/g, ''))?.[0]
  // "贵不贵" names no step: it asks how the price stands.
  if (!said && /贵|高不高|[偏太]高|合理/.test(question)) return `不算贵：${product.name}卖${money(product.price)}，一共卖了${product.sales}份，客人是认的。要降先别动标价，发张小券试两周，卖得多了再说。`
  const named = numberOf(said ?? '一') * 100
  const isDown = /降|便宜|低|贵/.test(question) && !/涨/.test(question)
  // "卖十六" names the new price, "涨一块" the step.
  const target = named > product.price / 2 ? named : product.price + (isDown ? -named : named)
  const change = Math.round((target / product.price - 1) * 100)
  const verdict = Math.abs(change) <= 10 ? '可以试' : '一次动得有点多，分两回更稳'
  return `${verdict}。${product.name}现在${money(product.price)}，改成${money(target)}是${change < 0 ? `便宜${-change}%` : `贵${change}%`}；它一共卖了${product.sales}份。改完看两周，卖得明显变少就改回来。在“商品管理”点“编辑”改“售价”。`
}

function tellRivals({ store, shop }: Asked): string {
  const { week, before, growth, hot: [best] } = factsOf(store, shop.id)
  const change = growth('takings')
  return `先别跟着降价。近7天你收款${money(week.takings)}，前7天${money(before.takings)}，${change < -5 ? `少了${-change}%，是受了点影响` : '还没有受影响'}。他们拼便宜，你守住老客：${best ? `把${best.name}这样别人没有的做成招牌，` : ''}给常来的会员发一张这两周能用的券，客人自然会比。`
}

export const pricing = {
  price: says(tellPrice, [
    [/(?:打包|加料|空调|送货|楼层|餐具|袋子|塑料袋).{0,8}(?:收|加)|(?:收|加).{0,4}(?:打包|配送|空调)/, '可以收，但要先写清楚再点单，结账时才说最招人烦。收一两块客人能接受；不想多嘴，就把它算进价钱里，说“免费”。'],
    [/怎么(?:跟|和).{0,6}(?:讲|说)|得罪|涨价通知/, '提前一周贴出来，当面跟老客说一声：“材料涨了，我们不想减料，只好加一点，谢谢您理解。”头两周给老客一张小券，抵掉涨的那点，心里就顺了。'],
    [/什么时候涨|年前还是年后|过年前还是/, '过完年再涨。年前客人正多，涨了容易说你趁机；年后开门时大家都在换价，最不显眼。'],
    [/[春节过年国庆五一圣诞]{2}.{0,8}涨|节.{0,6}涨价/, '可以涨一点，不超过一成，提前贴出来。老客照旧价，他们记得住这份情；过完节马上改回来。'],
    [/按.{1,3}还是按|论.{1,3}还是论/, '看大小齐不齐：大小差得多就按斤，公道，不会吵；个头差不多就按个，好算，结账快。'],
    [/临期|清仓|尾货|快过期/, '先打七折，过两天还剩就五折，最后一天买一送一。保质期要写清楚，过了期的一件也不能卖。'],
    [/吉利|带个[89八九]|尾数/, '带9的显得便宜，适合天天卖的；带8的图个吉利，适合送礼的。差这一块钱影响不大，选好算账的就行。'],
  ]),
  rivals: says(tellRivals, [
    [/抄|学我|店名.{0,6}差|差一个字|偷我.{0,4}照片/, '先拍照留证据。店名或招牌注册过商标的，可以向当地市场监管所投诉（12315）；没注册就趁早去注册。照片被偷用，截图发给帮你入驻的合伙人。菜单和点子拦不住，你有老客，他抄不走。'],
    [/门口.{0,4}拉|挖|带走/, '客人和师傅都留得住才算你的。老客：加成会员，给他一张两周内能用的券。师傅：先问他缺什么，钱、时间还是面子，能给的早点给。别到门口去吵，吵架的店没人进。'],
    [/网上|拼多多|试了就走|进价还低/, '别和网上比价钱，比它做不到的：马上能拿走、能试、坏了当天换。东西贵的那几样不压货，让客人先订；多卖要人动手的，比如安装、修改、搭配。'],
    [/充.{1,4}送|充值/, '别跟。充100送100等于打五折，他多半在急着收现钱。你送一成到两成就够，话说在明处：余额随时能用，不想用了来退。'],
    [/什么活动|查查|价格给我|他们家.{0,6}(?:卖多少|多少钱)/, '别家的生意我看不到。他们公开的价钱和券，你回到居民首页，搜店名点进去就能看。'],
    [/骂我|怼/, '别怼，越怼看的人越多。截图存好，造谣的发给帮你入驻的合伙人，请他处理；你照常发自己的新品和老客的好评。'],
  ]),
} satisfies Abilities
