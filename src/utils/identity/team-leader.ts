import type { IdentityKind } from '@/types/identity'
import { authStore } from './auth'

/** Who leads a partner's employees on this phone: the partner, else an employee, whose role the backend knows. */
export function teamLeader(): Extract<IdentityKind, 'partner' | 'employee'> | undefined {
  if (authStore.getPartnerToken() && authStore.getPartnerInfo()) return 'partner'
  if (authStore.getEmployeeToken() && authStore.getEmployeeInfo()) return 'employee'
}
