/** What partners and their employees earned, kept with each entry: a busy shop alone has twenty thousand a year. */
import { and, eq, sql } from 'drizzle-orm'
import type { Fen } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { type Earning, earnings, earningSums } from './tables'

export function addUp(store: Store, { id: _, ...entry }: Earning) {
  const { kind, shopId, partnerId, employeeId = null, rate, month, amount, partnerShare, employeeShare, at } = entry
  const sum = kind === 'transaction' && store.first(earningSums, { kind, shopId, partnerId, employeeId, rate, month })
  if (!sum) return void store.add(earningSums, entry)
  store.change(earningSums, sum.id, {
    amount: sum.amount + amount, partnerShare: sum.partnerShare + partnerShare, employeeShare: sum.employeeShare + employeeShare, at,
  })
}

/** Anew from all entries. */
export function addUpAll({ db }: Store) {
  const plan = sql`case ${earnings.kind} when 'subscription' then ${earnings.id} end`
  db.delete(earningSums).run()
  db.run(sql`insert into ${earningSums} (kind, "referenceId", "shopId", "partnerId", "employeeId", rate, amount, "partnerShare", "employeeShare", month, at)
    select kind, min("referenceId"), "shopId", "partnerId", "employeeId", rate, sum(amount), sum("partnerShare"), sum("employeeShare"), month, max(at)
    from ${earnings} group by kind, "shopId", "partnerId", "employeeId", rate, month, ${plan} order by min(${earnings.id})`)
}

/** In fen, altogether or in a month such as "2026-12". */
export function earnedBy({ db }: Store, who: 'partner' | 'employee', id: number, month?: string): Fen {
  const [owner, share] = who === 'partner' ? [earningSums.partnerId, earningSums.partnerShare] : [earningSums.employeeId, earningSums.employeeShare]
  return db.select({ sum: sql<number>`coalesce(sum(${share}), 0)` }).from(earningSums).where(and(eq(owner, id), month ? eq(earningSums.month, month) : undefined)).get()!.sum
}
