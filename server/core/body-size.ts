/** What phones send is held in memory while it is read and answered: how much of it may come at once is decided before it is read. */
import type { MiddlewareHandler } from 'hono'
import { addressOf } from './address'
import { refusal } from './answer'
import { Refusal } from './call'

const MEGABYTE = 1024 * 1024
export const BIGGEST_BODY = 20 * MEGABYTE
/** From everybody, and from one address: a whole quarter may share that of its mobile network. */
const AT_ONCE = 120 * MEGABYTE
const FROM_AN_ADDRESS = 60 * MEGABYTE
/** A login or an order always passes. */
const SMALL = 16 * 1024

export function limitBodies(proxies: string[]): MiddlewareHandler {
  const underWay = new Map<string, number>()
  const add = (who: string, size: number) => {
    const sum = (underWay.get(who) ?? 0) + size
    if (sum) underWay.set(who, sum)
    else underWay.delete(who)
  }
  return async (context, next) => {
    const { req } = context
    // Without a length it may become anything.
    const size = req.header('Transfer-Encoding') ? BIGGEST_BODY : Number(req.header('Content-Length') ?? 0)
    if (size <= SMALL) return next()
    if (size > BIGGEST_BODY) return refusal(context, new Refusal('内容过大', 413))
    const address = addressOf(context, proxies)
    const limits = [['everybody', AT_ONCE], [address, FROM_AN_ADDRESS]] as const
    if (limits.some(([who, most]) => (underWay.get(who) ?? 0) + size > most)) return refusal(context, new Refusal('现在上传的人太多，请稍后再试', 429))
    for (const [who] of limits) add(who, size)
    try {
      await next()
    } finally {
      for (const [who] of limits) add(who, -size)
    }
  }
}
