/** A connection that is kept up: it pings while it is open, and after a loss it comes back, five times in a row at most; then again when the app shows or the network returns. */
import { APP_SHOWN, NETWORK_LOST, NETWORK_RETURNED } from '@/platform/app'
import { on } from '@/platform/events'
import { openSocket, type Socket } from '@/platform/socket'
import { noteChange } from '@/utils/api/changes'
import type { logger } from '@/utils/log'

export interface Frame { type?: string; data?: unknown }

interface LiveSocketOptions {
  log: ReturnType<typeof logger>
  /** Begins every line of the log. */
  tag: string
  heartbeatInterval: number
  /** How long to wait before the nth return in a row. */
  reconnectDelay: (attempt: number) => number
  /** Opens the connection again, with what is current then. */
  comeBack: () => void
  onOpen: () => void
  onFrame: (frame: Frame) => void
  onError: (event: Event) => void
  /** An open connection has ended, or one couldn't be made. True when it shall come back. */
  onEnd: (end: { code: number; reason: string }, wasOpen: boolean) => boolean
}

const MAX_RECONNECT_ATTEMPTS = 5
/** From then on, in ms: an update of the town may take minutes, and a phone on a counter is never touched. */
const LATER = 60_000
/** Messages that carry no news: they only keep the connection open. */
const saysNothing = new Set([undefined, 'connected', 'pong'])
const CONNECTION_LOST = { code: 1006, reason: '' }

export function createLiveSocket(options: LiveSocketOptions) {
  const { log, tag } = options
  let socket: Socket | undefined
  let heartbeatTimer: ReturnType<typeof setInterval> | undefined
  let reconnectTimer: ReturnType<typeof setTimeout> | undefined
  let reconnectAttempts = 0
  /** Lost for now; a connection that was ended is not. */
  let isLost = false

  for (const event of [APP_SHOWN, NETWORK_RETURNED]) on(event, () => {
    if (!isLost) return
    reconnectAttempts = 0
    clearTimeout(reconnectTimer)
    options.comeBack()
  })

  // The phone may take minutes to notice by itself, and whoever waits for payments would go on waiting.
  on(NETWORK_LOST, () => { if (socket) ended(CONNECTION_LOST, socket.isOpen) })

  /** Throws when the address itself is wrong. An earlier connection is given up. */
  function open(url: string) {
    drop()
    isLost = false
    log.log(`${tag} 连接:`, url.replace(/token=[^&]*/, 'token=***'))
    socket = openSocket(url, {
      onOpen() {
        reconnectAttempts = 0
        startHeartbeat()
        options.onOpen()
      },
      onMessage: read,
      onError: options.onError,
      onClose: end => ended(end, true),
      onFail: () => ended(CONNECTION_LOST, false),
    })
  }

  function read(message: string | ArrayBuffer) {
    let frame: Frame | null
    try {
      frame = JSON.parse(String(message))
    } catch (error) {
      return log.error(`${tag} 消息解析失败:`, error)
    }
    if (!saysNothing.has(frame?.type)) noteChange()
    options.onFrame(frame ?? {})
  }

  function ended(end: { code: number; reason: string }, wasOpen: boolean) {
    drop()
    if (options.onEnd(end, wasOpen)) reconnect()
  }

  function startHeartbeat() {
    heartbeatTimer = setInterval(() => socket?.send(JSON.stringify({ type: 'ping' })), options.heartbeatInterval)
  }

  function reconnect() {
    isLost = true
    const delay = reconnectAttempts < MAX_RECONNECT_ATTEMPTS ? options.reconnectDelay(reconnectAttempts + 1) : LATER
    reconnectAttempts++
    log.log(`${tag} ${delay / 1000}秒后第${reconnectAttempts}次重连`)
    reconnectTimer = setTimeout(options.comeBack, delay)
  }

  function drop(code?: number, reason?: string) {
    clearInterval(heartbeatTimer)
    clearTimeout(reconnectTimer)
    const dropped = socket
    socket = undefined
    dropped?.close(code, reason)
  }

  /** Ends the connection for good. */
  function close(reason = '') {
    reconnectAttempts = 0
    isLost = false
    drop(1000, reason)
  }

  return {
    open,
    close,
    reconnect,
    get isOpen() { return socket?.isOpen ?? false },
    /** An attempt is under way. */
    get isOpening() { return socket !== undefined && !socket.isOpen },
    get reconnectAttempts() { return reconnectAttempts },
  }
}
