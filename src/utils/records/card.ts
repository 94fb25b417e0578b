/*
 * Turns a row of the public card templates into the app's record, with 0 for missing numbers.
 * Without a balance, face value and gift value are added: 100 and 20 give 120.
 */
import type { RowOf } from '@/types/call'
import type { CardKind, CardTemplate } from '@/types/card'
import { idOf, numberOf, type RawOf, textOf } from '../../shared/records/fields'

export function readCardTemplate(raw: RawOf<RowOf<'GET /api/card/templates/public'>>): CardTemplate {
  return {
    id: idOf(raw, 'id') ?? 0,
    name: textOf(raw, 'name', 'card_name'),
    card_type: numberOf(raw, 'card_type') as CardKind,
    price: numberOf(raw, 'price'),
    balance: numberOf(raw, 'balance') || numberOf(raw, 'face_value') + numberOf(raw, 'gift_value'),
    times: numberOf(raw, 'times', 'total_count'),
    valid_days: numberOf(raw, 'valid_days'),
  }
}
