/** All money of the town: it only ever goes from one wallet to another, and a balance is the sum of its movements. */
import type { Fen } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { type Move, moves, type WalletKind } from './tables'

export interface Wallet { kind: WalletKind; id: number }

export const outside: Wallet = { kind: 'outside', id: 0 }
export const operator: Wallet = { kind: 'operator', id: 0 }
export const walletOf = (kind: Exclude<WalletKind, 'outside' | 'operator'>, id: number): Wallet => ({ kind, id })

interface Transfer extends Pick<Move, 'reason'>, Partial<Pick<Move, 'note' | 'referenceId' | 'at'>> {
  from: Wallet
  to: Wallet
  /** In fen. */
  amount: Fen
  /** Goes through in any case: what the wallet doesn't hold, it owes. */
  owing?: boolean
}

export const balanceOf = (store: Store, { kind, id }: Wallet): Fen => store.first(moves, { purse: kind, ownerId: id }, '-id')?.balance ?? 0

/** Refuses what the wallet doesn't hold. */
export function moveMoney(store: Store, { from, to, amount, owing, ...about }: Transfer) {
  if (!Number.isSafeInteger(amount) || amount <= 0) throw new Error(`${amount} is no sum in fen.`)
  const left = balanceOf(store, from) - amount
  if (left < 0 && from.kind !== 'outside' && !owing) refuse('余额不足')
  store.transaction(() => {
    store.add(moves, { ...about, purse: from.kind, ownerId: from.id, amount: -amount, balance: left, otherPurse: to.kind, otherOwnerId: to.id })
    store.add(moves, { ...about, purse: to.kind, ownerId: to.id, amount, balance: balanceOf(store, to) + amount, otherPurse: from.kind, otherOwnerId: from.id })
  })
}
