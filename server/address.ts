/** Where a call comes from, for what is limited by address. */
import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context } from 'hono'

/** Of several proxies each adds whom it has heard; what stands before the first unknown one, anybody may have written. */
export function addressOf(context: Context, proxies: string[]): string {
  const way = [...(context.req.header('X-Forwarded-For') ?? '').split(','), getConnInfo(context).remote.address ?? ''].map(plain).filter(Boolean)
  return networkOf(way.findLast(address => !proxies.includes(address)) ?? way[0] ?? '')
}

/** An older address comes in the new form where the backend hears both. */
const plain = (address: string) => address.trim().replace(/^::ffff:/, '')

/** Of the new addresses one household has more than anybody can count: their first half names it. */
const networkOf = (address: string) => address.includes(':') ? address.split('::')[0].split(':').slice(0, 4).join(':') : address
