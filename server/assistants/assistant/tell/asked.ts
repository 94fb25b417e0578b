/** Answers one question about a shop: first yes or no, then the shop's own line that tells why. */
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Fact } from '../../../tools/hearing/conditions'
import type { Asker } from '../asker'
import { answering, type Asked } from '../find/answering'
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
  const line = answering(lines, asked)
  const isSure = line !== undefined && (asked.signs.some(sign => sign.isSure && sign.isIn(line)) || ['choice', 'people', 'letter'].includes(line.from) || line.from === 'tip' && asked.reply?.yes !== '有')
  if (door && (door.is === 'closed' || !shop.open || fact === 'hours' && !asked.topics.length || !door.is && !isSure)) return { ...doorWords(shop, asked, visit, door), isSure: true }
  if (!line) return door && visit.minute !== undefined ? { ...doorWords(shop, { reply: undefined }, visit, door), isSure: false, isDoor: true } : undefined
  return {
    ...lineWords(shop, asked, line, now, door && visit.minute !== undefined ? visit : undefined),
    products: line.from === 'goods' ? line.goods : undefined,
    isSure,
  }
}

/** "现在开着，到22:30。", "买不到，安家茶22:30就关门了。" */
function doorWords({ name, phone }: Shop, { reply }: Pick<Asked, 'reply'>, visit: Visit, { is, words }: Door) {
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
