/*
 * Runs the push manager first without a plug-in and then with one that the test registers and
 * whose callbacks it fires itself. Voice and toast are mocked to write into `steps`, which is how
 * the order of a payment's effects is checked. The tests must stay in this order, as the second
 * registers the plug-in and nothing here takes it away again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { off, on } from '@/platform/events'
import { setLogHook } from '@/platform/log'
import { registerNativeModule } from '@/platform/modules'
import { pushManager, type PushPlugin } from './phone-push'

/**
 * `vi.mock` is moved above the imports, so what its factories use has to be hoisted as well.
 */
const { steps } = vi.hoisted(() => ({ steps: [] as unknown[] }))
// Answers false, as if nothing was spoken: the toast and the event must follow all the same.
vi.mock('@/utils/voice/payment-voice', () => ({ broadcastPaymentVoice: async (payment: object) => { steps.push(payment); return false } }))
vi.mock('@/utils/ui', () => ({ ui: { showToast: (text: string) => steps.push(text) } }))

afterEach(() => {
  // Emptied in place, because the mocks hold this very array.
  steps.length = 0
  setLogHook()
})

test('without the plug-in there is a warning and nothing else', () => {
  const warnings: unknown[] = []
  setLogHook((level, _, ...values) => level === 'warn' && warnings.push(...values))
  pushManager.init()
  pushManager.setAlias(1)
  pushManager.clearAllNotifications()
  pushManager.setBadge(3)
  expect(warnings).toEqual(['[JPush] 极光推送插件未安装', '[JPush] 插件未初始化'])
})

test('with the plug-in a shop has its alias, and a payment is spoken, shown and told, in this order', async () => {
  const calls: unknown[] = []
  // Both are replaced once `init` adds its listeners, so the test decides when the connection or a
  // notification comes.
  let connect = () => {}
  let notify: Parameters<PushPlugin['addNotificationListener']>[0] = () => {}
  registerNativeModule('JPush', {
    init: () => {},
    addConnectEventListener: heard => { connect = () => heard(undefined) },
    addNotificationListener: heard => { notify = heard },
    addCustomMessageListener: () => {},
    getRegistrationID: answer => answer({ code: 0, registrationID: 'r1' }),
    setAlias: ({ alias }, answer) => { calls.push(alias); answer({ code: 0 }) },
    clearAllNotifications: () => { throw new Error('expected by this test') },
    setBadge: ({ badge }) => calls.push(badge),
  } satisfies PushPlugin)

  pushManager.init()
  // Comes before the connection and is refused, which is why `calls` holds the alias just once.
  pushManager.setAlias(1)
  connect()
  pushManager.setAlias(1)
  pushManager.setBadge(3)
  pushManager.clearAllNotifications()
  expect(calls).toEqual(['merchant_1', 3])
  expect(pushManager.registrationId).toBe('r1')

  const extras = { type: 'payment_received', amount: 20, channel_name: '支付宝' }
  // Listens before the notification is sent; the handler is asynchronous, and its event comes
  // last, so awaiting it lets voice and toast finish.
  const told = new Promise(resolve => on('payment_received', resolve))
  // Neither another type nor a notification without extras may leave a step.
  notify({ extras: { type: 'news' } })
  notify({})
  notify({ extras })
  steps.push(await told)
  expect(steps).toEqual([{ amount: 20, channel: 'alipay' }, '收款20元', extras])
  off('payment_received')
})
