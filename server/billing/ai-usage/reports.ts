/** The log's sums: this month by scene and by service, the last days, and one day call by call. */
import { and, gte, lt, sql } from 'drizzle-orm'
import { aiScenes } from '../../../src/shared/ai-quotas'
import type { ShopId } from '../../../src/types/numbers'
import type { MerchantCall, Paging } from '../../core/call'
import type { Store } from '../../core/store'
import { clockOf, DAY, dayAfter, dayOf, startOf } from '../../core/town-time'
import { monthBegan, quotaOf } from './quota'
import { quotaKeys, type Scene, scenes } from './scenes'
import { aiUses } from './tables'

const MOST_DAYS = 90

const during = (from: string, to: string) => and(gte(aiUses.at, from), lt(aiUses.at, to))!

/** How often each scene was called this month. */
function callsByScene(store: Store, shopId: ShopId) {
  const rows = store.db.all<{ scene: Scene; calls: number }>(
    sql`select ${aiUses.scene} as scene, count(*) as calls from ${aiUses} where ${aiUses.shopId} = ${shopId} and ${aiUses.at} >= ${monthBegan()} group by scene order by calls desc`)
  return rows.map(row => ({ ...row, quota: scenes[row.scene][0], service: scenes[row.scene][1] }))
}

export function showScenes({ store, ownShop }: MerchantCall) {
  const used = callsByScene(store, ownShop.id)
  return { quotas: quotaKeys.map(quotaKey => ({
    quotaKey,
    scenes: used.filter(({ quota }) => quota === quotaKey).map(({ scene, calls }) => ({ sceneKey: scene, sceneName: aiScenes[scene], callCount: calls })),
  })) }
}

export function showServices({ store, ownShop }: MerchantCall) {
  const calls = new Map<string, number>()
  for (const used of callsByScene(store, ownShop.id)) calls.set(used.service, (calls.get(used.service) ?? 0) + used.calls)
  const total = [...calls.values()].reduce((sum, count) => sum + count, 0)
  const list = [...calls].map(([service, count]) => ({ service, calls: count, percent: Math.round(count / total * 100) }))
  return { list: list.sort((a, b) => b.calls - a.calls) }
}

/** Two pages read it, each under names of its own. */
export function showTrend(call: MerchantCall<{ days?: number }>) {
  const { store, ownShop: { id: shopId } } = call
  const length = call.count('天数', 1, MOST_DAYS, 'days') ?? 7
  const days = Array.from({ length }, (_, index) => dayAfter(dayOf(), index - length + 1))
  const list = days.map(day => ({
    label: day.slice(5), short_date: day.slice(5), date: day, calls: store.count(aiUses, [{ shopId }, during(startOf(day), startOf(dayAfter(day, 1)))]),
  }))
  return { items: list, list }
}

/** This month, and how it compares with the last one up to the same moment. */
export function showOverview({ store, ownShop: { id: shopId } }: MerchantCall) {
  const began = monthBegan()
  const lastBegan = monthBegan(new Date(Date.parse(began) - DAY).toISOString())
  const sameMoment = new Date(Math.min(Date.parse(began), Date.parse(lastBegan) + Date.now() - Date.parse(began))).toISOString()
  const total_calls = store.count(aiUses, [{ shopId }, gte(aiUses.at, began)])
  const before = store.count(aiUses, [{ shopId }, during(lastBegan, sameMoment)])
  const all = quotaKeys.map(key => quotaOf(store, shopId, key))
  return {
    total_calls,
    calls_change: before ? Math.round((total_calls - before) / before * 100) : 0,
    quota_total: all.reduce((sum, { total }) => sum + total, 0),
    quota_used: all.reduce((sum, { used }) => sum + used, 0),
  }
}

export function showDay(call: MerchantCall<{ date?: string } & Paging>) {
  const day = call.day('date') ?? dayOf()
  return call.pageOf(aiUses, [{ shopId: call.ownShop.id }, during(startOf(day), startOf(dayAfter(day, 1)))], ['-at', '-id'], ({ scene, at }) =>
    ({ time: clockOf(at), status: 1, service: scenes[scene][1] }))
}
