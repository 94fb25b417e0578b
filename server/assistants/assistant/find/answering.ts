/** Finds the line that answers what is asked of a shop, by how telling its words are among all that this shop tells. */
import { isTelling, plainly, wordsIn } from '../../../tools/hearing/words'
import type { Line } from './lines'
import { type Topic, topicsIn } from './meanings'

/** What a line may have in common with a question. */
interface Sign { weight: number; isIn: (text: string) => boolean }

/** What is asked, read once: it may be put to many shops. */
export interface Asked { topics: Topic[]; signs: Sign[] }

const [TOPIC, WORD, CHARACTER, SCATTERED] = [3, 2, 1, 0.6]

/** Said in many questions, and about nothing. */
const EVERYDAY = /^(?:[有没是能会要想去来到在给帮问看说请吃喝买卖找做用开点好店家钱送人大小多少行拿得还再刚才让叫就都也先后前上下里外天个号]|没有|有没有|可以|多少|多少钱|什么|怎么|哪里|时候|时间|今天|明天|昨天|现在|早上|晚上|中午|下午|上午|周末|能不能|要不要|要钱|需要|一下|家里|老板|店里|小孩|爱人|东西|地方|觉得|知道|好吃|自己|可不可以|还有|来得及|行不行)$/

const holds = (word: string) => (text: string) => text.includes(word)
/** "旧件" is what they call "旧零件". */
const scattered = (word: string) => (text: string) => Array.from(word).every(char => text.includes(char))

export function askedIn(question: string): Asked {
  const text = plainly(question)
  const topics = topicsIn(text)
  const words = [...new Set(wordsIn(text))].filter(word => isTelling(word) && !EVERYDAY.test(word) && !topics.some(({ said }) => said.test(word)))
  return {
    topics,
    signs: [
      ...topics.map(({ told }) => ({ weight: TOPIC, isIn: (text: string) => told.test(text) })),
      ...words.flatMap(word => word.length > 1 ? [{ weight: WORD - SCATTERED, isIn: holds(word) }, { weight: SCATTERED, isIn: scattered(word) }] : [{ weight: CHARACTER, isIn: holds(word) }]),
    ],
  }
}

/** So much of what was asked a line must speak of. */
const ENOUGH = 1.2

/** What holds for a promotion, or what was news once, holds for little else. */
const IN_POSTS = 0.7

/** The best line, if any surely answers. What is known to be asked must stand in it; a word that most of the lines hold tells little. */
export function answering(lines: Line[], { topics, signs }: Asked): Line | undefined {
  const telling = signs.map(({ weight, isIn }) => {
    const share = lines.filter(({ text }) => isIn(text)).length
    return { isIn, weight: share ? weight * Math.log((lines.length + 1) / share) / Math.log(lines.length + 1) : 0 }
  })
  const weigh = ({ text, from }: Line) => telling.reduce((sum, { weight, isIn }) => sum + (isIn(text) ? weight : 0), 0) * (from === 'post' ? IN_POSTS : 1)
  const fitting = topics.length ? lines.filter(({ text }) => topics.some(({ told }) => told.test(text))) : lines
  const [best] = fitting.map(line => ({ line, weight: weigh(line) })).sort((a, b) => b.weight - a.weight || b.line.text.length - a.line.text.length)
  return best && best.weight >= ENOUGH ? best.line : undefined
}
