/** Every table reads a question; the one that understands most of it answers. */
import { dayOf } from '../../core/town-time'
import { read, type Said } from '../../tools/hearing/said'
import { questionsIn } from './clauses'
import type { Table } from './table'
import { tell } from './tell'
import { understand } from './understood'

/** What a table understood, whatever its rows are. */
export interface Heard {
  name: string
  explained: number
  passed: string[]
  tell: () => { text: string; /** Reads what they ask next of those of whom it told. */ next: (said: Said) => Heard }
}

export interface Source { name: string; hear: (said: Said) => Heard }

export function source<Row>(name: string, table: Table<Row>): Source {
  const hear = (said: Said, base?: Row[]): Heard => {
    const one = understand(table, said, base)
    return { name, explained: one.explained, passed: one.passed, tell: () => { const { text, rows } = tell(one); return { text, next: next => hear(next, rows) } } }
  }
  return { name, hear }
}

export interface Answered { text: string; /** How much of it was understood, from 0 to 1. */ explained: number; /** By which tables. */ names: string[] }

/** So much less does a reading count for each thing that it passes over. */
const PASSED = 0.15
/** Who goes on with what was told before needs to say less. */
const AGAIN = 0.2
/** What the sentence is like decides only among equals. */
const LIKELY = 0.15

/** `likely` tells how likely each table is, from 0 to 1, by what the sentence is like. */
type Likely = (name: string) => number

/** All readings of a question, the best first. */
export function readings(sources: Source[], said: Said, likely: Likely = () => 0, next?: (said: Said) => Heard): { heard: Heard; score: number }[] {
  const scoreOf = ({ explained, passed, name }: Heard) => explained - passed.length * PASSED + likely(name) * LIKELY
  const all = sources.map(one => one.hear(said)).map(heard => ({ heard, score: scoreOf(heard) }))
  const again = next?.(said)
  return [...all, ...again ? [{ heard: again, score: scoreOf(again) + AGAIN }] : []].sort((a, b) => b.score - a.score)
}

/** `names` are of things that are called by a time: "平安夜红包" names no day. */
export function answer(sources: Source[], sentence: string, likely?: Likely, names: string[] = []): Answered {
  const told: string[] = []
  const best: Heard[] = []
  let next: ((said: Said) => Heard) | undefined
  for (const question of questionsIn(sentence)) {
    const [{ heard }] = readings(sources, read(question, dayOf(), names), likely, next)
    const { text, next: more } = heard.tell()
    told.push(text)
    best.push(heard)
    next = more
  }
  return { text: told.join(''), explained: best.length ? best.reduce((sum, { explained }) => sum + explained, 0) / best.length : 0, names: best.map(({ name }) => name) }
}
