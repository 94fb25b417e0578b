import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { employees } from '../../identity/accounts/tables'

export const after = ['accounts', 'partners']

export default function fill(store: Store) {
  const { passwordHash } = store.find(employees, 1)!
  store.add(employees, {
    partnerId: 1, name: '周航', phone: '13800000008', passwordHash, position: '城市经理', number: 'YX002', role: 'admin', profitRate: 0.25,
    createdAt: daysAgo(120),
  })
  store.add(employees, {
    partnerId: 1, name: '程小满', phone: '13800000009', passwordHash, position: '业务员', number: 'YX003', active: false, profitRate: 0.125,
    createdAt: daysAgo(90),
  })
}
