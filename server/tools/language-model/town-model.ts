/** The town's language model as everybody asks it. Load it through `openModel`. */
import { createOpenAICompatible } from '@ai-sdk/openai-compatible'
import { extractReasoningMiddleware, generateText, jsonSchema, type LanguageModel, tool, wrapLanguageModel } from 'ai'
import { MINUTE } from '../../core/town-time'
import { hiddenPhones } from './hidden-phones'
import { Used } from './used'
import { type Fields, fill, type TextWish, type Wish, write } from './writing'

export interface Given {
  address: string
  name: string
  key?: string
  /** Whoever waits so many milliseconds for a word is answered by plain rules. */
  patience?: number
}

const OWN = /^(?:localhost|127\.|10\.|192\.168\.|172\.(?:1[6-9]|2\d|3[01])\.|\[(?:::1|f[cd]))/

/** What stands at the beginning is lost first where a server reads less than it was sent. The longest question has 9,000 tokens. */
const SECRET = '桂花'
const LONG = Array.from({ length: 650 }, (_, at) => `第${at + 1}条：淦河边今天有人散步，天气不错。`).join('\n')
const ROOM = 32768

/** Some servers load a model with the first question. */
const FIRST_PATIENCE = MINUTE

export class TownModel {
  readonly name: string
  readonly patience: number
  /** It runs within the operator's own network. */
  readonly isOwn: boolean
  /** For the functions of `ai`. Ask it only while it `isThere`, and tell `failed` what came of it. */
  readonly model: LanguageModel
  readonly #used = new Used()
  readonly #key?: string
  #restsUntil = 0

  constructor({ address, name, key, patience = 8000 }: Given) {
    this.name = name
    this.patience = patience
    this.isOwn = OWN.test(new URL(address).hostname)
    this.#key = key
    this.model = wrapLanguageModel({
      model: createOpenAICompatible({ name: 'town', baseURL: address, apiKey: key, includeUsage: true }).chatModel(name),
      // Plain servers send what a model thinks as part of what it says.
      middleware: [hiddenPhones, extractReasoningMiddleware({ tagName: 'think' }), this.#used.counts],
    })
  }

  get isThere() { return Date.now() >= this.#restsUntil }

  /** Whoever asks in the next minute doesn't wait for it. */
  failed(error: unknown) {
    const { statusCode } = error as { statusCode?: number }
    // Such as words that its maker forbids: it comes at once, and is about this one question.
    if (statusCode !== 400) this.#restsUntil = Date.now() + MINUTE
    console.warn(`语言模型出错，助手按规则回答了：${reasonOf(error)}。`)
  }

  /** Asks it for the first time, with as much to read as the longest question has, and tells the operator what came. */
  async tryOut(): Promise<string> {
    const begun = Date.now()
    try {
      const { toolCalls } = await generateText({
        model: this.model, prompt: `暗号是“${SECRET}”。\n${LONG}\n今天星期几？用 today 查，把最开头的暗号也填进去。`, maxRetries: 0, abortSignal: AbortSignal.timeout(FIRST_PATIENCE),
        tools: { today: tool({ description: '今天的日期和星期', inputSchema: jsonSchema<{ secret?: string }>({ type: 'object', properties: { secret: { type: 'string', description: '暗号' } } }) }) },
      })
      const answers = `语言模型 ${this.name} 可以用，回答用了 ${Math.round((Date.now() - begun) / 100) / 10} 秒`
      if (toolCalls.length && !JSON.stringify(toolCalls[0].input).includes(SECRET)) return `${answers}，但是看不到长问题的开头。请让它的服务器一次能读 ${ROOM} 个 token，Ollama 用 OLLAMA_CONTEXT_LENGTH=${ROOM}，见 docs/settings.md。`
      return toolCalls.length ? `${answers}。` : `${answers}，但是不会调用工具：这样的模型查不到城市的记录，也写不了文字。请换一个。`
    } catch (error) {
      this.#restsUntil = Date.now() + MINUTE
      const told = error instanceof Error ? error.message : String(error)
      return `语言模型 ${this.name} 没有回答，助手先按规则回答。原因：${this.#key ? told.replaceAll(this.#key, '…') : told}`
    }
  }

  /** Nothing where it fails, or writes too much or what isn't so. Handlers ask `written`. */
  write(wanted: TextWish) { return write(this, wanted) }
  fill<Name extends string>(wanted: Wish, fields: Fields<Name>) { return fill(this, wanted, fields) }

  /** One line for the log with what it did since the last one. */
  tellUsed(day: string) {
    const told = this.#used.take()
    if (told) console.log(`${day} 语言模型用了：${told}。`)
  }
}

/** Its server's own words may repeat what was asked, or the key. */
function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return '回答中断了'
  const { statusCode, cause } = error as { statusCode?: number; cause?: { code?: string } }
  if (statusCode) return `HTTP ${statusCode}`
  return cause?.code ?? (error.name.startsWith('AI_') ? error.name : error.message)
}
