/** What the shop's own figures suggest, each with where to do it. */
import { daysSince, lastSeen } from '../../../loyalty/customers/standing'
import { membersOf } from '../../../loyalty/members/membership'
import { factsOf } from '../../advice/facts'
import { findingsIn } from '../../advice/findings'
import { tellFigures } from '../figures'
import { nameOf } from '../named'
import type { Question } from '../question'
import { inSeason, wantedIn } from './festivals'
import { bestOf, bestTwo, couponFor } from './usual'

const MOST = 3
/** So many purchases make a regular, whom one misses after so many days. */
const REGULAR = 5
const MISSED = 14

/** Those who spent most first. */
export const missedIn = ({ store, shop }: Question) => membersOf(store, shop.id)
  .filter(member => member.purchases >= REGULAR && daysSince(lastSeen(member)) >= MISSED).sort((a, b) => b.spent - a.spent).slice(0, MOST)

export function adviseAll(asked: Question): string {
  const missed = missedIn(asked).map(member => nameOf(asked.store, member)).join('、')
  const tips = [
    `${bestTwo(asked)}卖得最好，搭成一份卖，比分开买便宜一两块：在“AI建品”里建。`,
    `挑最冷清的那天，在“优惠券”里做一张${couponFor(asked)}，只写那天能用。是哪天，问我“一周哪天生意最差”。`,
    missed && `${missed}以前常来，好久没来了：在“生意Marrowind”→“标签”→“精准营销”里给他们发句话，附一张券。`,
    ...findingsIn(factsOf(asked.store, asked.shop.id)).map(({ title, why }) => `${title}。${why}`),
  ].filter(Boolean).slice(0, MOST)
  return `可以这样做：\n${tips.map((tip, index) => `${index + 1}. ${tip}`).join('\n')}`
}

/** What already sells is the surest beginning. */
export function tellNovelty(asked: Question): string {
  const fitting = inSeason(asked, asked.words).slice(0, 2).map(({ name }) => name).join('和')
  const begin = fitting ? `${wantedIn(asked.words)}：先把店里的${fitting}放到最前面；要上新，就照这两样换个口味。` : `从卖得最好的${bestOf(asked)}变一变最稳：换个口味、出个小份。`
  return `${begin}先少做一点试卖一周，有人点第二次再写进菜单，上一样就下一样。`
}

/** What customers complain of comes before what might bring more. */
export function adviseFirst(asked: Question): string {
  const { text, rows = [] } = tellFigures(asked.instead('差评有哪些'))
  return rows.length ? `先改客人嫌的那一样：${text}改好了，再想怎么多卖。` : adviseAll(asked)
}
