/** A language model that plays a script: it speaks the chat-completions protocol, in one piece and as a stream. */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

export interface Line {
  /** Written in these pieces. */
  text?: string | string[]
  calls?: { name: string; input: object }[]
  /** What comes after the last piece in place of a proper end. */
  then?: 'breaks off' | 'falls silent'
  /** A refusal, with its text. */
  status?: number
  /** Read and written together; none tells none. */
  tokens?: number
}

export interface Asked {
  model: string
  stream?: boolean
  messages: { role: string; content: string | null }[]
  tools?: { function: { name: string; description: string } }[]
}

export class PlayedModel {
  /** What came, oldest first. */
  readonly asked: Asked[] = []
  /** The keys that came with it. */
  readonly keys: (string | undefined)[] = []
  #lines: (Line | ((asked: Asked) => Line))[] = []
  #server = createServer((request, reply) => void this.#answer(request, reply))

  static async start(): Promise<PlayedModel> {
    const played = new PlayedModel()
    await new Promise<void>(resolve => played.#server.listen(0, '127.0.0.1', resolve))
    return played
  }

  get address() { return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}/v1` }

  /** One line for each request to come. */
  plays(...lines: (Line | ((asked: Asked) => Line))[]) { this.#lines = lines }

  close() {
    this.#server.close()
    this.#server.closeAllConnections()
  }

  async #answer(request: IncomingMessage, reply: ServerResponse) {
    const asked = JSON.parse(await request.setEncoding('utf8').reduce((text: string, piece: string) => text + piece, '')) as Asked
    this.asked.push(asked)
    this.keys.push(request.headers.authorization)
    const line = this.#lines.shift() ?? { status: 500, text: 'The script has ended.' }
    play(typeof line === 'function' ? line(asked) : line, asked, reply)
  }
}

function play({ text = [], calls, then, status, tokens }: Line, { model, stream }: Asked, reply: ServerResponse) {
  const pieces = [text].flat()
  const usage = tokens === undefined ? undefined : { prompt_tokens: tokens - 1, completion_tokens: 1, total_tokens: tokens }
  const tool_calls = calls?.map(({ name, input }, index) => ({ index, id: `call-${index}`, type: 'function', function: { name, arguments: JSON.stringify(input) } }))
  const finish_reason = calls ? 'tool_calls' : 'stop'
  const end = (last: string) => then === 'breaks off' ? reply.destroy() : then !== 'falls silent' && reply.end(last)

  reply.setHeader('Content-Type', stream && !status ? 'text/event-stream' : 'application/json')
  if (status) return reply.writeHead(status).end(JSON.stringify({ error: { message: pieces.join('') } }))
  if (!stream) return end(JSON.stringify({ id: '1', created: 1, model, choices: [{ index: 0, message: { role: 'assistant', content: pieces.join(''), tool_calls }, finish_reason }], usage }))

  const send = (choices: object[]) => reply.write(`data: ${JSON.stringify({ id: '1', object: 'chat.completion.chunk', created: 1, model, choices, usage: choices.length ? undefined : usage })}\n\n`)
  reply.flushHeaders()
  for (const content of pieces) send([{ index: 0, delta: { role: 'assistant', content } }])
  if (tool_calls) send([{ index: 0, delta: { role: 'assistant', tool_calls } }])
  if (!then) {
    send([{ index: 0, delta: {}, finish_reason }])
    send([])
  }
  end('data: [DONE]\n\n')
}
