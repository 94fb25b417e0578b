/** What a resident asks of their own things. */
import { withRecords } from '../own/records'
import { myOrders } from '../tell/pages'
import { moneyThings } from './own/money'
import { orderThings } from './own/orders'
import type { Ability } from './telling'
import { ways } from './ways'

const things = { ...orderThings, ...moneyThings }
export const ownThings = Object.fromEntries(Object.entries(things).map(([name, ability]) => [name, withRecords(name, ability)])) as Record<keyof typeof things, Ability>

/** As the page for paying says it. */
const AT_SHOP = { text: '这里还不能在App里付款：到店直接付给店家，怎么付当面说好，预约和券照常可用。', suggestions: [myOrders] }

export const ownWays = { paying: { answer: (asker, question) => asker.cantPay ? AT_SHOP : ways.paying.answer(asker, question) } satisfies Ability }
