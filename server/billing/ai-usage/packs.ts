/** More uses for a shop: they come with the payment, not with the order. */
import { aiQuotas } from '../../../src/shared/ai-quotas'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { CLOSED, shops } from '../../catalog/shops/tables'
import { type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { inFen } from '../money/amounts'
import { moveMoney, operator, outside } from '../money/ledger'
import { openOperatorOrder, settleOperatorOrder } from '../operator-orders'
import { operatorOrders } from '../operator-orders/tables'
import { askForPayment, onPaid, type Payer } from '../wechat-pay'
import { PACK, type QuotaKey, quotaKeys } from './scenes'

export const packages = quotaKeys.map((key, index) =>
  ({ id: index + 1, quota_key: key, name: `${aiQuotas[key].name}加量包`, count: PACK, price: aiQuotas[key].packPrice }))

export function orderPack(store: Store, shopId: ShopId, item: QuotaKey, createdAt = new Date().toISOString()) {
  const { name, packPrice } = aiQuotas[item]
  return openOperatorOrder(store, { shopId, kind: 'AI额度', name: `${name} ${PACK}次`, item, quantity: 1, amount: inFen(packPrice), createdAt })
}

export function buyPack(call: MerchantCall<{ package_id?: Id } & Payer>) {
  const { quota_key } = packages.find(({ id }) => id === call.number('package_id')) ?? refuse('加量包不存在')
  const { id: shopId, closed } = call.ownShop
  if (closed) refuse(CLOSED)
  const { id, number, amount } = orderPack(call.store, shopId, quota_key)
  return { order_no: number, pay_params: askForPayment(call, 'ai-pack', id, amount) }
}

export function grantPack(store: Store, orderId: number, at = new Date().toISOString()) {
  const { shopId, name, amount } = store.find(operatorOrders, orderId)!
  if (store.find(shops, shopId)?.closed) refuse(CLOSED)
  settleOperatorOrder(store, orderId, 'success', at)
  moveMoney(store, { from: outside, to: operator, amount, reason: 'operator-order', note: name, referenceId: orderId, at })
}

onPaid(
  'ai-pack',
  ({ store }, { referenceId }) => grantPack(store, referenceId),
  ({ store }, { referenceId }) => settleOperatorOrder(store, referenceId, 'fail'),
)
