/** What the assistant can do besides looking for things. By which questions it knows an ability stands in `hearing/questions/residents`, under the same name. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Danger } from '../../../tools/hearing/danger'
import { rowFor } from '../../../tools/hearing/rows'
import type { Said } from '../../../tools/hearing/said'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { callsHelp } from '../tell/suggestions'

/** What the question is about in particular, and what is said then. */
export type Rather = [asked: RegExp, example: string, text: string, ...suggestions: ChatSuggestion[]]

/** What a resident asked, read once. */
export interface Question {
  text: string
  /** Their words as they are usually written: by them a fixed answer is chosen. */
  words: string
  said: Said
  /** The same of each clause by itself. */
  clauses: Said[]
}

export interface Ability {
  answer: (asker: Asker, question: Question) => Answer
  /** Its fixed answers. */
  rows?: Rather[]
}

export const says = (text: string, ...suggestions: ChatSuggestion[]): Ability => ({ answer: () => ({ text, suggestions }) })

/** Numbers that an answer names are called with a tap. */
const dials = (text: string) => [...new Set(text.match(/(?<!\d)(?:1(?:10|19|20|22)|12\d{3}|9\d{4})(?!\d)/g))].map((phone): ChatSuggestion => ({ text: `打 ${phone}`, action: 'call_service', params: { phone }, display_type: 2 }))

export const told = (text: string, ...suggestions: ChatSuggestion[]): Answer => ({ text, suggestions: [...suggestions, ...dials(text)] })

/** "不想打电话", "不用微信": what they rule out isn't what they ask about. */
const RULED_OUT = /^(?:我|又)?(?:不想|不用|不要|不是|不敢|不会)[^ ]*[^ 吗不没行](?= )|(?<= )(?:我|又)?(?:不想|不用|不要|不是|不敢)[^ ]*[^ 吗不没行](?= |$)/g

const SHORTEST = 4
function withoutRuledOut(words: string): string {
  const rest = words.replace(RULED_OUT, ' ').trim()
  return rest.length < SHORTEST ? words : rest
}

/** What is said to the first of these whose words the question has. */
export function ratherIn({ words }: Pick<Question, 'words'>, rows: Rather[]): Answer | undefined {
  const [, , text, ...suggestions] = rowFor(rows, withoutRuledOut(words)) ?? []
  return text ? told(text, ...suggestions) : undefined
}

/** An answer that is always the same, unless the question is one of those that have their own. */
export const leads = (text: string, rather: Rather[], ...suggestions: ChatSuggestion[]): Ability => ({
  rows: rather,
  answer(_, question) {
    const answer = ratherIn(question, rather) ?? told(text)
    return { ...answer, suggestions: [...answer.suggestions, ...suggestions.filter(({ text }) => !answer.suggestions.some(own => own.text === text))] }
  },
})

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => callsHelp(whom, phone)) })
