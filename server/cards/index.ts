/** The member cards that shops sell. */
import { area, get } from '../area'
import type { Call } from '../call'
import { yuan } from '../money/amounts'
import { products } from '../products/tables'
import { shops } from '../shops/tables'
import type { Store } from '../store'
import { validDaysOf } from './holding'
import { cardTemplates, type CardKind, type CardTemplate } from './tables'

export const cards = area({
  cardTemplatesPublic: get(listOffered),
  cardTemplates: get(listOffered),
})

export const cardKindNames: Record<CardKind, string> = { 1: '储值卡', 2: '次卡', 3: '期限卡' }

function listOffered(call: Call) {
  const { store } = call
  return { list: cardsOf(store, call.number('business_id')).map(template => cardTemplateRecord(store, template)) }
}

export const cardsOf = (store: Store, shopId: number | undefined) =>
  store.all(cardTemplates, { shopId, listed: true })

/** The shop's page and the card shop read the same card under names of their own. */
function cardTemplateRecord(store: Store, template: CardTemplate) {
  const { id, name, kind, price, value = 0, gift = 0, uses = 0, period, description } = template
  const shop = store.find(shops, template.shopId)
  return {
    id,
    name,
    card_type: kind,
    card_type_name: cardKindNames[kind],
    price: yuan(price),
    description,
    face_value: yuan(value),
    gift_value: yuan(gift),
    balance: yuan(value + gift),
    total_count: uses,
    times: uses,
    service_product_name: store.find(products, template.productId)?.name ?? '',
    ...period && durationOf(period),
    valid_days: validDaysOf(template),
    business_id: template.shopId,
    business_name: shop?.name ?? '',
    business_logo: shop?.logo ?? '',
  }
}

/** Its unit is 1 a day, 2 a week, 3 a month; a year goes as twelve of them. */
function durationOf({ unit, count }: NonNullable<CardTemplate['period']>) {
  if (unit === 'year') return { duration_value: count * 12, duration_unit: 3 }
  return { duration_value: count, duration_unit: { day: 1, week: 2, month: 3 }[unit] }
}

/** What a card gives, in a few words. */
export function cardBenefit(template: CardTemplate): string {
  const { kind, price, value = 0, gift = 0, uses = 0, period } = template
  if (kind === 1) return `充${yuan(price)}得${yuan(value + gift)}`
  if (kind === 2) return `${uses}次可用`
  return period ? `${validDaysOf(template)}天不限次` : '不限次'
}
