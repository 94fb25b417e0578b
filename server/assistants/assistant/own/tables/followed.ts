/** The shops that they follow, like or have shared. */
import { couponLine } from '../../../../../src/shared/coupon'
import { distanceBetween } from '../../../../../src/shared/format'
import type { Relation } from '../../../../catalog/relations/tables'
import type { Shop } from '../../../../catalog/shops/tables'
import { shopsOf } from '../../../../loyalty/resident-center/interactions'
import { isOpenAt } from '../../find/open'
import { hoursWords } from '../../tell/shop-words'
import { offersAt } from '../../tell/suggestions'
import { dateText, type Own, shopsIn } from '../shops'
import { ownTable } from '../table'

const deeds: [said: RegExp, kind: Relation['kind'], called: string][] = [[/点赞|赞[过了]|喜欢/, 'like', '点赞'], [/分享/, 'share', '分享'], [/(?:)/, 'follow', '关注']]

export function followed(asker: Own, question: string) {
  const { store, member, now, place } = asker
  const [, kind, did] = deeds.find(([said]) => said.test(question))!
  const own = shopsOf(store, member.id, kind)
  const since = (shop: Shop) => dateText(own.find(one => one.shop.id === shop.id)!.at)
  const people = shopsIn(asker, () => own.map(({ shop }) => shop.id))
  return ownTable<Shop>('followed', {
    called: `${did}的店`, unit: '家个', said: /关注|收藏|点?赞[过了]?|喜欢|分享[过了]?|店里?|现在/, rows: () => own.map(({ shop }) => shop), call: ({ name }) => name,
    who: ({ id }) => id, nameOf: ({ name }) => name, people: text => people(text).map(named => ({ ...named, name: '' })),
    traits: [
      { said: /开着?门?的?|营业/, called: '开着', not: '关着门', is: shop => isOpenAt(shop, now) },
      { said: /优惠|券|活动/, called: '有能领的券', is: shop => offersAt(shop, asker).length > 0 },
    ],
    values: place ? [{ said: /[远近]|离我?/, called: '离你', unit: '米', most: '最远', least: '最近', isEach: true, of: shop => Math.round(distanceBetween(place, shop)) }] : [],
    facts: [
      { said: /几点[^，]*|开到[^，]*/, of: shop => hoursWords(shop, now) }, { said: /什么优惠|什么券/, of: shop => offersAt(shop, asker).map(couponLine).join('、') },
      { said: /什么时候|哪一?天|几号/, of: shop => `${since(shop)}${did}的` },
    ],
  })
}
