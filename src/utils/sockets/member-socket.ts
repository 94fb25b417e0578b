/** A member hears at once when a shop answers or sends a notice. Pages listen with `on` and leave with `off`. */
import { appConfig } from '@/utils/config'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { createLiveSocket } from './live-socket'

type MemberId = number | string

/**
 * What each event hands its listeners. `emit` and `on` both take their data type from here, so an
 * event added here is checked on both sides.
 */
interface MemberEvents {
  connected: { memberId?: MemberId }
  /** A shop's answer in the customer-service conversation. */
  cs_message: unknown
  notice_message: unknown
  disconnected: { code: number; reason: string }
  error: Event
}
type EventName = keyof MemberEvents
/**
 * The parameter is `never` so that listeners of differing events fit in one map; the real type is
 * checked by `on`, hence the casts.
 */
type Listener = (data: never) => void

const log = logger('utils/member-ws-manager')
const listeners = new Map<EventName, Listener[]>()
/**
 * Set by `connect` and kept after `disconnect`, so the status goes on naming the last member.
 */
let memberId: MemberId | undefined

const line = createLiveSocket({
  log,
  tag: '[MemberWS]',
  heartbeatInterval: 30000,
  // Three seconds for each of the first five returns in a row; after that the live socket waits
  // its own minute.
  reconnectDelay: () => 3000,
  comeBack() {
    // Read anew, so a token renewed since the loss is used. Without one no further timer is set,
    // but the next time the app shows this runs again.
    const token = authStore.getToken()
    if (memberId && token) MemberWS.connect(memberId, token)
    else log.error('[MemberWS] 重连失败：无法获取token')
  },
  onOpen: () => emit('connected', { memberId }),
  onFrame({ type, data }) {
    if (type === 'cs_message' || type === 'notice_message') emit(type, data)
    else log.log('[MemberWS] 收到:', type)
  },
  onError: event => emit('error', event),
  // 1000 is the normal end and brings no return; any other code does, such as the 1006 reported
  // when the network is lost.
  onEnd(end) {
    emit('disconnected', end)
    return end.code !== 1000
  },
})

function emit<Name extends EventName>(event: Name, data: MemberEvents[Name]) {
  // Runs over a copy, and catches for each listener, so one that throws doesn't keep the event
  // from the rest.
  for (const listener of [...listeners.get(event) ?? []]) {
    try {
      listener(data as never)
    } catch (error) {
      log.error(`[MemberWS] 事件回调执行失败 (${event}):`, error)
    }
  }
}

export const MemberWS = {
  /** Does nothing while a connection is open. */
  connect(id: MemberId | undefined, token: string | null | undefined) {
    if (!id || !token) return log.error('[MemberWS] 缺少memberId或token，无法连接')
    // This holds for another member's id too: to change members, `disconnect` first. A connection
    // still being made is replaced instead.
    if (line.isOpen) return log.log('[MemberWS] 已连接，无需重复建立')
    memberId = id
    const base = appConfig.apiBaseUrl.replace(/^http/, 'ws')
    try {
      line.open(`${base}/ws/member?member_id=${id}&token=${encodeURIComponent(token)}`)
    } catch (error) {
      log.error('[MemberWS] 创建WebSocket失败:', error)
    }
  },

  /** Listeners stay until `off`. */
  disconnect() {
    line.close('主动断开')
    log.log('[MemberWS] 已断开连接')
  },

  on<Name extends EventName>(event: Name, listener: (data: MemberEvents[Name]) => void) {
    listeners.set(event, [...listeners.get(event) ?? [], listener as Listener])
  },

  /** Without a listener, all listeners of the event go. */
  off<Name extends EventName>(event: Name, listener?: (data: MemberEvents[Name]) => void) {
    // Takes out one entry at a time: a listener added twice needs two calls. An unknown listener
    // leaves the list as it was.
    const rest = [...listeners.get(event) ?? []]
    const at = rest.indexOf(listener as Listener)
    if (at >= 0) rest.splice(at, 1)
    listeners.set(event, listener ? rest : [])
  },

  getConnectionStatus: () => ({ isConnected: line.isOpen, memberId, reconnectAttempts: line.reconnectAttempts }),
}
