/** Stands in for WeChat, which tells a town who its user is: it asks nothing, and sends them back with a code. */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { RunningBackend } from '../server/runtime/backend'

/** What WeChat's own browser calls itself. */
export const wechatBrowser = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/130 Mobile Safari/537.36 MicroMessenger/8.0.54'

/** Gives what ends it. */
export async function openWechat(backend: RunningBackend): Promise<() => void> {
  const server = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://wechat')
    if (pathname === '/sns/oauth2/access_token') {
      const isTown = searchParams.get('secret') === 'key'
      return void response.end(JSON.stringify(isTown ? { openid: `openid-${searchParams.get('code')}` } : { errcode: 40125 }))
    }
    response.writeHead(302, { Location: `${searchParams.get('redirect_uri')}?code=laoli&state=${searchParams.get('state')}` }).end()
  })
  await new Promise<void>(resolve => void server.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  backend.settings.wechat = { id: 'town', secret: 'key', asks: address, tells: address }
  return () => void server.close()
}
