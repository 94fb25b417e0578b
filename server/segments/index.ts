/** A shop's customers in eight parts, by when, how often and for how much they buy. These calls answer 0 for success. */
import type { ShopId } from '../../src/types/numbers'
import { members } from '../accounts/tables'
import { useAi } from '../ai-usage'
import { area, flat, get, post } from '../area'
import { type Call, refuse } from '../call'
import { usualSpending } from '../customers/record'
import { scoresOf, type Segment, segmentOf, segments } from '../customers/standing'
import { isAsleep, membersOf } from '../members/membership'
import { inYuan } from '../money/amounts'
import type { Store } from '../store'
import { DAY } from '../town-time'
import { segmentMarks } from './tables'

declare module '../calls' { interface Areas { segment: typeof segmentAnswers } }
export const segmentAnswers = area({
  rfmDashboard: get(call => asZero(call, showDashboard)),
  rfmInsight: get(call => asZero(call, ({ store, ownShop }) => ({ insights: insightsFor(countsOf(store, ownShop.id)) }))),
  rfmInsightRefresh: post(call => asZero(call, ({ store, ownShop }) => { useAi(store, ownShop.id, 'strategy', '客户分析') })),
})

/** A refusal needs another number than the usual 0, or it would read as done. */
function asZero<Data>(call: Call, answer: (call: Call) => Data) {
  try {
    return flat({ status: 0, data: answer(call) })
  } catch (cause) {
    if (cause instanceof Error && 'code' in cause) refuse(cause.message, cause.code as number, { status: 1 })
    throw cause
  }
}

const MOVED = 7 * DAY
const SHOWN = 10

/** Notes who has moved since somebody looked last. */
function mark(store: Store, shopId: ShopId) {
  const usual = usualSpending(store, shopId)
  const people = membersOf(store, shopId)
  const known = new Map(store.all(segmentMarks, { shopId }).map(row => [row.memberId, row]))
  const seen = people.map(member => ({ shopId, memberId: member.memberId, segment: segmentOf(scoresOf(member, usual)) }))
  store.addAll(segmentMarks, seen.filter(({ memberId }) => !known.has(memberId)))
  for (const { memberId, segment } of seen) {
    const before = known.get(memberId)
    if (before && before.segment !== segment) store.change(segmentMarks, before.id, { segment, before: before.segment, at: new Date().toISOString() })
  }
  return people
}

function countsOf(store: Store, shopId: ShopId) {
  const people = mark(store, shopId)
  const here = new Set(people.map(({ memberId }) => memberId))
  const marks = store.all(segmentMarks, { shopId }, { order: '-at' }).filter(({ memberId }) => here.has(memberId))
  const moved = marks.filter(({ before, at }) => before && Date.parse(at) > Date.now() - MOVED)
  const count = (segment: Segment, key: 'segment' | 'before' = 'segment', rows = marks) => rows.filter(row => row[key] === segment).length
  return { people, moved, counts: segments.map(label => ({ label, count: count(label), trend: count(label, 'segment', moved) - count(label, 'before', moved) })) }
}
type Counts = ReturnType<typeof countsOf>

function showDashboard({ store, ownShop: { id: shopId } }: Call) {
  const { people, moved, counts } = countsOf(store, shopId)
  const percent = (part: number) => people.length ? Math.round(part / people.length * 100) : 0
  const purchases = people.reduce((sum, member) => sum + member.purchases, 0)
  const byId = new Map(people.map(member => [member.memberId, member]))
  return {
    segments: counts,
    metrics: {
      totalMembers: people.length, vipRate: percent(counts[0].count), activeRate: percent(people.filter(member => !isAsleep(member)).length),
      avgConsume: purchases ? inYuan(Math.round(people.reduce((sum, { spent }) => sum + spent, 0) / purchases)) : 0,
    },
    recentChanges: moved.slice(0, SHOWN).map(({ id, memberId, before, segment, at }) => {
      const { avatar, nickname } = store.find(members, memberId)!
      return { id, avatar, name: byId.get(memberId)?.name ?? nickname, oldSegment: before, newSegment: segment, time: ago(at) }
    }),
  }
}

const ago = (at: string) => {
  const days = Math.floor((Date.now() - Date.parse(at)) / DAY)
  return days ? `${days}天前` : '今天'
}

const rules: [segment: Segment, title: string, desc: (count: number) => string, action: string][] = [
  ['重要挽留', '重要客户正在离开', count => `${count}位消费高的客户很久没来，一张有期限的券最有效。`, '发送优惠券'],
  ['重要保持', '老客户该联系了', count => `${count}位常客近来少见，先把他们请回来。`, '发送优惠券'],
  ['重要发展', '让大客户来得更勤', count => `${count}位客户消费高但次数少，可以用组合带动。`, '推出组合套餐'],
  ['一般发展', '新面孔值得培养', count => `${count}位客户刚来不久，第二次消费最关键。`, '引导转化'],
]

const insightsFor = ({ counts }: Counts) => rules.flatMap(([segment, title, desc, action]) => {
  const { count } = counts.find(({ label }) => label === segment)!
  return count ? [{ title, desc: `${desc(count)}（由消费记录按规则得出）`, action }] : []
})
