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

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

/** The weakest side first. */
export function tellHealth({ store, shop }: Question): string {
  const { score, summary, dimensions: scores } = healthOf(store, shop.id)
  const told = dimensions.toSorted((a, b) => scores[a] - scores[b]).map(name => `${sides[name]}${scores[name]}`).join('、')
  return score ? `健康度${score}分，${summary}。从最弱的说起：${told}。` : `${summary}。`
}

/** This shop's figures are no answer to what another one earns. */
export function tellRank({ store, shop }: Question): string {
  const lastMonth = new Date(Date.now() - 30 * DAY).toISOString()
  return `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth)}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth)}%。`
}

export const tellViews = ({ shop }: Question): string =>
  `店铺页面一共被看过${shop.viewCount}次，有${shop.followCount}人关注，${shop.likeCount}人点赞。这里只有总数，没有每天的，也没有名单。`

/** Whatever may have made the phone ring. */
export function tellNew(asked: Question): string {
  const unread = unreadMessages(asked.store, 'shop', asked.shop.id)
  return `${tellFigures(asked.instead('最近一个预订')).text}${tellFigures(asked.instead('最近一笔收款')).text}${unread ? `有${unread}条客户消息没看，点“客户消息”。` : '客户消息都看过了。'}`
}

export const summarize = (asked: Question) => ['收了多少', '哪天收得最多', '哪款卖得最好', '新会员有几个'].map(one => tellFigures(asked.instead(`${asked.said.days[0]?.name ?? '近30天'}${one}`)).text).join('')

/** What the app wrote by itself, and what came of it. */
export function tellCruise(asked: Question): string {
  const { store, shop: { id: shopId } } = asked
  const { name, from, to } = daysMeant(asked, '近30天')
  const sent = store.count(aiLetters, [{ shopId, result: 'sent' }, byCruise, during(aiLetters.at, { name, from, to })])
  const { used, revenue } = effectsOf(store, shopId, startOf(from), byCruise)
  return `${name}自动巡航发出${sent}封站内信，附的券用掉${used}张，收款${money(revenue)}。`
}

/** What the shop's customers ask, its own pages answer. */
export const tellClients = ({ shop, said: { about } }: Question): string => /[开关]门|营业|几点/.test(about) && shop.hours
  ? `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  : '照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
