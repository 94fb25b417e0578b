import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { APP_SHOWN, NETWORK_LOST, NETWORK_RETURNED } from '@/platform/app'
import { emit, off, on } from '@/platform/events'
import { setLogHook } from '@/platform/log'
import { getStorage, setStorage } from '@/platform/storage'
import { authStore } from '@/utils/identity/auth'
import { MemberWS } from './member-socket'
import { MerchantWS } from './merchant-socket'
import { AppWS } from './payment-socket'

const broadcast = vi.hoisted(() => vi.fn(async () => true))
vi.mock('@/utils/voice/payment-voice', () => ({ broadcastPaymentVoice: broadcast }))

class FakeWebSocket {
  static OPEN = 1
  static all: FakeWebSocket[] = []
  static get last() { return FakeWebSocket.all.at(-1)! }
  readyState = 0
  sent: string[] = []
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: (event: { code: number; reason: string }) => void
  constructor(readonly url: string) { FakeWebSocket.all.push(this) }
  send(text: string) { this.sent.push(text) }
  close(code = 1000, reason = '') { if (this.readyState < 3) setTimeout(() => this.end(code, reason), 10) }
  open() { this.readyState = 1; this.onopen?.() }
  end(code: number, reason = '') { this.readyState = 3; this.onclose?.({ code, reason }) }
  receive(frame: unknown) { this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) }) }
}

const logged: unknown[] = []
const tellings: boolean[] = []

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeWebSocket)
  FakeWebSocket.all = []
  logged.length = tellings.length = 0
  setLogHook((_, __, ...values) => logged.push(...values))
  on<boolean>('websocketConnected', open => tellings.push(open))
  broadcast.mockClear()
})
afterEach(() => {
  AppWS.close()
  MemberWS.disconnect()
  authStore.logout()
  off('websocketConnected')
  setLogHook()
  expect(logged.join(' ')).not.toContain('secret')
  vi.advanceTimersByTime(10)
  expect(vi.getTimerCount(), 'timers left running').toBe(0)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The seconds after which a connection that is lost at once comes back, until it does so once a minute, or no longer. */
function returnsAfter(lose: (socket: FakeWebSocket) => void): number[] {
  const waits = []
  for (;;) {
    const count = FakeWebSocket.all.length
    lose(FakeWebSocket.last)
    let seconds = 0
    while (FakeWebSocket.all.length === count && seconds < 60) {
      vi.advanceTimersByTime(1000)
      seconds++
    }
    if (FakeWebSocket.all.length === count) return waits
    waits.push(seconds)
    if (seconds === 60) return waits
  }
}

test('a shop’s connection comes back ever later, then each minute, and soon again after it has stood', () => {
  setStorage('ws_connected', true)
  MerchantWS.connect(7, 'secret/1')
  expect(getStorage('ws_connected')).toBeUndefined()
  expect(FakeWebSocket.last.url).toBe('ws://town.test/ws/payment?business_id=7&token=secret%2F1')
  MerchantWS.connect(8, 'secret/2')
  expect(FakeWebSocket.all).toHaveLength(1)
  expect(returnsAfter(socket => socket.end(1006))).toEqual([5, 10, 15, 20, 25, 60])
  expect(tellings).toEqual([])

  MerchantWS.connect(7, 'secret/1')
  FakeWebSocket.last.open()
  expect(tellings).toEqual([true])
  expect(returnsAfter(socket => socket.end(1000))).toEqual([5, 10, 15, 20, 25, 60])
  expect(tellings).toEqual([true, false])
  MerchantWS.close()
})

test('a phone without network has no connection, even if nobody ended it, and gets it back with the network', () => {
  MerchantWS.connect(7, 'secret')
  FakeWebSocket.last.open()
  emit(NETWORK_LOST)
  expect([tellings, MerchantWS.isConnected]).toEqual([[true, false], false])
  const given = FakeWebSocket.all.length
  emit(NETWORK_RETURNED)
  expect(FakeWebSocket.all.length - given).toBe(1)
  FakeWebSocket.last.open()
  expect(tellings).toEqual([true, false, true])
  MerchantWS.close()
})

test('a member’s connection comes back after three seconds, unless it was ended in order', () => {
  authStore.loginMember('secret', { id: 3 })
  MemberWS.connect(3, 'secret')
  expect(FakeWebSocket.last.url).toBe('ws://town.test/ws/member?member_id=3&token=secret')
  expect(returnsAfter(socket => socket.end(1006))).toEqual([3, 3, 3, 3, 3, 60])
  FakeWebSocket.last.end(1006)
  const given = FakeWebSocket.all.length
  for (const event of [APP_SHOWN, NETWORK_RETURNED]) emit(event)
  expect(FakeWebSocket.all.length - given).toBe(1)
  expect(returnsAfter(socket => { socket.open(); socket.end(1000) })).toEqual([])
})

test('a member’s frames reach their listeners, whatever another listener or frame does', () => {
  const heard: unknown[] = []
  const hear = (message: unknown) => { heard.push(message) }
  MemberWS.on('notice_message', () => { throw new Error('expected by this test') })
  MemberWS.on('notice_message', hear)
  MemberWS.connect(3, 'secret')
  FakeWebSocket.last.open()
  vi.advanceTimersByTime(30000)
  expect(FakeWebSocket.last.sent).toEqual(['{"type":"ping"}'])
  for (const frame of ['no json', 'null', { type: 'pong' }, { type: 'notice_message', data: { id: 4 } }]) FakeWebSocket.last.receive(frame)
  expect(heard).toEqual([{ id: 4 }])
  MemberWS.off('notice_message')
  FakeWebSocket.last.receive({ type: 'notice_message', data: { id: 5 } })
  expect(heard).toHaveLength(1)
})

test('payments are spoken for the merchant who is logged in, and for nobody after their logout', () => {
  const paid: unknown[] = []
  on('paymentReceived', notice => paid.push(notice))
  AppWS.init()
  authStore.loginMerchant('secret-1')
  AppWS.init()
  expect(FakeWebSocket.all).toHaveLength(0)

  authStore.loginMerchant(null, { business_id: 1 })
  AppWS.init()
  AppWS.init()
  const first = FakeWebSocket.last
  first.open()
  const payment = { type: 'payment_received', data: { amount: 20, channel: 'alipay', order: 'A1' } }
  first.receive({ type: 'payment_received' })
  first.receive(payment)
  first.receive(payment)
  expect(paid).toEqual([payment.data, payment.data])
  expect(broadcast.mock.calls).toMatchObject([[{ amount: 20, channel: 'alipay' }], [{ amount: 20, channel: 'alipay' }]])

  authStore.loginMerchant('secret-2', { business_id: 15 })
  expect(tellings).toEqual([true, false])
  AppWS.init()
  const second = FakeWebSocket.last
  expect(second.url).toContain('business_id=15')
  second.open()
  first.receive(payment)
  vi.advanceTimersByTime(100)
  expect(paid).toHaveLength(2)
  expect(tellings).toEqual([true, false, true])

  authStore.logoutMerchant()
  vi.advanceTimersByTime(60000)
  expect(FakeWebSocket.all).toHaveLength(2)
  expect(MerchantWS.isConnected).toBe(false)
  off('paymentReceived')
})
