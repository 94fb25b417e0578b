import { categoryName } from '../../categories'
import type { BusinessType, Product, Shop, Technician } from '../../town'
import { daysAgo } from '../dates'
import { foodShops } from './food'
import { homeShops } from './home'
import { inStoreShops } from './in-store'
import { retailShops } from './retail'
import type { SampleShop } from './sample-shop'

const samples: [BusinessType, SampleShop[]][] = [[4, foodShops], [1, retailShops], [2, inStoreShops], [3, homeShops]]
const picture = (name: string) => `/media/town/${name}.svg`

/** What stands on a shop's logo, by the shop's id. */
export const shopSigns: Record<number, string> = Object.fromEntries(samples.flatMap(([, shops]) => shops.map(({ id, sign }) => [id, sign])))

export function sampleShops(): { shops: Shop[]; products: Product[]; technicians: Technician[] } {
  const entries = samples.flatMap(([type, shops]) => shops.map(sample => ({ sample, type, products: productsOf(sample, type) })))
  return {
    shops: entries.map(({ sample, type, products }) => shopOf(sample, type, products)),
    products: entries.flatMap(({ products }) => products),
    technicians: entries.flatMap(({ sample }) => (sample.technicians ?? []).map(([name, avatar, description], index) =>
      ({ id: sample.id * 10 + index + 1, shopId: sample.id, name, avatar: picture(`avatar-${avatar}`), description }))),
  }
}

function shopOf(sample: SampleShop, type: BusinessType, products: Product[]): Shop {
  const { id, name, category, front, place: [latitude, longitude], closed, openedDaysAgo, phone, hours, averageSpend } = sample
  const { districtCode, address, tags, description, intro } = sample
  const monthlySales = products.reduce((sum, { sales }) => sum + sales, 0)
  return {
    id, name, type, categoryId: category, categoryName: categoryName(category), latitude, longitude, districtCode, address, description, intro,
    tags: [...tags], phone, hours, averageSpend, monthlySales,
    logo: picture(`logo-${id}`),
    pictures: [...new Set([picture(`shop-${front}`), ...products.slice(0, 2).flatMap(({ pictures }) => pictures[0])])],
    open: !closed,
    viewCount: monthlySales * 4 + openedDaysAgo,
    createdAt: daysAgo(openedDaysAgo),
  }
}

/** The third product of shop 12 is 1203. */
const productsOf = (shop: SampleShop, type: BusinessType): Product[] =>
  Object.entries(shop.menu)
    .flatMap(([category, rows]) => rows.map(row => ({ category, row })))
    .map(({ category, row: [name, price, shown, sales, description, extras = {}] }, index) => ({
      id: shop.id * 100 + index + 1, shopId: shop.id, name, type, price, category, sales, description,
      pictures: [picture(shown), picture(`shop-${shop.front}`)],
      detail: `<p>${description}。</p><h4>温馨提示</h4><ul>${shop.notes.map(note => `<li>${note}</li>`).join('')}</ul>`,
      tags: [], onSale: true,
      ...structuredClone(extras),
    }))
