/** What people say next in few words: they ask on about what was told last ("多少钱", "远吗"), or want others like it ("便宜一点的", "换一家"). */
import type { Shop } from '../../catalog/shops/tables'
import { amenities, budgetIn, facts, orders } from '../../tools/hearing/conditions'
import { type Need, needs, vocabulary } from '../../tools/hearing/needs'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { plainly, wordsIn } from '../../tools/hearing/words'
import { askOf } from './ask-of'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { FOOD } from './find/town'
import { residentMeans } from './hear/resident-means'
import type { Search } from './hear/search'
import { conditionsIn } from './hear/sentence'
import { residents, type TownWish } from './hear/wishes'
import { lookFor } from './look-for'
import type { Answer } from './reply'
import { shownBy, type ToldLast, toldLast } from './told-last'

/** "还有别的吗" wants others than those that were shown. */
const MORE = /^.{0,3}(?:还有(?:没有)?(?:别的|其他的?|类似的|吗|没有?)?|有没有(?:别的|其他的?)|有别的|换一?[个家]|别的|其[他它]的?|再(?:来|推荐|找)(?:[一几]?[个家])?|更多)(?:店|优惠|帖子|服务)?[吗呢么没]?$/

/** What stands beside them says nothing: "有便宜一点的吗", "那它现在几点关门呢". */
const FILLERS = /[他她它]们?家?|[那这][家个种款]?店?|要是|怎么|一般|大概|左右|以[内下]|现在|晚上|[一有]?[点些]?儿?的|有没有|合适|方便|可以|[还有要是能行会去来给你我都]|[吗么呢吧不没了]+$|[\d一二两三四五六七八九十百]+[块元]?/g

/** Asks what anything may have, or sets a condition alone. */
function bareIn(text: string): 'fact' | 'condition' | undefined {
  const { about, days } = read(text)
  const words = wordsIn(text)
  // "今天有什么优惠" is asked of the town.
  if (facts.in(words).some(({ means }) => means === 'offers') && (days.length || /什么|哪/.test(text))) return undefined
  const [asked, wished] = [facts.in(words), [...orders.in(words), ...amenities.in(words)]]
  const isOfTime = /[·]/.test(about) && /[行能可来去][吗以不么]|方便/.test(text)
  if (!asked.length && !wished.length && !budgetIn(text) && !isOfTime) return undefined
  const rest = [...asked, ...wished].reduce((left, { word }) => left.replace(word, ''), about.replaceAll(TAKEN, '')).replace(FILLERS, '').trim()
  return rest ? undefined : orders.in(words).some(({ word }) => !/远/.test(word)) || /^(?!.*(?:怎么|多少|几)).*的[吗么]?$|以[内下]$|左右$/.test(text) ? 'condition' : 'fact'
}

/** What a shop is: 奶茶, 火锅. A restaurant that is called by no dish is like any other. */
function kindOf({ name, tags, type, categoryId }: Shop): TownWish | undefined {
  const isMeal = FOOD.includes(categoryId)
  const fits = ({ verb }: Need) => isMeal ? verb === '吃' || verb === '喝' : type === 1 ? verb === '买' : verb !== '吃' && verb !== '喝'
  const known = vocabulary().in([...wordsIn(name), ...tags.flatMap(wordsIn)]).map(({ means }) => means).find(need => !ANY.has(need.name) && fits(need))
  return (known?.name ?? (isMeal ? '好吃的' : undefined)) as TownWish | undefined
}
const ANY = new Set(['好吃的', '家常菜', '喝的', '礼物', '出去玩', '好店', '好物', '上门师傅'])

/** What was told last was found by their last search, or it is a shop that they named: then others of its kind are meant. */
function goOn(asker: Asker, conversation: Conversation, last: ToldLast | undefined, change: (search: Search) => Search, more: boolean): Answer | undefined {
  const { search, seen } = conversation
  const isOf = (shop: Shop) => seen.some(({ list, id }) => list === 'shops' ? id === shop.id : list === 'products' && asker.town.products.some(product => product.id === id && product.shopId === shop.id))
  if (search && (!last?.shop || isOf(last.shop))) return lookFor(asker, change(search), conversation, more)
  const kind = last?.shop && kindOf(last.shop)
  const meaning = kind && residentMeans(residents.offer(kind))
  if (meaning?.is !== 'search') return undefined
  const others = { ...asker, besides: last!.shop!.name, town: { ...asker.town, shops: asker.town.shops.filter(shop => shop !== last!.shop) } }
  const told = lookFor(others, change({ ...meaning.search, ...conditionsIn('', [], read('')), need: needs.get(kind!), said: undefined }), conversation)
  conversation.seen = [...conversation.seen, { list: 'shops', id: last!.shop!.id }]
  return told
}

export function answerNext(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const text = plainly(said)
  const last = toldLast(asker, conversation.turns, said)
  if (MORE.test(text)) return goOn(asker, conversation, last, search => search, true)
  const bare = bareIn(text)
  if (bare === 'condition') {
    const found = goOn(asker, conversation, last, search => ({ ...search, ...namedIn(text, search) }), false)
    return found && /(?<!最)便宜/.test(text) && last && isSame(last, found) ? { ...found, text: `没有更便宜的了${last.shop ? `，最便宜的就是${last.product?.name ?? last.shop.name}` : ''}。` } : found
  }
  return bare && last && askOf(asker, last, text)
}

/** What was told before comes first again. */
function isSame({ shop, product, shown }: ToldLast, found: Answer): boolean {
  const now = shownBy(found)
  return shop ? now.shopId === shop.id && now.product === product?.name : now.notes?.at(0)?.id === shown.id
}

/** Only what they say now: the rest stays as it was. */
const namedIn = (text: string, { need }: Search): Partial<Search> =>
  Object.fromEntries(Object.entries(conditionsIn(text, wordsIn(text), read(text), need)).filter(([, value]) => Array.isArray(value) ? value.length : value !== undefined))
