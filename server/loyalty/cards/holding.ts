/** Cards in the hands of members: every sale, filling and use changes the card and leaves its movement. */
import { randomInt } from 'node:crypto'
import type { Fen, MemberId } from '../../../src/types/numbers'
import { moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, endOf, startOf } from '../../core/town-time'
import { enterCard } from '../../sales/bookkeeping/entering'
import type { Order } from '../../sales/orders/tables'
import { partsOf } from '../../sales/orders/to-pay'
import { renewVisit } from '../../sales/purchases/recalculate'
import { type Card, type CardMove, cardMoves, cards, type CardTemplate, type PayMethod } from './tables'

const daysOf = { day: 1, week: 7, month: 30, year: 365 }

interface Purchase { memberId: MemberId; /** In fen; nothing for a card that was issued by hand. */ paid: number; method: PayMethod; staffId?: number; remark?: string; at?: string }

const now = () => new Date().toISOString()

export const validDaysOf = ({ period, validDays }: CardTemplate) => period ? period.count * daysOf[period.unit] : validDays

export function issueCard(store: Store, template: CardTemplate, { memberId, at = now(), ...purchase }: Purchase): Card {
  const { id: templateId, shopId, name, kind, productId, value = 0, gift = 0, uses = 0 } = template
  const days = validDaysOf(template)
  const expiresAt = days ? endOf(dayAfter(dayOf(at), days)) : undefined
  return store.transaction(() => {
    // Both days count as a whole: a clock that is set back makes no card of the future.
    const card = store.add(cards, { number: newNumber(store), shopId, memberId, templateId, name, kind, productId, uses, startsAt: startOf(dayOf(at)), expiresAt, createdAt: at })
    return moveCard(store, card, { ...purchase, kind: 'sale', amount: kind === 1 ? value + gift : 0, uses: kind === 2 ? uses : 0, at })
  })
}

/** `amount` is what the card gains, `paid` what the shop gets for it. */
export const rechargeCard = (store: Store, card: Card, recharge: Omit<Purchase, 'memberId'> & { amount: Fen }): Card =>
  moveCard(store, usable(card), { ...recharge, kind: 'recharge' })

/** Takes an amount off a stored-value card, one use off a count card, and notes a visit on a period card: for the orders that the counter named, or something else. */
export function useCard(store: Store, card: Card, { amount = 0, at = now(), ...about }: Pick<Partial<CardMove>, 'amount' | 'staffId' | 'remark' | 'at'>, named: Order[] = []): Card {
  usable(card, at)
  if (card.kind === 1 && amount <= 0) refuse('请输入消费金额')
  if (card.kind === 1 && amount > card.balance) refuse('余额不足')
  if (card.kind === 2 && card.usesLeft < 1) refuse('次数已用完')
  const worth = card.kind === 1 ? amount : shareOf(card, priceOf(store, card), store.count(cardMoves, { cardId: card.id, kind: 'use' }))
  const paidFor = partsOf(store, named, { price: card.productId ? pieceOf(card, named[0])?.price ?? 0 : amount, worth })
  return store.transaction(() => {
    const used = moveCard(store, card, { ...about, at, kind: 'use', worth, paidFor, amount: card.kind === 1 ? -amount : 0, uses: card.kind === 2 ? -1 : 0 })
    renewVisit(store, card.shopId, card.memberId, at)
    return used
  })
}

/** What of an order one use of a card pays for. */
export const pieceOf = ({ productId }: Card, order?: Order) => order?.lines.find(line => line.productId === productId)

/** What its holder paid for it. */
export const priceOf = (store: Store, card: Card) => store.first(cardMoves, { cardId: card.id, kind: 'sale' })?.paid ?? 0

/** What a use is of the price, after so many others. The last one takes the odd fen; where nobody counts uses, the first takes all. */
export function shareOf({ kind, uses }: Card, price: number, before: number): number {
  if (kind === 3) return before ? 0 : price
  const share = Math.floor(price / uses)
  return before === uses - 1 ? price - share * before : share
}

function usable(card: Card, at = now()): Card {
  if (card.disabled) refuse('此卡已停用')
  if (card.startsAt > at) refuse('卡尚未生效')
  if (card.expiresAt && card.expiresAt < at) refuse('卡已过期')
  return card
}

function moveCard(store: Store, card: Card, move: Pick<CardMove, 'kind'> & Partial<CardMove>): Card {
  const { id: cardId, shopId, memberId } = card
  const balance = card.balance + (move.amount ?? 0)
  const usesLeft = card.usesLeft + (move.uses ?? 0)
  store.transaction(() => {
    store.change(cards, cardId, { balance, usesLeft })
    const moved = store.add(cardMoves, { ...move, cardId, shopId, memberId, balance, usesLeft })
    if (moved.paid) enterCard(store, card, moved)
    // Cash stays in the shop's own till.
    const isOurs = move.method === 'wechat' || move.method === 'alipay'
    if (move.paid && isOurs) {
      const reason = move.kind === 'sale' ? 'card' : 'recharge'
      moveMoney(store, { from: outside, to: walletOf('shop', shopId), amount: move.paid, reason, note: card.name, referenceId: moved.id, at: moved.at })
    }
  })
  return { ...card, balance, usesLeft }
}

/** Nobody can guess it from another card's. */
function newNumber(store: Store): string {
  const number = `MC${String(randomInt(1e10)).padStart(10, '0')}`
  return store.has(cards, { number }) ? newNumber(store) : number
}
