import { daysAgo } from '../../core/sample/dates'
import type { NewRow, Store } from '../../core/store'
import { cardTemplates } from './tables'

const rows: (NewRow<typeof cardTemplates> & { id: number })[] = [
  { id: 1, shopId: 1, name: '安家茶储值卡', kind: 1, price: 10000, value: 10000, gift: 1500, description: '全店通用，不限时段' },
  { id: 2, shopId: 1, name: '金桂奶茶十杯卡', kind: 2, price: 12800, uses: 10, productId: 101, validDays: 180, description: '可以分给朋友喝' },
  { id: 4, shopId: 1, name: '常客储值卡', kind: 1, price: 30000, value: 30000, gift: 6000 },
  { id: 5, shopId: 7, name: '手冲五杯卡', kind: 2, price: 13800, uses: 5, productId: 702, validDays: 90 },
  { id: 7, shopId: 23, name: '洗剪吹六次卡', kind: 2, price: 23800, uses: 6, productId: 2301, validDays: 365, description: '不限发型师' },
  { id: 8, shopId: 25, name: '肩颈舒缓十次卡', kind: 2, price: 78000, uses: 10, productId: 2501, validDays: 365 },
  { id: 9, shopId: 25, name: '推拿储值卡', kind: 1, price: 100000, value: 100000, gift: 15000 },
  { id: 10, shopId: 26, name: '健身季卡', kind: 3, price: 36800, period: { unit: 'month', count: 3 }, productId: 2601, description: '不限次数，含淋浴' },
]

export default function fill(store: Store) {
  for (const row of rows) store.add(cardTemplates, { createdAt: daysAgo(90 + row.id), ...row })
}
