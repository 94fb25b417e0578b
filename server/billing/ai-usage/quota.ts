/** What a shop may still let the AI do: its plan's uses of this month first, then those of the packs that it bought. */
import { gte } from 'drizzle-orm'
import { aiQuotas } from '../../../src/shared/ai-quotas'
import type { ShopId } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { operatorOrders } from '../operator-orders/tables'
import { monthly, PACK, type QuotaKey, type Scene, scenes } from './scenes'
import { type AiUse, aiUses } from './tables'

export const monthBegan = (time?: string) => startOf(monthOf(dayOf(time)))

export function quotaOf(store: Store, shopId: ShopId, quota: QuotaKey, time?: string) {
  const thisMonth = gte(aiUses.at, monthBegan(time))
  const ofPlan = store.count(aiUses, [{ shopId, quota, fromPack: false }, thisMonth])
  const ofPacks = store.count(aiUses, [{ shopId, quota, fromPack: true }, thisMonth])
  const packs = store.all(operatorOrders, { shopId, item: quota, state: 'success' }).reduce((sum, { quantity }) => sum + quantity, 0)
  const packsLeft = packs * PACK - store.count(aiUses, { shopId, quota, fromPack: true })
  const planLeft = Math.max(0, monthly[quota] - ofPlan)
  const [used, remaining] = [ofPlan + ofPacks, planLeft + packsLeft]
  return { total: used + remaining, remaining, used, planLeft }
}

const spentText = (quota: QuotaKey) => `${aiQuotas[quota].name}额度已用完，请到AI消费中心补充`

/** Why the AI can't do it any more this month, if it can't. */
export function whySpent(store: Store, shopId: ShopId, scene: Scene): string | undefined {
  const [quota] = scenes[scene]
  return quotaOf(store, shopId, quota).remaining ? undefined : spentText(quota)
}

/**
 * Takes one use and writes it into the shop's log: whatever the AI does for a merchant begins here.
 *
 *     useAi(call.store, shop.id, 'menu', `识别出${dishes.length}道菜品`)
 */
export function useAi(store: Store, shopId: ShopId, scene: Scene, summary = '', at = new Date().toISOString()): AiUse {
  const [quota] = scenes[scene]
  const { remaining, planLeft } = quotaOf(store, shopId, quota, at)
  if (!remaining) refuse(spentText(quota))
  return store.add(aiUses, { shopId, scene, quota, summary, fromPack: !planLeft, at })
}

/** The same for many at once, such as the notices to a shop's members. */
export function useAiOften(store: Store, shopId: ShopId, scene: Scene, summary: string, times: number) {
  const [quota] = scenes[scene]
  const { remaining, planLeft } = quotaOf(store, shopId, quota)
  if (remaining < times) refuse(spentText(quota))
  store.addAll(aiUses, { shopId, scene, quota, summary, at: new Date().toISOString() }, Array.from({ length: times }, (_, use) => ({ fromPack: use >= planLeft })))
}
