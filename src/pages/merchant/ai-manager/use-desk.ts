import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { eachMinute } from '@/composables/each-minute'
import { useRenewal } from '@/composables/renewal'
import { off, on } from '@/platform/events'
import { onHide, onShow, pageListener } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { dayText } from '@/shared/format'
import { furtherEndpoints } from '@/shared/further-endpoints'
import { industryOf } from '@/shared/industries'
import type { MerchantInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { merchantGet, merchantPost } from '@/utils/api'
import { actingBusinessId, authStore } from '@/utils/identity/auth'
import { relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { messageSucceeded, succeeded } from '@/utils/reply'
import { pushManager } from '@/utils/sockets/phone-push'
import { ui } from '@/utils/ui'
import { type CardStats, type DailyAdvice, type FeatureConfig, noCardStats, noStats, type ShopStats } from './records'

const log = logger('pages/merchant/ai-manager')

/** Everything that the merchant's center shows, asked for whenever it shows; the advice once a day. */
export function useDesk() {
  const merchantInfo = ref<MerchantInfo>({})
  const isLogin = ref(false)
  const featureConfig = shallowRef<FeatureConfig>({})
  const industryName = ref('未设置')
  const isClosed = ref(false)
  const stats = shallowRef<ShopStats>()
  const cardStats = shallowRef<CardStats>()
  /** Why there are no figures yet. */
  const failure = ref('')
  const dailyAdvice = shallowRef<DailyAdvice>()
  const csUnreadCount = ref(0)
  const noticeUnreadCount = ref(0)

  const has = (feature: string) => featureConfig.value[feature] === 1
  const showCardStats = computed(() => has('card_stats'))
  const businessType = computed(() => Number(merchantInfo.value.business_type))

  /** The shop and the day of what is shown: another merchant, or another day, begins again. */
  let shownFor = ''

  const noteShown = useRenewal(show)
  async function show() {
    noteShown()
    if (!authStore.isMerchantLoggedIn()) return void relaunchPage('pages/merchant/login')
    isLogin.value = true
    merchantInfo.value = authStore.getMerchantInfo() ?? {}
    const wanted = `${actingBusinessId()} ${dayText(new Date())}`
    if (wanted !== shownFor) {
      stats.value = undefined
      cardStats.value = undefined
      dailyAdvice.value = undefined
    }
    shownFor = wanted
    void loadUnread()
    // The advice card shows the shop's figures, whichever dashboard stands above it.
    void loadDashboard()
    await loadFeatureStatus()
    if (!isClosed.value) void loadDailyAdvice()
    if (showCardStats.value) void loadCardStats()
  }

  /** Takes what came, unless it was asked for another merchant or day. */
  async function ask<Data>(call: Promise<Reply<Data>>, take: (data: Data) => void, isSuccess = succeeded): Promise<boolean> {
    const askedFor = shownFor
    try {
      const reply = await call
      if (askedFor !== shownFor) return true
      if (!isSuccess(reply) || !reply.data) throw reply
      take(reply.data)
      return true
    } catch (error) {
      log.warn('加载失败:', error)
      return askedFor !== shownFor
    }
  }

  const loadFeatureStatus = () => ask(merchantGet(furtherEndpoints.cardFeatureStatus), ({ feature_config = {}, industry_code = '', industry_name, is_closed = false }) => {
    isClosed.value = is_closed
    featureConfig.value = feature_config
    industryName.value = industry_name || '未设置'
    const business_type = industryOf(industry_code)?.type
    if (!business_type || business_type === merchantInfo.value.business_type) return
    merchantInfo.value = { ...merchantInfo.value, business_type }
    // Creating products goes by the stored type.
    authStore.loginMerchant(authStore.getMerchantToken(), merchantInfo.value)
  })

  const askForFigures = () => ask(merchantGet(apiEndpoints.quorvexBusinessDashboard), data => {
    stats.value = { ...noStats, ...data.dashboard ?? data }
    failure.value = ''
  })

  async function loadDashboard() {
    failure.value = ''
    if (await askForFigures()) return
    failure.value = '数据加载失败'
    ui.showToast('数据加载失败，请稍后重试')
  }

  async function loadCardStats() {
    const came = await ask(merchantGet(furtherEndpoints.cardStats), ({ card, verify }) => {
      cardStats.value = { ...noCardStats, ...card, ...verify }
    })
    if (!came) failure.value = '数据加载失败'
  }

  /** One that got lost leaves everything open. */
  async function loadDailyAdvice() {
    if (!await ask(merchantPost(apiEndpoints.dailyAdvice, { force_refresh: false }), advice => { dailyAdvice.value = advice })) dailyAdvice.value ??= {}
  }

  const loadUnread = () => Promise.all([
    ask(merchantGet(furtherEndpoints.merchantCsUnread), ({ count = 0 }) => noteUnread(count), messageSucceeded),
    ask(merchantGet(furtherEndpoints.businessNotificationUnread), ({ count = 0 }) => { noticeUnreadCount.value = count }, messageSucceeded),
  ])

  function noteUnread(count: number) {
    csUnreadCount.value = count
    pushManager.setBadge(count)
  }
  const handleCsMessageReceived = () => noteUnread(csUnreadCount.value + 1)

  pageListener('paymentReceived', askForFigures)

  // Left open, it would go on showing yesterday after midnight, and never learn of a booking: no message tells of those.
  eachMinute(() => shownFor.endsWith(dayText(new Date())) ? askForFigures() : show())

  const rest = () => off('cs_message_received', handleCsMessageReceived)
  onShow(() => {
    rest()
    on('cs_message_received', handleCsMessageReceived)
    void show()
  })
  onHide(rest)
  onScopeDispose(rest)

  return { merchantInfo, isLogin, has, industryName, isClosed, businessType, showCardStats, stats, cardStats, failure, show, dailyAdvice, csUnreadCount, noticeUnreadCount }
}
