import { beforeEach, expect, test } from 'vitest'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { issueCard, rechargeCard, useCard } from '../../loyalty/cards/holding'
import { cardMoves, cards, cardTemplates } from '../../loyalty/cards/tables'
import { membership } from '../../loyalty/members/membership'
import { claims } from '../../promotion/coupons/tables'
import { openTown } from '../../runtime/town'
import { shopFigures } from '../../sales/figures'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { faultsOfLedger } from './adds-up'
import { balanceOf, moveMoney, outside, walletOf } from './ledger'

let town: Store
beforeEach(() => { town = openTown() })

const SHOP = 25
const PAYER = 1
const today = () => shopFigures(town, SHOP, dayOf(), dayOf())

test('the town’s past adds up, and its figures are the sum of their days', () => {
  expect(faultsOfLedger(town)).toEqual([])
  for (const shopId of [1, 15, SHOP]) {
    const { days, takings, visits, repeatVisits, members } = shopFigures(town, shopId, dayAfter(dayOf(), -59), dayOf())
    expect(days).toHaveLength(60)
    expect(days.reduce((sum, day) => sum + day.takings, 0)).toBe(takings)
    expect(takings).toBe(balanceOf(town, walletOf('shop', shopId)))
    expect(Math.min(...[takings, visits, repeatVisits, members])).toBeGreaterThan(0)
  }
})

test('a payment moves everything that hangs on it once, or nothing', () => {
  moveMoney(town, { from: outside, to: walletOf('member', PAYER), amount: 5000, reason: 'redpacket' })
  const claim = town.add(claims, { couponId: 12, memberId: PAYER, code: 'one' })
  const before = { ...today(), balance: balanceOf(town, walletOf('member', PAYER)), spent: membership(town, SHOP, PAYER)!.spent }
  const pay = () => openPayment(town, { shopId: SHOP, memberId: PAYER, amount: 16800, claimId: claim.id, discount: 3000, fromBalance: 4000 })
  const [payment, second] = [pay(), pay()]
  bookPayment(town, payment)

  const after = today()
  expect([after.takings - before.takings, after.sales - before.sales, after.couponsUsed - before.couponsUsed]).toEqual([13800, 1, 1])
  expect(balanceOf(town, walletOf('member', PAYER))).toBe(before.balance - 4000)
  expect(membership(town, SHOP, PAYER)).toMatchObject({ spent: before.spent + 13800 })
  expect(() => bookPayment(town, { ...payment, state: 'success' })).toThrow('已处理')
  expect(() => town.transaction(() => bookPayment(town, second))).toThrow('优惠券已使用')
  expect(today()).toEqual(after)
  expect(faultsOfLedger(town)).toEqual([])
})

test('a card is paid once; using it up brings the shop nothing, and no more than it holds', () => {
  const template = town.first(cardTemplates, { shopId: SHOP, kind: 1 })!
  const { takings } = today()
  const card = rechargeCard(town, issueCard(town, template, { memberId: PAYER, paid: template.price, method: 'wechat' }), { paid: 5000, amount: 5000, method: 'cash' })
  const left = template.value! + template.gift! + 5000
  expect(card.balance).toBe(left)
  expect(today().takings).toBe(takings + template.price + 5000)

  expect(() => useCard(town, card, { amount: left + 1 })).toThrow('余额不足')
  useCard(town, card, { amount: left })
  expect(town.find(cards, card.id)).toMatchObject({ balance: 0 })
  expect(town.all(cardMoves, { cardId: card.id }).reduce((sum, { amount }) => sum + amount, 0)).toBe(0)
  expect(today().takings).toBe(takings + template.price + 5000)
  expect(() => useCard(town, { ...card, expiresAt: '2020-01-01' }, { amount: 1 })).toThrow('已过期')
  expect(faultsOfLedger(town)).toEqual([])
})
