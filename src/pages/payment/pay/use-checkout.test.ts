import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCheckout } from './use-checkout'

const orders: { status: string }[] = []
const sheet = vi.fn<() => Promise<boolean>>()
vi.mock('@/utils/ui', () => ({ ui: { showToast() {}, showLoading() {}, hideLoading() {} } }))
vi.mock('@/utils/identity/payer', () => ({ askPayer: async () => 'o1', payOrder: () => sheet() }))
vi.mock('@/utils/api', () => ({
  apiGet: async (_: string, { order_id }: { order_id: number }) => ({ status: 1, data: orders[order_id - 1] }),
  apiPost: async () => ({ status: 1, data: { order_id: orders.push({ status: 'pending' }), final_amount: 900 } }),
}))

test('who closed the sheet pays the same order; after a payment the next one is another, though it is over the same sum', async () => {
  const { pay } = effectScope().run(() => useCheckout(() => {}, () => {}))!
  const order = { business_id: '1', sub_mch_id: '', amount: 900, coupon_id: null, cash_deduct: 0, order_ids: [] }
  const goThrough = async () => { orders.at(-1)!.status = 'success'; return true }
  sheet.mockRejectedValueOnce('支付已取消').mockImplementation(goThrough)
  await pay(order, false)
  await pay(order, false)
  expect(orders).toEqual([{ status: 'success' }])
  await pay(order, false)
  expect(orders).toHaveLength(2)
  expect(sheet).toHaveBeenCalledTimes(3)
})
