/** Who pays in WeChat's browser, as WeChat knows them: a login by phone number says nothing of it. */
import { getStorage, setStorage } from '@/platform/storage'
import { isInWechat } from '@/platform/wechat'
import { visitWechat } from '@/platform/wechat-visit'
import { aboutTown } from '@/utils/town'
import { actingOpenid } from './auth'
import type { WechatVisit } from './log-in'

/** Not the member's: WeChat's browser has one user, whoever is logged in. */
const STORED = 'wechat_openid'

/** None outside of WeChat. Where it isn't known yet, the app leaves to ask for it, and opens this page again with what was typed. */
export async function payerOpenid(): Promise<string | undefined> {
  const { is_sample, wechat_login } = await aboutTown()
  if (is_sample) return actingOpenid()
  if (!wechat_login || !isInWechat()) return undefined
  return getStorage<string>(STORED) ?? visitWechat<WechatVisit>(wechat_login, undefined)
}

/** As WeChat has just said. */
export const notePayer = (openid?: string) => setStorage(STORED, openid)
