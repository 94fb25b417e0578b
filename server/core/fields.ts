/** What a request says: query and body together, whatever form the body has. */
import type { Context } from 'hono'
import { type Fields, Refusal } from './call'

/** Texts and records; only files may be bigger. */
const BIGGEST_TEXT = 1024 * 1024

/** A key that comes twice counts once. */
export async function readFields(context: Context): Promise<Fields> {
  const { req } = context
  const query = tidy(req.query()) as Fields
  const type = req.header('Content-Type') ?? ''
  if (req.method === 'GET') return query
  if (!type.includes('multipart') && Number(req.header('Content-Length')) > BIGGEST_TEXT) {
    // Nobody reads the rest of it: the next request needs a new connection.
    context.header('Connection', 'close')
    throw new Refusal('内容过大', 413)
  }
  if (type.includes('form')) return { ...query, ...tidy(await req.parseBody().catch(() => { throw new Refusal('表单格式有误', 400) })) as Fields }
  const text = await req.text()
  if (!text) return query
  if (text.length > BIGGEST_TEXT) throw new Refusal('内容过大', 413)
  try {
    const body: unknown = JSON.parse(text)
    if (body && typeof body === 'object' && !Array.isArray(body)) return { ...query, ...tidy(body) as Fields }
  } catch {
    // Told below, as any other text that isn't a record.
  }
  throw new Refusal('请求格式有误', 400)
}

/** Marks that turn round what follows them, so that a name could change the price beside it; what ends a text early; and what a terminal obeys. */
const UNWANTED = /[\0-\x08\x0b\x0c\x0e-\x1f\x7f-\x9f\u202a-\u202e\u2066-\u2069]/g

function tidy(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(UNWANTED, '')
  if (Array.isArray(value)) return value.map(tidy)
  if (!value || typeof value !== 'object' || value instanceof File) return value
  // A record that brings its own "toString" would break whatever puts it into words.
  return Object.fromEntries(Object.entries(value).filter(([name]) => !(name in Object.prototype)).map(([name, inner]) => [name, tidy(inner)]))
}
