/** The reporter's side: a member of a shop's staff, or a partner's employee. */
import { and, asc, desc, eq, gte, lte, ne, type SQL } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { type Call, type Paging, refuse } from '../../core/call'
import { dayOf } from '../../core/town-time'
import { reportRecord } from './record'
import { scoreOf, sumReports, withStatus } from './state'
import { allianceActivities, type Report, reports } from './tables'

/** More than anybody can send on their way. */
const REPORTS_AN_HOUR = 30

type Reporter = Pick<Report, 'reporterKind' | 'reporterId' | 'fromShopId'>

function reporterIn(call: Call<object, 'staff' | 'employee'>): Reporter {
  if (call.caller?.kind === 'employee') return { reporterKind: 'employee', reporterId: call.employee.id }
  const { id, shopId } = call.staff
  return { reporterKind: 'staff', reporterId: id, fromShopId: shopId }
}

/** All other shops of the town. */
export function listAllies(call: Call<object, 'staff' | 'employee'>) {
  const { fromShopId = 0 } = reporterIn(call)
  return { list: call.store.db.select({ id: shops.id, name: shops.name }).from(shops).where(and(eq(shops.open, true), eq(shops.closed, false), ne(shops.id, fromShopId))).orderBy(asc(shops.id)).all() }
}

interface NewReport {
  order_type: number
  target_business_id: Id
  estimated_amount?: Yuan
  customer_name?: string
  customer_phone?: string
  product_name?: string
  trade_content?: string
}

export function submitReport(call: Call<NewReport, 'staff' | 'employee'>) {
  const { store } = call
  const reporter = reporterIn(call)
  const type = call.count('报单类型', 1, 2, 'order_type') as 1 | 2 | undefined ?? refuse('请选择报单类型')
  const shop = store.find(shops, call.number('target_business_id')) ?? refuse('请选择目标商户')
  if (shop.id === reporter.fromShopId) refuse('不能向本店报单')
  if (!shop.open || shop.closed) refuse('该商户已停业')
  call.limitLogin('reports', REPORTS_AN_HOUR)
  const now = new Date().toISOString()
  const report = store.add(reports, {
    ...reporter, type, number: '', shopId: shop.id, estimate: call.fen('estimated_amount') ?? 0,
    customerName: call.text('customer_name'), customerPhone: call.text('customer_phone'), productName: call.text('product_name'), content: call.text('trade_content'),
    activityId: store.first(allianceActivities, [lte(allianceActivities.from, now), gte(allianceActivities.until, now)])?.id, createdAt: now,
  })
  const number = `KD${dayOf().replaceAll('-', '')}${String(report.id).padStart(6, '0')}`
  store.change(reports, report.id, { number })
  return { id: report.id, order_no: number }
}

function ownIn(call: Call<{ activity_id?: Id }, 'staff' | 'employee'>): SQL[] {
  const { reporterKind, reporterId } = reporterIn(call)
  const activityId = call.number('activity_id')
  return [eq(reports.reporterKind, reporterKind), eq(reports.reporterId, reporterId), ...activityId ? [eq(reports.activityId, activityId)] : []]
}

export const listOwn = (call: Call<{ activity_id?: Id; status?: number | string } & Paging, 'staff' | 'employee'>) =>
  call.pageOf(reports, [...ownIn(call), withStatus(call.text('status'))], ['-createdAt', '-id'], report => reportRecord(call.store, report))

export function countOwn(call: Call<{ activity_id?: Id }, 'staff' | 'employee'>) {
  const { total, pending, confirmed, rejected, actual } = sumReports(call.store, ownIn(call))
  return { total, pending, confirmed, rejected, contribution_amount: actual, contribution_score: scoreOf({ confirmed, actual }), activities: activitiesOf(call) }
}

export const activitiesOf = ({ store }: Call) =>
  store.db.select({ id: allianceActivities.id, name: allianceActivities.name }).from(allianceActivities).orderBy(desc(allianceActivities.from)).all()
