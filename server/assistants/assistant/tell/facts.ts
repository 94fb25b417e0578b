/** Answers a question about one shop: all that matters of it, and of what it or its customers wrote whatever is most like the question. */
import { couponLine } from '../../../../src/shared/coupon'
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { dayOf } from '../../../core/town-time'
import type { Post } from '../../../messaging/community/tables'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { hasClaimed, openCouponsOf } from '../../../promotion/coupons/record'
import type { Fact } from '../../../tools/hearing/conditions'
import { daysIn } from '../../../tools/hearing/period'
import { belongingTo } from '../../records/portrait'
import type { Asker } from '../asker'
import { answering, isSurely, nearest } from '../find/answering'
import { JOB, type Line, linesFor } from '../find/lines'
import { meantOf, menuOf, priced } from '../find/menu'
import { shopOf } from '../find/town'
import { questionOf } from '../hear/question'
import type { Search } from '../hear/search'
import { isKnown } from '../own/shops'
import { tablesOf } from '../own/tables'
import type { Answer } from '../reply'
import { priceOfPost } from './post-words'
import { callWords, distanceWords, factWords, hoursWords, spendWords, walkWords } from './shop-words'
import { asks, booksAtHome, callShop, claims, type Offer, offersAt, opensPost, toClaim } from './suggestions'

const [LINES, WARES, REVIEWS, FEW] = [5, 12, 20, 2]

/** What every shop is asked about. */
const plain: Partial<Record<Fact, (shop: Shop, asker: Asker) => string>> = {
  hours: (shop, { now }) => [hoursWords(shop, now), factWords.hours(shop)].filter(Boolean).join('，'),
  address: (shop, asker) => [factWords.address(shop), distanceWords(shop, asker), walkWords(shop, asker)].filter(Boolean).join('，'),
  phone: factWords.phone, price: spendWords, reviews: factWords.reviews,
}

const linesOn = (shop: Shop, asker: Asker): Line[] => [
  ...linesFor(shop, asker),
  ...asker.store.all(reviews, ofShop(shop.id), { order: '-createdAt', limit: REVIEWS }).map(({ content, score }): Line => ({ text: `有人给${score}分：${content}`, from: 'post' })),
]

/** All that matters of it, and of what it or its customers wrote whatever is most like the question. What they have there themselves stands last. */
export function aboutShop(asker: Asker, shop: Shop, text: string, told = ''): string {
  const near = nearest(linesOn(shop, asker).filter(({ text }) => !told.includes(text)), questionOf(text), LINES).map(({ text }) => text.replace(/。$/, ''))
  const menu = menuOf(shop, asker)
  const offers = offersAt(shop, asker)
  const held = isKnown(asker) ? belongingTo(tablesOf(asker, ''), shop.id, shop.name) : []
  return [
    `关于${shop.name}：${Object.values(plain).map(tell => tell(shop, asker)).filter(Boolean).join('，')}。`, ...near,
    menu.length && `卖${menu.slice(0, WARES).map(priced).join('、')}${menu.length > WARES ? '等' : ''}`,
    offers.length && `能领${offers.map(couponLine).join('、')}`,
    held.length && `你在这里有${held.join('；')}`,
  ].filter(Boolean).join('\n· ')
}

interface Question { fact: Fact; of: { id: number }; search?: Search; also?: { fact: Fact; search: Search }[] }

const RESTS = /休息|歇业|停业|放假|不营业|不开门/
const OPENS = /开门|营业/
/** Then a shop may keep other hours than usual, and few write of it. */
const FESTIVE = /逢年过节|元旦|春节|过年|除夕|(?:大年|正月)?初[一二三四五六七八](?!的?(?:[学数英物化语]|上|下))|国庆|五一|劳动节|端午|中秋|清明/

/** What was written for just that day: "周六上午十点开门", "25日到27日休息". */
const changeOn = (lines: Line[], day: string) => lines.find(({ text, days }) => (RESTS.test(text) || days && OPENS.test(text)) && (days ? [days] : daysIn(text).days.map(({ ahead }) => ahead)).some(({ from, to }) => from <= day && day <= to))

/** What can be claimed there now; where it has none, what holds in every shop. */
function claimableAt(shop: Shop, asker: Asker): Offer[] {
  const own = offersAt(shop, asker)
  return (own.length ? own : asker.offers.filter(({ business_id }) => !business_id)).slice(0, FEW)
}

/** What can be claimed for it now. */
export function offerWords(shop: Shop, asker: Asker): string {
  const offers = claimableAt(shop, asker)
  const named = offers.length ? `${offers.map(couponLine).join('、')}。${toClaim(offers)}` : ''
  if (offersAt(shop, asker).length) return `${shop.name}现在能领${named}`
  const had = openCouponsOf(asker.store, shop.id).filter(coupon => hasClaimed(asker.store, coupon, asker.member))
  return (had.length ? `${shop.name}的${had.map(({ title }) => title).join('、')}你已经领过了，现在没有别的券。` : `${shop.name}暂时没有自己的券。`)
    + (named && `全城通用的有${named}`)
}

/** What they ask for: 招牌, 招待 and 招呼 are no jobs. */
const jobsAsked = (text: string, shop: Shop, { town }: Asker): Post[] =>
  /招(?![牌待呼])/.test(text) ? town.posts.filter(({ type, shopId, extra }) => type === JOB && (shopId === shop.id || extra?.company_name === shop.name)) : []

/** Anybody may publish a job, so it is told as the community's word. */
function jobWords(shop: Shop, jobs: Post[]): string {
  return jobs.length ? `社区里有${shop.name}的招聘：${jobs.map(job => [job.title, priceOfPost(job)].filter(Boolean).join('，')).join('；')}。` : ''
}

/** By its own words, or in a few of ours; what it doesn't write is said. */
function tellOne(asker: Asker, shop: Shop, { fact, search }: Pick<Question, 'fact' | 'search'>): string {
  const jobs = jobWords(shop, jobsAsked(search?.asked.text ?? '', shop, asker))
  if (jobs) return jobs
  const lines = linesFor(shop, asker)
  const [day] = search?.asked.said.days ?? []
  const change = fact === 'hours' || day ? changeOn(lines, day?.ahead.from ?? dayOf(asker.now)) : undefined
  const surely = (wares?: Product[]) => {
    const line = search && answering(lines, search.asked, wares)
    return line && isSurely(search.asked, line, wares) ? line : undefined
  }
  // "教钢琴吗" is answered by what they sell.
  const named = search && !(fact in plain) ? meantOf(shop, asker, search) : undefined
  const line = change ?? surely() ?? (named?.isNamed ? surely(named.products) : undefined)
  if (line) return `${shop.name}写着“${line.text}”。`
  if (day && FESTIVE.test(day.name)) return `${day.name}开不开${shop.name}没写，${callWords(shop, asker.now)}。`
  if (fact === 'offers') return offerWords(shop, asker)
  if (fact in plain) return `${shop.name}${plain[fact]!(shop, asker)}。`
  if (fact === 'booking' && shop.type !== 1) return `进${shop.name}的页面选好要的，点最下面的按钮就能预约。急的话，${callWords(shop, asker.now)}。`
  return ['about', 'menu'].includes(fact) ? '' : `这一点${shop.name}没写明，${callWords(shop, asker.now)}。`
}

/** "几点关门", "电话多少" */
const SHORT = 6

/** Nothing when the shop is gone since. */
export function tellFact(asker: Asker, question: Question): Answer | undefined {
  const { fact, of, search, also = [] } = question
  const shop = shopOf(asker.town, of.id)
  if (!shop) return undefined
  const wanted = search && meantOf(shop, asker, search)
  const text = [question, ...also].map(({ search }) => search?.asked.text ?? '').join(' ')
  const told = [...new Set([question, ...also].map(one => tellOne(asker, shop, one)))].filter(Boolean).join('\n')
  const jobs = jobsAsked(text, shop, asker)
  return {
    text: [told, !(fact in plain && text.length <= SHORT && !search?.asked.said.days.length) && aboutShop(asker, shop, text, told)].filter(Boolean).join('\n'),
    ...wanted?.isNamed ? { products: wanted.products.slice(0, WARES / 2) } : { shops: [shop] }, posts: jobs,
    suggestions: [
      ...jobs.slice(0, 1).map(job => opensPost('看这条招聘', job)), ...fact === 'booking' && shop.type === 3 ? booksAtHome(menuOf(shop, asker)) : [],
      ...fact === 'offers' ? claimableAt(shop, asker).map(claims) : offersAt(shop, asker).slice(0, 1).map(claims), ...callShop(shop),
    ],
  }
}

export function tellPrice(product: Product): Answer {
  const before = product.listPrice ? `，原价${inYuan(product.listPrice)}元` : ''
  return { text: `${priced(product)}${before}。${product.description}。`, products: [product], suggestions: [asks('有优惠吗'), asks('店在哪里')] }
}
