/** Who answers a resident: in danger first help at once, then the language model; plain rules where there is none, or where it fails. */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { TownModel } from '../../tools/language-model'
import { firstHelp } from '../mind/danger'
import { inDanger } from './abilities/ability'
import { answerResident, dangerFor, noteTurn } from './answer-resident'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import type { Answer } from './reply'
import { toldDays } from './tell/days'

export const RULES = '本地规则助手'

export interface Asking {
  asker: Asker
  question: string
  conversation: Conversation
  /** Only where one may answer them. */
  model?: TownModel
  /** Hears what a model looked up. */
  trace?: (line: string) => void
}

/** What can be shown at once, and in the end all of it. */
export async function* answering({ asker, question, conversation, model, trace }: Asking, gone?: AbortSignal): AsyncGenerator<string | ChatSuggestion[], { told: Answer; by: string }> {
  if (model?.isThere) {
    const { now, before, rule } = firstHelp(dangerFor(question, conversation), question, conversation.turns)
    const help = now && inDanger(now)
    if (help) {
      yield help.text
      yield help.suggestions
    }
    const { answerByModel, withCards } = await import('./by-model')
    const talk = { who: conversation.id, turns: conversation.turns, question, danger: rule, leads: [], trace }
    let text = ''
    for await (const sentence of answerByModel(model, asker, talk, gone)) {
      yield text || !help ? sentence : `\n${sentence}`
      text += sentence
    }
    if (text || help) {
      const told = withCards(asker, text, talk.leads)
      const whole = help ? `${help.text}\n${text}` : text
      noteTurn(conversation, question, whole)
      // Later the first call is enough: few buttons fit, and some lead to what the answer speaks of.
      const calls = help?.suggestions ?? (before ? inDanger(before).suggestions.slice(0, 1) : [])
      const others = told.suggestions.filter(({ params }) => !params?.phone || !calls.some(call => call.params?.phone === params.phone))
      return { told: { ...told, text: whole, suggestions: [...calls, ...others] }, by: text ? model.name : RULES }
    }
  }
  const told = toldDays(answerResident(asker, question, conversation))
  yield told.text
  return { told, by: RULES }
}

/** The same in one piece. */
export async function answerWhole(asking: Asking, gone?: AbortSignal): Promise<{ told: Answer; by: string }> {
  const pieces = answering(asking, gone)
  for (;;) {
    const { done, value } = await pieces.next()
    if (done) return value
  }
}
