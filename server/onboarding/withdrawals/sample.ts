import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { endWithdrawal, withdraw } from './withdraw'

export const after = ['earnings']

export default function fill(store: Store) {
  const account = { bank: '中国工商银行', branch: '咸宁分行', accountEnd: '6688' }
  const partner = { ...account, ownerKind: 'partner' as const, ownerId: 1, holder: '方远' }
  endWithdrawal(store, withdraw(store, { ...partner, amount: 30000, at: daysAgo(20) }), undefined, daysAgo(18))
  endWithdrawal(store, withdraw(store, { ...partner, amount: 20000, at: daysAgo(9) }), '开户支行信息有误，请核对后重新申请', daysAgo(8))
  withdraw(store, { ...partner, amount: 15000, at: daysAgo(1) })
  // Employees get theirs from the operator.
  endWithdrawal(store, withdraw(store, { ...account, ownerKind: 'employee', ownerId: 1, holder: '夏青', accountEnd: '1024', amount: 10000, at: daysAgo(12) }), undefined, daysAgo(11))
}
