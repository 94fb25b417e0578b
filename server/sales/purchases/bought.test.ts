/** One visit is one purchase, whatever paid for it and whichever came first. */
import { expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { members } from '../../identity/accounts/tables'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { cardTemplates } from '../../loyalty/cards/tables'
import { joinShop, membership } from '../../loyalty/members/membership'
import { openTown } from '../../runtime/town'
import { finishOrder } from '../orders/finish'
import { orders } from '../orders/tables'
import { bookPayment, openPayment } from '../payments/settle'
import { faultsOfPurchases } from './adds-up'

const SHOP = 25
const MASSAGE = 2501
const store = openTown()
const template = (kind: 1 | 2) => store.first(cardTemplates, { shopId: SHOP, kind })!
const clock = (hour: number, minute = 0) => new Date(Date.parse('2026-06-01T00:00') + (hour * 60 + minute) * 60_000).toISOString()

/**
 * A day of somebody new. They "pay" in the app or by their "value card", or use their "count card", and say what "for": the orders of these prices, or something else.
 * An "order" of theirs is written off, which they booked in the morning. What stands before a ">" happened before they booked; what follows comes a minute later each, or some days.
 */
function live(early: string[], sequence: string[], daysBetween = 0) {
  const { id: memberId } = store.add(members, { nickname: '某人' })
  joinShop(store, SHOP, memberId)
  const issue = (kind: 1 | 2) => issueCard(store, template(kind), { memberId, paid: template(kind).price, method: 'wechat', at: clock(7) })
  const cards = { value: issue(1), count: issue(2) }
  const book = (yuan: number) => {
    const number = `${memberId}-${yuan}`
    return store.add(orders, { number, verifyCode: number, shopId: SHOP, memberId, type: 2, total: yuan * 100, lines: [{ productId: MASSAGE, name: '推拿', choices: [], price: yuan * 100, quantity: 1 }], createdAt: clock(9) })
  }
  const ordered = (yuan: string) => store.first(orders, { memberId, total: Number(yuan) * 100 })!
  const happen = (what: string, at: string) => {
    const [, kind, yuan, named] = /^(.+?)(?: (\d+))?(?: for (.+))?$/.exec(what)!
    const amount = Number(yuan) * 100
    const paidFor = named ? named.split(' and ').map(ordered) : []
    if (kind === 'pays') bookPayment(store, openPayment(store, { shopId: SHOP, memberId, amount, createdAt: at }, paidFor), at)
    else if (kind === 'value card') cards.value = useCard(store, cards.value, { amount, at }, paidFor)
    else if (kind === 'count card') cards.count = useCard(store, cards.count, { at }, paidFor)
    else finishOrder(store, ordered(yuan), at)
  }
  early.forEach((what, minute) => happen(what, clock(8, minute)))
  for (const yuan of new Set(sequence.join().match(/(?<=(?:order|for|and) )\d+/g))) book(Number(yuan))
  sequence.forEach((what, place) => happen(what, clock(10 + 24 * daysBetween * place, place)))
  const { spent, purchases } = membership(store, SHOP, memberId)!
  return `¥${spent / 100} in ${purchases}`
}

const sequences = <Part>(parts: Part[]): Part[][] =>
  parts.length < 2 ? [parts] : parts.flatMap((first, place) => sequences(parts.toSpliced(place, 1)).map(rest => [first, ...rest]))

test.each([
  ['order 98, value card 98 for 98', '¥98 in 1', 1],
  ['order 98, count card for 98', '¥78 in 1', 1],
  ['order 98, count card for 98, count card', '¥156 in 2', 2],
  ['order 15, order 17, pays 32 for 15 and 17', '¥32 in 2', 2],
  ['order 15, order 17, pays 15 for 15, pays 17 for 17', '¥32 in 2', 2],
  ['pays 200 > order 60', '¥260 in 2', 1],
  ['order 60, pays 150, pays 60 for 60', '¥210 in 2', 1],
  ['order 17, order 30, pays 30 for 30', '¥47 in 2', 2],
  ['order 98, value card 50 for 98, pays 48 for 98', '¥98 in 1', 1],
  ['order 98, pays 120 for 98', '¥120 in 1', 1],
  ['order 15, order 17, pays 40 for 15 and 17', '¥40 in 2', 2],
  ['order 138, pays 60 for 138', '¥138 in 1', 1],
  ['order 138, pays 60 for 138, value card 50 for 138', '¥138 in 1', 1],
  ['order 138, pays 60 for 138, pays 100 for 138', '¥160 in 1', 1],
  ['pays 60 > order 138', '¥198 in 2', 1],
  ['pays 30, pays 5', '¥35 in 2', 0],
  ['order 19, pays 20', '¥39 in 2', 1],
])('%s: %s, in every sequence', (day, remembered, pieces) => {
  const [early, rest] = day.includes('>') ? day.split(' > ').map(part => part.split(', ')) : [[], day.split(', ')]
  for (const sequence of sequences(rest)) {
    const sold = store.find(products, MASSAGE)!.sales
    expect(live(early, sequence), sequence.join(', ')).toBe(remembered)
    expect(store.find(products, MASSAGE)!.sales - sold).toBe(pieces)
  }
})

test.each([
  ['pays 30 for 30, order 30', 1, '¥30 in 1'], ['order 30, pays 30 for 30', 1, '¥30 in 1'], ['value card 30 for 30, order 30', 9, '¥30 in 1'], ['order 30, pays 30', 2, '¥60 in 2'],
  ['pays 31, order 30', 1, '¥61 in 2'], ['pays 30 for 30, order 30, pays 30', 1, '¥60 in 2'], ['pays 30 for 30, order 30, pays 20 for 20, order 20', 1, '¥50 in 2'],
  ['order 15, pays 9, pays 8', 0.1, '¥32 in 3'],
  // Two a day: the ¥30 were no part of the ¥98.
  ['order 98, pays 30 for 30, pays 98 for 98, pays 7, order 30', 0.5, '¥135 in 3'],
  ['order 19, pays 30 for 30, order 30', 0.5, '¥49 in 2'],
  // A deposit, and the rest after the massage or the day before.
  ['pays 50 for 198, order 198, pays 148 for 198', 1, '¥198 in 1'], ['pays 50 for 198, pays 148 for 198, order 198', 1, '¥198 in 1'], ['pays 50 for 198, order 198', 3, '¥198 in 1'],
  // Two at once, one of them with a deposit.
  ['pays 50 for 198, pays 248 for 198 and 100, order 198, order 100', 1, '¥298 in 2'],
  // Nothing was had yet.
  ['pays 50 for 198, pays 148 for 198', 1, '¥198 in 1'], ['value card 50 for 198, pays 148 for 198', 0, '¥198 in 1'], ['pays 32 for 15 and 17', 1, '¥32 in 2'],
  // What was named, too, and nothing paid of it.
  ['pays 1 for 15 and 17 and 20', 1, '¥1 in 1'], ['count card for 98 and 60', 1, '¥78 in 1'],
  // Paid together, and had on two days; the other one still waits.
  ['pays 32 for 15 and 17, order 15', 1, '¥32 in 2'], ['pays 32 for 15 and 17, order 15, order 17', 1, '¥32 in 2'],
])('%s, each %d days after the other: %s', (days, between, remembered) => {
  expect(live([], days.split(', '), between)).toBe(remembered)
  expect(faultsOfPurchases(store)).toEqual([])
})
