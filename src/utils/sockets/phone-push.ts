/** Push notifications and the number on the app's icon, through the plug-in "JPush" where the phone has it. */
import { emit } from '@/platform/events'
import { nativeModule } from '@/platform/modules'
import { getDeviceInfo, setAppBadge } from '@/platform/system'
import { logger } from '@/utils/log'
import { ui } from '@/utils/ui'
import { broadcastPaymentVoice } from '@/utils/voice/payment-voice'

type Callback<Value> = (value: Value) => void
/**
 * Every field may be absent; `handleNotification` fills in what it needs.
 */
interface PaymentExtras { type?: string; amount?: number | string; channel_name?: string }
interface PushNotification { extras?: PaymentExtras }

export interface PushPlugin {
  init: () => void
  addConnectEventListener: (heard: Callback<unknown>) => void
  addNotificationListener: (heard: Callback<PushNotification>) => void
  addCustomMessageListener: (heard: Callback<unknown>) => void
  getRegistrationID: (answer: Callback<{ code: number; registrationID: string }>) => void
  setAlias: (alias: { alias: string }, answer: Callback<{ code: number }>) => void
  clearAllNotifications: () => void
  setBadge: (badge: { badge: number }) => void
}

const log = logger('utils/jpush-manager')
/**
 * Looked up at each call and not kept, so a plug-in registered later is still found.
 */
const loadPlugin = () => nativeModule<PushPlugin>('JPush')

/** Nothing here fails to its caller. */
function attempt(failure: string, run: () => void) {
  // Catches what `run` throws at once, not what a callback throws later; `handleNotification`
  // therefore has a `try` of its own.
  try {
    run()
  } catch (error) {
    log.error(failure, error)
  }
}

export const pushManager = {
  registrationId: '',
  /** Set when the plug-in has reached the push service. */
  isInitialized: false,

  init: () => attempt('[JPush] 初始化失败:', () => {
    const plugin = loadPlugin()
    if (!plugin) return log.warn('[JPush] 极光推送插件未安装')
    plugin.init()
    // The flag waits for this event, not for the end of `init`. An alias set in between is refused
    // and not kept for later, so the caller must set it again.
    plugin.addConnectEventListener(() => { pushManager.isInitialized = true })
    plugin.addNotificationListener(event => void pushManager.handleNotification(event))
    plugin.addCustomMessageListener(message => log.log('[JPush] 自定义消息:', message))
    // With any code but 0 the id stays empty.
    plugin.getRegistrationID(({ code, registrationID }) => {
      if (code === 0) pushManager.registrationId = registrationID
    })
    log.log('[JPush] 极光推送初始化成功')
  }),

  /** Notifications for a shop find the phones of its alias. */
  setAlias: (businessId: number | string) => attempt('[JPush] 设置别名失败:', () => {
    const plugin = loadPlugin()
    if (!plugin || !pushManager.isInitialized) return log.warn('[JPush] 插件未初始化')
    plugin.setAlias({ alias: `merchant_${businessId}` }, ({ code }) => {
      if (code === 0) log.log('[JPush] 别名设置成功:', businessId, pushManager.registrationId)
      else log.error('[JPush] 别名设置失败:', code)
    })
  }),

  async handleNotification({ extras }: PushNotification) {
    // A notification without extras has no type and so ends at the next line.
    const { type, amount = '', channel_name = '' } = extras ?? {}
    if (type !== 'payment_received') return
    try {
      // Any name without "alipay" or "支付宝" counts as WeChat, a missing one too: "支付宝" gives
      // 'alipay', '' gives 'wechat'. The toast and the event wait for the voice; if it rejects,
      // both are skipped, while its result isn't looked at.
      await broadcastPaymentVoice({ amount, channel: /alipay|支付宝/i.test(channel_name) ? 'alipay' : 'wechat' })
      ui.showToast(`收款${amount}元`, { icon: 'success' })
      // Passes on the extras as they came, without the defaults used above.
      emit('payment_received', extras)
    } catch (error) {
      log.error('[JPush] 处理通知失败:', error)
    }
  },

  // Without the plug-in this does nothing and logs nothing, unlike `setAlias`.
  clearAllNotifications: () => attempt('[JPush] 清除通知失败:', () => loadPlugin()?.clearAllNotifications()),

  setBadge: (badge: number) => attempt('[Badge] 设置角标失败:', () => {
    const plugin = loadPlugin()
    const { platform } = getDeviceInfo()
    // The plug-in goes first on every platform; the system's own badge is used on iOS alone, and
    // elsewhere the number is only logged.
    if (plugin) plugin.setBadge({ badge })
    else if (platform === 'ios') setAppBadge(badge)
    else log.log('[Badge] Android/鸿蒙需极光推送才能显示角标')
  }),
}
