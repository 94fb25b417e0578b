/** Who WeChat says somebody is. The sample town has no WeChat: there one chooses who one is. */
import type { Call } from '../../core/call'
import { refuse } from '../../core/call'
import { isSampleTown } from '../../core/sample'

/** The operator's service account at WeChat. The addresses are WeChat's own, unless a test has others. */
export interface Wechat { id: string; secret: string; asks?: string; tells?: string }

declare module '../../core/call' {
  interface Settings {
    /** Without it nobody logs in by WeChat. */
    wechat?: Wechat
  }
}

const PATIENCE = 10_000
const SIMULATED = /^sim\.([\w-]{4,64})$/

/** Where WeChat's own browser is sent to be told who its user is. It asks for no name or picture, so WeChat answers at once. */
export function wechatLogin({ id, asks = 'https://open.weixin.qq.com' }: Wechat): string {
  return `${asks}/connect/oauth2/authorize?${new URLSearchParams({ appid: id, response_type: 'code', scope: 'snsapi_base' })}`
}

/** The person for whom WeChat vouches, by a code or by an access token that fits its openid. */
export async function openidOf(call: Call<{ code?: string; access_token?: string; openid?: string }>): Promise<string> {
  const { wechat } = call.backend.settings
  if (!isSampleTown(call.store)) return wechat ? exchange(wechat, call.text('code')) : refuse('请用手机号登录')
  const proven = SIMULATED.exec(call.text('code', 'access_token'))?.[1]
  const claimed = call.text('openid')
  if (!proven || (claimed && claimed !== proven)) refuse('微信授权无效')
  return proven
}

interface Vouched { openid?: string; is_snapshotuser?: number; errcode?: number; errmsg?: string }

async function exchange({ id, secret, tells = 'https://api.weixin.qq.com' }: Wechat, code: string): Promise<string> {
  if (!code) refuse('微信授权无效，请重试')
  const asked = new URLSearchParams({ appid: id, secret, code, grant_type: 'authorization_code' })
  const told = await fetch(`${tells}/sns/oauth2/access_token?${asked}`, { signal: AbortSignal.timeout(PATIENCE) })
    .then(reply => reply.json() as Promise<Vouched>)
    .catch((error: Error) => {
      console.error('有人用微信登录，微信没有回应：', error.message)
      return refuse('微信暂时没有回应，请稍后再试')
    })
  // In the preview that WeChat shows of a page, everybody has an openid that is nobody's.
  if (told.is_snapshotuser) refuse('请先点页面下方的“使用完整服务”')
  if (!told.openid) console.error('有人用微信登录，微信拒绝了：', told.errcode, told.errmsg)
  return told.openid ?? refuse('微信授权无效，请重试')
}
