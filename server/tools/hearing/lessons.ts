/**
 * What people say, as the assistants learn it: `questions/residents` and `questions/merchants`.
 * A file holds wishes, each under its name after "#": questions as people type them, one a line, and after "+" words that speak for this wish alone.
 * Lines with "…" before the first wish say how such words are asked for.
 */
import { readdirSync, readFileSync } from 'node:fs'

export interface Lesson { wish: string; questions: string[]; words: string[]; /** 哪里有…, …多少钱 */ frames: string[] }
export type Listeners = 'residents' | 'merchants'

const folderOf = (whose: Listeners) => new URL(`questions/${whose}/`, import.meta.url)

/** The files' own texts, in a fixed order. */
export const textsOf = (whose: Listeners): string[] =>
  readdirSync(folderOf(whose)).sort().map(name => readFileSync(new URL(name, folderOf(whose)), 'utf8'))

export const lessonsOf = (whose: Listeners): Lesson[] => textsOf(whose).flatMap(text => {
  const [head, ...sections] = text.split(/^# */m)
  const frames = head.split('\n').filter(line => line.includes('…'))
  return sections.map(section => {
    const [wish, ...lines] = section.split('\n').map(line => line.trim()).filter(Boolean)
    const isWords = (line: string) => line.startsWith('+')
    return { wish, frames, questions: lines.filter(line => !isWords(line)), words: lines.filter(isWords).flatMap(line => line.slice(1).trim().split(/\s+/)) }
  })
})
