import { simulate } from './simulation'

export type LaunchOutcome = 'launched' | 'failed' | 'no-wechat'

/** Opens a page of a WeChat mini program in its released version, through the phone's WeChat. */
export function launchMiniProgram(account: string, path: string): Promise<LaunchOutcome> {
  return simulate<LaunchOutcome>(
    '微信小程序',
    { launched: '打开成功', failed: '打开失败', 'no-wechat': '手机上没有微信' },
    'failed',
    { 账号: account, 页面: path, 版本: '正式版' },
  )
}
