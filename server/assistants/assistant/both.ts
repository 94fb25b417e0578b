/** Who names two things to look for gets an answer to each. */
import { type Answer } from './answer'
import type { Asker } from './asker'
import { type Conversation, newConversation } from './conversations'
import type { Search } from './hear/sentence'
import { understand } from './hear/understand'
import { isEmpty, lookFor, remember, thingsOf } from './look-for'

/** What adds a wish to another: "顺便洗一下空调", "吃完去按摩", "再买个蛋糕". */
const ALSO = /顺便|另外|然后|[吃玩逛看买弄][完好]了?再?(?=去|找|想)|(?:再|还[想要得]|也想)(?=[买订找带去吃喝做洗修来送加])/

export function answerBoth(asker: Asker, text: string, conversation: Conversation): Answer | undefined {
  const parts = text.split(ALSO)
  const searches = parts.length === 2 ? parts.flatMap(part => shopsWanted(part) ?? []) : []
  if (searches.length < 2 || searches[0].need === searches[1].need) return undefined
  const answers = searches.map(search => lookFor(asker, search, false, conversation))
  if (answers.every(isEmpty)) return undefined
  const shops = answers.flatMap(answer => shopsIn(answer, asker))
  remember(conversation, { shown: thingsOf('shops', shops) })
  return {
    text: answers.map(({ text }) => text).join('\n'),
    shops, services: answers.flatMap(({ services = [] }) => services), suggestions: answers.flatMap(({ suggestions }) => suggestions.slice(0, 1)),
  }
}

function shopsWanted(part: string): Search | undefined {
  const meaning = understand(part, newConversation())
  return meaning.is === 'search' && meaning.search.among === 'shops' && meaning.search.need ? meaning.search : undefined
}

/** The first ones, also of goods: cards of both kinds would hide each other. */
const shopsIn = ({ shops = [], products = [] }: Answer, { town }: Asker) =>
  [...shops.slice(0, 2), ...town.shops.filter(({ id }) => id === products.at(0)?.shopId)]
