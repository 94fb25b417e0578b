import type { ShopId } from '../../../src/types/numbers'
import { Chance } from '../../core/sample/chance'
import { daysAgo, daytimeAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { merchants } from '../../identity/accounts/tables'
import { operatorOrders } from '../operator-orders/tables'
import { grantPack, orderPack } from './packs'
import { useAi } from './quota'
import type { QuotaKey, Scene } from './scenes'

export const after = ['accounts', 'shops']

const orders: [shopId: ShopId, age: number, quota: QuotaKey, state: 'success' | 'closed' | 'pending'][] = [
  [1, 62, 'ai_create_product', 'success'], [1, 33, 'ai_advisor', 'success'], [1, 12, 'ai_marketing', 'closed'], [1, 1, 'ai_scripts', 'pending'],
  [15, 20, 'ai_create_product', 'success'],
]

const done: [scene: Scene, summary: string][] = [
  ['summary', '写好了当天的经营建议'], ['chat', '回答了关于会员的问题'], ['post', '写好了一篇店铺动态'], ['menu', '从菜单照片识别出3道菜品'], ['recall', '给沉睡会员写好了召回消息'],
  ['query', '算出了上周的客单价'], ['auto_tag', '给会员打上了标签'], ['generate', '写好了一段商品话术'],
]
const DAYS = 45

export default function fill(store: Store) {
  for (const [shopId, age, quota, state] of orders) {
    const { id } = orderPack(store, shopId, quota, daysAgo(age))
    if (state === 'success') grantPack(store, id, daysAgo(age))
    else store.change(operatorOrders, id, { state })
  }
  const chance = new Chance(17)
  for (const { shopId } of store.all(merchants)) {
    for (let age = DAYS; age > 0; age--) {
      for (let times = chance.between(0, 3); times > 0; times--) {
        const [scene, summary] = chance.oneOf(done, 1.6)
        useAi(store, shopId, scene, summary, daytimeAgo(age - chance.next() / 3))
      }
    }
  }
}
