/** Who had their account deleted stands on in the books of others, by this name alone. */
import type { MemberId } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { type Member, members } from './tables'

export const NOBODY = '已注销用户'

export const isDeleted = ({ nickname, phone, openid }: Member) => nickname === NOBODY && !phone && !openid

/** They may have been paying as it was deleted: then the money goes back. */
export function refuseDeleted(store: Store, memberId?: MemberId) {
  const member = store.find(members, memberId)
  if (member && isDeleted(member)) refuse('该账号已注销')
}
