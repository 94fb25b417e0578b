/** Answers what needs no more than the names in a question: shops side by side, prices, a neighbour who is called by their name. */
import type { Shop } from '../../../catalog/shops/tables'
import { members } from '../../../identity/accounts/tables'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { needOf } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import type { ReadQuestion } from '../by-meaning'
import { shopLike } from '../hear/names'
import { needHeard } from '../hear/wishes'
import type { Answer } from '../reply'
import { tellNeighbour } from './neighbours'
import { tellSums } from './reckoning'
import { shopWords } from './shop-words'
import { askButton } from './suggestions'

/** Each with all that one compares by. */
const beside = (shops: Shop[], asker: Asker): Answer => ({
  text: shops.map(shop => `${shop.name}：${shop.score ? `${shop.score}分，` : ''}${shopWords(shop, asker)}。`).join('\n'),
  shops, suggestions: shops.map(({ name }) => askButton(`${name}评价怎么样`)),
})

export function answerNames({ asker, text, names }: ReadQuestion): Answer | undefined {
  const { town, store } = asker
  const named = names.map(({ shop }) => shop)
  const prices = tellSums(asker, text, names)
  if (prices) return prices
  if (named.length > 1) return beside(named, asker)
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [askButton(meant.name)] }

  // "小夏下周生日，蛋糕提前多久订" wants nothing of them that they offer.
  const need = needHeard(text)
  const offers = (service: ServicePost) => !need || need.found.concat(need.neighbours).some(word => `${service.title},${service.tags},${service.description}`.includes(word))
  const isCalled = (name = '') => name.length > 1 && text.includes(name) && !needOf(name)
  const called = named.length ? [] : town.services.filter(({ contactName }) => isCalled(contactName))
  const isTheirs = ({ extra = {}, memberId }: Post) => isCalled(extra.name) || called.length > 0 && store.find(members, memberId)?.nickname.endsWith(called[0].contactName)
  const [services, posts] = [called.filter(offers), named.length ? [] : town.posts.filter(isTheirs)]
  return services.length || posts.length ? tellNeighbour(asker, services, posts) : undefined
}
