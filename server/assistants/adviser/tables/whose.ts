/** Whose records are asked about, and what the tables share. */
import { and, type Column, gte, lt } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import type { Shop } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import type { Named } from '../../records/table'
import { boundsOf, type When } from '../../records/when'
import { customerNamed, membersNamed, nameOf } from '../named'

export interface Whose { store: Store; shop: Shop }

/** The rows of a time; all where none is meant. */
export const during = (time: Column, when?: When) => {
  if (!when) return undefined
  const [from, until] = boundsOf(when)
  return and(gte(time, from), lt(time, until))
}

interface Customer { memberId?: MemberId | null }

export const nameIn = ({ store }: Whose, { memberId }: Customer): string => memberId ? nameOf(store, { memberId }) : '没登录的客人'

/** Many tables read one sentence: whom it names is looked up once. */
const known = new WeakMap<Whose, Map<string, Named<MemberId>[]>>()

/** The customers that a text names, members or not. */
export function peopleIn(whose: Whose, text: string): Named<MemberId>[] {
  const found = known.get(whose) ?? new Map<string, Named<MemberId>[]>()
  known.set(whose, found)
  const { store, shop } = whose
  const members = found.get(text) ?? membersNamed(store, shop, text).map(({ called, at, row, others }) => ({ called, at, rows: [row, ...others].map(({ memberId }) => memberId) }))
  const customer = members.length || found.has(text) ? undefined : customerNamed(store, shop, text)
  const all = customer ? [{ called: customer.name, at: text.indexOf(customer.name), rows: [customer.id] }] : members
  found.set(text, all)
  return all
}

/** For whatever belongs to a customer. */
export const ofCustomers = (whose: Whose) => ({ who: ({ memberId }: Customer) => memberId, nameOf: (row: Customer) => nameIn(whose, row), people: (text: string) => peopleIn(whose, text) })
