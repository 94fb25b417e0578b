/** Finds the lines that answer a question, by how much of what is asked they speak of: what few lines tell says most. */
import type { Product } from '../../../catalog/products/tables'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import type { Question } from '../hear/question'
import type { Line } from './lines'

/** One thing that is asked, and how much of it a line tells, from 0 to 1. */
interface Piece { weight: number; toldBy: (line: Line) => number; /** Only names what they ask of. */ isThing?: boolean }

const [TOPIC, THING, WORD] = [5, 2, 1]

/** Stands in any question. */
const EMPTY = /[\s\d的了吗不没是我你他她它一二两三四五六七八九十个几多少什么怎样能要会可以在去来就都也还再得着过吧呢啊这那哪谁和跟给到把被让请想人家有上下前后里外大小时候点天年月日开关好做店行用些样]/g
const signsIn = (text: string) => Array.from(text.replace(EMPTY, ''))

/** A single sign may belong to another word, and alone it says little. */
const [SIGNS, SIGN] = [0.7, 0.45]

/** How much of a word a line says: 豆子 is half told by 新豆. */
function shareOf(word: string, text: string): number {
  const core = word.replace(/(?<=.)[子头]$|(?<=..)[剂费]$/, '')
  const signs = signsIn(core)
  return text.includes(core) ? word.length > 1 ? 1 : SIGN : signs.length > 1 ? signs.filter(sign => text.includes(sign)).length / signs.length * SIGNS : 0
}

const isOf = ({ goods = [] }: Line, wares: readonly Product[]) => goods.some(product => wares.includes(product))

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

function piecesOf(lines: readonly Line[], question: Question): Piece[] {
  const { text, asks, topics, measures, words } = question
  // What a topic was known by is asked no second time.
  const left = words.filter(word => !topics.some(({ said }) => said.exec(text)?.[0].includes(word)))
  const fitting = closest(lines, boundsIn(question))
  // "那个十五块的", "够两个人喝吗"
  const same = measures.filter(({ of }) => of === 'money' || of === 'people')
  const pieces = [
    ...topics.map(({ isForm, isAside, said, told }) => ({ isAsked: said.test(asks), weight: isForm || isAside ? WORD : TOPIC, toldBy: (line: Line) => Number(told(line)) })),
    ...left.map(word => ({
      isAsked: asks.includes(word), isThing: isNoun(word), weight: word.length > 1 && isNoun(word) ? THING : WORD,
      toldBy: ({ text, goods = [] }: Line) => Math.max(shareOf(word, plainly(text)), goods.filter(({ name }) => plainly(name).includes(word)).length / (goods.length || 1)),
    })),
    { isAsked: false, weight: TOPIC, toldBy: (line: Line) => Number(fitting.has(line)) },
    { isAsked: false, weight: WORD, toldBy: ({ text }: Line) => Number(missed(measuresIn(text), same) === 'kept') },
  ]
  // What is only told beside the question counts where a line speaks of it.
  return pieces.filter(({ isAsked, toldBy }) => isAsked || lines.some(toldBy))
}

/** What most lines tell says little for any of them, and what none tells against all. */
function weighed(lines: readonly Line[], pieces: Piece[]): (line: Line) => number {
  const rare = pieces.map(({ weight, toldBy }) => {
    const telling = lines.reduce((sum, line) => sum + toldBy(line), 0)
    return { toldBy, isTold: telling >= 1, weight: weight * (1 - Math.log(1 + telling) / Math.log(2 + lines.length)) }
  })
  // "抹布拖把" are two words for one thing.
  const missing = Math.max(0, ...rare.filter(({ isTold }) => !isTold).map(({ weight }) => weight))
  const all = rare.filter(({ isTold }) => isTold).reduce((sum, { weight }) => sum + weight, missing)
  return line => all ? rare.reduce((sum, { weight, toldBy }) => sum + weight * toldBy(line), 0) / all : 0
}

const isOption = ({ text, from }: Line, { text: question, words }: Question) => from === 'tip' && text.startsWith('可选') && text.slice(2).split('、').some(option => option.length > 1 ? question.includes(option) : words.includes(option))

/** What holds for a promotion or a card, or what was news once, holds for little else; a tag says less than a sentence, and so does what is said of another thing. */
const worthOf = (line: Line, wares: readonly Product[]) =>
  ['post', 'card', 'review'].includes(line.from) ? 0.7 : line.from === 'tag' || line.from === 'goods' && !isOf(line, wares) ? 0.9 : 1

/** So much of it a line must tell: else nobody hears that it answers. */
const SURE = 0.5

/** From 0 to 1. */
function surenessOf(lines: readonly Line[], question: Question, wares: readonly Product[]): (line: Line) => number {
  const forms = question.topics.filter(({ isForm }) => isForm)
  const pieces = piecesOf(lines, question)
  const share = weighed(lines, pieces)
  const wanted = pieces.filter(({ isThing }) => !isThing)
  // A thing alone tells of what they ask, and not what; what is sold tells of itself.
  const isEnough = question.reply === 'there' || !wanted.length
  const isOnlyThing = (line: Line) => !(isEnough && ['goods', 'tag'].includes(line.from)) && !wanted.some(({ toldBy }) => toldBy(line))
  return line => {
    if (isOption(line, question)) return 1
    if (isOnlyThing(line) || !forms.every(({ told }) => told(line))) return 0
    const told = share(line) * worthOf(line, wares)
    // Who works there, and how long the thing takes of which they speak: the form alone asks for that.
    return forms.length && (line.from === 'people' || isOf(line, wares)) ? Math.max(told, SURE + told / 10) : told
  }
}

/** Those that have most to do with it, whether or not they answer; of `least` at least. */
export function nearest(lines: readonly Line[], question: Question, most: number, least = 0): Line[] {
  const signs = [...new Set(signsIn(question.text))].map((sign): Piece => ({ weight: WORD, toldBy: ({ text }) => Number(text.includes(sign)) }))
  const share = weighed(lines, [...piecesOf(lines, question), ...signs])
  const found = lines.filter(line => share(line) >= least).toSorted((a, b) => share(b) - share(a))
  // One may say the same in short.
  return found.filter(({ text }, at) => !found.slice(0, at).some(other => other.text.includes(text))).slice(0, most)
}

/** What comes so near to the best answers as well. */
const ALIKE = 0.9

/** Those that surely answer, the best first; of `wares` where they are meant. */
export function linesThatAnswer(all: readonly Line[], question: Question, wares: readonly Product[] = []): Line[] {
  // A tip stands under one thing, and mostly holds for the whole shop.
  const lines = wares.length ? all.filter(line => !line.goods || line.from === 'tip' || isOf(line, wares)) : all
  const sureness = surenessOf(lines, question, wares)
  const named = [...question.words, ...wares.flatMap(({ name }) => wordsIn(name)).filter(word => word.length > 1)]
  const keys = (line: Line) => [sureness(line), Number(isOf(line, wares)), named.filter(word => line.text.includes(word)).length, line.text.length]
  const found = lines.map(line => ({ line, keys: keys(line) })).sort((a, b) => a.keys.map((key, at) => b.keys[at] - key).find(Boolean) ?? 0)
  return found.filter(({ keys: [sure] }) => sure >= Math.max(SURE, found[0].keys[0] * ALIKE)).map(({ line }) => line)
}

export const lineThatAnswers = (...asked: Parameters<typeof linesThatAnswer>): Line | undefined => linesThatAnswer(...asked).at(0)
