/** The open sockets of shops and members, and the way to reach them. */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import type { MemberId, ShopId } from '../../src/types/numbers'
import { merchants } from '../identity/accounts/tables'
import type { Backend } from './call'
import type { Store } from './store'

type Audience = `shop:${number}` | `member:${number}`
interface Frame { type: string; data?: unknown }
type Accept = (request: IncomingMessage, query: URLSearchParams) => ((socket: WebSocket) => void) | undefined

export class Sockets {
  #server = new WebSocketServer({ noServer: true, maxPayload: 256 * 1024, allowSynchronousEvents: false })
  /** The phones that listen, each with the login that opened its socket. */
  #open = new Map<Audience, Map<WebSocket, string>>()
  #paths = new Map<string, Accept>()

  constructor(private readonly store: Store, private readonly tokens: Backend['tokens']) {
    this.serve('/ws/payment', (_, query) => {
      const token = query.get('token') ?? ''
      const caller = tokens.read(token)
      const merchant = caller?.kind === 'merchant' && store.find(merchants, caller.id)
      if (!merchant || merchant.shopId !== Number(query.get('business_id'))) return undefined
      return socket => this.#welcome(socket, `shop:${merchant.shopId}`, token)
    })
    this.serve('/ws/member', (_, query) => {
      const token = query.get('token') ?? ''
      const caller = tokens.read(token)
      if (caller?.kind !== 'member' || caller.id !== Number(query.get('member_id'))) return undefined
      return socket => this.#welcome(socket, `member:${caller.id}`, token)
    })
  }

  /** Answers at `path`; `accept` checks who asks and gives what to do with the socket. */
  serve(path: string, accept: Accept) {
    this.#paths.set(path, accept)
  }

  /** Gives the number of phones that it goes to, once the change that it tells of is kept. */
  toShop(shopId: ShopId, type: string, data: unknown): number {
    return this.#send(`shop:${shopId}`, { type, data })
  }

  toMember(memberId: MemberId, type: string, data: unknown): number {
    return this.#send(`member:${memberId}`, { type, data })
  }

  /** Few of a shop's thousands look at their phones now: the others need no news. */
  reaches(memberId: MemberId): boolean {
    return this.#open.has(`member:${memberId}`)
  }

  upgrade(request: IncomingMessage, connection: Duplex, head: Buffer) {
    // Who leaves before they are answered harms nobody.
    connection.on('error', () => connection.destroy())
    const [path, query] = (request.url ?? '').split('?')
    const start = this.#paths.get(path)?.(request, new URLSearchParams(query))
    if (!start) return void connection.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n')
    this.#server.handleUpgrade(request, connection, head, start)
  }

  close() {
    for (const client of this.#server.clients) client.terminate()
  }

  #welcome(socket: WebSocket, audience: Audience, token: string) {
    const others = this.#open.get(audience) ?? new Map<WebSocket, string>()
    this.#open.set(audience, others.set(socket, token))
    socket.on('close', () => {
      others.delete(socket)
      if (!others.size) this.#open.delete(audience)
    })
    socket.on('error', () => socket.terminate())
    socket.on('message', (message, isBinary) => {
      // Phones say nothing else, and nothing long: a megabyte of lists would hold everybody up.
      if (!isBinary && frameType(String(message).slice(0, 1000)) === 'ping') socket.send(JSON.stringify({ type: 'pong' }))
    })
    socket.send(JSON.stringify({ type: 'connected', data: { audience } }))
  }

  #send(audience: Audience, frame: Frame): number {
    // Where a login is over, as on a phone that got lost, nothing more is heard.
    const phones = [...this.#open.get(audience) ?? []].filter(([socket, token]) => this.tokens.read(token) || void socket.terminate())
    const text = JSON.stringify(frame)
    this.store.afterwards(() => phones.forEach(([socket]) => socket.send(text)))
    return phones.length
  }
}

function frameType(text: string): unknown {
  try {
    return (JSON.parse(text) as Frame | null)?.type
  } catch {
    return undefined
  }
}
