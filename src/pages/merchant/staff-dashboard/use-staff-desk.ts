import { ref } from 'vue'
import { useLatest } from '@/composables/latest'
import { onShow } from '@/platform/page'
import type { ReportStats } from '@/types/report'
import type { Staff } from '@/types/staff'
import { apiGet, staffGet } from '@/utils/api'
import { isTokenExpired } from '@/utils/api/tokens'
import { apiEndpoints } from '@/utils/endpoints'
import { furtherEndpoints } from '@/utils/further-endpoints'
import { authStore } from '@/utils/identity/auth'
import { relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { failureText, succeeded } from '@/utils/reply'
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
  const reports = ref<ReportStats>({})
  const ownShop = ref<OwnShopFigures>({})

  const { run: loadDesk } = useLatest(async () => {
    failure.value = ''
    const reply = await staffGet<Desk>(furtherEndpoints.staffDashboard).catch(() => { throw '网络错误' })
    if (!succeeded(reply) || !reply.data) throw failureText(reply, '获取数据失败')
    return reply.data
  }, data => { desk.value = data }, cause => {
    failure.value = failureText(cause, '获取数据失败')
    if (desk.value) ui.showToast(failure.value)
  })

  const { run: loadReports } = useLatest(() => apiGet(apiEndpoints.crossStoreMyStats, {}, 'staff'),
    reply => { if (succeeded(reply)) reports.value = reply.data ?? {} }, cause => log.warn('crossStoreStats error:', cause))
  const { run: loadOwnShop } = useLatest(() => apiGet(apiEndpoints.crossStoreMyStoreStats, {}, 'staff'),
    reply => { if (succeeded(reply)) ownShop.value = reply.data ?? {} }, cause => log.warn('myStoreStats error:', cause))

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
  return { desk, failure, reports, ownShop, loadDesk }
}
