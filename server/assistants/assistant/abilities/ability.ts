/** What the assistant can do besides looking for things. By which questions it knows an ability stands in `hearing/questions/residents`, under the same name. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Danger } from '../../../tools/hearing/danger'
import { answersOf } from '../../../tools/hearing/lessons'
import { Listener } from '../../../tools/hearing/listener'
import type { Said } from '../../../tools/hearing/said'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { callsHelp } from '../tell/suggestions'

/** What a resident asked, read once. */
export interface Question {
  text: string
  /** Their words as they are usually written. */
  words: string
  said: Said
  /** The same of each clause by itself. */
  clauses: Said[]
  /** What they asked before, where this goes on with it: "这个月呢". */
  earlier?: string
}

export interface Ability { answer: (asker: Asker, question: Question) => Answer }

/** What is told as it stands, with the chips that belong to it, or found out first. Where nothing is found, the next best is told. */
export type Telling = string | [text: string, ...chips: ChatSuggestion[]] | ((asker: Asker, question: Question) => Answer | undefined)

/** What belongs together, each answer under one question that must get it; the usual one comes first. */
interface Topic { answers: Record<string, Telling>; chips: ChatSuggestion[] }
export const topics = new Map<string, Topic>()

/** How else people ask for each stands in `hearing/questions/residents` under the same question: what a sentence is most like wins. */
export const answers = new Listener<string>('residents', undefined, 'residents-answers', whose => answersOf(whose).filter(({ wish }) => topics.has(wish)))

export function says(told: Topic['answers'], ...chips: ChatSuggestion[]): Ability {
  const topic = { answers: told, chips }
  for (const question of Object.keys(told)) topics.set(question, topic)
  return { answer: (asker, question) => tell(topic, asker, question) }
}

/** Numbers that an answer names are called with a tap. */
const dials = (text: string) => [...new Set(text.match(/(?<!\d)(?:1(?:10|19|20|22)|12\d{3}|9\d{4})(?!\d)/g))].map((phone): ChatSuggestion => ({ text: `打 ${phone}`, action: 'call_service', params: { phone }, display_type: 2 }))

/** "不想打电话", "不用微信": what they rule out isn't what they ask about. */
const RULED_OUT = /(?<=^|[ ，,])(?:我|又)?(?:不想|不用|不要|不是|不敢)[^ ，,]*[^ ，,吗不没行][ ，,]/g

/** So much more likely is an answer of the topic that they were heard to speak of. */
const OF_TOPIC = 3
/** Less likely than this, the usual one is meant. */
const LEAST = 0.5

function tell(topic: Topic, asker: Asker, question: Question): Answer {
  const heard = answers.hear(question.text.replace(RULED_OUT, '')).wishes.map(({ name, sure }) => ({ name, weight: topics.get(name) === topic ? sure * OF_TOPIC : sure }))
    .filter(({ weight }) => weight >= LEAST).sort((a, b) => b.weight - a.weight)
  for (const name of [...heard.map(({ name }) => name), Object.keys(topic.answers)[0]]) {
    const { answers: told, chips } = topics.get(name)!
    const telling = told[name]
    const answer = typeof telling === 'function' ? telling(asker, question) : { text: [telling].flat()[0] as string, suggestions: [telling].flat().slice(1) as ChatSuggestion[] }
    if (answer) return withChips(answer, [...dials(answer.text), ...chips])
  }
  throw new Error(`Nothing is said to ${question.text}`)
}

/** Each chip once, those of the answer itself first. */
const withChips = (answer: Answer, more: ChatSuggestion[]): Answer =>
  ({ ...answer, suggestions: [...answer.suggestions, ...more].filter(({ text }, at, all) => all.findIndex(other => other.text === text) === at) })

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => callsHelp(whom, phone)) })
