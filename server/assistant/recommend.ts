/** Words what was found: what fits best and why, a second choice, and openly what could not be had. */
import type { ShopId } from '../../src/types/numbers'
import { couponLine } from '../../src/utils/coupon'
import { distanceBetween, distanceText } from '../../src/utils/format'
import type { Post } from '../community/tables'
import { inYuan } from '../money/amounts'
import type { Product } from '../products/tables'
import type { Shop } from '../shops/tables'
import { firstSentence } from '../text'
import { openers } from './abilities/talk'
import type { Answer } from './answer'
import { type Asker, districtOf } from './asker'
import { answerBesides } from './besides'
import { allows, isOpenAt } from './choose'
import type { Fact } from './conditions'
import { callNeighbour, callShop, menuOf, priced, serviceWords } from './facts'
import { FAR, find, type Finding } from './find'
import { likeness } from './names'
import { needs } from './needs'
import { priceOfPost } from './post-words'
import { quoteOn } from './quotes'
import type { Search } from './sentence'
import { shopWords } from './shop-words'
import { asks, calls, claims, opens, opensPost, toClaim } from './suggestions'

const PROMOTION = 5

interface Occasion {
  asker: Asker
  search: Search
  finding: Finding
  /** Others were asked for than those shown. */
  more: boolean
  /** Counts the questions, so that the phrases take turns. */
  turn: number
}

export function recommend(occasion: Occasion): Answer {
  const { finding, search } = occasion
  if (search.among === 'posts') return finding.posts.length ? tellPosts(occasion) : findNothing(occasion)
  if (search.among === 'offers') return finding.offers.length ? tellOffers(occasion) : findNothing(occasion)
  if (finding.products.length) return offerProducts(occasion)
  if (finding.shops.length) return recommendShops(occasion)
  if (finding.services.length) return tellServices(occasion)
  return finding.posts.length ? tellPosts(occasion) : findNothing(occasion)
}

const shopOf = ({ town }: Asker, shopId: ShopId | undefined) => town.shops.find(({ id }) => id === shopId)
const oneOf = (turn: number, phrases: string[]) => phrases[turn % phrases.length]

/** What is looked for, as one would say it: 火锅. Broad needs have no such word. */
const subject = ({ search: { need } }: Occasion) => need?.found.length ? need.name : ''

function recommendShops(occasion: Occasion): Answer {
  const { asker, finding, search } = occasion
  const { shops, services: [neighbour] } = finding
  const [best, second] = shops
  const besidesIt = answerBesides(best, asker, search)
  const text = [
    apology(occasion),
    finding.missing ? search.need?.verb === '买' ? `没查到现成的“${finding.missing}”，可以先问一声。` : `本地没有登记“${finding.missing}”。` : '',
    `${lead(occasion, best)}${attraction(occasion, best, !besidesIt.includes('店里写着'))}。${shopWords(best, asker, search.open)}。${besides[search.fact ?? 'about']?.(best) ?? ''}`,
    second ? `${second.name}也可以，${difference(second, best, asker)}。` : '',
    neighbour ? `邻居${neighbour.contactName}也接${[neighbour.title, neighbour.priceText].filter(Boolean).join('，')}。` : '',
    finding.posts.length ? `街坊在社区说过：“${finding.posts[0].content.split('。')[0]}。”` : '',
    besidesIt,
  ].join('')
  const offer = asker.offers.find(({ business_id }) => business_id === best.id)
  return {
    text, shops,
    suggestions: [
      ...offer ? [claims(offer)] : [],
      ...finding.posts.map(post => opensPost('看这条帖子', post)),
      ...neighbour ? callNeighbour(neighbour) : [],
      ...best.phone && (best.type === 3 || !second) ? [calls(best.name, best.phone)] : [],
      ...second && search.order !== 'cheap' ? [asks('便宜一点的')] : [],
      second ? asks('换一家') : asks(best.reviewCount ? '评价怎么样' : '多少钱'),
    ],
  }
}

/** What was asked about it, when the rest doesn't tell. */
const besides: Partial<Record<Fact, (shop: Shop) => string>> = {
  phone: ({ phone }) => phone ? `电话${phone}。` : '没有留电话。',
  reviews: ({ score, reviewCount }) => reviewCount ? `${reviewCount}条评价，平均${score}分。` : '还没有人评价过。',
  address: ({ address }) => `地址是${address}。`,
}

const REFUSES = /(?:不吃|不要|不能吃|不喜欢|不放|对)([^ ]{2})/

/** What speaks for the shop: its prices when they were asked, the dish that was looked for, or the shop's own line. */
function attraction({ asker, search, finding: { words } }: Occasion, shop: Shop, mayQuote: boolean): string {
  const fit = ({ name, description }: Product) => likeness(search.text, name + description)
  // Who eats no beef is shown none.
  const [, refused] = REFUSES.exec(search.text) ?? []
  const menu = menuOf(shop, asker).filter(({ name }) => !refused || !name.includes(refused)).sort((a, b) => fit(b) - fit(a))
  if ((search.fact === 'price' || shop.type === 3) && menu.length) return `：${menu.slice(0, 3).map(priced).join('、')}`
  const { said = '' } = search
  const [closest] = menu
  const called = said.length > 1 && !shop.name.includes(said) ? menu.find(({ name }) => name.includes(said)) ?? (closest && fit(closest) > 1 ? closest : undefined) : undefined
  if (called) return `，${priced(called)}：${called.description}`
  const quote = mayQuote && quoteOn(shop, asker.town, '', search.details)
  if (quote) return /元：/.test(quote) ? `，${quote}` : `，店里写着“${quote}”`
  const dish = words.some(word => shop.name.includes(word)) ? undefined
    : menu.find(({ name, category }) => words.some(word => `${name},${category}`.includes(word)))
  return dish ? `，${priced(dish)}：${dish.description}` : `：${firstSentence(shop.intro)}`
}

/** Says first which wish could not be met. */
function apology({ asker, search, finding: { dropped, shops } }: Occasion): string {
  if (!search.open && !search.order && shops.length > 1 && !isOpenAt(shops[0], asker.now)) return '这会儿都关着门，我按开门早晚排。'
  return dropped.map(condition => ({
    district: `${asker.district}这边暂时没有，${districtOf(shops[0]) || '别处'}有。`,
    amenities: unmet(asker, search, shops),
    budget: `${search.people && search.people > 1 ? '人均' : ''}${Math.round(search.budget ?? 0)}元以内的没找到，先看最便宜的。`,
    open: `${search.open === 'now' || !search.open ? '这会儿' : search.open.said}都关门了。`,
  })[condition]).join('')
}

/** Nobody who has what he wants writes of the rest; who does, and is of the same kind, is named. */
function unmet(asker: Asker, search: Search, [best]: readonly Shop[]): string {
  const lacks = search.amenities.filter(amenity => !best || !allows(best, { amenities: [amenity] }))
  const wished = lacks.map(({ name }) => name).join('、')
  const others = best ? asker.town.shops.filter(shop => shop.open && shop.categoryId === best.categoryId && districtOf(shop) === asker.district && allows(shop, { amenities: lacks })).slice(0, 2) : []
  return others.length ? `写明${wished}的有${others.map(({ name }) => name).join('、')}。` : `没有店家标明${wished}，去之前问一声更稳妥。`
}

function lead(occasion: Occasion, { name, score }: Shop): string {
  const { asker, search: { need, order }, finding: { shops, dropped }, more, turn } = occasion
  const { amenities } = occasion.search
  if (amenities.length && !dropped.includes('amenities')) return `${amenities.map(({ name }) => name).join('、')}的，有${name}`
  if (order && shops.length === 1) return `${subject(occasion) || '合适的'}目前就${name}这一家`
  if (order === 'cheap') return `最省钱的是${name}`
  if (order === 'dear') return `档次高一点的是${name}`
  if (order === 'near' && asker.place) return `离${asker.from ?? '你'}最近的是${name}`
  if (order === 'rated' && score) return `街坊打分最高的是${name}，${score}分`
  if (more) return oneOf(turn, [`再看看${name}`, `还有${name}`, `换${name}试试`])
  if (!need?.found.length) return oneOf(turn, [`先推荐${name}`, `可以去${name}`, `去${name}看看`])
  return need.verb === '找'
    ? oneOf(turn, [`${need.name}可以找${name}`, `${need.name}的话，找${name}`])
    : oneOf(turn, [`想${need.verb}${need.name}，去${name}吧`, `${need.name.replace(/的$/, '')}的话，推荐${name}`, `${need.name}可以去${name}`])
}

/** Why one might rather take the second. */
function difference(shop: Shop, best: Shop, { place }: Asker): string {
  if (shop.type === 3) return firstSentence(shop.intro)
  if (shop.averageSpend && best.averageSpend && shop.averageSpend < best.averageSpend) return `便宜些，人均${inYuan(shop.averageSpend)}元`
  if (place && distanceBetween(place, shop) < distanceBetween(place, best)) return `近一些，${distanceText(distanceBetween(place, shop))}`
  return shop.score > best.score ? `评分更高，${shop.score}分` : firstSentence(shop.intro)
}

function offerProducts(occasion: Occasion): Answer {
  const { asker, finding: { products }, search, turn } = occasion
  const [best, ...others] = products
  const shop = shopOf(asker, best.shopId)!
  const prices = others.map(({ price }) => inYuan(price))
  const [least, most] = [Math.min(...prices), Math.max(...prices)]
  const text = [
    apology({ ...occasion, finding: { ...occasion.finding, shops: [shop] } }),
    search.fact === 'price' ? '' : oneOf(turn, ['可以看看', '推荐']),
    `${shop.name}的${best.name}，${inYuan(best.price)}元：${best.description}。`,
    others.length ? `下面还有${others.length}样，${least === most ? `${least}元` : `${least}元到${most}元`}。` : '',
    answerBesides(shop, asker, search),
  ].join('')
  const offer = asker.offers.find(({ business_id }) => business_id === shop.id)
  return {
    text, products,
    suggestions: [...offer ? [claims(offer)] : [], ...search.order === 'cheap' ? [] : [asks('便宜一点的')], asks('还有别的吗')],
  }
}

const lines = <Row>(rows: Row[], line: (row: Row) => string) => rows.map(row => `\n· ${line(row)}`).join('')

function tellServices({ asker: { place, district }, finding: { services }, search: { need, said }, turn }: Occasion): Answer {
  // Who wants a pharmacy isn't told of an errand boy alone.
  const opening = place && distanceBetween(place, services[0]) > FAR ? `${district}这边还没有，远一点的有：` : need?.instead ? `“${said}”本地还没有登记，${need.instead}。要人跑一趟，可以找邻居：` : need ? oneOf(turn, ['邻居里有人接这个活：', '这个可以找邻居：']) : '没有正好对得上的商家，不过有邻居能帮忙：'
  return {
    text: `${opening}${lines(services, service => services.length > 2 ? serviceWords(service) : `${serviceWords(service)}。${service.description}`)}`,
    services,
    suggestions: services.flatMap(callNeighbour),
  }
}

const headline = ({ title, content }: Post) => title || content.split(/[，。！？]/)[0].slice(0, 20)

function tellPosts({ finding: { posts, missing }, search: { notices }, asker }: Occasion): Answer {
  return {
    text: (notices && missing ? '没有正好对得上的。' : '') + (notices?.opening ?? '社区里有人说到：') + lines(posts, post =>
      [headline(post), shopOf(asker, post.shopId)?.name, priceOfPost(post)].filter(Boolean).join('，') + (posts.length === 1 && post.title ? `：${post.content}` : '') + (post.extra?.requirements ? `（要求${post.extra.requirements}）` : ''))
    + (notices?.isExact && notices.advice ? `\n${notices.advice}` : ''),
    posts,
    suggestions: posts.map(post => opensPost(headline(post), post)),
  }
}

/** What these shops announce in the community, each with its price. */
function promotionsOf(shops: readonly Shop[], { town, now }: Asker): string {
  const told = town.posts.filter(({ type, shopId, endsAt }) => type === PROMOTION && shops.some(({ id }) => id === shopId) && (!endsAt || endsAt > now.toISOString()))
  return told.length ? `\n店里还在做活动：${lines(told.slice(0, 2), ({ title, extra }) => [title, extra?.promotion_price && `${extra.promotion_price}元（原价${extra.original_price}元）`].filter(Boolean).join('，'))}` : ''
}

function tellOffers(occasion: Occasion): Answer {
  const { asker, finding: { offers, shops: selling }, turn } = occasion
  const shops = offers.flatMap(({ business_id }) => shopOf(asker, business_id) ?? [])
  return {
    text: oneOf(turn, ['现在能领的有：', '还没领完的有：'])
      + lines(offers, offer => `${couponLine(offer)}，${offer.business_name || '全城商家通用'}`) + `\n${toClaim(offers)}${promotionsOf(selling, asker)}`,
    shops: [...new Set(shops)],
    offers,
    suggestions: offers.map(claims),
  }
}

function findNothing(occasion: Occasion): Answer {
  const { asker, search, finding: { missing, closed }, more, turn } = occasion
  const { among, need, notices, amenities } = search
  if (more) return { text: '就这些了，没有更多的了。换个想法试试？', suggestions: [asks('附近有什么好吃的'), asks('今天有什么优惠')] }
  const what = missing ?? (subject(occasion) || amenities[0]?.name)
  if (among === 'offers') return { text: `${what ?? '这会儿'}暂时没有能领的券。${promotionsOf(occasion.finding.shops, asker)}`, suggestions: [...what ? [asks(`看看${what}`)] : [], asks('今天有什么优惠')] }
  if (notices && (notices.found || !need)) return { text: `社区里现在没有${notices.name}${missing && notices.isExact && !notices.advice ? `的“${missing}”` : ''}。${notices.advice ?? '可以自己发一条，街坊看到会联系你。'}`, suggestions: [opens('去发布', '/pages/community/publish'), asks('社区有什么新鲜事')] }
  if (closed) return { text: `${closed.name}可能有${what ?? ''}，不过最近没有营业：${firstSentence(closed.intro)}。`, shops: [closed], suggestions: callShop(closed) }
  const kin = need?.kin ? find(asker, { ...search, need: needs.get(need.kin), said: undefined }, []).shops : []
  if (kin.length) return { text: `“${what}”本地还没有登记。最接近的是${kin[0].name}：${firstSentence(kin[0].intro)}。去之前先打个电话问一声。`, shops: kin, suggestions: callShop(kin[0]) }
  return {
    text: oneOf(turn, [`我把本地的商家、邻居服务和帖子都翻了一遍，没有${what ? `“${what}”` : '合适的'}。`, `${what ? `“${what}”` : '这个'}本地还没有登记。`])
      + (need ? `${need.instead ?? '手机地图里也许有，也可以在社区问问街坊'}。` : '换个说法，或者看看这些？'),
    suggestions: need ? [opens('问问街坊', '/pages/community/publish?type=post'), ...openers] : openers,
  }
}
