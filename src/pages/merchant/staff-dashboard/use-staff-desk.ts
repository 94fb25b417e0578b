import { ref } from 'vue'
import { useLatest } from '@/composables/latest'
import { onShow } from '@/platform/page'
import type { Reply } from '@/types/reply'
import type { ReportStats } from '@/types/report'
import type { Staff } from '@/types/staff'
import { apiGet, staffGet } from '@/utils/api'
import { isTokenExpired } from '@/utils/api/tokens'
import { apiEndpoints } from '@/utils/endpoints'
import { furtherEndpoints } from '@/utils/further-endpoints'
import { authStore } from '@/utils/identity/auth'
import { relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { accepted, failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export interface Promo { avatar?: string; nickname?: string; created_at?: string; is_new_member?: boolean }
interface Desk {
  staff?: Partial<Staff>
  stats?: { today_promo_count?: number; total_promo_count?: number; new_member_count?: number; scan_count?: number; total_contribution?: number }
  promo_code?: { promo_code: string; qrcode_url?: string }
  recent_promos?: Promo[]
}
interface OwnShopFigures { promoted_members?: number; promo_orders?: number; total_contribution?: number; store_total_orders?: number }

const log = logger('pages/merchant/staff-dashboard')

/** Whatever the desk shows is asked for anew each time it shows; without a login it gives way to the account page. */
export function useStaffDesk() {
  const desk = ref<Desk>()
  const failure = ref('')

  const { run: loadDesk } = useLatest(async () => {
    failure.value = ''
    const reply = await staffGet<Desk>(furtherEndpoints.staffDashboard).catch(() => { throw '网络错误' })
    if (!succeeded(reply) || !reply.data) throw failureText(reply, '获取数据失败')
    return reply.data
  }, data => { desk.value = data }, cause => {
    failure.value = failureText(cause, '获取数据失败')
    if (desk.value) ui.showToast(failure.value)
  })

  const { figures: reports, lost: lostReports, load: loadReports } = useFigures<ReportStats>(() => apiGet(apiEndpoints.crossStoreMyStats, {}, 'staff'))
  const { figures: ownShop, lost: lostShop, load: loadOwnShop } = useFigures<OwnShopFigures>(() => apiGet(apiEndpoints.crossStoreMyStoreStats, {}, 'staff'))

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
  const { run: load } = useLatest(async () => accepted(await ask()), data => { figures.value = data }, cause => {
    lost.value = failureText(cause, '加载失败')
    log.warn('加载失败:', cause)
  })
  return { figures, lost, load }
}
