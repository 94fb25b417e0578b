/** Answers what needs no more than the names in a question: shops side by side, prices, a neighbour who is called by their name. */
import type { Shop } from '../../../catalog/shops/tables'
import { needOf } from '../../../tools/hearing/needs'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import type { Conversation } from '../conversations'
import { type Named, shopLike } from '../hear/names'
import { remember, thingsOf } from '../look-for'
import { compare, sidesIn } from './compare'
import { tellNeighbour } from './neighbours'
import { asks } from './suggestions'
import { tellSums } from './sums'

export function answerNames(asker: Asker, text: string, names: Named[], conversation: Conversation, before?: Shop): Answer | undefined {
  const { town } = asker
  const named = names.map(({ shop }) => shop)
  const prices = tellSums(asker, text, names, conversation.shown.flatMap(({ list, id }) => list === 'products' ? town.products.find(product => product.id === id) ?? [] : []))
  if (prices) {
    remember(conversation, { shown: thingsOf('products', prices.products) })
    return prices
  }
  const compared = comparedIn(text, sidesIn(asker, text, named), before)
  if (compared) {
    remember(conversation, { shown: thingsOf('shops', compared) })
    return compare(compared, asker, text)
  }
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  const services = named.length ? [] : town.services.filter(({ contactName }) => contactName.length > 1 && text.includes(contactName) && !needOf(contactName))
  return services.length ? tellNeighbour(services, text) : undefined
}

/** "安家茶和慢桥哪个好" names two shops, "和安家茶比呢" one beside the shop that was spoken of. */
function comparedIn(text: string, named: Shop[], before?: Shop): Shop[] | undefined {
  if (named.length > 1) return named
  return named.length && before && before !== named[0] && /比|哪[个家]/.test(text) ? [before, ...named] : undefined
}
