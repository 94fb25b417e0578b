/**
 * What people say, as the assistants learn it: `questions/residents` and `questions/merchants`.
 * A file holds wishes, each under its name after "#": questions as people type them, one a line, and after "+" words that speak for this wish alone.
 * Lines with "…" before the first wish say how such words are asked for.
 * Where a wish has several fixed answers, each stands with its questions under "##" and the question by which the code names it.
 */
import { readdirSync, readFileSync } from 'node:fs'

export interface Lesson { wish: string; questions: string[]; words: string[]; /** 哪里有…, …多少钱 */ frames: string[]; /** Few questions are taught again, up to so many: else what is seldom asked is never heard. */ least?: number }
export type Listeners = 'residents' | 'merchants'

const folderOf = (whose: Listeners) => new URL(`questions/${whose}/`, import.meta.url)

/** The files' own texts, in a fixed order. */
export const textsOf = (whose: Listeners): string[] =>
  readdirSync(folderOf(whose)).sort().map(name => readFileSync(new URL(name, folderOf(whose)), 'utf8'))

const linesOf = (text: string) => text.split('\n').map(line => line.trim()).filter(Boolean)

export const lessonsOf = (whose: Listeners): Lesson[] => textsOf(whose).flatMap(text => {
  const [head, ...sections] = text.split(/^# /m)
  const frames = linesOf(head).filter(line => line.includes('…'))
  return sections.map(linesOf).map(([wish, ...lines]) => {
    const isWords = (line: string) => line.startsWith('+')
    return { wish, frames, questions: lines.filter(line => !/^[+#]/.test(line)), words: lines.filter(isWords).flatMap(line => line.slice(1).trim().split(/\s+/)) }
  })
})

/** The same for each fixed answer. What a wish usually gets is called by the first of all its questions. */
export const answersOf = (whose: Listeners): Lesson[] => textsOf(whose).flatMap(text => text.split(/^(?=##? )/m).map(linesOf).filter(([head]) => head?.startsWith('#')))
  .map(([head, ...lines]) => ({ head, questions: lines.filter(line => !line.startsWith('+')) }))
  .map(({ head, questions }) => ({ wish: head.startsWith('## ') ? head.slice(3) : questions[0], questions, words: [], frames: [], least: 60 }))
