/** Answers one question about a shop: first yes or no, then the shop's own line that tells why. */
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Fact } from '../../../tools/hearing/conditions'
import type { Asker } from '../asker'
import { asOfToday } from '../community/notes'
import { answering, isSurely } from '../find/answering'
import { type Line, linesFor } from '../find/lines'
import { isSubject } from '../find/meanings'
import { waresAt } from '../find/wares'
import { leftOver } from '../hear/left'
import { isAsking, type Question, questionOf, whether } from '../hear/question'
import { withoutRefusals } from '../hear/refusals'
import { waresMeant } from '../hear/wanted'
import { type Door, doorAt, isFestive, type Visit, visitIn } from './at-the-door'
import { unwritten } from './shop-words'
import { verdictOn } from './verdict'

export interface Told {
  /** "不送" */
  first: string
  text: string
  products?: Product[]
  /** It speaks of just what was asked; else the menu may answer better. */
  isSure: boolean
  /** It tells no more than that the shop is open then. */
  isDoor?: true
}

/** "不送：满39元免费送。" */
export const worded = ({ first, text }: Pick<Told, 'first' | 'text'>): string => first ? `${first}：${text}` : text

/** What one question comes down to: the line that tells of it, and when they come. */
interface Asked {
  shop: Shop
  question: Question
  line?: Line
  /** The line speaks of just what is asked. */
  isSure: boolean
  visit?: Visit
  door?: Door
}

/** Asks of something, and not only how long or for whom. */
const hasSubject = ({ topics }: Question) => topics.some(isSubject)

/** Nothing where neither its hours nor its lines tell. `whole` is the sentence in which it was asked: what they speak of may stand there alone. */
export function tellAsked(shop: Shop, asker: Asker, question: Question, fact: Fact, whole = question.text): Told | undefined {
  const { now } = asker
  const wares = waresAt(asker, [shop])
  const [here, there] = [question.text, whole].map(text => waresMeant(wares, withoutRefusals(text)).wanted)
  const meant = [...new Set((here.length ? here : there).flatMap(({ ware }) => ware.product ?? []))]
  const lines = linesFor(shop, asker)
  const visit = visitIn(question.said, now)
  const line = lineIn(lines, question, whole, meant)
  const isSure = line !== undefined && isSurely(question, line, meant) && (fact !== 'hours' || question.topics.length > 0)
  const asked: Asked = { shop, question, line, isSure, visit, door: visit && doorAt(shop, lines, visit, now) }
  return tellDoor(asked, fact) ?? (line ? tellLine(asked, line, lines, now) : tellOpen(asked, meant.length > 0))
}

/** "找谁画得好" is asked of what was spoken of before, and so is "谁教", which says nothing of what. */
function lineIn(lines: Line[], question: Question, whole: string, meant: Product[]): Line | undefined {
  const ofWhole = () => whole === question.text ? undefined : answering(lines, { ...questionOf(whole), topics: question.topics }, meant)
  return (question.words.length ? undefined : ofWhole()) ?? answering(lines, question, meant) ?? ofWhole()
}

/** Whether it is open then, where that decides. */
function tellDoor({ shop, question, line, isSure, visit, door }: Asked, fact: Fact): Told | undefined {
  if (!visit || !door) return undefined
  const isFeast = door.isFeast && !(line && isFestive(line.text))
  const isClosed = door.is === 'closed' || !shop.open || !isSure && (fact === 'hours' && !hasSubject(question) || !door.is)
  // "现在能订位吗" is asked while it is closed, too.
  const isAhead = isSure && visit.name === '现在' && hasSubject(question)
  return isFeast || isClosed && !isAhead ? { ...doorWords(shop, question, visit, door), isSure: true } : undefined
}

/** That it is open then answers who comes for what it does, and nobody else. */
function tellOpen({ shop, question, visit, door }: Asked, isMeant: boolean): Told | undefined {
  if (!door || visit?.minute === undefined) return undefined
  const isSure = (isMeant || !question.words.length) && !hasSubject(question)
  return { ...doorWords(shop, isSure ? question : { ...question, reply: undefined }, visit, door), isSure }
}

function tellLine({ shop, question, isSure, visit, door }: Asked, line: Line, lines: Line[], now: Date): Told {
  const { text, reply } = question
  // What the line doesn't speak of it can't decide: the flowers are brought within the town, and not to another.
  const named = text.split(' ').filter(part => isAsking(part) || /[送寄]到/.test(part)).join(' ')
  const left = leftOver(named || text, [shop.name, ...lines.map(({ text }) => text)].join(), question)
  const isDecided = reply && !left.length && (isSure || line.from === 'goods' && reply.yes === '有')
  const then = door?.is && visit?.minute !== undefined ? `${visit.name}开着。` : ''
  return {
    first: isDecided ? verdictOn(question, line, now) : '',
    text: [`${quoted(shop, line)}。`, then, left.length && unwritten(left.join('、'), shop)].filter(Boolean).join(''),
    products: line.from === 'goods' ? line.goods : undefined,
    isSure,
  }
}

/** "安家茶写着“…”"; what it has or who works there needs no quotes. */
function quoted({ name }: Shop, { from, text: written, day }: Line): string {
  const text = day ? asOfToday(written, day) : written
  return ['goods', 'people', 'choice'].includes(from) ? text : `${name}写着“${text}”`
}

/** What a shop answers of several questions, each on a line; what it doesn't write is said. */
export function tellQuestions(shop: Shop, asker: Asker, questions: Question[], price: string): string[] {
  const whole = questions.map(({ text }) => text).join(' ')
  const tell = (question: Question) => {
    const told = tellAsked(shop, asker, question, 'detail', whole)
    if (told?.isSure) return worded(told)
    // "能换燕麦奶不，加多少钱" is told by what that costs.
    const isTold = question.words.length > 0 && question.words.every(word => price.includes(word))
    return question.reply && !isTold ? unwritten(`“${whether(question.text.split(' ').findLast(isAsking) ?? question.text)}”`, shop) : []
  }
  return questions.filter(({ reply, topics }) => reply ?? topics.some(({ isAside }) => !isAside)).flatMap(tell)
}

/** "现在开着，到22:30。", "买不到，安家茶22:30就关门了。" */
function doorWords({ name, phone }: Shop, { reply }: Pick<Question, 'reply'>, visit: Visit, { is, words }: Door): Pick<Told, 'first' | 'text' | 'isDoor'> {
  const isPlain = !reply || reply.yes === '开着'
  const answers = isPlain ? { open: `${visit.name}开着`, closed: `${visit.name}不开` } : { open: reply.yes, closed: reply.no }
  const first = is ? answers[is] : '说不准'
  return { isDoor: true, first: '', text: `${first}，${is === 'open' && isPlain ? '' : name}${words}。${is || !phone ? '' : `去之前打个电话：${phone}。`}` }
}
