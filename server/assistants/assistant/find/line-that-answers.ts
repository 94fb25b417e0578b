/** Finds the lines that answer a question, by how much of what is asked they speak of: what few lines tell says most. */
import type { Product } from '../../../catalog/products/tables'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import type { Question } from '../hear/question'
import type { Line } from './lines'
import type { Topic } from './meanings'

/** One thing that is asked, and which lines tell it. */
interface Piece { weight: number; toldBy: (line: Line) => boolean }

const [TOPIC, SIGN] = [2, 1]

/** Stands in any question. */
const EMPTY = /[\s\d的了吗不没是我你他她它一二两三四五六七八九十个几多少什么怎样能要会可以在去来就都也还再得着过吧呢啊这那哪谁和跟给到把被让请想招打送长间人家有上下前后里外大小时候点天年月日星期开关好做店行用些样]/g
const signsIn = (text: string) => new Set(text.replace(EMPTY, ''))

/** Who names a distance, a weight or an age is answered by the bound for it; a pound is what things are counted in. */
export const boundsIn = ({ measures }: Pick<Question, 'measures'>): Measure[] => measures.filter(({ of, from }) => ['way', 'age'].includes(of) || of === 'weight' && from > 1)

/** Those whose bounds they keep, or miss by the least: a dog of 35 kilos is too heavy for a large one, not for a small one. */
function closest(lines: readonly Line[], values: Measure[]): Set<Line> {
  const away = lines.flatMap(line => {
    const miss = missed(measuresIn(line.text), values)
    return miss ? [{ line, by: miss === 'kept' ? 0 : Math.max(miss.bound.from - miss.value.to, miss.value.from - miss.bound.to) }] : []
  })
  const least = Math.min(...away.map(({ by }) => by))
  return new Set(away.filter(({ by }) => by === least).map(({ line }) => line))
}

/** Topics that are known by the same words are one thing, whichever of them a line tells. */
function overlapping(text: string, topics: Topic[]): Topic[][] {
  const found = topics.map(topic => {
    const { index, 0: said } = topic.said.exec(text) ?? { index: text.length, 0: '' }
    return { topic, from: index, to: index + said.length }
  }).sort((a, b) => a.from - b.from)
  let end = -1
  return found.reduce<Topic[][]>((groups, { topic, from, to }) => {
    if (from < end) groups.at(-1)!.push(topic)
    else groups.push([topic])
    end = Math.max(end, to)
    return groups
  }, [])
}

function piecesOf(lines: readonly Line[], question: Question): Piece[] {
  const { text, topics } = question
  const fitting = closest(lines, boundsIn(question))
  return [
    ...overlapping(text, topics).map(same => ({ weight: TOPIC, toldBy: (line: Line) => same.some(({ told }) => told(line)) })),
    ...Array.from(signsIn(text), sign => ({ weight: SIGN, toldBy: ({ text }: Line) => text.includes(sign) })),
    ...fitting.size ? [{ weight: TOPIC, toldBy: (line: Line) => fitting.has(line) }] : [],
  ]
}

/** A tag says less than a sentence, and customers know less than the shop. */
const worth: Partial<Record<Line['from'], number>> = { tag: 0.8, review: 0.7 }
/** A long line speaks of many things. */
const SHORT = 10

/** One sign that is alike says little, though it be all that they ask. */
const LITTLE = 1

/** How much of the question each line tells. */
function weighed(lines: readonly Line[], pieces: Piece[]): (line: Line) => number {
  const rare = pieces.map(({ weight, toldBy }) => ({ toldBy, weight: weight * (1 - Math.log(1 + lines.filter(toldBy).length) / Math.log(2 + lines.length)) }))
  const sum = (pieces: typeof rare) => pieces.reduce((sum, { weight }) => sum + weight, 0)
  const all = sum(rare) + LITTLE
  return line => sum(rare.filter(({ toldBy }) => toldBy(line))) / all / Math.log10(SHORT + line.text.length) * (worth[line.from] ?? 1)
}

/** So much of it a line must tell to be told at all, and so much to answer. */
const [NEAR, SURE] = [0.07, 0.17]
/** What is said of the thing that they speak of. */
const MEANT = 1.3
/** What has so little to do with it, beside the nearest, isn't told. */
const BESIDE = 0.5
const FEW = 3

/** How much of a question each of these lines tells. */
export const shareIn = (lines: readonly Line[], question: Question): (line: Line) => number => weighed(lines, piecesOf(lines, question))

/** Those that have most to do with it, whether or not they answer; of `wares` where they are meant. */
export function nearest(lines: readonly Line[], question: Question, wares: readonly Product[] = [], least = NEAR): Line[] {
  const share = shareIn(lines, question)
  const found = lines.map(line => ({ line, told: share(line) * (line.goods?.some(product => wares.includes(product)) ? MEANT : 1) })).sort((a, b) => b.told - a.told)
  return found.filter(({ told }) => told > least && told >= found[0].told * BESIDE).map(({ line }) => line)
    // One may say the same in short.
    .filter(({ text }, at, all) => !all.slice(0, at).some(other => other.text.includes(text))).slice(0, FEW)
}

/** Those that surely answer, the best first. */
export const linesThatAnswer = (lines: readonly Line[], question: Question, wares?: readonly Product[]): Line[] => nearest(lines, question, wares, SURE)
export const lineThatAnswers = (...asked: Parameters<typeof linesThatAnswer>): Line | undefined => linesThatAnswer(...asked).at(0)
