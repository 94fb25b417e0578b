/** The connection over which a shop's phone hears of payments and of customers' messages. */
import { emit } from '@/platform/events'
import { removeStorage, setStorage } from '@/platform/storage'
import type { PaymentNotice } from '@/types/payment'
import { appConfig } from '@/utils/config'
import { logger } from '@/utils/log'
import { createLiveSocket } from './live-socket'

type BusinessId = number | string

const log = logger('utils/merchant-websocket')
let login: { businessId: BusinessId; token: string } | undefined

const line = createLiveSocket({
  log,
  tag: '[MerchantWS]',
  heartbeatInterval: 25000,
  reconnectDelay: attempt => Math.min(5000 * attempt, 30000),
  comeBack: () => { if (login) MerchantWS.connect(login.businessId, login.token) },
  onOpen() {
    setStorage('ws_connected', true)
    emit('websocketConnected', true)
  },
  onFrame({ type, data }) {
    if (type === 'payment_received') MerchantWS.onPaymentReceived?.(data as PaymentNotice)
    else if (type === 'cs_message') emit('cs_message_received', data)
    else if (type !== 'connected' && type !== 'pong') log.warn('[MerchantWS] 未知消息类型:', type)
  },
  onError: tellLoss,
  onEnd(_, wasOpen) {
    if (wasOpen) tellLoss()
    return true
  },
})

function tellLoss() {
  removeStorage('ws_connected')
  emit('websocketConnected', false)
}

export const MerchantWS = {
  get isConnected() { return line.isOpen },

  /** Given each payment; the announcements set it. */
  onPaymentReceived: undefined as ((notice: PaymentNotice) => void) | undefined,

  /** Changes nothing while a connection stands or is being made, not even for another shop. */
  connect(businessId: BusinessId, token: string, base = appConfig.wsUrl) {
    if (line.isOpening) return log.log('[MerchantWS] 正在连接中，跳过重复连接')
    if (line.isOpen) return log.log('[MerchantWS] 已连接，跳过重复连接')
    login = { businessId, token }
    // Left behind when the app ended with an open connection.
    removeStorage('ws_connected')
    try {
      line.open(`${base}?business_id=${businessId}&token=${encodeURIComponent(token)}`)
    } catch (error) {
      log.error('[MerchantWS] 创建连接异常:', error)
      line.reconnect()
    }
  },

  /** Ends the connection; only a new `connect` brings it back. */
  close() {
    const wasOpen = line.isOpen
    line.close()
    if (wasOpen) tellLoss()
  },
}
