/** Answers a question about one shop, and nothing besides. */
import { couponLine } from '../../../../src/shared/coupon'
import { yuanWords } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { dayOf } from '../../../core/town-time'
import { toldIn } from '../../../messaging/community/record'
import type { Post } from '../../../messaging/community/tables'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { hasClaimed, openCouponsOf } from '../../../promotion/coupons/record'
import type { Fact } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import { daysIn } from '../../../tools/hearing/period'
import { isNoun, plainly as inUsualWords } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { lineThatAnswers } from '../find/line-that-answers'
import { JOB, type Line, linesFor } from '../find/lines'
import { meantOf, menuOf, priced } from '../find/menu'
import { isOpenAt } from '../find/open'
import { shopOf } from '../find/town'
import { questionOf } from '../hear/question'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { total } from './besides'
import { promotionsOf, promotionWords } from './lists'
import { priceOfPost } from './post-words'
import { callWords, distanceWords, factWords, hoursWords, introduced, openWords, spendWords, walkWords } from './shop-words'
import { askButton, booksAtHome, callShop, claims, type Offer, offersAt, opensPost, toClaim } from './suggestions'

const [WARES, REVIEWS, FEW] = [6, 20, 2]

const listed = (products: readonly Product[]) => `${products.slice(0, WARES).map(priced).join('、')}${products.length > WARES ? '等' : ''}`

/** Who names a day or an hour hears of that. */
function hoursAt(shop: Shop, { now }: Asker, open: Search['open']): string {
  if (!open || open === 'now' || !shop.open || !shop.hours) return [hoursWords(shop, now), factWords.hours(shop)].filter(Boolean).join('，')
  return open.at === undefined ? `${open.name}开门，${factWords.hours(shop)}` : openWords(shop, now, open)
}

/** What every shop is asked about. */
const plain: Partial<Record<Fact, (shop: Shop, asker: Asker, search?: Search) => string>> = {
  hours: (shop, asker, search) => hoursAt(shop, asker, search?.open),
  address: (shop, asker) => [factWords.address(shop), distanceWords(shop, asker), walkWords(shop, asker)].filter(Boolean).join('，'),
  price: (shop, asker) => [spendWords(shop), listed(menuOf(shop, asker))].filter(Boolean).join('，'),
  phone: factWords.phone, reviews: factWords.reviews,
}

interface Question { fact: Fact; of: { id: number }; search?: Search; also?: { fact: Fact; search: Search }[] }

const RESTS = /休息|歇业|停业|放假|不营业|不开门/
const OPENS = /开门|营业/
/** Then a shop may keep other hours than usual, and few write of it. */
const FESTIVE = /逢年过节|元旦|春节|过年|除夕|(?:大年|正月)?初[一二三四五六七八](?!的?(?:[学数英物化语]|上|下))|国庆|五一|劳动节|端午|中秋|清明/

/** What was written for just that day: "周六上午十点开门", "25日到27日休息". */
export const changeOn = (lines: Line[], day: string) => lines.find(({ text, days }) => {
  const speaksOfHours = RESTS.test(text) || days && OPENS.test(text)
  const spans = () => days ? [days] : daysIn(text).days.map(({ ahead }) => ahead)
  return speaksOfHours && spans().some(({ from, to }) => from <= day && day <= to)
})

/** What can be claimed there now; where it has none, what holds in every shop. */
function claimableAt(shop: Shop, asker: Asker): Offer[] {
  const own = offersAt(shop, asker)
  return (own.length ? own : asker.offers.filter(({ business_id }) => !business_id)).slice(0, FEW)
}

/** What can be claimed for it now. */
function offerWords(shop: Shop, asker: Asker): string {
  const offers = claimableAt(shop, asker)
  const named = offers.length ? `${offers.map(couponLine).join('、')}。${toClaim(offers)}` : ''
  const promoted = promotionWords(promotionsOf([shop], asker), asker)
  if (offersAt(shop, asker).length) return `${shop.name}现在能领${named}${promoted}`
  const had = openCouponsOf(asker.store, shop.id).filter(coupon => hasClaimed(asker.store, coupon, asker.member))
  return (had.length ? `${shop.name}的${had.map(({ title }) => title).join('、')}你已经领过了，现在没有别的券。` : `${shop.name}暂时没有自己的券。`)
    + (named && `全城通用的有${named}`) + promoted
}

/** What they ask for: 招牌, 招待 and 招呼 are no jobs. */
const jobsAsked = (text: string, shop: Shop, { store, town }: Asker): Post[] =>
  /招(?![牌待呼])/.test(text) ? town.posts.filter(post => post.type === JOB && (post.shopId === shop.id || toldIn(store, post).company_name === shop.name)) : []

/** Anybody may publish a job, so it is told as the community's word. */
function jobWords(shop: Shop, jobs: Post[]): string {
  return jobs.length ? `社区里有${shop.name}的招聘：${jobs.map(job => [job.title, priceOfPost(job)].filter(Boolean).join('，')).join('；')}。` : ''
}

const WHO = /谁|哪个师傅|哪个老师/
const OF_EACH = /人均|[一每]个?人/
const CHEAPER = /便宜|折扣|少点/
/** "夜里十点后加收30元" */
const MORE = /加收?\d/
/** "晚上十二点也是八十吗" */
const SUM = /[\d一二两三四五六七八九十百]+[元块]?(?:钱)?[吗不]/
/** "大狗洗澡" is 中大型犬洗澡. */
const isAllOf = (words: string[], { name }: Product): boolean => {
  const called = inUsualWords(name)
  return words.length > 0 && words.every(word => Array.from(word).every(sign => called.includes(sign)))
}
const HOW = /怎么|如何/
const HOME = /(?:来我?家里?|上门)(?!费|取|收)/

/** "帮我订今晚六点" */
const FOR_ME = /^(?:你|那)*(?:帮|替|给)我/
const bookingWords = (shop: Shop, { now }: Asker, text = '') => `${FOR_ME.test(text) ? '我不能替你订。' : ''}进${shop.name}的页面选好要的，点最下面的按钮就能${shop.type === 1 ? '下单' : '预约'}。急的话，${callWords(shop, now)}。`

const reviewsOf = ({ id }: Shop, { store }: Asker): Line[] =>
  store.all(reviews, ofShop(id), { order: '-createdAt', limit: REVIEWS }).map(({ content }) => ({ text: content, from: 'post' }))

/** By its own words, or in a few of ours; what it doesn't write is said. `told` are the goods that the sentence named before. */
function tellOne(asker: Asker, shop: Shop, { fact, search }: Pick<Question, 'fact' | 'search'>, told: Product[]): string {
  const jobs = jobWords(shop, jobsAsked(search?.asked.text ?? '', shop, asker))
  if (jobs) return jobs
  if (fact === 'offers' && /券|红包/.test(search?.asked.text ?? '')) return offerWords(shop, asker)
  const lines = linesFor(shop, asker)
  const [day] = search?.asked.said.days ?? []
  const change = fact === 'hours' || day ? changeOn(lines, day?.ahead.from ?? dayOf(asker.now)) : undefined
  const open = search?.open
  if (!change && open && open !== 'now' && open.at !== undefined && !isOpenAt(shop, asker.now, open)) return `${shop.name}${hoursAt(shop, asker, open)}。`
  const meant = search && meantOf(shop, asker, search)
  // "还有别的口味吗" asks for others of the kind.
  const goods = meant?.isNamed ? meant.products : fact === 'menu' && told.length ? menuOf(shop, asker).filter(({ category }) => category === told[0].category) : told
  // "谁教" after "钢琴课多少钱"
  const asked = search && !meant?.isNamed && told.length && WHO.test(search.asked.text) ? questionOf(`${told[0].name} ${search.asked.text}`) : search?.asked
  const surely = (wares?: Product[]) => asked && lineThatAnswers(lines, asked, wares)
  if (asked && (fact === 'price' || SUM.test(asked.text))) {
    const { hours } = asked.said
    const more = hours && lines.find(({ text }) => MORE.test(text) && hoursIn(text).all.some(({ from, to }) => from < hours.to && hours.from < to))
    if (more) return `${shop.name}写着“${more.text}”。`
    // "豆皮多少钱" has its price on the menu, whatever else is written of it.
    const plainly = fact === 'price' && meant?.isNamed && !asked.measures.length ? meant.products.filter(product => isAllOf(asked.words, product)) : []
    if (plainly.length) return `${shop.name}的${listed(plainly)}。`
  }
  if (fact === 'booking' && HOME.test(search?.asked.text ?? '')) return shop.type === 3 ? `${shop.name}是上门服务的。` : `能不能上门${shop.name}没写明，${callWords(shop, asker.now)}。`
  // "怎么预约" asks for the way.
  if (fact === 'booking' && HOW.test(search?.asked.text ?? '')) return bookingWords(shop, asker, search?.asked.text)
  // "教钢琴吗" is answered by what they sell.
  const ofGoods = goods.length && !(fact in plain) ? () => surely(goods) : () => undefined
  // Its hours stand with the shop, whatever else it writes.
  const line = fact === 'hours' || fact === 'reviews' ? change : (told.length && !meant?.isNamed ? ofGoods() ?? surely() : surely() ?? ofGoods()) ?? change
  // Who books somebody knows them.
  if (line && !(fact === 'booking' && line.from === 'people')) return `${shop.name}写着“${line.text}”。`
  const review = search && !(fact in plain) ? lineThatAnswers(reviewsOf(shop, asker), search.asked) : undefined
  if (review) return `${shop.name}没写，有人评价说“${review.text}”。`
  if (day && FESTIVE.test(day.name)) return `${day.name}开不开${shop.name}没写，${callWords(shop, asker.now)}。`
  if (fact === 'offers') return offerWords(shop, asker)
  if (fact === 'reviews' && /怎么样/.test(search?.asked.text ?? '')) return `${shop.name}${introduced(shop)}。${factWords.reviews(shop)}。`
  // Honey is no tea, though both are brought home from here.
  const lacks = asked && search?.need?.found.some(thing => asked.text.includes(thing) && !lines.some(({ text }) => text.includes(thing)))
  if (lacks && (fact === 'menu' || asked.reply === 'there')) return `这一点${shop.name}没写明，${callWords(shop, asker.now)}。`
  const sum = fact === 'price' && search && total(shop, { ...search, fact })
  if (sum) return `${shop.name}${spendWords(shop)}，${sum}`
  if (fact === 'price' && goods.length && !OF_EACH.test(search?.asked.text ?? '')) return `${shop.name}的${listed(goods)}。`
  const known = plain[fact]?.(shop, asker, search)
  if (known) return `${shop.name}${known}。`
  if (fact === 'about' && !goods.length) return `${shop.name}${introduced(shop)}。${hoursWords(shop, asker.now)}。${listed(menuOf(shop, asker))}。`
  const isOther = fact === 'menu' && !meant?.isNamed && asked?.words.some(isNoun)
  if (fact === 'about' || fact === 'menu' && !isOther || goods.length && search?.asked.reply === 'there' && (meant?.isNamed || !asked?.words.some(word => isNoun(word) || CHEAPER.test(word)))) return `${shop.name}有${listed(goods.length ? goods : menuOf(shop, asker))}。`
  if (fact === 'booking' && (open && open !== 'now' || shop.type !== 1 && !day)) return bookingWords(shop, asker, search?.asked.text)
  // "明天下午三点行吗" names nothing but the time.
  if ((day || open && open !== 'now') && !asked?.words.length) return `${shop.name}${hoursAt(shop, asker, open)}。`
  return `这一点${shop.name}没写明，${callWords(shop, asker.now)}。`
}

const UNWRITTEN = /没写明/

/** Nothing when the shop is gone since. `before` are its goods of which was told. */
export function tellFact(asker: Asker, question: Question, before: Product[] = []): Answer | undefined {
  const { fact, of, search, also = [] } = question
  const shop = shopOf(asker.town, of.id)
  if (!shop) return undefined
  const wanted = search && meantOf(shop, asker, search)
  const named = wanted?.isNamed ? wanted.products : before
  const text = [question, ...also].map(({ search }) => search?.asked.text ?? '').join(' ')
  const jobs = jobsAsked(text, shop, asker)
  const told = [...new Set([question, ...also].map(one => tellOne(asker, shop, one, named)))]
  return {
    text: told.join('\n'), isMissing: told.every(one => UNWRITTEN.test(one)),
    ...named.length ? { products: named.slice(0, WARES) } : jobs.length ? {} : { shops: [shop] }, posts: jobs,
    suggestions: [
      ...jobs.slice(0, 1).map(job => opensPost('看这条招聘', job)), ...fact === 'booking' && shop.type === 3 ? booksAtHome(menuOf(shop, asker)) : [],
      ...fact === 'offers' ? claimableAt(shop, asker).map(claims) : offersAt(shop, asker).slice(0, 1).map(claims), ...callShop(shop),
    ],
  }
}

export function tellPrice(product: Product): Answer {
  const before = product.listPrice ? `，原价${yuanWords(product.listPrice)}元` : ''
  return { text: `${priced(product)}${before}。${product.description && `${product.description}。`}`, products: [product], suggestions: [askButton('有优惠吗'), askButton('店在哪里')] }
}
