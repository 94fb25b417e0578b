/** Colleagues of the one who can log in, and whom they brought lately. */
import { sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { staff } from '../../identity/accounts/tables'
import { promotions } from '../../loyalty/invites/tables'
import { shopMembers } from '../../loyalty/members/tables'

export const after = ['accounts', 'members', 'sample-past']

const people: [name: string, phone: string, shopId: ShopId, staffCode: string, position: string, active?: false][] = [
  ['阿澄', '13800000021', 1, 'BS_A1C0DF', '店长'], ['小满', '13800000022', 1, 'BS_A1C0E0', '', false],
  ['许诺', '13800000023', 15, 'BS_0F1E01', '店长'], ['阿岩', '13800000024', 25, 'BS_0F1E02', ''], ['蓝溪', '13800000025', 7, 'BS_0F1E03', ''],
]

export default function fill(store: Store) {
  const { passwordHash } = store.find(staff, 1)!
  for (const [name, phone, shopId, staffCode, position, active] of people) {
    store.add(staff, { name, phone, shopId, staffCode, position, active, passwordHash, scans: 9, createdAt: daysAgo(90) })
  }
  store.change(staff, 1, { scans: 46 })
  // The sample's residents with a name have stories of their own.
  const brought = store.all(shopMembers, [{ shopId: 1, staffId: null, leftAt: null }, sql`"memberId" > 11`], { order: '-joinedAt', limit: 14 })
  brought.reverse().forEach(({ id, shopId, memberId, joinedAt }, index) => {
    const staffId = index % 3 ? 1 : 2
    store.change(shopMembers, id, { staffId })
    store.add(promotions, { shopId, staffId, memberId, isNew: true, hasCoupon: index % 2 === 0, at: joinedAt })
  })
}
