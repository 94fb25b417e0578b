import { randomInt } from 'node:crypto'
import { fenToYuan } from '../../../src/shared/format'
import { area, get } from '../../core/area'
import type { MerchantCall, Paging } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { NewRow, Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { type OperatorOrder, operatorOrders } from './tables'

declare module '../../core/calls' { interface Areas { operatorOrder: typeof operatorOrderAnswers } }
export const operatorOrderAnswers = area({
  valueAddedPaymentList: get(listOrders),
})

/** Notes what a shop buys; whoever sells it settles it. */
export function openOperatorOrder(store: Store, order: Omit<NewRow<typeof operatorOrders>, 'number'>): OperatorOrder {
  const number = `V${dayOf(order.createdAt).replaceAll('-', '')}${randomInt(1e7, 1e8)}`
  return store.addOnce(operatorOrders, { ...order, number }) ?? openOperatorOrder(store, order)
}

/** What became of it. */
export function settleOperatorOrder(store: Store, id: number, state: OperatorOrder['state'], paidAt?: string) {
  store.change(operatorOrders, id, { state, ...paidAt && { paidAt }, ...state === 'refunded' && { refundedAt: new Date().toISOString() } })
}

/** "closed" stands for every way in which an order came to nothing. */
const statesOf: Record<string, OperatorOrder['state'][]> = { success: ['success'], pending: ['pending'], closed: ['closed', 'cancelled', 'fail', 'refunded'] }

function listOrders(call: MerchantCall<{ status?: string } & Paging>) {
  const state = choiceOf(statesOf, call.text('status'))
  return call.pageOf(operatorOrders, { shopId: call.ownShop.id, ...state && { state } }, ['-createdAt', '-id'], order => ({
    id: order.id,
    order_no: order.number,
    order_type_label: order.kind,
    status: order.state,
    service_name: order.name,
    quantity: order.quantity,
    channel: order.channel === 'balance' ? '广告余额' : order.channel,
    created_at: order.createdAt,
    paid_at: order.paidAt ?? '',
    amount: fenToYuan(order.amount),
    final_amount: fenToYuan(order.amount),
  }))
}
