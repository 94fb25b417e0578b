/** Whose records are asked about, and what the tables share. */
import { and, type Column, gte, lt, lte } from 'drizzle-orm'
import { literally } from '../../../../src/shared/literally'
import type { MemberId } from '../../../../src/types/numbers'
import { type Shop, technicians } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import { dayAfter, dayOf } from '../../../core/town-time'
import { membersOf } from '../../../loyalty/members/membership'
import { visits } from '../../../sales/purchases/tables'
import { lengthOf } from '../../records/spans'
import type { Named } from '../../records/table'
import { boundsOf, untilNow, type When } from '../../records/when'
import { once } from '../once'
import { calledIn, customerNamed, membersNamed, namesLike } from '../people-and-goods'

/** Asks for a day. */
export const WHEN = '(?:什么|啥|么)时候|几时|哪天|几号'

export interface Whose { store: Store; shop: Shop }

/** Said by nobody: told to the language model alone. */
export const NEVER = /$^/

/** The rows of a time; all where none is meant. */
export const during = (time: Column, when?: When) => {
  if (!when) return undefined
  const [from, until] = boundsOf(when)
  return and(gte(time, from), lt(time, until))
}

/** The same of visits, whose days an index knows. */
export const visitsIn = (when?: When) => when && and(gte(visits.day, when.from), lte(visits.day, dayAfter(when.to, 1)), during(visits.gotAt, when))

/** So many days are read at once. */
const DAYS = 10
/** The latest first; what was before the shop came into the town is one piece. */
const piecesOf = (when: When, since: string): When[] => lengthOf(when) <= DAYS || when.to < since
  ? [when]
  : [{ ...when, from: dayAfter(when.to, 1 - DAYS) }, ...piecesOf({ name: '', from: when.from, to: dayAfter(when.to, -DAYS) }, since)]

/** For what a shop has thousands of: while a long time is read, an answer may pause. */
export function fewDaysAtOnce<Row>(read: (store: Store, shop: Shop, when: When) => Row[]) {
  const readOnce = once(read)
  return ({ store, shop }: Whose, when = untilNow()): Row[] => {
    const pieces = piecesOf(when, dayOf(shop.createdAt))
    if (pieces.length < 2) return read(store, shop, when)
    // They are put together when the last is there, and not after each pause.
    for (const piece of pieces) readOnce(store, shop, piece)
    return pieces.flatMap(piece => readOnce(store, shop, piece))
  }
}

/** How much each has of it together. */
export function sumsBy<Row, Key>(rows: Row[], keyOf: (row: Row) => Key, amountOf: (row: Row) => number): (key: Key) => number {
  const sums = new Map<Key, number>()
  for (const row of rows) sums.set(keyOf(row), (sums.get(keyOf(row)) ?? 0) + amountOf(row))
  return key => sums.get(key) ?? 0
}

/** Its members. */
export const clubOf = once((store, shop) => membersOf(store, shop.id))

interface Customer { memberId?: MemberId | null }

export const nameIn = (whose: Whose, { memberId }: Customer): string => memberId ? calledIn(whose, { memberId }) : '没登录的客人'

/** The customers that a text names, members or not. */
export function peopleIn({ store, shop }: Whose, text: string): Named<MemberId>[] {
  const members = membersNamed(store, shop, text).map(({ called, at, row, others }) => ({ called, at, rows: [row, ...others].map(({ memberId }) => memberId) }))
  const customer = members.length ? undefined : customerNamed(store, shop, text)
  return customer ? [{ called: customer.name, at: text.indexOf(customer.name), rows: [customer.id] }] : members
}

/** Who serves them, where customers may choose: 陈师傅, or 陈师傅 and 兰姐. */
export const servedBy = ({ store, shop }: Whose, text: string) => store.all(technicians, { shopId: shop.id }).filter(({ name }) => text.includes(name))

/** Where nobody noted it, those who serve can't be told apart. */
export const namesOf = (workers: { name: string }[]) => workers.length ? new RegExp(workers.map(({ name }) => literally(name)).join('|')) : undefined

/** For whatever belongs to a customer. */
export const ofCustomers = (whose: Whose) => ({
  who: ({ memberId }: Customer) => memberId,
  nameOf: (row: Customer) => nameIn(whose, row),
  people: (text: string) => peopleIn(whose, text),
  like: (name: string) => namesLike(whose.store, whose.shop, name),
})
