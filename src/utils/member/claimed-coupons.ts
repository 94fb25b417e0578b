/** Remembers on the phone which coupons and red packets were claimed, so that none is offered twice. */
import { emit } from '@/platform/events'
import { logger } from '@/utils/log'
import { ownMemory } from './own-memory'

interface ClaimedCoupons { couponIds: string[]; updatedAt: number }
type CouponId = string | number | null | undefined

/** Goes out with the coupon's id as a text, so that a page stops offering it. */
export const COUPON_CLAIMED = 'coupon-claimed'

/**
 * The list runs from oldest to newest, so `slice(-MOST)` drops the oldest: of 201 claims the first
 * one goes.
 */
const MOST = 200
const log = logger('utils/claimed-coupon-manager')

/**
 * The account's own ids come before the guest's: ["11", "12"] and ["14"] give ["11", "12", "14"].
 * An id that both have keeps its first place.
 */
const memory = ownMemory<ClaimedCoupons | string>('claimed_coupon_ids', (own, guests) => {
  const all = [own, guests].map(recordOf)
  return { couponIds: [...new Set(all.flatMap(({ couponIds }) => couponIds))].slice(-MOST), updatedAt: Math.max(...all.map(({ updatedAt }) => updatedAt)) }
})

/**
 * Takes the record as an object, as JSON text or absent; without a list of ids it counts as empty.
 * Text that isn't JSON throws, which both exported functions catch.
 */
function recordOf(stored?: ClaimedCoupons | string): ClaimedCoupons {
  const record: Partial<ClaimedCoupons> | undefined = typeof stored === 'string' && stored ? JSON.parse(stored) : stored || undefined
  if (!Array.isArray(record?.couponIds)) return { couponIds: [], updatedAt: 0 }
  return { couponIds: record.couponIds.map(String), updatedAt: record.updatedAt ?? 0 }
}

export function isCouponClaimed(id: CouponId): boolean {
  if (!id) return false
  try {
    return recordOf(memory.read()).couponIds.includes(String(id))
  } catch (error) {
    log.warn('[claimed-coupon-manager] 读取已领列表失败:', (error as Error).message)
    return false
  }
}

export function markCouponClaimed(id: CouponId) {
  if (!id) return
  try {
    const { couponIds } = recordOf(memory.read())
    // A known id keeps its place in the list, and no second event goes out.
    if (couponIds.includes(String(id))) return
    const kept = [...couponIds, String(id)].slice(-MOST)
    // The read above has settled whose memory lies under the key; `write` doesn't look.
    memory.write({ couponIds: kept, updatedAt: Date.now() })
    emit(COUPON_CLAIMED, String(id))
    log.log('[claimed-coupon-manager] 记录已领取: coupon_id=', id, ', 总计', kept.length, '条')
  } catch (error) {
    log.warn('[claimed-coupon-manager] 写入已领列表失败:', (error as Error).message)
  }
}
