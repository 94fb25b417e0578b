import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, integer, list, number, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'
import type { OrderPart } from '../../sales/payments/tables'

/** 1 stored value, 2 a number of uses, 3 a period. */
export type CardKind = 1 | 2 | 3

/** A member card that a shop sells. */
export const cardTemplates = table('cardTemplates', {
  id: id(),
  shopId: number<ShopId>(),
  name: text().notNull(),
  kind: integer().$type<CardKind>().notNull(),
  price: number<Fen>(),
  /** A stored-value card holds its value and the gift. */
  value: integer().$type<Fen>(),
  gift: integer().$type<Fen>(),
  uses: integer(),
  period: record<{ unit: 'day' | 'week' | 'month' | 'year'; count: number }>(),
  /** The service that a count or period card is for. */
  productId: integer(),
  /** After the purchase; 0 is without end. A period card goes by its period. */
  validDays: count(),
  description: words(),
  listed: flag(true),
  createdAt: time(),
}, row => [index('cardTemplates_shop').on(row.shopId)])
export type CardTemplate = Row<typeof cardTemplates>

export type PayMethod = 'wechat' | 'alipay' | 'cash' | 'transfer' | 'gift'

/** A card in a member's hands, with the terms of its day: later changes of the template leave it alone. */
export const cards = table('cards', {
  id: id(),
  /** "MC" and ten digits; its QR code holds nothing else. */
  number: text().notNull(),
  shopId: number<ShopId>(),
  memberId: number<MemberId>(),
  templateId: number(),
  name: text().notNull(),
  kind: integer().$type<CardKind>().notNull(),
  productId: integer(),
  /** Stored value in fen, or uses, that are left; each is the sum of the card's movements. */
  balance: count<Fen>(),
  usesLeft: count(),
  /** How many uses were bought. */
  uses: count(),
  startsAt: time(),
  expiresAt: text(),
  disabled: flag(),
  createdAt: time(),
}, row => [uniqueIndex('cards_number').on(row.number), index('cards_shop').on(row.shopId, row.createdAt), index('cards_member').on(row.memberId, row.shopId)])
export type Card = Row<typeof cards>

/** A card was sold, filled, or used at the counter. */
export const cardMoves = table('cardMoves', {
  id: id(),
  cardId: number(),
  shopId: number<ShopId>(),
  memberId: number<MemberId>(),
  kind: text().$type<'sale' | 'recharge' | 'use'>().notNull(),
  /** In fen and in uses; below zero they were taken off. */
  amount: count<Fen>(),
  uses: count(),
  balance: count<Fen>(),
  usesLeft: count(),
  /** In fen, what somebody spends with a use: the sum that it takes off, or its share of the card's price. */
  worth: count(),
  /** The orders that the counter named with a use. Without any it was for something else. */
  paidFor: list<OrderPart>(),
  /** What the shop was paid for it: only this counts as takings. */
  paid: count<Fen>(),
  method: text().$type<PayMethod>(),
  staffId: integer(),
  remark: words(),
  at: time(),
}, row => [
  index('cardMoves_card').on(row.cardId, row.id), index('cardMoves_shop').on(row.shopId, row.kind, row.at), index('cardMoves_visitor').on(row.shopId, row.memberId, row.kind, row.at),
  index('cardMoves_member').on(row.memberId, row.at),
])
export type CardMove = Row<typeof cardMoves>

/** What a resident is about to pay for: the card on the terms that they were shown, or a sum that goes on one of theirs. */
export const cardOrders = table('cardOrders', {
  id: id(),
  memberId: number<MemberId>(),
  template: record<CardTemplate>(),
  cardId: integer(),
  /** In fen: what the card gains by it. */
  amount: count<Fen>(),
  at: time(),
})
