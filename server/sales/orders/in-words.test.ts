/** What a resident chose and wrote, as it reaches those who carry it out, and themselves. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { clockOf, DAY, dayAfter, dayOf } from '../../core/town-time'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Row = Record<string, string | number>
interface Reply { status: number; message: string; data: Row & { list: Row[] } }

async function ask(kind: 'member' | 'merchant' | 'staff', id: number, path: string, body?: object): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}

const tomorrow = dayAfter(dayOf(), 1)
const inWords = `${Number(tomorrow.slice(5, 7))}月${Number(tomorrow.slice(8))}日 18:30`

test.each<[string, path: string, body: object, told: string[], afterwards: string[], due: string]>([
  ['a drink to the door', 'booking/submit', {
    business_id: 1, product_id: 101, delivery_type: 'delivery', remark: '3栋502',
    extra_info: { address: '淦河边1号', quantity: 2, contact_phone: '13900000001', taste: '三分糖', addons: ['黑糖珍珠'] },
  }, ['金桂珍珠奶茶×2（三分糖、黑糖珍珠）', '配送到家：淦河边1号', '备注：3栋502'], ['金桂珍珠奶茶×2（三分糖、黑糖珍珠）', '配送到家'], '待收¥34'],
  [
    'a table', 'food/booking', { business_id: 1, booking_date: tomorrow, booking_time: '18:30', guests: 6, remark: '靠窗' },
    [inWords, '堂食 6人', '备注：靠窗'], [inWords, '堂食 6人', '备注：靠窗'], '价格待定',
  ],
])('the shop, its staff and the resident read everything of %s, until it is done', async (_, path, body, told, afterwards, due) => {
  const { data: { order_id, verify_code } } = await ask('member', 1, path, body)
  const [listed] = (await ask('merchant', 1, 'booking/list?page=1')).data.list
  expect(String(listed.title).split('\n')).toEqual(told)
  const [waiting] = (await ask('staff', 1, 'staff/pending-orders')).data.list
  expect(String(waiting.order_type_name).split('\n')).toEqual(told)
  const own = Object.values((await ask('member', 1, `booking/${order_id}`)).data).join('\n')
  // There the wish stands under a name of its own.
  for (const part of told.join(' ').replace('备注：', '').split(/[ ：]/)) expect(own).toContain(part)
  expect((await ask('staff', 1, 'staff/verify', { verify_code })).message.split('\n')).toEqual([...told, due])
  const [done] = (await ask('merchant', 1, 'booking/list?page=1')).data.list
  expect([String(done.title).split('\n'), done.tel]).toEqual([afterwards, ''])
})

test.each([['its day', 'day'], ['it was placed, where no day was agreed on,', 'createdAt']])('a week after %s the shop reads no more where its customer lives, though nobody wrote it off', async (_, field) => {
  const { id } = backend.store.add(orders, {
    shopId: 1, memberId: 8, type: 4, total: 0, state: 'booked', number: field, verifyCode: field, phone: '13900000001', address: '淦河边1号', remark: '3栋502',
  })
  const told = async () => {
    const lists = await Promise.all([ask('merchant', 1, 'booking/list?page=1&limit=100'), ask('staff', 1, 'staff/pending-orders')])
    return lists.map(({ data }) => ['13900000001', '淦河边1号', '3栋502'].filter(part => JSON.stringify(data.list.find(order => order.id === id)).includes(part)).length)
  }
  const daysAgo = (days: number) => backend.store.change(orders, id, { [field]: field === 'day' ? dayAfter(dayOf(), -days) : new Date(Date.now() - days * DAY).toISOString() })
  daysAgo(6)
  expect(await told()).toEqual([3, 3])
  daysAgo(7)
  expect(await told()).toEqual([0, 0])
})

test('an order whose time has come still waits for the visit, until it is written off', async () => {
  const order = { shopId: 1, memberId: 9, type: 4, total: 0, state: 'booked' } as const
  backend.store.add(orders, { ...order, number: '1', verifyCode: '1', day: dayOf(), time: clockOf(Date.now() - 60_000) })
  const count = async (status: number) => (await ask('member', 9, `booking/list?status=${status}`)).data.total
  expect([await count(1), await count(2)]).toEqual([1, 1])
  backend.store.change(orders, { verifyCode: '1' }, { state: 'done' })
  expect([await count(1), await count(2), await count(3)]).toEqual([0, 0, 1])
})
