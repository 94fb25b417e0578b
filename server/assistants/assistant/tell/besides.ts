/** What the shop that was found says of all that they ask and wish besides: the answers first, and openly what it doesn't write. */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import { answering, isSurely } from '../find/answering'
import { linesFor } from '../find/lines'
import { isSubject } from '../find/meanings'
import { menuFor } from '../find/menu'
import { leftOver } from '../hear/left'
import { isAsking, type Question, WHICH_OF_THEM } from '../hear/question'
import type { Search } from '../hear/search'
import { tellAsked, worded } from './one-question'
import { unwritten } from './shop-words'

interface Besides {
  /** "拿得到：生日蛋糕提前三小时订就能取。" */
  answers: string
  /** What it writes of their wishes, and what it doesn't. */
  notes: string
}

/** What so many spend there, and whether they have it. */
function total(shop: Shop, { people, budget, need, fact }: Search): string {
  if (!people || people < 2 || !shop.averageSpend || shop.type === 3 || need?.verb === '买' || !budget && fact !== 'price') return ''
  const sum = inYuan(shop.averageSpend * people)
  return `${people}个人大约${sum}元${budget ? sum <= budget * people ? '，够了' : '，不够' : ''}。`
}

/** So many may find no table. */
const PARTY = 8

/** Looks for somebody or something, or asks what it costs, and that is told anyway. */
const SEEKS = /谁[能会来家]|的(?:店|地方|师傅|馆子)?$|什么|有没有|有吗|有不|想|找|附近|哪|推荐|最好|买|多少钱|开不开|开门|关门/

/** The answers to what they ask, and what the shop doesn't write of it. */
interface Answered { answers: string[]; unknown: string[] }

function answerOne(shop: Shop, asker: Asker, search: Search, question: Question, told: string): Answered {
  const { need, fact, amenities } = search
  const asked = question.text.split(' ').findLast(isAsking)
  if (!asked) return { answers: [], unknown: [] }
  const answer = tellAsked(shop, asker, question, fact ?? 'detail', search.asked.text)
  // "买袋米能不能送家去" asks more than where to buy it.
  const isMore = question.reply && !amenities.length && question.topics.some(isSubject)
  const seeks = SEEKS.test(asked.replace(WHICH_OF_THEM, ''))
  if (answer?.isSure && (isMore || !seeks)) return { answers: [worded(answer)], unknown: [] }
  if (!seeks && !question.reply) return { answers: [], unknown: [] }
  const written = [told, shop.name, ...linesFor(shop, asker).map(({ text }) => text)].join()
  return { answers: [], unknown: leftOver(asked, written, { need, topics: question.topics }).map(what => `“${what}”`) }
}

/** "“不放香菜”、坐不坐得下10个人店里没写" */
function unknownWords(shop: Shop, { people = 1, need }: Search, unknown: string[]): string {
  const isParty = people >= PARTY && shop.type === 4 && need?.verb !== '买'
  const own = unknown.filter((what, at) => !unknown.some((other, index) => index !== at && other.includes(what.slice(1, -1)) && (other !== what || index < at)))
  const all = [...own, ...isParty ? [`坐不坐得下${people}个人`] : []]
  return all.length ? unwritten(all.join('、'), shop) : ''
}

/** What it writes of a wish. */
function wishOn(shop: Shop, asker: Asker, wish: Question, goods: readonly Product[]): string | undefined {
  const lines = linesFor(shop, asker).filter(line => line.from !== 'post' && (shop.type !== 1 || !line.goods || line.goods.some(({ id }) => goods.some(one => one.id === id))))
  const line = answering(lines, wish)
  return line && isSurely(wish, line) ? line.text : undefined
}

export function besides(shop: Shop, asker: Asker, search: Search, told: string, goods: readonly Product[] = menuFor(shop, asker, search)): Besides {
  const answered = search.questions.map(question => answerOne(shop, asker, search, question, told))
  const answers = [...new Set(answered.flatMap(({ answers }) => answers))]
  const wishes = [...search.demands, ...search.clauses.filter(({ text }) => !isAsking(text))].map(wish => ({ wish, line: wishOn(shop, asker, wish, goods) }))
  const written = wishes.flatMap(({ line }) => line ?? [])
  const unknown = wishes.flatMap(({ wish, line }) => line || !search.demands.includes(wish) ? [] : `“${wish.text}”`)
  const isNew = (line: string, at: number) => ![told, ...answers, ...written.slice(at + 1)].some(other => other.includes(line))
  return {
    answers: answers.join('\n'),
    notes: [
      total(shop, search),
      ...written.filter(isNew).map(line => `店里写着“${line}”。`),
      unknownWords(shop, search, [...answered.flatMap(({ unknown }) => unknown), ...unknown]),
      ...search.asides.cautions,
    ].join(''),
  }
}
