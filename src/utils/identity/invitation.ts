/** The code of whoever invited the user waits on the phone until there is a resident to bind it to, and is sent once. */
import { on } from '@/platform/events'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { apiEndpoints } from '@/shared/endpoints'
import type { Reply } from '@/types/reply'
import { apiPost } from '@/utils/api'
import { logger } from '@/utils/log'
import { actingMemberId } from './auth'
import { isResident } from './login-step'

const KEY = 'pending_invite_code'

/** A later invitation doesn't take the place of the one that brought them. */
export function keepInvitation(inviteCode: string) {
  if (!getStorage(KEY)) setStorage(KEY, inviteCode)
  void bindKeptInviter()
}

export const bindInviter = (invite_code: string): Promise<Reply> =>
  apiPost(apiEndpoints.inviteBindReferrer, { member_id: actingMemberId(), invite_code }, 'member')

let sending = false

/** Whatever the answer is, it is the last one; without an answer the code stays. */
async function bindKeptInviter() {
  const code = getStorage<string>(KEY)
  if (!code || sending || !isResident()) return
  sending = true
  try {
    await bindInviter(code)
    removeStorage(KEY)
  } catch (error) {
    logger('utils/invitation').warn('邀请关系未能绑定:', error)
  } finally {
    sending = false
  }
}

/** From the start of the app, and whenever somebody logs in. */
export function watchInvitation() {
  on('identity-changed', bindKeptInviter)
  void bindKeptInviter()
}
