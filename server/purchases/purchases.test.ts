/** Whatever somebody gets at a shop, and however he pays for it, its records remember it, once. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../backend'
import { issueCard } from '../cards/holding'
import { cardTemplates } from '../cards/tables'
import { stageOf } from '../customers/standing'
import { shopFigures } from '../figures'
import { joinShop, membership } from '../members/membership'
import { shopMembers } from '../members/tables'
import { orders } from '../orders/tables'
import { openPayment, settlePayment } from '../payments/settle'
import { products } from '../products/tables'
import { shops } from '../shops/tables'
import { dayOf } from '../town-time'
import { type Bought, boughtBy } from './list'

const SHOP = 25
const MASSAGE = 2501
const RESIDENT = 4
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

async function ask(path: string, body?: object, kind: 'merchant' | 'member' = 'merchant', id = 3) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<{ status: number; data: any }> // eslint-disable-line @typescript-eslint/no-explicit-any
}

/** What residents and merchants read. */
async function remembered() {
  const { data: shop } = await ask(`business/${SHOP}`)
  const { data: product } = await ask(`product/${MASSAGE}`)
  const { spent, purchases } = membership(backend.store, SHOP, RESIDENT)!
  return { monthly: shop.sales as number, sold: product.sales as number, spent, purchases }
}
type Remembered = Awaited<ReturnType<typeof remembered>>
const gained = (before: Remembered, after: Remembered) =>
  Object.fromEntries(Object.entries(after).map(([name, value]) => [name, value - before[name as keyof Remembered]]))

const book = (total: number) => {
  const verifyCode = String(10000000 + backend.store.count(orders))
  const lines = [{ productId: MASSAGE, name: '推拿', choices: [], price: total / 2, quantity: 2 }]
  backend.store.add(orders, { shopId: SHOP, memberId: RESIDENT, type: 2, total, lines, number: verifyCode, verifyCode })
  return () => ask('merchant/verify', { verify_code: verifyCode })
}
const pay = (amount: number) => { settlePayment(backend, openPayment(backend.store, { shopId: SHOP, memberId: RESIDENT, amount })) }

test('who had an order written off was there; what he also pays for it counts once, in whichever order', async () => {
  const { store } = backend
  joinShop(store, SHOP, RESIDENT, { joinedAt: '2020-01-01T00:00:00.000Z' })
  expect(stageOf(membership(store, SHOP, RESIDENT)!)).toBe('lost')

  const before = await remembered()
  await book(10000)()
  const written = await remembered()
  expect(gained(before, written)).toEqual({ monthly: 1, sold: 2, spent: 10000, purchases: 1 })
  expect(stageOf(membership(store, SHOP, RESIDENT)!)).toBe('active')
  pay(12000)
  const paid = await remembered()
  expect(gained(written, paid)).toEqual({ monthly: 0, sold: 0, spent: 2000, purchases: 0 })

  const writeOff = book(5000)
  pay(5000)
  await writeOff()
  expect(gained(paid, await remembered())).toEqual({ monthly: 1, sold: 2, spent: 5000, purchases: 1 })
  pay(300)
  expect(gained(paid, await remembered())).toEqual({ monthly: 2, sold: 2, spent: 5300, purchases: 2 })

  // Each says what it was for; the last was for something else.
  const { data: { list } } = await ask('merchant-payment/records')
  const told = await Promise.all(list.slice(0, 2).map(({ id }: { id: number }) => ask(`merchant-payment/record/${id}`)))
  expect(told.map(({ data }) => data.verify?.order_no)).toEqual([undefined, store.all(orders, { shopId: SHOP, memberId: RESIDENT }).at(-1)!.number])
  expect(store.db.all<Bought>(boughtBy(RESIDENT, SHOP)).map(({ title }) => title)).toEqual(expect.arrayContaining(['推拿', '到店消费']))
})

test('each use of a card is its share of what was paid for it, to the last fen; the takings had it with the sale', async () => {
  const { store } = backend
  const template = store.first(cardTemplates, { shopId: SHOP, kind: 2 })!
  const card = issueCard(store, { ...template, uses: 3 }, { memberId: RESIDENT, paid: 1000, method: 'wechat' })
  const takings = () => shopFigures(store, SHOP, dayOf(), dayOf()).takings
  const [before, sold] = [takings(), await remembered()]
  const spent: number[] = []
  for (let use = 0; use < 3; use++) {
    expect(await ask('card/verify', { card_no: card.number })).toMatchObject({ status: 1 })
    spent.push((await remembered()).spent - sold.spent)
  }
  expect(spent).toEqual([333, 666, 1000])
  expect(takings()).toBe(before)

  const { data: { consume_logs: [newest] } } = await ask(`merchant-member/member-detail?member_id=${RESIDENT}`)
  expect(newest).toMatchObject({ amount: 3.34, order_type_name: `${template.name} 使用1次` })
  const { data: archive } = await ask(`member/profile-data?member_id=${RESIDENT}`)
  expect(archive.consume_timeline[0]).toMatchObject({ amount: 3.34, items_summary: `${template.name} 使用1次` })
})

test('the sample town’s figures follow from what happened in it', () => {
  const { store } = backend
  expect(store.all(shops).map(({ monthlySales }) => monthlySales)).not.toContain(7470)
  const sold = store.all(orders, { shopId: 1, state: 'done' }).flatMap(({ lines }) => lines).filter(({ productId }) => productId === 101)
  expect(store.find(products, 101)!.sales).toBeGreaterThanOrEqual(sold.reduce((sum, { quantity }) => sum + quantity, 0))
  expect(store.count(shopMembers)).toBeGreaterThan(0)
})
