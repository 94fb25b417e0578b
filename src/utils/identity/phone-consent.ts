/** A resident gives a shop their phone number. */
import { openPage } from '@/utils/links'
import { ui } from '@/utils/ui'
import { authStore } from './auth'
import { needsResident } from './login-step'

/** Whether this shop may know the resident's phone number; who has bound none is led to where that is done. */
export async function mayHavePhone(): Promise<boolean> {
  if (!needsResident()) return false
  const phone = authStore.getMemberInfo()?.phone
  if (!phone) {
    if (await ui.confirm({ content: '您还没有绑定手机号', confirmText: '去绑定' })) void openPage('pages/my/bind-phone')
    return false
  }
  const agrees = await ui.confirm({ title: '提供手机号', content: `允许这家店知道您的手机号${phone}吗？`, confirmText: '允许', cancelText: '拒绝' })
  ui.showToast(agrees ? '手机号授权成功' : '授权已取消', agrees ? { icon: 'success' } : {})
  return agrees
}
