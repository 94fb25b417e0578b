/** A card, and what it is made from, in the words of the pages. */
import type { Fen } from '../../../src/types/numbers'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOf, timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { shopMembers } from '../members/tables'
import { validDaysOf } from './holding'
import type { Card, CardKind, CardTemplate } from './tables'
import { isOffered } from './trades'

export const cardKindNames: Record<CardKind, string> = { 1: '储值卡', 2: '次卡', 3: '期限卡' }

const serviceName = (store: Store, { productId }: Pick<Card, 'productId'>) => store.find(products, productId)?.name ?? ''

/** The merchant's list, their form, the shop's page and the card shop read the same template, partly under names of their own. */
export function templateRecord(store: Store, template: CardTemplate) {
  const { id, name, kind, price, value = 0, gift = 0, uses = 0, period, description, shopId } = template
  const shop = store.find(shops, shopId)
  const service = serviceName(store, template)
  return {
    id,
    name,
    card_name: name,
    card_type: kind,
    card_type_name: cardKindNames[kind],
    status: isOffered(store, template) ? 1 : 0,
    price: inYuan(price),
    description,
    face_value: inYuan(value),
    gift_value: inYuan(gift),
    balance: inYuan(value + gift),
    total_count: uses,
    times: uses,
    service_product_id: template.productId ?? null,
    service_product_name: service,
    service_name: service,
    ...period && durationOf(period),
    duration_days: period ? validDaysOf(template) : 0,
    valid_days: validDaysOf(template),
    business_id: shopId,
    business_name: shop?.name ?? '',
    business_logo: shop?.logo ?? '',
  }
}

/** Residents read a unit of 1 a day, 2 a week, 3 a month; a year goes as twelve of them. */
function durationOf({ unit, count }: NonNullable<CardTemplate['period']>) {
  const given = { duration_type: unit, duration_count: count }
  if (unit === 'year') return { ...given, duration_value: count * 12, duration_unit: 3 }
  return { ...given, duration_value: count, duration_unit: { day: 1, week: 2, month: 3 }[unit] }
}

/** What a card gives, in a few words. */
export function cardBenefit(template: CardTemplate): string {
  const { kind, price, value = 0, gift = 0, uses = 0, period } = template
  if (kind === 1) return `充${inYuan(price)}得${inYuan(value + gift)}`
  if (kind === 2) return `${uses}次可用`
  return period ? `${validDaysOf(template)}天不限次` : '不限次'
}

/** Whether a card can be used now, and why not. Pages colour it by its number. */
export function standingOf(card: Card, now = new Date().toISOString()) {
  if (card.disabled) return { status: 4, text: '已停用' }
  if (card.expiresAt && card.expiresAt < now) return { status: 3, text: '已过期' }
  if (card.startsAt > now) return { status: 2, text: '未生效' }
  if (card.kind === 2 && !card.usesLeft) return { status: 2, text: '已用完' }
  return { status: 1, text: '正常' }
}

/** What every view of a card has. */
export function cardRecord(store: Store, card: Card) {
  const { id, number, kind, name, balance, usesLeft, uses, startsAt, expiresAt, createdAt } = card
  return {
    id,
    card_id: id,
    card_no: number,
    card_type: kind,
    card_type_name: cardKindNames[kind],
    card_type_text: cardKindNames[kind],
    card_name: name,
    template_name: name,
    balance: inYuan(balance),
    remaining_count: usesLeft,
    total_count: uses,
    start_date: dayOf(startsAt),
    expire_date: expiresAt ? dayOf(expiresAt) : '',
    service_product_name: serviceName(store, card),
    created_at: timeText(createdAt),
  }
}

/** The holder as the shop knows them. */
export function holderRecord(store: Store, { shopId, memberId }: Pick<Card, 'shopId' | 'memberId'>) {
  const member = store.find(members, memberId)
  const known = store.first(shopMembers, { shopId, memberId })
  return { member_id: memberId, member_name: known?.name ?? member?.nickname ?? '', member_phone: known?.phone ?? '' }
}

/** What a use costs beside the service alone: "合12.8元一次，单买15元，一共省22元". */
export function usesCompared({ price = 0, uses, productId }: CardTemplate, sold: readonly Pick<Product, 'id' | 'price'>[]): string {
  const single = sold.find(({ id }) => id === productId)?.price
  const saved = single && uses ? single * uses - price : 0
  return saved > 0 ? `合${yuanWords(Math.round(price / uses!) as Fen)}元一次，单买${yuanWords(single!)}元，一共省${yuanWords(saved as Fen)}元` : ''
}
