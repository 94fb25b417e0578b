/** The town's shops as anybody may look them up. */
import { and, desc, eq, inArray, type SQL, sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { obstacleOf } from '../../billing/wechat-pay'
import { area, get, post, sameAs } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import { couponsOfShops } from '../../promotion/offers/open'
import { type Place, placeOf } from '../../tools/geography/place'
import { rowsIn } from '../../tools/geography/regions'
import { findPage } from '../full-text/find-page'
import { categoryIdOf, shopCategories } from './categories'
import { shopRecord } from './record'
import { wantedIn } from './search'
import { type BusinessType, shops, technicians } from './tables'

interface BrainSearch extends Paging {
  category_id?: Id
  cid?: number
  keyword?: string
  business_type?: string
  district_code?: string
  sort?: string
  type?: string
}

declare module '../../core/calls' { interface Areas { shop: typeof shopAnswers } }
export const shopAnswers = area({
  merchantList: [get(listShops), post(listShops)],
  brainMerchants: sameAs('merchantList'),
  brainNearby: sameAs('merchantList'),
  brainServices: sameAs('merchantList'),
  merchantDetail: get('/:id', showShop),
  brainMerchantDetail: sameAs('merchantDetail'),
  brainSearch: get((call: Call<BrainSearch>) => ({ results: { businesses: listShops(call).list } })),
  technicianList: get(listTechnicians),
  categoryList: get(() => shopCategories),
  brainCategories: get(() => shopCategories),
  businessCategoryList: get(() => shopCategories),
})

/** With the reason why nobody can pay it through the app, if there is one. */
function showShop(call: Call) {
  const shop = findShop(call, call.pathId())
  return { ...shopRecord(call.store, shop, placeOf(call), call.maybeMember), payment_obstacle: obstacleOf(call.backend, shop.id) }
}

const findShop = (call: Call, id: number) => call.store.find(shops, id) ?? refuse('商家不存在')

function listShops(call: Call<{ category_id?: Id; cid?: number; keyword?: string; business_type?: string; district_code?: string; sort?: string } & Paging>) {
  const near = placeOf(call)
  const category = categoryIdOf(call.number('category_id', 'cid'))
  const page = findPage(call, shops, {
    kind: 'shop',
    wanted: wantedIn(call.text('keyword')),
    where: and(
      ofKind(call.text('business_type')), category ? eq(shops.categoryId, category) : undefined,
      rowsIn(shops.districtCode, call.text('district_code')),
    ),
    order: orderAsked(call, near),
  })
  // With its shop, a coupon moves no row when it comes.
  const offered = couponsOfShops(call, page.list.map(({ id }) => id))
  const list = page.list.map(shop => ({ ...shopRecord(call.store, shop, near, call.maybeMember), recommended_coupon: offered[shop.id] ?? null }))
  return { ...page, list, pagination: { total: page.total } }
}

const ofKind = (kind: string): SQL | undefined =>
  kind ? inArray(shops.type, kind === 'service' ? [2, 3] : [Number(kind) as BusinessType]) : undefined

/** By what was asked for; else a search keeps its best answers first, and everything else starts at the asker. */
function orderAsked(call: Call<{ sort?: string; keyword?: string }>, near?: Place): SQL | undefined {
  const sort = call.text('sort') || (call.text('keyword') ? '' : 'distance')
  if (sort === 'sales') return desc(shops.monthlySales)
  if (sort === 'rating') return desc(shops.score)
  return sort === 'distance' && near ? distanceFrom(near) : undefined
}

/** Sorts as the true distance does, within a country; a shop without a position comes last. */
function distanceFrom({ latitude, longitude }: Place): SQL {
  const narrowing = Math.cos(latitude * Math.PI / 180) ** 2
  const [north, east] = [sql`(${shops.latitude} - ${latitude})`, sql`(${shops.longitude} - ${longitude})`]
  return sql`${shops.latitude} is null, ${north} * ${north} + ${east} * ${east} * ${narrowing}`
}

function listTechnicians(call: Call<{ business_id?: ShopId | string }>) {
  const shopId = call.number('business_id') ?? refuse('缺少商家')
  const list = call.store.all(technicians, { shopId })
  return { list: list.map(({ id, name, avatar, description }) => ({ id, name, avatar, description })) }
}
