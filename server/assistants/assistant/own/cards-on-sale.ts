/** What somebody gets who joins a shop, the member cards that they could buy there, and how one is filled. */
import { shortYuan } from '../../../../src/shared/format'
import type { Shop } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import { cardBenefit } from '../../../loyalty/cards/record'
import { type CardTemplate, cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import { welcomes } from '../../../promotion/newcomers/tables'
import { money } from '../../records/measure'
import type { Telling } from '../abilities/telling'
import { districtOf } from '../asker'
import { lines } from '../tell/lines'
import { opens } from '../tell/suggestions'
import { isKnown, shopName, shopsIn } from './shops'
import { plansFor } from './tables/plans'

const MOST = 4
const joins = ({ id, name }: Shop) => opens(`加入${name}`, `/pages/member/join-preview?business_id=${id}`)

/** "现在入会送什么": "新会员见面礼，3元（满10元可用，30天内）" */
function welcomeOf(store: Store, { id: shopId }: Shop): string {
  const welcome = store.first(welcomes, { shopId, enabled: true, shown: true })
  if (!welcome) return ''
  const { title, kind, value, minSpend, validDays, balance } = welcome
  const worth = kind === 2 ? `${shortYuan(value / 10)}折` : money(value)
  return `现在加入送“${title}”${worth}券（${minSpend ? `满${money(minSpend)}可用，` : ''}${validDays}天内）${balance ? `，另送${money(balance)}零钱` : ''}。`
}

const lineOf = ({ name }: Shop, card: CardTemplate) => `${name}的${card.name}：${money(card.price)}，${cardBenefit(card)}`

/** Those of the shop that they name, or else some of the district. */
export const cardsOnSale: Telling = (asker, { text }) => {
  const { store, town, district } = asker
  const named = shopsIn(asker, () => [])(text.replace(/办(?:一?张|个)?|会员/g, ' ')).flatMap(({ rows }) => town.shops.filter(({ id }) => rows.includes(id)))
  const shops = named.length ? named : town.shops.filter(shop => shop.open && districtOf(shop) === district)
  const cards = store.all(cardTemplates, { listed: true }, { order: 'price' }).filter(template => isOffered(store, template))
    .flatMap(card => shops.filter(({ id }) => id === card.shopId).map(shop => lineOf(shop, card))).slice(0, MOST)
  const none = named.length ? `${named[0].name}没有在App里卖卡。` : ''
  return {
    text: `加入会员不要钱：点下面的按钮就行。${named.length === 1 ? welcomeOf(store, named[0]) : ''}`
      + (cards.length ? `能买的卡有：${lines(cards, line => line)}\n在店铺页面的“会员卡”里开通，去得勤才划算。` : none),
    suggestions: shops.slice(0, 2).map(joins),
  }
}

/** How a card is filled, and what the shops give for it. */
export const filling: Telling = asker => {
  const given = isKnown(asker) ? plansFor(asker).map(({ card, paid, gift }) => `${shopName(asker, card.shopId)}充${money(paid)}送${money(gift)}`) : []
  return { text: `打开“我的会员卡”，点开储值卡，再点“充值”。${given.length ? `现在${given.join('、')}。` : '还没有储值卡的，在店铺页面的“会员卡”里开通。'}`, suggestions: [] }
}
