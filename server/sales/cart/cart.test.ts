import { afterAll, beforeAll, expect, test } from 'vitest'
import type { MemberId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Line { id: number; product_id: number; product_price: number; quantity: number }

async function ask(path: string, method = 'GET', memberId?: MemberId) {
  const token = memberId ? backend.tokens.issue({ kind: 'member', id: memberId }) : ''
  const response = await fetch(`${backend.url}/api/cart${path}`, { method, headers: { token } })
  return response.json() as Promise<{ status: number; msg: string; data: { list: Line[] } }>
}
const linesOf = async (memberId?: MemberId) => (await ask('', 'GET', memberId)).data.list

test('a cart is changed by its owner alone, and shows what its products cost today', async () => {
  expect(await linesOf()).toEqual([])
  const [first, second] = await linesOf(1)
  backend.store.change(products, first.product_id, { price: 4100, onSale: false })

  expect(await ask(`/${first.id}?quantity=3`, 'PUT', 2)).toMatchObject({ status: 0, msg: '该商品已不在购物车' })
  expect(await ask(`/${first.id}?quantity=1000`, 'PUT', 1)).toMatchObject({ status: 0, msg: '数量须为1到999的整数' })
  expect(await ask(`/${first.id}?quantity=3`, 'PUT', 1)).toMatchObject({ status: 1 })
  expect((await linesOf(1))[0]).toMatchObject({ id: first.id, quantity: 3, product_price: 41, obstacle: '已下架' })

  await ask(`/${second.id}`, 'DELETE', 2)
  expect(await linesOf(1)).toHaveLength(4)
  for (const _ of ['once', 'again']) expect(await ask(`/${second.id}`, 'DELETE', 1)).toMatchObject({ status: 1 })
  expect(await linesOf(1)).toHaveLength(3)
})
