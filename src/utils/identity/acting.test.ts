import { beforeEach, expect, test } from 'vitest'
import type { Query } from '@/platform/page'
import { actorOf } from './acting'
import { authStore } from './auth'

beforeEach(authStore.logout)

test.each<[string, as: string | undefined, query?: Query, ...logins: ('partner' | 'employee')[]]>([
  ['the partner, as he opened his own center', 'partner', {}, 'partner', 'employee'],
  ['the employee whom the link names', 'employee', { employee_id: '7' }, 'partner', 'employee'],
  ['no employee who isn’t logged in here', 'partner', { employee_id: '8' }, 'partner', 'employee'],
  ['the only one there is', 'employee', {}, 'employee'],
  ['nobody', undefined],
])('who acts where both could: %s', (_, as, query = {}, ...logins) => {
  if (logins.includes('partner')) authStore.loginPartner('one', { id: 3 })
  if (logins.includes('employee')) authStore.loginEmployee('two', { id: 7, partner_id: 4 })
  const actor = actorOf(query)
  expect(actor?.as).toBe(as)
  expect(actor?.partnerId).toBe(as && { partner: 3, employee: 4 }[as])
})
