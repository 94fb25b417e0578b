/** Words for goods, neighbours, posts and coupons that were found. */
import { couponLine, couponOfferText } from '../../../../src/shared/coupon'
import { distanceBetween } from '../../../../src/shared/format'
import { activities } from '../../../catalog/mall/tables'
import { described, priced } from '../../../catalog/products/in-words'
import type { Shop } from '../../../catalog/shops/tables'
import type { Post } from '../../../messaging/community/tables'
import type { Asker } from '../asker'
import { noteIn, noteLine, noteWords } from '../community/notes'
import { FAR } from '../find/find'
import { PROMOTION, SECOND_HAND } from '../find/lines'
import { shopOf } from '../find/town'
import { worthOf } from '../own/coupon-use'
import { couponsHeld } from '../own/held'
import { isKnown } from '../own/shops'
import type { Answer } from '../reply'
import { besides } from './besides'
import { lines } from './lines'
import { callNeighbour, serviceLines } from './neighbours'
import { hurried, lacking, type Occasion } from './occasion'
import { termsOf } from './post-words'
import { askButton, claims, offersAt, opens, opensPost, toClaim } from './suggestions'

export function offerProducts({ asker, finding: { products }, search }: Occasion, apology: string): Answer {
  const [best, ...others] = products
  const shop = shopOf(asker.town, best.shopId)!
  const text = [
    apology,
    search.fact === 'price' ? '' : '推荐',
    `${shop.name}的${described(best)}。`,
    others.length ? `还有${others.map(priced).join('、')}。` : '',
    besides(shop, asker, search, [described(best), ...others.map(priced)].join()),
  ].join('')
  return {
    text, products,
    suggestions: [...offersAt(shop, asker).slice(0, 1).map(claims), ...search.order === 'cheap' ? [] : [askButton('便宜一点的')], askButton('还有别的吗')],
  }
}

function openingOf({ asker: { place, district }, finding: { services, speakOf }, search }: Occasion): string {
  const { need } = search
  if (speakOf) return `本地还没有登记${lacking(search)}。说到“${speakOf}”的有：`
  if (place && distanceBetween(place, services[0]) > FAR) return `${district}这边还没有，远一点的有：`
  // Who wants a pharmacy isn't told of an errand boy alone.
  if (need?.instead) return `本地还没有登记${lacking(search)}，${need.instead}。要人跑一趟，可以找邻居：`
  return '这个可以找邻居：'
}

export function tellServices(occasion: Occasion): Answer {
  const { finding: { services } } = occasion
  return {
    text: hurried(occasion, services[0].contactPhone) + openingOf(occasion) + serviceLines(services), services,
    suggestions: services.flatMap(callNeighbour),
  }
}

export const publishes = ({ publish = 'post' }: { publish?: string }) => opens(publish === 'job-posting' ? '发招聘' : publish === 'job-seeking' ? '发求职' : '发一条', `/pages/community/publish?type=${publish}`)

/** What the mall announces: 冬至吃汤圆. */
export const ofTown = ({ store }: Pick<Asker, 'store'>) => store.all(activities, []).map(({ title, subtitle, tag }) => [title, subtitle, tag].filter(Boolean).join('，'))

/** Of a single one all is told; what nothing meets is said before. */
export function tellPosts({ finding, search: { notices }, asker }: Occasion): Answer {
  const { posts, missing, unmet, speakOf } = finding
  const notes = posts.map(post => noteIn(asker.store, post))
  const town = notices?.isOfTown ? ofTown(asker) : []
  const [best, ...others] = notes
  const isOne = !others.length
  // What is over is no more to go to.
  const usual = isOne && best.isOver ? undefined : notices?.opening
  const lack = missing ? '没有写着正好这样的，现有的是：' : unmet && `${unmet}，最接近的是：`
  return {
    text: [
      lack ?? usual ?? (posts[0].type === SECOND_HAND ? '没有店家登记，街坊在转让：' : speakOf ? `社区里说到“${speakOf}”的有：` : '社区里有人说到：'),
      isOne || unmet ? noteWords(best) : lines(notes, noteLine),
      notices?.advice ? `\n${notices.advice}` : '',
      town.length ? `\n城里还在办：${town.join('；')}。` : '',
    ].join(''),
    posts,
    suggestions: [...posts.map((post, at) => opensPost(notes[at].title, post)), ...notices?.publish === 'job-posting' ? [publishes(notices)] : []],
  }
}

/** What these shops announce in the community. */
export const promotionsOf = (shops: readonly Shop[], { town, now }: Asker): Post[] =>
  town.posts.filter(({ type, shopId, endsAt }) => type === PROMOTION && shops.some(({ id }) => id === shopId) && (!endsAt || endsAt > now.toISOString())).slice(0, 4)

/** The asker's own coupons for them: "剪头发有没有券能用". */
export function heldAt(shops: readonly Shop[], asker: Asker): string {
  const held = isKnown(asker) ? couponsHeld(asker).filter(({ shopId }) => shops.some(({ id }) => id === shopId)) : []
  return held.map(coupon => `你有${coupon.title}（${couponOfferText(worthOf(coupon))}），在${shopOf(asker.town, coupon.shopId ?? undefined)!.name}能用。`).join('')
}

/** Each with its price. */
export function promotionWords(posts: Post[], { town }: Asker): string {
  const line = ({ title, shopId, extra, endsAt }: Post) =>
    [title, shopOf(town, shopId)?.name, extra?.promotion_price && `${extra.promotion_price}元（原价${extra.original_price}元）`, termsOf({ extra, endsAt })].filter(Boolean).join('，')
  return posts.length ? `\n店里在做活动：${lines(posts, line)}` : ''
}

export function tellOffers({ asker, finding: { offers, shops: selling } }: Occasion): Answer {
  const shops = offers.flatMap(({ business_id }) => shopOf(asker.town, business_id) ?? [])
  const told = lines(offers, offer => `${couponLine(offer)}，${offer.business_name || '全城商家通用'}`)
  return {
    text: `还没领完的有：${told}\n${toClaim(offers)}${heldAt(selling, asker)}${promotionWords(promotionsOf(selling, asker), asker)}`,
    shops: [...new Set(shops)],
    offers,
    suggestions: offers.map(claims),
  }
}
