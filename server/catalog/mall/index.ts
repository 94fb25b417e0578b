/** What greets residents in the mall before they look for something. */
import { area, elsewhere, get } from '../../core/area'
import type { Call, Paging } from '../../core/call'
import type { Store } from '../../core/store'
import { inRegion } from '../../tools/geography/regions'
import { products } from '../products/tables'
import { isClosed } from '../shops/closed'
import { activities, type Banner, banners } from './tables'

declare module '../../core/calls' { interface Areas { mallFront: typeof mallFront } }
export const mallFront = area({
  adBannerList: get(listBanners),
  activityList: get((call: Call<Paging>) => call.pageOf(activities, [], '-id', ({ id, title, subtitle, picture, tag }) => ({ id, title, subtitle, description: elsewhere<string>(), image: picture, tag }))),
})

function listBanners(call: Call<{ region_code?: string; position?: number }>) {
  const region = call.text('region_code')
  return call.store.all(banners)
    .filter(banner => inRegion(region, banner.regionCode) && !isClosed(call.store, shopOf(call.store, banner)))
    .map(({ id, title, picture, linkType, link }) => ({ id, title, image_url: picture, link_type: linkType, link_url: link }))
}

/** Where the banner leads to a shop, or to something that it sells. */
const shopOf = (store: Store, { linkType, link }: Banner) => linkType === 1 ? Number(link) : linkType === 2 ? store.find(products, Number(link))?.shopId : undefined
