/** The town's shops as anybody may look them up. */
import { distanceBetween } from '../../src/utils/format'
import { area, get, post, sameAs } from '../area'
import { refuse, type Call } from '../call'
import { shopCategories } from './categories'
import { inRegion } from '../geography/regions'
import { placeOf, type Place } from '../geography/place'
import { shopRecord } from './record'
import { searchShops, wantedIn } from './search'
import { shops, technicians, type BusinessType, type Shop } from './tables'

export const shopAnswers = area({
  merchantList: [get(listShops), post(listShops)],
  brainMerchants: sameAs('merchantList'),
  brainNearby: sameAs('merchantList'),
  brainServices: sameAs('merchantList'),
  merchantDetail: get('/:id', call => shopRecord(call.store, findShop(call, call.pathId()), placeOf(call), call.maybeMember)),
  brainMerchantDetail: sameAs('merchantDetail'),
  brainSearch: get(call => ({ results: { businesses: listShops(call).list } })),
  technicianList: get(listTechnicians),
  categoryList: get(() => shopCategories),
  brainCategories: get(() => shopCategories),
  businessCategoryList: get(() => shopCategories),
})

const findShop = (call: Call, id: number) => call.store.find(shops, id) ?? refuse('商家不存在')

function listShops(call: Call) {
  const near = placeOf(call)
  const found = searchShops(call.store, wantedIn(call.text('keyword')))
    .map(({ row }) => row)
    .filter(shop => inRegion(shop.districtCode, call.text('district_code')))
    .filter(fits(call.text('business_type'), call.number('category_id', 'cid')))
  const page = call.page(inOrder(call, found, near))
  return { ...page, list: page.list.map(shop => shopRecord(call.store, shop, near, call.maybeMember)), pagination: { total: page.total } }
}

function fits(kind: string, category?: number) {
  const types: BusinessType[] = kind === 'service' ? [2, 3] : kind ? [Number(kind) as BusinessType] : [1, 2, 3, 4]
  return (shop: Shop) => types.includes(shop.type) && (!category || shop.categoryId === category)
}

/** By what was asked for; else a search keeps its best answers first, and everything else starts at the asker. */
function inOrder(call: Call, found: Shop[], near?: Place): Shop[] {
  const sort = call.text('sort') || (call.text('keyword') ? '' : 'distance')
  const away = (shop: Shop) => near ? distanceBetween(near, shop) : 0
  const order: Record<string, (shop: Shop) => number> = {
    distance: away,
    sales: shop => -shop.monthlySales,
    rating: shop => -shop.score,
  }
  const rank = order[sort]
  return rank ? found.map(shop => ({ shop, rank: rank(shop) })).sort((a, b) => a.rank - b.rank).map(({ shop }) => shop) : found
}

function listTechnicians(call: Call) {
  const shopId = call.number('business_id') ?? refuse('缺少商家')
  const list = call.store.all(technicians, { shopId })
  return { list: list.map(({ id, name, avatar, description }) => ({ id, name, avatar, description })) }
}
