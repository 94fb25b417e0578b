import { simulate } from './simulation'
import { getDeviceInfo } from './system'

/** How WeChat vouches for a person to the backend: by a code to exchange, or by an access token with its ids. */
export type WechatProof = { code: string } | { access_token: string; openid: string; unionid: string }

/** Its own browser knows its user. */
export const isInWechat = () => /MicroMessenger/i.test(navigator.userAgent)

/** In the sample's town one chooses who one is. Fails with a text. */
export async function simulateWechat(): Promise<WechatProof> {
  const outcome = await simulate('微信登录', {
    sample: '以示例居民登录',
    newcomer: '以这台手机的新居民登录',
    cancelled: '取消登录',
    'not-installed': '手机上没有微信',
    failed: '登录失败',
  }, 'cancelled')

  switch (outcome) {
    case 'sample': return { access_token: 'sim.sample-1', openid: 'sample-1', unionid: 'sample-1' }
    case 'newcomer': return { code: `sim.${getDeviceInfo().deviceId}` }
    case 'cancelled': throw '已取消微信登录'
    case 'not-installed': throw '未安装微信，请先安装微信客户端'
    case 'failed': throw '未获取到登录凭证'
  }
}
