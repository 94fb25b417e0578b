/** HTTP as the phone does it: any reply succeeds, whatever its status; a failure is a text. */
export type Fields = Record<string, unknown>
export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'PATCH'

export interface RequestOptions {
  url: string
  method?: Method
  data?: Fields
  headers?: Record<string, string>
  /** How the fields travel; by default POST and PATCH send JSON, PUT and DELETE a form. */
  encoding?: 'json' | 'form'
  timeout?: number
  signal?: AbortSignal
}

export interface HttpReply<T> { statusCode: number; data: T }

const DEFAULT_TIMEOUT = 60000
const NETWORK_ERROR = '网络错误'
export const TIMED_OUT = '请求超时'
/** Whether no answer came at all: nobody has said why. */
export const isLost = (cause: unknown) => cause === NETWORK_ERROR || cause === TIMED_OUT

export async function request<T = unknown>(options: RequestOptions): Promise<HttpReply<T>> {
  const { method = 'GET', data = {}, headers = {}, timeout = DEFAULT_TIMEOUT } = options
  const asJson = (options.encoding ?? (method === 'POST' || method === 'PATCH' ? 'json' : 'form')) === 'json'
  const inQuery = method === 'GET'

  const response = await send(inQuery ? withQuery(options.url, data) : options.url, {
    method,
    headers: inQuery ? headers : { 'Content-Type': asJson ? 'application/json' : 'application/x-www-form-urlencoded', ...headers },
    body: inQuery ? undefined : asJson ? JSON.stringify(data) : new URLSearchParams(formEntries(data)).toString(),
  }, timeout, options.signal)
  return { statusCode: response.status, data: parse(response.text) as T }
}

type StreamOptions = Pick<RequestOptions, 'url' | 'data' | 'headers'> & { signal: AbortSignal }

/** A line that was lost in a lift says nothing, not even that it is lost. */
const LONGEST_SILENCE = 60000

/** Sends fields as JSON and gives the reply's text piece by piece while it grows, whatever its status and however long it takes. */
export async function* streamText({ url, data, headers, signal }: StreamOptions): AsyncGenerator<string> {
  const decoder = new TextDecoder()
  const line = new AbortController()
  const heard = async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
    const silence = setTimeout(() => line.abort(), LONGEST_SILENCE)
    return answer.catch(() => { throw NETWORK_ERROR }).finally(() => clearTimeout(silence))
  }
  const response = await heard(fetch(url, {
    method: 'POST', headers: { 'Content-Type': 'application/json', ...headers }, body: JSON.stringify(data), signal: ended(line, signal),
  }))
  const reader = response.body?.getReader()
  for (;;) {
    const piece = reader && await heard(reader.read())
    if (!piece?.value) return
    yield decoder.decode(piece.value, { stream: true })
  }
}

interface UploadOptions {
  url: string
  /** An address of a local file, as the pickers and the recorder give it. */
  filePath: string
  name?: string
  formData?: Fields
  headers?: Record<string, string>
  timeout?: number
  signal?: AbortSignal
}

/** Sends a local file; the reply comes as text, which the caller parses. */
export async function uploadFile(options: UploadOptions): Promise<HttpReply<string>> {
  const body = new FormData()
  for (const [name, value] of formEntries(options.formData ?? {})) body.append(name, value)
  const file = await readFile(options.filePath)
  body.append(options.name ?? 'file', file, fileName(file))
  const response = await send(options.url, { method: 'POST', headers: options.headers, body }, options.timeout ?? DEFAULT_TIMEOUT, options.signal)
  return { statusCode: response.status, data: response.text }
}

export async function readFile(path: string): Promise<Blob> {
  try {
    return await (await fetch(path)).blob()
  } catch {
    throw '文件读取失败'
  }
}

/** Ends after `timeout` ms, or with `signal` when that comes first. */
export function atMost(timeout: number, signal?: AbortSignal): AbortSignal {
  const patience = new AbortController()
  setTimeout(() => patience.abort(new DOMException(TIMED_OUT, 'TimeoutError')), timeout)
  return ended(patience, signal)
}

/** Ends with whichever comes first. Phones of 2023 have no function for it. */
function ended(own: AbortController, signal?: AbortSignal): AbortSignal {
  if (signal?.aborted) own.abort(signal.reason)
  signal?.addEventListener('abort', () => own.abort(signal.reason), { once: true, signal: own.signal })
  return own.signal
}

async function send(url: string, init: RequestInit, timeout: number, signal?: AbortSignal) {
  try {
    const response = await fetch(url, { ...init, signal: atMost(timeout, signal) })
    return { status: response.status, text: await response.text() }
  } catch (error) {
    throw error instanceof DOMException && error.name === 'TimeoutError' ? TIMED_OUT : NETWORK_ERROR
  }
}

/** An address with its fields, for the server or for a page: each value is encoded, absent ones are left out. */
export function withQuery(url: string, data: Fields): string {
  // A page decodes its values as parts of an address, where "+" is no blank.
  const query = new URLSearchParams(formEntries(data)).toString().replaceAll('+', '%20')
  if (!query) return url
  return url + (url.includes('?') ? '&' : '?') + query
}

/** Absent fields are left out; lists and records travel as JSON text. */
function formEntries(data: Fields): [string, string][] {
  return Object.entries(data)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)])
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function fileName(file: Blob) {
  if (file instanceof File) return file.name
  const extension = file.type.split('/')[1]?.replace(/[^a-z0-9].*/, '') || 'bin'
  return `file.${extension === 'jpeg' ? 'jpg' : extension}`
}
