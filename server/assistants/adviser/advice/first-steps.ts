/** What the shop's own figures suggest, each with where to do it. */
import { factsOf } from '../../advice/facts'
import { findingsIn } from '../../advice/findings'
import type { Question } from '../question'
import { bestTwo, couponFor } from './usual'

const MOST = 3

export function adviseAll(asked: Question): string {
  const tips = [
    `${bestTwo(asked)}卖得最好，搭成一份卖，比分开买便宜一两块：在“AI建品”里建。`,
    `挑最冷清的那天，在“优惠券”里做一张${couponFor(asked)}，只写那天能用。是哪天，问我“一周哪天生意最差”。`,
    ...findingsIn(factsOf(asked.store, asked.shop.id)).map(({ title, why }) => `${title}。${why}`),
    '给好久没来的老客发句话，附一张券：在“生意Marrowind”→“标签”→“精准营销”。是谁，问我“谁好久没来了”。',
  ].slice(0, MOST)
  return `可以这样做：\n${tips.map((tip, index) => `${index + 1}. ${tip}`).join('\n')}`
}
