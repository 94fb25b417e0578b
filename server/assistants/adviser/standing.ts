/** How the shop stands as a whole: its health, its place among others, its page, and what just came in. */
import { isNotNull } from 'drizzle-orm'
import { shopsThatSend } from '../../back-office/reports/ranking'
import { shops } from '../../catalog/shops/tables'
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

/** Who sends the others most customers, by what these paid there. */
function tellSent({ store, shop }: Question): string {
  const all = shopsThatSend(store)
  const place = all.findIndex(({ id }) => id === shop.id)
  if (place < 0) return '贡献排行里还没有你的店：员工把客人介绍到别家，成交了才上榜。'
  const { people, amount } = all[place]
  return `贡献排行你排第${place + 1}，一共${all.length}家：介绍到别家${people}位客人，成交${money(amount)}。${place ? `排第一的是${store.find(shops, all[0].id)?.name ?? '别家'}。` : ''}`
}

export const tellRank = (asked: Question) => /贡献|报单|介绍/.test(asked.words) ? tellSent(asked) : tellPlace(asked)

const tellPlace = ({ store, shop }: Question) =>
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
  const { used, coupons, revenue } = effectsOf(store, shopId, startOf(from), byCruise)
  const readers = new Set(store.all(aiLetters, [{ shopId, result: 'sent' }, byCruise, isNotNull(aiLetters.couponId), during(aiLetters.at, { name, from, to })]).map(({ memberId }) => memberId))
  const given = coupons ? `其中${coupons}封附了券，发给${readers.size}位客人，用掉${used}张，收款${money(revenue)}` : '没有附券'
  return sent ? `${name}自动巡航发出${sent}封站内信，${given}。` : `${name}自动巡航没有发过站内信。`
}
