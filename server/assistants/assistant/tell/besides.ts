/** What the shop that was found says of all that they ask and wish besides: the answers first, and openly what it doesn't write. */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { amenities, budgetIn } from '../../../tools/hearing/conditions'
import { wordsIn } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { answering, isSurely } from '../find/answering'
import { linesFor } from '../find/lines'
import { isSubject } from '../find/meanings'
import { menuFor, menuOf, priced, setFor } from '../find/menu'
import { isCalledSo, leftOver } from '../hear/left'
import { isAsking, type Question, whether, WHICH_OF_THEM } from '../hear/question'
import type { Search } from '../hear/search'
import { tellAsked, worded } from './asked'
import { sizeWords } from './menu'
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

function setWords(shop: Shop, asker: Asker, people = 1): string {
  const set = people > 2 ? setFor(menuOf(shop, asker), people) : undefined
  return set ? `有${priced(set)}。` : ''
}

/** Looks for somebody or something, or asks what it costs, and that is told anyway. */
const SEEKS = /谁[能会来家]|的(?:店|地方|师傅|馆子)?$|什么|有没有|有吗|有不|想|找|附近|哪|推荐|最好|买|多少钱|开不开|开门|关门/

/** The answers to what they ask, and what the shop doesn't write of it. */
interface Answered { answers: string[]; unknown: string[] }

function answerOne(shop: Shop, asker: Asker, search: Search, question: Question, told: string): Answered {
  const { need, fact, said = '' } = search
  const isChosen = search.amenities.length > 0
  const asked = question.text.split(' ').findLast(isAsking)
  if (!asked) return { answers: [], unknown: [] }
  const answer = tellAsked(shop, asker, question, fact ?? 'detail', search.asked.text)
  const sure: Answered = { answers: answer?.isSure ? [worded(answer)] : [], unknown: [] }
  // "买袋米能不能送家去" asks more than where to buy it,
  const hasSubject = question.topics.some(topic => isSubject(topic) && !topic.isWish)
  const isMore = question.reply && !isChosen && hasSubject
  // and "有没有体检报告" may be asked of it, where "有没有火锅店" only looks for one.
  const isOfIt = /有没有/.test(asked) && !isChosen && need?.verb === '找' && answer?.first && !answer.products && !answer.isDoor
  const seeks = SEEKS.test(asked.replace(WHICH_OF_THEM, ''))
  if (sure.answers.length && (isMore || isOfIt || !seeks)) return sure
  // "有没有更衣室" looks for a place that has one.
  if (seeks) {
    const written = [told, shop.name, ...linesFor(shop, asker).map(({ text }) => text)].join()
    return { answers: [], unknown: leftOver(asked, written, { need, topics: question.topics }).map(what => `“${what}”`) }
  }
  const isAsked = question.reply ?? question.topics.some(({ isForm }) => isForm)
  const isNew = hasSubject && !question.words.length || question.words.some(word => !said.includes(word) && !told.includes(word) && !isCalledSo(need, word))
  return { answers: [], unknown: isAsked && !isMet(asked, search) && isNew ? [whether(asked)] : [] }
}

/** What it writes of their wishes, and which of them it doesn't speak of. */
function wishesOn(shop: Shop, asker: Asker, { demands, clauses }: Search, goods: readonly Product[]): { written: string[]; unknown: string[] } {
  const lines = linesFor(shop, asker).filter(line => line.from !== 'post' && (shop.type !== 1 || !line.goods || line.goods.some(({ id }) => goods.some(one => one.id === id))))
  const lineOn = (wish: Question) => {
    const line = answering(lines, wish)
    return line && isSurely(wish, line) ? [line.text] : []
  }
  return {
    written: [...demands, ...clauses.filter(({ text }) => !isAsking(text))].flatMap(lineOn),
    unknown: demands.filter(demand => !lineOn(demand).length).map(({ text }) => `“${text}”`),
  }
}

/** "“不放香菜”、坐不坐得下10个人店里没写": what is named within another isn't named again. */
function unknownWords(shop: Shop, { people = 1, need }: Search, unknown: string[]): string {
  const bare = unknown.map(what => what.replace(/[“”]/g, ''))
  const own = unknown.filter((_, at) => !bare.some((other, index) => index !== at && other.includes(bare[at]) && (other !== bare[at] || index < at)))
  const all = [...people >= PARTY && shop.type === 4 && need?.verb !== '买' ? [`坐不坐得下${people}个人`] : [], ...own]
  return all.length ? unwritten(all.join('、') + (own.length && !own.at(-1)!.endsWith('”') ? '，' : ''), shop) : ''
}

export function besides(shop: Shop, asker: Asker, search: Search, told: string, goods: readonly Product[] = menuFor(shop, asker, search)): Besides {
  const answered = search.questions.map(question => answerOne(shop, asker, search, question, told))
  const answers = [...new Set(answered.flatMap(({ answers }) => answers))]
  const { written, unknown } = wishesOn(shop, asker, search, goods)
  const isNew = (line: string, at: number) => ![told, ...answers, ...written.slice(at + 1)].some(other => other.includes(line))
  const size = sizeWords(shop, search, goods)
  const lacksSize = size.startsWith('没有')
  return {
    answers: [...lacksSize ? [size] : [], ...answers].join('\n'),
    notes: [
      total(shop, search), setWords(shop, asker, search.people), lacksSize ? '' : size,
      ...written.filter(isNew).map(line => `店里写着“${line}”。`),
      unknownWords(shop, search, [...answered.flatMap(({ unknown }) => unknown), ...unknown]),
      ...search.asides.cautions,
    ].join(''),
  }
}

/** It was chosen by what they ask for there: "有没有五十以内的". */
const isMet = (asked: string, { open }: Search) => amenities.in(wordsIn(asked)).length > 0 || budgetIn(asked) !== undefined || open !== undefined && /开|营业/.test(asked)
