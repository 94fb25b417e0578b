/** Identity papers serve to check an application, and go when nobody can need them any more. */
import { isNull, lt, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { Backend } from '../../core/call'
import { DAY } from '../../core/town-time'
import { removeFiles } from '../../tools/uploads/removal'
import { documents, entryApplications, paymentApplications } from './tables'

/** After the last decision: who was refused applies again by what is on record. Payments may wait for ever for their number: there it is after the shop opened or applied for them. */
const KEPT_FOR = 30 * DAY

/** Photos and numbers of people. The bank account stays, since the shop is paid there. */
export function forgetPapers(backend: Backend) {
  const { store } = backend
  const before = new Date(Date.now() - KEPT_FOR).toISOString()
  const decided = store.db.all<{ shopId: ShopId }>(sql`
    select "shopId" from (
      select "shopId", standing = 'pending' as waits, coalesce("decidedAt", at) as at, "legalId" <> '' or documents <> '{}' as holds from ${entryApplications}
      union all select "shopId", false, coalesce("decidedAt", at), "legalId" <> '' or documents <> '{}' or agent is not null from ${paymentApplications}
    ) group by "shopId" having max(holds) and not max(waits) and max(at) < ${before}`).map(({ shopId }) => shopId)
  store.change(entryApplications, { shopId: decided }, { legalId: '', documents: {} })
  store.change(paymentApplications, { shopId: decided }, { legalId: '', documents: {}, agent: null })

  // Nobody sent an application with the others.
  const photos = [...store.all(documents, { shopId: decided }), ...store.all(documents, [isNull(documents.shopId), lt(documents.at, before)])]
  store.remove(documents, { id: photos.map(({ id }) => id) })
  removeFiles(backend, 'documents', photos.map(({ name }) => name))
}
