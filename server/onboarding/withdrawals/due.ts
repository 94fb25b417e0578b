/** What partners and their employees have earned and not had yet. */
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import type { Backend } from '../../core/call'
import type { Store } from '../../core/store'
import { employees, type Partner, partners } from '../../identity/accounts/tables'
import { type Withdrawal, withdrawals } from './tables'

/** The name comes with the phone: several may be called the same. */
export interface Earner extends Pick<Withdrawal, 'ownerKind' | 'ownerId'> { name: string }

export const earner = (ownerKind: Earner['ownerKind'], { id: ownerId, name, phone }: Pick<Partner, 'id' | 'name' | 'phone'>): Earner =>
  ({ ownerKind, ownerId, name: `${name}（${phone}）` })

export const earnerOf = (store: Store, { ownerKind, ownerId }: Withdrawal): Earner =>
  earner(ownerKind, (ownerKind === 'partner' ? store.find(partners, ownerId) : store.find(employees, ownerId))!)

/** Partners ask for theirs in the app, until they quit; their employees can't. */
export const paidByHand = ({ store }: Backend): Earner[] =>
  [...store.all(partners, { active: false }).map(partner => earner('partner', partner)), ...store.all(employees).map(employee => earner('employee', employee))]

export const HOW_TO_PAY = '先在银行转账，再记下来：npm run town -- pay-employee 手机号 金额 开户人 银行 账号'

interface BankAccount { holder?: string; bank?: string; number: string }

/** Where their money went last; what was taken back may have gone to a wrong one. */
export function lastAccount({ store, locker }: Backend, { ownerKind, ownerId }: Earner): BankAccount | undefined {
  const last = store.first(withdrawals, { ownerKind, ownerId, state: ['pending', 'processing', 'paid'] }, '-id')
  return last?.account ? { holder: last.holder, bank: last.bank, number: locker.open(last.account) } : undefined
}

export const inWords = ({ holder, bank, number }: BankAccount) => [holder, bank, number].filter(Boolean).join(' ')

/** A line for each who has something to get, with the account that they were paid to last. */
export const dueTo = (backend: Backend, earners: Earner[]): string[] => earners.flatMap(earner => {
  const sum = balanceOf(backend.store, walletOf(earner.ownerKind, earner.ownerId))
  const last = lastAccount(backend, earner)
  return sum > 0 ? `${earner.name}¥${yuanWords(sum)}${last ? `，上次转到 ${inWords(last)}` : ''}` : []
})
