/** Whoever hears by what they have learned. */
import { fixed as merchants } from './adviser/fixed'
import { listener as adviser } from './adviser/hearing'
import { nexts as merchantsNext } from './adviser/next'
import { clauses } from './adviser/writing/clauses'
import { fixed as residents } from './assistant/abilities/ability'
import { residents as assistant } from './assistant/hear/wishes'
import { nexts as residentsNext } from './assistant/next'

/**
 * `learn.ts` has these learn one after another in this order, and none that is missing here. The
 * fixed answers hand over their `listener`, the others stand as they are.
 */
export const listeners = [assistant, residentsNext, residents.listener, adviser, merchantsNext, merchants.listener, clauses]
