/** Logs a resident in with WeChat, for the login page and for the login sheets over other pages. */
import { getStorage, setStorage } from '@/platform/storage'
import type { WechatProof } from '@/platform/wechat'
import type { MemberInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { appLogin } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { authStore } from './auth'

interface LoginContext {
  platform: 'app' | 'mini'
  /** The merchant at whose door the login happens. */
  business_id?: string | number
}

export interface LoggedIn { token: string; member: MemberInfo }

/** Exchanges what `askWechat` gave for a member's login and keeps it on the phone. The user has agreed to the privacy terms. */
export async function loginWithWechat(proof: WechatProof, { platform, business_id }: LoginContext): Promise<Reply<LoggedIn>> {
  const reply = await appLogin({
    ...proof,
    platform,
    business_id: business_id || undefined,
    privacy_agreed: true,
    privacy_version: '1.0',
    // What a guest claimed and booked on this phone goes along.
    device_id: getStorage('device_id') || undefined,
    last_member_id: getStorage('mid') || getStorage('memberId') || undefined,
  })
  if (reply.status !== 1) return { status: 0, msg: reply.message || reply.msg }

  const account = (reply.data ?? reply) as typeof reply
  const token = account.session_id || account.token
  if (!token) return { status: 0, msg: '登录失败：未获取token' }

  const id = account.member_id || account.mid
  const { openid = '', nickname = '', headimg: avatar = '', phone = '' } = account
  const member: MemberInfo = { id, nickname, avatar, openid, phone }
  authStore.loginMember(token, member)
  setStorage('mid', id)
  setStorage('memberId', id)
  setStorage('openid', openid)
  setStorage('has_agreed_privacy', true)
  behaviorTracker.flushCache()
  return { status: 1, data: { token, member } }
}
