/** An employee chooses another password. Nobody tries the old one without end. */
import type { Id } from '../../../src/types/id'
import { waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { changedPassword, hashNewPassword, verifyPassword } from '../../identity/accounts/passwords'
import { employees } from '../../identity/accounts/tables'

/**
 * Counted by String.length, after the field has been turned into text.
 */
const SHORTEST = 6
const TRIES_PER_HOUR = 10

export const changePassword = waitFor(async (call: Call<{ old_password?: string; new_password?: string; employee_id?: Id }, 'employee'>) => {
  const { employee, backend } = call
  // A missing field becomes empty text. Without the fallback String would write "undefined", nine
  // characters that pass the length check.
  const [before, after] = (['old_password', 'new_password'] as const).map(field => String(call.field(field) ?? ''))
  if (after.length < SHORTEST) refuse(`新密码至少${SHORTEST}位字符`)
  if (after === before) refuse('新密码不能与旧密码相同')
  // Counted under the employee's id and before the old password is verified, so wrong ones use up
  // tries too. Those refused by the two checks above cost none.
  backend.limits.count(`password of employee ${employee.id}`, TRIES_PER_HOUR)
  if (!await verifyPassword(before, employee.passwordHash)) refuse('旧密码错误')
  return hashNewPassword(after)
}, ({ store, employee, caller }, passwordHash) => { store.change(employees, employee.id, changedPassword(passwordHash, caller)) })
