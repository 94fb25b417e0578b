import { expect, test } from 'vitest'
import type { NewRow } from '../../core/store'
import { DAY, dayAfter, dayOf, HOUR } from '../../core/town-time'
import { openTown } from '../../runtime/town'
import { bookPayment, openPayment } from '../payments/settle'
import { orders } from './tables'
import { ordersToPay, toPayRecord } from './to-pay'

const store = openTown()
const ago = (time: number) => new Date(Date.now() - time).toISOString()
let number = 0
const order = (fields: Partial<NewRow<typeof orders>> = {}) => store.add(orders, {
  shopId: 25, memberId: 5, type: 2, total: 9800, lines: [{ productId: 2501, name: '推拿', choices: [], price: 9800, quantity: 1 }], number: `${++number}`, verifyCode: `${number}`, ...fields,
})

test('who pays at a shop is asked about what they have ordered there and not paid', () => {
  const waits = order()
  const justDone = order({ state: 'done', doneAt: ago(3 * HOUR) })
  const withDeposit = order({ total: 19800, day: dayAfter(dayOf(), 3), time: '19:00' })
  const table = order({ lines: [], total: 0, type: 4, people: 4 })
  for (const fields of [{ state: 'done', doneAt: ago(2 * DAY) }, { state: 'cancelled' }, { shopId: 1 }, { memberId: 6 }, { createdAt: ago(8 * DAY) }] as const) order(fields)
  const pay = (amount: number, paid: typeof waits) => bookPayment(store, openPayment(store, { shopId: 25, memberId: 5, amount }, [paid]))
  pay(9800, order())
  pay(5000, withDeposit)
  pay(30000, table)
  expect(ordersToPay(store, { shopId: 25, memberId: 5 }).map(order => toPayRecord(store, order))).toMatchObject([
    { id: `${waits.id}:9800`, name: '推拿', to_pay: '¥98', due: 98 }, { id: `${justDone.id}:9800`, to_pay: '¥98' }, { id: `${withDeposit.id}:14800`, to_pay: '¥148', due: 148, when: expect.stringMatching(/19:00$/) },
    { id: `${table.id}:-30000`, name: '堂食 4人', to_pay: '价格待定', due: 0 },
  ])
})
