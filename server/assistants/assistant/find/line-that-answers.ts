/** Finds the line that answers a question to a shop, by how much of what is asked it speaks of. */
import type { Product } from '../../../catalog/products/tables'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { isNoun } from '../../../tools/hearing/words'
import type { Question } from '../hear/question'
import type { Line } from './lines'
import type { Topic } from './meanings'

/** One thing that is asked, and how much of it a line tells, from 0 to 1. */
interface Piece { weight: number; toldBy: (line: Line) => number }

const [SUBJECT, FORM, THING, WORD] = [6, 1.5, 2, 1]

/** Stands in any question. */
const EMPTY = /[\s\d的了吗不没有是我你他她它一二两三四五六七八九十个几多少什么怎样能要会可以在去来就都也还再得着过吧呢啊这那哪谁和跟给到把被让请想人家上下前后里外大小时候点天年月日开关]/g

/** A single sign may belong to another word. */
const SIGN = 0.7

/** How much of a word a line says: 豆子 is half told by 新豆. */
function shareOf(word: string, text: string): number {
  const core = word.replace(/(?<=.)[子头]$|(?<=..)[剂费]$/, '')
  const signs = Array.from(core.replace(EMPTY, ''))
  return text.toLowerCase().includes(core) ? word.length > 1 ? 1 : SIGN : signs.length > 1 ? signs.filter(sign => text.includes(sign)).length / signs.length * SIGN : 0
}

const isOption = ({ text, from }: Line, question: string) => from === 'choice' && text.startsWith('可选') && text.slice(2).split('、').some(option => option.length > 1 && question.includes(option))

/** What holds for a promotion or a card, or what was news once, holds for little else. */
const ELSEWHERE = 0.7
/** One common word is a chance. */
const LEAST = 0.5

const isOf = ({ goods = [] }: Line, wares: readonly Product[]) => goods.some(product => wares.includes(product))

function piecesOf(lines: readonly Line[], { text, topics, measures, words }: Question, wares: readonly Product[]): Piece[] {
  const isSubject = ({ isForm, isAside, mayLack, told }: Topic) => !isForm && !isAside && !(mayLack && !lines.some(told))
  const subjects = topics.filter(isSubject)
  // What a subject was known by is asked no second time.
  const left = words.filter(word => !subjects.some(({ said }) => said.exec(text)?.[0].includes(word)))
  const isNamed = (word: string, { goods = [] }: Line) => goods.some(product => wares.includes(product) && product.name.includes(word))
  return [
    ...subjects.length ? [{ weight: SUBJECT, toldBy: (line: Line) => Math.sqrt(subjects.filter(({ told }) => told(line)).length / subjects.length) }] : [],
    ...topics.filter(topic => !topic.isForm && !subjects.includes(topic)).map(({ told }): Piece => ({ weight: FORM, toldBy: line => Number(told(line)) })),
    ...boundsIn(measures).map((measure): Piece => ({ weight: SUBJECT, toldBy: line => Number(missed(measuresIn(line.text), [measure]) !== undefined) })),
    ...left.map((word): Piece => ({ weight: word.length > 1 && isNoun(word) ? THING : WORD, toldBy: line => isNamed(word, line) ? 1 : shareOf(word, line.text) })),
  ]
}

/** Who names a distance, a weight or an age is answered by the bound for it. */
const boundsIn = (measures: readonly Measure[]) => measures.filter(({ of }) => ['way', 'weight', 'age'].includes(of))

/** Those whose bounds they keep, or miss by the least: a dog of 35 kilos is too heavy for a large one, not for a small one. */
function closest(lines: readonly Line[], values: readonly Measure[]): Line[] {
  const away = lines.flatMap(line => {
    const miss = missed(measuresIn(line.text), [...values])
    return miss ? [{ line, by: miss === 'kept' ? 0 : Math.max(miss.bound.from - miss.value.to, miss.value.from - miss.bound.to) }] : []
  })
  const least = Math.min(...away.map(({ by }) => by))
  return away.filter(({ by }) => by === least).map(({ line }) => line)
}

/** How much less it counts what every line tells. */
const COMMON = 0.7

/** From 0 to 1. What most lines tell says little for any of them, and what none tells against all. */
function surenessOf(lines: readonly Line[], question: Question, wares: readonly Product[]): (line: Line) => number {
  const { text, topics, measures, words, reply } = question
  const forms = topics.filter(({ isForm }) => isForm)
  const asked = piecesOf(lines, question, wares).map(({ weight, toldBy }) => {
    const telling = lines.reduce((sum, line) => sum + toldBy(line), 0)
    return { toldBy, weight: weight * (1 - COMMON * Math.log(1 + telling) / Math.log(2 + lines.length)) }
  })
  const all = asked.reduce((sum, { weight }) => sum + weight, 0)
  // A thing alone tells of what they ask, and not what.
  const isThing = !topics.length && !measures.length && words.length === 1 && isNoun(words[0])
  return line => {
    if (isOption(line, text)) return 1
    if (isThing && !(reply === 'there' && ['goods', 'tag'].includes(line.from)) || !forms.every(({ told }) => told(line))) return 0
    const told = asked.reduce((sum, { weight, toldBy }) => sum + weight * toldBy(line), 0)
    // Who works there, and how long the thing takes of which they speak: the form alone asks for that.
    if (forms.length && (line.from === 'people' || isOf(line, wares))) return (1 + told / (all || 1)) / 2 + 0.1
    return told < LEAST ? 0 : told / all * (['post', 'card'].includes(line.from) ? ELSEWHERE : 1)
  }
}

/** So much of it a line must tell: else nobody hears that it answers. */
const SURE = 0.5

/** Those that speak most of it, whether or not they answer; of `least` at least. */
export function nearest(lines: readonly Line[], question: Question, most: number, least = 0): Line[] {
  const sureness = surenessOf(lines, question, [])
  return lines.toSorted((a, b) => sureness(b) - sureness(a)).slice(0, most).filter(line => sureness(line) >= least)
}

/** The line that surely answers, if any; of `wares` where they are meant. */
export function lineThatAnswers(all: readonly Line[], question: Question, wares: readonly Product[] = []): Line | undefined {
  const lines = wares.length ? all.filter(({ goods }) => !goods || goods.some(product => wares.includes(product))) : all
  const sureness = surenessOf(lines, question, wares)
  const bounded = closest(lines, boundsIn(question.measures))
  const wordsOf = ({ text }: Line) => question.words.filter(word => text.includes(word)).length
  const keys = (line: Line) => [sureness(line), Number(isOf(line, wares)), wordsOf(line), line.text.length]
  const [best] = (bounded.length ? bounded : lines).map(line => ({ line, keys: keys(line) })).sort((a, b) => a.keys.map((key, at) => b.keys[at] - key).find(Boolean) ?? 0).map(({ line }) => line)
  return best && sureness(best) >= SURE ? best : undefined
}
