/** Logs a resident in, for the login page and for the login sheets over other pages. */
import { privacyEdition } from '@/legal/editions'
import { openPanel } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { simulateWechat, type WechatProof } from '@/platform/wechat'
import { visitWechat } from '@/platform/wechat-visit'
import type { MemberInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { appLogin } from '@/utils/api'
import { accountIn } from '@/utils/api/tokens'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { takeMemoriesAlong } from '@/utils/member/own-memory'
import { aboutTown, wayIn } from '@/utils/town'
import { ui } from '@/utils/ui'
import { authStore } from './auth'
import { keepAgreement } from './privacy-consent'

export interface LoginContext {
  platform: 'app' | 'mini'
  /** The merchant at whose door the login happens. */
  business_id?: string | number
}

export interface LoggedIn { token: string; member: MemberInfo }

/** Why the app was left for WeChat: to log in there, or only to learn who pays. */
export type WechatVisit = LoginContext | undefined
/** What it came back with: a login, after which the login page, which opens anew, has done its work; or nothing. `isOther` where it opened another account than before, without a number. */
export const fromWechat = { isLoggedIn: false, isOther: false, hasFailed: false }

/** A phone number and its code; `is_mine` answers "这是您的账号吗？". */
export interface PhoneProof { phone: string; code: string; is_mine?: boolean }

/** Asks the user who they are. Fails with a text when they change their mind. */
export async function logIn(context: LoginContext): Promise<Reply<LoggedIn>> {
  switch (await wayIn()) {
    case 'simulated': return prove(await simulateWechat(), context)
    case 'phone': return await openPanel<Reply<LoggedIn>>(() => import('@/components/PhoneLogin.vue'), { context }) ?? Promise.reject('已取消登录')
    case 'wechat': return visitWechat<WechatVisit>((await aboutTown()).wechat_login!, context)
  }
}

/** Exchanges a proof for a login and keeps it on the phone. The user has agreed to the privacy terms. */
export async function prove(proof: WechatProof | PhoneProof, { platform, business_id }: LoginContext): Promise<Reply<LoggedIn>> {
  if (platform === 'app') ui.showLoading('正在登录...')
  return keepLogin(await appLogin({
    ...proof,
    platform,
    business_id: business_id || undefined,
    privacy_agreed: true,
    privacy_version: privacyEdition,
    // What a guest claimed and booked on this phone goes along.
    device_id: getStorage('device_id') || undefined,
    last_member_id: getStorage('mid') || getStorage('memberId') || undefined,
  }).finally(ui.hideLoading))
}

/** The reply to a login, or to a number that was bound: that may lead the same person to another account than before. */
export function keepLogin(reply: Awaited<ReturnType<typeof appLogin>>, isSamePerson = false): Reply<LoggedIn> {
  if (reply.status !== 1) return { ...reply, status: 0, msg: reply.message || reply.msg, data: undefined }

  const account = (reply.data ?? reply) as typeof reply
  const token = account.session_id || account.token
  if (!token) return { status: 0, msg: '登录失败：未获取token' }

  if (isSamePerson && accountIn(token) !== accountIn(authStore.getMemberToken() ?? '')) takeMemoriesAlong()

  const id = account.member_id || account.mid
  const { openid = '', nickname = '', headimg: avatar = '', phone = '' } = account
  const member: MemberInfo = { id, nickname, avatar, openid, phone }
  authStore.loginMember(token, member)
  setStorage('mid', id)
  setStorage('memberId', id)
  setStorage('openid', openid)
  keepAgreement()
  behaviorTracker.flushCache()
  return { status: 1, data: { token, member } }
}
