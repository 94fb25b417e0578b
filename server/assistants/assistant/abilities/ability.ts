/** What the assistant can do besides looking for things. By which questions it knows an ability stands in `hearing/questions/residents`, under the same name. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Danger } from '../../../tools/hearing/danger'
import { FixedAnswers } from '../../fixed-answers'
import type { Asker } from '../asker'
import type { Answer } from '../reply'
import { callsHelp } from '../tell/suggestions'
import type { Ability, Question, Telling } from './telling'

/** What is told as it stands, with the chips that belong to it, or found out first. Where nothing is found, the next best is told. */
type Told = string | [text: string, ...chips: ChatSuggestion[]] | Telling

interface Topic { answers: Record<string, Told>; chips: ChatSuggestion[] }
export const fixed = new FixedAnswers<Topic>('residents')

export function says(answers: Topic['answers'], ...chips: ChatSuggestion[]): Ability {
  const topic = fixed.add({ answers, chips })
  return { answer: (asker, question) => tell(topic, asker, question) }
}

/** Numbers that an answer names are called with a tap. */
export const dials = (text: string) => [...new Set(text.match(/(?<!\d)(?:1(?:10|19|20|22)|12\d{3}|9\d{4})(?!\d)/g))].map((phone): ChatSuggestion => ({ text: `打 ${phone}`, action: 'call_service', params: { phone }, display_type: 2 }))

/** "不想打电话", "不用微信": what they rule out isn't what they ask about. */
const RULED_OUT = /(?<=^|[ ，,])(?:我|又)?(?:不想|不用|不要|不是|不敢)[^ ，,]*[^ ，,吗不没行][ ，,]/g

/** The answer that was written for one of their questions. */
export function tellOne(name: string, asker: Asker, question: Question): Answer | undefined {
  const { answers, chips } = fixed.topics.get(name)!
  const telling = answers[name]
  const [text, ...own] = typeof telling === 'function' ? [] : [telling].flat() as [string, ...ChatSuggestion[]]
  const answer = typeof telling === 'function' ? telling(asker, question) : { text: text!, suggestions: own }
  return answer && withChips(answer, [...dials(answer.text), ...chips])
}

function tell(topic: Topic, asker: Asker, question: Question): Answer {
  const one = (name: string) => tellOne(name, asker, question)
  const told = fixed.find(question.text.replace(RULED_OUT, ''), topic, one) ?? one(Object.keys(topic.answers)[0])
  if (!told) throw new Error(`Nothing is said to ${question.text}`)
  return told
}

/** Each chip once, those of the answer itself first. */
const withChips = (answer: Answer, more: ChatSuggestion[]): Answer =>
  ({ ...answer, suggestions: [...answer.suggestions, ...more].filter(({ text }, at, all) => all.findIndex(other => other.text === text) === at) })

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => callsHelp(whom, phone)) })
