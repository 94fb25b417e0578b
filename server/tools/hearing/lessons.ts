/**
 * What people say, as the assistants learn it, and what is told as it stands: the folders in `questions`.
 * A file holds wishes, each under its name after "#": questions as people type them, one a line, and after "+" words that speak for this wish alone.
 * Lines with "…" before the first wish say how such words are asked for.
 * Where a wish has several fixed answers, each stands with its questions under "##" and the question that names it.
 * The answer follows its head after "= "; "=hours …" is a note to it, which its assistant knows by that name.
 */
import { readdirSync, readFileSync } from 'node:fs'

export interface Lesson {
  wish: string
  questions: string[]
  words: string[]
  /** 哪里有…, …多少钱 */
  frames: string[]
  /** Few questions are taught again, up to so many: else what is seldom asked is never heard. */
  least?: number
}
/** Beside what each asks stands what they say next, once they were told of something. */
export type Listeners = 'residents' | 'merchants' | 'residents-next' | 'residents-own' | 'merchants-next' | 'merchants-texts'

const folderOf = (whose: Listeners) => new URL(`questions/${whose}/`, import.meta.url)

/** In a fixed order. */
const filesOf = (whose: Listeners): string[] =>
  readdirSync(folderOf(whose)).sort().map(name => readFileSync(new URL(name, folderOf(whose)), 'utf8'))

/** All that is learned: how an answer is worded changes nothing of it. */
const textsOf = (whose: Listeners): string[] => filesOf(whose).map(text => text.replace(/^=.*\n/gm, ''))

const linesOf = (text: string) => text.split('\n').map(line => line.trim()).filter(Boolean)

export const lessonsOf = (whose: Listeners): Lesson[] => textsOf(whose).flatMap(text => {
  const [head, ...sections] = text.split(/^# /m)
  const frames = linesOf(head).filter(line => line.includes('…'))
  return sections.map(linesOf).map(([wish, ...lines]) => {
    const isWords = (line: string) => line.startsWith('+')
    return { wish, frames, questions: lines.filter(line => !/^[+#]/.test(line)), words: lines.filter(isWords).flatMap(line => line.slice(1).trim().split(/\s+/)) }
  })
})

/** What may have an answer of its own. */
interface Section { /** The question that names it: of a wish as a whole, the first. */ name: string; wish: string; isUsual: boolean; questions: string[]; told: string[] }

function sectionsOf(whose: Listeners): Section[] {
  let wish = ''
  return filesOf(whose).flatMap(text => text.split(/^(?=##? )/m)).map(linesOf).filter(([head]) => head?.startsWith('#')).map(([head, ...lines]) => {
    const isUsual = !head.startsWith('## ')
    if (isUsual) wish = head.slice(2)
    const questions = lines.filter(line => !/^[+=]/.test(line))
    return { name: isUsual ? questions[0] : head.slice(3), wish, isUsual, questions, told: lines.filter(line => line.startsWith('=')) }
  })
}

/** The questions of each fixed answer. */
export const answersOf = (whose: Listeners): Lesson[] => sectionsOf(whose).map(({ name, questions }) => ({ wish: name, questions, words: [], frames: [], least: 60 }))

/** What the files tell under a question; `text` is missing where the code finds it out. */
export interface Written extends Pick<Section, 'name' | 'wish' | 'isUsual'> { text?: string; notes: Record<string, string> }

export const writtenFor = (whose: Listeners): Written[] => sectionsOf(whose).map(({ name, wish, isUsual, told }) => {
  const lines = told.map(line => /^=(\S*) *(.*)/.exec(line)!)
  const text = lines.flatMap(([, note, words]) => note ? [] : words).join('\n')
  return { name, wish, isUsual, text: text || undefined, notes: Object.fromEntries(lines.flatMap(([, note, words]) => note ? [[note, words]] : [])) }
})
