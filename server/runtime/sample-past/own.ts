/** What the sample resident has paid and booked, for their own pages. */
import type { ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { type Card, cardTemplates } from '../../loyalty/cards/tables'
import { claims } from '../../promotion/coupons/tables'
import { orders } from '../../sales/orders/tables'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { type Happening, writeOff } from './happening'

const RESIDENT = 1

/** All shops where they paid are open then. */
function noonAgo(days: number): string {
  const at = new Date(daysAgo(days))
  at.setHours(12, 10)
  return at.toISOString()
}

const paid: [daysOld: number, shopId: ShopId, amount: number, fromBalance?: number][] = [[41, 4, 1400], [26, 3, 13600], [12, 1, 3000, 350], [5, 15, 4650], [1.4, 1, 1900]]

type Fate = 'done' | 'cancelled' | 'booked'
const booked: [daysOld: number, productId: number, inDays: number, time: string, fate: Fate][] = [
  [37, 3302, 2, '08:30', 'done'], [20, 2301, 1, '19:00', 'cancelled'], [6.2, 2501, 1, '19:00', 'done'], [0.4, 3101, 3, '10:00', 'booked'],
]

/** Member cards that they bought, and when they used them: a sum in fen, or one use. One has run out since. */
const held: [daysOld: number, templateId: number, used: [daysOld: number, amount?: number][]][] = [
  [100, 5, [[92], [85]]], [48, 9, [[33, 16800], [9, 9800]]], [17, 5, [[11], [4]]],
]

export const ownPast = (store: Store): Happening[] => [
  ...paid.map(([daysOld, shopId, amount, fromBalance = 0]) => ({ at: noonAgo(daysOld), happen: (at: string) => {
    const claimId = fromBalance ? store.first(claims, { memberId: RESIDENT, couponId: 1 })?.id : undefined
    bookPayment(store, openPayment(store, { shopId, memberId: RESIDENT, amount, fromBalance, claimId, discount: claimId ? 500 : 0, createdAt: at }), at)
  } })),
  ...booked.map(([daysOld, productId, inDays, time, fate]) => ({
    at: daysAgo(daysOld), happen: (at: string) => order(store, productId, dayAfter(dayOf(at), inDays), time, fate, at),
  })),
  ...held.flatMap(([daysOld, templateId, used]) => {
    let card: Card
    const bought = { at: noonAgo(daysOld), happen: (at: string) => {
      const template = store.find(cardTemplates, templateId)!
      card = issueCard(store, template, { memberId: RESIDENT, paid: template.price, method: 'wechat', at })
    } }
    return [bought, ...used.map(([daysOld, amount]) => ({ at: noonAgo(daysOld), happen: (at: string) => { card = useCard(store, card, { amount, at }) } }))]
  }),
]

function order(store: Store, productId: number, day: string, time: string, fate: Fate, createdAt: string) {
  const { name, price, shopId, type } = store.find(products, productId)!
  const verifyCode = String(20000000 + productId)
  const made = store.add(orders, {
    number: `${dayOf(createdAt).replaceAll('-', '')}${verifyCode}`, verifyCode, shopId, memberId: RESIDENT, type, total: price,
    lines: [{ productId, name, choices: [], price, quantity: 1 }], day, time, phone: '13800000001', createdAt,
    ...type === 3 && { address: '咸宁市咸安区淦河大道95号淦河上院' },
  })
  if (fate === 'cancelled') store.change(orders, made.id, { state: 'cancelled' })
  if (fate === 'done') writeOff(store, made, new Date(`${day}T${time}`).toISOString())
}
