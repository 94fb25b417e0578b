/** Answers a question about a shop that was named. */
import { couponLine } from '../../../../src/shared/coupon'
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { dayOf } from '../../../core/town-time'
import { reviews } from '../../../messaging/reviews/tables'
import { hasClaimed, openCouponsOf } from '../../../promotion/coupons/record'
import type { Fact } from '../../../tools/hearing/conditions'
import type { Asker } from '../asker'
import { JOB, linesOf } from '../find/lines'
import { hitOf, meantOf, menuOf, priced, within } from '../find/menu'
import { isGeneral } from '../find/missing'
import { shopOf } from '../find/town'
import { leftOver } from '../hear/left'
import { withoutRefusals } from '../hear/refusals'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { doorAt } from './at-the-door'
import { tellAsked, type Told, worded } from './one-question'
import { priceOfPost } from './post-words'
import { callWords, CLOSED, distanceWords, factWords, hoursWords, introduced, restOf, shopWords, spendWords, unwritten, walkWords } from './shop-words'
import { asks, booksAtHome, callShop, claims, offersAt, opensPost, toClaim } from './suggestions'

interface Question { fact: Fact; of: { id: number }; search?: Search; also?: { fact: Fact; search: Search }[] }

/** Nothing when the shop is gone since. Where it says nothing of it, `otherwise` may tell better what is usual, and 'only' wants no other answer. */
export function tellFact(asker: Asker, question: Question, otherwise?: 'only' | (() => Answer)): Answer | undefined {
  const shop = shopOf(asker.town, question.of.id)
  if (!shop) return undefined
  const all = [question, ...question.also ?? []]
  const whole = all.flatMap(({ search }) => search?.asked.text ?? []).join(' ')
  const parts = all.map(one => tellOfShop(shop, asker, one, whole))
  if (otherwise === 'only') return parts.some(({ isSure }) => isSure) ? together(parts) : undefined
  const told = together(parts.map(part => part.isSure ? part : otherwise?.() ?? part))
  return shop.open || told.text.includes(CLOSED) ? told : { ...told, text: `${told.text}\n${shop.name}${hoursWords(shop, asker.now)}。` }
}

type Part = Answer & Partial<Pick<Told, 'first' | 'isSure'>>

/** Two questions get two answers; what answers both is told once. */
function together(parts: Part[]): Answer {
  const texts = [...new Set(parts.map(({ text }) => text))]
  const told = texts.map(text => {
    const first = [...new Set(parts.filter(part => part.text === text).flatMap(({ first }) => first || []))].join('，')
    return worded({ first, text })
  })
  const { first: _, isSure: __, ...answer } = parts.find(({ products }) => products) ?? parts[0]
  return { ...answer, text: told.join('\n') }
}

/** Who asks for a price besides hears one; whether something costs anything is told without. */
const PRICED = /元|免费|不[收加另]|包[退赔邮]|不用/
const isPriced = ({ text, first }: Told, question = '') => /多少|几块/.test(question) ? /\d元/.test(first + text) : PRICED.test(text)

/** Anybody may publish a job, so it is told as the community's word. */
function tellJobs(shop: Shop, { town }: Asker): Part | undefined {
  const jobs = town.posts.filter(({ type, shopId, extra }) => type === JOB && (shopId === shop.id || extra?.company_name === shop.name))
  const told = jobs.map(job => [job.title, priceOfPost(job)].filter(Boolean).join('，')).join('；')
  return jobs.length ? { isSure: true, text: `社区里有${shop.name}的招聘：${told}。`, posts: jobs, suggestions: [opensPost('看这条招聘', jobs[0]), ...callShop(shop)] } : undefined
}

/** Nothing where they name none of its wares, and leave none out. */
function tellMenu(asker: Asker, shop: Shop, search: Search): Answer & { /** Their conditions chose among its wares. */ isSure: boolean } | undefined {
  const { asked: { text, reply, topics }, budget } = search
  const { products: wanted, isNamed, isChosen } = meantOf(shop, asker, search)
  if (!wanted.length || !isNamed && !isChosen) return undefined
  const fitting = within(wanted, budget)
  const products = fitting.length && search.order !== 'cheap' ? fitting : (fitting.length ? fitting : wanted).toSorted((a, b) => a.price - b.price)
  // "有没有无糖的蛋糕" asks more than whether there is cake.
  const isOther = topics.some(({ said, isAside }) => !isAside && said.test(withoutRefusals(text)))
    || leftOver(withoutRefusals(text), [shop.name, shop.tags, ...wanted.map(({ name, category, description, tags }) => `${name}${category}${description}${tags}`)].join(), search).length > 0
  const first = !fitting.length ? `没有${budget}元以内的，最便宜的是${priced(products[0])}。` : reply?.yes === '有' && !isOther ? '有，' : ''
  return {
    isSure: !isOther && reply?.yes !== '够' && (isChosen || Boolean(budget) || reply?.yes === '有'),
    text: `${first}${shop.name}有${products.slice(0, 3).map(priced).join('、')}。${products[0].description}。`,
    products: products.slice(0, 6), suggestions: [asks('有优惠吗'), asks('几点关门')],
  }
}

/** What they name, and none of its lines does. */
const missingAt = (shop: Shop, { town }: Asker, search: Search): string[] =>
  search.need && search.said && !isGeneral(search) ? [search.said] : leftOver(search.asked.text, [shop.name, ...linesOf(shop, town).map(({ text }) => text)].join(), search)

function tellOfShop(shop: Shop, asker: Asker, { fact, search }: Pick<Question, 'fact' | 'search'>, whole: string): Part {
  const jobs = search && /招(?![牌待呼])/.test(search.asked.text) ? tellJobs(shop, asker) : undefined
  if (jobs) return jobs
  const told = search && tellAsked(shop, asker, search.asked, fact, whole)
  const cards = told?.products ? { products: told.products } : { shops: [shop] }
  const menu = search && tellMenu(asker, shop, search)
  if (menu?.isSure && !(told?.isDoor && told.isSure)) return menu
  if (told?.isSure && (fact !== 'price' || isPriced(told, search?.asked.text))) return { ...told, ...cards, suggestions: callShop(shop) }
  // "纸箱你们提供吗" asks for no list of what they do.
  const { reply } = search?.asked ?? {}
  if (menu && ['about', 'detail', 'price', 'menu'].includes(fact) && (!reply || reply.yes === '有')) return { ...menu, text: menu.text + (told?.isDoor ? told.text : '') }
  // What only comes near to a yes or no is none.
  const isNear = told && !told.isDoor && (!reply || told.isSure || told.first)
  if (isNear && ['detail', 'amenity', 'booking', 'about'].includes(fact)) return { ...told, ...cards, suggestions: callShop(shop) }
  // "毛肚多少钱" is no question for what else they have.
  const lacks = search && ['price', 'menu'].includes(fact) ? missingAt(shop, asker, search) : []
  if (lacks.length) return { text: unwritten(lacks.map(what => `“${what}”`).join('、'), shop), shops: [shop], suggestions: callShop(shop) }
  return { ...shopFacts[fact === 'amenity' ? 'detail' : fact](shop, asker), shops: [shop], isSure: fact === 'hours' }
}

const shopFacts: Record<Exclude<Fact, 'amenity'>, (shop: Shop, asker: Asker) => Answer> = {
  about(shop, asker) {
    const best = hitOf(menuOf(shop, asker))
    return {
      text: `${shop.name}${introduced(shop)}。${shopWords(shop, asker)}。${best ? `卖得最好的是${priced(best)}。` : ''}`,
      suggestions: [...offersAt(shop, asker).slice(0, 1).map(claims), asks('有什么招牌'), asks('评价怎么样')],
    }
  },

  hours(shop, asker) {
    const { name, open, hours } = shop
    const rest = restOf(shop)
    const words = open ? hoursWords(shop, asker.now) : doorAt(shop, linesOf(shop, asker.town), { day: dayOf(asker.now), name: '今天' }, asker.now).words
    return { text: `${name}${rest ? `写着“${rest}”` : words}。${open && hours ? `${factWords.hours(shop)}。` : ''}`, suggestions: [...callShop(shop), asks('在哪里')] }
  },

  phone: (shop, { now }) => ({
    text: `${shop.name}${shop.phone ? '的' : ''}${factWords.phone(shop)}，${shop.phone ? hoursWords(shop, now) : callWords(shop, now)}。`,
    suggestions: callShop(shop),
  }),

  address: (shop, asker) => ({
    text: `${shop.name}在${[shop.address, distanceWords(shop, asker), walkWords(shop, asker)].filter(Boolean).join('，')}。进店点“导航”就能带路。`,
    suggestions: [...callShop(shop), asks('几点关门')],
  }),

  price(shop, asker) {
    const menu = menuOf(shop, asker)
    const prices = menu.map(({ price }) => inYuan(price))
    const hit = hitOf(menu)
    const range = menu.length ? `单价从${Math.min(...prices)}元到${Math.max(...prices)}元，${hit ? '卖得最好的是' : '比如'}${priced(hit ?? menu[0])}` : '还没有标价的商品'
    return { text: `${shop.name}${[spendWords(shop), range].filter(Boolean).join('，')}。`, suggestions: [asks('有优惠吗'), asks('有什么招牌')] }
  },

  menu(shop, asker) {
    const menu = menuOf(shop, asker)
    if (!menu.length) return { text: `${shop.name}还没有上架商品。`, suggestions: callShop(shop) }
    return {
      text: `${shop.name}${hitOf(menu) ? '点得最多的是' : '有'}${menu.slice(0, 3).map(priced).join('、')}。${menu[0].description}。`,
      products: menu.slice(0, 6), suggestions: [asks('有优惠吗'), asks('几点关门')],
    }
  },

  reviews(shop, { store }) {
    const told = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
    if (!told.length) return { text: `${shop.name}${factWords.reviews(shop)}。`, suggestions: [asks('有什么招牌')] }
    const [newest] = told
    const critic = told.find(({ score }) => score <= 3 && newest.score > 3)
    return {
      text: `${shop.name}${factWords.reviews(shop)}。最近有人说：“${newest.content}”${critic ? `也有不满意的：“${critic.content}”` : ''}`,
      suggestions: [asks('有什么招牌'), asks('有优惠吗')],
    }
  },

  offers(shop, asker) {
    const own = offersAt(shop, asker)
    const had = openCouponsOf(asker.store, shop.id).filter(coupon => hasClaimed(asker.store, coupon, asker.member))
    const none = had.length ? `${shop.name}的${had.map(({ title }) => title).join('、')}你已经领过了，现在没有别的券。` : `${shop.name}暂时没有自己的券。`
    const common = asker.offers.filter(({ business_id }) => !business_id)
    const offers = (own.length ? own : common).slice(0, 3)
    const named = offers.map(offer => couponLine(offer)).join('、')
    return {
      text: own.length ? `${shop.name}现在能领${named}。${toClaim(offers)}` : `${none}${named && `全城通用的有${named}。${toClaim(offers)}`}`,
      offers, suggestions: offers.map(claims),
    }
  },

  booking: (shop, asker) => ({
    text: `进店点“立即预约”就能约${shop.name}，急的话直接打电话。${hoursWords(shop, asker.now)}。`,
    suggestions: [...shop.type === 3 ? booksAtHome(menuOf(shop, asker)) : [], ...callShop(shop)],
  }),

  detail: (shop, { now }) => ({
    text: `这一点${shop.name}没写，${callWords(shop, now)}。`,
    suggestions: callShop(shop),
  }),
}

export function tellPrice(product: Product): Answer {
  const before = product.listPrice ? `，原价${inYuan(product.listPrice)}元` : ''
  return { text: `${priced(product)}${before}。${product.description}。`, products: [product], suggestions: [asks('有优惠吗'), asks('店在哪里')] }
}
