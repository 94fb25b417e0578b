/** What phones send is held in memory while it is read and answered. How much that may be at once is decided while it comes: what is only announced takes no room. */
import type { MiddlewareHandler } from 'hono'
import { addressOf } from './address'
import { refusal } from './answer'
import { Refusal } from './call'

const MEGABYTE = 1024 * 1024
const BIGGEST_BODY = 20 * MEGABYTE
/** From everybody, and from one address: a whole quarter may share that of its mobile network. */
const AT_ONCE = 120 * MEGABYTE
const FROM_AN_ADDRESS = 60 * MEGABYTE
/** A login or an order always passes. */
const SMALL = 16 * 1024

export function takeBodies(proxies: string[]): MiddlewareHandler {
  const held = new Map<string, number>()
  const hold = (who: string, size: number) => {
    const sum = (held.get(who) ?? 0) + size
    if (sum) held.set(who, sum)
    else held.delete(who)
  }
  return async (context, next) => {
    const { req } = context
    const announced = Number(req.header('Content-Length') ?? 0)
    if (announced <= SMALL && !req.header('Transfer-Encoding') || !req.raw.body) return next()
    const tooBig = () => refusal(context, new Refusal('内容过大', 413))
    if (announced > BIGGEST_BODY) return tooBig()
    const limits = [['everybody', AT_ONCE], [addressOf(context, proxies), FROM_AN_ADDRESS]] as const
    let size = 0
    async function take() {
      const pieces: Uint8Array<ArrayBuffer>[] = []
      for await (const piece of req.raw.body!) {
        size += piece.length
        for (const [who] of limits) hold(who, piece.length)
        if (size > BIGGEST_BODY) return tooBig()
        if (limits.some(([who, most]) => held.get(who)! > most)) return refusal(context, new Refusal('现在上传的人太多，请稍后再试', 429))
        pieces.push(piece)
      }
      req.raw = new Request(req.raw, { body: new Blob(pieces) })
    }
    try {
      // Who leaves in the middle hears nothing of it.
      return await take().catch(() => refusal(context, new Refusal('内容没有传完', 400))) ?? await next()
    } finally {
      for (const [who] of limits) hold(who, -size)
    }
  }
}
