/** The shops that they follow, like or have shared. */
import { couponLine } from '../../../../../src/shared/coupon'
import { distanceBetween } from '../../../../../src/shared/format'
import type { Relation } from '../../../../catalog/relations/tables'
import type { Shop } from '../../../../catalog/shops/tables'
import { shopsOf } from '../../../../loyalty/resident-center/interactions'
import { isOpenAt } from '../../find/open'
import { shopsNamed } from '../../hear/names'
import { hoursWords } from '../../tell/shop-words'
import { offersAt } from '../../tell/suggestions'
import { dateText, type Own, shopsIn } from '../shops'
import { ownTable } from '../table'

const deeds: [said: RegExp, kind: Relation['kind'], called: string][] = [[/点赞|赞[过了]|喜欢/, 'like', '点赞'], [/分享/, 'share', '分享'], [/(?:)/, 'follow', '关注']]

export function followed(asker: Own, question: string) {
  const { store, member, now, place } = asker
  const [, kind, did] = deeds.find(([said]) => said.test(question))!
  const own = shopsOf(store, member.id, kind).sort((a, b) => b.at.localeCompare(a.at))
  const at = ({ id }: Shop) => own.find(({ shop }) => shop.id === id)?.at
  const since = (shop: Shop) => at(shop) ? `${dateText(at(shop)!)}${did}的` : `没有${did}`
  return ownTable<Shop>('followed', {
    called: `${did}的店`, unit: '家个', said: /关注|收藏|点?赞[过了]?|喜欢|分享[过了]?|店里?|现在/, rows: () => own.map(({ shop }) => shop), call: ({ name }) => name, at: shop => at(shop) ?? now.toISOString(),
    whole: shop => [since(shop), hoursWords(shop, now), shop.phone && `电话${shop.phone}`, offersAt(shop, asker).map(couponLine).join('、')].filter(Boolean).join('，'),
    named: text => shopsNamed(asker.town, text).map(({ shop, called }) => ({ rows: [shop], called, at: text.indexOf(called) })),
    who: ({ id }) => id, nameOf: ({ name }) => name, people: shopsIn(asker, () => own.map(({ shop }) => shop.id)),
    traits: [
      { said: /开着?门?的?|营业/, called: '开着', not: '关着门', is: shop => isOpenAt(shop, now) },
      { said: /优惠|券|活动/, called: '有能领的券', is: shop => offersAt(shop, asker).length > 0 },
    ],
    values: place ? [{ said: /[远近]|离我?/, called: '离你', unit: '米', most: '最远', least: '最近', isEach: true, of: shop => Math.round(distanceBetween(place, shop)) }] : [],
  })
}
