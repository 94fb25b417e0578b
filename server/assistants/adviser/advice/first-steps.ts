/** What the shop's own figures suggest, each with where to do it. */
import { dayOf } from '../../../core/town-time'
import { linesText } from '../../../sales/orders/in-words'
import { orderStatus, soonestFirst } from '../../../sales/orders/status'
import { orders } from '../../../sales/orders/tables'
import { factsOf } from '../../advice/facts'
import { findingsIn } from '../../advice/findings'
import type { Question } from '../question'
import { openTalks, textOf } from '../tables/letters'
import { bestTwo, couponFor, onShelf } from './usual'

const MOST = 3

/** Whoever waits comes before all that one might do. */
function waiting({ store, shop }: Question): string[] {
  const due = soonestFirst(store.all(orders, { shopId: shop.id, state: 'booked' }).filter(({ day }) => day && day <= dayOf()))
  const unanswered = openTalks({ store, shop }).filter(({ answer }) => !answer)
  return [
    due.length ? `今天有${due.length}个预订等着：${due.slice(0, MOST).map(order => `${linesText(order).replaceAll('\n', '、') || '预约'}，${orderStatus(store, order).next.shop}`).join('；')}。` : '',
    unanswered.length ? `${unanswered.length}位客人在等你回话，最早的写着“${textOf(unanswered.at(-1)!).slice(0, 40)}”：在商户中心点“客户消息”。` : '',
  ].filter(Boolean)
}

/** Where nothing was sold yet nothing sells best, no day is quieter than others, and nobody has stayed away. */
const usual = (asked: Question): string[] => onShelf(asked).at(1)?.sales
  ? [
      `${bestTwo(asked)}卖得最好，搭成一份卖，比分开买便宜一两块：在“AI建品”里建。`,
      `挑最冷清的那天，在“优惠券”里做一张${couponFor(asked)}，只写那天能用。是哪天，问我“一周哪天生意最差”。`,
      '给好久没来的老客发句话，附一张券：在“生意Marrowind”→“标签”→“精准营销”。是谁，问我“谁好久没来了”。',
    ]
  : []

export function adviseAll(asked: Question): string {
  const [best, quiet, ...others] = usual(asked)
  const first = [...waiting(asked), best, quiet].filter(Boolean)
  const tips = first.length >= MOST ? first : [...first, ...findingsIn(factsOf(asked.store, asked.shop.id)).map(({ title, why }) => `${title}。${why}`), ...others]
  return `可以这样做：\n${tips.slice(0, MOST).map((tip, index) => `${index + 1}. ${tip}`).join('\n')}`
}
