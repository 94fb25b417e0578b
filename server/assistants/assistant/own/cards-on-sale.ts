/** The member cards that somebody could buy. */
import type { Shop } from '../../../catalog/shops/tables'
import { cardBenefit } from '../../../loyalty/cards/record'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import { money } from '../../records/measure'
import type { Telling } from '../abilities/ability'
import { districtOf } from '../asker'
import { lines } from '../tell/lines'
import { opens } from '../tell/suggestions'
import { shopsIn } from './shops'

const MOST = 4
const joins = ({ id, name }: Shop) => opens(`加入${name}`, `/pages/member/join-preview?business_id=${id}`)

/** Those of the shop that they name, or else some of the district. */
export const cardsOnSale: Telling = (asker, { text }) => {
  const { store, town, district } = asker
  const sold = store.all(cardTemplates, { listed: true }, { order: 'price' }).filter(template => isOffered(store, template))
  const near = town.shops.filter(shop => shop.open && districtOf(shop) === district)
  const named = shopsIn(asker, () => [])(text.replace(/办(?:一?张|个)?|会员/g, ' ')).flatMap(({ rows }) => town.shops.filter(({ id }) => rows.includes(id)))
  const sellers = (named.length ? named : near).filter(({ id }) => sold.some(({ shopId }) => shopId === id)).slice(0, MOST)
  const told = sellers.map(shop => lines(sold.filter(({ shopId }) => shopId === shop.id).slice(0, sellers.length > 1 ? 1 : MOST), card => `${shop.name}的${card.name}：${money(card.price)}，${cardBenefit(card)}`)).join('')
  return {
    text: `加入会员不要钱：点下面的按钮就行。${told ? `能买的卡有：${told}\n在店铺页面的“会员卡”里开通，去得勤才划算。` : named.length ? `${named[0].name}没有在App里卖卡。` : ''}`,
    suggestions: [...[named, sellers, town.shops].find(({ length }) => length)?.slice(0, 2).map(joins) ?? [], ...named.length === 1 ? [opens(`看${named[0].name}`, `/pages/mall/business-detail?id=${named[0].id}`)] : []],
  }
}
