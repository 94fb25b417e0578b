/** A resident hands his number to a shop. */
import { askWechatPhone } from '@/platform/wechat'
import { ui } from '@/utils/ui'
import { authStore } from './auth'
import { needsResident } from './login-step'

/** The code by which the backend learns the number that WeChat confirms; nothing when he declines or has none. */
export async function askForPhone(): Promise<string | undefined> {
  if (!needsResident()) return undefined
  const code = await askWechatPhone()
  if (code && authStore.getMemberInfo()?.phone) {
    ui.showToast('手机号授权成功', { icon: 'success' })
    return code
  }
  ui.showToast(code ? '您还没有绑定手机号' : '授权已取消')
}
