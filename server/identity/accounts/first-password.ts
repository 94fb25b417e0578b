/** An account that somebody makes for somebody else: its first password is told once and kept nowhere. */
import { firstPassword } from '../../../src/shared/first-password'
import type { IdentityKind } from '../../../src/types/identity'
import { waitFor } from '../../core/area'
import type { AnyFields, Call } from '../../core/call'
import { hashNewPassword } from './passwords'

export interface FirstPassword { password: string; passwordHash: string }

export const withFirstPassword = <Asked extends AnyFields, Who extends IdentityKind, Result>(add: (call: Call<Asked, Who>, first: FirstPassword) => Result) => waitFor(async () => {
  const password = firstPassword()
  return { password, passwordHash: await hashNewPassword(password) }
}, add)

/** Who made an account, and by which wish. Asked again because the answer got lost, they get another password instead of a second account. */
export const makerOf = ({ intent }: Call): string | undefined => intent && `${intent.caller} ${intent.name}`
