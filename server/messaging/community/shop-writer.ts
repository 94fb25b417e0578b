/** Writes a shop's post from what the town knows of it and the keywords that were chosen. */
import { yuanWords } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Call } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { firstSentence, namesIn, sentence } from '../../core/text'
import { openCouponsOf } from '../../promotion/coupons/record'
import { shopInWords } from '../../promotion/offers/shop-in-words'
import { filled } from '../../tools/language-model/written'

interface Known { shop: Shop; best?: Product; newest?: Product; offer?: string }
type PostType = 'industry' | 'product' | 'service' | 'lifestyle' | 'promotion'

const priced = ({ name, price, description }: Product) => `${name}，${yuanWords(price)}元${description && `：${description}`}。`
const offered = ({ offer }: Known) => offer ? `现在能领“${offer}”，进店页面点一下就有。` : ''

/** What each keyword asks for; what the town doesn't know of the shop is left out. */
const keywords: Record<string, { type: PostType; title: (known: Known) => string; say: (known: Known) => string }> = {
  新品上市: { type: 'product', title: ({ newest, shop }) => `新上了${newest?.name ?? `，${shop.name}`}`, say: ({ newest }) => newest ? `刚上架的${priced(newest)}` : '' },
  优惠活动: { type: 'promotion', title: ({ offer, shop }) => offer ?? `${shop.name}有优惠`, say: offered },
  到店提醒: {
    type: 'service', title: ({ shop }) => `来${shop.name}前看一眼`,
    say: ({ shop: { address, hours, phone } }) => [address && `我们在${address}`, hours && `营业时间${hours}`, phone && `电话${phone}`].filter(Boolean).join('，') + '。',
  },
  行业干货: { type: 'industry', title: ({ shop }) => `${shop.categoryName}这行的一点经验`, say: ({ shop }) => shop.intro },
  特色推荐: { type: 'product', title: ({ best, shop }) => best ? `第一次来，先试${best.name}` : titleIn(shop.intro) || shop.name, say: ({ best }) => best ? `选得最多的是${priced(best)}` : '' },
  节日热点: { type: 'lifestyle', title: ({ shop }) => `${shop.name}祝您节日快乐`, say: ({ best }) => best ? `过节之前，别忘了${best.name}。` : '过节有需要，随时找我们。' },
  限时促销: { type: 'promotion', title: ({ offer, shop }) => `限时：${offer ?? shop.name}`, say: offered },
  会员福利: { type: 'promotion', title: ({ shop }) => `${shop.name}的会员看过来`, say: known => `在店铺页面加入会员，消费和优惠都记在一处。${offered(known)}` },
}

const MOST_TAGS = 5
const LONGEST_TITLE = 20

const titleIn = (text: string) => Array.from(text.split(/[，,。！!？?\n]/, 1)[0]).slice(0, LONGEST_TITLE).join('')

/** By the language model where there is one. */
export function writeForShop(call: Call, shop: Shop, chosen: string[], topic: string) {
  const { tags, ...written } = filled(call, {
    facts: `${shopInWords(call.store, shop)}${topic && `\n店主说：${topic}`}`, wish: `替店主写一条发给街坊的帖子${chosen.length ? `，说说${chosen.join('、')}` : ''}`,
  }, { title: { about: '标题', longest: LONGEST_TITLE }, content: { about: '正文，一到三段', longest: 300 }, tags: { about: '三到五个话题，用逗号隔开', longest: 40 } })
  return { ...fromTemplates(call.store, shop, chosen, topic), ...written, ...tags && { tags: namesIn(tags).slice(0, MOST_TAGS) } }
}

function fromTemplates(store: Store, shop: Shop, chosen: string[], topic: string) {
  const goods = (order: '-sales' | '-id') => store.first(products, { shopId: shop.id, onSale: true }, order)
  const known: Known = { shop, best: goods('-sales'), newest: goods('-id'), offer: openCouponsOf(store, shop.id)[0]?.title }
  const asked = chosen.flatMap(keyword => choiceOf(keywords, keyword) ?? [])
  const told = [...new Set([topic && sentence(topic), ...asked.map(({ say }) => say(known))])].filter(Boolean)
  const line = firstSentence(shop.intro)
  // Who has told it all needn't begin again.
  const close = told.length && told.some(text => text.includes(line)) ? [] : [`${[shop.name, line].filter(Boolean).join('，')}。`]
  return {
    title: topic ? titleIn(topic) : asked[0]?.title(known) ?? shop.name,
    content: [...told, ...close].join('\n\n'),
    tags: [...new Set([...chosen, ...shop.tags])].slice(0, MOST_TAGS),
    post_type: asked[0]?.type ?? 'lifestyle',
  }
}
