/** The shops that a resident follows or likes. */
import { couponLine } from '../../../../src/shared/coupon'
import { distanceBetween } from '../../../../src/shared/format'
import { searchAmong } from '../../../catalog/shops/search'
import { shopsOf } from '../../../loyalty/resident-center/interactions'
import type { Question } from '../abilities/ability'
import type { Answer } from '../answer'
import { isOpenAt } from '../find/choose'
import { distanceWords, hoursWords } from '../tell/shop-words'
import { claims, opens } from '../tell/suggestions'
import { type Own, soldWords } from './shops'

/**
 * Answers questions about the shops that the asker follows or has liked. Words that ask for
 * neither a list nor a state, or that ask how following works, get undefined. The shops are loaded
 * once; offers are looked up among all of them, whereas the nearest shop and the final list are
 * first narrowed to those that sell the goods named. Only the final list is also narrowed to shops
 * open now.
 */
const ASKS = /最近|优惠|券|哪些|哪几|几家|多少家|有没有|有[^ ]*[吗没]|开着|开门/
const myFollows = opens('我的互动', '/pages/my/my-interaction')

/** Nothing where they ask how one follows. */
export function tellFollows(asker: Own, { words }: Question): Answer | undefined {
  const { store, member, now, place } = asker
  if (!ASKS.test(words) || /怎么|人关注|关注.{0,2}人|找不到|取消/.test(words)) return undefined
  const kind = /点赞|赞过|喜欢/.test(words) ? 'like' : 'follow'
  const did = kind === 'like' ? '点赞' : '关注'
  const all = shopsOf(store, member.id, kind).map(({ shop }) => shop)
  if (!all.length) return { text: `你还没有${did}过店。`, suggestions: [myFollows] }
  const sold = soldWords(words)
  const fitting = sold.length ? searchAmong(store, 'shop', all, [sold]).map(({ row }) => row) : all
  const isNow = /开着|开门|营业/.test(words)
  if (/优惠|券|活动/.test(words)) {
    const offers = asker.offers.filter(({ business_id }) => all.some(({ id }) => id === business_id))
    return { text: offers.length ? `有：${offers.map(offer => `${offer.business_name}的${couponLine(offer)}`).join('、')}。` : `没有，你${did}的店现在都没有能领的券。`, offers, suggestions: [...offers.map(claims), myFollows] }
  }
  if (place && /最近的|哪家最近|哪家近/.test(words)) {
    const [nearest] = fitting.toSorted((a, b) => distanceBetween(place, a) - distanceBetween(place, b))
    // If no shop sells what they named, nearest is undefined and the question goes on to the
    // "none" answer below.
    if (nearest) return { text: `${nearest.name}，${distanceWords(nearest, asker)}，${hoursWords(nearest, now)}。`, shops: [nearest], suggestions: [myFollows] }
  }
  const found = isNow ? fitting.filter(shop => isOpenAt(shop, now)) : fitting
  // Names all the shops they follow or like, so that they see what was searched.
  if (!found.length) return { text: `没有，你${did}的店是${all.map(({ name }) => name).join('、')}。`, suggestions: [myFollows] }
  // The text names up to six shops, while the answer's shops field carries all that were found.
  // Hours are added only when goods or opening were asked about.
  const told = found.slice(0, 6).map(shop => `${shop.name}${isNow || sold.length ? `（${hoursWords(shop, now)}）` : ''}`).join('、')
  return { text: `${sold.length || isNow ? '有，' : `你${did}了${all.length}家店：`}${told}。`, shops: found, suggestions: [myFollows] }
}
