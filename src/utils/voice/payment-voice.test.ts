/*
 * Replaces the clip player and the phone's own voice with fakes that write what they would say
 * into one shared record, then checks which way `broadcastPaymentVoice` ended up speaking.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { broadcastPaymentVoice } from './payment-voice'

/**
 * `vi.mock` is lifted above the imports, and `vi.hoisted` lifts this record with it, so it exists
 * before the fakes are built.
 */
const phone = vi.hoisted(() => ({ heard: [] as string[], missing: [] as string[], hasVoice: true }))

vi.mock('@/platform/player', () => ({
  createPlayer: () => ({
    async play(url: string) {
      const name = /text2audio/.test(url) ? `online ${new URL(url).searchParams.get('tex')}` : /(\w+)\.mp3$/.exec(url)![1]
      // Part of a name is enough: "amount" fails `amount_20` but leaves `2`, `ten` and `yuan`
      // playable. The channel clip has sounded by then, hence "wechat" twice in that case.
      if (phone.missing.some(part => name.includes(part))) throw new Error('missing')
      phone.heard.push(name)
    },
    release() {},
  }),
}))
vi.mock('@/platform/speech', () => ({
  startSpeechEngine: async () => phone.hasVoice ? { speak: async (text: string) => Boolean(phone.heard.push(`phone ${text}`)) } : undefined,
}))

beforeEach(() => Object.assign(phone, { heard: [], missing: [], hasVoice: true }))

test.each([
  ['a whole amount in one piece', { amount: 100, channel: 'alipay' }, [], ['alipay', 'amount_100']],
  ['an amount in words', { amount: '12.50' }, [], ['wechat', 'ten', '2', 'dot', '5', 'yuan']],
  ['an amount with thousands separators', { amount: '1,234.50' }, [], 'wechat 1 thousand 2 hundred 3 ten 4 dot 5 yuan'.split(' ')],
  ['words when the whole clip is missing', { amount: 20 }, ['amount'], ['wechat', 'wechat', '2', 'ten', 'yuan']],
  ['online when the clips are missing', { amount: 20, channel: 'alipay' }, ['alipay'], ['online 支付宝收款20元']],
  ['by the phone when nothing else speaks', { amount: 20, merchantName: '安家茶' }, ['wechat', 'online'], ['phone 安家茶微信收款20元']],
  ['online when there is no number', { amount: '' }, [], ['online 微信收款元']],
])('%s', async (_, payment, missing, heard) => {
  phone.missing = missing
  expect(await broadcastPaymentVoice(payment)).toBe(true)
  expect(phone.heard).toEqual(heard)
})

test('a payment that no way could speak is not said to be spoken, and the phone’s voice is asked again next time', async () => {
  // The module keeps a started speech engine, and one left from an earlier case would speak here
  // although `hasVoice` is false.
  vi.resetModules()
  const { broadcastPaymentVoice } = await import('./payment-voice')
  Object.assign(phone, { missing: ['wechat', 'online'], hasVoice: false })
  expect(await broadcastPaymentVoice({ amount: 1 })).toBe(false)
  phone.hasVoice = true
  expect(await broadcastPaymentVoice({ amount: 1 })).toBe(true)
})
