/** What the language model reads and writes: its maker is paid by that. */
import type { LanguageModelMiddleware } from 'ai'

/**
 * Taken from the middleware's own signature, so the shape of `usage` follows the library.
 */
type Result = Awaited<ReturnType<Parameters<NonNullable<LanguageModelMiddleware['wrapGenerate']>>[0]['doGenerate']>>

export class Used {
  #requests = 0
  #tokens = 0
  /** Of what its server told no tokens, and of what broke off. */
  #characters = 0

  readonly counts: LanguageModelMiddleware = {
    specificationVersion: 'v3',
    wrapGenerate: async ({ doGenerate, params }) => {
      const end = this.#begin(params.prompt)
      const result = await doGenerate()
      end(result.usage, result.content)
      return result
    },
    wrapStream: async ({ doStream, params }) => {
      const end = this.#begin(params.prompt)
      const { stream, ...rest } = await doStream()
      let written = ''
      return { ...rest, stream: stream.pipeThrough(new TransformStream({
        transform(part, further) {
          // Text, reasoning and tool input all come as deltas; they matter only if the finish part
          // names no input tokens.
          if ('delta' in part) written += part.delta
          if (part.type === 'finish') end(part.usage, written)
          further.enqueue(part)
        },
      })) }
    },
  }

  /**
   * Books the prompt as characters before the call, so one that throws or never finishes still
   * counts. The function it returns settles the call: 1,200 characters answered with 400 tokens in
   * and 50 out leave 0 characters and 450 tokens.
   */
  #begin(prompt: unknown) {
    const read = JSON.stringify(prompt).length
    this.#requests++
    this.#characters += read
    return ({ inputTokens, outputTokens }: Result['usage'], written: unknown) => {
      if (inputTokens.total === undefined) return void (this.#characters += JSON.stringify(written).length)
      this.#characters -= read
      this.#tokens += inputTokens.total + (outputTokens.total ?? 0)
    }
  }

  /** And begins anew. */
  take(): string | undefined {
    if (!this.#requests) return undefined
    // A count of zero is falsy and drops out below, so the line names only what there was.
    const told = [`${this.#requests} 次请求`, this.#tokens && `${this.#tokens} 个 token`, this.#characters && `另有 ${this.#characters} 个字没有说明是多少 token`]
    this.#requests = this.#tokens = this.#characters = 0
    return told.filter(Boolean).join('，')
  }
}
