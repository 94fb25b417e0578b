import { leaveTo } from '@/platform/navigation'
import { onLoad, pageTimer, usePage } from '@/platform/page'
import { authStore } from '@/utils/identity/auth'
import { pageUrl } from '@/utils/links'
import { ui } from '@/utils/ui'

/** For a page that only a merchant sees: `begin` runs for them. Anybody else is sent back, or, where a link led them here, to the login, which leads here again. */
export function useMerchantPage(begin = () => {}): boolean {
  const { url } = usePage()
  const { after } = pageTimer()
  const isMerchant = authStore.isMerchantLoggedIn()
  onLoad(() => {
    if (isMerchant) return begin()
    ui.showToast('请先登录商户账号', { icon: 'error' })
    after(1500, () => leaveTo(pageUrl('pages/merchant/login', { redirect: url })))
  })
  return isMerchant
}
