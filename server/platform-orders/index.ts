import { randomInt } from 'node:crypto'
import { area, get } from '../area'
import type { MerchantCall, Paging } from '../call'
import { choiceOf } from '../choices'
import { inYuan } from '../money/amounts'
import type { NewRow, Store } from '../store'
import { dayOf } from '../town-time'
import { type PlatformOrder, platformOrders } from './tables'

declare module '../calls' { interface Areas { platformOrder: typeof platformOrderAnswers } }
export const platformOrderAnswers = area({
  valueAddedPaymentList: get(listOrders),
})

/** Notes what a shop buys; whoever sells it settles it. */
export function openPlatformOrder(store: Store, order: Omit<NewRow<typeof platformOrders>, 'number'>): PlatformOrder {
  const number = `V${dayOf(order.createdAt).replaceAll('-', '')}${randomInt(1e7, 1e8)}`
  return store.addOnce(platformOrders, { ...order, number }) ?? openPlatformOrder(store, order)
}

/** What became of it. */
export function settlePlatformOrder(store: Store, id: number, state: PlatformOrder['state'], paidAt?: string) {
  store.change(platformOrders, id, { state, ...paidAt && { paidAt } })
}

/** "closed" stands for every way in which an order came to nothing. */
const statesOf: Record<string, PlatformOrder['state'][]> = { success: ['success'], pending: ['pending'], closed: ['closed', 'cancelled', 'fail', 'refunded'] }

function listOrders(call: MerchantCall<{ status?: string } & Paging>) {
  const state = choiceOf(statesOf, call.text('status'))
  return call.pageOf(platformOrders, { shopId: call.ownShop.id, ...state && { state } }, '-id', order => ({
    id: order.id,
    order_no: order.number,
    order_type_label: order.kind,
    status: order.state,
    service_name: order.name,
    quantity: order.quantity,
    channel: order.channel === 'balance' ? '广告余额' : order.channel,
    created_at: order.createdAt,
    paid_at: order.paidAt ?? '',
    amount: inYuan(order.amount).toFixed(2),
    final_amount: inYuan(order.amount).toFixed(2),
  }))
}
