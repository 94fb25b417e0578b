/** The assistant: it answers from the town's records by plain rules, and says so. */
import { ne } from 'drizzle-orm'
import { streamSSE } from 'hono/streaming'
import type { Id } from '../../../src/types/id'
import { productRecord } from '../../catalog/products/record'
import { shopRecord } from '../../catalog/shops/record'
import { area, flat, get, inTurn, post } from '../../core/area'
import { type Call, Refusal, refuse } from '../../core/call'
import { dayOf } from '../../core/town-time'
import { postRecord, serviceRecord } from '../../messaging/community/record'
import { LONGEST } from '../../tools/hearing/words'
import { answer } from './answer'
import { type Asker, askerOf } from './asker'
import { dangerHeard } from './hear/wishes'
import type { Answer } from './reply'
import { answerScan } from './scan'
import { guestQuestions } from './tables'
import { toLogin } from './tell/pages'

const MODEL = '本地规则助手'

interface Question {
  query: string
  region_name?: string
  session_id?: Id
  device_id?: Id
}

declare module '../../core/calls' { interface Areas { assistant: typeof assistant } }
export const assistant = area({
  aiChat: post(inTurn((call: Call<Question>) => {
    const { asker, told, end } = answerQuestion(call)
    return { ...cardsOf(told, asker), ai_reply: spoken(told), suggestions: told.suggestions, ...end }
  })),
  aiChatStream: post(inTurn(streamAnswer)),
  aiChatScan: post((call: Call<{ region_name?: string; scan_info?: string; query?: string }>) => {
    const asker = askerOf(call)
    const told = answerScan(asker, call.text('scan_info'), call.text('query'))
    return flat({ ...cardsOf(told, asker), ai_reply: spoken(told) })
  }),
  aiConfigStatus: get(({ backend: { settings: { languageModel } } }: Call) => ({ has_qwen_key: Boolean(languageModel), has_dashscope_key: Boolean(languageModel), model: languageModel?.name ?? MODEL })),
})

/** What a sentence ends with may be missing on record, or bring its own full stop along. */
const spoken = ({ text }: Answer) => text.replace(/[：，。]+。/g, '。').replace(/(?<!\d)(\d{4})-(\d\d)-(\d\d)(?!\d)/g, (_, ...day: string[]) => spokenDay(...day.slice(0, 3).map(Number)))

/** "明年3月7日" */
function spokenDay(year = 0, month = 0, day = 0) {
  const away = year - new Date().getFullYear()
  return `${{ [-1]: '去年', 0: '', 1: '明年' }[away] ?? `${year}年`}${month}月${day}日`
}

function answerQuestion(call: Call<Question>) {
  const question = call.text('query') || refuse('请先写下问题')
  // Whoever is in danger gets help, however much they have asked.
  if (!dangerHeard(question.slice(0, LONGEST))) countGuest(call)
  const asker = askerOf(call)
  const { id, conversation } = call.backend.conversations.resume(call.text('session_id'), asker.member?.guestDevice ? undefined : asker.member?.id)
  return { asker, told: answer(asker, question, conversation), end: { session_id: id, tokens_used: 0, model: MODEL } }
}

/** Guests ask a few questions a day, whether they chose to be guests or never logged in. */
function countGuest(call: Call<{ device_id?: Id }>) {
  const { maybeMember: member, store } = call
  if (call.caller && !member?.guestDevice) return
  const asker = member ? `member ${member.id}` : `device ${call.shortText('device_id')}`
  const day = dayOf()
  store.remove(guestQuestions, ne(guestQuestions.day, day))
  const asked = store.first(guestQuestions, { asker, day }) ?? store.add(guestQuestions, { asker, day })
  if (asked.count >= call.backend.settings.guestQuestions) refuse('今日对话次数已达上限，登录后可继续使用')
  store.change(guestQuestions, asked.id, { count: asked.count + 1 })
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

/** A refusal is an event too: the phone reads nothing else on this path. */
function eventsOf(call: Call<Question>): AnswerEvent[] {
  try {
    const { asker, told, end } = answerQuestion(call)
    const { merchants, products } = cardsOf(told, asker)
    const cards = products.length ? products : merchants
    return [
      ...piecesOf(spoken(told)).map((content): AnswerEvent => ({ type: 'delta', data: { content } })),
      ...cards.length ? [{ type: 'card' as const, data: { cards } }] : [],
      ...told.suggestions.length ? [{ type: 'suggestions' as const, data: { suggestions: told.suggestions.slice(0, 3) } }] : [],
      { type: 'done', data: end },
    ]
  } catch (refusal) {
    if (refusal instanceof Refusal) return refuseWith(refusal.message)
    throw refusal
  }
}

function refuseWith(message: string): AnswerEvent[] {
  const suggestions = message.includes('登录') ? [toLogin] : []
  return [{ type: 'suggestions', data: { suggestions } }, { type: 'error', data: { message } }]
}

/** One or two characters at a time, with the sign that follows them. */
const piecesOf = (text: string) => text.match(/[^]{1,2}[，。：！？、”]*/gu) ?? []

function streamAnswer(call: Call<Question>): Response {
  const events = eventsOf(call)
  const pace = call.backend.settings.answerPace
  return streamSSE(call.context, async stream => {
    for (const event of events) {
      if (stream.aborted) return
      await stream.writeSSE({ data: JSON.stringify(event) })
      const { content } = event.data
      if (pace && typeof content === 'string') await stream.sleep(pace * breath(content))
    }
  })
}

/** One rests at the end of a sentence, and a little at a comma. */
const breath = (piece: string) => /[。！？\n]/.test(piece) ? 5 : /[，：、]/.test(piece) ? 2.5 : 1
