/** What customers wrote, by how they judge and what they speak of. */
import { dayOf } from '../../../../core/town-time'
import { type Review, reviews } from '../../../../messaging/reviews/tables'
import { numberOf } from '../../../../tools/hearing/numbers'
import type { Asked } from '../../question'
import { author, POOR, topics } from '../reviews'
import type { Subject } from './subject'

/**
 * Each topic is a pair: the first pattern is tried on the question, the second on the text of a
 * review. The first topic that fits wins, so their order counts.
 */
const topicIn = (text: string) => topics.find(([said]) => said.test(text))
/** "提到珍珠的" */
const NAMED = /(?:提到?|说到?|讲到?)了?(?!什么|啥|些|哪)([^ ，,·的了过有没说]{2,4})/

/**
 * The lookahead keeps "5分钟" from being read as five stars, and leaves "4分以上" to be heard as a
 * limit.
 */
const STARS = /([1-5一二三四五两])颗?[分星](?!以|钟)/
const starsIn = (about: string) => numberOf(STARS.exec(about)?.[1] ?? '零')

export const ofReviews: Subject<Review> = {
  unit: '条', called: '评价', alone: ['trait'], name: (review, asked) => `${author(review, asked)}${review.score}分：“${review.content}”`,
  // A review goes if it speaks of the topic in the exception or holds any refused word. This works
  // beside the check by name in tellSeveral; either one is enough to drop the row.
  leaves: ({ content }, { said: { without = '', refused } }) => Boolean(topicIn(without)?.[1].test(content)) || refused.some(word => content.includes(word)),
  // Only published reviews count, newest first. The days are compared here after loading, with
  // both ends included; without days all of them stay.
  all({ store, shop }: Asked, days) {
    return store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
      .filter(({ createdAt }) => (!days || dayOf(createdAt) >= days.from && dayOf(createdAt) <= days.to))
  },
  traits: [
    { said: /(?:有|带|配)图|照片/, isNow: true, what: () => '有图', whose: () => ({ pictures }) => pictures.length > 0 },
    { said: STARS, isUsual: true, isNow: true, what: ({ said: { about } }) => `${starsIn(about)}分`, whose: ({ said: { about } }) => ({ score }) => score === starsIn(about) },
    { said: /回复?了?(?=没|$|[，,的])|(?<=[没还])回复?/, isNow: true, what: () => '回复了', not: '没回复', whose: () => ({ replies }) => replies.length > 0 },
    { said: /差评|不满|投诉|抱怨|意见/, isUsual: true, isNow: true, what: () => '提意见', whose: () => ({ score }) => score <= POOR + 1 },
    { said: /好评|夸|表扬/, isUsual: true, isNow: true, what: () => '好评', whose: () => ({ score }) => score > POOR },
    { said: NAMED, isNow: true, what: ({ said: { about } }) => `提到${NAMED.exec(about)?.[1] ?? ''}`, whose: ({ said: { about } }) => ({ content }) => content.includes(NAMED.exec(about)?.[1] ?? '') },
    { said: ({ said: { about } }) => topicIn(about)?.[0], isUsual: true, isNow: true, what: ({ said: { about } }) => `说到“${topicIn(about)?.[0].exec(about)?.[0] ?? ''}”`, whose: ({ said: { about } }) => ({ content }) => Boolean(topicIn(about)?.[1].test(content)) },
  ],
  figures: [{ said: /[分星]/, asked: /几分|几星/, called: '', unit: '分星', most: '分最高', least: '分最低', of: ({ score }) => score, tell: () => '' }],
}
