/** Phone numbers leave the town as signs, 〔电话1〕, and are put back into what the model writes: none is mistyped, and none is known outside. */
import type { LanguageModelMiddleware } from 'ai'

type Asking = Parameters<NonNullable<LanguageModelMiddleware['wrapGenerate']>>[0]
type Prompt = Asking['params']['prompt']
type Written = Awaited<ReturnType<Asking['doGenerate']>>['content'][number]
type Part = Awaited<ReturnType<Asking['doStream']>>['stream'] extends ReadableStream<infer Part> ? Part : never

/** 13800000004, +86 138 0000 0004, 0715-5550103, 400-123-4567. Those of three to five digits are everybody's: 120, 12345. */
export const PHONE = /(?<![\d.])(?:(?:\+?86[ -]?)?1[3-9]\d[ -]?\d{4}[ -]?\d{4}|0\d{2,3}[) -]?\d{7,8}|[48]00[ -]?\d{3}[ -]?\d{4})(?![\d.]\d)(?!\d)/g
/** Models like brackets of their own. A number of three digits in those is one to dial: （电话120）. */
const SIGN = /〔\s*电话\s*(\d+)\s*〕|[【[（(]\s*电话\s*(\d\d?)\s*[】\]）)]/g
const BEGUN = /[〔【[（(]\s*(?:电(?:话[\s\d]*)?)?$/

/** The same talk gets the same signs each time: they are numbered as they come. */
function hide(prompt: Prompt) {
  const phones: string[] = []
  const signOf = (phone: string) => `〔电话${phones.includes(phone) ? phones.indexOf(phone) + 1 : phones.push(phone)}〕`
  const hidden = JSON.parse(JSON.stringify(prompt), (_, value: unknown) => typeof value === 'string' ? value.replace(PHONE, signOf) : value) as Prompt
  const show = (text: string) => text.replace(SIGN, (sign, own?: string, other?: string) => phones[Number(own ?? other) - 1] ?? sign)
  return { prompt: hidden, show }
}

const shown = <Piece extends Written | Part>(piece: Piece, show: (text: string) => string): Piece =>
  piece.type === 'text' ? { ...piece, text: show(piece.text) } : piece.type === 'tool-call' ? { ...piece, input: show(piece.input) } : piece

/** The stream may cut a sign in two: its beginning waits for the rest. */
function showing(show: (text: string) => string) {
  let begun = ''
  return new TransformStream<Part, Part>({
    transform(part, further) {
      if (part.type === 'text-delta') {
        const text = begun + part.delta
        begun = BEGUN.exec(text)?.[0] ?? ''
        return further.enqueue({ ...part, delta: show(text.slice(0, text.length - begun.length)) })
      }
      if (part.type === 'text-end' && begun) further.enqueue({ type: 'text-delta', id: part.id, delta: begun })
      if (part.type === 'text-end') begun = ''
      further.enqueue(shown(part, show))
    },
  })
}

export const hiddenPhones: LanguageModelMiddleware = {
  specificationVersion: 'v3',
  async wrapGenerate({ model, params }) {
    const { prompt, show } = hide(params.prompt)
    const { content, ...rest } = await model.doGenerate({ ...params, prompt })
    return { ...rest, content: content.map(piece => shown(piece, show)) }
  },
  async wrapStream({ model, params }) {
    const { prompt, show } = hide(params.prompt)
    const { stream, ...rest } = await model.doStream({ ...params, prompt })
    return { ...rest, stream: stream.pipeThrough(showing(show)) }
  },
}
