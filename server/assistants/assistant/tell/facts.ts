/** Answers what is asked of one shop: by what its record holds, by its own words, or by what comes nearest, and then says that it is no more. */
import { couponLine } from '../../../../src/shared/coupon'
import { described, priced } from '../../../catalog/products/in-words'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { sentencesIn } from '../../../core/text'
import { dayOf } from '../../../core/town-time'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { hasClaimed, openCouponsOf } from '../../../promotion/coupons/record'
import type { Fact } from '../../../tools/hearing/conditions'
import { daysIn } from '../../../tools/hearing/period'
import type { Asker } from '../asker'
import { boundsIn, linesThatAnswer, nearest } from '../find/line-that-answers'
import { type Line, linesFor } from '../find/lines'
import { isSubject } from '../find/meanings'
import { meantOf, menuOf } from '../find/menu'
import { isOpenAt } from '../find/open'
import { shopOf } from '../find/town'
import { leftOver } from '../hear/left'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { total } from './besides'
import { promotionsOf, promotionWords } from './lists'
import { tellSums, termsOf } from './reckoning'
import { callWords, distanceWords, factWords, hoursWords, introduced, openWords, spendWords, walkWords } from './shop-words'
import { askButton, booksAtHome, callShop, claims, type Offer, offersAt, toClaim } from './suggestions'

const [WARES, REVIEWS, FEW] = [6, 20, 2]

interface Question { fact: Fact; of: { id: number }; search?: Search; also?: { fact: Fact; search: Search }[] }

/** One question to a shop; `goods` are those that it names, or of which was told before. */
interface Asked { asker: Asker; shop: Shop; fact: Fact; search?: Search; goods: Product[]; isNamed: boolean; lines: Line[] }

const listed = (products: readonly Product[]) => `${products.slice(0, WARES).map(priced).join('、')}${products.length > WARES ? '等' : ''}`

const RESTS = /休息|歇业|停业|放假|不营业|不开门/
const OPENS = /开门|营业/

/** What was written for just that day: "周六上午十点开门", "25日到27日休息". */
export const changeOn = (lines: Line[], day: string) => lines.find(({ text, days }) => {
  const speaksOfHours = RESTS.test(text) || days && OPENS.test(text)
  const spans = () => days ? [days] : daysIn(text).days.map(({ ahead }) => ahead)
  return speaksOfHours && spans().some(({ from, to }) => from <= day && day <= to)
})

/** Then a shop may keep other hours than usual, and few write of it. */
const FESTIVE = /节|元旦|过年|除夕|初[一二三四五六七八]|国庆|五一|端午|中秋|清明/

const quoted = ({ text, from }: Line) => from === 'review' ? `有人评价说“${text}”` : `“${text}”`

/** Who names a day or an hour hears of that. */
function hoursAt({ asker: { now }, shop, search, lines }: Asked): string {
  const [day] = search?.asked.said.days ?? []
  const change = changeOn(lines, day?.ahead.from ?? dayOf(now))
  if (change) return `写着${quoted(change)}`
  if (day && FESTIVE.test(day.name)) return `没写${day.name}开不开，${callWords(shop, now)}`
  const open = search?.open
  if (!open || open === 'now' || !shop.open || !shop.hours) return [hoursWords(shop, now), factWords.hours(shop)].filter(Boolean).join('，')
  return open.at === undefined ? `${open.name}开门，${factWords.hours(shop)}` : openWords(shop, now, open)
}

/** What can be claimed there now; where it has none, what holds in every shop. */
function claimableAt(shop: Shop, asker: Asker): Offer[] {
  const own = offersAt(shop, asker)
  return (own.length ? own : asker.offers.filter(({ business_id }) => !business_id)).slice(0, FEW)
}

function offerWords({ shop, asker }: Asked): string {
  const offers = claimableAt(shop, asker)
  const named = offers.length ? `${offers.map(couponLine).join('、')}。${toClaim(offers)}` : ''
  const promoted = promotionWords(promotionsOf([shop], asker), asker)
  if (offersAt(shop, asker).length) return `现在能领${named}${promoted}`
  const had = openCouponsOf(asker.store, shop.id).filter(coupon => hasClaimed(asker.store, coupon, asker.member))
  return (had.length ? `的${had.map(({ title }) => title).join('、')}你已经领过了，现在没有别的券。` : '暂时没有自己的券。') + (named && `全城通用的有${named}`) + promoted
}

const bookingWords = ({ asker, shop }: Asked) => `要你自己订：进店铺页面选好要的，点最下面的按钮就能${shop.type === 1 ? '下单' : '预约'}。急的话，${callWords(shop, asker.now)}`

function priceWords({ asker, shop, search, goods }: Asked): string {
  const sum = search && total(shop, { ...search, fact: 'price' })
  if (sum) return `${spendWords(shop)}，${sum}`
  return goods.length ? `的${listed(goods)}。${termsOf(goods.map(ware => ({ ware, count: 1 })))}` : [spendWords(shop), listed(menuOf(shop, asker))].filter(Boolean).join('，')
}

/** Grapes are no melon, though both are fruit. */
function menuWords({ asker, shop, search, goods, lines }: Asked): string {
  const [missing] = search ? leftOver(search.asked.asks, lines.map(({ text }) => text).join(), search) : []
  const [one, ...others] = missing ? [] : goods
  return one && !others.length ? `的${described(one)}` : `${missing ? `没写有“${missing}”，` : ''}有${listed(one ? goods : menuOf(shop, asker))}`
}

/** What its record holds. */
const inRecord: Partial<Record<Fact, (asked: Asked) => string>> = {
  hours: hoursAt, price: priceWords, offers: offerWords, booking: bookingWords,
  phone: ({ shop }) => factWords.phone(shop),
  address: ({ shop, asker }) => [factWords.address(shop), distanceWords(shop, asker), walkWords(shop, asker)].filter(Boolean).join('，'),
  reviews: ({ shop }) => `${introduced(shop)}。${factWords.reviews(shop)}`,
  menu: menuWords,
  about: ({ shop, asker }) => `${introduced(shop)}。${hoursWords(shop, asker.now)}。${listed(menuOf(shop, asker))}`,
}

const reviewsOf = ({ id }: Shop, { store }: Asker): Line[] =>
  store.all(reviews, ofShop(id), { order: '-createdAt', limit: REVIEWS }).flatMap(({ content }) => sentencesIn(content)).map(text => ({ text, from: 'review' }))

function tellOne(asked: Asked): Pick<Answer, 'text' | 'isMissing'> {
  const { asker, shop, fact, search, lines, goods } = asked
  const told = (words: string) => ({ text: `${shop.name}${words}${words.endsWith('。') ? '' : '。'}` })
  const known = () => inRecord[fact]?.(asked)
  if (!search) return told(known()!)
  const { asked: question, open } = search
  const sum = fact === 'price' && tellSums(asker, question.text, [{ shop, called: '' }])
  if (sum) return sum
  const isClosed = open && open !== 'now' && open.at !== undefined && !isOpenAt(shop, asker.now, open)
  const written = linesThatAnswer(lines, question, goods)
  // Whoever asks only for that hears no more; "加份椰果几块" asks for one price.
  const isOfOne = fact === 'price' && written.length > 0 && !asked.isNamed
  if (!isOfOne && known() && !question.topics.some(isSubject) && !boundsIn(question).length) return told(isClosed ? hoursAt(asked) : known()!)
  // Who names a time hears of that, too.
  const then = open && open !== 'now' ? `。${hoursAt(asked)}` : ''
  if (asked.isNamed && question.reply === 'there' && !question.topics.some(isSubject)) return told(menuWords(asked))
  const isReview = written.at(0)?.from === 'review'
  if (written.length) return { ...told(`${isReview ? '没写，' : '写着'}${written.map(quoted).join('、')}${then}${fact === 'booking' ? `。${bookingWords(asked)}` : ''}`), isMissing: isReview }
  // "明天下午三点行吗" names nothing but the time.
  if ((question.said.days.length || open) && !question.words.length) return told(hoursAt(asked))
  const near = nearest(lines, question, goods)
  const record = near.length ? `写的最接近的是${near.map(quoted).join('、')}。` : known() && `${known()}。别的没写明，`
  return { isMissing: near.length > 0 || !record, text: `${record ? shop.name + record : `这一点${shop.name}没写明，`}${callWords(shop, asker.now)}。` }
}

/** Nothing when the shop is gone since. `before` are its goods of which was told. */
export function tellFact(asker: Asker, question: Question, before: Product[] = []): Answer | undefined {
  const { fact, of, also = [] } = question
  const shop = shopOf(asker.town, of.id)
  if (!shop) return undefined
  const all = [question, ...also]
  const wanted = question.search && meantOf(shop, asker, question.search)
  const isNamed = Boolean(wanted?.isNamed)
  const goods = isNamed ? wanted!.products : before
  const lines = [...linesFor(shop, asker), ...reviewsOf(shop, asker)]
  const told = all.map(one => tellOne({ asker, shop, goods, isNamed, lines, ...one }))
  return {
    text: [...new Set(told.map(({ text }) => text))].join('\n'), isMissing: told.every(({ isMissing }) => isMissing),
    ...goods.length ? { products: goods.slice(0, WARES) } : { shops: [shop] },
    suggestions: [
      ...fact === 'booking' && shop.type === 3 ? booksAtHome(menuOf(shop, asker)) : [],
      ...fact === 'offers' ? claimableAt(shop, asker).map(claims) : offersAt(shop, asker).slice(0, 1).map(claims), ...callShop(shop),
    ],
  }
}

export const tellPrice = (product: Product): Answer => ({ text: `${described(product)}。`, products: [product], suggestions: [askButton('有优惠吗'), askButton('店在哪里')] })
