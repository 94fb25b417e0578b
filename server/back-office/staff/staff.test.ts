import { afterAll, beforeAll, expect, test } from 'vitest'
import { staff } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { bookPayment, openPayment } from '../../sales/payments/settle'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

async function ask(method: string, path: string, { as, body, headers }: { as?: ['merchant' | 'staff' | 'member', number]; body?: object; headers?: object } = {}) {
  const token = as ? backend.tokens.issue({ kind: as[0], id: as[1] }) : ''
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers: { 'Content-Type': 'application/json', token, ...headers }, body: body && JSON.stringify(body) })
  return response.json()
}
const login = (phone: string, password: string) => ask('POST', 'staff/login', { body: { phone, password } })
const add = (merchant: number, phone: string, key: string) =>
  ask('POST', 'merchant/staff/create', { as: ['merchant', merchant], body: { name: '新来的', phone, staff_position: '' }, headers: { 'Idempotency-Key': key } })

test('the first password is told once and kept nowhere; asked again, there is a new one for the same account', async () => {
  const first = await add(1, '13911112222', 'intent-one')
  const again = await add(1, '13911112222', 'intent-one')
  expect(first.data.staff).toMatchObject({ phone: '13911112222', staff_position: '推广员', promo_code: expect.stringMatching(/^BS_[\dA-F]{6,8}$/) })
  expect(again.data.staff.id).toBe(first.data.staff.id)
  expect(await login('13911112222', first.data.initial_password)).toMatchObject({ status: 0 })
  expect(await login('13911112222', again.data.initial_password)).toMatchObject({ status: 1 })
  expect(await add(1, '13911112222', 'intent-two')).toMatchObject({ code: 1, message: '该手机号已是本店员工' })
})

test('one phone may work for two shops: the password tells for which', async () => {
  const [here, there] = [await add(1, '13911113333', 'here-key'), await add(2, '13911113333', 'there-key')]
  expect((await login('13911113333', here.data.initial_password)).data.staff.business_id).toBe(1)
  expect((await login('13911113333', there.data.initial_password)).data.staff.business_id).toBe(15)
})

test('whom a member of the staff brought stands in their figures, and stays with the shop when they are gone', async () => {
  const { data: { staff: { id, promo_code: code }, initial_password } } = await add(1, '13911114444', 'figures-key')
  const before = (await ask('GET', 'merchant/staff/overview', { as: ['merchant', 1] })).data
  await ask('GET', `invite/staff-check?code=BS_${code.slice(3).toLowerCase()}`)
  const pay = (amount: number) => bookPayment(backend.store, openPayment(backend.store, { shopId: 1, memberId: 8, amount }))
  pay(700)
  for (const _ of [1, 2]) await ask('POST', 'invite/staff-bind', { as: ['member', 8], body: { code } })
  pay(2500)
  expect((await ask('GET', 'staff/dashboard', { as: ['staff', id] })).data).toMatchObject({
    stats: { today_promo_count: 1, total_promo_count: 1, new_member_count: 1, scan_count: 1, total_contribution: 25, active_members: 1 }, recent_promos: [{ is_new_member: true }],
  })
  expect((await ask('GET', 'cross-store-order/my-store-stats', { as: ['staff', id] })).data).toMatchObject({ promoted_members: 1, promo_orders: 1, total_contribution: 25 })
  expect((await ask('GET', `merchant/staff/${id}/stats`, { as: ['merchant', 2] }))).toMatchObject({ code: 1, message: '员工不存在' })

  expect(await ask('PUT', `merchant/staff/${id}/toggle`, { as: ['merchant', 1], body: { status: 0 } })).toMatchObject({ code: 0 })
  expect(await login('13911114444', initial_password)).toMatchObject({ status: 0, msg: '账号已停用' })
  expect(await ask('DELETE', `merchant/staff/${id}/remove`, { as: ['merchant', 1] })).toMatchObject({ code: 0 })
  expect(await login('13911114444', initial_password)).toMatchObject({ status: 0, msg: '账号或密码错误' })
  expect(await ask('GET', 'staff/dashboard', { as: ['staff', id] })).toMatchObject({ status: 0 })
  expect(await ask('GET', `invite/staff-check?code=${code}`)).toMatchObject({ status: 0, msg: '推广码无效' })
  expect((await ask('GET', 'merchant/staff/overview', { as: ['merchant', 1] })).data)
    .toMatchObject({ total_staff: before.total_staff - 1, total_referrals: before.total_referrals + 1, total_scans: before.total_scans + 1 })
  expect(backend.store.find(staff, id)?.removedAt).toBeDefined()
  // Whoever comes back has the code that hangs on their posters, and another password.
  const { data: back } = await add(1, '13911114444', 'back-key')
  expect(back.staff).toMatchObject({ id, promo_code: code, status: 1 })
  expect([await login('13911114444', initial_password), await login('13911114444', back.initial_password)]).toMatchObject([{ status: 0 }, { status: 1 }])
})

test('customers choose among the staff who serve them, while these work there', async () => {
  const offered = async (): Promise<{ id: number; name: string }[]> => (await ask('GET', 'technician/list?business_id=25')).data.list
  const before = (await offered()).length
  const positions = ['足疗技师', '发型师', '按摩师傅', '私教练', '厨师长', '后厨师傅', '收银', '会计师', '']
  const ids: number[] = []
  for (const [index, staff_position] of positions.entries()) {
    const body = { name: `新人${index}`, phone: `1391111555${index}`, staff_position }
    ids.push((await ask('POST', 'merchant/staff/create', { as: ['merchant', 3], body })).data.staff.id)
  }
  const chosen = (await offered()).slice(before)
  expect(chosen.map(({ name }) => name)).toEqual(['新人0', '新人1', '新人2', '新人3'])

  const switched = (status: number) => ask('PUT', `merchant/staff/${ids[0]}/toggle`, { as: ['merchant', 3], body: { status } })
  await switched(0)
  expect((await offered()).slice(before)).toEqual(chosen.slice(1))
  await switched(1)
  // Bookings name them by their number.
  expect((await offered()).slice(before)).toEqual(chosen)
})
