/** The assistant of the home screen: it answers from the town's records, and says who answered. */
import { ne } from 'drizzle-orm'
import { streamSSE } from 'hono/streaming'
import type { Id } from '../../../src/types/id'
import { productRecord } from '../../catalog/products/record'
import { shopRecord } from '../../catalog/shops/record'
import { area, flat, get, post, secret, waitFor } from '../../core/area'
import { type Call, Refusal, refuse } from '../../core/call'
import { logFault } from '../../core/faults'
import { dayOf, MINUTE } from '../../core/town-time'
import { ownTurn } from '../../core/turns'
import { postRecord, serviceRecord } from '../../messaging/community/record'
import { LONGEST } from '../../tools/hearing/words'
import { modelFor } from '../../tools/language-model/answerer'
import { dangerFor } from './answer-resident'
import { type Asker, askerOf } from './asker'
import { answering, answerWhole, type Asking, RULES } from './model-or-rules'
import type { Answer } from './reply'
import { answerScan } from './scan'
import { guestQuestions as questions } from './tables'
import { toLogin } from './tell/pages'

interface Question {
  query: string
  region_name?: string
  session_id?: Id
  device_id?: Id
}

declare module '../../core/call' {
  interface Settings {
    /** Questions that a guest may ask in a day. */
    guestQuestions: number
    /** Milliseconds between two pieces of an answer, as if somebody typed. */
    answerPace: number
  }
}
declare module '../../core/calls' { interface Areas { assistant: typeof assistant } }
export const assistant = area({
  // What people ask the assistant, and hear, stays on their phones.
  aiChat: secret(waitFor(async (call: Call<Question>) => {
    const asked = questionOf(call)
    await ownTurn()
    return { ...asked, ...await answerWhole(asked, call.context.req.raw.signal) }
  }, (_, { told, by, asker, id }) => ({ ...cardsOf(told, asker), ai_reply: told.text, suggestions: told.suggestions, ...endOf(id, by) }))),
  aiChatStream: post(streamAnswer),
  aiChatScan: secret(waitFor(async (call: Call<{ region_name?: string; scan_info?: string; query?: string }>) => {
    limitGuests(call)
    const asker = askerOf(call)
    return { asker, told: await answerScan(asker, call.text('scan_info'), call.text('query'), asker.member?.guestDevice ? undefined : asker.member && modelFor(call)) }
  }, (_, { asker, told }) => flat({ ...cardsOf(told, asker), ai_reply: told.text }))),
  // Both flags stand for a model, whoever made it.
  aiConfigStatus: get(({ backend: { settings: { languageModel } } }: Call) => {
    const hasModel = Boolean(languageModel)
    return { has_qwen_key: hasModel, has_dashscope_key: hasModel, model: languageModel?.name ?? RULES }
  }),
})

const endOf = (session_id: string, model: string) => ({ session_id, tokens_used: 0, model })

/** Who asks what, in which talk, and who may answer. */
function questionOf(call: Call<Question>): Asking & { id: string } {
  const question = (call.text('query') || refuse('请先写下问题')).slice(0, LONGEST)
  const asker = askerOf(call)
  const { id, conversation } = call.backend.conversations.resume(call.text('session_id'), asker.member?.guestDevice ? undefined : asker.member?.id)
  // Whoever is in danger gets help, however much they have asked.
  const isMany = !dangerFor(question, conversation) && countQuestion(call) > MANY
  return { asker, question, id, conversation, model: isMany ? undefined : modelFor(call) }
}

/** After so many questions in a day plain rules answer: a model costs something. */
const MANY = 100

const isGuest = ({ caller, maybeMember: member }: Pick<Call, 'caller' | 'maybeMember'>) => !caller || member?.guestDevice !== undefined

/** In a minute, from one address: anybody can make up phones, and a hundred at once would hold up everybody. A whole quarter may share that of its mobile network. */
const GUESTS_QUESTIONS = 30

function limitGuests(call: Pick<Call, 'caller' | 'maybeMember' | 'address' | 'backend'>) {
  const passes = !isGuest(call) || call.backend.limits.allows(`questions from ${call.address}`, GUESTS_QUESTIONS, 1, MINUTE)
  if (!passes) refuse('现在提问的人太多，请过一分钟再问，或者先登录')
}

/** Guests ask a few questions a day, whether they chose to be guests or never logged in. */
function countQuestion(call: Call<{ device_id?: Id }>): number {
  limitGuests(call)
  const { maybeMember: member, store, backend: { settings } } = call
  const asker = member ? `member ${member.id}` : call.caller ? `${call.caller.kind} ${call.caller.id}` : `device ${call.shortText('device_id')}`
  const day = dayOf()
  store.remove(questions, ne(questions.day, day))
  const asked = store.first(questions, { asker, day }) ?? store.add(questions, { asker, day })
  if (isGuest(call) && asked.count >= settings.guestQuestions) refuse('今日对话次数已达上限，登录后可继续使用')
  store.change(questions, asked.id, { count: asked.count + 1 })
  return asked.count + 1
}

/** The groups of cards under the names of the scan chat. */
function cardsOf({ shops = [], products = [], services = [], posts = [], offers = [] }: Answer, { store, place }: Asker) {
  return {
    merchants: shops.map(shop => ({ ...shopRecord(store, shop, place), type: 'search_shop' })),
    products: products.map(product => ({ ...productRecord(store, product), type: 'search_product' })),
    services: services.map(service => serviceRecord(store, service, place)),
    posts: posts.map(post => postRecord(store, post)),
    coupons: offers,
  }
}

interface AnswerEvent { type: 'delta' | 'card' | 'suggestions' | 'done' | 'error'; data: Record<string, unknown> }

/** One or two characters at a time, with the sign that follows them. */
const piecesOf = (text: string) => text.match(/[^]{1,2}[，。：！？、”]*/gu) ?? []

/** As it is written; in the end the cards and chips that belong to it. */
async function* eventsOf(asked: Asking & { id: string }, gone: AbortSignal): AsyncGenerator<AnswerEvent> {
  const pieces = answering(asked, gone)
  for (;;) {
    const { done, value } = await pieces.next()
    if (!done) {
      if (typeof value === 'string') for (const content of piecesOf(value)) yield { type: 'delta', data: { content } }
      else yield { type: 'suggestions', data: { suggestions: value.slice(0, 3) } }
      continue
    }
    const { told, by } = value
    const { merchants, products } = cardsOf(told, asked.asker)
    const cards = products.length ? products : merchants
    if (cards.length) yield { type: 'card', data: { cards } }
    if (told.suggestions.length) yield { type: 'suggestions', data: { suggestions: told.suggestions.slice(0, 3) } }
    return yield { type: 'done', data: endOf(asked.id, by) }
  }
}

/** A refusal is an event too: the phone reads nothing else on this path. */
function refuseWith(message: string): AnswerEvent[] {
  const suggestions = message.includes('登录') ? [toLogin] : []
  return [{ type: 'suggestions', data: { suggestions } }, { type: 'error', data: { message } }]
}

function streamAnswer(call: Call<Question>): Response {
  const gone = new AbortController()
  const pace = call.backend.settings.answerPace
  let events: Iterable<AnswerEvent> | AsyncIterable<AnswerEvent>
  try {
    events = eventsOf(questionOf(call), gone.signal)
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
    events = refuseWith(refusal.message)
  }
  return streamSSE(call.context, async stream => {
    stream.onAbort(() => gone.abort())
    let written = 0
    for await (const event of events) {
      if (stream.aborted) return
      await stream.writeSSE({ data: JSON.stringify(event) })
      const { content } = event.data
      if (!pace || typeof content !== 'string') continue
      await stream.sleep(pace * breath(content) * UNHURRIED / (UNHURRIED + written))
      written += content.length
    }
  }, async (fault, stream) => {
    // The phone waits until it hears of an end.
    logFault('A streamed answer:', fault)
    for (const event of refuseWith('服务器开小差了，请稍后再试')) await stream.writeSSE({ data: JSON.stringify(event) })
  })
}

/** After so many characters it is written twice as fast, then three times: nobody waits for the end of a long answer. */
const UNHURRIED = 40

/** One rests at the end of a sentence, and a little at a comma. */
const breath = (piece: string) => /[。！？\n]/.test(piece) ? 5 : /[，：、]/.test(piece) ? 2.5 : 1
