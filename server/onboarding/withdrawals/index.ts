/** Partners have their earnings paid out; they and their employees follow what came of it. */
import { fenToYuan } from '../../../src/shared/format'
import type { Yuan } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import { timeText } from '../../core/town-time'
import { type Withdrawal, withdrawals } from './tables'
import { accountOf, withdraw } from './withdraw'

declare module '../../core/calls' { interface Areas { withdrawal: typeof withdrawalAnswers } }
export const withdrawalAnswers = area({
  partnerApiWithdrawApply: post(apply),
  profitWithdrawRecords: get((call: Call<Paging, 'partner'>) => listRecords(call, { ownerKind: 'partner', ownerId: call.partner.id })),
  profitWithdrawRecordsEmployee: get((call: Call<Paging, 'employee'>) => listRecords(call, { ownerKind: 'employee', ownerId: call.employee.id })),
})

/** In fen. */
const LEAST = 10000

interface BankAccount { account_holder: string; bank_account: string; bank_name: string; bank_branch?: string }

function apply(call: Call<{ amount: Yuan; account_info: BankAccount; account_type?: string }, 'partner'>) {
  const { id } = call.partner
  const amount = call.fen('amount') ?? refuse('请输入提现金额')
  if (amount < LEAST) refuse(`提现金额最低${yuanWords(LEAST)}元`)
  const account = call.with<BankAccount>(call.field('account_info'))
  const holder = account.text('account_holder') || refuse('请输入开户人姓名')
  const number = account.text('bank_account') || refuse('请输入银行卡号')
  withdraw(call.store, {
    ownerKind: 'partner', ownerId: id, amount, holder, ...accountOf(call.backend.locker, number),
    bank: account.text('bank_name') || refuse('请输入开户银行'), branch: account.text('bank_branch'),
  })
}

function listRecords(call: Call<Paging>, owner: Pick<Withdrawal, 'ownerKind' | 'ownerId'>) {
  const { page, limit } = call.part(20)
  const { list, total } = call.pageOf(withdrawals, owner, '-id', withdrawalRecord)
  const sumOf = (...states: Withdrawal['state'][]) => {
    const rows = call.store.all(withdrawals, { ...owner, state: states })
    return fenToYuan(rows.reduce((sum, { amount }) => sum + amount, 0))
  }
  return {
    list, total, hasMore: page * limit < total,
    summary: { total_withdrawn: sumOf('paid'), total_pending: sumOf('pending', 'processing'), total_rejected: sumOf('rejected'), total_count: total },
  }
}

const statusNumbers: Record<Withdrawal['state'], number> = { pending: 0, processing: 1, paid: 2, rejected: 3 }

function withdrawalRecord({ id, amount, state, bank, accountEnd, at, paidAt, reason }: Withdrawal) {
  const sum = fenToYuan(amount)
  return {
    id, amount: sum, status: statusNumbers[state], fee: '0.00', actual_amount: state === 'rejected' ? '0.00' : sum,
    account_type: 'bank', account_info: `${bank}（尾号${accountEnd}）`, created_at: timeText(at), paid_at: paidAt ? timeText(paidAt) : '', reject_reason: reason,
  }
}
