import { afterAll, beforeAll, expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../orders/tables'
import { openPayment, settlePayment } from '../payments/settle'
import { PriceMap } from './price-map'

test('each sum belongs to one zone, and what it may stand for is named', () => {
  const prices = new PriceMap([{ id: 1, name: '茶', price: 1200 }, { id: 2, name: '面', price: 1500 }, { id: 3, name: '饭', price: 1500 }, { id: 4, name: '套餐', price: 2700 }])
  expect([1200, 1500, 2700, 3000, 999].map(sum => prices.zoneOf(sum))).toEqual(['safe', 'ambiguous', 'safe', 'combo', 'blind'])
  expect(prices.candidates(1500)).toMatchObject([{ product_id: '2', confidence: 50 }, { product_id: '3' }])
  expect(prices.candidates(2400)).toMatchObject([{ product_id: '1+1', name: '茶 + 茶', price: 24 }])
})

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: any } // eslint-disable-line @typescript-eslint/no-explicit-any
async function ask(path: string, body?: object, merchant = 1): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: merchant }) }
  return (await fetch(`${backend.url}/api/quorvex-business/ledger/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })).json() as Promise<Reply>
}

test('a payment waits with its candidates until its merchant says what it was for, once', async () => {
  const { store } = backend
  const [product] = store.all(products, { shopId: 1, onSale: true })
  const before = (await ask('stats')).data
  settlePayment(backend, openPayment(store, { shopId: 1, memberId: 1, amount: product.price + 7 }))
  const [entry] = (await ask('pending')).data
  expect(entry).toMatchObject({ amount: (product.price + 7) / 100, match_status: 'pending' })
  expect((await ask('stats')).data).toMatchObject({ today_count: before.today_count + 1, pending_count: before.pending_count + 1 })
  expect(await ask('confirm', { ledger_id: entry.id, product_id: product.id }, 2)).toMatchObject({ status: 0 })
  expect(await ask('confirm', { ledger_id: entry.id, product_id: 999999 })).toMatchObject({ status: 0 })
  expect(await ask('confirm', { ledger_id: entry.id, product_name: '生日蛋糕' })).toMatchObject({ status: 1 })
  expect(await ask('skip', { ledger_id: entry.id })).toMatchObject({ status: 0, msg: '这笔流水已经处理过了' })
  expect((await ask('records?page=1&pageSize=20')).data.list[0]).toMatchObject({ product_name: '生日蛋糕', match_status: 'confirmed' })
})

test('who names an order has said what they paid for', async () => {
  const { store } = backend
  const lines = [{ productId: 101, name: '桂花拿铁', choices: [], price: 4403, quantity: 2 }]
  const order = store.add(orders, { number: 'a', verifyCode: 'a', shopId: 1, memberId: 1, type: 4, total: 8806, discount: 1500, lines })
  settlePayment(backend, openPayment(store, { shopId: 1, memberId: 1, amount: 5000 }, [order]))
  expect((await ask('records?page=1&pageSize=1')).data.list).toMatchObject([{ product_name: '桂花拿铁', match_status: 'auto_confirmed' }])
})
