/** The merchant's adviser: they answer from the shop's own records, by the town's language model or by plain rules. What they can't answer is said too. */
import { useAi, whySpent } from '../../billing/ai-usage/quota'
import { area, ownTurn, post, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { LONGEST } from '../../tools/hearing/words'
import { modelFor } from '../../tools/language-model/answerer'
import { firstHelp } from '../mind/danger'
import type { Turn } from '../talk/turn'
import { answerMerchant, dangerFor } from './answer-merchant'

declare module '../../core/calls' { interface Areas { adviser: typeof adviserAnswers } }
export const adviserAnswers = area({
  merchantAiAsk: post(answersMerchant('query')),
})

/** Pages send no more of a talk. */
const REMEMBERED = 20
/** No list that is told gets longer. */
const LONGEST_ANSWER = 1000

interface Said { role?: unknown; content?: unknown }

/** The talk so far comes along under one of two names, the question itself last. */
export interface Question { question: string; history?: object[]; messages?: object[] }

type Scene = 'query' | 'chat'

/** For every page with an adviser. */
export function answersMerchant(scene: Scene) {
  return waitFor((call: Call<Question>) => askModel(call, scene), (call, told: string | undefined) => replyByRules(call, scene, told))
}

/** Who asks what, and whether the month's questions are used up. Whoever is in danger gets help, whatever is used up. */
function questionOf(call: Call<Question>, scene: Scene) {
  const { store, ownShop: shop } = call
  const question = call.text('question').slice(0, LONGEST) || refuse('请输入问题')
  const talk = talkOf(call)
  const danger = dangerFor(question, talk)
  return { store, shop, question, talk, danger, spent: danger ? undefined : whySpent(store, shop.id, scene) }
}

/** Nothing where plain rules must answer. In danger what helps surely comes first, unless it was told before. */
async function askModel(call: Call<Question>, scene: Scene): Promise<string | undefined> {
  await ownTurn()
  const { store, shop, question, talk, danger, spent } = questionOf(call, scene)
  const model = spent ? undefined : modelFor(call)
  if (!model?.isThere) return undefined
  const { adviseByModel } = await import('./by-model')
  const { now, rule } = firstHelp(danger, question, talk)
  const told = await adviseByModel(model, { store, shop: { ...shop } }, { turns: talk, question, danger: rule }, call.context.req.raw.signal)
  return told && now ? `${now.advice}\n${told}` : told
}

/** That the questions are used up is an answer too: of a refusal these pages show nothing. */
function replyByRules(call: Call<Question>, scene: Scene, told?: string) {
  const { store, shop, question, talk, danger, spent } = questionOf(call, scene)
  if (spent) return { answer: spent }
  const { text, isAnswer } = told ? { text: told, isAnswer: !danger } : answerMerchant({ store, shop, question }, talk)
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
    if (entry.role === 'user') turns.push({ question: entry.content.slice(0, LONGEST), answer: '' })
    else if (turns.length) turns.at(-1)!.answer = entry.content.slice(0, LONGEST_ANSWER)
  }
  return turns.slice(0, -1)
}
