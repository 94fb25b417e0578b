/** What a shop should do next, by plain rules from its members' figures. */
import { gt, lte, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { ofShop, reviews } from '../../messaging/reviews/tables'
import { orders } from '../../sales/orders/tables'

interface Suggestion { priority: 'urgent' | 'high' | 'medium' | 'low'; title: string; detail: string; expected_effect?: string }

interface Stages { total: number; active: number; dormant: number; lost: number; newThisMonth: number }

export function insightsOf(store: Store, shopId: ShopId, { total, dormant, lost, newThisMonth }: Stages): Suggestion[] {
  const waiting = store.count(orders, { shopId, state: 'booked' })
  const low = store.all(products, [{ shopId, onSale: true }, sql`${products.stock} <= 5`])
  const complaints = store.count(reviews, [ofShop(shopId), lte(reviews.score, 3), gt(reviews.createdAt, new Date(Date.now() - 30 * DAY).toISOString())])
  const found: (Suggestion | false)[] = [
    total === 0 && { priority: 'high', title: '先有第一批会员', detail: '把入会码放在收银台，新客扫码就能加入并领一张券。' },
    complaints > 0 && { priority: 'urgent', title: `近30天有${complaints}条差评`, detail: '在店铺主页看看说了什么，先改最常被提到的。' },
    total > 0 && dormant / total > 0.2 && { priority: 'high', title: '唤醒沉睡会员', detail: `${dormant}位会员沉睡超过60天，发一张召回券试试。`, expected_effect: `叫回一成就是${Math.ceil(dormant / 10)}人` },
    low.length > 0 && { priority: 'medium', title: '有商品快卖完了', detail: `${low.slice(0, 2).map(({ name }) => name).join('、')}只剩不到5件。` },
    total > 0 && !newThisMonth && { priority: 'medium', title: '这个月还没有新会员', detail: '在广场上放一张新客券，让附近的人看到。' },
    lost > 0 && { priority: 'low', title: '联系流失的会员', detail: `${lost}位会员半年没来，可以一起发一封站内信。` },
    waiting > 5 && { priority: 'medium', title: `${waiting}个预订等着核销`, detail: '到店的顾客记得扫码核销，数字才会准。' },
  ]
  return found.filter(suggestion => suggestion !== false)
}
