/*
 * Lets a question be put to either assistant from the command line, and prints what was looked up,
 * the answer and who gave it. With a shop the adviser answers as for its merchant, without one the
 * assistant answers as for a guest. The adviser's fallback from model to rules is made here; the
 * assistant's is left to `answerWhole`.
 */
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
    // Loaded only where a model is there.
    const { adviseByModel } = await import('../adviser/by-model')
    const text = await adviseByModel(model, { store, shop }, { turns: [], question, trace: line => trace.push(line) })
    // An empty answer falls through to the rules, and what the model had looked up until then is
    // still printed above theirs.
    if (text) return told(trace, text, model.name)
  }
  const { text, by } = await answerInPieces({ store, shop, question }, [])
  return told(trace, text, `按规则：${by}`)
}

async function askAssistant({ store, settings: { languageModel: model } }: Backend, question: string): Promise<string> {
  const trace: string[] = []
  const { told: answer, by } = await answerWhole({ asker: guestAt(store), question, conversation: newConversation(), model, trace: line => trace.push(line) })
  return told(trace, answer.text, answer.by ? `按规则：${answer.by}` : by)
}

export default {
  ask: {
    usage: '[店铺] \'问题\'',
    does: '试一试AI助手怎么回答；写上店铺，就像它的商户在问。后面附上它查了什么',
    // With two arguments the first is the shop, with one it is the question. With none the default
    // is evaluated, and refuses.
    wait: (backend, ...[one = refuse('问什么？例如 npm run town -- ask \'附近有什么好吃的\'，或者 npm run town -- ask 12 \'昨天收了多少\''), question]) => question ? askAdviser(backend, one, question) : askAssistant(backend, one),
  },
} satisfies Commands
