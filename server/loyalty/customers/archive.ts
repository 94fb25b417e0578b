/** One member's whole standing with a shop, and what they buy: at this shop for its merchant, anywhere in the town for themselves. */
import { sql } from 'drizzle-orm'
import type { MemberId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { shops } from '../../catalog/shops/tables'
import { flat } from '../../core/area'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { clockOf, DAY, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { footprints } from '../../sales/footprints/tables'
import { type Bought, boughtBy } from '../../sales/purchases/list'
import { visits } from '../../sales/purchases/tables'
import { tagsOf } from '../member-tags/tags'
import { membership } from '../members/membership'
import { partOfDay, usualCategories, usualHour } from './habits'
import { visitsOf } from './record'
import { daysInStage, scoresOf, segmentOf, stageOf, usualSpending } from './standing'

const recencyWords = ['', '半年前', '三个月前', '两个月内', '一个月内', '近期来过']
const words = ['', '很少', '偏少', '一般', '较高', '很高']

export function showStanding(call: MerchantCall<{ member_id?: MemberId | string }>) {
  const { store, ownShop: { id: shopId } } = call
  const memberId = call.number('member_id')
  const row = membership(store, shopId, memberId) ?? refuse('会员不存在')
  const member = store.find(members, memberId)
  const usual = usualSpending(store, shopId)
  const { recency, frequency, money } = scoresOf(row, usual)
  const bought = store.db.all<Bought>(sql`${boughtBy(row.memberId, shopId)} order by at desc`)
  const came = store.all(visits, { shopId, memberId: row.memberId }).flatMap(({ gotAt }) => gotAt ?? [])
  return {
    member: {
      nickname: row.name ?? member?.nickname, avatar: member?.avatar, join_time: row.joinedAt,
      total_consume: inYuan(row.spent), order_count: row.purchases, visit_count: visitsOf(store, row),
    },
    lifecycle: { stage: stageOf(row), daysInStage: daysInStage(row, bought.map(({ at }) => at), came) },
    rfm: {
      rScore: recency, fScore: frequency, mScore: money, rLabel: recencyWords[recency], fLabel: words[frequency], mLabel: words[money],
      label: segmentOf({ recency, frequency, money }),
    },
    preferredTimeSlot: partOfDay(usualHour(store, shopId, row.memberId)), preferredCategories: usualCategories(store, shopId, row.memberId),
    tags: tagsOf(store, row, usual).map(({ name, byRule }) => ({ name, type: byRule ? 'system' : 'custom' })),
    consume_logs: bought.slice(0, 10).map(({ id, at, title, amount }) => ({ id, created_at: at, order_type_name: title, amount: inYuan(amount) })),
  }
}

const levels: [from: number, level: string][] = [[1000000, 'diamond'], [500000, 'platinum'], [200000, 'gold'], [50000, 'silver'], [0, 'normal']]

/** Members accept that a shop learns what they do there, and that no other shop does. */
export function showArchive(call: Call<{ member_id?: MemberId | string }>) {
  const { store, caller } = call
  const memberId = call.number('member_id')
  const shopId = caller?.kind === 'merchant' ? call.ownShop.id : undefined
  if (shopId ? !membership(store, shopId, memberId) : memberId !== call.member.id) refuse('没有权限查看该会员')
  const { id, avatar, nickname } = store.find(members, memberId) ?? refuse('会员不存在')
  const bought = store.db.all<Bought>(sql`${boughtBy(id, shopId)} order by at desc`)
  const been = store.all(footprints, { memberId, ...shopId && { shopId } }, { order: ['-visits', '-spent'] })
  const spent = bought.reduce((sum, { amount }) => sum + amount, 0)
  const days = [...new Set(bought.map(({ at }) => dayOf(at)))]
  const hours = bought.map(({ at }) => Number(clockOf(at).slice(0, 2)))
  const usual = hours.toSorted((a, b) => a - b)[Math.floor(hours.length / 2)]
  const favourite = store.find(shops, been[0]?.shopId)
  return flat({ data: {
    identity: {
      avatar, nickname, member_id: memberId, level: levels.find(([from]) => spent >= from)![1], total_consume: inYuan(spent), total_orders: bought.length,
      merchant_count: shopId ? undefined : new Set(bought.map(({ shopId }) => shopId)).size, visit_days: days.length,
    },
    consume_timeline: bought.filter(({ at }) => Date.parse(at) > Date.now() - 30 * DAY)
      .map(({ at, amount, shopId, title }) => ({
        type: 'consume', date: at, amount: inYuan(amount), merchant_name: store.find(shops, shopId)?.name ?? '', items_summary: title,
      })),
    frequent_merchants: shopId ? [] : been.filter(({ visits }) => visits).slice(0, 5).map(({ shopId, visits, spent }, index) => {
      const shop = store.find(shops, shopId)
      return { id: shopId, rank: index + 1, name: shop?.name ?? '', category: shop?.categoryName ?? '', visit_count: visits, total_amount: inYuan(spent) }
    }),
    ...bought.length && { preferences: {
      favorite_category: shopId ? usualCategories(store, shopId, id)[0] : favourite?.categoryName, favorite_time_slot: usual < 11 ? '上午' : usual < 14 ? '中午' : usual < 18 ? '下午' : '晚上',
      avg_consume_interval: days.length > 1 ? Math.max(1, Math.round((Date.parse(days[0]) - Date.parse(days.at(-1)!)) / DAY / (days.length - 1))) : undefined,
      price_preference: `人均${Math.round(inYuan(spent) / bought.length)}元`,
    } },
  } })
}
