/** Logs a merchant in. They are a resident too, by a login of their own; a backend may send that along. */
import type { MerchantInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { businessLogin } from '@/utils/api'
import { authStore } from './auth'

interface MerchantAccount extends MerchantInfo {
  token?: string
  session_id?: string
  member_token?: string
  member_id?: number
  member_nickname?: string
  member_avatar?: string
  member_openid?: string
}

/** A reply without a token counts as refused. */
export async function loginAsMerchant(username: string, password: string): Promise<Reply> {
  const reply: Reply<MerchantAccount> & MerchantAccount = await businessLogin(username, password)
  const account = reply.data ?? reply
  const token = account.token || account.session_id
  const accepted = Number(reply.status) === 1 || reply.code === 200
  if (!accepted || !token) return { status: 0, msg: accepted ? '' : reply.message || reply.msg }

  // Whoever a former login had brought goes with it.
  authStore.logoutMerchant()
  authStore.loginMerchant(token, account)
  const { member_token, member_id: id, business_id, member_nickname: nickname, member_avatar: avatar, member_openid: openid } = account
  if (member_token) authStore.bringMember(member_token, { id, business_id, nickname, avatar, openid })
  return { status: 1 }
}
