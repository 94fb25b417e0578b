/** What a merchant's own staff reported elsewhere; the sums follow the filters, as the list does. */
import { eq } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MerchantCall, Paging } from '../../core/call'
import { staff } from '../../identity/accounts/tables'
import { reportRecord } from './record'
import { activitiesOf } from './reporting'
import { sumReports, withStatus } from './state'
import { reports } from './tables'

export function showStaffReports(call: MerchantCall<{ staff_id?: Id; activity_id?: Id; status?: number | string } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const [staffId, activityId] = [call.number('staff_id'), call.number('activity_id')]
  const where = [
    eq(reports.fromShopId, shopId), staffId ? eq(reports.reporterId, staffId) : undefined,
    activityId ? eq(reports.activityId, activityId) : undefined, withStatus(call.text('status')),
  ]
  const { total, confirmed, pending, rejected, estimated, actual } = sumReports(store, where)
  return {
    overview: { total, confirmed, pending, rejected, total_estimated_amount: estimated, total_actual_amount: actual, contribution_amount: actual },
    staff_list: store.all(staff, { shopId }).map(({ id, name }) => ({ staff_id: id, staff_name: name })),
    activities: activitiesOf(call),
    orders: call.pageOf(reports, where, ['-createdAt', '-id'], report => reportRecord(store, report)),
  }
}
