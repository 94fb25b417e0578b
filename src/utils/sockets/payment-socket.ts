/** Keeps the shop that is logged in on this phone in touch: each payment is told to the pages, then spoken. */
import { emit, on } from '@/platform/events'
import type { PaymentNotice } from '@/types/payment'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { forgetVoiceSettings, mayAnnounce, voiceStyle } from '@/utils/voice/announcement-rules'
import { broadcastPaymentVoice } from '@/utils/voice/payment-voice'
import { MerchantWS } from './merchant-socket'

const log = logger('utils/app-websocket-manager')

/** The login that the connection was begun for. */
let servedToken: string | undefined

// A shop's payments are not for whoever uses the phone after its merchant.
on('identity-changed', () => {
  if (!servedToken || authStore.getMerchantToken() === servedToken) return
  AppWS.close()
  forgetVoiceSettings()
})

function connect() {
  const token = authStore.getMerchantToken()
  const info = authStore.getMerchantInfo()
  const businessId = info?.business_id || info?.id
  if (!token || !info) return log.log('[AppWS] 未登录商户，不启动WebSocket')
  if (!businessId) return log.log('[AppWS] 缺少商户ID，不启动WebSocket')
  servedToken = token
  MerchantWS.onPaymentReceived = AppWS.handlePaymentReceived
  MerchantWS.connect(businessId, token)
}

export const AppWS = {
  /** Begins once for each login; where there is no merchant yet, a later call tries again. */
  init() {
    if (!servedToken) connect()
  },

  /** Never fails. Payments that come together are announced side by side. */
  async handlePaymentReceived(notice: PaymentNotice) {
    try {
      const { amount, channel } = notice
      log.log('[AppWS] 全局播报支付成功:', amount, channel)
      emit('paymentReceived', notice)
      // Whoever took it themselves knows, and the voice tells of WeChat and Alipay alone.
      if (channel === 'cash' || channel === 'transfer') return
      if (!mayAnnounce()) return log.log('[AppWS] 播报已关闭或在免打扰时段')
      const spoken = await broadcastPaymentVoice({ amount, channel, ...voiceStyle() })
      if (!spoken) log.warn('[AppWS] 语音播报未成功')
    } catch (error) {
      log.error('[AppWS] 语音播报失败:', error)
    }
  },

  getStatus: () => MerchantWS.isConnected,

  /** Opens a connection that was given up after too many losses. */
  reconnect: connect,

  close() {
    MerchantWS.close()
    servedToken = undefined
  },
}
