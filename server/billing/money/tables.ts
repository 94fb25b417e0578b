import type { Fen } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, older, table, text, time, words } from '../../core/store/columns'

/**
 * Whose money it is: a resident's balance, a shop's takings, its red packets, what it has put aside for one campaign of them
 * (by the coupon's id), its advertising, what partners and their employees earned, the operator's own.
 * "outside" is all money that isn't in the town, such as a bank's.
 */
export type WalletKind = 'outside' | 'operator' | 'member' | 'shop' | 'redpackets' | 'campaign' | 'advertising' | 'partner' | 'employee'

/** Each transfer is two of them, one after the other, which add up to nothing. */
export const moves = table('moves', {
  id: id(),
  purse: text().$type<WalletKind>().notNull(),
  ownerId: number(),
  /** In fen; below zero it went out. */
  amount: number<Fen>(),
  /** What the wallet held afterwards. */
  balance: number<Fen>(),
  /** Where it came from, or went. */
  otherPurse: text().$type<WalletKind>().notNull(),
  otherOwnerId: number(),
  /** What it was for, in one word that programs read: "redpacket", "payment". */
  reason: text().notNull(),
  /** The same in words for people. */
  note: words(),
  /** The record that it belongs to, of the kind that the reason names. */
  referenceId: integer(),
  at: time(),
}, row => [
  index('moves_purse').on(row.purse, row.ownerId, row.id), index('moves_reason').on(row.reason, row.referenceId),
  // What a shop is owed is added up from this alone.
  index('moves_owed').on(row.purse, row.ownerId, row.otherPurse, row.reason, row.amount),
])
const theOther = (field: string) => `(select ${field} from moves other where other.transferId = moves.transferId and other.id <> moves.id)`
older(moves, { otherPurse: theOther('purse'), otherOwnerId: theOther('ownerId') })
export type Move = Row<typeof moves>
