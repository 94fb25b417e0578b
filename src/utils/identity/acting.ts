/** Who acts on the pages that partners share with their employees; one phone may know both. */
import type { Query } from '@/platform/page'
import { authStore } from './auth'

export interface Actor {
  /** Calls go out in their name: `apiGet(path, fields, actor.as)`. */
  as: 'partner' | 'employee'
  /** What the backend holds against their login, and what links hand on so that the next page acts for them too. */
  ids: { partner_id?: number; employee_id?: number }
  /** For whom they work; a partner works for themselves. */
  partnerId?: number
}

function partner(): Actor | undefined {
  const { id } = authStore.getPartnerInfo() ?? {}
  return authStore.isPartnerLoggedIn() ? { as: 'partner', ids: { partner_id: id }, partnerId: id } : undefined
}

/** On the pages that only employees have. */
export function actingEmployee(): Actor | undefined {
  const { id, partner_id: partnerId } = authStore.getEmployeeInfo() ?? {}
  return authStore.isEmployeeLoggedIn() ? { as: 'employee', ids: { employee_id: id }, partnerId } : undefined
}

/** The employee whom the link names, else the partner, else the employee. */
export function actorOf({ employee_id }: Query): Actor | undefined {
  const employee = actingEmployee()
  const isNamed = employee_id && employee_id === String(employee?.ids.employee_id)
  return isNamed ? employee : partner() ?? employee
}
