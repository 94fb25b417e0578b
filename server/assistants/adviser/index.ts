/** The merchant's adviser: they answer from the shop's own records, by plain rules, and say so. What they can't answer is said too. */
import { useAi, whySpent } from '../../billing/ai-usage/quota'
import { area, inTurn, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { dangerIn } from '../../tools/hearing/danger'
import { LONGEST } from '../../tools/hearing/words'
import type { Turn } from '../talk/turn'
import { answerFor } from './answer'

declare module '../../core/calls' { interface Areas { adviser: typeof adviserAnswers } }
export const adviserAnswers = area({
  merchantAiAsk: post(inTurn((call: Call<Question>) => answerMerchant(call))),
})

/** Pages send no more of a talk. */
const REMEMBERED = 20
/** No list that is told gets longer. */
const LONGEST_ANSWER = 1000

interface Said { role?: unknown; content?: unknown }

/** The talk so far comes along under one of two names, the question itself last. */
export interface Question { question: string; history?: object[]; messages?: object[] }

/** For every page with an adviser. That the month's questions are used up is their answer too: of a refusal these pages show nothing. */
export function answerMerchant(call: Call<Question>, scene: 'query' | 'chat' = 'query') {
  const { store, ownShop: shop } = call
  const question = call.text('question').slice(0, LONGEST) || refuse('请输入问题')
  // Whoever is in danger gets help, whatever is used up.
  const spent = !dangerIn(question) && whySpent(store, shop.id, scene)
  if (spent) return { answer: spent }
  const { text, isAnswer } = answerFor({ store, shop, question }, talkOf(call))
  // What they can't answer costs nothing.
  if (isAnswer) useAi(store, shop.id, scene, question.slice(0, 50))
  return { answer: text }
}

/** Each question with its answer. */
function talkOf(call: Call<Question>): Turn[] {
  const talk = call.field('history') ?? call.field('messages')
  const turns: Turn[] = []
  for (const entry of Array.isArray(talk) ? talk.slice(-REMEMBERED) as (Said | null)[] : []) {
    if (typeof entry?.content !== 'string') continue
    if (entry.role === 'user') turns.push({ asked: entry.content.slice(0, LONGEST), answer: '' })
    else if (turns.length) turns.at(-1)!.answer = entry.content.slice(0, LONGEST_ANSWER)
  }
  return turns.slice(0, -1)
}
