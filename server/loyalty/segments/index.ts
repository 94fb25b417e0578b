/** A shop's customers in eight parts, by when, how often and for how much they buy. These calls answer 0 for success. */
import type { ShopId } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { inYuan } from '../../billing/money/amounts'
import { area, flat, get, post } from '../../core/area'
import { type Call, type MerchantCall, Refusal, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { averageSale, shopFigures } from '../../sales/figures'
import { countScores, isValued, type Segment, segmentOf, segments, shareOf, stagesOf, usualSpending } from '../customers/standing'
import { shopMembers } from '../members/tables'
import { movesOf } from './moves'

declare module '../../core/calls' { interface Areas { segment: typeof segmentAnswers } }
export const segmentAnswers = area({
  rfmDashboard: get(call => asZero(call, showDashboard)),
  rfmInsight: get(call => asZero(call, ({ store, ownShop }: MerchantCall) => ({ insights: insightsFor(segmentsOf(store, ownShop.id)) }))),
  rfmInsightRefresh: post(call => asZero(call, ({ store, ownShop }: MerchantCall) => { useAi(store, ownShop.id, 'strategy', '客户分析') })),
})

/** A refusal needs another number than the usual 0, or it would read as done. */
function asZero<Data>(call: Call, answer: (call: MerchantCall) => Data) {
  try {
    return flat({ status: 0, data: answer(call) })
  } catch (cause) {
    if (cause instanceof Refusal) refuse(cause.message, cause.code, { ...cause.fields, status: 1 })
    throw cause
  }
}

const SHOWN = 10

/** How many members each segment has, and who has moved lately. */
function segmentsOf(store: Store, shopId: ShopId) {
  const usual = usualSpending(store, shopId)
  const scores = countScores(store, shopId, usual)
  const moves = movesOf(store, shopId, usual)
  const counts = segments.map(label => ({
    label,
    count: scores.reduce((all, { count, ...scores }) => all + (segmentOf(scores) === label ? count : 0), 0),
    trend: moves.filter(({ segment }) => segment === label).length - moves.filter(({ before }) => before === label).length,
  }))
  return { usual, moves, counts }
}

function showDashboard({ store, ownShop: { id: shopId } }: MerchantCall) {
  const { usual, moves, counts } = segmentsOf(store, shopId)
  const { total, active } = stagesOf(store, shopId)
  const today = dayOf()
  return {
    segments: counts,
    metrics: {
      totalMembers: total, vipRate: shareOf(store.count(shopMembers, [{ shopId, leftAt: null }, isValued(usual)]), total), activeRate: shareOf(active, total),
      avgConsume: inYuan(averageSale(shopFigures(store, shopId, dayAfter(today, -6), today, { withVisits: false }))),
    },
    recentChanges: moves.slice(0, SHOWN).map(({ member: { id, name, memberId }, before, segment, daysAgo }) => {
      const { avatar, nickname } = store.find(members, memberId)!
      return { id, avatar, name: name ?? nickname, oldSegment: before, newSegment: segment, time: daysAgo ? `${daysAgo}天前` : '今天' }
    }),
  }
}

const rules: [segment: Segment, title: string, desc: (count: number) => string, action: string][] = [
  ['重要挽留', '重要客户正在离开', count => `${count}位消费高的客户很久没来，一张有期限的券最有效。`, '发送优惠券'],
  ['重要保持', '老客户该联系了', count => `${count}位常客近来少见，先把他们请回来。`, '发送优惠券'],
  ['重要发展', '让大客户来得更勤', count => `${count}位客户消费高但次数少，可以用组合带动。`, '推出组合套餐'],
  ['一般发展', '新面孔值得培养', count => `${count}位客户刚来不久，第二次消费最关键。`, '引导转化'],
]

const insightsFor = ({ counts }: ReturnType<typeof segmentsOf>) => rules.flatMap(([segment, title, desc, action]) => {
  const { count } = counts.find(({ label }) => label === segment)!
  return count ? [{ title, desc: `${desc(count)}（由消费记录按规则得出）`, action }] : []
})
