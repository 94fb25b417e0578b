/** Every table reads a question; the one that understands most of it answers. */
import { dayOf } from '../../core/town-time'
import { read, type Said } from '../../tools/hearing/said'
import { askedAgain, isElliptic } from './again'
import { compares } from './beside'
import { questionsIn } from './clauses'
import { type Standing, standingIn } from './off'
import type { Table, Trait } from './table'
import { tell } from './tell'
import { type Before, chosen, understand, type Understood } from './understood'

/** What a table understood, whatever its rows are. */
export interface Heard {
  name: string
  explained: number
  /** How much it passes over. */
  passed: number
  /** Telling words that nobody took. */
  left: string[]
  tell: () => Answer
  /** Whether what they name works now. */
  standing: () => Standing | undefined
}

/** What others may go on with: whose the rows are, and their time. */
type Shared = Pick<Before<never>, 'people' | 'when'>

interface Answer {
  text: string
  /** What these records leave out, or where to change them. */
  note: string
  /** Reads what they ask next of those of whom it told. */
  next: (said: Said) => Heard
  shared: Shared
  /** There were none: whoever asks more of them is answered already. */
  isNone: boolean
  /** Nothing but how much or how many was asked. */
  isOfFigures: boolean
  /** The one of whom it tells. */
  name?: string
  rows: unknown[]
}

export interface Source { name: string; hear: (said: Said, before?: Shared) => Heard }

/** What is said of the one thing that they ask, or of all of it. */
const noteOf = <Row>({ table, asks, ranks }: Understood<Row>) => [...asks.map(({ measure }) => measure?.value), ...ranks.map(({ value }) => value)].find(value => value?.note)?.note ?? table.note ?? ''

export function source<Row>(name: string, table: Table<Row>): Source {
  const heard = (one: Understood<Row>): Heard => ({ name, explained: one.explained, passed: one.passed.reduce((sum, { weight }) => sum + weight, 0), left: one.left, tell: () => answerOf(one), standing: () => standingIn(one) })
  const hear = (said: Said, before?: Before<Row>) => heard(understand(table, said, before))
  const answerOf = (one: Understood<Row>): Answer => {
    const { text, rows, all = rows, among = all, value, when: found } = tell(one)
    const when = found ?? (one.whens.length === 1 ? one.whens[0] : undefined)
    return {
      text, rows, note: text.startsWith('没有找到') ? '' : noteOf(one), isNone: !rows.length, isOfFigures: !one.steps.some(({ trait }) => trait) && !one.asks.some(({ fact }) => fact), name: rows.length === 1 ? table.call(rows[0]) : undefined, shared: { when: when ?? (rows.length ? undefined : one.steps.findLast(({ when }) => when)?.when), people: table.who && rows.length ? rows.map(table.who) : undefined },
      next(next) {
        const alone = understand(table, next)
        if (isElliptic(alone)) return heard(askedAgain(one, alone))
        // "吃饭花了多少，占几成"
        if (next.wants.share && !alone.steps.length && !alone.asks.some(({ measure }) => measure?.value?.unit === '%')) return heard({ ...one, said: next })
        const isAgain = (trait: Trait<Row>) => alone.steps.some(({ trait: other }) => other === trait || other?.kind !== undefined && other.kind === trait.kind)
        const rest = one.steps.filter(({ trait }) => !trait || !isAgain(trait))
        // "有几个人看了，谁没看" asks twice of all of them.
        // "哪款最贵，哪款最便宜": the second is looked for among all, too.
        const isNewRank = alone.ranks.some(({ value }) => value) && one.ranks.at(0)?.count === 1
        const others = isNewRank ? among : compares(next) || alone.grouping || next.wants.sum && one.ranks.at(0)?.count === 1 ? all : rows
        const own = rest.length < one.steps.length ? chosen({ ...one, steps: rest }, when) : others
        // What happened at another time are other rows.
        const isElsewhen = table.at && (next.days.length > 0 || next.hours !== undefined)
        return hear(next, { rows: own.length && !isElsewhen ? own : undefined, when, value })
      },
    }
  }
  return { name, hear }
}

export interface Answered { text: string; /** How much of it was understood, from 0 to 1, less what was passed over. */ explained: number; /** By which tables. */ names: string[]; /** Of whom it told last. */ rows: unknown[]; left: string[] }

/** So much less does a reading count for each thing that it passes over. */
const PASSED = 0.15
/** Who goes on with what was told before needs to say less. */
const [AGAIN, SAME_PEOPLE] = [0.4, 0.125]
const TOGETHER = 0.3
const FEW = 5
/** What the sentence is like decides only among equals. */
const LIKELY = 0.2

/** `likely` tells how likely each table is, from 0 to 1, by what the sentence is like. */
export type Likely = (name: string) => number

/** All readings of a question, the best first. */
function readings(sources: Source[], said: Said, likely: Likely = () => 0, before?: Answer): { heard: Heard; score: number }[] {
  const scoreOf = ({ explained, passed, name }: Heard, more = 0) => explained - passed * PASSED + likely(name) * LIKELY + more
  const own = sources.map(one => one.hear(said, { when: before?.shared.when }))
  const theirs = before?.shared.people ? sources.map(one => one.hear(said, before.shared)) : []
  return [
    ...own.map(heard => ({ heard, score: scoreOf(heard) })), ...theirs.map(heard => ({ heard, score: scoreOf(heard, SAME_PEOPLE) })),
    ...before ? [before.next(said)].map(heard => ({ heard, score: scoreOf(heard, AGAIN) })) : [],
  ].sort((a, b) => b.score - a.score)
}

/** Nothing is told twice, nor who it is about. */
function joined(all: Pick<Answer, 'text' | 'name'>[]): string {
  return all.reduce((told, { text, name }) => {
    const [, list = text] = text.split('：')
    if (told.includes(text) || list !== `${name}。` && told.endsWith(list)) return told
    if (!name || !told.includes(name)) return told + text
    // After a list nobody knows of whom the rest would tell.
    if (told.includes('后面是')) return told + text
    if (!text.startsWith(name)) return told + text.replace(`：${name}。`, '。')
    const more = text.slice(name.length).replace(/。$/, '').split('，').filter(part => !told.includes(part))
    return more.length ? `${told.replace(/。$/, '，')}${more.join('，')}。` : told
  }, '')
}

const FIGURE = /\d[\d.]*\p{Script=Han}?/gu
/** "昨天支付宝几笔，一共多少": the first answer has told both. */
function isTold({ text, rows, isOfFigures }: Answer, before?: Answer): boolean {
  const figures = text.match(FIGURE)
  return before !== undefined && isOfFigures && figures !== null && rows.every(row => before.rows.includes(row)) && figures.every(one => before.text.match(FIGURE)?.includes(one))
}

interface Talk {
  likely?: Likely
  /** Of things that are called by a time: "平安夜红包" names no day. */
  names?: string[]
  /** What they asked before, where this goes on with it, and how likely each table was then. */
  earlier?: string
  formerly?: Likely
  /** They asked both at once: where there was none, nothing more is told of it. */
  isAtOnce?: boolean
}

export function answer(sources: Source[], sentence: string, { likely, formerly = likely, names, earlier, isAtOnce }: Talk = {}): Answered {
  const questions = [earlier ?? '', sentence].map(part => questionsIn(part).map(question => read(question, dayOf(), names)))
  const asked = questions.flat()
  const told: Answer[] = []
  const best: Heard[] = []
  asked.forEach((said, at) => {
    const next = asked.at(at + 1)
    // Who can go on with the next question, too, is more likely meant.
    const together = (name: string) => next ? (sources.find(one => one.name === name)?.hear(next).explained ?? 0) * TOGETHER : 0
    const [{ heard }] = readings(sources, said, at < questions[0].length ? formerly : likely, told.at(-1)).slice(0, FEW).sort((a, b) => b.score + together(b.heard.name) - a.score - together(a.heard.name))
    if ((isAtOnce || at > questions[0].length) && told.at(-1)?.isNone && best.at(-1)?.name === heard.name && !said.days.length && !/^还有?[几多]/.test(said.about)) return
    const one = heard.tell()
    if (best.at(-1)?.name === heard.name && at > questions[0].length && isTold(one, told.at(-1))) return
    told.push(one)
    best.push(heard)
  })
  const [own, heard] = [told.slice(questions[0].length), best.slice(questions[0].length)]
  return { text: [joined(own), ...new Set(own.map(({ note }) => note))].join(''), explained: heard.reduce((sum, { explained, passed }) => sum + explained - passed * PASSED, 0) / (heard.length || 1), names: heard.map(({ name }) => name), rows: own.at(-1)?.rows ?? [], left: heard.flatMap(({ left }) => left) }
}
