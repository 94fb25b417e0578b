/** Answers what needs no more than the names in a question: shops side by side, prices, a neighbour who is called by their name. */
import { needOf } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import { type Named, shopLike } from '../hear/names'
import type { Answer } from '../reply'
import { tellSums } from './bill'
import { compare } from './compare'
import { tellNeighbour } from './neighbours'
import { asks } from './suggestions'

export function answerNames(asker: Asker, text: string, names: Named[]): Answer | undefined {
  const { town } = asker
  const named = names.map(({ shop }) => shop)
  const prices = tellSums(asker, text, names)
  if (prices) return prices
  if (named.length > 1) return compare(named, asker, text)
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  const services = named.length ? [] : town.services.filter(({ contactName }) => contactName.length > 1 && text.includes(contactName) && !needOf(contactName))
  return services.length ? tellNeighbour(services, text) : undefined
}
