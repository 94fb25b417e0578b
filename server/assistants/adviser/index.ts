/** The merchant's adviser: they answer from the shop's own records, by the town's language model or by plain rules. What they can't answer is said too. */
import { useAi, whySpent } from '../../billing/ai-usage/quota'
import { area, post, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { LONGEST } from '../../tools/hearing/words'
import { modelFor } from '../../tools/language-model/answerer'
import { firstHelp } from '../mind/danger'
import type { Turn } from '../talk/turn'
import { answerInPieces, dangerFor, type Told } from './answer-merchant'

declare module '../../core/calls' { interface Areas { adviser: typeof adviserAnswers } }
export const adviserAnswers = area({
  merchantAiAsk: post(answersMerchant('query')),
})

/** Pages send no more of a talk. */
const REMEMBERED = 20
/** No list that is told gets longer. */
const LONGEST_ANSWER = 1000

type Advice = Pick<Told, 'text' | 'isAnswer'>
interface Said { role?: unknown; content?: unknown }

/** The talk so far comes along under one of two names, the question itself last. */
export interface Question { question: string; history?: object[]; messages?: object[] }

type Scene = 'query' | 'chat'

/** For every page with an adviser. */
export function answersMerchant(scene: Scene) {
  return waitFor((call: Call<Question>) => advise(call, scene), (call, told: Advice | undefined) => reply(call, scene, told))
}

/** Who asks what, and whether the month's questions are used up. Whoever is in danger gets help, whatever is used up. */
function questionOf(call: Call<Question>, scene: Scene) {
  const { store, ownShop: shop } = call
  const question = call.text('question').slice(0, LONGEST) || refuse('请输入问题')
  const talk = talkOf(call)
  const danger = dangerFor(question, talk)
  return { store, shop, question, talk, danger, spent: danger ? undefined : whySpent(store, shop.id, scene) }
}

/** By the town's language model, or by plain rules where there is none or it fails. Nothing where the questions are used up. */
async function advise(call: Call<Question>, scene: Scene): Promise<Advice | undefined> {
  const asked = questionOf(call, scene)
  if (asked.spent) return undefined
  const text = await askModel(call, asked)
  return text ? { text, isAnswer: !asked.danger } : answerInPieces(asked, asked.talk)
}

/** Nothing where plain rules must answer. In danger what helps surely comes first, unless it was told before. */
async function askModel(call: Call<Question>, { store, shop, question, talk, danger }: ReturnType<typeof questionOf>): Promise<string | undefined> {
  const model = modelFor(call)
  if (!model?.isThere) return undefined
  const { adviseByModel } = await import('./by-model')
  const { now, rule } = firstHelp(danger, question, talk)
  const told = await adviseByModel(model, { store, shop: { ...shop } }, { turns: talk, question, danger: rule }, call.context.req.raw.signal)
  return told && now ? `${now.advice}\n${told}` : told
}

/** That the questions are used up is an answer too: of a refusal these pages show nothing. */
function reply(call: Call<Question>, scene: Scene, told?: Advice) {
  const { store, shop, question, spent } = questionOf(call, scene)
  if (!told || spent) return { answer: spent }
  // What they can't answer costs nothing.
  if (told.isAnswer) useAi(store, shop.id, scene, question.slice(0, 50))
  return { answer: told.text }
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
