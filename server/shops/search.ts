/** Finds shops and products by words. A name says more than a kind, a kind more than a description. */
import { kinds } from '../assistant/vocabulary'
import { products, type Product } from '../products/tables'
import type { Store } from '../store'
import { shops, type Shop } from './tables'

/** Each inner list holds words that mean the same; all lists must be met. */
export type Wanted = string[][]

/** Who types 理发 also means the shops that write 剪发. */
export const wantedIn = (keyword: string): Wanted => keyword.toLowerCase().split(/\s+/).filter(Boolean)
  .map(word => [word, ...kinds.find(kind => kind.said.includes(word))?.found ?? []])

export interface Found<Row> { row: Row; weight: number }
type Field = [weight: number, text: string]

/** Everything that answers, the best first; what answers equally well keeps its order. Without words that is everything. */
export function searchShops(store: Store, wanted: Wanted): Found<Shop>[] {
  const menus = new Map<number, string>()
  for (const { shopId, name, category } of store.all(products, { onSale: true })) {
    menus.set(shopId, `${menus.get(shopId) ?? ''}${name},${category},`)
  }
  return best(store.all(shops), wanted, shop => [
    [8, shop.name],
    [5, shop.tags.join()],
    [4, shop.profileTags.join()],
    [4, menus.get(shop.id) ?? ''],
    [3, shop.categoryName],
    [2, shop.description],
  ])
}

export function searchProducts(store: Store, wanted: Wanted): Found<Product>[] {
  const sellers = new Map(store.all(shops).map(shop => [shop.id, shop]))
  return best(store.all(products, { onSale: true }), wanted, product => {
    const shop = sellers.get(product.shopId)
    return [
      [8, product.name],
      [5, `${product.category},${product.tags}`],
      [3, product.description],
      [2, shop ? `${shop.name},${shop.categoryName}` : ''],
    ]
  })
}

function best<Row>(rows: Row[], wanted: Wanted, fieldsOf: (row: Row) => Field[]): Found<Row>[] {
  if (!wanted.length) return rows.map(row => ({ row, weight: 1 }))
  return rows
    .map(row => ({ row, weight: weigh(fieldsOf(row), wanted) }))
    .filter(({ weight }) => weight > 0)
    .sort((a, b) => b.weight - a.weight)
}

function weigh(fields: Field[], wanted: Wanted): number {
  const weights = wanted.map(words => Math.max(0, ...fields
    .filter(([, text]) => words.some(word => text.toLowerCase().includes(word)))
    .map(([weight]) => weight)))
  return weights.includes(0) ? 0 : weights.reduce((sum, weight) => sum + weight, 0)
}
