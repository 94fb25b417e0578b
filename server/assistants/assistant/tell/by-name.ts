/** Answers what needs no more than the names in a question: shops side by side, prices, a neighbour who is called by their name. */
import type { Shop } from '../../../catalog/shops/tables'
import { needOf } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import { type Named, shopLike } from '../hear/names'
import type { Answer } from '../reply'
import { tellNeighbour } from './neighbours'
import { tellSums } from './reckoning'
import { shopWords } from './shop-words'
import { asks } from './suggestions'

/** Each with all that one compares by. */
const beside = (shops: Shop[], asker: Asker): Answer => ({
  text: shops.map(shop => `${shop.name}：${shop.score ? `${shop.score}分，` : ''}${shopWords(shop, asker)}。`).join('\n'),
  shops, suggestions: shops.map(({ name }) => asks(`${name}评价怎么样`)),
})

export function answerNames(asker: Asker, text: string, names: Named[]): Answer | undefined {
  const { town } = asker
  const named = names.map(({ shop }) => shop)
  const prices = tellSums(asker, text, names)
  if (prices) return prices
  if (named.length > 1) return beside(named, asker)
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  const services = named.length ? [] : town.services.filter(({ contactName }) => contactName.length > 1 && text.includes(contactName) && !needOf(contactName))
  return services.length ? tellNeighbour(services) : undefined
}
