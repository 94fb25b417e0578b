/** The questions of one sentence, each read once: how it is answered, what it is about in other words, and what they say of themselves. */
import { exactly, isBound, type Measure, measuresSaid } from '../../../tools/hearing/measures'
import { read, type Said } from '../../../tools/hearing/said'
import { isTelling, plainly, wordsIn } from '../../../tools/hearing/words'
import { type Topic, topicsIn } from '../find/meanings'

export interface Question {
  text: string
  /** The part of it that asks; the rest only tells. */
  asks: string
  said: Said
  topics: Topic[]
  /** What they say of themselves: four years old, thirty yuan. */
  measures: Measure[]
  /** They want a yes or no: whether there is such a thing, or whether it is so. */
  reply?: 'there' | 'so'
  /** What they ask for by name: 刷卡. */
  words: string[]
}

/** Wants to know who of them, and looks for no other shop: "找哪个师傅好". */
export const WHICH_OF_THEM = /找?哪(?:个|一?位)(?:师傅|老师|教练|技师|发型师|阿姨)|谁(?=的?手艺|剪得|教得|按得|做得)/

/** Said in many questions, and about nothing. */
const EVERYDAY = /^(?:[有没是能会要想去来到在给帮问看说请吃喝买卖找做用开学教点好店家钱送收人大小多少行拿得还再坐刚才让叫就都也先后前上下里外天个号教]|没有|有没有|可以|多少|多少钱|什么|怎么|哪里|时候|时间|今天|明天|昨天|现在|早上|晚上|中午|下午|上午|周末|能不能|要不要|要钱|需要|一下|家里|老板|店里|小孩|爱人|东西|地方|觉得|知道|好吃|可不可以|还有|怎么办|合适|来得及|行不行|师傅)$/

export function questionOf(sentence: string): Question {
  const text = plainly(sentence)
  const all = wordsIn(text)
  const asked = text.split(' ').findLast(isAsking) ?? text
  // Of what they only state the kind of answer says nothing, and what they wish of a thing little.
  const heard = topicsIn(text, all).filter(({ isForm, said }) => !isForm || said.test(asked))
  const topics = heard.map(topic => (topic.isWish || heard.some(({ isForm }) => isForm)) && !topic.said.test(asked) ? { ...topic, isAside: true as const } : topic)
  return {
    text, asks: asked, said: read(text), topics, reply: replyTo(text),
    // "五十块以下" is what they want to spend, and no bill.
    measures: measuresSaid(text).filter(measure => measure.of !== 'money' || !isBound(measure)).map(measure => isBound(measure) ? exactly(measure) : measure),
    // "酸不酸" asks for 酸.
    words: [...new Set(wordsIn(text.replace(/(.)[不没]\1/g, '$1')))].filter(word => isTelling(word) && !EVERYDAY.test(word)),
  }
}

const ASKS = /(?:[吗么不没吧呢]|没有|多少)$|(.)[没不]\1|哪|谁|几[个点位时天次号楼层块元分小斤杯岁年月种样只件条张](?![^ ]*的$)|(?:星期|周)几|多少|[多几]久|多[大长]|什么|怎么|还是/

export const isAsking = (text: string): boolean => text.split(' ').some(part => ASKS.test(part))

/** What is said before a question belongs to it, and what comes after the last one, too: "能去吗，六个月了". */
export function questionsIn(text: string): string[] {
  const questions: string[] = []
  let before: string[] = []
  for (const part of text.split(' ')) {
    before.push(part)
    if (!ASKS.test(part)) continue
    questions.push(before.join(' '))
    before = []
  }
  return questions.length ? [...questions.slice(0, -1), [questions.at(-1)!, ...before].join(' ')] : [text]
}

/** Wants a yes or no, and not whether there is such a thing. */
const YES_NO = /(.)[不没]\1|[吗不没]$|没有$/
function replyTo(text: string): Question['reply'] {
  const question = text.split(' ').findLast(part => ASKS.test(part)) ?? text
  if (/多少|几[个点位时天次]|哪|谁|什么|怎么|多久|多大|还是/.test(question) || !YES_NO.test(question)) return undefined
  return /有|教|卖|收(?!费|钱)/.test(question) ? 'there' : 'so'
}
