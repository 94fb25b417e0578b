/** An assistant that answers what a journey tells it to, in the pieces that it is told. */
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'

export const event = (type: string, data: unknown) => `data: ${JSON.stringify({ type, data })}\n\n`
export const delta = (content: string) => event('delta', { content })
export const done = (session_id = 's1') => event('done', { session_id, tokens_used: 3, model: 'script' })

type Script = (reply: ServerResponse) => unknown

export class ScriptedAssistant {
  /** The bodies of the questions that came, oldest first. */
  readonly questions: Record<string, unknown>[] = []
  #script: Script = reply => reply.end()
  #server = createServer(async (request, reply) => {
    const body = await request.setEncoding('utf8').reduce((text: string, piece: string) => text + piece, '')
    this.questions.push(JSON.parse(body))
    await this.#script(reply)
  })

  /** Stands in for the backend's own assistant on this page. */
  static async start(page: Page): Promise<ScriptedAssistant> {
    const assistant = new ScriptedAssistant()
    await new Promise<void>(resolve => assistant.#server.listen(0, '127.0.0.1', resolve))
    const { port } = assistant.#server.address() as AddressInfo
    await page.route('**/api/ai-chat/chat/stream', route => route.continue({ url: `http://127.0.0.1:${port}/` }))
    page.on('close', () => {
      assistant.#server.close()
      assistant.#server.closeAllConnections()
    })
    return assistant
  }

  /** How the next questions are answered; a text is the whole answer. */
  answers(script: Script | string) {
    this.#script = typeof script === 'string' ? reply => reply.end(script) : script
  }
}
