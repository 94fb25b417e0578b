/** What the sum of a payment doesn't tell its shop. */
import { yuanWords } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import type { Card, CardMove } from '../../loyalty/cards/tables'
import { giftText } from '../../promotion/coupons/record'
import type { Payment } from './tables'

/** "用券抵¥6", or the gift that was handed over for it. What the operator's own coupon takes off reaches the shop all the same. */
export const couponText = (store: Store, { claimId, discount, madeUp }: Payment): string =>
  discount > madeUp ? `用券抵¥${yuanWords(discount - madeUp)}` : giftText(store, claimId)

export const cardText = (kind: CardMove['kind'], { name }: Pick<Card, 'name'>) => `${kind === 'sale' ? '办卡' : '充值'}：${name}`
