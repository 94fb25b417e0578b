/** Answers one question about a shop: first yes or no, then the shop's own line that tells why. */
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Fact } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import { read } from '../../../tools/hearing/said'
import type { Asker } from '../asker'
import { asOfToday } from '../community/notes'
import { answering, isSurely } from '../find/answering'
import { type Line, linesFor } from '../find/lines'
import { isSubject } from '../find/meanings'
import { costOf } from '../find/prices'
import { type Wanted, waresAt } from '../find/wares'
import { leftOver } from '../hear/left'
import { isAsking, type Question, questionOf, whether } from '../hear/question'
import { withoutRefusals } from '../hear/refusals'
import { waresMeant } from '../hear/wanted'
import { type Door, doorAt, isFestive, type Visit, visitIn } from './at-the-door'
import { unwritten } from './shop-words'
import { verdictOn } from './verdict'

export interface Told {
  /** "不送，还差9元" */
  first: string
  text: string
  products?: Product[]
  /** It speaks of just what was asked; else the menu may answer better. */
  isSure: boolean
  /** It tells no more than that the shop is open then. */
  isDoor?: true
}

/** "不送，还差9元：满39元免费送。" */
export const worded = ({ first, text }: Pick<Told, 'first' | 'text'>): string => first ? `${first}：${text}` : text

/** What they would buy for what it costs may be enough to have it brought. */
const billed = (question: Question, wanted: Wanted[]): Question => !wanted.length || question.measures.some(({ of }) => of === 'money') ? question : {
  ...question, measures: [...question.measures, { of: 'money', said: '', ...sumOf(wanted) }],
}
function sumOf(wanted: Wanted[]): { from: number; to: number } {
  const sum = inYuan(wanted.reduce((sum, one) => sum + costOf(one).sum, 0) as Fen)
  return { from: sum, to: sum }
}

/** What one question comes down to: the goods that it means, the line that tells of them, and when they come. */
interface Asked {
  shop: Shop
  question: Question
  meant: Product[]
  line?: Line
  /** The line speaks of just what is asked. */
  isSure: boolean
  visit?: Visit
  door?: Door
}

/** Asks of something, and not only how long or for whom. */
const hasSubject = ({ topics }: Question) => topics.some(isSubject)

/** Nothing where neither its hours nor its lines tell. `whole` is the sentence in which it was asked: what they speak of may stand there alone. */
export function tellAsked(shop: Shop, asker: Asker, part: Question, fact: Fact, whole = part.text): Told | undefined {
  const { now } = asker
  // "周末人多不多，能不能包场" asks both of the weekend.
  const question = part.said.days.length || whole === part.text ? part : { ...part, said: { ...part.said, days: read(whole).days } }
  const wares = waresAt(asker, [shop])
  const [here, there] = [question.text, whole].map(text => waresMeant(wares, withoutRefusals(text)).wanted)
  // "换个锁芯多少钱，锁芯另外算吗" speaks of one thing all along.
  const wanted = here.length && there.length !== 1 ? here : there
  const meant = [...new Set(wanted.flatMap(({ ware }) => ware.product ?? []))]
  const lines = linesFor(shop, asker)
  const visit = visitIn(question.said, now)
  const line = lineIn(lines, question, whole, meant)
  const isSure = line !== undefined && isSurely(question, line, meant) && (fact !== 'hours' || question.topics.length > 0 || isOfHours(question, line))
  const asked: Asked = { shop, question, meant, line, isSure, visit, door: visit && doorAt(shop, lines, visit, now) }
  return tellDoor(asked, fact) ?? tellDuration(asked) ?? (line ? tellLine(asked, line, lines, billed(question, wanted), now) : tellOpen(asked))
}

/** "找谁画得好" is asked of what was spoken of before, and so is "谁教", which says nothing of what. */
function lineIn(lines: Line[], question: Question, whole: string, meant: Product[]): Line | undefined {
  const ofWhole = () => whole === question.text ? undefined : answering(lines, { ...questionOf(whole), topics: question.topics }, meant)
  return (question.words.length ? undefined : ofWhole()) ?? lineFor(lines, question, meant) ?? ofWhole()
}

/** "现在能订位吗" is asked while it is closed, too. */
const isAhead = ({ isSure, visit, question }: Asked) => isSure && visit?.name === '现在' && hasSubject(question)

/** Whether it is open then, where that decides. */
function tellDoor(asked: Asked, fact: Fact): Told | undefined {
  const { shop, question, line, isSure, visit, door } = asked
  if (!visit || !door) return undefined
  const isFeast = door.isFeast && !(line && isFestive(line.text))
  const isClosed = door.is === 'closed' || !shop.open || !isSure && (fact === 'hours' && !hasSubject(question) || !door.is)
  const stays = door.left && STAYS.test(question.said.about)
  return isFeast || isClosed && !isAhead(asked) || stays ? { ...doorWords(shop, question, visit, door), isSure: true } : undefined
}

/** "洗脚修脚一起做要多久", "十点半去按摩还来得及吗" */
function tellDuration({ shop, question: { text, reply }, meant, isSure, door }: Asked): Told | undefined {
  const lasting = meant.filter(({ duration }) => duration)
  if (/多[久长]/.test(text) && meant.length > 1 && lasting.length === meant.length) {
    const [all, each] = [meant.reduce((sum, { duration }) => sum + duration!, 0), meant.map(({ name, duration }) => `${name}${duration}分钟`)]
    return { first: '', text: `一共大约${all}分钟：${each.join('，')}。`, isSure: true }
  }
  const [lasts] = lasting
  if (!lasts || !reply || door?.left === undefined) return undefined
  const isLate = lasts.duration! > door.left
  if (!(isLate && !isSure) && reply.yes !== '来得及') return undefined
  return { first: isLate ? reply.no : reply.yes, text: `${lasts.name}大约${lasts.duration}分钟，${shop.name}${door.words}。`, isSure: true }
}

/** That it is open then answers who comes for what it does, and nobody else. */
function tellOpen({ shop, question, meant, visit, door }: Asked): Told | undefined {
  if (!door || visit?.minute === undefined) return undefined
  const isSure = (meant.length > 0 || !question.words.length) && !hasSubject(question)
  return { ...doorWords(shop, isSure ? question : { ...question, reply: undefined }, visit, door), isSure }
}

function tellLine(asked: Asked, line: Line, lines: Line[], question: Question, now: Date): Told {
  const { shop, isSure, visit, door } = asked
  const { text, reply } = question
  // What the line doesn't speak of it can't decide: the flowers are brought within the town, and not to another.
  const named = text.split(' ').filter(part => isAsking(part) || /[送寄]到/.test(part)).join(' ')
  const left = leftOver(named || text, [shop.name, ...lines.map(({ text }) => text)].join(), question)
  const isDecided = !left.length && (isSure || line.from === 'goods' && reply?.yes === '有')
  const isThen = door?.is && !isAhead(asked) && (visit?.minute !== undefined || /在不在|在[吗不没]/.test(text))
  const told = lineWords(shop, isDecided ? question : { ...question, reply: undefined }, line, now, isThen ? visit : undefined)
  return {
    ...told, text: told.text + (left.length ? unwritten(left.join('、'), shop) : ''),
    products: line.from === 'goods' ? line.goods : undefined,
    isSure,
  }
}

const HOUR = 60
const STAYS = /还能[^ ]*[多好几]久/
const LASTS = /大约\d+分钟$/

/** "八公斤的狗洗澡要多久" lasts as long as what fits that dog. */
function lineFor(lines: Line[], question: Question, wares: Product[]): Line | undefined {
  const line = answering(lines, question, wares)
  const [meant, other] = line && LASTS.test(line.text) ? answering(lines, { ...question, topics: question.topics.filter(({ isForm }) => !isForm) }, wares)?.goods ?? [] : []
  return meant && !other && lines.find(({ text, goods }) => LASTS.test(text) && goods?.includes(meant)) || line
}

const DOOR = /开门|关门|营业|打烊|[上下]班|开着|开/

/** "期末晚上开到几点" asks for other hours than usual. */
const isOfHours = ({ words }: Question, { text }: Line) => hoursIn(text).all.length > 0 && words.some(word => !DOOR.test(word) && text.includes(word))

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
function doorWords({ name, phone }: Shop, { reply, said }: Pick<Question, 'reply' | 'said'>, visit: Visit, { is, words, left }: Door): Pick<Told, 'first' | 'text' | 'isDoor'> {
  // "九点半去还能练多久"
  if (left && STAYS.test(said.about)) return { isDoor: true, first: '', text: `${left < HOUR ? `${left}分钟` : `${Math.round(left / HOUR * 10) / 10}小时`}，${name}${words}。` }
  const isPlain = !reply || reply.yes === '开着'
  const answers = isPlain ? { open: `${visit.name}开着`, closed: `${visit.name}不开` } : { open: reply.yes, closed: reply.no }
  const first = is ? answers[is] : '说不准'
  return { isDoor: true, first: '', text: `${first}，${is === 'open' && isPlain ? '' : name}${words}。${is || !phone ? '' : `去之前打个电话：${phone}。`}` }
}

/** "羊肉串这些可选微辣", "安家茶写着“…”" */
function quoted({ name }: Shop, { from, goods = [], text }: Pick<Line, 'from' | 'goods' | 'text'>): string {
  if (from === 'choice' && text.startsWith('可选')) return `${goods[0].name}${goods.length > 1 ? '这些' : ''}${text}`
  return ['goods', 'people', 'choice'].includes(from) ? text : `${name}写着“${text}”`
}

function lineWords(shop: Shop, question: Question, line: Line, now: Date, visit?: Visit) {
  const { is, why, open } = verdictOn(question, line, shop, now)
  const { from, goods = [] } = line
  const text = line.day ? asOfToday(line.text, line.day) : line.text
  const isThere = from === 'people' && question.text.includes('在')
  const then = visit && (isThere ? unwritten(`${visit.name}在不在`, shop) : `${visit.name}开着。`)
  return {
    first: [is === undefined ? '' : is ? question.reply!.yes : question.reply!.no, why].filter(Boolean).join('，'),
    text: [`${quoted(shop, { from, goods, text })}。`, open && unwritten(open, shop), then].filter(Boolean).join(''),
  }
}
