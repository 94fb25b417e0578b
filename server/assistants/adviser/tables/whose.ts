/** Whose records are asked about, and what the tables share. */
import { and, type Column, gte, lt } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import type { Shop } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import type { Named, Person } from '../../records/table'
import { boundsOf, type When } from '../../records/when'
import { customerNamed, membersNamed, nameOf } from '../named'

export interface Whose { store: Store; shop: Shop }

/** The rows of a time; all where none is meant. */
export const during = (time: Column, when?: When) => {
  if (!when) return undefined
  const [from, until] = boundsOf(when)
  return and(gte(time, from), lt(time, until))
}

export const person = (store: Store, memberId?: MemberId | null): Person => ({ id: memberId, name: memberId ? nameOf(store, { memberId }) : '没登录的客人' })

/** The customers that a text names, members or not. */
export const peopleIn = ({ store, shop }: Whose) => (text: string): Named<Person>[] => {
  const known = membersNamed(store, shop, text)
  if (known.length) return known.map(({ called, at, row, others }) => ({ called, at, rows: [row, ...others].map(({ memberId }) => person(store, memberId)) }))
  const customer = customerNamed(store, shop, text)
  return customer ? [{ called: customer.name, at: text.indexOf(customer.name), rows: [customer] }] : []
}
