import { daysAgo } from '../../../core/sample/dates'
import type { NewRow, Store } from '../../../core/store'
import { products } from '../../products/tables'
import { categoryName } from '../categories'
import { type BusinessType, shops, technicians } from '../tables'
import { foodShops } from './food'
import { homeShops } from './home'
import { inStoreShops } from './in-store'
import { retailShops } from './retail'
import type { SampleShop } from './sample-shop'

const samples: [BusinessType, SampleShop[]][] = [[4, foodShops], [1, retailShops], [2, inStoreShops], [3, homeShops]]
type NewProduct = NewRow<typeof products>

const industries: Partial<Record<BusinessType, string>> = { 1: 'retail', 4: 'restaurant' }

const picture = (name: string) => `/media/town/${name}.svg`

/** What stands on a shop's logo, by the shop's id. */
export const shopSigns: Record<number, string> = Object.fromEntries(samples.flatMap(([, shops]) => shops.map(({ id, sign }) => [id, sign])))

const popular = new Map(samples.flatMap(([, shops]) => shops.flatMap(({ id, menu }) =>
  Object.values(menu).flat().map(([, , , popularity], index) => [id * 100 + index + 1, popularity] as const))))

/** How well a product sells, beside the others of its shop. What it has sold follows from the town's past. */
export const popularity = (productId: number) => popular.get(productId) ?? 0

export default function fill(store: Store) {
  for (const [type, sampleShops] of samples) {
    for (const sample of sampleShops) {
      const menu = productsOf(sample, type)
      store.add(shops, shopOf(sample, type, menu))
      for (const product of menu) store.add(products, product)
      sample.technicians?.forEach(([name, avatar, description], index) =>
        store.add(technicians, { id: sample.id * 10 + index + 1, shopId: sample.id, name, avatar: picture(`avatar-${avatar}`), description }))
    }
  }
}

function shopOf(sample: SampleShop, type: BusinessType, menu: NewProduct[]): NewRow<typeof shops> {
  const { id, name, category, front, place: [latitude, longitude], closed, openedDaysAgo, phone, hours, averageSpend } = sample
  const { districtCode, address, tags, intro } = sample
  return {
    id, name, type, categoryId: category, categoryName: categoryName(category), industryCode: sample.industry ?? industries[type], latitude,
    longitude, districtCode, address, intro,
    tags, phone, hours, averageSpend,
    logo: picture(`logo-${id}`),
    pictures: [...new Set([picture(`shop-${front}`), ...menu.slice(0, 2).flatMap(({ pictures }) => pictures?.[0] ?? [])])],
    open: !closed,
    viewCount: menu.reduce((sum, { id = 0 }) => sum + popularity(id), 0) * 4 + openedDaysAgo,
    createdAt: daysAgo(openedDaysAgo),
  }
}

/** The third product of shop 12 is 1203. */
const productsOf = (shop: SampleShop, type: BusinessType): NewProduct[] =>
  Object.entries(shop.menu)
    .flatMap(([category, rows]) => rows.map(row => ({ category, row })))
    .map(({ category, row: [name, price, shown, popularity, description, extras = {}] }, index) => ({
      id: shop.id * 100 + index + 1, shopId: shop.id, name, type, price, category, description, createdAt: daysAgo(shop.openedDaysAgo),
      pictures: [picture(shown), picture(`shop-${shop.front}`)],
      detail: `<p>${description}。</p><h4>温馨提示</h4><ul>${shop.notes.map(note => `<li>${note}</li>`).join('')}</ul>`,
      ...(type === 1 || type === 4) && { stock: 30 + popularity % 70, unit: type === 1 ? '件' : '份' },
      ...extras,
    }))
