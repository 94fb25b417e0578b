import { afterAll, beforeAll, expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { employees, partners } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Who = ['partner' | 'employee', number]
async function ask([kind, id]: Who, method: string, path: string, body?: object, intent = '') {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }), 'Idempotency-Key': intent }
  return (await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })).json()
}
const [partner, employee, admin]: Who[] = [['partner', 1], ['employee', 1], ['employee', 2]]
const lead = (who: Who, what: string, body: object) => ask(who, 'POST', `partner-api/${what}`, body)
const listed = async (name: string) => (await ask(partner, 'GET', `partner-api/employee/list?keyword=${encodeURIComponent(name)}`)).data.list[0]

test('a partner and their admins lead the others, an admin never themselves', async () => {
  const rate = (who: Who, employee_id: number, profit_rate: number) => lead(who, 'update-employee-profit', { employee_id, profit_rate })
  expect((await rate(partner, 1, 12.5)).status).toBe(1)
  expect(await listed('夏青')).toMatchObject({ profit_rate: 0.125, status: 1 })
  expect((await rate(admin, 1, 10)).status).toBe(1)
  expect((await rate(partner, 1, 100.5)).msg).toBe('分润比例必须在0-100之间')
  expect((await rate(admin, 2, 100)).msg).toBe('不能修改自己的信息，请联系合伙人')
  expect((await rate(employee, 3, 0)).msg).toBe('仅合伙人和管理员可以管理员工')
  // Else an admin would make another one, and have that one raise their share.
  backend.store.change(employees, 3, { role: 'admin' })
  expect((await rate(admin, 3, 5)).msg).toBe('管理员只能由合伙人修改')
  expect((await lead(admin, 'employee/status', { employee_id: 3, status: 0 })).msg).toBe('管理员只能由合伙人修改')
})

test('a new employee logs in with the password that was told once, looks after shops, and is out once they are disabled', async () => {
  const fields = { name: '林小雨', phone: '13900000001', employee_no: '', position: '业务员', role: 'employee', profit_rate: 20 }
  const { data: { initial_password: password } } = await lead(partner, 'employee/add', fields)
  expect((await lead(partner, 'employee/add', fields)).msg).toBe('该手机号已是员工账号')
  const login = () => ask(partner, 'POST', 'employee/login', { phone: fields.phone, password })
  expect((await login()).status).toBe(1)

  const { id } = await listed('林小雨')
  const assign = (...business_ids: number[]) => lead(partner, 'employee/assign-business', { employee_id: id, business_ids })
  expect((await assign(2)).msg).toBe('商家不存在')
  await assign(1, 15)
  await assign(1, 23)
  expect(await listed('林小雨')).toMatchObject({ business_count: 3 })

  const reach = async () => [(await ask(['employee', id], 'GET', 'profit/employee/summary')).status, (await ask(['employee', id], 'GET', 'employee/profile')).status]
  expect(await reach()).toEqual([1, 1])
  await lead(partner, 'employee/status', { employee_id: id, status: 0 })
  expect((await login()).msg).toBe('账号已停用')
  expect(await reach()).toEqual([0, 0])
  expect((await ask(['employee', id], 'GET', 'employee/my-businesses')).msg).toBe('账号已停用')
  await lead(partner, 'employee/status', { employee_id: id, status: 1 })
  expect((await login()).status).toBe(1)

  // Another partner takes them on once they have left.
  const other: Who = ['partner', backend.store.add(partners, { name: '简宁', phone: '13800000053', passwordHash: '' }).id]
  expect((await lead(other, 'employee/add', fields)).msg).toBe('该手机号已是员工账号')
  await lead(partner, 'employee/status', { employee_id: id, status: 0 })
  expect((await lead(partner, 'employee/add', fields)).msg).toBe('该手机号已是员工账号')
  const { data } = await lead(other, 'employee/add', fields)
  expect(await ask(other, 'POST', 'employee/login', { phone: fields.phone, password: data.initial_password })).toMatchObject({ status: 1 })
  expect((await lead(partner, 'employee/status', { employee_id: id, status: 1 })).msg).toBe('该员工已在其他合伙人处工作')
})

test('a first password that got lost on its way is replaced, but only for whoever asked for it', async () => {
  const other = backend.store.add(partners, { name: '梁山', phone: '13800000052', passwordHash: '' }).id
  const add = (who: Who) => ask(who, 'POST', 'partner-api/employee/add', { name: '小贺', phone: '13900000002', role: 'employee', profit_rate: 20 }, 'the-same-name')
  const login = async (password: string) => (await ask(partner, 'POST', 'employee/login', { phone: '13900000002', password })).status
  const first = (await add(partner)).data.initial_password
  const again = (await add(partner)).data.initial_password
  for (const stranger of [['partner', other], admin] as Who[]) expect(await add(stranger)).toMatchObject({ status: 0, msg: '该手机号已是员工账号' })
  expect([await login(first), await login(again)]).toEqual([0, 1])
})

test('an employee fills the shelf of a shop that they look after; its merchant puts the goods on sale', async () => {
  const create = (business_id: number) => ask(employee, 'POST', 'products/batch-create', {
    business_id, business_type: '1', created_by_type: 2, created_by_id: 1, products: [{ name: '桂花酱', price: '18.5', sell_price: 99, stock: '7', selected: true }],
  })
  expect((await create(17)).status).not.toBe(1)
  expect((await create(15)).status).toBe(1)
  const query = `business_id=15&business_type=1&keyword=${encodeURIComponent('桂花酱')}`
  const { data: { list: [product] } } = await ask(employee, 'GET', `staff/products?${query}`)
  expect(product).toMatchObject({ name: '桂花酱', price: 18.5, stock: 7 })
  expect(backend.store.find(products, product.id)).toMatchObject({ onSale: false, shopId: 15 })
  expect((await ask(employee, 'DELETE', `staff/products/${product.id}?business_id=15&business_type=4`)).status).not.toBe(1)
  expect((await ask(employee, 'DELETE', `staff/products/${product.id}?business_id=15&business_type=1`)).status).toBe(1)
  expect((await ask(employee, 'GET', `staff/products?${query}`)).data.total).toBe(0)
})
