/** How the shop stands as a whole: its health, its place among others, and its page. */
import { DAY } from '../../core/town-time'
import { aheadOf } from '../../sales/figures'
import { healthOf, weakestFirst } from '../../sales/health'
import { tellFigures } from './figures'
import type { Question } from './question'

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

/** The weakest side first. */
export function tellHealth({ store, shop }: Question): string {
  const { score, summary, dimensions: scores } = healthOf(store, shop.id)
  const told = weakestFirst(scores).map(([name, value]) => `${sides[name]}${value}`).join('、')
  return score ? `健康度${score}分，${summary}。从最弱的说起：${told}。` : `${summary}。`
}

/** This shop's figures are no answer to what another one earns. */
export function tellRank({ store, shop }: Question): string {
  const lastMonth = new Date(Date.now() - 30 * DAY).toISOString()
  return `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth)}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth)}%。`
}

export const tellViews = ({ shop }: Question): string =>
  `店铺页面一共被看过${shop.viewCount}次，有${shop.followCount}人关注，${shop.likeCount}人点赞。这里只有总数，没有每天的，也没有名单。`

export const summarize = (asked: Question) => ['收了多少', '哪天收得最多', '哪款卖得最好', '新会员有几个'].map(one => tellFigures(asked.instead(`${asked.said.days[0]?.name ?? '近30天'}${one}`)).text).join('')
