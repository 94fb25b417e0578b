/*
 * Keeps one running row for each member and shop: the first call adds it, later ones raise its
 * visits and spending.
 */
import type { MemberId, ShopId } from '../../src/types/numbers'
import type { Store } from '../store'
import { dayOf } from '../town-time'
import { footprints } from './tables'

/** A visit counts once a day; what is paid then belongs to it. */
export function noteVisit(store: Store, memberId: MemberId, shopId: ShopId, spent = 0, at = new Date().toISOString()) {
  const known = store.first(footprints, { memberId, shopId })
  if (!known) return void store.add(footprints, { memberId, shopId, visits: 1, spent, lastAt: at })
  const isNew = dayOf(known.lastAt) !== dayOf(at)
  // Spending is added even on a day already counted, and an older moment never moves lastAt back.
  store.change(footprints, known.id, { visits: known.visits + Number(isNew), spent: known.spent + spent, lastAt: at > known.lastAt ? at : known.lastAt })
}
