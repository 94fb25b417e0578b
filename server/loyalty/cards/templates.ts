/** The cards that a merchant defines. Those that were issued keep the terms of their day. */
import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import { cardKindNames, templateRecord } from './record'
import { type CardKind, type CardTemplate, cardTemplates } from './tables'
import { cardKindsOf, isOffered } from './trades'

type Terms = Omit<CardTemplate, 'id' | 'shopId' | 'kind' | 'listed' | 'createdAt' | 'description'> & { description?: string }

const units = ['day', 'week', 'month', 'year'] as const

export const listTemplates = (call: MerchantCall<Paging>) =>
  call.pageOf(cardTemplates, { shopId: call.ownShop.id }, '-id', template => templateRecord(call.store, template))

export function showTemplate(call: MerchantCall) {
  const template = ownTemplate(call)
  // A period card goes by its period; what was typed beside it comes back as it was.
  return { ...templateRecord(call.store, template), valid_days: template.validDays }
}

export function createTemplate(call: MerchantCall<CardTerms & { card_type: number }>) {
  const { store, ownShop: { id: shopId } } = call
  const kind = call.count('卡类型', 1, 3, 'card_type') as CardKind | undefined ?? refuse('请选择卡类型')
  mustSell(call, kind)
  return { id: store.add(cardTemplates, { ...termsOf(call, kind), kind, shopId }).id }
}

export function updateTemplate(call: MerchantCall<CardTerms>) {
  const { id, kind } = ownTemplate(call)
  call.store.change(cardTemplates, id, termsOf(call, kind))
}

export function toggleTemplate(call: MerchantCall) {
  const template = ownTemplate(call)
  const listed = !isOffered(call.store, template)
  if (listed) mustSell(call, template.kind)
  if (listed && template.productId && !call.store.has(products, { id: template.productId, onSale: true })) refuse('卡里的项目已下架，请先上架')
  call.store.change(cardTemplates, template.id, { listed })
  return { status: Number(listed) }
}

function mustSell(call: MerchantCall, kind: CardKind) {
  if (!cardKindsOf(call.ownShop).includes(kind)) refuse(`当前业态不支持${cardKindNames[kind]}`)
}

const ownTemplate = (call: MerchantCall) => call.store.first(cardTemplates, { id: call.pathId(), shopId: call.ownShop.id }) ?? refuse('会员卡模板不存在')

interface CardTerms {
  name?: string
  price?: Yuan
  valid_days?: number
  description?: string
  face_value?: Yuan
  gift_value?: Yuan
  total_count?: number
  duration_type?: string
  duration_count?: number
  service_product_id?: Id
}

function termsOf(call: MerchantCall<CardTerms>, kind: CardKind): Terms {
  return {
    name: call.text('name').slice(0, 50) || refuse('请填写卡名称'),
    price: call.fen('price') ?? refuse('请填写售价'),
    validDays: call.count('有效天数', 0, 36500, 'valid_days') ?? 0,
    ...'description' in call.fields && { description: call.text('description').slice(0, 200) },
    value: kind === 1 ? call.fen('face_value') || refuse('面值须大于0') : undefined,
    gift: kind === 1 ? call.fen('gift_value') ?? 0 : undefined,
    uses: kind === 2 ? call.count('总次数', 1, 9999, 'total_count') ?? refuse('请填写总次数') : undefined,
    period: kind === 3 ? periodIn(call) : undefined,
    productId: kind === 1 ? undefined : serviceIn(call),
  }
}

function periodIn(call: Call<{ duration_type?: string; duration_count?: number }>) {
  const unit = units.find(unit => unit === call.text('duration_type')) ?? refuse('请选择期限类型')
  return { unit, count: call.count('期限数量', 1, 999, 'duration_count') ?? 1 }
}

const serviceIn = (call: MerchantCall<{ service_product_id?: Id }>) =>
  call.store.first(products, { id: call.number('service_product_id'), shopId: call.ownShop.id })?.id ?? refuse('请选择服务项目')
