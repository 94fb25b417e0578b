/** Answers what needs no more than the names in a question: shops side by side, prices, a neighbour who is called by their name. */
import { distanceBetween } from '../../../../src/shared/format'
import { openingHours } from '../../../../src/shared/opening-hours'
import type { Shop } from '../../../catalog/shops/tables'
import { needOf } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import { type Named, shopLike } from '../hear/names'
import type { Answer } from '../reply'
import { tellNeighbour } from './neighbours'
import { tellSums } from './reckoning'
import { shopWords } from './shop-words'
import { asks } from './suggestions'

/** What they compare by: the least comes first. */
const ways: [asked: RegExp, called: string, same: string, by: (shop: Shop, asker: Asker) => number | undefined][] = [
  [/近/, '近一些', '一样近', (shop, { place }) => place && distanceBetween(place, shop)],
  [/便宜|实惠|省钱|划算/, '便宜一些', '一样贵', ({ averageSpend }) => averageSpend ?? undefined],
  [/贵/, '贵一些', '一样贵', ({ averageSpend }) => averageSpend ? -averageSpend : undefined],
  [/晚(?!上)|关门|打烊/, '关得晚一些', '同时关门', ({ hours }) => { const open = openingHours(hours ?? ''); return open && -(open.closes < open.opens ? open.closes + 24 * 60 : open.closes) }],
  [/好(?!多)|评分|评价/, '评分高一些', '评分一样', ({ score }) => score ? -score : undefined],
]

function compare(shops: Shop[], asker: Asker, text: string): Answer {
  const first = ways.filter(([asked]) => asked.test(text)).flatMap(([, called, same, by]) => {
    const values = shops.map(shop => ({ shop, value: by(shop, asker) })).sort((a, b) => (a.value ?? 0) - (b.value ?? 0))
    return values.some(({ value }) => value === undefined) ? [] : [values[0].value === values[1].value ? same : `${called}的是${values[0].shop.name}`]
  })
  return {
    text: `${first.length ? `${first.join('，')}。\n` : ''}${shops.map(shop => `${shop.name}：${shop.score ? `${shop.score}分，` : ''}${shopWords(shop, asker)}。`).join('\n')}`,
    shops, suggestions: shops.map(({ name }) => asks(`${name}评价怎么样`)),
  }
}

export function answerNames(asker: Asker, text: string, names: Named[]): Answer | undefined {
  const { town } = asker
  const named = names.map(({ shop }) => shop)
  const prices = tellSums(asker, text, names)
  if (prices) return prices
  if (named.length > 1) return compare(named, asker, text)
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  const services = named.length ? [] : town.services.filter(({ contactName }) => contactName.length > 1 && text.includes(contactName) && !needOf(contactName))
  return services.length ? tellNeighbour(services) : undefined
}
