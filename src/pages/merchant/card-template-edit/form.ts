/** What a merchant types to define a card, and what is sent of it. */
import { optionalYuan, typedYuan } from '@/shared/format'
import { type RawOf, textOf } from '@/shared/records/fields'
import type { DataOf } from '@/types/call'
import type { CardKind } from '@/types/card'
import type { Id } from '@/types/id'

type PeriodUnit = 'day' | 'week' | 'month' | 'year'

export interface TemplateForm {
  card_type: CardKind
  name: string
  price: string
  face_value: string
  gift_value: string
  total_count: string
  service_product_id: Id | null
  service_product_name: string
  duration_type?: PeriodUnit
  duration_count: string
  valid_days: string
  description: string
}

export const emptyForm = (): TemplateForm => ({
  card_type: 1, name: '', price: '', face_value: '', gift_value: '', total_count: '',
  service_product_id: null, service_product_name: '', duration_count: '1', valid_days: '0', description: '',
})

export const formOf = (raw: RawOf<DataOf<`GET /api/card-template/detail/${string}`>>): TemplateForm => ({
  card_type: raw.card_type as CardKind,
  name: textOf(raw, 'name'),
  price: textOf(raw, 'price'),
  face_value: textOf(raw, 'face_value'),
  gift_value: textOf(raw, 'gift_value'),
  total_count: textOf(raw, 'total_count'),
  service_product_id: raw.service_product_id as Id ?? null,
  service_product_name: textOf(raw, 'service_product_name'),
  duration_type: textOf(raw, 'duration_type') as PeriodUnit || undefined,
  duration_count: textOf(raw, 'duration_count') || '1',
  valid_days: textOf(raw, 'valid_days') || '0',
  description: textOf(raw, 'description'),
})

/** What belongs to another kind goes; the period stays for when one comes back to it. */
export function withKind(form: TemplateForm, card_type: CardKind): TemplateForm {
  return {
    ...form, card_type,
    ...card_type !== 1 && { face_value: '', gift_value: '' },
    ...card_type !== 2 && { total_count: '' },
    ...card_type === 1 && { service_product_id: null, service_product_name: '' },
  }
}

const countOf = (text: string) => Math.trunc(typedYuan(text) ?? 0)

export function missingIn(form: TemplateForm): string {
  if (!form.name.trim()) return '请输入卡名称'
  if (typedYuan(form.price) === undefined) return '请输入售价'
  if (form.card_type === 1) return typedYuan(form.face_value) ? '' : '请输入面值'
  if (!form.service_product_id) return '请选择关联服务项目'
  if (form.card_type === 2) return countOf(form.total_count) > 0 ? '' : '请输入总次数'
  return form.duration_type ? '' : '请选择期限类型'
}

/** What a member pays, and what they find on their card. */
export const creditOf = ({ face_value, gift_value }: TemplateForm) => (typedYuan(face_value) ?? 0) + (typedYuan(gift_value) ?? 0)

/** The kind is settled when the card is made. */
export function bodyOf(form: TemplateForm) {
  const { name, price, valid_days, description, service_product_id, duration_type } = form
  const common = { name, price: typedYuan(price), valid_days: countOf(valid_days), description: description || null }
  if (form.card_type === 1) return { ...common, face_value: typedYuan(form.face_value), gift_value: optionalYuan(form.gift_value) }
  if (form.card_type === 2) return { ...common, service_product_id, total_count: countOf(form.total_count) }
  return { ...common, service_product_id, duration_type, duration_count: countOf(form.duration_count) || 1 }
}
