/** What a request says: query and body together, whatever form the body has. */
import type { Context } from 'hono'
import { type Fields, Refusal } from './call'

/** Texts and records; only files may be bigger. */
const BIGGEST_TEXT = 1024 * 1024
/** No page sends a hundredth of it, and each costs more than its few bytes. */
const MOST_VALUES = 10_000

const tooMuch = () => new Refusal('内容过大', 413)

/** A key that comes twice counts once. */
export async function readFields({ req }: Context, body?: Buffer): Promise<Fields> {
  const tidy = tidying()
  const query = tidy(req.query()) as Fields
  if (!body?.length) return query
  const type = (req.header('Content-Type') ?? '').split(';')[0].trim().toLowerCase()
  const bringsFiles = type === 'multipart/form-data'
  if (!bringsFiles && body.length > BIGGEST_TEXT) throw tooMuch()
  if (bringsFiles || type === 'application/x-www-form-urlencoded') {
    if (countParts(body, bringsFiles ? '\r\n\r\n' : '&') > MOST_VALUES / 10) throw tooMuch()
    return { ...query, ...tidy(await req.parseBody().catch(() => { throw new Refusal('表单格式有误', 400) })) as Fields }
  }
  return { ...query, ...tidy(recordIn(new TextDecoder().decode(body))) as Fields }
}

function recordIn(text: string): object {
  try {
    const body: unknown = JSON.parse(text)
    if (body && typeof body === 'object' && !Array.isArray(body)) return body
  } catch {
    // Told below, as any other text that isn't a record.
  }
  throw new Refusal('请求格式有误', 400)
}

/** As far as it matters. */
function countParts(body: Buffer, between: string): number {
  let count = 1
  for (let at = body.indexOf(between); at >= 0 && count <= MOST_VALUES; at = body.indexOf(between, at + between.length)) count++
  return count
}

/** Marks that turn round what follows them, so that a name could change the price beside it; what ends a text early; and what a terminal obeys. */
const UNWANTED = /[\0-\x08\x0b\x0c\x0e-\x1f\x7f-\x9f\u202a-\u202e\u2066-\u2069]/g

function tidying() {
  let count = 0
  return function tidy(value: unknown): unknown {
    if (++count > MOST_VALUES) throw tooMuch()
    if (typeof value === 'string') return value.replace(UNWANTED, '')
    if (Array.isArray(value)) return value.map(tidy)
    if (!value || typeof value !== 'object' || value instanceof File) return value
    const names = Object.keys(value)
    if (names.length > MOST_VALUES) throw tooMuch()
    // A record that brings its own "toString" would break whatever puts it into words.
    return Object.fromEntries(names.filter(name => !(name in Object.prototype)).map(name => [name, tidy((value as Fields)[name])]))
  }
}
