/** The shop that a customer was sent to answers each report once, while it is open. */
import { eq } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import { dayOf, isDay } from '../../core/town-time'
import { reportRecord } from './record'
import { statusOf, sumReports, withStatus } from './state'
import { type Report, reports } from './tables'

const toShop = (call: MerchantCall) => eq(reports.shopId, call.ownShop.id)

export function listPending(call: MerchantCall<{ status?: string } & Paging>) {
  const { store } = call
  const { pending, confirmed, expired } = sumReports(store, [toShop(call)])
  const page = call.pageOf(reports, [toShop(call), withStatus(call.text('status'))], ['-createdAt', '-id'], report => reportRecord(store, report))
  return { ...page, stats: { pending, confirmed, expired } }
}

const reportIn = (call: MerchantCall, id: number | undefined): Report => call.store.first(reports, { id, shopId: call.ownShop.id }) ?? refuse('报单不存在')
export const showReport = (call: MerchantCall) => reportRecord(call.store, reportIn(call, call.pathId()))

function openReport(call: MerchantCall<{ order_id?: Id }>): Report {
  const report = reportIn(call, call.number('order_id'))
  const status = statusOf(report)
  return status === 0 ? report : refuse(status === 3 ? '该报单已过期，无法处理' : '该报单已处理')
}

interface Corrections {
  customer_name?: string
  customer_phone?: string
  product_name?: string
  estimated_amount?: Yuan
}

/** What the shop corrects; a field that isn't sent stays as it was. */
function corrections(call: Call<Corrections>): Partial<Report> {
  const { fields } = call
  return {
    ...'customer_name' in fields && { customerName: call.text('customer_name') },
    ...'customer_phone' in fields && { customerPhone: call.text('customer_phone') },
    ...'product_name' in fields && { productName: call.text('product_name') },
    ...'estimated_amount' in fields && { estimate: call.fen('estimated_amount') ?? 0 },
  }
}

interface Confirmed {
  order_id?: Id
  convert_to_signed?: Switch
  actual_time?: string
  actual_amount?: Yuan
  confirm_remark?: string
}

/** A visit that became a purchase counts as one; any other has no sum, whatever was sent. */
export function confirmReport(call: MerchantCall<Corrections & Confirmed>) {
  const report = openReport(call)
  const isDeal = report.type === 1 || call.flag('convert_to_signed')
  const actualDay = call.text('actual_time') || dayOf()
  if (!isDay(actualDay)) refuse('日期有误')
  call.store.change(reports, report.id, {
    ...corrections(call), state: 'confirmed', type: isDeal ? 1 : 2, actual: isDeal ? call.fen('actual_amount') ?? refuse('请输入实际成交金额') : null,
    actualDay, answer: call.text('confirm_remark'), answeredAt: new Date().toISOString(),
  })
}

export function rejectReport(call: MerchantCall<{ order_id?: Id; reject_reason?: string }>) {
  call.store.change(reports, openReport(call).id, { state: 'rejected', answer: call.text('reject_reason'), answeredAt: new Date().toISOString() })
}

const fromShop = (call: MerchantCall) => eq(reports.fromShopId, call.ownShop.id)

/** Both directions: who sent customers here, and whom this shop's staff sent elsewhere. */
export function listForShop(call: MerchantCall<{ role?: string; order_type?: number | string; status?: number | string } & Paging>) {
  const side = call.text('role') === 'referrer' ? fromShop(call) : toShop(call)
  const type = call.number('order_type')
  return call.pageOf(
    reports, [side, withStatus(call.text('status')), type ? eq(reports.type, type as 1 | 2) : undefined], ['-createdAt', '-id'],
    report => reportRecord(call.store, report),
  )
}

export function countForShop(call: MerchantCall) {
  const count = (side: ReturnType<typeof toShop>) => {
    const { total, confirmed, pending, actual, signed, visited } = sumReports(call.store, [side])
    return { total, confirmed, pending, total_actual_amount: actual, signed_count: signed, visited_count: visited }
  }
  return { benefit: count(toShop(call)), contribution: count(fromShop(call)) }
}
