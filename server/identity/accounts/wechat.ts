/** Stands in for WeChat's own servers: the phone's simulated login proves a person by a text of this form. */
import type { Call } from '../../core/call'
import { refuse } from '../../core/call'

const PROOF = /^sim\.([\w-]{4,64})$/

/** The person whom WeChat vouches for, by an authorization code or by an access token that fits its openid. */
export function openidOf(call: Call<{ code?: string; access_token?: string; openid?: string }>): string {
  const proven = PROOF.exec(call.text('code', 'access_token'))?.[1]
  const claimed = call.text('openid')
  if (!proven || (claimed && claimed !== proven)) refuse('微信授权无效')
  return proven
}

/** The number that the asker lets WeChat hand on, by its one-time code; WeChat knows him by the number that the town knows. */
export function phoneByWechat(call: Call<{ phone_code?: string }>): string | undefined {
  const code = call.text('phone_code')
  if (!code) return undefined
  return /^sim\.phone\.[\w-]+$/.test(code) ? call.member.phone : refuse('手机号授权无效')
}
