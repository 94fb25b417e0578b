import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { indexShop } from '.'
import { searchProfiles } from './tables'

export const after = ['shops']

const photo = (name: string, caption: string, order: number) => ({ url: `/media/town/${name}.svg`, caption, order, isCover: order === 0 })

/** One shop has begun its profile; the others have none yet. */
export default function fill(store: Store) {
  store.add(searchProfiles, {
    shopId: 1,
    profile: {
      service_items: ['招牌奶茶', '鲜果茶', '小食'],
      signature_products: ['金桂珍珠奶茶', '手打柠檬茶'],
      price_range: '9-19元/杯',
      popular_tags: ['现萃茶底', '桂花系列'],
      suitable_scenarios: ['逛街歇脚', '朋友小坐'],
      custom_tags: ['淦河边', '文艺清新'],
      ambiance_tags: ['淦河边', '文艺清新'],
      has_wifi: 1,
      photo_friendly: 1,
    },
    photos: [photo('shop-milktea-1', '门头', 0), photo('dish-milktea-1', '金桂珍珠奶茶', 1), photo('dish-fruittea-4', '', 2)],
  })
  indexShop(store, store.find(shops, 1)!)
}
