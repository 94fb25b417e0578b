/** Finds the line that answers a question to a shop, by how telling its words are among all that this shop tells. */
import type { Product } from '../../../catalog/products/tables'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { isNoun } from '../../../tools/hearing/words'
import type { Question } from '../hear/question'
import type { Line } from './lines'

/** What a line may have in common with a question; some are as telling however many lines are so. */
interface Sign { weight: number; isIn: (line: Line) => boolean; isFlat?: true; /** Such a line speaks of just what is asked; a word may stand anywhere. */ isSure?: true }

const [TOPIC, WORD, FORM, CHARACTER, PART, ALL] = [3, 2, 1.5, 0.8, 0.4, 0.5]

/** Stands in any question. */
const EMPTY = /[\s\d的了吗不没有是我你他她它一二两三个几多少什么怎样能要会可以在去来就都也还再得着过吧呢啊这那哪谁和跟给到把被让请想人家上下前后里外大小时候点天年月日开关]/g

const isOption = ({ text, from }: Line, question: string) => from === 'choice' && text.startsWith('可选') && text.slice(2).split('、').some(option => option.length > 1 && question.includes(option))

function signsOf({ topics, measures, words, text }: Question, wares: readonly Product[]): Sign[] {
  return [
    ...topics.map(({ told, isForm, isAside }): Sign => ({ weight: isForm ? 1 : isAside ? FORM : TOPIC, isIn: told, isSure: true, isFlat: isForm })),
    ...measures.filter(({ of }) => of !== 'people').flatMap((measure): Sign[] => [
      { weight: TOPIC, isIn: ({ text }) => missed(measuresIn(text), [measure]) !== undefined, isSure: true }, { weight: FORM, isIn: ({ text }) => missed(measuresIn(text), [measure]) === 'kept' },
    ]),
    // "少冰" is among what one can choose.
    { weight: TOPIC, isIn: line => isOption(line, text), isSure: true },
    ...wares.length ? [{ weight: 1, isIn: ({ goods }: Line) => goods?.some(product => wares.includes(product)) ?? false, isFlat: true as const }] : [],
    // Whoever explains all of the question comes first.
    ...words.map((word): Sign => ({ weight: ALL / words.length, isIn: ({ text }) => text.includes(word), isFlat: true })),
    // Signs that stand in no telling word may tell too: a 班 is neither a thing nor a deed.
    ...Array.from(new Set(text.replace(EMPTY, '')), (char): Sign => ({ weight: words.some(word => word.includes(char)) ? 0 : PART, isIn: ({ text }) => text.includes(char) })),
    ...words.flatMap((word): Sign[] => word.length > 1
      // "旧件" is what they call "旧零件", and 纹理烫 is for who wants to 烫头.
      ? [{ weight: WORD - word.length * PART, isIn: ({ text }) => text.toLowerCase().includes(word) }, ...Array.from(word.replace(/[头人子的]/g, ''), (char): Sign => ({ weight: PART, isIn: ({ text }) => text.includes(char) }))]
      : [{ weight: CHARACTER, isIn: ({ text }) => text.includes(word) }]),
  ]
}

/** Such a line speaks of just what is asked: by its subject, or by all words of the question. */
export const isSurely = (question: Question, line: Line, wares: readonly Product[] = []): boolean =>
  line.from === 'people' || signsOf(question, wares).some(({ isSure, isIn }) => isSure && isIn(line)) || speaksOfAll(question, line, wares)

const NOT = /不/
function speaksOfAll({ words, reply }: Question, { text, from }: Line, wares: readonly Product[]): boolean {
  const things = words.filter(isNoun)
  // Whether hair suffers isn't told by a line on hair.
  const telling = things.length && reply !== 'so' ? things : words.filter(word => !NOT.test(word))
  const isTold = (word: string) => text.includes(word.replace(/(?<=.)子$|(?<=..)[剂费]$/, ''))
  // "教钢琴吗" says all by what they have.
  const isEnough = words.length > 1 || reply !== undefined && things.length > 0 && ['goods', 'tag'].includes(from)
  return isEnough && telling.some(isTold) && telling.every(word => isTold(word) || wares.some(({ name }) => name.includes(word)))
}

/** So much of what was asked a line must speak of. */
const ENOUGH = 1.1
/** Where only words are alike. */
const PLENTY = 1.4
/** What holds for a promotion, or what was news once, holds for little else. */
const IN_POSTS = 0.7
/** What more lines speak of is what the shop is about: dogs, where these are washed. */
const SOME = 4

/** Those whose bounds they keep, or miss by the least: a dog of 35 kilos is too heavy for a large one, not for a small one. */
function closest(lines: readonly Line[], values: readonly Measure[]): Line[] {
  const away = lines.flatMap(line => {
    const miss = missed(measuresIn(line.text), [...values])
    if (!miss) return []
    return { line, by: miss === 'kept' ? 0 : Math.max(miss.bound.from - miss.value.to, miss.value.from - miss.bound.to) }
  })
  const least = Math.min(...away.map(({ by }) => by))
  return away.filter(({ by }) => by === least).map(({ line }) => line)
}

/** How much of a question each line speaks of; a word that most of the lines hold tells little. */
function weighed(lines: readonly Line[], question: Question, wares: readonly Product[]): (line: Line) => number {
  const weights = new Map(lines.map(line => [line, 0]))
  for (const { weight, isIn, isFlat } of signsOf(question, wares)) {
    const fitting = lines.filter(isIn)
    for (const line of fitting) weights.set(line, weights.get(line)! + weight * (isFlat ? 1 : Math.log((lines.length + 1) / fitting.length) / Math.log(lines.length + 1)))
  }
  return line => weights.get(line)! * (line.from === 'post' || line.from === 'goods' && !wares.length && question.reply === 'so' ? IN_POSTS : 1)
}

/** Those that speak most of it, whether or not they answer; of `least` at least. */
export function nearest(lines: readonly Line[], question: Question, most: number, least = 0): Line[] {
  const weightOf = weighed(lines, question, [])
  return lines.toSorted((a, b) => weightOf(b) - weightOf(a)).slice(0, most).filter(line => weightOf(line) >= least)
}

/** The best line, if any surely answers; of `wares` where they are meant. What is known to be asked must stand in it. */
export function lineThatAnswers(all: readonly Line[], question: Question, wares: readonly Product[] = []): Line | undefined {
  const lines = wares.length ? all.filter(({ goods }) => !goods || goods.some(product => wares.includes(product))) : all
  const weightOf = weighed(lines, question, wares)
  const forms = question.topics.filter(({ isForm }) => isForm)
  const subjects = question.topics.filter(({ told, isForm, isAside, mayLack }) => {
    const { length } = lines.filter(told)
    return !isForm && !isAside && (length || !mayLack) && length <= Math.max(SOME, lines.length / 10)
  })
  const fitting = subjects.length ? lines.filter(line => subjects.some(({ told }) => told(line))) : lines
  const formed = fitting.filter(line => forms.every(({ told }) => told(line)))
  // Who names a distance, a weight or an age is answered by the bound for it.
  const bounds = question.measures.filter(({ of }) => ['way', 'weight', 'age'].includes(of))
  const measured = bounds.length ? closest(formed.length ? formed : fitting, bounds) : []
  const [best] = [measured, formed, fitting].find(({ length }) => length)?.toSorted((a, b) => weightOf(b) - weightOf(a) || b.text.length - a.text.length) ?? []
  return best && weightOf(best) >= (isSurely(question, best, wares) ? ENOUGH : PLENTY) ? best : undefined
}
