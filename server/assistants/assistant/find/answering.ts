/** Finds the line that answers what is asked of a shop, by how telling its words are among all that this shop tells. */
import { inFen } from '../../../billing/money/amounts'
import { budgetIn } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import { exactly, isBound, type Kind, type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { read, type Said } from '../../../tools/hearing/said'
import { isTelling, plainly, wordsIn } from '../../../tools/hearing/words'
import { type Reply, replyTo } from '../hear/reply'
import type { Line } from './lines'
import { CHILDREN, type Topic, topicsIn } from './meanings'

/** What a line may have in common with a question. */
interface Sign { weight: number; isIn: (line: Line) => boolean; /** Such a line speaks of just what is asked; a word may stand anywhere. */ isSure?: true; /** Counts as much however many lines are so. */ isFlat?: true }

/** One question, read once: it may be put to many shops. */
export interface Asked {
  said: Said
  topics: Topic[]
  signs: Sign[]
  /** What they say of themselves: four years old, thirty yuan. */
  measures: Measure[]
  /** How it is answered with yes or no. */
  reply?: Reply
  /** They come without something: "没带身份证", "不预约". */
  lacks: boolean
  /** What a line must hold that tells how long, how many, who or when. */
  forms: ((line: Line) => boolean)[]
  /** Whether a line is about what they want: nothing that they refuse, and not too dear. */
  suits: (line: Line) => boolean
  /** What they ask for by name among what may be one of several: 刷卡. */
  words: string[]
}

const [TOPIC, WORD, FORM, CHARACTER, PART] = [3, 2, 1.5, 0.8, 0.4]

/** Said in many questions, and about nothing. */
const EVERYDAY = /^(?:[有没是能会要想去来到在给帮问看说请吃喝买卖找做用开点好店家钱送收人大小多少行拿得还再坐刚才让叫就都也先后前上下里外天个号]|没有|有没有|可以|多少|多少钱|什么|怎么|哪里|时候|时间|今天|明天|昨天|现在|早上|晚上|中午|下午|上午|周末|能不能|要不要|要钱|需要|一下|家里|老板|店里|小孩|爱人|东西|地方|觉得|知道|好吃|自己|可不可以|还有|来得及|行不行|师傅)$/

/** What a line must tell that answers "要多久" or "哪个师傅". */
const forms: [asked: RegExp, isIn: (line: Line) => boolean][] = [
  ...Object.entries({ time: /[多几]久|要[^ ]{0,6}(?:小时|分钟|钟头)[吗不]|多长时间|几分钟|几天|几个?小时|多少(?:时间|分钟|天)/, people: /几个人|多少人|几个小孩|多少个小孩|够几/, age: /多大(?!的?[狗包])|几岁/, cars: /几辆|几台车/ } satisfies Partial<Record<Kind, RegExp>>)
    .map(([kind, asked]): [RegExp, (line: Line) => boolean] => [asked, ({ text }) => measuresIn(text).some(({ of }) => of === kind)]),
  [/谁|哪[个位](?:师傅|老师|技师|发型师|教练)|哪个[^ ]{0,4}[手好]/, ({ from }) => from === 'people'],
  [/几点(?!钟?[^ ]{0,2}[开关])/, ({ text }) => hoursIn(text).all.length > 0],
  [/多少度|几度/, ({ text }) => text.includes('度')],
  [/哪[几一]?天|星期几|周几/, ({ text }) => /周[一二三四五六日]|星期|每天/.test(text)],
]

/** How long before somebody has to order. */
const AHEAD = /提前.{1,4}(?:小时|天)|小时.{0,5}[取送]/

/** What also speaks for a line, though others may answer without. */
const besides: [asked: RegExp, told: RegExp][] = [[/[要收加花给][^ ]{0,5}[钱费]|免费/, /免费|不[收加另]|\d元|收费|就免/], [CHILDREN, CHILDREN], [/[多几]久|多长时间|要[^ ]{0,6}(?:小时|分钟|钟头)[吗不]/, /大约\d+分钟/], [/加[^ ]{0,2}钱|另外/, /加|另/], [/[多几]久[^ ]{0,2}到|什么时候到/, /(?:分钟|小时)[送可]?到/]]

export function askedIn(question: string): Asked {
  const text = plainly(question)
  const all = wordsIn(text)
  const [said, topics] = [read(text), topicsIn(text, all)]
  // "五十块以下" is what they want to spend, and no bill.
  const measures = measuresIn(text).filter(measure => measure.of !== 'money' || !isBound(measure)).map(measure => isBound(measure) ? exactly(measure) : measure)
  const words = [...new Set(all)].filter(word => isTelling(word) && !EVERYDAY.test(word))
  const fitting = forms.filter(([asked]) => asked.test(text))
  // "有没有不含茶的"
  const lacking = /不[含加放][^ 的吗]{1,2}/.exec(text)?.[0]
  const [budget, refused] = [inFen(budgetIn(text) ?? Infinity), said.without ?? /(?<!是)不是([^ 的]{2,6})的/.exec(text)?.[1]]
  return {
    suits: ({ text, goods }) => !(refused && text.includes(refused)) && (!goods || goods.some(({ price }) => price <= budget)),
    said, topics, measures, words, reply: replyTo(text), lacks: /没带|忘了?带|没有?(?=证|身份|住址|预约|订)|不(?=预约|提前|订)|(?<!没)拆[了开]|开封了/.test(text), forms: fitting.map(([, isIn]) => isIn),
    signs: [
      ...topics.map(({ told }) => ({ weight: TOPIC, isIn: ({ text }: Line) => told.test(text), isSure: true as const })),
      ...fitting.map(([, isIn]) => ({ weight: 1, isIn, isSure: true as const, isFlat: true as const })),
      ...besides.filter(([asked]) => asked.test(text)).map(([, told]) => ({ weight: FORM, isIn: ({ text }: Line) => told.test(text), isSure: true as const })),
      ...(said.hours ?? said.sides[0]) && /[订取拿送要]/.test(text) || /来得及|马上|立刻/.test(text) ? [{ weight: FORM, isIn: ({ text }: Line) => AHEAD.test(text), isSure: true as const }] : [],
      ...lacking ? [{ weight: TOPIC, isIn: ({ text }: Line) => text.includes(lacking), isSure: true as const }] : [],
      // Who names an hour may be answered by a line for that hour.
      ...said.hours ? [{ weight: CHARACTER, isIn: ({ text }: Line) => hoursIn(text).all.length > 0 }] : [],
      ...measures.flatMap(measure => [{ weight: TOPIC, isIn: ({ text }: Line) => missed(measuresIn(text), [measure]) !== undefined, isSure: true as const }, { weight: FORM, isIn: ({ text }: Line) => missed(measuresIn(text), [measure]) === 'kept' }]),
      ...words.flatMap(word => word.length > 1
        // "旧件" is what they call "旧零件", and 纹理烫 is for who wants to 烫头.
        ? [{ weight: WORD - word.length * PART, isIn: ({ text }: Line) => text.toLowerCase().includes(word) }, ...Array.from(word.replace(/[头人子的]/g, ''), char => ({ weight: PART, isIn: ({ text }: Line) => text.includes(char) }))]
        : [{ weight: CHARACTER, isIn: ({ text }: Line) => text.includes(word) }]),
    ],
  }
}

/** Such a line speaks of just what is asked: by its subject, or by all words of the question. */
export const isSurely = ({ signs, words }: Asked, line: Line): boolean =>
  ['choice', 'people', 'letter'].includes(line.from) || signs.some(({ isSure, isIn }) => isSure && isIn(line)) || words.some(word => word.length > 1) && words.every(word => line.text.includes(word))

/** So much of what was asked a line must speak of. */
const ENOUGH = 1.1
/** Where only words are alike. */
const PLENTY = 1.4
/** What holds for a promotion, or what was news once, holds for little else. */
const IN_POSTS = 0.7

/** What more lines speak of is what the shop is about: dogs, where these are washed. */
const SOME = 4

/** The best line, if any surely answers. What is known to be asked must stand in it; a word that most of the lines hold tells little. */
export function answering(all: Line[], asked: Asked): Line | undefined {
  const lines = all.filter(asked.suits)
  const { topics, signs, forms, measures } = asked
  const weights = new Map(lines.map(line => [line, 0]))
  for (const { weight, isIn, isFlat } of signs) {
    const fitting = lines.filter(isIn)
    for (const line of fitting) weights.set(line, weights.get(line)! + weight * (isFlat ? 1 : Math.log((lines.length + 1) / fitting.length) / Math.log(lines.length + 1)))
  }
  const weightOf = (line: Line) => weights.get(line)! * (line.from === 'post' ? IN_POSTS : 1)
  const subjects = topics.filter(({ told }) => lines.filter(({ text }) => told.test(text)).length <= Math.max(SOME, lines.length / 10))
  const fitting = subjects.length ? lines.filter(({ text }) => subjects.some(({ told }) => told.test(text))) : lines
  const formed = fitting.filter(line => forms.every(isIn => isIn(line)))
  // Who names a distance, a weight or an age is answered by the bound for it.
  const bounds = measures.filter(({ of }) => ['way', 'weight', 'age'].includes(of))
  const measured = bounds.length ? (formed.length ? formed : fitting).filter(({ text }) => missed(measuresIn(text), bounds)) : []
  const [best] = [measured, formed, fitting].find(({ length }) => length)?.toSorted((a, b) => weightOf(b) - weightOf(a) || b.text.length - a.text.length) ?? []
  return best && weightOf(best) >= (isSurely(asked, best) ? ENOUGH : PLENTY) ? best : undefined
}
