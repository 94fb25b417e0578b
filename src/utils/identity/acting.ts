/** Who acts on the pages that partners share with their employees; one phone may know both. */
import type { Query } from '@/platform/page'
import { authStore } from './auth'

export interface Actor {
  /** Calls go out in his name: `apiGet(path, fields, actor.as)`. */
  as: 'partner' | 'employee'
  /** What the backend holds against his login, and what links hand on so that the next page acts for him too. */
  ids: { partner_id?: number; employee_id?: number }
}

/** The employee whom the link names, else the partner, else the employee. */
export function actorOf({ employee_id }: Query): Actor | undefined {
  const isEmployee = authStore.isEmployeeLoggedIn()
  const { id: employeeId } = authStore.getEmployeeInfo() ?? {}
  const isNamed = Boolean(employee_id) && employee_id === String(employeeId)
  if (authStore.isPartnerLoggedIn() && !(isEmployee && isNamed)) return { as: 'partner', ids: { partner_id: authStore.getPartnerInfo()?.id } }
  return isEmployee ? { as: 'employee', ids: { employee_id: employeeId } } : undefined
}
