import { ref } from 'vue'
import { useRenewed } from '@/composables/renewal'
import { onShow } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { DataOf } from '@/types/call'
import type { Reply } from '@/types/reply'
import { apiGet, staffGet } from '@/utils/api'
import { isTokenExpired } from '@/utils/api/tokens'
import { authStore } from '@/utils/identity/auth'
import { relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { accepted, failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export type Promo = Desk['recent_promos'][number]
type Desk = DataOf<'GET /api/staff/dashboard'>

const log = logger('pages/merchant/staff-dashboard')

/** Whatever the desk shows is asked for again each time it shows; without a login it gives way to the account page. */
export function useStaffDesk() {
  const desk = ref<Desk>()
  const failure = ref('')

  const { run: loadDesk } = useRenewed(async () => {
    failure.value = ''
    const reply = await staffGet(furtherEndpoints.staffDashboard)
    if (!succeeded(reply) || !reply.data) throw failureText(reply, '获取数据失败')
    return reply.data
  }, data => { desk.value = data }, cause => {
    failure.value = failureText(cause, '获取数据失败', '网络错误')
    if (desk.value) ui.showToast(failure.value)
  })

  const { figures: reports, lost: lostReports, load: loadReports } = useFigures(() => apiGet(apiEndpoints.crossStoreMyStats, {}, 'staff'))
  const { figures: ownShop, lost: lostShop, load: loadOwnShop } = useFigures(() => apiGet(apiEndpoints.crossStoreMyStoreStats, {}, 'staff'))

  onShow(() => {
    // Asked with an expired login, the figures would lead to the residents' one.
    if (isTokenExpired(authStore.getStaffToken())) {
      authStore.logoutStaff()
      return void relaunchPage('pages/my/my', { tab: 'employee' })
    }
    void loadDesk()
    void loadReports()
    void loadOwnShop()
  })
  return { desk, failure, reports, lostReports, ownShop, lostShop, loadDesk }
}

/** Figures beside the desk's own. Once they are there, a later failure leaves them as they are. */
function useFigures<Figures>(ask: () => Promise<Reply<Figures>>) {
  const figures = ref<Figures>()
  const lost = ref('')
  const { run: load } = useRenewed(async () => accepted(await ask()), data => { figures.value = data }, cause => {
    lost.value = failureText(cause, '加载失败')
    log.warn('加载失败:', cause)
  })
  return { figures, lost, load }
}
