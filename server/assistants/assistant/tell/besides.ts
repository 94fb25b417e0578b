/** What the shop that was found says of all that they ask and wish besides: the answers first, and openly what it doesn't write. */
import { inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import { answering, isSurely } from '../find/answering'
import { linesFor } from '../find/lines'
import { menuFor, menuOf, priced, setFor } from '../find/menu'
import { isCalledSo, leftOver } from '../hear/left'
import { isAsking, type Question, whether, WHICH_OF_THEM } from '../hear/question'
import type { Search } from '../hear/sentence'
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

export function besides(shop: Shop, asker: Asker, search: Search, told: string, goods: readonly Product[] = menuFor(shop, asker, search)): Besides {
  const { questions, clauses, demands, people, need, fact, said = '', asked: { text } } = search
  const [unknown, unasked]: string[][] = [[], []]
  const answers = questions.flatMap((question): string[] => {
    const asked = question.text.split(' ').findLast(isAsking)
    if (!asked) return []
    const answer = tellAsked(shop, asker, question, fact ?? 'detail', text)
    const sure = answer?.isSure ? [worded(answer)] : []
    // "买袋米能不能送家去" asks more than where to buy it.
    const isMore = question.reply && !search.amenities.length && question.topics.some(({ isForm, isAside, isWish }) => !isForm && !isAside && !isWish)
    if (isMore && sure.length) return sure
    if (SEEKS.test(asked.replace(WHICH_OF_THEM, ''))) {
      // "有没有体检报告" may be asked of it, and "有没有火锅店" only looks for one.
      if (/有没有/.test(asked) && !search.amenities.length && need?.verb === '找' && answer?.first && !answer.products && !answer.isDoor) return sure
      // "有没有更衣室" looks for a place that has one.
      unknown.push(...leftOver(asked, [told, shop.name, ...linesFor(shop, asker).map(({ text }) => text)].join(), { need, topics: question.topics }))
      return []
    }
    if (sure.length) return sure
    if ((question.reply ?? question.topics.some(({ isForm }) => isForm)) && !isMet(search) && question.words.some(word => !said.includes(word) && !told.includes(word) && !isCalledSo(need, word))) unasked.push(whether(asked))
    return []
  })
  const lines = linesFor(shop, asker).filter(line => line.from !== 'post' && (shop.type !== 1 || !line.goods || line.goods.some(({ id }) => goods.some(one => one.id === id))))
  const lineOn = (wish: Question) => {
    const line = answering(lines, wish)
    return line && isSurely(wish, line) ? line.text : undefined
  }
  const wished = demands.map(demand => ({ demand, line: lineOn(demand) }))
  const isParty = people && people >= PARTY && shop.type === 4 && need?.verb !== '买'
  const size = sizeWords(shop, search, goods)
  const missing = [...unasked, ...[...unknown, ...wished.filter(({ line }) => !line).map(({ demand }) => demand.text)].filter((what, at, all) => !all.some((other, index) => index !== at && other.includes(what) && (other !== what || index < at))).map(what => `“${what}”`)]
  const written = [...wished.map(({ line }) => line), ...clauses.filter(({ text }) => !isAsking(text)).map(lineOn)]
  return {
    answers: [...size.startsWith('没有') ? [size] : [], ...new Set(answers)].join('\n'),
    notes: [
      total(shop, search), setWords(shop, asker, people), size.startsWith('没有') ? '' : size,
      ...written.filter((line, index, all): line is string => line !== undefined && ![told, ...answers, ...all.slice(index + 1)].some(other => other?.includes(line))).map(line => `店里写着“${line}”。`),
      missing.length || isParty ? unwritten([...isParty ? [`坐不坐得下${people}个人`] : [], ...missing].join('、') + (missing.length && !missing.at(-1)!.endsWith('”') ? '，' : ''), shop) : '',
      ...search.asides.cautions,
    ].join(''),
  }
}

/** They were asked for, and chosen by. */
const isMet = ({ amenities, budget, open }: Search) => amenities.length > 0 || Boolean(budget ?? open)
