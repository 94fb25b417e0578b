/** Answers by what a sentence means: they look for something, ask about one shop, or want to know how something is done. */
import { isBroad, needOf, vocabulary } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { plainly, wordsIn } from '../../tools/hearing/words'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { districtNamed, type Named, NEXT_TO } from './hear/names'
import { residentMeans, type Unclear } from './hear/resident-means'
import { abilities, type AbilityName } from './hear/wishes'
import { isEmpty, lookFor } from './look-for'
import type { Answer } from './reply'
import { askBack } from './tell/ask-back'
import { tellFact } from './tell/facts'
import { askButton } from './tell/suggestions'
import { meantIn } from './thread'

/** One sentence that somebody asks, read for itself. */
export interface ReadQuestion {
  asker: Asker
  text: string
  /** The shops that it names. */
  names: Named[]
  conversation: Conversation
}

/** Speaks of what is theirs, or was. */
export const OF_THEM = /我|昨|前天|(?<!晚)上[个次回周]|购物车|刚|那[张次笔个]|[花付买充领约订][了过]|卡[里号还充]|余额|零钱|积分|券|红包[^，。]*[用抵]|多花|少花/

/** Who names a shop asks that shop, unless they speak of what stands in the community. */
export const OF_POSTS = /招|[个零]活|要人|[那这]个[^，。 ]*套餐|工作|应聘|兼职|社区|帖|特价|(?:套餐|优惠).*用/

export function answerMeaning({ asker, text, names: [named], conversation }: ReadQuestion): Answer {
  const region = named ? undefined : districtNamed(asker.town, text)
  const isLandmark = NEXT_TO.some(word => text.includes(`${named?.called}${word}`))
  const words = plainly(text)
  const said = read(words)
  const meaning = residentMeans(text.replace(named?.called ?? region?.called ?? '', named ? '' : ' '), isLandmark ? undefined : named?.shop.id, said)
  const both = named ? undefined : answerBoth(asker, text, conversation)
  if (both) return both
  switch (meaning.is) {
    case 'ability': return abilities[meaning.name].answer(asker, { text, words, said, shop: meantIn(asker, conversation.turns, text).told?.shop, turns: conversation.turns })
    case 'unclear': return answerUnclear(asker, text, meaning, conversation)
    case 'fact':
      return tellFact(asker, meaning) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [askButton('附近有什么好吃的')] }
    case 'search': return lookFor(asker, { ...meaning.search, district: region?.district ?? meaning.search.district }, conversation)
  }
}

/** These are told from somebody's own records; for the rest a shop may have rules of its own: whether it takes things back, and until when. */
export const OF_RECORDS = new Set<AbilityName>(['orders', 'coupons', 'cards', 'recharge', 'balance', 'points', 'spending', 'leftBehind', 'reviewing', 'joinClub', 'cart', 'following'])

function answerUnclear(asker: Asker, text: string, meaning: Unclear, conversation: Conversation): Answer {
  // "健身房办卡咋收费" names what they look for, whatever else isn't understood.
  const thing = vocabulary().in(wordsIn(plainly(text))).findLast(({ means }) => !isBroad(means) && !means.name.endsWith('的'))
  const found = thing && lookFor(asker, { ...meaning.search, need: thing.means, said: thing.word }, conversation)
  return found && !isEmpty(found) ? found : askBack(meaning)
}

/** "买束花，顺便订个蛋糕" */
const ALSO = /顺便|另外|再(?=[买订找去吃喝做修])/

/** Who names two things to look for gets an answer to each. */
function answerBoth(asker: Asker, text: string, conversation: Conversation): Answer | undefined {
  const searches = text.split(ALSO).flatMap(part => {
    const { search } = { search: undefined, ...residentMeans(part) }
    return search?.need && (search.said ?? wordsIn(part).some(word => needOf(word) === search.need)) ? search : []
  })
  if (new Set(searches.map(({ need }) => need)).size < 2) return undefined
  const [first, second] = searches.map(search => lookFor(asker, search, conversation))
  return { ...first, text: `${first.text}\n${second.text}`, suggestions: [first, second].flatMap(({ suggestions }) => suggestions.slice(0, 1)) }
}
