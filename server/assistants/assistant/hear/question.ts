/** The questions of one sentence, each read once: how it is answered, what it is about in other words, and what they say of themselves. */
import { exactly, isBound, type Measure, measuresSaid } from '../../../tools/hearing/measures'
import { read, type Said } from '../../../tools/hearing/said'
import { isTelling, plainly, wordsIn } from '../../../tools/hearing/words'
import { type Topic, topicsIn } from '../find/meanings'

export interface Question {
  text: string
  said: Said
  topics: Topic[]
  /** What they say of themselves: four years old, thirty yuan. */
  measures: Measure[]
  /** How it is answered with yes or no. */
  reply?: Reply
  /** They come without something: "没带身份证", "不预约". */
  lacks: boolean
  /** What they ask for by name: 刷卡. */
  words: string[]
}

/** Wants to know who of them, and looks for no other shop: "找哪个师傅好". */
export const WHICH_OF_THEM = /找?哪(?:个|一?位)(?:师傅|老师|教练|技师|发型师|阿姨)|谁(?=的?手艺|剪得|教得|按得|做得)/

/** Said in many questions, and about nothing. */
const EVERYDAY = /^(?:[有没是能会要想去来到在给帮问看说请吃喝买卖找做用开学教点好店家钱送收人大小多少行拿得还再坐刚才让叫就都也先后前上下里外天个号教]|没有|有没有|可以|多少|多少钱|什么|怎么|哪里|时候|时间|今天|明天|昨天|现在|早上|晚上|中午|下午|上午|周末|能不能|要不要|要钱|需要|一下|家里|老板|店里|小孩|爱人|东西|地方|觉得|知道|好吃|可不可以|还有|来得及|行不行|师傅)$/

export function questionOf(sentence: string): Question {
  const text = plainly(sentence)
  const all = wordsIn(text)
  const asked = text.split(' ').findLast(isAsking) ?? text
  // Of what they only state the kind of answer says nothing, and what they wish of a thing little.
  const heard = topicsIn(text, all).filter(({ isForm, said }) => !isForm || said.test(asked))
  const topics = heard.map(topic => (topic.isWish || heard.some(({ isForm }) => isForm)) && !topic.said.test(asked) ? { ...topic, isAside: true as const } : topic)
  return {
    text, said: read(text), topics, reply: replyTo(text),
    // "五十块以下" is what they want to spend, and no bill.
    measures: measuresSaid(text).filter(measure => measure.of !== 'money' || !isBound(measure)).map(measure => isBound(measure) ? exactly(measure) : measure),
    lacks: /没带|忘了?带|没有?(?=证|身份|住址|预约|订)|不(?=预[约订]|提前|订)|(?<!没)拆[了开]|开封了/.test(text),
    words: [...new Set(all)].filter(word => isTelling(word) && !EVERYDAY.test(word)),
  }
}

const ASKS = /(?:[吗么不没吧呢]|没有|多少)$|(.)[没不]\1|哪|谁|几[个点位时天次号楼层块元分小斤杯岁年月种样只件条张](?![^ ]*的$)|(?:星期|周)几|多少|[多几]久|多[大长]|什么|怎么|还是/
/** Has no subject of its own: "加多少钱", "收钱不". */
const BARE = /^(?:[再还又另外那给是加要收洗修做]|一[次下个节位杯份天]|的话|大概|另外)*(?:多少钱?|钱|收费|免费|[多几]久|多长时间)(?:[吗不没呢]|时间|[弄做搞修]?[好完])*$/

export const isAsking = (text: string): boolean => ASKS.test(text)

/** As it is said within a sentence: "能停车吗" is 能不能停车, "管送不" 管不管送. */
export function whether(asked: string): string {
  if (!/[吗么不没]$/.test(asked) || /(.)[不没]\1/.test(asked)) return asked
  return asked.slice(0, -1).replace(/可以|[能要会有管用是]/, said => said === '有' ? '有没有' : `${said.charAt(0)}不${said}`)
}

/** What is said before a question belongs to it, and what comes after the last one, too: "能去吗，六个月了". */
export function questionsIn(text: string): string[] {
  const questions: string[] = []
  let before: string[] = []
  for (const part of text.split(' ')) {
    before.push(part)
    if (!ASKS.test(part)) continue
    questions.push([...questions.length && BARE.test(part) ? [questions.at(-1)!] : [], ...before].join(' '))
    before = []
  }
  return questions.length ? [...questions.slice(0, -1), [questions.at(-1)!, ...before].join(' ')] : [text]
}

export interface Reply { yes: string; no: string; /** Asks what has to be done or paid, not what is possible. */ isNeed?: true }

const turns: [asked: RegExp, reply: (said: string[]) => Reply][] = [
  [/(.)得(到|了|成|下|完|起|进去|来|动|上)/, ([verb, end]) => ({ yes: `${verb}得${end}`, no: `${verb}不${end}` })],
  [/来得及|赶得上/, () => ({ yes: '来得及', no: '来不及' })],
  [/([吃喝做赶])(?:得)?上[^ ]*[吗不没]$/, ([verb]) => ({ yes: `${verb}得上`, no: `${verb}不上` })],
  [/免费[^ ]*[吗不没]$/, () => ({ yes: '能免费', no: '不免费了' })],
  [/另外?[^ ]{0,2}[算收付买]/, () => ({ yes: '要另外算', no: '不另外算', isNeed: true })],
  [/(?:要|收|给|加|花)[^ ]{0,5}(?:钱|费)/, () => ({ yes: '要', no: '不要钱', isNeed: true })],
  [/要不要|用不用|需不需要|(?<!有)要[^ ]+才[能行可]/, () => ({ yes: '要', no: '不用', isNeed: true })],
  [/会不会|会[^ ]*[吗不没]$/, () => ({ yes: '会', no: '不会' })],
  [/行不行/, () => ({ yes: '行', no: '不行' })],
  [/可不可以/, () => ({ yes: '可以', no: '不可以' })],
  [/能不能|能[^ ]*(?:[吗不没]|没有)$|可以[^ ]*[吗不没]$|行[吗不]$|还能/, () => ({ yes: '能', no: '不能' })],
  [/(?:(?<!有)要(?!是)|用)(?=[^ ]*[吗不没]$)/, () => ({ yes: '要', no: '不用', isNeed: true })],
  [/够/, () => ({ yes: '够', no: '不够' })],
  [/([^ 有好贵远大开])不\1/, ([verb]) => ({ yes: verb, no: `不${verb}` })],
  [/.*([赔送收管接卖换退洗保]|包(?![间厢]))[^ ]{0,6}[吗不]$/, ([verb]) => ({ yes: verb, no: `不${verb}` })],
  [/有没有|有[^ ]*[吗不没]$|没有$|还有/, () => ({ yes: '有', no: '没有' })],
  [/开[门着][^ ]*(?:[吗不没了吧]|没有)$|开不开/, () => ({ yes: '开着', no: '不开' })],
  [/吗$/, () => ({ yes: '是的', no: '不' })],
]

/** Nothing where something else than yes or no is wanted. */
function replyTo(text: string): Reply | undefined {
  const question = text.split(' ').findLast(part => ASKS.test(part)) ?? text
  if (/多少|几[个点位时天次]|哪|谁|什么|怎么|多久|多大|还是/.test(question)) return undefined
  for (const [asked, reply] of turns) {
    const [found, ...said] = asked.exec(question) ?? []
    if (found) return reply(said)
  }
  return undefined
}
