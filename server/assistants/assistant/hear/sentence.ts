/** What one sentence says besides its wish: what is looked for by name, under which conditions, and which fact is asked. */
import { dayOf } from '../../../core/town-time'
import { amenities, budgetIn, type Fact, facts, orders, peopleIn } from '../../../tools/hearing/conditions'
import { type Need, needOf, needs, vocabulary } from '../../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Said } from '../../../tools/hearing/said'
import { isNoun, isQuality, isTelling, wordsIn } from '../../../tools/hearing/words'
import { notices } from '../abilities/notices'
import { questionOf, questionsIn } from './question'
import type { Conditions, Moment, Search } from './search'
import { residents, type TownWish } from './wishes'

/** "有什么优惠" asks for no menu. */
export function factIn(words: string[]): Fact | undefined {
  const [first, ...others] = facts.in(words).map(({ means }) => means)
  return first === 'menu' && others.includes('offers') ? 'offers' : first
}

/** Names what they look for or leave out, or only says what it may cost: then nobody looks that clause up. */
const isOf = (clause: string, things: string[], need?: Need) =>
  budgetIn(clause) !== undefined || things.some(thing => clause.includes(thing)) || vocabulary().in(wordsIn(clause)).some(({ means }) => means === need)

/** Without a wish it holds conditions alone: "便宜一点的". */
export function searchIn(text: string, words: string[], read: Said, wish?: TownWish, without: string[] = []): Search {
  const said = wish && thingIn(words, wish)
  const need = wish && (needs.get(wish) ?? needOf(said ?? ''))
  const looked = wish && wish in notices ? notices[wish as keyof typeof notices] : undefined
  const things = [...without, ...said ? [said] : []]
  return {
    among: wish === 'offers' ? 'offers' as const : looked ? 'posts' as const : 'shops' as const,
    asked: questionOf(text), questions: questionsIn(text).map(questionOf), without, need, said, notices: looked,
    ...conditionsIn(text, words, read, need),
    fact: factIn(words),
    clauses: text.split(' ').filter(clause => !isOf(clause, things, need)).map(questionOf),
  }
}

const NOW = /现在|这会儿|这个点|此刻|还开|开着|没关门|还开门/

/** "晚上十点以后", or only the day: a shop keeps its hours every day. */
function momentIn({ hours, sides, days: [day] }: Said): Moment | undefined {
  // Of several the last is asked for: "学校十点集合，早上七点有人不".
  const named = hours ?? sides.at(-1)
  return named ? { name: named.name, at: named.at } : day && day.ahead.from > dayOf() ? { name: day.ahead.name } : undefined
}

const AWAY = new RegExp(`(${NUMBER})(米|公里|里路?|分钟)(?:的?路程)?(?:以内|之内|内|范围|就[能到]|能[走到])`)
const METRES: Record<string, number> = { 米: 1, 公里: 1000, 里: 500, 里路: 500, 分钟: 65 }

/** "两公里以内", "走路十分钟能到" */
function awayIn(text: string): number | undefined {
  const [, count, unit] = AWAY.exec(text) ?? []
  return count && (unit !== '分钟' || text.includes('走')) ? numberOf(count) * METRES[unit] : undefined
}

export function conditionsIn(text: string, words: string[], said: Said, need?: Need): Conditions {
  const range = said.limit?.upTo ? said.limit : undefined
  const [people, budget] = [peopleIn(text), range?.upTo ?? budgetIn(text)]
  const wished = amenities.in(words).map(({ means }) => means)
  return {
    // Who comes to the house needs no seats and no car park.
    amenities: need?.verb === '找' && need.neighbours.length ? [] : [...new Set(wished)],
    order: orders.in(words)[0]?.means,
    budget: people && budget && !['喝', '买'].includes(need?.verb ?? '') && !/人均|每人|一个人/.test(text) ? budget / people : budget,
    least: range?.number,
    open: momentIn(said) ?? (NOW.test(text) ? 'now' : undefined),
    score: said.score, away: awayIn(text),
    people,
  }
}

/** So many words may name one thing. */
const LONGEST = 4

/** The longest thing that is named and speaks for this wish, so that an answer may call it so. Posts hold anything: there it is the last noun. */
function thingIn(words: string[], wish: TownWish): string | undefined {
  const turns = words.flatMap((_, start) => Array.from({ length: Math.min(LONGEST, words.length - start) }, (_, more) => words.slice(start, start + more + 1)))
  const need = needs.get(wish)
  const isOwn = (turn: string) => need ? residents.wishesOf(turn).includes(wish) || need.found.includes(turn) : needOf(turn) !== undefined
  const things = turns.filter(isThing).map(turn => turn.join('')).filter(isOwn)
  const longest = things.reduce<string | undefined>((best = '', thing) => thing.length >= best.length ? thing : best, undefined)
  const noun = words.findLast(word => isNoun(word) && !COMMON.test(word) && !amenities.get(word) && !facts.get(word) && !orders.get(word) && word.length > 1 && (!need || isKindOf(need, word)))
  return (longest ?? noun)?.replace(GETS, '')
}

/** 虾饺 is a kind of 饺子. */
const isKindOf = ({ name, found, any }: Need, word: string) => [name, ...found, ...any].join('').includes(word.at(-1)!)

/** 羽绒服 and 洗羽绒服, but not 鱼竿断了, 新鲜 or 发霉. */
function isThing(turn: string[]): boolean {
  const last = turn.at(-1)!
  if (!turn.every(isTelling) || /^(?:还?有|没|太)/.test(turn[0]) || COMMON.test(last)) return false
  return isNoun(last) || turn.length === 1 && !isQuality(last) && !/^(?:发|掉|坏|漏|堵)/.test(last)
}

const GETS = /^(?:[无低少]糖|[想要去来买订卖吃喝找送带给爱旧]|小孩|[一两几半][束把捧支枝朵份个条碗杯斤盒瓶])+(?=.)/

/** Stands in what anybody may say. */
export const COMMON = /^(?:有|没有|有没有|还有|还要|别的|店里|社区|街坊|邻居|小区|帖子|启事|新鲜事|新闻|消息|事情|活动|工作|旧货|新鲜|正宗|安静|是|能|可以|会|要|想|去|来|到|在|给|帮|问|知道|看|说|请|两样|吃|喝|买|卖|找|做|用|开|点|好|店|家|钱|送|人|想吃|想喝|想买|吃饭|多少钱|哪家|推荐|附近|老板|师傅|天亮|早上|晚上|中午|下午|地方|时间|时候|家里|小孩|老人|朋友|大家|女朋友|男朋友|闺蜜|老师|领导|客户|客人|同学|长辈|婆婆|公公|岳父|岳母|丈母娘|丈人|老丈人|亲家|女婿|病人|同事|公司|学校|单位|东西|爱人|妈妈|爸爸|奶奶|爷爷|儿子|女儿|今天|明天|周末|电话|价格|排队|上门)$/
