import { sumNamed, yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { mustMeanAgain, toldOfToday } from '../../billing/money/paid-by-hand'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed, mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { employees, partners } from '../../identity/accounts/tables'
import { dueTo, type Earner, earner, earnerOf, inWords, lastAccount, paidByHand } from './due'
import { type Withdrawal, withdrawals } from './tables'
import { accountOf, endWithdrawal, withdraw } from './withdraw'

/** Numbers are easily mixed up: whose it is, and how much. */
const described = (store: Store, withdrawal: Withdrawal) => `Withdrawal ${withdrawal.id}, ¥${yuanWords(withdrawal.amount)} for ${earnerOf(store, withdrawal).name}`

const withdrawalNamed = ({ store }: Backend, id = '') => store.find(withdrawals, Number(id) || undefined) ?? refuse('Which one? `withdrawals` lists those that wait.')

export default {
  withdrawals: {
    usage: '',
    does: 'the withdrawals that wait for the operator, with the accounts that they go to',
    run: ({ store, locker }) => listed(store.all(withdrawals, { state: ['pending', 'processing'] })
      .map(withdrawal => {
        const { id, amount, holder, account, bank, branch } = withdrawal
        return `${id} ${earnerOf(store, withdrawal).name} ¥${yuanWords(amount)} to ${[holder, account && locker.open(account), bank, branch].filter(Boolean).join(', ')}`
      }), 'Nothing waits.'),
  },
  payout: {
    usage: 'WITHDRAWAL begin|paid|refuse [REASON]',
    does: 'a withdrawal is looked at, was paid, or is refused, which gives the sum back, also of one that was noted as paid by mistake; no bank is called',
    run(backend, id, how, ...words) {
      const withdrawal = withdrawalNamed(backend, id)
      if (how === 'paid') endWithdrawal(backend.store, withdrawal)
      else if (how === 'refuse') {
        const reason = words.join(' ') || refuse('Why? The applicant is told.')
        // Its number may be a slip for one that waits.
        if (withdrawal.paidAt) mustConfirm(`${described(backend.store, withdrawal)}, was noted as paid on ${dayOf(withdrawal.paidAt)}.`)
        endWithdrawal(backend.store, withdrawal, reason)
      } else if (how !== 'begin') refuse('Say begin, paid or refuse.')
      else if (withdrawal.state !== 'pending') refuse(`Withdrawal ${withdrawal.id} was begun already.`)
      else backend.store.change(withdrawals, withdrawal.id, { state: 'processing' })
      return `${described(backend.store, withdrawal)}: ${how === 'refuse' ? `refused, and the sum is back in their balance${withdrawal.state === 'paid' ? '; it had been noted as paid' : ''}` : how}.`
    },
  },
  'pay-employee': {
    usage: '[PHONE [SUM HOLDER BANK ACCOUNT]]',
    does: 'a partner’s employee was paid so much of what they earned; it stands in their records, and no bank is called. Also a partner who has quit, or whose application got lost in a restore. Without a sum: what they have to get, without a phone what all have to',
    run(backend, phone, sum, holder, bank, ...account) {
      if (!phone) return listed(dueTo(backend, paidByHand(backend)), 'Nobody has anything to get.')
      const { store, locker } = backend
      const { name, ...owner } = earnerNamed(store, phone)
      if (!sum) return listed(dueTo(backend, [{ name, ...owner }]), `${name} has nothing to get.`)
      const amount = sumNamed(sum)
      const noted = store.all(withdrawals, { ...owner, state: 'paid' })
      const due = balanceOf(store, walletOf(owner.ownerKind, owner.ownerId))
      if (amount > due) refuse(`${name} can get ¥${yuanWords(due)}, not more.${toldOfToday(noted)}`)
      mustMeanAgain(name, noted, amount)
      if (!holder || !bank) refuse('Where to? Give the holder, the bank and the number of the account.')
      const [last, now] = [lastAccount(backend, { name, ...owner }), { holder, bank, number: account.join('').replace(/\s/g, '') }]
      // A digit that is lost once would be there the next time, too.
      if (last && (last.holder !== holder || last.number !== now.number)) mustConfirm(`${name} was last paid to ${inWords(last)}, and now to ${inWords(now)}.`)
      const withdrawal = withdraw(store, { ...owner, amount, holder, bank, ...accountOf(locker, now.number) })
      endWithdrawal(store, withdrawal)
      return `${described(store, withdrawal)}: paid.${toldOfToday(noted)} If that was a mistake, \`payout ${withdrawal.id} refuse REASON\` takes it back.`
    },
  },
} satisfies Commands

/** Who is both, has two balances: "partner:13800000004" is the one. A partner who quit and came back gets first what was left. */
function earnerNamed(store: Store, named: string): Earner {
  const [phone, kind] = named.split(':').reverse() as [string, string?]
  const earners = [['employee', employees] as const, ['partner', partners as unknown as typeof employees] as const].flatMap(([ownerKind, table]) =>
    kind && kind !== ownerKind ? [] : store.all(table, { phone }).map(person => earner(ownerKind, person)))
  if (new Set(earners.map(({ ownerKind }) => ownerKind)).size > 1) refuse(`${phone} is an employee and a partner: say employee:${phone} or partner:${phone}.`)
  return earners.find(({ ownerKind, ownerId }) => balanceOf(store, walletOf(ownerKind, ownerId)) > 0) ?? earners.at(-1) ?? refuse(`There is no employee and no partner with the phone "${phone}".`)
}
