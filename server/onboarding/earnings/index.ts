/** What partners and their employees earned, entry by entry. */
import { and, eq, gte, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { fenToYuan, yuanText } from '../../../src/shared/format'
import { percentOf, splitProfit } from '../../../src/shared/profit-split'
import { inYuan } from '../../billing/money/amounts'
import { operatorOrders } from '../../billing/operator-orders/tables'
import { shops } from '../../catalog/shops/tables'
import { area, get } from '../../core/area'
import type { Call, Paging } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { clockOf, dayAfter, dayOf, endOfMonth, monthOf, startOf, weekOf } from '../../core/town-time'
import { employees } from '../../identity/accounts/tables'
import { entryApplications } from '../applications/tables'
import { earnedBy } from './sums'
import { type Earning, earnings, earningSums } from './tables'

declare module '../../core/calls' { interface Areas { earning: typeof earningAnswers } }
export const earningAnswers = area({
  partnerApiProfitDetail: get(listForPartner),
  profitEmployeeSummary: get(summarise),
  profitEmployeeDetails: get(listForEmployee),
})

const sumOf = (column: SQL | SQLiteColumn) => sql<number>`coalesce(sum(${column}), 0)`

/** A plan stands for itself, commissions stand together for each shop and month. */
const line = sql`case ${earningSums.kind} when 'subscription' then ${earningSums.id} else ${earningSums.shopId} || ' ' || ${earningSums.month} end`
const ratesOf = sql<string>`coalesce(group_concat(distinct ${earningSums.rate}), '')`
const isPlan = sql`(${earningSums.kind} = 'subscription')`

function listForPartner(call: Call<{ month?: string } & Paging, 'partner'>) {
  const { db } = call.store
  const { page, limit } = call.part(20)
  const month = call.text('month')
  const mine = and(eq(earningSums.partnerId, call.partner.id), month ? eq(earningSums.month, month) : undefined)
  const lines = db.select({
    id: sql<number>`min(${earningSums.id})`, kind: earningSums.kind, referenceId: earningSums.referenceId, shopId: earningSums.shopId, month: earningSums.month,
    employeeId: sql<number | null>`max(${earningSums.employeeId})`, rates: ratesOf,
    amount: sumOf(earningSums.amount), partnerShare: sumOf(earningSums.partnerShare), employeeShare: sumOf(earningSums.employeeShare),
  }).from(earningSums).where(mine).groupBy(line).orderBy(sql`max(${earningSums.at}) desc`).limit(limit).offset((page - 1) * limit).all()
  const all = db.select({
    lines: sql<number>`count(distinct ${line})`, partnerShare: sumOf(earningSums.partnerShare), employeeShare: sumOf(earningSums.employeeShare),
    plans: sumOf(sql`${isPlan} * sign(${earningSums.amount})`), planAmount: sumOf(sql`${isPlan} * ${earningSums.amount}`),
  }).from(earningSums).where(mine).get()!
  return {
    list: lines.map(row => partnerRecord(call.store, row)),
    summary: {
      total_count: all.plans, total_amount: fenToYuan(all.planAmount), final_partner_share: fenToYuan(all.partnerShare), total_employee_share: fenToYuan(all.employeeShare),
    },
    hasMore: page * limit < all.lines,
  }
}

interface Line extends Pick<Earning, 'id' | 'kind' | 'referenceId' | 'shopId' | 'month' | 'amount' | 'partnerShare' | 'employeeShare'> { employeeId: number | null; rates: string }

function partnerRecord(store: Store, row: Line) {
  const { totalDeduct, netIncome, partnerShare } = splitProfit(inYuan(row.amount))
  const employee = store.find(employees, row.employeeId ?? undefined)
  return {
    subscription_id: row.id,
    business_name: store.find(shops, row.shopId)?.name ?? '',
    source_type: employee ? 'employee' : 'direct',
    profit_type: row.kind, amount: fenToYuan(row.amount),
    ...row.kind === 'subscription' ? planOf(store, row.referenceId) : { plan_name: '交易佣金', start_date: `${row.month}-01`, end_date: endOfMonth(`${row.month}-01`) },
    breakdown: { totalDeduct: yuanText(totalDeduct) },
    netIncome: yuanText(netIncome),
    // Commissions were rounded one by one.
    partnerShare: row.kind === 'subscription' ? yuanText(partnerShare) : fenToYuan(row.partnerShare + row.employeeShare),
    finalPartnerShare: fenToYuan(row.partnerShare),
    employee: employee && { name: employee.name, rate: ratesText(row.rates), share: fenToYuan(row.employeeShare) },
  }
}

/** A partner changes them: "30%、20%". */
const ratesText = (rates: string) => rates.split(',').map(rate => `${percentOf(Number(rate))}%`).join('、')

function planOf(store: Store, orderId: number) {
  const { name, paidAt, createdAt } = store.find(operatorOrders, orderId)!
  const start = dayOf(paidAt ?? createdAt)
  return { plan_name: name, start_date: start, end_date: dayAfter(start, 364) }
}

function summarise({ store, employee }: Call<object, 'employee'>) {
  const today = store.db.select({ share: sumOf(earnings.employeeShare) }).from(earnings).where(and(eq(earnings.employeeId, employee.id), gte(earnings.at, startOf(dayOf())))).get()!
  const { amount, rates } = store.db.select({ amount: sumOf(earningSums.amount), rates: ratesOf }).from(earningSums).where(eq(earningSums.employeeId, employee.id)).get()!
  const total = fenToYuan(earnedBy(store, 'employee', employee.id))
  const { breakdown, netIncome, platformShare, partnerShare } = splitProfit(inYuan(amount))
  return {
    stats: {
      total_profit: total, month_profit: fenToYuan(earnedBy(store, 'employee', employee.id, dayOf().slice(0, 7))), today_profit: fenToYuan(today.share),
      merchant_count: store.count(entryApplications, { employeeId: employee.id, standing: 'approved' }),
    },
    my_rate: percentOf(employee.profitRate),
    tax_summary: {
      total_gmv: fenToYuan(amount), total_vat: breakdown.vat, total_surcharge: breakdown.surcharge, total_payment_fee: breakdown.paymentFee,
      total_net_income: netIncome, total_commission: fenToYuan(amount), total_platform_amount: platformShare, total_partner_amount: partnerShare,
      employee_rates: ratesText(rates), total_employee_amount: total,
    },
  }
}

const periods: Record<string, () => string> = {
  month: () => monthOf(dayOf()),
  /** It begins on Monday. */
  week: () => weekOf(dayOf()),
}

function listForEmployee(call: Call<{ type?: string; period?: string } & Paging, 'employee'>) {
  const kind = call.text('type')
  const began = choiceOf(periods, call.text('period'))?.()
  return call.pageOf(earnings, [
    { employeeId: call.employee.id }, kind === 'subscription' || kind === 'transaction' ? { kind } : undefined,
    began ? sql`${earnings.at} >= ${startOf(began)}` : undefined,
  ], ['-at', '-id'], earning => employeeRecord(call.store, earning))
}

/** Two pages know the same entry by different names. */
function employeeRecord(store: Store, { id, kind, shopId, at, amount, employeeShare }: Earning) {
  const name = store.find(shops, shopId)?.name ?? ''
  const time = `${dayOf(at)}T${clockOf(at)}`
  const profit = fenToYuan(employeeShare)
  return {
    id, profit_type: kind, merchant_name: name, created_at: time, profit_amount: profit, base_amount: fenToYuan(amount),
    business_name: name, source_type: kind, settled_at: time, employee_amount: profit,
  }
}
