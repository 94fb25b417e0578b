/** What the operator has transferred at their bank and notes with a command. Nobody else knows of it: a slip must show, and must be taken back. */
import type { Fen } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import { mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { clockOf, dayOf, startOf } from '../../core/town-time'
import { sumNamed, yuanWords } from './amounts'
import { moveMoney, outside, type Wallet } from './ledger'
import { moves } from './tables'

/** Below zero it was taken back. */
interface Noted { amount: Fen; at: string }

const isToday = ({ at }: Pick<Noted, 'at'>) => at >= startOf(dayOf())

/** " Noted today already: ¥5 at 14:03." */
export function toldOfToday(noted: Noted[]): string {
  const today = noted.filter(isToday).map(({ amount, at }) => `${amount < 0 ? '-' : ''}¥${yuanWords(Math.abs(amount))} at ${clockOf(at)}`)
  return today.length ? ` Noted today already: ${today.join(', ')}.` : ''
}

/** The same once more may only mean that a window froze, unless it was taken back since. Without a sum, whatever came last is the same. */
export function mustMeanAgain(whose: string, noted: Noted[], amount = noted.at(-1)?.amount ?? 0) {
  const last = noted.filter(isToday).findLast(one => Math.abs(one.amount) === Math.abs(amount))
  if (last?.amount === amount) mustConfirm(`${whose}:${toldOfToday(noted)}`)
}

/** What was noted just now is taken back at once; what was paid long ago is more likely another one's, for a wrong number. */
export function mustMeanFormer(paid: string, at: string) {
  if (!isToday({ at })) mustConfirm(`${paid} on ${dayOf(at)}, not today.`)
}

interface Payee {
  /** With its number: several may be called the same. */
  name: string
  wallet: Wallet
  /** The most that they may get now. */
  due: Fen
  /** As the ledger knows it, in a word and in words for people. */
  reason: string
  note: string
}

/** A sum below zero takes back what was noted. */
export function notePaid(store: Store, { name, wallet, due, reason, note }: Payee, sum = ''): string {
  const amount = sumNamed(sum.replace(/^-/, '')) * (sum.startsWith('-') ? -1 : 1)
  const noted = store.all(moves, { purse: wallet.kind, ownerId: wallet.id, otherPurse: 'outside', reason }).map(({ amount, at }) => ({ amount: -amount, at }))
  const total = noted.reduce((all, { amount }) => all + amount, 0)
  if (amount > due) refuse(`${name} can get ¥${yuanWords(due)}, not more.${toldOfToday(noted)}`)
  if (-amount > total) refuse(`Only ¥${yuanWords(total)} stand there as paid to ${name}.`)
  mustMeanAgain(name, noted, amount)
  if (amount < 0) {
    const paid = noted.findLast(one => one.amount === -amount)
    const last = noted.findLast(one => one.amount > 0)!
    if (paid) mustMeanFormer(`${name} was paid ¥${yuanWords(paid.amount)}`, paid.at)
    else mustConfirm(`${name} was never paid ¥${yuanWords(-amount)}, but last ¥${yuanWords(last.amount)} on ${dayOf(last.at)}.`)
  }
  if (amount > 0) moveMoney(store, { from: wallet, to: outside, amount, reason, note })
  else moveMoney(store, { from: outside, to: wallet, amount: -amount, reason, note: `${note}更正` })
  return `${amount > 0 ? `${name} was paid ¥${yuanWords(amount)}` : `Taken back: ${name} was not paid ¥${yuanWords(-amount)}`}; ¥${yuanWords(due - amount)} are left.${toldOfToday(noted)}`
}
