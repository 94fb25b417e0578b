/** Whoever won a shop gets their part of what the operator earns by it: at once, and it goes back when that is refunded. */
import { yuanText } from '../../../src/shared/format'
import { splitProfit } from '../../../src/shared/profit-split'
import type { Fen } from '../../../src/types/numbers'
import { inFen, inYuan } from '../../billing/money/amounts'
import { moveMoney, operator, outside, type Wallet, walletOf } from '../../billing/money/ledger'
import { isSampleTown } from '../../core/sample'
import { settings } from '../../core/settings'
import type { NewRow, Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { employees, partners } from '../../identity/accounts/tables'
import { entryApplications } from '../applications/tables'
import { addUp } from './sums'
import { type Earning, earnings } from './tables'

type Source = Pick<Earning, 'kind' | 'shopId' | 'referenceId' | 'amount'> & { at?: string }

/** The operator's part of what shops are paid, in percent. A real town has none unless it is set: WeChat pays the shops whole, and nobody collects it by themselves. */
export const commissionRate = (store: Store) => settings().commission ?? (isSampleTown(store) ? 2 : 0)
export const commissionOn = (store: Store, amount: Fen) => Math.round(amount * commissionRate(store) / 100)

/** As it is shown: each figure by itself, halves up. */
const booked = (amount?: number) => inFen(Number(yuanText(amount)))

export function shareProfit(store: Store, { at = new Date().toISOString(), ...source }: Source) {
  const credit = store.first(entryApplications, { shopId: source.shopId, standing: 'approved' })
  if (!credit?.partnerId || source.amount <= 0 || !store.find(partners, credit.partnerId)?.active) return
  const { partnerId, employeeId } = credit
  const rate = store.find(employees, employeeId)?.profitRate ?? 0
  const split = splitProfit(inYuan(source.amount), rate)
  book(store, {
    ...source, partnerId, employeeId, rate, partnerShare: booked(split.finalPartnerShare), employeeShare: booked(split.employee?.amount), month: dayOf(at).slice(0, 7), at,
  })
}

/** Once for each; who has withdrawn their part already owes it, and it is taken from what they earn next. Gives whether there was any. */
export function takeBackProfit(store: Store, kind: Earning['kind'], referenceId: number): boolean {
  const [given, ...more] = store.all(earnings, { kind, referenceId })
  if (!given || more.length) return false
  const { id: _, amount, partnerShare, employeeShare, ...same } = given
  const at = new Date().toISOString()
  book(store, { ...same, amount: -amount, partnerShare: -partnerShare, employeeShare: -employeeShare, month: dayOf(at).slice(0, 7), at })
  return true
}

function book(store: Store, entry: NewRow<typeof earnings>) {
  const earning = store.add(earnings, entry)
  addUp(store, earning)
  const { id, kind, partnerId, employeeId, amount, partnerShare, employeeShare, at } = earning
  const steps: [from: Wallet, to: Wallet, amount: Fen][] = [[outside, operator, amount], [operator, walletOf('partner', partnerId), partnerShare]]
  if (employeeId) steps.push([operator, walletOf('employee', employeeId), employeeShare])
  const about = { reason: 'earning', note: kind === 'subscription' ? '订阅分润' : '交易佣金分润', referenceId: id, at }
  // What goes back goes the same way, from its end.
  for (const [from, to, sum] of amount > 0 ? steps : steps.reverse()) {
    if (sum > 0) moveMoney(store, { ...about, from, to, amount: sum })
    if (sum < 0) moveMoney(store, { ...about, from: to, to: from, amount: -sum, owing: true })
  }
}
