import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { healthOf } from '../../sales/health'
import { type Advice, advices } from './tables'

// All that the score is made of.
export const after = ['sample-past', 'ai-usage', 'reviews']

const earlier: Pick<Advice, 'about' | 'kind' | 'title' | 'suggestion' | 'actions'>[] = [
  { about: 'member', kind: 'member_recall', title: '4位会员超过60天没来了', suggestion: '给没来的人发一条消息，附上一张下次可用的券。', actions: ['召回沉睡会员'] },
  { about: 'product', kind: 'daily_operation', title: '两款商品30天没有人预订', suggestion: '换一张照片，或者和热销的商品搭成套餐。', actions: ['带动滞销商品', '换一张照片'] },
  { about: 'operation', kind: 'daily_operation', title: '经营平稳，保持节奏', suggestion: '会员、商品和营收都在正常范围内。', actions: ['保持节奏'] },
  { about: 'marketing', kind: 'member_growth', title: '这一周没有新会员', suggestion: '请到店的顾客扫“员工推广”里的推广码入会，结账时说一句“入会送券”。', actions: ['请顾客入会', '发一张新人券'] },
  { about: 'member', kind: 'birthday_care', title: '今天有1位会员过生日', suggestion: '一句祝福加一张小额券，是最不费力的回访。', actions: ['发送生日祝福'] },
]
const DAYS = 24

/** What the shops with a login were advised in the last weeks. */
export default function fill(store: Store) {
  for (const shopId of [1, 15, 25]) {
    const { score } = healthOf(store, shopId)
    for (let ago = DAYS; ago > 0; ago--) {
      const advice = earlier[ago % earlier.length]
      const at = daysAgo(ago)
      store.add(advices, { ...advice, shopId, day: dayOf(at), score: Math.max(0, score - ago % 7), content: advice.suggestion, at })
    }
  }
}
