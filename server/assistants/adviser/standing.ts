/** How the shop stands as a whole: its health, its place among others, its page, and what just came in. */
import { DAY, startOf } from '../../core/town-time'
import { unreadMessages } from '../../messaging/messages'
import { aheadOf } from '../../sales/figures'
import { dimensions, healthOf } from '../../sales/health'
import { byCruise, effectsOf } from '../autopilot/ai-notices'
import { aiLetters } from '../autopilot/tables'
import { money } from '../records/measure'
import { tellFigures } from './figures'
import { daysMeant, type Question } from './question'
import { during } from './tables/whose'

const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

export function tellHealth({ store, shop, said: { about } }: Question): string {
  const { score, summary, dimensions: scores } = healthOf(store, shop.id)
  const [worst, ...others] = dimensions.toSorted((a, b) => scores[a] - scores[b])
  if (!score) return `${summary}。`
  const low = `最弱的是${sides[worst]}（${scores[worst]}分）`
  return /[低差弱扣丢]|短板|拖后腿|毛病|问题|不好|提|为什么|怎么上/.test(about) ? `${low}，其次是${sides[others[0]]}（${scores[others[0]]}分）。健康度一共${score}分。`
    : `健康度${score}分，${summary}。${low}，其余${others.map(name => `${sides[name]}${scores[name]}`).join('、')}。`
}

export const tellRank = ({ store, shop }: Question) =>
  `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。`

export function tellViews({ shop, said: { about } }: Question): string {
  const told = /关注|粉丝/.test(about) ? `有${shop.followCount}人关注本店。` : /收藏|赞/.test(about) ? `有${shop.likeCount}人给本店点赞。` : `店铺页面一共被看过${shop.viewCount}次。`
  return `${told}这里只有总数，没有每天的${/谁/.test(about) ? '，也没有名单' : ''}。`
}

/** Whatever may have made the phone ring. */
export function tellNew(asked: Question): string {
  const unread = unreadMessages(asked.store, 'shop', asked.shop.id)
  return `${tellFigures(asked.instead('最近一个预订')).text}${tellFigures(asked.instead('最近一笔收款')).text}${unread ? `有${unread}条客户消息没看，点“客户消息”。` : '客户消息都看过了。'}`
}

export const summarize = (asked: Question) => ['收了多少', '哪天收得最多', '哪款卖得最好', '新会员有几个'].map(one => tellFigures(asked.instead(`${asked.said.days[0]?.name ?? '近30天'}${one}`)).text).join('')

export const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

/** What the app wrote by itself, and what came of it. */
export function tellCruise(asked: Question): string {
  const { store, shop: { id: shopId } } = asked
  const { name, from, to } = daysMeant(asked, '近30天')
  const sent = store.count(aiLetters, [{ shopId, result: 'sent' }, byCruise, during(aiLetters.at, { name, from, to })])
  const { used, revenue } = effectsOf(store, shopId, startOf(from), byCruise)
  return sent ? `${name}自动巡航发出${sent}封站内信，带回${used}次用券，收款${money(revenue)}。` : `${name}自动巡航没有发过站内信。`
}
