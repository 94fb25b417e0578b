/** Earlier versions kept the town in one JSON file. It is brought forward at the start; what has no place any more is kept beside it. */
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { getTableColumns, getTableName } from 'drizzle-orm'
import { moveMoney, outside, walletOf } from '../billing/money/ledger'
import { countFans } from '../catalog/relations'
import { shops } from '../catalog/shops/tables'
import type { Store } from '../core/store'
import { scoreShop } from '../messaging/reviews'

type Row = Record<string, unknown>
interface Progress { readTo: number; deletedTo?: number }

/**
 * From the earlier name of a list to its table now; a list that isn't here keeps its name.
 */
const renamed: Record<string, string> = { memberships: 'shopMembers', bookings: 'orders' }

/**
 * Keyed by the earlier name, so `bookings` and not `orders`: the row is reshaped by the list it
 * came from.
 */
const reshaped: Record<string, (row: Row) => Row> = {
  // 'A' and 'B' become 'A。B'; if one is missing or empty, the other stands alone without the
  // separator.
  shops: ({ description, intro, ...row }) => ({ ...row, intro: [description, intro].filter(Boolean).join('。') }),
  posts: ({ likes, ...row }) => ({ ...row, likeCount: (likes as number[]).length }),
  bookings: ({ items, ...row }) => ({ ...row, lines: items }),
  reviews: ({ bookingId, ...row }) => ({ ...row, orderId: bookingId }),
  uploads: ({ owner, ...row }) => ({ ...row, ownerKind: (owner as Row).kind, ownerId: (owner as Row).id }),
  conversations({ member, shop, ...row }) {
    const [own, theirs] = [member, shop] as Progress[]
    return { ...row, memberReadTo: own.readTo, memberDeletedTo: own.deletedTo, shopReadTo: theirs.readTo, shopDeletedTo: theirs.deletedTo }
  },
}

export const hasEarlierTown = (folder: string) => existsSync(`${folder}/town.json`)

export function bringForward(store: Store, folder: string) {
  const left: Record<string, Row[]> = {}
  // Money is taken out of the lists because it goes through the ledger, not into a table row by
  // row.
  const { cashMoves = [], ...lists } = JSON.parse(readFileSync(`${folder}/town.json`, 'utf8')) as Record<string, Row[]>
  // A post 7 with likes [2, 5] gives two rows, for members 2 and 5. The posts keep only the
  // number, here 2.
  lists.likes = (lists.posts ?? []).flatMap(({ id, likes }) => (likes as number[]).map(memberId => ({ memberId, kind: 'post', likedId: id })))
  // Once, also when the process ends before the file is put away.
  store.once('the town in one file', () => {
    for (const [list, rows] of Object.entries(lists)) {
      // What remains is kept in its earlier shape, not the reshaped one.
      const remaining = rows.filter(row => !bringRow(store, renamed[list] ?? list, reshaped[list]?.(row) ?? row))
      if (remaining.length) left[list] = remaining
    }
    for (const move of cashMoves) bringMoney(store, move)
    // Fans and scores are worked out per shop only after all lists are in.
    for (const { id } of store.all(shops)) {
      countFans(store, id)
      scoreShop(store, id)
    }
  })
  // From here on `hasEarlierTown` says no, so the next start leaves the file alone.
  renameSync(`${folder}/town.json`, `${folder}/town.earlier.json`)
  const count = Object.values(left).flat().length
  if (!count) return
  writeFileSync(`${folder}/town.left.json`, JSON.stringify(left, null, 2))
  console.warn(`${count} records of the earlier town have no place in this version; they are kept in ${folder}/town.left.json.`)
}

/** Brings what has a place; true when that was all of it. */
function bringRow(store: Store, name: string, row: Row): boolean {
  const table = store.tables.find(table => getTableName(table) === name)
  if (!table) return false
  const columns = getTableColumns(table)
  try {
    // The row is added before its fields are checked: one with an unknown field is in the table
    // and still counts as remaining, so that field isn't lost.
    return store.addOnce(table, row) !== undefined && Object.keys(row).every(field => field in columns)
  } catch {
    // A row that the table refuses is set aside alone, and the others still come in.
    return false
  }
}

function bringMoney(store: Store, { memberId, amount, note, at }: Row) {
  const wallet = walletOf('member', Number(memberId))
  // The sign becomes a direction, as the amount passed on is never negative: -300 moves 300 from
  // the wallet to outside.
  const [from, to] = Number(amount) > 0 ? [outside, wallet] : [wallet, outside]
  moveMoney(store, { from, to, amount: Math.abs(Number(amount)), reason: 'redpacket', note: String(note), at: String(at) })
}
