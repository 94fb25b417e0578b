/** The ways in for those who have a workspace of their own; each leads to its center. */
import { setStorage } from '@/platform/storage'
import type { RoutePath } from '@/routes'
import { apiEndpoints } from '@/shared/endpoints'
import type { EmployeeInfo, PartnerInfo, StaffInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { apiPost, staffLogin } from '@/utils/api'
import { authStore } from './auth'
import { loginAsMerchant } from './merchant-login'

export type Role = 'merchant' | 'partner' | 'employee' | 'staff'

export const centers: Record<Role, RoutePath> = {
  merchant: 'pages/merchant/ai-manager', partner: 'pages/partner/dashboard', employee: 'pages/employee/dashboard', staff: 'pages/merchant/staff-dashboard',
}

interface Account { token?: string; partner?: PartnerInfo; employee?: EmployeeInfo; staff?: StaffInfo }

/** Some replies hold the account beside their status. A reply without a token is a refusal. */
function accountOf(reply: Reply<Account> & Account): Account & { token: string } {
  const account = reply.data ?? reply
  if (Number(reply.status) !== 1 && reply.code !== 200 || !account.token) throw reply.message || reply.msg || '登录失败'
  return account as Account & { token: string }
}

export async function loginAs(role: Role, account: string, password: string): Promise<Reply> {
  if (role === 'merchant') return loginAsMerchant(account, password)
  if (role === 'partner') {
    const { token, partner } = accountOf(await apiPost(apiEndpoints.partnerApiLogin, { username: account, password }))
    authStore.loginPartner(token, partner)
  } else if (role === 'employee') {
    const { token, employee } = accountOf(await apiPost(apiEndpoints.employeeLogin, { phone: account, password }))
    authStore.loginEmployee(token, employee)
  } else {
    const { token, staff } = accountOf(await staffLogin(account, password))
    authStore.loginStaff(token, staff)
  }
  if (role === 'employee' || role === 'staff') setStorage('employeeType', role === 'staff' ? 'merchant' : 'partner')
  return { status: 1 }
}
