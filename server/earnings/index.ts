/** What partners and their employees earned, entry by entry. */
import { and, eq, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { Fen } from '../../src/types/numbers'
import { splitProfit } from '../../src/utils/shop/profit-split'
import { employees } from '../accounts/tables'
import { entryApplications } from '../applications/tables'
import { area, get } from '../area'
import type { Call } from '../call'
import { inYuan } from '../money/amounts'
import { platformOrders } from '../platform-orders/tables'
import { shops } from '../shops/tables'
import type { Store } from '../store'
import { clockOf, dayAfter, dayOf, startOf } from '../town-time'
import { type Earning, earnings } from './tables'

/**
 * This merges the area into the shared Areas interface by type alone, so the answers below are
 * known there without anything happening at run time.
 */
declare module '../calls' { interface Areas { earning: typeof earningAnswers } }
export const earningAnswers = area({
  partnerApiProfitDetail: get(listForPartner),
  profitEmployeeSummary: get(summarise),
  profitEmployeeDetails: get(listForEmployee),
})

const money = (fen: Fen) => inYuan(fen).toFixed(2)
/**
 * Over no rows SQL's sum is null, so coalesce turns it into 0 and the sums below can go straight
 * into arithmetic.
 */
const sumOf = (column: SQL | SQLiteColumn) => sql<number>`coalesce(sum(${column}), 0)`

/** A plan stands for itself, commissions stand together for each shop and month. */
const line = sql`case ${earnings.kind} when 'subscription' then ${earnings.id} else ${earnings.shopId} || ' ' || ${earnings.month} end`
/**
 * SQLite gives a comparison as 1 or 0, so multiplying by it drops commissions from a sum without a
 * second query.
 */
const isPlan = sql`(${earnings.kind} = 'subscription')`

/**
 * The page holds grouped lines, while the summary runs over everything that matches, whichever
 * page is asked for. Both use the same condition, so a chosen month narrows the two alike.
 */
function listForPartner(call: Call) {
  const { db } = call.store
  const { page, limit } = call.part(20)
  const month = call.text('month')
  const mine = and(eq(earnings.partnerId, call.partner.id), month ? eq(earnings.month, month) : undefined)
  // A commission line folds many entries into one, so its id is the lowest among them. Its
  // referenceId may be that of any entry, and partnerRecord reads it for plans alone. Lines are
  // ordered by their latest entry.
  const lines = db.select({
    id: sql<number>`min(${earnings.id})`, kind: earnings.kind, referenceId: earnings.referenceId, shopId: earnings.shopId, month: earnings.month,
    employeeId: sql<number | null>`max(${earnings.employeeId})`, rates: sql<string>`group_concat(distinct ${earnings.rate})`,
    amount: sumOf(earnings.amount), partnerShare: sumOf(earnings.partnerShare), employeeShare: sumOf(earnings.employeeShare),
  }).from(earnings).where(mine).groupBy(line).orderBy(sql`max(${earnings.at}) desc`).limit(limit).offset((page - 1) * limit).all()
  // Distinct values of the grouping key are counted, which equals the number of lines across all
  // pages. The sign makes a plan count 1 and an entry below zero count -1, so a plan and its
  // return add up to 0 plans.
  const all = db.select({
    lines: sql<number>`count(distinct ${line})`, partnerShare: sumOf(earnings.partnerShare), employeeShare: sumOf(earnings.employeeShare),
    plans: sumOf(sql`${isPlan} * sign(${earnings.amount})`), planAmount: sumOf(sql`${isPlan} * ${earnings.amount}`),
  }).from(earnings).where(mine).get()!
  // The count and amount cover plans only, but the two shares include commissions. With 41 lines
  // at 20 a page, page 2 has more because 40 < 41, and page 3 has none.
  return {
    list: lines.map(row => partnerRecord(call.store, row)),
    summary: {
      total_count: all.plans, total_amount: money(all.planAmount), final_partner_share: money(all.partnerShare), total_employee_share: money(all.employeeShare),
    },
    hasMore: page * limit < all.lines,
  }
}

/**
 * The rates arrive as one text parted by commas, since an employee's rate may change within a
 * month: "0.1,0.125" is shown as "10%、12.5%".
 */
interface Line extends Pick<Earning, 'id' | 'kind' | 'referenceId' | 'shopId' | 'month' | 'amount' | 'partnerShare' | 'employeeShare'> { employeeId: number | null; rates: string }

function partnerRecord(store: Store, row: Line) {
  // The deductions are worked out anew from the line's summed amount, while the final shares come
  // from the stored entries.
  const { totalDeduct, netIncome, partnerShare } = splitProfit(inYuan(row.amount))
  const employee = store.find(employees, row.employeeId ?? undefined)
  return {
    subscription_id: row.id,
    business_name: store.find(shops, row.shopId)?.name ?? '',
    source_type: employee ? 'employee' : 'direct',
    profit_type: row.kind, amount: money(row.amount),
    ...row.kind === 'subscription' ? planOf(store, row.referenceId) : { plan_name: '交易佣金', start_date: `${row.month}-01`, end_date: lastDayOf(row.month) },
    breakdown: { totalDeduct: totalDeduct.toFixed(2) },
    netIncome: netIncome.toFixed(2),
    // Commissions were rounded one by one.
    partnerShare: row.kind === 'subscription' ? partnerShare.toFixed(2) : money(row.partnerShare + row.employeeShare),
    finalPartnerShare: money(row.partnerShare),
    employee: employee && { name: employee.name, rate: row.rates.split(',').map(rate => percent(Number(rate))).map(rate => `${rate}%`).join('、'), share: money(row.employeeShare) },
  }
}

/**
 * The order must exist for every plan entry. Both ends are included, so 364 days further makes a
 * year of 365: 2026-01-01 runs to 2026-12-31.
 */
function planOf(store: Store, orderId: number) {
  const { name, paidAt, createdAt } = store.find(platformOrders, orderId)!
  const start = dayOf(paidAt ?? createdAt)
  return { plan_name: name, start_date: start, end_date: dayAfter(start, 364) }
}

/**
 * Four days after the 28th is in the next month, however long this one is. For 2026-02 that gives
 * 2026-03-04, cut to 2026-03-01, and one day back is 2026-02-28.
 */
const lastDayOf = (month: string) => dayAfter(`${dayAfter(`${month}-28`, 4).slice(0, 7)}-01`, -1)

/** 0.125 → 12.5, whatever a machine makes of the fraction. */
const percent = (rate: number) => Number((rate * 100).toFixed(4))

function summarise({ store, employee }: Call) {
  // An aggregate without grouping returns exactly one row even when nothing matches, so the result
  // is never undefined.
  const since = (from = '') => store.db.select({ share: sumOf(earnings.employeeShare), amount: sumOf(earnings.amount) })
    .from(earnings).where(and(eq(earnings.employeeId, employee.id), sql`${earnings.at} >= ${from}`)).get()!
  const all = since()
  // The split is made once over the whole sum, so it can differ by some fen from shares that were
  // rounded entry by entry. The employee's own total is therefore taken from the stored shares.
  const { breakdown, netIncome, platformShare, partnerShare } = splitProfit(inYuan(all.amount))
  return {
    stats: {
      total_profit: money(all.share), month_profit: money(since(startOf(`${dayOf().slice(0, 7)}-01`)).share), today_profit: money(since(startOf(dayOf())).share),
      merchant_count: store.count(entryApplications, { employeeId: employee.id, standing: 'approved' }),
    },
    my_rate: percent(employee.profitRate),
    tax_summary: {
      total_gmv: money(all.amount), total_vat: breakdown.vat, total_surcharge: breakdown.surcharge, total_payment_fee: breakdown.paymentFee,
      total_net_income: netIncome, total_commission: money(all.amount), total_platform_amount: platformShare, total_partner_amount: partnerShare,
      total_employee_amount: money(all.share),
    },
  }
}

/**
 * These are functions so that the day is read at each request; a plain value would stay at the day
 * the process started.
 */
const periods: Record<string, () => string> = {
  month: () => `${dayOf().slice(0, 7)}-01`,
  /** It begins on Monday. */
  week: () => dayAfter(dayOf(), -((new Date().getDay() + 6) % 7)),
}

/**
 * An unknown type or period isn't refused: its condition falls away and the list gets wider.
 */
function listForEmployee(call: Call) {
  const kind = call.text('type')
  const period = call.text('period')
  // The own-key check keeps inherited names such as "toString" from being called as periods.
  // Entries of the same moment are told apart by id, which keeps their order steady between pages.
  return call.pageOf(earnings, [
    { employeeId: call.employee.id }, kind === 'subscription' || kind === 'transaction' ? { kind } : undefined,
    Object.hasOwn(periods, period) ? sql`${earnings.at} >= ${startOf(periods[period]())}` : undefined,
  ], ['-at', '-id'], earning => employeeRecord(call.store, earning))
}

/** Two pages know the same entry by different names. */
function employeeRecord(store: Store, { id, kind, shopId, at, amount, employeeShare }: Earning) {
  const name = store.find(shops, shopId)?.name ?? ''
  const time = `${dayOf(at)}T${clockOf(at)}`
  const profit = money(employeeShare)
  return {
    id, profit_type: kind, merchant_name: name, created_at: time, profit_amount: profit, base_amount: money(amount),
    business_name: name, source_type: kind, settled_at: time, employee_amount: profit,
  }
}
