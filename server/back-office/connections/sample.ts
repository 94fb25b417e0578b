import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { connections, type Synced, syncRuns } from './tables'

export default function fill(store: Store) {
  const synced = { product: 36, trade: 412, member: 58, order: 0 }
  store.add(connections, { shopId: 1, service: 'keqiyun', primary: true, authorizedAt: daysAgo(12), expiresAt: daysAgo(-18), syncedAt: daysAgo(0.1), synced })
  store.add(connections, {
    shopId: 1, service: 'eleme', state: 'error', authorizedAt: daysAgo(20), expiresAt: daysAgo(-10), syncedAt: daysAgo(3),
    synced: { product: 12, trade: 77, member: 0, order: 77 },
  })
  for (let day = 12; day > 0; day--) {
    for (const kind of ['product', 'trade', 'member'] as (keyof Synced)[]) {
      store.add(syncRuns, { shopId: 1, service: 'keqiyun', kind, count: 3 + day, duration: 240, at: daysAgo(day) })
    }
  }
  store.add(syncRuns, { shopId: 1, service: 'eleme', kind: 'order', succeeded: false, duration: 30000, error: '平台暂时没有响应', at: daysAgo(0.2) })
}
