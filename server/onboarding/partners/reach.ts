/** Who acts for a partner, and which shops they see: a partner all that were won for them, an employee those that they look after. */
import { eq, gte, inArray, type SQL } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { ofOpenShops } from '../../catalog/shops/closed'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { type EntryApplication, entryApplications, paymentApplications } from '../applications/tables'
import { assignments } from './tables'

export interface Scout { partnerId: number; employeeId?: number }

/** Whom the phone names as the one who acts. */
export interface Acting { partner_id?: Id; employee_id?: Id }
export type ScoutCall<Asked = object> = Call<Acting & Asked, 'partner' | 'employee'>

export const isScout = ({ caller }: Call) => caller?.kind === 'partner' || caller?.kind === 'employee'

/** By their login. The phone names them too; it must be the same one. */
export function scoutOf(call: ScoutCall): Scout {
  const scout: Scout = call.caller?.kind === 'employee' ? { partnerId: call.employee.partnerId, employeeId: call.employee.id } : { partnerId: call.partner.id }
  const isOther = (named: number | undefined, own: number | undefined) => Boolean(named) && named !== own
  if (isOther(call.number('partner_id'), scout.partnerId) || isOther(call.number('employee_id'), scout.employeeId)) refuse('登录身份已变更，请返回重试', 403)
  return scout
}

/** The applications of the shops that they see. */
export const wonFor = ({ db }: Store, { partnerId, employeeId }: Scout): SQL => employeeId
  ? inArray(entryApplications.shopId, db.select({ id: assignments.shopId }).from(assignments).where(eq(assignments.employeeId, employeeId)))
  : eq(entryApplications.partnerId, partnerId)

/** How many of them have joined the town, and are in business still. */
export const countJoined = (store: Store, won: SQL): number => store.count(entryApplications, [won, { standing: 'approved' }, ofOpenShops(entryApplications.shopId)])

/** "进件": the applications for payments of these shops, whoever sent them. */
export const countOnboardings = (store: Store, scout: Scout, since = ''): number => store.count(paymentApplications, [
  inArray(paymentApplications.shopId, store.db.select({ id: entryApplications.shopId }).from(entryApplications).where(wonFor(store, scout))), gte(paymentApplications.at, since),
])

export const findWon = (call: ScoutCall, shopId: ShopId): EntryApplication =>
  call.store.first(entryApplications, [{ shopId }, wonFor(call.store, scoutOf(call))]) ?? refuse('商家不存在')

export function lookAfter(store: Store, employeeId: number | undefined, shopId: ShopId) {
  if (employeeId) store.addOnce(assignments, { employeeId, shopId })
}
