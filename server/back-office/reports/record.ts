import { inYuan } from '../../billing/money/amounts'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { timeText } from '../../core/town-time'
import { employees, staff } from '../../identity/accounts/tables'
import { answerableUntil, statusOf } from './state'
import { allianceActivities, type Report } from './tables'

const HOUR = 3600_000

/** Names the reporter twice: each page knows them under another name. */
export function reportRecord(store: Store, report: Report) {
  const { reporterKind, reporterId, state, answeredAt } = report
  const name = store.find({ staff, employee: employees }[reporterKind] as typeof staff, reporterId)?.name ?? ''
  const answered = answeredAt ? timeText(answeredAt) : ''
  return {
    id: report.id, order_no: report.number, order_type: report.type, status: statusOf(report),
    target_business_id: report.shopId, target_business_name: store.find(shops, report.shopId)?.name ?? '',
    referrer_business_name: store.find(shops, report.fromShopId)?.name ?? '', referrer_staff_name: name, employee_name: name,
    customer_name: report.customerName, customer_phone: report.customerPhone, product_name: report.productName,
    trade_content: report.content, transaction_note: report.content,
    estimated_amount: inYuan(report.estimate), actual_amount: report.actual === undefined ? null : inYuan(report.actual), actual_time: report.actualDay ?? '',
    confirm_note: state === 'confirmed' ? report.answer : '', activity_id: report.activityId ?? null, activity_name: store.find(allianceActivities, report.activityId)?.name ?? '',
    created_at: timeText(report.createdAt), expire_time: timeText(answerableUntil(report)), expire_hours: Math.max(0, Math.ceil((answerableUntil(report) - Date.now()) / HOUR)),
    confirmed_at: state === 'confirmed' ? answered : '', rejected_at: state === 'rejected' ? answered : '', reject_reason: state === 'rejected' ? report.answer : '',
  }
}
