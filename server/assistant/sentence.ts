/** What one sentence says besides its wish: what is looked for by name, under which conditions, and which fact is asked. */
import { isNoun, isTelling, wordsIn } from '../hearing/words'
import { type Notices, notices } from './abilities/notices'
import { amenities, type Amenity, budgetIn, type Fact, facts, type Order, orders, peopleIn } from './conditions'
import { residents, type TownWish } from './hearing'
import { type Need, needOf, needs } from './needs'
import { timeIn, type TimeOfDay } from './time-words'

/** What somebody looks for. */
export interface Search {
  among: 'shops' | 'offers' | 'posts'
  /** The question itself: it chooses among things that answer alike. */
  text: string
  need?: Need
  /** What he calls it: 枇杷, 洗羽绒服. */
  said?: string
  notices?: Notices
  amenities: Amenity[]
  order?: Order
  /** The most that it may cost, in yuan. */
  budget?: number
  open?: 'now' | TimeOfDay
  /** How many come. */
  people?: number
  /** What is asked about it besides: "附近的花店电话多少". */
  fact?: Fact
  /** What else it should have or allow, as he put it: "不放香菜". */
  demands: string[]
  /** All that he says besides naming it: a shop's own words may answer it. */
  details: string[]
  /** Another district than the one where the asker is. */
  district?: string
}

export const factIn = (words: string[]): Fact | undefined => facts.in(words)[0]?.means

const NOW = /现在|这会儿|这个点|此刻|还开|开着|没关门|还开门/

/** Without a wish it holds conditions alone: "便宜一点的". */
export function searchIn(text: string, words: string[], wish?: TownWish): Search {
  const conditions = amenities.in(words)
  const said = wish && saidIn(words, wish)
  const need = wish ? needs.get(wish) ?? needOf(said ?? '') : undefined
  const [people, budget] = [peopleIn(text), budgetIn(text)]
  // Who comes to the house needs no seats and no car park.
  const comesHome = need?.verb === '找' && need.neighbours.length > 0
  return {
    among: wish === 'offers' ? 'offers' : wish && wish in notices ? 'posts' : 'shops',
    text, need, said,
    notices: wish && wish in notices ? notices[wish as keyof typeof notices] : undefined,
    amenities: comesHome ? [] : [...new Set(conditions.filter(({ word }) => !said?.includes(word)).map(({ means }) => means))],
    order: orders.in(words)[0]?.means,
    budget: people && budget && !/人均|每人|一个人/.test(text) ? budget / people : budget,
    open: timeIn(text) ?? (NOW.test(text) ? 'now' : undefined),
    people,
    fact: factIn(words),
    demands: text.split(' ').flatMap(clause => demandIn(clause) ?? []).filter(demand => !said || !demand.includes(said)),
    details: words.filter(word => isTelling(word) && !said?.includes(word) && !COMMON.test(word) && !isRefused(words, word)),
  }
}

/** So many words may name one thing. */
const LONGEST = 4

/** The longest turn that speaks for this wish alone; of what nobody taught, the last noun. */
function saidIn(words: string[], wish: TownWish): string | undefined {
  const turns = words.flatMap((_, start) => Array.from({ length: Math.min(LONGEST, words.length - start) }, (_, more) => words.slice(start, start + more + 1).join(''))).filter(turn => !ASKS.test(turn))
  const isOwn = (turn: string) => needs.has(wish) ? residents.wishesOf(turn).includes(wish) : needOf(turn) !== undefined
  const known = turns.filter(isOwn).reduce<string | undefined>((longest = '', turn) => turn.length >= longest.length ? turn : longest, undefined)
  const said = known ?? words.findLast(word => word.length > 1 && isNoun(word) && !COMMON.test(word) && !amenities.get(word) && !facts.get(word) && !orders.get(word))
  // "买束花" wants 花, but "洗羽绒服" is wanted as a whole.
  return needs.get(wish)?.verb === '找' ? said : said?.replace(GETS, '')
}

const ASKS = /多少|几|吗|哪|有没|怎么|什么|优惠|便宜|最|近|点|开|还|能|不|我|想|要|谁|在/
const GETS = /^(?:想|要|去|来|买|订|卖|吃|喝|找|送|点|带|给)+(?:[一两几半]?[个点些束条双份杯碗斤箱把盒瓶])?(?=.)/

/** Stands in what anybody may say. */
const COMMON = /^(?:有|没有|是|能|可以|会|要|想|去|来|到|在|给|帮|问|知道|看|说|请|两样|吃|喝|买|卖|找|做|用|开|点|好|店|家|钱|送|人|想吃|想喝|想买|吃饭|多少钱|哪家|推荐|附近|老板|师傅|天亮|早上|晚上|中午|下午|地方|时间|时候|家里|小孩|老人|朋友|同事|公司|学校|单位|东西|爱人|妈妈|爸爸|奶奶|爷爷|儿子|女儿|今天|明天|周末|电话|价格|手机)$/

/** "不用排队的" is no praise for a shop where people queue. */
const isRefused = (words: string[], word: string) => /^(?:不|不用|不要|不想|别|没有?|怕|不能)$/.test(words[words.indexOf(word) - 1] ?? '')

const DEMAND = /(?:不要|不放|别放|不加|别加|少放|多放|最好有|最好能|要能|自己带)([^ 的吗么]{1,8})/

/** What a dish or a shop should be like, where no table knows it. */
function demandIn(clause: string): string | undefined {
  const demand = DEMAND.exec(clause)
  return demand && wordsIn(demand[1]).some(word => isNoun(word) && !amenities.get(word)) ? demand[0].replace(/^最好/, '') : undefined
}

export const hasCondition = ({ amenities, order, budget, open }: Search) => amenities.length > 0 || Boolean(order ?? budget ?? open)

/** Says nothing of what it is about: "电话多少", "哪家最便宜". */
export const isBare = ({ need, notices }: Search) => !need && !notices
