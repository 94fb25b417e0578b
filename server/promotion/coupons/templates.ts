/** What a shop makes of coupons: each is defined once here, and claimed many times. */
import { couponRate } from '../../../src/shared/coupon'
import type { Yuan } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { isClosed } from '../../catalog/shops/closed'
import type { Shop } from '../../catalog/shops/tables'
import { area, del, get, post, put } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, endOf, isDay, startOf } from '../../core/town-time'
import { checkThreshold } from './changes'
import { hasEnded } from './period'
import { couponValue, isClaimable, restsSince } from './record'
import { type Coupon, type CouponKind, coupons, type ScopeItem, type ScopeKind } from './tables'

declare module '../../core/calls' { interface Areas { template: typeof templateAnswers } }
export const templateAnswers = area({
  merchantCouponList: get(listTemplates),
  merchantCouponCreate: post((call: MerchantCall<CouponTerms>) => ({ id: call.store.add(coupons, { ...wanted(call), shopId: call.ownShop.id, plaza: call.flag('is_plaza') ?? false }).id })),
  merchantCouponDetail: get('/:id', (call: MerchantCall) => templateRecord(call.store, ownTemplate(call))),
  // Whether it stands on the plaza was settled when it was made.
  merchantCouponUpdate: [put('/:id', change), put('/:id/status', switchTemplate), del('/:id', remove)],
  merchantCouponPlazaList: get((call: MerchantCall) => ownTemplates(call).filter(({ plaza }) => plaza).map(coupon => plazaRecord(call.store, coupon))),
  merchantCouponPlaza: [get('/:id', (call: MerchantCall) => templateRecord(call.store, ownTemplate(call))), put('/:id', change), del('/:id', remove)],
})

export const kindNames: Record<CouponKind, string> = { 1: '满减券', 2: '折扣券', 3: '代金券', 4: '礼品券', 5: '现金红包' }

const MOST = 1e6
const MOST_AT_ONCE = 100

/** Red packets have pages of their own. */
export const couponsMadeBy = (store: Store, shopId: number) =>
  store.all(coupons, { shopId, kind: [1, 2, 3, 4] }, { order: ['-createdAt', '-id'] })

const ownTemplates = (call: MerchantCall) => couponsMadeBy(call.store, call.ownShop.id)

const ownTemplate = (call: MerchantCall): Coupon =>
  call.store.first(coupons, { id: call.pathId(), shopId: call.ownShop.id, kind: [1, 2, 3, 4] }) ?? refuse('优惠券不存在')

function listTemplates(call: MerchantCall<{ type?: number | string; status?: number } & Paging>) {
  if (call.text('type') === 'bindable') return { ...call.whole(bindableCoupons(call.store, call.tendedShop).map(coupon => templateRecord(call.store, coupon))), stats: undefined }
  const all = ownTemplates(call)
  const status = call.number('status')
  const kind = call.number('type')
  const chosen = all.filter(coupon => (status === undefined || Number(coupon.active) === status) && (!kind || coupon.kind === kind))
  const active = all.filter(coupon => isClaimable(call.store, coupon)).length
  const issued = all.reduce((sum, { claimed }) => sum + claimed, 0)
  return {
    ...call.whole(chosen.map(coupon => templateRecord(call.store, coupon))),
    stats: { total: all.length, active_count: active, inactive_count: all.length - active, total_issued: issued },
  }
}

/** The gifts that may come with a product, as long as there are any. */
export const bindableCoupons = (store: Store, { id: shopId }: Shop): Coupon[] =>
  store.all(coupons, { shopId, kind: 4 }, { order: ['-createdAt', '-id'] }).filter(coupon => isClaimable(store, coupon))

function templateRecord(store: Store, coupon: Coupon) {
  const rests = restsSince(store, coupon)
  const left = coupon.total < 0 ? -1 : Math.max(0, coupon.total - coupon.claimed)
  return {
    id: coupon.id,
    title: coupon.title,
    discount_type: coupon.kind,
    discount_type_name: kindNames[coupon.kind],
    discount_value: couponValue(coupon),
    min_amount: inYuan(coupon.minSpend),
    total_count: coupon.total,
    issued_count: coupon.claimed,
    remain_count: left,
    remaining: left,
    per_limit: coupon.perMember,
    batch_size: coupon.batchSize,
    valid_type: coupon.validDays ? 2 as const : 1 as const,
    valid_start: coupon.validFrom && dayOf(coupon.validFrom),
    valid_end: coupon.validUntil && dayOf(coupon.validUntil),
    valid_days: coupon.validDays,
    scope_type: coupon.scopeKind,
    scope_type_name: coupon.scope.length ? '指定商品' : '全场通用',
    scope_ids: coupon.scope.length ? JSON.stringify(coupon.scope) : null,
    is_plaza: coupon.plaza ? 1 : 0,
    status: coupon.active ? 1 : 0,
    status_name: rests ?? '领取中',
    statusText: rests ?? '上架中',
    statusColor: rests ? '#8e8e93' : '#0a9f6b',
  }
}

/** On the plaza a coupon may also have ended, or rest with its shop. */
const plazaRecord = (store: Store, coupon: Coupon) =>
  ({ ...templateRecord(store, coupon), status: hasEnded(coupon) ? 3 : !coupon.active ? 0 : isClosed(store, coupon.shopId) ? 2 : 1 })

interface CouponTerms {
  title?: string
  discount_type?: number
  total_count?: number
  batch_size?: number
  discount_value?: Yuan
  min_amount?: Yuan
  per_limit?: number
  valid_type?: number
  valid_days?: number
  valid_start?: string
  valid_end?: string
  scope_type?: number
  scope_ids?: unknown
  is_plaza?: Switch
  status?: Switch
}

/** The terms as the shop's forms send them. */
function wanted(call: MerchantCall<CouponTerms>) {
  const title = call.text('title') || refuse('请输入优惠券名称')
  if (title.length > 50) refuse('优惠券名称不能超过50字')
  const kind = call.count('优惠类型', 1, 4, 'discount_type') as CouponKind ?? refuse('请选择优惠类型')
  const total = call.number('total_count') === -1 ? -1 : call.count('发行总量', 1, MOST, 'total_count') ?? -1
  const batchSize = call.count('每包张数', 1, MOST_AT_ONCE, 'batch_size') ?? 1
  if (total > 0 && total < batchSize) refuse('发行总量不能少于每包张数')
  const terms = { kind, value: valueOf(call, kind), minSpend: call.fen('min_amount') ?? 0 }
  checkThreshold(terms)
  return {
    title, total, batchSize, ...terms,
    perMember: call.count('每人限领', 1, MOST, 'per_limit') ?? 1,
    ...periodOf(call),
    scopeKind: call.count('适用范围', 1, 3, 'scope_type') as ScopeKind ?? 1,
    scope: scopeOf(call),
  }
}

/** Fen, or for a rate the percent that remain: it comes as 8.5, from the ready templates as 88. */
export function valueOf(call: Call<{ discount_value?: Yuan; coupon_value?: Yuan }>, kind: CouponKind, name: 'discount_value' | 'coupon_value' = 'discount_value'): number {
  if (kind !== 2) {
    const value = call.fen(name) ?? 0
    return value || kind === 4 ? value : refuse('请输入优惠金额')
  }
  const percent = couponRate(call.number(name) ?? 0) * 10
  if (!(percent > 0 && percent < 100)) refuse('折扣须在0到10折之间')
  return Math.abs(percent - Math.round(percent)) < 1e-6 ? Math.round(percent) : refuse('折扣最多一位小数，如8.5')
}

/** Dates beside a number of days don't count; the last day counts to its end. */
function periodOf(call: Call<{ valid_type?: number; valid_days?: number; valid_start?: string; valid_end?: string }>) {
  const none = { validFrom: null, validUntil: null, validDays: null }
  if (call.number('valid_type') === 2) return { ...none, validDays: call.count('有效天数', 1, 3650, 'valid_days') ?? refuse('请输入有效天数') }
  const [from, until] = (['valid_start', 'valid_end'] as const).map(name => call.text(name).slice(0, 10))
  if (!isDay(from) || !isDay(until)) refuse('请选择有效期的开始和结束时间')
  if (until < from) refuse('结束日期不能早于开始日期')
  return { ...none, validFrom: startOf(from), validUntil: endOf(until) }
}

function scopeOf(call: MerchantCall<{ scope_type?: number; scope_ids?: unknown }>): ScopeItem[] {
  if (call.number('scope_type') !== 2) return []
  const given = call.field('scope_ids')
  let items: unknown
  try {
    items = typeof given === 'string' ? JSON.parse(given) : given ?? []
  } catch {
    refuse('所选商品有误')
  }
  const scope = (Array.isArray(items) ? items : refuse('所选商品有误')).map(item => ({ type: String(item?.type).slice(0, 20), id: Number(item?.id) }))
  const known = new Set(call.store.all(products, { shopId: call.ownShop.id, id: scope.map(({ id }) => id) }).map(({ id }) => id))
  if (!scope.every(({ id }) => known.has(id))) refuse('所选商品不存在或不属于本店')
  // Whoever looks at coupons reads all of it: each product once.
  return [...new Map(scope.map(item => [item.id, item])).values()]
}

function change(call: MerchantCall<CouponTerms>) {
  const { id } = ownTemplate(call)
  call.store.change(coupons, id, wanted(call))
}

function switchTemplate(call: MerchantCall<{ status: Switch }>) {
  call.store.change(coupons, ownTemplate(call).id, { active: call.flag('status') ?? refuse('缺少状态') })
  return null
}

function remove(call: MerchantCall) {
  const { id, claimed } = ownTemplate(call)
  if (claimed) refuse('已有用户领取，无法删除，可以先下架')
  call.store.change(products, { giftCouponId: id }, { giftCouponId: null })
  call.store.remove(coupons, id)
}
