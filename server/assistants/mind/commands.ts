import type { Backend } from '../../core/call'
import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { answerInPieces } from '../adviser/answer-merchant'
import { guestAt } from '../assistant/asker'
import { newConversation } from '../assistant/conversations'
import { answerWhole } from '../assistant/model-or-rules'

/** What the language model looked up, and the answer with who gave it. */
const told = (trace: string[], text: string, by: string) => [...trace, '', text, `(${by})`].join('\n').trim()

async function askAdviser(backend: Backend, login: string, question: string): Promise<string> {
  const { store, settings: { languageModel: model } } = backend
  const shop = { ...shopNamed(backend, login) }
  const trace: string[] = []
  if (model?.isThere) {
    const { adviseByModel } = await import('../adviser/by-model')
    const text = await adviseByModel(model, { store, shop }, { turns: [], question, trace: line => trace.push(line) })
    if (text) return told(trace, text, model.name)
  }
  const { text, by } = await answerInPieces({ store, shop, question }, [])
  return told(trace, text, `plain rules: ${by}`)
}

async function askAssistant({ store, settings: { languageModel: model } }: Backend, question: string): Promise<string> {
  const trace: string[] = []
  const { told: answer, by } = await answerWhole({ asker: guestAt(store), question, conversation: newConversation(), model, trace: line => trace.push(line) })
  return told(trace, answer.text, answer.by ? `plain rules: ${answer.by}` : by)
}

export default {
  ask: {
    usage: '[SHOP] "QUESTION"',
    does: 'answers as the assistant does to somebody without a login, or as a shop’s adviser; with a language model it shows what was looked up, else which rule answered',
    wait: (backend, ...[one = refuse('Ask something: `ask "附近有什么好吃的"`, or `ask anjiacha "昨天收了多少"`.'), question]) => question ? askAdviser(backend, one, question) : askAssistant(backend, one),
  },
} satisfies Commands
