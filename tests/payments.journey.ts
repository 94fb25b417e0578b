/** A shop's phone hears each payment, whatever happens in between. */
import { runCommand } from '../server/core/commands'
import { startBackend } from '../server/runtime/backend'
import { expect, type Phone, test } from './phone'

/** The names of the sounds that the phone has played to their end, in a hurry. */
async function listen({ page }: Phone) {
  const played: string[] = []
  await page.exposeFunction('heard', (url: string) => played.push(/(\w+)\.mp3$/.exec(url)?.[1] ?? url))
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      const { src } = this
      this.playbackRate = 8
      this.addEventListener('ended', () => (window as unknown as { heard: (url: string) => void }).heard(src), { once: true })
      return play.call(this)
    }
  })
  return played
}

test('a merchant hears payments, also those of one second and those after the backend was away', async ({ phone }) => {
  const played = await listen(phone)
  await phone.login('merchant')
  await phone.page.clock.install()
  await phone.open()
  await phone.page.clock.fastForward(1000)
  await expect.poll(() => phone.stored('ws_connected')).toBe(true)

  runCommand(phone.backend, ['pay', 'anjiacha', '20', 'alipay'])
  await expect.poll(() => played).toEqual(['alipay', 'amount_20'])

  await phone.page.route('**/amount_7.mp3', route => route.abort())
  runCommand(phone.backend, ['pay', 'anjiacha', '7'])
  runCommand(phone.backend, ['pay', 'anjiacha', '20', 'alipay'])
  await expect.poll(() => [...played].sort()).toEqual(['7', 'alipay', 'alipay', 'amount_20', 'amount_20', 'wechat', 'wechat', 'yuan'])

  await phone.backend.close()
  await expect.poll(() => phone.stored('ws_connected')).toBeUndefined()
  const restarted = await startBackend({ port: Number(new URL(phone.backend.url).port), secret: 'journey', appFolder: 'dist' })
  await phone.page.clock.fastForward(5000)
  await expect.poll(() => phone.stored('ws_connected')).toBe(true)
  played.length = 0
  runCommand(restarted, ['pay', 'anjiacha', '0.5'])
  await expect.poll(() => played).toEqual(['wechat', '0', 'dot', '5', 'yuan'])
  await restarted.close()
})

test('a token opens only the connection of its own shop or member', async ({ phone }) => {
  const { tokens, url } = phone.backend
  const merchant = tokens.issue({ kind: 'merchant', id: 1 })
  const member = tokens.issue({ kind: 'member', id: 1 })
  await phone.open()
  const opens = (address: string) => phone.page.evaluate(address => new Promise(resolve => {
    const socket = new WebSocket(address)
    socket.onopen = () => resolve(true)
    socket.onclose = () => resolve(false)
  }), url.replace('http', 'ws') + address)
  expect(await Promise.all([
    `/ws/payment?business_id=1&token=${merchant}`,
    `/ws/member?member_id=1&token=${member}`,
    `/ws/payment?business_id=2&token=${merchant}`,
    `/ws/payment?business_id=1&token=${member}`,
    `/ws/member?member_id=2&token=${member}`,
    '/ws/member?member_id=1&token=',
  ].map(opens))).toEqual([true, true, false, false, false, false])
})
