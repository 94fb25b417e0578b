/** Answers one question about a shop: first yes or no, then the shop's own line that tells why. */
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Fact } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import type { Asker } from '../asker'
import { answering, type Asked, isSurely } from '../find/answering'
import { type Line, linesFor } from '../find/lines'
import { type Door, doorAt, type Visit, visitIn } from './at-the-door'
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

/** Nothing where neither its hours nor its lines tell. */
export function tellAsked(shop: Shop, asker: Asker, asked: Asked, fact: Fact): Told | undefined {
  const { now } = asker
  const lines = linesFor(shop, asker)
  const visit = visitIn(asked.said, now)
  const door = visit && doorAt(shop, lines, visit, now)
  const line = lineFor(lines, asked)
  const isSure = line !== undefined && isSurely(asked, line) && (fact !== 'hours' || asked.topics.length > 0 || isOfHours(asked, line))
  if (door && (door.is === 'closed' || !shop.open || fact === 'hours' && !isSure || !door.is && !isSure)) return { ...doorWords(shop, asked, visit, door), isSure: true }
  if (!line) return door && visit.minute !== undefined ? { ...doorWords(shop, { ...asked, reply: undefined }, visit, door), isSure: false, isDoor: true } : undefined
  return {
    ...lineWords(shop, isSure || line.from === 'goods' && asked.reply?.yes === '有' ? asked : { ...asked, reply: undefined }, line, now, door && visit.minute !== undefined ? visit : undefined),
    products: line.from === 'goods' ? line.goods : undefined,
    isSure,
  }
}

const HOUR = 60
const LASTS = /大约\d+分钟$/

/** "八公斤的狗洗澡要多久" lasts as long as what fits that dog. */
function lineFor(lines: Line[], asked: Asked): Line | undefined {
  const line = answering(lines, asked)
  const [meant, other] = line && LASTS.test(line.text) ? answering(lines, { ...asked, forms: [] })?.goods ?? [] : []
  return meant && !other && lines.find(({ text, goods }) => LASTS.test(text) && goods?.includes(meant)) || line
}

const DOOR = /开门|关门|营业|打烊|[上下]班|开着|开/

/** "期末晚上开到几点" asks for other hours than usual. */
const isOfHours = ({ words }: Asked, { text }: Line) => hoursIn(text).all.length > 0 && words.some(word => !DOOR.test(word) && text.includes(word))

/** What a shop surely answers of several questions, each on a line. */
export const tellQuestions = (shop: Shop, asker: Asker, questions: Asked[], fact: Fact = 'detail'): string =>
  questions.filter(({ reply, forms }) => reply ?? forms.length).flatMap(asked => tellAsked(shop, asker, asked, fact) ?? []).filter(({ isSure }) => isSure).map(({ first, text }) => `${first && `${first}：`}${text}`).join('\n')

/** "现在开着，到22:30。", "买不到，安家茶22:30就关门了。" */
function doorWords({ name, phone }: Shop, { reply, said }: Pick<Asked, 'reply' | 'said'>, visit: Visit, { is, words, left }: Door) {
  // "九点半去还能练多久"
  if (left && /还能[^ ]*[多好几]久/.test(said.about)) return { first: '', text: `${left < HOUR ? `${left}分钟` : `${Math.round(left / HOUR * 10) / 10}小时`}，${name}${words}。` }
  const isPlain = !reply || reply.yes === '开着'
  const first = is === 'open' ? isPlain ? `${visit.name}开着` : reply.yes : is === 'closed' ? isPlain ? `${visit.name}不开` : reply.no : '说不准'
  return { first: '', text: `${first}，${is === 'open' && isPlain ? '' : name}${words}。${is || !phone ? '' : `去之前打个电话：${phone}。`}` }
}

function lineWords(shop: Shop, asked: Asked, line: Line, now: Date, visit?: Visit) {
  const { is, why, open } = verdictOn(asked, line, shop, now)
  const { text, from, goods = [] } = line
  const quote = from === 'choice' && text.startsWith('可选') ? `${goods[0].name}${goods.length > 1 ? '这些' : ''}${text}` : ['goods', 'people', 'choice'].includes(from) ? text : `${shop.name}写着“${text}”`
  return {
    first: [is === undefined ? '' : is ? asked.reply!.yes : asked.reply!.no, why].filter(Boolean).join('，'),
    text: `${quote}。${open ? `${open}店里没写，${shop.phone ? `打电话问：${shop.phone}` : '去了当面问问'}。` : ''}${visit ? `${visit.name}开着。` : ''}`,
  }
}
