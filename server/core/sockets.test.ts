import { expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend } from '../runtime/backend'
import { runCommand } from './commands'

test('a shop’s payments are heard by its own merchant, and no more on a phone whose login is over', async () => {
  const backend = await startBackend({ port: 0 })
  onTestFinished(() => backend.close())
  const listen = (id: number) => new Promise<WebSocket | undefined>(resolve => {
    const socket = new WebSocket(`${backend.url.replace('http', 'ws')}/ws/payment?business_id=1&token=${backend.tokens.issue({ kind: 'merchant', id })}`)
    socket.on('message', () => resolve(socket)).on('error', () => resolve(undefined))
  })
  expect(await listen(2)).toBeUndefined()
  const lost = (await listen(1))!
  const pay = () => runCommand(backend, ['pay', 'anjiacha', '20'])
  expect(pay()).toContain('1部手机收到了')

  runCommand(backend, ['new-password', 'merchant', '13800000002'])
  const gone = new Promise(resolve => lost.on('close', resolve))
  expect(pay()).toContain('没有手机在听')
  await gone
})
