/** What a proxy with a certificate does for a town: phones reach it by HTTPS, and the backend hears so. The certificate opens nothing else. */
import { readFileSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'

const pem = readFileSync('tests/town.test.pem')

/** Under a name that only the journeys' browser knows: it would excuse 127.0.0.1 what it forbids elsewhere. */
export async function serveByHttps(backend: string): Promise<{ url: string; close: () => void }> {
  const passOn = ({ url, method, headers }: IncomingMessage) => request(new URL(url!, backend), { method, headers: { ...headers, 'x-forwarded-proto': 'https' } })

  const server = createServer({ key: pem, cert: pem }, (asked, reply) => {
    const passed = passOn(asked).on('response', answer => answer.pipe(reply.writeHead(answer.statusCode!, answer.headers)))
    asked.pipe(passed.on('error', () => reply.destroy()))
  })
  server.on('upgrade', (asked: IncomingMessage, phone) => {
    const passed = passOn(asked).on('upgrade', ({ rawHeaders }, town) => {
      const headers = rawHeaders.flatMap((name, at) => at % 2 ? [] : `${name}: ${rawHeaders[at + 1]}\r\n`)
      phone.write(`HTTP/1.1 101 Switching Protocols\r\n${headers.join('')}\r\n`)
      for (const end of [phone, town]) end.on('error', () => { phone.destroy(); town.destroy() })
      phone.pipe(town).pipe(phone)
    })
    passed.on('error', () => phone.destroy()).end()
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const close = () => { server.close(); server.closeAllConnections() }
  return { url: `https://town.test:${(server.address() as AddressInfo).port}`, close }
}
