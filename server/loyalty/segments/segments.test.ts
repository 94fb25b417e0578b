import { expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { daysAgo } from '../../core/sample/dates'
import { members } from '../../identity/accounts/tables'
import { openTown } from '../../runtime/town'
import { finishOrder } from '../../sales/orders/finish'
import { orders } from '../../sales/orders/tables'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { joinShop } from '../members/membership'
import { movesOf } from './moves'

test('a customer moves on the day on which they buy, or have stayed away for a month, whenever somebody looks', () => {
  const store = openTown()
  const { id: shopId } = store.add(shops, { name: '小店', type: 4, categoryId: 17, createdAt: daysAgo(400) })
  const visit = (name: string, joined: number, ...visits: number[]) => {
    const { id: memberId } = store.add(members, { nickname: name })
    joinShop(store, shopId, memberId, { joinedAt: daysAgo(joined) })
    for (const daysOld of visits) bookPayment(store, openPayment(store, { shopId, memberId, amount: 1000 }), daysAgo(daysOld))
    return memberId
  }
  visit('comes as ever', 300, 50, 20, 4)
  visit('came back', 300, 50, 2)
  const memberId = visit('came for an order', 300, 50)
  finishOrder(store, store.add(orders, { number: '1', verifyCode: '1', shopId, memberId, type: 4, total: 1000 }), daysAgo(2))
  visit('stays away', 300, 50, 34)
  visit('is new', 3, 2)
  const moves = movesOf(store, shopId, 100000)
  expect(moves.map(({ member, before, segment, daysAgo }) => `${store.find(members, member.memberId)!.nickname}: ${before} → ${segment}, ${daysAgo}`))
    .toEqual(['came back: 一般挽留 → 一般发展, 2', 'came for an order: 一般挽留 → 一般发展, 2', 'stays away: 一般发展 → 一般挽留, 3'])
})
