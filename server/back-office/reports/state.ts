/** Where a report stands: open ones end after seven days, in every list and every sum. */
import { and, eq, gt, lte, type SQL, sql } from 'drizzle-orm'
import { inYuan } from '../../billing/money/amounts'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { type Report, reports } from './tables'

const LASTS = 7 * DAY

const oldest = () => new Date(Date.now() - LASTS).toISOString()
export const answerableUntil = ({ createdAt }: Report) => Date.parse(createdAt) + LASTS

export const statusOf = (report: Report) => report.state === 'open' ? answerableUntil(report) > Date.now() ? 0 : 3 : report.state === 'confirmed' ? 1 : 2

const states: Record<string, () => SQL | undefined> = {
  0: () => and(eq(reports.state, 'open'), gt(reports.createdAt, oldest())),
  1: () => eq(reports.state, 'confirmed'),
  2: () => eq(reports.state, 'rejected'),
  3: () => and(eq(reports.state, 'open'), lte(reports.createdAt, oldest())),
}
/** The rows with a status, as pages number them; all rows without one. */
export const withStatus = (status: string): SQL | undefined => status ? choiceOf(states, status)?.() ?? sql`false` : undefined

interface Sums { total: number; pending: number; confirmed: number; rejected: number; expired: number; signed: number; visited: number; estimated: number; actual: number }

export function sumReports(store: Store, where: (SQL | undefined)[]) {
  const sum = (condition: SQL | undefined, of: SQL = sql`1`) => sql`coalesce(sum(case when ${condition} then ${of} else 0 end), 0)`
  const is = (status: number, more?: SQL) => and(withStatus(String(status)), more)
  const sums = store.db.get<Sums>(sql`select count(*) as total, ${sum(is(0))} as pending, ${sum(is(1))} as confirmed, ${sum(is(2))} as rejected, ${sum(is(3))} as expired,
    ${sum(is(1, eq(reports.type, 1)))} as signed, ${sum(is(1, eq(reports.type, 2)))} as visited,
    ${sum(sql`true`, sql`${reports.estimate}`)} as estimated, ${sum(is(1), sql`coalesce(${reports.actual}, 0)`)} as actual
    from ${reports} where ${and(sql`true`, ...where)}`)
  return { ...sums, estimated: inYuan(sums.estimated), actual: inYuan(sums.actual) }
}

/** A point for each customer who came, and one for each ¥100 that they left there. */
export const scoreOf = ({ confirmed, actual }: { confirmed: number; actual: number }) => Math.round((confirmed + actual / 100) * 10) / 10
