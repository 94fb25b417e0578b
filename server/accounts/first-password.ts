/** An account that somebody makes for somebody else: its first password is told once and kept nowhere. */
import { waitFor } from '../area'
import type { Call } from '../call'
import { hashNewPassword, newPassword } from './passwords'

export interface FirstPassword { password: string; passwordHash: string }

export const withFirstPassword = <Result>(add: (call: Call, first: FirstPassword) => Result) => waitFor(async () => {
  const password = newPassword()
  return { password, passwordHash: await hashNewPassword(password) }
}, add)

/** Who made an account, and by which wish. Asked again because the answer got lost, he gets another password instead of a second account. */
export const makerOf = ({ intent }: Call): string | undefined => intent && `${intent.caller} ${intent.name}`
