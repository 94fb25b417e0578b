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

/** "今天已经记过：14:03 ¥5。" */
export function toldOfToday(noted: Noted[]): string {
  const today = noted.filter(isToday).map(({ amount, at }) => `${clockOf(at)} ${amount < 0 ? '收回' : ''}¥${yuanWords(Math.abs(amount))}`)
  return today.length ? `今天已经记过：${today.join('，')}。` : ''
}

/** The same once more may only mean that a window froze, unless it was taken back since. */
export function mustMeanAgain(whose: string, noted: Noted[], amount: Fen) {
  const last = noted.filter(isToday).findLast(one => Math.abs(one.amount) === Math.abs(amount))
  if (last?.amount === amount) mustConfirm(`${whose} ${toldOfToday(noted)}`)
}

/** What was noted just now is taken back at once; what was paid long ago is more likely another one's, for a wrong number. */
export function mustMeanFormer(paid: string, at: string) {
  if (!isToday({ at })) mustConfirm(`${paid}是 ${dayOf(at)} 的事，不是今天。`)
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
  if (amount > due) refuse(`${name} 最多还能拿 ¥${yuanWords(due)}。${toldOfToday(noted)}`)
  if (-amount > total) refuse(`收回的太多：付给 ${name} 的，一共只记过 ¥${yuanWords(total)}。`)
  mustMeanAgain(name, noted, amount)
  if (amount < 0) {
    const paid = noted.findLast(one => one.amount === -amount)
    const last = noted.findLast(one => one.amount > 0)!
    if (paid) mustMeanFormer(`付给 ${name} ¥${yuanWords(paid.amount)} `, paid.at)
    else mustConfirm(`没有给 ${name} 记过 ¥${yuanWords(-amount)}，最近一次是 ${dayOf(last.at)} 的 ¥${yuanWords(last.amount)}。`)
  }
  if (amount > 0) moveMoney(store, { from: wallet, to: outside, amount, reason, note })
  else moveMoney(store, { from: outside, to: wallet, amount: -amount, reason, note: `${note}更正` })
  const left = `¥${yuanWords(due - amount)}`
  return amount > 0
    ? `已记下：您付给 ${name} ¥${yuanWords(amount)}，还剩 ${left}。${toldOfToday(noted)}记错了，就把同一条命令再执行一次，金额前面加减号。`
    : `已收回：付给 ${name} 的 ¥${yuanWords(-amount)} 不算了，它还能拿 ${left}。`
}
