/** Who names two things to look for gets an answer to each. */
import { type Need, vocabulary } from '../../tools/hearing/needs'
import { plainly, wordsIn } from '../../tools/hearing/words'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import type { Search } from './hear/search'
import { understand } from './hear/understand'
import { isEmpty, lookFor } from './look-for'
import type { Answer } from './reply'

/** What adds a wish to another: "顺便洗一下空调", "吃完去按摩", "再买个蛋糕". */
const ALSO = /顺便|另外|然后|[吃玩逛看买弄][完好]了?再?(?=去|找|想)|(?:再|还[想要得]|也想)(?=[买订找带去吃喝做洗修来送加])/

/** What stands between two kinds: "奶茶或者咖啡", "卖花卖蛋糕的". */
const JOINT = /^(?:[和跟或与、]|还是|或者)?[卖买做修吃喝洗学]?$/
/** One dish is called by two such words, a cake by what is in it, and whom they want by what he does. */
const isOneThing = ({ verb }: Need, { name }: Need) => verb === '吃' || ['蛋糕', '面包'].includes(name) || name.endsWith('师傅')

/** The same question for each of two kinds: "有喝奶茶咖啡的吗" looks for either. */
function forEach(text: string): string[] {
  // "卖花" is one word.
  const words = wordsIn(plainly(text)).flatMap(word => !vocabulary().get(word) && /^[卖做修]./.test(word) ? [word[0], word.slice(1)] : [word])
  const kinds = vocabulary().in(words).map(({ word, means }) => ({ word, means, at: text.indexOf(word) })).filter(({ at }) => at >= 0).sort((a, b) => a.at - b.at)
  for (const [index, first] of kinds.entries()) {
    const second = kinds[index + 1]
    if (!second || first.means === second.means || first.means.verb !== second.means.verb) continue
    const between = text.slice(first.at + first.word.length, second.at)
    if (!JOINT.test(between) || !between && (first.means.verb === '找' || isOneThing(first.means, second.means) || first.word.length < 2)) continue
    return [text.slice(0, first.at + first.word.length) + text.slice(second.at + second.word.length), text.slice(0, first.at) + text.slice(second.at)]
  }
  return []
}

/** "剪完头发想吃火锅" looks for both only where they say so: "都在附近的". */
const AFTER = new RegExp(`${ALSO.source}|(?<=完[^，, 想去]{0,3})(?=想|去|吃|喝)`)
/** What holds for all that they name: "都要今天拿". */
const ALL = /[，, ]都要?([^，, ]+)$/

export function answerBoth(asker: Asker, text: string, conversation: Conversation): Answer | undefined {
  const [called, shared] = ALL.exec(text) ?? []
  const said = called ? text.replace(called, '') : text
  const added = said.split(shared ? AFTER : ALSO)
  const asked = shared && !/附近|哪/.test(shared) ? `，能${shared}吗` : ''
  const parts = (added.length === 2 ? added : forEach(said)).map(part => part + asked)
  const searches = parts.flatMap(part => shopsWanted(part) ?? [])
  if (searches.length < 2 || searches[0].need === searches[1].need) return undefined
  const answers = searches.map(search => lookFor(asker, search, conversation))
  if (added.length === 2 && answers.every(isEmpty)) return undefined
  const shops = answers.flatMap(answer => shopsIn(answer, asker))
  // "半夜一点还想吃烧烤" wants one thing.
  if (new Set(shops).size < shops.length) return undefined
  return {
    text: answers.map(({ text }) => text).join('\n'),
    shops, services: answers.flatMap(({ services = [] }) => services), suggestions: answers.flatMap(({ suggestions }) => suggestions.slice(0, 1)),
  }
}

function shopsWanted(part: string): Search | undefined {
  const meaning = understand(part)
  return meaning.is === 'search' && meaning.search.among === 'shops' && meaning.search.need ? meaning.search : undefined
}

/** The first ones, also of goods: cards of both kinds would hide each other. */
const shopsIn = ({ shops = [], products = [] }: Answer, { town }: Asker) =>
  [...shops.slice(0, 2), ...town.shops.filter(({ id }) => id === products.at(0)?.shopId)]
