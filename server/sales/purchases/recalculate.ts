/** Somebody got something at a shop: all that remembers it is recalculated from here, each sum as a whole, never by what was added. */
import { isDeepStrictEqual } from 'node:util'
import { sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import { renewBought } from '../../loyalty/members/membership'
import { renewFootprints } from '../footprints/changes'
import { type Purchase, purchasesOf } from './bought'
import { renewMonthlySales } from './monthly'
import { type Customer, customersAt, customersOf } from './records'
import { renewAllSold, renewSold } from './sold'
import type { Whose } from './sums'
import { type Visit, visits } from './tables'

const now = () => new Date().toISOString()

/** For whatever they got, once its record stands: it may belong to what they bought on another day. Who paid cash is unknown. */
export function renewVisit(store: Store, shopId: ShopId, memberId: MemberId | undefined, at = now()) {
  for (const visit of customersAt(store, shopId, memberId ? { memberId } : { day: dayOf(at) }).flatMap(visitsOf)) {
    const which = { shopId, memberId: memberId ?? null, day: visit.day }
    const before = store.first(visits, which)
    if (before?.gotAt === visit.gotAt && isDeepStrictEqual(before.bought, visit.bought)) continue
    if (!store.change(visits, which, visit)) store.add(visits, { shopId, ...visit })
    renewSold(store, shopId, visit.day, [...before?.bought ?? [], ...visit.bought])
  }
  if (memberId) renewSums(store, { shopId, memberId })
  renewMonthlySales(store, shopId)
}

/** Their phone tells that they are there, whatever they will buy. */
export function noteStanding(store: Store, shopId: ShopId, memberId: MemberId) {
  keepStanding(store, { shopId, memberId, day: dayOf(), stoodAt: now() })
  renewSums(store, { shopId, memberId })
}

/** Two accounts turned out to be one person's. Their orders and payments have gone over already; their visits follow here. */
export function joinVisits(store: Store, fromId: MemberId, memberId: MemberId) {
  for (const { id, shopId, day, stoodAt } of store.all(visits, { memberId: fromId })) {
    store.remove(visits, id)
    renewSums(store, { shopId, memberId: fromId })
    if (stoodAt) keepStanding(store, { shopId, memberId, day, stoodAt })
    renewVisit(store, shopId, memberId, startOf(day))
  }
}

/** Everything that the town remembers of purchases: shop by shop, so that a big town takes hardly more memory than a small one. */
export function recalculateAll(store: Store, recalculate = recalculateShop) {
  for (const { id } of store.db.select({ id: shops.id }).from(shops).all()) recalculate(store, id)
  renewMonthlySales(store)
  renewAllSold(store)
}

export function recalculateShop(store: Store, shopId: ShopId) {
  const stood = store.all(visits, [{ shopId }, sql`${visits.stoodAt} is not null`])
  store.remove(visits, { shopId })
  for (const some of customersOf(store, shopId)) store.addAll(visits, { shopId }, customersAt(store, shopId, some).flatMap(visitsOf))
  for (const visit of stood) keepStanding(store, visit)
  renewSums(store, { shopId })
}

function keepStanding(store: Store, { shopId, memberId, day, stoodAt }: Pick<Visit, 'shopId' | 'memberId' | 'day' | 'stoodAt'>) {
  if (!store.change(visits, { shopId, memberId, day }, { stoodAt: stoodAt ?? null })) store.add(visits, { shopId, memberId, day, stoodAt })
}

/** A customer's days, each with what they bought then. */
function visitsOf({ memberId, orders, paid, claimed }: Customer) {
  const days = new Map<string, { gotAt: string; bought: Purchase[] }>()
  for (const gotAt of [...orders.map(({ doneAt }) => doneAt!), ...paid.map(({ at }) => at), ...claimed].sort()) days.set(dayOf(gotAt), { gotAt, bought: [] })
  for (const purchase of purchasesOf(orders, paid)) days.get(dayOf(purchase.at))!.bought.push(purchase)
  return [...days].map(([day, { gotAt, bought }]) => ({
    memberId: memberId ?? null, day, gotAt, bought: bought.sort((a, b) => a.at.localeCompare(b.at)), purchases: bought.length, spent: bought.reduce((sum, { amount }) => sum + amount, 0),
  }))
}

function renewSums(store: Store, who: Whose) {
  renewBought(store, who)
  renewFootprints(store, who)
}
