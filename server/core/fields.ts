/** What a request says: query and body together, whatever form the body has. */
import type { Context } from 'hono'
import { type Fields, Refusal, refuse } from './call'

/** Texts and records; only files may be bigger. */
const BIGGEST_TEXT = 1024 * 1024
/** No page sends a hundredth of it, and each costs more than its few bytes. */
const MOST_VALUES = 10_000
const MOST_PARTS = 1000
/** What names a part of a form. */
const LONGEST_HEAD = 1000

const tooMuch = () => new Refusal('内容过大', 413)
const oddForm = () => refuse('表单格式有误', 400)

/** A key that comes twice counts once. */
export async function readFields({ req }: Context, body?: Buffer<ArrayBuffer>): Promise<Fields> {
  const tidy = tidying()
  const query = tidy(req.query()) as Fields
  if (!body?.length) return query
  const type = req.header('Content-Type') ?? ''
  const boundary = /^multipart\/form-data;.*boundary="?([^";]+)/i.exec(type)?.[1]
  if (boundary) checkParts(body, `--${boundary}`)
  else if (body.length > BIGGEST_TEXT) throw tooMuch()
  const isForm = boundary || /^application\/x-www-form-urlencoded/i.test(type)
  return { ...query, ...tidy(isForm ? await formIn(body, type) : recordIn(body)) as Fields }
}

/** Whoever reads a form takes a second for some megabytes of its heads. */
function checkParts(body: Buffer, between: string) {
  for (let at = 0, count = 0; at >= 0; at = body.indexOf(between, at + between.length)) {
    const head = body.subarray(at, at + LONGEST_HEAD)
    if (++count > MOST_PARTS || !head.includes('\r\n\r\n') && head.length === LONGEST_HEAD) oddForm()
  }
}

const formIn = async (body: Buffer<ArrayBuffer>, type: string): Promise<object> =>
  Object.fromEntries(await new Response(body, { headers: { 'Content-Type': type } }).formData().catch(oddForm))

function recordIn(body: Buffer): object {
  try {
    const record: unknown = JSON.parse(new TextDecoder().decode(body))
    if (record && typeof record === 'object' && !Array.isArray(record)) return record
  } catch {
    // Told below, as any other text that isn't a record.
  }
  return refuse('请求格式有误', 400)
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
    // A record that brings its own "toString" would break whatever puts it into words.
    return Object.fromEntries(Object.entries(value).filter(([name]) => !(name in Object.prototype)).map(([name, inner]) => [name, tidy(inner)]))
  }
}
