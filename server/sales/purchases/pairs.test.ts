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
 * A day of somebody new. They "pay" in the app or by their "value card", or use their "count card"; an "order" of theirs is written off, which they booked in the morning.
 * What stands before a ">" happened before they booked; what follows comes a minute later each, or some days.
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
  const happen = (what: string, at: string) => {
    const [, kind, yuan] = /(.+?) ?(\d+)?$/.exec(what)!
    const amount = Number(yuan) * 100
    if (kind === 'pays') bookPayment(store, openPayment(store, { shopId: SHOP, memberId, amount, createdAt: at }), at)
    else if (kind === 'value card') cards.value = useCard(store, cards.value, { amount, at })
    else if (kind === 'count card') cards.count = useCard(store, cards.count, { at })
    else finishOrder(store, store.first(orders, { memberId, total: amount })!, at)
  }
  early.forEach((what, minute) => happen(what, clock(8, minute)))
  for (const what of sequence) if (what.startsWith('order')) book(Number(what.slice(6)))
  sequence.forEach((what, place) => happen(what, clock(10 + 24 * daysBetween * place, place)))
  const { spent, purchases } = membership(store, SHOP, memberId)!
  return `¥${spent / 100} in ${purchases}`
}

const sequences = <Part>(parts: Part[]): Part[][] =>
  parts.length < 2 ? [parts] : parts.flatMap((first, place) => sequences(parts.toSpliced(place, 1)).map(rest => [first, ...rest]))

test.each([
  ['order 98, value card 98', '¥98 in 1', 1],
  ['order 98, count card', '¥78 in 1', 1],
  ['order 98, count card, count card', '¥156 in 2', 2],
  ['order 15, order 17, pays 32', '¥32 in 2', 2],
  ['order 15, order 17, pays 15, pays 17', '¥32 in 2', 2],
  ['pays 200 > order 60', '¥260 in 2', 1],
  ['order 60, pays 150, pays 60', '¥210 in 2', 1],
  ['order 17, order 30, pays 30', '¥47 in 2', 2],
  ['order 98, value card 50, pays 48', '¥98 in 1', 1],
  ['order 98, pays 120', '¥120 in 1', 1],
  ['order 15, order 17, pays 40', '¥40 in 2', 2],
  ['order 138, pays 60', '¥138 in 1', 1],
  ['order 138, pays 60, value card 50', '¥138 in 1', 1],
  ['order 138, pays 60, pays 100', '¥160 in 1', 1],
  ['pays 60 > order 138', '¥198 in 2', 1],
  ['pays 30, pays 5', '¥35 in 2', 0],
])('%s: %s, in every sequence', (day, remembered, pieces) => {
  const [early, rest] = day.includes('>') ? day.split(' > ').map(part => part.split(', ')) : [[], day.split(', ')]
  for (const sequence of sequences(rest)) {
    const sold = store.find(products, MASSAGE)!.sales
    expect(live(early, sequence), sequence.join(', ')).toBe(remembered)
    expect(store.find(products, MASSAGE)!.sales - sold).toBe(pieces)
  }
})

test.each([
  ['pays 30, order 30', 1, '¥30 in 1'], ['order 30, pays 30', 1, '¥30 in 1'], ['value card 30, order 30', 9, '¥30 in 1'], ['order 30, pays 30', 2, '¥60 in 2'],
  ['pays 31, order 30', 1, '¥61 in 2'], ['pays 30, order 30, pays 30', 1, '¥60 in 2'], ['pays 30, order 30, pays 20, order 20', 1, '¥50 in 2'],
  ['order 15, pays 9, pays 8', 0.1, '¥32 in 3'],
  // Two a day: the ¥30 were no part of the ¥98.
  ['order 98, pays 30, pays 98, pays 7, order 30', 0.5, '¥135 in 3'],
  ['order 19, pays 30, order 30', 0.5, '¥49 in 2'],
])('%s, each %d days after the other: %s', (days, between, remembered) => {
  expect(live([], days.split(', '), between)).toBe(remembered)
  expect(faultsOfPurchases(store)).toEqual([])
})
