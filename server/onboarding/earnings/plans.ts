/** The yearly plans that shops have with the operator. */
import { gte } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { openOperatorOrder, settleOperatorOrder } from '../../billing/operator-orders'
import { type OperatorOrder, operatorOrders } from '../../billing/operator-orders/tables'
import { refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { shareProfit, takeBackProfit } from './share'

const ITEM = 'plan'
export const YEAR = 365 * DAY

/** In fen. */
export const plans: Record<string, number> = { 基础版: 29900, 专业版: 59900, 旗舰版: 129900 }

export function sellPlan(store: Store, shopId: ShopId, name: string, at = new Date().toISOString()) {
  const amount = choiceOf(plans, name) ?? refuse(`${name ? `没有“${name}”这个套餐。` : ''}请写一个套餐：${Object.keys(plans).join('、')}。`)
  const { id } = openOperatorOrder(store, { shopId, kind: '套餐订阅', name, item: ITEM, quantity: 1, amount, state: 'success', createdAt: at, paidAt: at })
  shareProfit(store, { kind: 'subscription', shopId, referenceId: id, amount, at })
}

/** The newest one that it still has. */
export function refundPlan(store: Store, shopId: ShopId): OperatorOrder & { wasShared: boolean } {
  const order = store.first(operatorOrders, { shopId, item: ITEM, state: 'success' }, '-id') ?? refuse('这家店没有套餐。')
  settleOperatorOrder(store, order.id, 'refunded')
  return { ...order, wasShared: takeBackProfit(store, 'subscription', order.id) }
}

/** The one whose year isn't over. */
export const runningPlan = (store: Store, shopId: ShopId) =>
  store.first(operatorOrders, [{ shopId, item: ITEM, state: 'success' }, gte(operatorOrders.createdAt, new Date(Date.now() - YEAR).toISOString())], '-id')

/** In the order in which they were noted; what was taken back is below zero. */
export const plansNoted = (store: Store, shopId: ShopId) => store.all(operatorOrders, { shopId, item: ITEM })
  .flatMap(({ amount, createdAt, refundedAt }) => [{ amount, at: createdAt }, ...refundedAt ? [{ amount: -amount, at: refundedAt }] : []])
  .sort((one, other) => one.at.localeCompare(other.at))
