/** A partner, and employees whom they made their "admin", lead the others: who they are, what they look after, what they get. */
import { like, ne, or } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import { percentOf } from '../../../src/shared/profit-split'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { area, get, post, secret } from '../../core/area'
import { type Call, type Paging, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { type FirstPassword, makerOf, withFirstPassword } from '../../identity/accounts/first-password'
import { changedPassword } from '../../identity/accounts/passwords'
import { type Employee, employees, partners } from '../../identity/accounts/tables'
import { entryApplications } from '../applications/tables'
import { earnedBy } from '../earnings/sums'
import { countOnboardings, lookAfter, type ScoutCall } from '../partners/reach'
import { assignments } from '../partners/tables'

/**
 * Adds this area to the shared Areas type, which ties the names and types of its answers to the
 * object below.
 */
declare module '../../core/calls' { interface Areas { team: typeof teamAnswers } }
export const teamAnswers = area({
  partnerApiEmployeeList: get(listEmployees),
  partnerApiEmployeeAdd: secret(withFirstPassword(addEmployee)),
  partnerApiEmployeeAssignBusiness: post(assignShops),
  partnerApiUpdateEmployeeProfit: post((call: ScoutCall<{ profit_rate?: number }>) => { call.store.change(employees, ledBy(call).id, { profitRate: rateOf(call) }) }),
  partnerApiEmployeeStatus: post(switchEmployee),
})

/** The partner for whom somebody leads, and the admin who does where it isn't themselves. */
function leaderOf(call: Call<{ partner_id?: Id }, 'partner' | 'employee'>): { partnerId: number; admin?: Employee } {
  // Set for any employee who calls, admin or not. The role is checked two lines down, before this
  // leaves the function.
  const admin = call.caller?.kind === 'employee' ? call.employee : undefined
  // For an employee the partner comes from their own row, and call.partner isn't touched.
  const leader = { partnerId: admin?.partnerId ?? call.partner.id, admin }
  if (admin && admin.role !== 'admin') refuse('仅合伙人和管理员可以管理员工', 403)
  const named = call.number('partner_id')
  // A partner_id that is missing or 0 counts as not named, and the login decides.
  return named && named !== leader.partnerId ? refuse('登录身份已变更，请返回重试', 403) : leader
}

/**
 * Finds the employee that the call is about and refuses unless the caller may change them. What
 * changes one employee goes through here first: rate, status and shops.
 */
function ledBy(call: ScoutCall): Employee {
  const { partnerId, admin } = leaderOf(call)
  // The partner is part of the search, so another partner's employee is answered as if there were
  // none. A missing number is looked for as 0 and isn't dropped from the condition.
  const employee = call.store.first(employees, { id: call.number('employee_id') ?? 0, partnerId }) ?? refuse('员工不存在')
  // For a partner admin is undefined, which equals no id, so this stops admins alone.
  if (admin?.id === employee.id) refuse('不能修改自己的信息，请联系合伙人')
  return admin && employee.role === 'admin' ? refuse('管理员只能由合伙人修改') : employee
}

/** Pages type and send percentages; records hold the fraction. Nobody gives away more than they have. */
function rateOf(call: Call<{ partner_id?: Id; profit_rate?: number }, 'partner' | 'employee'>): number {
  const percent = call.number('profit_rate')
  // Rounds to four places of a percent: 12.5 becomes 125000 and then 0.125, and 33.33333 becomes
  // 0.333333. A missing rate is refused and not taken as 0.
  const rate = percent !== undefined && percent >= 0 && percent <= 100 ? Math.round(percent * 1e4) / 1e6 : refuse('分润比例必须在0-100之间')
  const { admin } = leaderOf(call)
  // An equal share passes: an admin with 0.2 may give 20 percent, but not 20.0001. A partner has
  // no bound here besides 100.
  return admin && rate > admin.profitRate ? refuse(`分润比例不能高于您自己的${percentOf(admin.profitRate)}%`) : rate
}

function listEmployees(call: Call<{ partner_id?: Id; keyword?: string } & Paging, 'partner' | 'employee'>) {
  const { partnerId } = leaderOf(call)
  // An empty keyword leaves "%%", which fits any name, so no case of its own is needed.
  const part = `%${call.text('keyword').replace(/[%_]/g, '')}%`
  return call.pageOf(employees, [{ partnerId }, or(like(employees.name, part), like(employees.phone, part))], '-id', employee => employeeRecord(call.store, employee))
}

function employeeRecord(store: Store, { id, partnerId, name, phone, active, role, position, number, profitRate }: Employee) {
  // business_count counts assigned shops and total_onboarding their payment applications, so a
  // shop that applied twice adds one to the first and two to the second.
  return {
    id, name, phone, status: active ? 1 : 0, role, position, employee_no: number, profit_rate: profitRate,
    business_count: store.count(assignments, { employeeId: id }), total_onboarding: countOnboardings(store, { partnerId, employeeId: id }), total_profit: fenToYuan(earnedBy(store, 'employee', id)),
  }
}

/** Whoever has left may work for another partner by now. */
function switchEmployee(call: ScoutCall<{ status: Switch }>) {
  const { id, phone } = ledBy(call)
  // Only a missing status is refused. With "||" in place of "??" nobody could be switched off, as
  // false would be refused too.
  const active = call.flag('status') ?? refuse('缺少状态')
  // Looked for only when switching on. Their own row is left out, so switching on somebody who is
  // active already does no harm.
  if (active && call.store.has(employees, [{ phone, active }, ne(employees.id, id)])) refuse('该员工已在其他合伙人处工作')
  call.store.change(employees, id, { active })
}

/**
 * As it comes from the phone, so addEmployee checks the fields itself. The rate is optional here,
 * yet rateOf refuses a new employee without one.
 */
interface NewEmployee {
  partner_id?: Id
  name: string
  phone?: string
  employee_no?: string
  position?: string
  role?: string
  profit_rate?: number
}

/**
 * Either adds a new employee or gives another first password to one whom the same maker added
 * before. The hash goes into the row, and the password itself back in the answer.
 */
function addEmployee(call: Call<NewEmployee, 'partner' | 'employee'>, { password, passwordHash }: FirstPassword) {
  const { store } = call
  const { partnerId, admin } = leaderOf(call)
  // Any role but "admin", even a misspelt one, makes a plain employee.
  const role = call.text('role') === 'admin' ? 'admin' : 'employee'
  if (admin && role === 'admin') refuse('管理员只能由合伙人添加')
  const name = call.text('name') || refuse('请输入员工姓名')
  // Eleven digits, beginning with 13 to 19.
  const phone = /^1[3-9]\d{9}$/.test(call.text('phone')) ? call.text('phone') : refuse('请输入正确的手机号')
  const addedBy = makerOf(call)
  // Who has left a partner, or whose partner has quit, may work for another one.
  const known = store.all(employees, { phone }).find(one => one.partnerId === partnerId || one.active && store.find(partners, one.partnerId)?.active)
  // Sending the form again is let through for whoever added this employee. Without a maker on the
  // call nobody counts as the same one, so two empty values don't match.
  if (known && (!addedBy || known.addedBy !== addedBy)) refuse('该手机号已是员工账号')
  // Only the password changes. A name, role or rate sent along is not taken over.
  if (known) store.change(employees, known.id, changedPassword(passwordHash))
  else {
    store.add(employees, {
      partnerId, name, phone, passwordHash, addedBy, number: call.text('employee_no'), position: call.text('position'),
      role, profitRate: rateOf(call),
    })
  }
  return { phone, initial_password: password }
}

/** Adds to what they look after; who brought a shop in keeps their share in it. */
function assignShops(call: ScoutCall<{ business_ids: ShopId[] }>) {
  const { id, partnerId } = ledBy(call)
  // Taken raw from the call, so nothing has shown yet that it is a list.
  const wanted = call.field('business_ids')
  if (!Array.isArray(wanted) || !wanted.length) refuse('请选择至少一个商户')
  // Turned into numbers before the set is made, so 3 and "3" count as one shop.
  for (const shopId of new Set(wanted.map(Number))) {
    // Any application with this partner will do, whatever its standing, so a shop still waiting
    // can be given to somebody too.
    if (!call.store.has(entryApplications, { shopId, partnerId })) refuse('商家不存在')
    lookAfter(call.store, id, shopId)
  }
}
