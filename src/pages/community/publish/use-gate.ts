import { leavePage } from '@/platform/navigation'
import { onShow } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { apiGet } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { askForLogin, isResident } from '@/utils/identity/login-step'
import { openPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

/** Whoever publishes is known by their login and their phone number. Tried at each show until both are there; then `begin` runs, once. */
export function useGate(begin: () => void) {
  let state: 'closed' | 'trying' | 'open' = 'closed'

  onShow(async () => {
    if (state !== 'closed') return
    state = 'trying'
    const isOpen = await hasLogin() && await hasPhone()
    state = isOpen ? 'open' : 'closed'
    if (isOpen) begin()
  })

  async function hasLogin(): Promise<boolean> {
    if (isResident()) return true
    if (!await askForLogin('请先登录后再发帖')) await leavePage()
    return false
  }

  async function hasPhone(): Promise<boolean> {
    if (authStore.getMemberInfo()?.phone || await fetchPhone()) return true
    if (await ui.confirm({ title: '实名认证', content: '根据国家规定，发帖需要绑定手机号', confirmText: '去绑定' })) await openPage('pages/my/bind-phone')
    else await leavePage()
    return false
  }

  /** The member's own, whoever else is logged in on this phone. */
  async function fetchPhone(): Promise<boolean> {
    try {
      const reply = await apiGet(apiEndpoints.userInfo, {}, 'member')
      const phone = succeeded(reply) && reply.data?.phone
      if (phone) authStore.setMemberInfo({ phone })
      return Boolean(phone)
    } catch (error) {
      logger('pages/community/publish').error('[发帖检查手机号] 查询异常:', error)
      return false
    }
  }
}
