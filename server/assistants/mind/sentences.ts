/** Has the language model answer, and gives what it writes a sentence at a time: each is checked before anybody reads it. */
import { type ModelMessage, stepCountIs, streamText, type ToolSet } from 'ai'
import type { TownModel } from '../../tools/language-model'
import type { Turn } from '../talk/turn'
import { modest } from './modest'

export interface Asking {
  /** Whose talk it is: what was looked up in it stays at hand for the next question. */
  who: string
  system: string
  turns: Turn[]
  question: string
  tools: ToolSet
  /** Hears what was looked up, and what was not shown. */
  trace?: (line: string) => void
  /** Why a sentence may not be shown, by all that was looked up and said: then the model hears it. */
  fault: (sentence: string, known: string) => string | undefined
}

/** Phones give up on an answer in one piece after 30 seconds: whoever waits 8 for a word has 24 in all. */
const IN_ALL = 3
const MOST_STEPS = 6
/** Small models may say the same for ever. The sentence that reaches this length is the last. */
const LONGEST_ANSWER = 2000

const said = (role: 'user' | 'assistant', content: string): ModelMessage => ({ role, content })

/** What was looked up for the last answer of each talk, those that were silent for longest are forgotten first. */
const looked = new Map<string, string>()
const [TALKS, KEPT] = [500, 3000]

function remember(who: string, found: string) {
  const all = `${found}\n${looked.get(who) ?? ''}`
  looked.delete(who)
  // Whole results, the newest first.
  looked.set(who, all.length > KEPT ? all.slice(0, Math.max(all.lastIndexOf('\n', KEPT), 0)) || found.slice(0, KEPT) : all)
  if (looked.size > TALKS) looked.delete(looked.keys().next().value!)
}

/** Nothing comes where the model fails before it has said anything. */
export async function* sentences(model: TownModel, { who, turns, question, tools, ...asking }: Asking, gone?: AbortSignal): AsyncGenerator<string> {
  const late = new AbortController()
  const timer = setTimeout(() => late.abort(new Error('it wrote nothing in time')), model.patience)
  const signal = AbortSignal.any([late.signal, AbortSignal.timeout(model.patience * IN_ALL), ...gone ? [gone] : []])
  const bounded = modest(tools)
  const talk = [...turns.flatMap(({ question: asked, answer }) => [said('user', asked), said('assistant', answer)]), said('user', question)]
  // Another talk may have begun with the same question.
  if (!turns.length) looked.delete(who)
  const before = looked.get(who)
  const system = before ? `${asking.system}\n前面查到的，还可以用，新的在前：\n${before}` : asking.system
  const write = (messages: ModelMessage[], known: string) =>
    written(model, { ...asking, tools: bounded, system, messages, signal, known, heard: () => timer.refresh(), found: one => remember(who, one) })
  try {
    const wrong = yield* write(talk, system + JSON.stringify(talk))
    // What follows a wrong sentence speaks of the same: it is written again, once.
    if (wrong) yield* write([...talk, ...wrong.messages], wrong.known)
  } catch (error) {
    if (!gone?.aborted) model.failed(signal.aborted ? signal.reason : error)
  } finally {
    clearTimeout(timer)
    late.abort()
  }
}

/** A sentence ends with its signs and closing quotes, once something follows them. */
const WHOLE = /^[^]*?[。！？!?\n]+[”』）)\s]*(?=[^。！？!?\n”』）)\s])/
/** Anything else is no answer in this town. */
const WORDS = /[\p{Script=Han}\d]/u

interface Writing extends Omit<Asking, 'who' | 'turns' | 'question'> {
  /** Hears all that was looked up. */
  found: (text: string) => void
  messages: ModelMessage[]
  signal: AbortSignal
  known: string
  heard: () => void
}

/** Ends before the first sentence that has a fault, with what the model has to hear of it. What it wrote itself makes nothing known. */
async function* written(model: TownModel, { fault, known, heard, signal, trace, found: keep, ...asking }: Writing): AsyncGenerator<string, { messages: ModelMessage[]; known: string } | undefined> {
  let [found, told, begun] = ['', '', '']
  // By itself it would ask a server again that is away, for six seconds, and fill the log.
  const { fullStream } = streamText({ ...asking, model: model.model, stopWhen: stepCountIs(MOST_STEPS), temperature: 0.3, maxRetries: 0, abortSignal: signal, onError() {} })
  for await (const part of fullStream) {
    if (part.type === 'error') throw part.error
    if (part.type === 'abort') throw signal.reason
    if (part.type === 'tool-result') {
      found += JSON.stringify(part.output)
      keep(`${part.toolName}(${JSON.stringify(part.input)}): ${JSON.stringify(part.output)}`)
      trace?.(`${part.toolName}(${JSON.stringify(part.input)})\n  → ${JSON.stringify(part.output)}`)
    }
    if (part.type === 'text-delta') begun = told ? begun + part.text : (begun + part.text).trimStart()
    for (let sentence = sentenceOf(begun, part.type); sentence; sentence = sentenceOf(begun, part.type)) {
      const wrong = WORDS.test(sentence) ? fault(sentence, known + found) : '说中文'
      if (wrong) trace?.(`not shown: ${sentence.trim()} (${wrong})`)
      if (wrong) return { known: known + found, messages: [said('assistant', told + sentence), said('user', `（App没有显示“${sentence.trim()}”：${wrong}。从这一句起重新说，只说查到的：${found}）`)] }
      begun = begun.slice(sentence.length)
      told += sentence
      yield sentence
      if (told.length >= LONGEST_ANSWER) return undefined
      heard()
    }
  }
  return undefined
}

const sentenceOf = (begun: string, part: string) => part === 'text-end' ? begun : WHOLE.exec(begun)?.[0]
