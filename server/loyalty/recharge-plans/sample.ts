import type { ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { rechargePlans } from './tables'

export default function fill(store: Store) {
  const plans: [shopId: ShopId, name: string, paid: number, gift: number, sortOrder: number, enabled?: false][] = [
    [1, '充100送15', 10000, 1500, 3], [1, '充300送60', 30000, 6000, 2], [1, '周年庆充500送150', 50000, 15000, 1, false],
    [25, '充1000送150', 100000, 15000, 2], [25, '充2000送400', 200000, 40000, 1],
  ]
  for (const [shopId, name, paid, gift, sortOrder, enabled = true] of plans) store.add(rechargePlans, { shopId, name, paid, gift, sortOrder, enabled })
}
