/** A withdrawal from its application to its end. No bank is called: the operator says how it went. */
import { balanceOf, moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { refuse } from '../../core/call'
import type { NewRow, Store } from '../../core/store'
import type { Locker } from '../../core/store/locker'
import { type Withdrawal, withdrawals } from './tables'

const walletFor = ({ ownerKind, ownerId }: Pick<Withdrawal, 'ownerKind' | 'ownerId'>) => walletOf(ownerKind, ownerId)

/** The number is locked; its last digits may be seen. */
export function accountOf(locker: Locker, typed: string): Pick<Withdrawal, 'account' | 'accountEnd'> {
  const number = typed.replace(/\s/g, '')
  if (!/^\d{8,30}$/.test(number)) refuse('请输入正确的银行卡号')
  return { account: locker.lock(number), accountEnd: number.slice(-4) }
}

/** The sum leaves the balance at once, so that it can't be asked for twice. */
export function withdraw(store: Store, application: NewRow<typeof withdrawals>): Withdrawal {
  const wallet = walletFor(application)
  if (balanceOf(store, wallet) < application.amount) refuse('余额不足')
  const withdrawal = store.add(withdrawals, application)
  const { id, amount, at } = withdrawal
  moveMoney(store, { from: wallet, to: outside, amount, reason: 'withdrawal', note: '提现', referenceId: id, at })
  return withdrawal
}

/** With a reason it is refused, and the sum goes back: also when the operator had noted by mistake that it was paid. */
export function endWithdrawal(store: Store, withdrawal: Withdrawal, reason?: string, at = new Date().toISOString()) {
  const { id, amount, state } = withdrawal
  if (state === 'rejected' || state === 'paid' && reason === undefined) refuse(`提现 ${id} 已经${state === 'paid' ? '记为付款' : '拒绝过，钱已退回余额'}。`)
  if (reason === undefined) return void store.change(withdrawals, id, { state: 'paid', paidAt: at })
  store.change(withdrawals, id, { state: 'rejected', reason, paidAt: null })
  moveMoney(store, { from: outside, to: walletFor(withdrawal), amount, reason: 'withdrawal', note: '提现退回', referenceId: id, at })
}
