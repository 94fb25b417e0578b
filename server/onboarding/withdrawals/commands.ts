import { inYuan, sumNamed } from '../../billing/money/amounts'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed } from '../../core/commands'
import { employees } from '../../identity/accounts/tables'
import { withdrawals } from './tables'
import { accountOf, endWithdrawal, withdraw } from './withdraw'

const withdrawalNamed = ({ store }: Backend, id = '') => store.find(withdrawals, Number(id) || undefined) ?? refuse('Which one? `withdrawals` lists those that wait.')

export default {
  withdrawals: {
    usage: '',
    does: 'the withdrawals that wait for the operator, with the accounts that they go to',
    run: ({ store, locker }) => listed(store.all(withdrawals, { state: ['pending', 'processing'] })
      .map(({ id, amount, holder, account, bank, branch }) => `${id} ¥${inYuan(amount)} to ${[holder, account && locker.open(account), bank, branch].filter(Boolean).join(', ')}`), 'Nothing waits.'),
  },
  payout: {
    usage: 'WITHDRAWAL begin|paid|refuse [REASON]',
    does: 'a withdrawal is looked at, was paid, or is refused, which gives the sum back; no bank is called',
    run(backend, id, how, ...words) {
      const withdrawal = withdrawalNamed(backend, id)
      if (how === 'paid') endWithdrawal(backend.store, withdrawal)
      else if (how === 'refuse') endWithdrawal(backend.store, withdrawal, words.join(' ') || refuse('Why? The applicant is told.'))
      else if (how !== 'begin' || withdrawal.state !== 'pending') refuse('Say begin for one that waits, then paid or refuse.')
      else backend.store.change(withdrawals, withdrawal.id, { state: 'processing' })
      return `Withdrawal ${withdrawal.id}: ${how}.`
    },
  },
  'pay-employee': {
    usage: 'PHONE SUM HOLDER BANK ACCOUNT',
    does: 'a partner’s employee was paid so much of what they earned; it stands in their records, and no bank is called',
    run({ store, locker }, phone = '', sum, holder, bank, ...account) {
      const employee = store.first(employees, { phone }) ?? refuse(`There is no employee with the phone "${phone}".`)
      const amount = sumNamed(sum)
      if (!holder || !bank) refuse('Where to? Give the holder, the bank and the number of the account.')
      endWithdrawal(store, withdraw(store, { ownerKind: 'employee', ownerId: employee.id, amount, holder, bank, ...accountOf(locker, account.join('')) }))
      return `${employee.name} was paid ¥${inYuan(amount)}.`
    },
  },
} satisfies Commands
