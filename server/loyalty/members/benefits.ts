/** What a shop gives to whoever joins it now: pages promise nothing else. */
import { couponTermsText, couponWorth } from '../../../src/shared/coupon'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { cruiseRules, cruises } from '../../assistants/autopilot/tables'
import { whySpent } from '../../billing/ai-usage/quota'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { isClosed } from '../../catalog/shops/closed'
import type { Store } from '../../core/store'
import { couponValue, whyOver } from '../../promotion/coupons/record'
import { coupons } from '../../promotion/coupons/tables'
import { welcomeOffer } from '../../promotion/newcomers'
import { welcomes } from '../../promotion/newcomers/tables'
import { packetFor } from './joining'
import { membership } from './membership'

interface Benefit { kind: 'redpacket' | 'coupon' | 'birthday'; icon: string; name: string; description: string }

export function benefitsOf(store: Store, shopId: ShopId, memberId?: MemberId): Benefit[] {
  if (isClosed(store, shopId)) return []
  const packet = store.has(welcomes, { shopId, shown: true }) ? packetFor(store, shopId, memberId) : 0
  const [coupon] = couponsFor(store, shopId, memberId).newbie_coupons
  const birthday = birthdayCoupon(store, shopId)
  return [
    ...packet ? [{ kind: 'redpacket' as const, icon: '🧧', name: '入会红包', description: `${yuanWords(packet)}元，入会后直接进余额` }] : [],
    ...coupon ? [{ kind: 'coupon' as const, icon: '🎫', name: '新人优惠券', description: coupon.title }] : [],
    ...birthday ? [{ kind: 'birthday' as const, icon: '🎂', name: '生日礼遇', description: `生日前送${birthday}，在“附近商家”点“已入会”填生日` }] : [],
  ]
}

/** Whoever belongs to the shop already gets none by joining. */
export const couponsFor = (store: Store, shopId: ShopId, memberId?: MemberId): ReturnType<typeof welcomeOffer> =>
  memberId && membership(store, shopId, memberId) ? { newbie_coupons: [] } : welcomeOffer(store, shopId, memberId)

/** "10元券（满30元可用）", where the shop has the app send one, and has uses of it left. */
function birthdayCoupon(store: Store, shopId: ShopId): string | undefined {
  const rule = store.has(cruises, { shopId, enabled: true }) && store.first(cruiseRules, { shopId, kind: 'birthday', enabled: true })
  if (!rule || rule.action?.action_type !== 'send_coupon' || whySpent(store, shopId, 'notice') || whySpent(store, shopId, 'coupon')) return undefined
  const made = store.find(coupons, rule.couponId)
  if (made && whyOver(made)) return undefined
  // Its merchant may have changed it since it was made.
  const { value, before, unit = '' } = couponWorth({ discount_type: made?.kind ?? 3, discount_value: made ? couponValue(made) : Number(rule.action.coupon_amount) })
  return `${value}${before ? '元' : unit}券（${couponTermsText(made ? inYuan(made.minSpend) : Number(rule.action.min_amount))}）`
}
