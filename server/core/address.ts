/** Where a call comes from, and where the phone thinks that it went: with proxies on the way, they alone know both. */
import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context } from 'hono'

/** Of several proxies each adds whom it has heard; what stands before the first unknown one, anybody may have written. */
export function addressOf(context: Context, proxies: string[]): string {
  // Without a server nobody calls from anywhere.
  const heard = context.env?.incoming ? getConnInfo(context).remote.address : undefined
  const way = [...(context.req.header('X-Forwarded-For') ?? '').split(','), heard ?? ''].map(plain).filter(Boolean)
  return networkOf(way.findLast(address => !proxies.includes(address)) ?? way[0] ?? '')
}

/** The town's address on the phone that calls, such as "https://town.example": what is handed to it must lead back there. */
export function originOf(context: Context, proxies: string[]): string {
  const { protocol, host, origin } = new URL(context.req.url)
  const [toldProtocol, toldHost] = ['Proto', 'Host'].map(what => context.req.header(`X-Forwarded-${what}`)?.split(',')[0].trim())
  if (!toldProtocol && !toldHost || !proxies.includes(plain(getConnInfo(context).remote.address ?? ''))) return origin
  const told = `${toldProtocol || protocol.slice(0, -1)}://${toldHost || host}`
  return /^https?:/.test(told) && URL.canParse(told) ? new URL(told).origin : origin
}

/** An older address comes in the new form where the backend hears both. */
const plain = (address: string) => address.trim().replace(/^::ffff:/, '')

/** Of the new addresses one household has more than anybody can count: their first 56 bits name it. */
function networkOf(address: string): string {
  const [one, two, three, four = ''] = address.split('::')[0].split(':')
  return address.includes(':') ? [one, two, three, four.slice(0, -2)].join(':') : address
}
