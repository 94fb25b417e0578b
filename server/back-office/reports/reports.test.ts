import { afterAll, beforeAll, expect, test } from 'vitest'
import { daysAgo } from '../../core/sample/dates'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { reports } from './tables'

let backend: RunningBackend
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  backend.store.remove(reports, reports.id.getSQL())
})
afterAll(() => backend.close())

type Who = ['merchant' | 'staff' | 'employee', number]
async function ask(who: Who, path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: who[0], id: who[1] }) }
  return (await fetch(`${backend.url}/api/cross-store-order/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })).json()
}
const [teaStaff, employee]: Who[] = [['staff', 1], ['employee', 1]]
const [teaShop, goodsShop]: Who[] = [['merchant', 1], ['merchant', 2]]
const report = async (who: Who, fields: object = {}) =>
  (await ask(who, 'submit', {
    order_type: 1, target_business_id: 15, customer_name: '周敏', customer_phone: '', product_name: '雨伞', estimated_amount: 30, trade_content: '',
    ...fields,
  })).data?.id as number

test('a report goes to another shop, which alone answers it, once, and all sides count it', async () => {
  expect(await ask(teaStaff, 'submit', { order_type: 1, target_business_id: 1 })).toMatchObject({ status: 0, message: '不能向本店报单' })
  expect(await ask(teaStaff, 'submit', { order_type: 1, target_business_id: 15, estimated_amount: -1 })).toMatchObject({ status: 0, message: '金额有误' })
  const order_id = await report(teaStaff)
  expect(await ask(teaShop, 'confirm', { order_id, actual_amount: 28 })).toMatchObject({ status: 0, message: '报单不存在' })
  expect(await ask(goodsShop, 'confirm', { order_id })).toMatchObject({ status: 0, message: '请输入实际成交金额' })
  expect(await ask(goodsShop, 'confirm', { order_id, actual_amount: 28, confirm_remark: '' })).toMatchObject({ status: 1 })
  expect(await ask(goodsShop, 'reject', { order_id })).toMatchObject({ status: 0, message: '该报单已处理' })

  expect((await ask(goodsShop, `detail/${order_id}`)).data).toMatchObject({ status: 1, customer_name: '周敏', product_name: '雨伞', actual_amount: 28, employee_name: '小桃' })
  expect((await ask(teaStaff, 'stats')).data).toMatchObject({ total: 1, confirmed: 1, contribution_amount: 28 })
  expect((await ask(goodsShop, 'merchant-stats')).data).toMatchObject({ benefit: { total: 1, total_actual_amount: 28 }, contribution: { total: 0 } })
  expect((await ask(teaShop, 'staff-order-stats?staff_id=1&status=1&activity_id=')).data).toMatchObject({ overview: { total: 1, total_actual_amount: 28 }, orders: { total: 1 } })
  expect((await ask(teaShop, 'staff-ranking?sort=amount&limit=20&page=1')).data).toMatchObject({ total: 1, list: [{ staff_name: '小桃', signed_amount: 28 }] })
})

test('who reported reads why the shop refused it, and the shop reads it too', async () => {
  const order_id = await report(teaStaff)
  await ask(goodsShop, 'reject', { order_id, reject_reason: '金额不符（多报了10元）' })
  for (const [who, list] of [[teaStaff, 'my-list'], [teaShop, 'merchant-orders?role=referrer'], [goodsShop, 'merchant-orders']] as const) {
    expect((await ask(who, list)).data.list[0], list).toMatchObject({ id: order_id, status: 2, reject_reason: '金额不符（多报了10元）' })
  }
})

test('a visit has a sum only when it became a purchase', async () => {
  const [came, bought] = [await report(teaStaff, { order_type: 2 }), await report(teaStaff, { order_type: 2 })]
  await ask(goodsShop, 'confirm', { order_id: came, actual_amount: 50 })
  await ask(goodsShop, 'confirm', { order_id: bought, actual_amount: 50, convert_to_signed: true })
  expect((await ask(goodsShop, `detail/${came}`)).data).toMatchObject({ order_type: 2, actual_amount: null })
  expect((await ask(goodsShop, `detail/${bought}`)).data).toMatchObject({ order_type: 1, actual_amount: 50 })
})

test('an open report ends after seven days, in lists and counts too', async () => {
  const order_id = await report(teaStaff)
  backend.store.change(reports, order_id, { createdAt: daysAgo(7.01) })
  expect(await ask(goodsShop, 'confirm', { order_id, actual_amount: 1 })).toMatchObject({ status: 0, message: '该报单已过期，无法处理' })
  expect((await ask(goodsShop, 'pending?status=3')).data).toMatchObject({ list: [{ id: order_id, status: 3 }], stats: { pending: 0, expired: 1 } })
  expect((await ask(goodsShop, 'pending?status=0')).data.total).toBe(0)
})

test('a partner’s employee with a staff member’s number has reports of their own, and stands in no ranking', async () => {
  const mine = await report(employee, { target_business_id: 1 })
  expect((await ask(employee, 'my-list')).data.list).toMatchObject([{ id: mine, referrer_staff_name: '夏青', referrer_business_name: '' }])
  expect((await ask(teaStaff, 'my-list')).data.list.map(({ id }: { id: number }) => id)).not.toContain(mine)
  expect((await ask(teaShop, 'business-ranking')).data.list).toMatchObject([{ business_id: 1 }])
})
