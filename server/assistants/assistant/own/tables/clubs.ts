/** The shops whose members they are. */
import { type Shop, shops } from '../../../../catalog/shops/tables'
import { shopMembers } from '../../../../loyalty/members/tables'
import { shopsNamed } from '../../hear/names'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

export function clubs({ store, member, town }: Own) {
  const own = store.all(shopMembers, { memberId: member.id, leftAt: null }, { order: '-joinedAt' })
  const joined = ({ id }: Shop) => own.find(({ shopId }) => shopId === id)?.joinedAt
  const text = (shop: Shop) => joined(shop) ? `${dateText(joined(shop)!)}加入的` : '还没加入'
  return ownTable<Shop>('clubs', {
    called: '加入的店', unit: '家个', said: /(?:办了?)?会员(?!卡|等级)|入的?会|加入|店(?=[^，]*会员)/,
    rows: () => own.flatMap(({ shopId }) => store.find(shops, shopId) ?? []), at: shop => joined(shop) ?? new Date().toISOString(), call: ({ name }) => `${name}的会员`,
    named: text => shopsNamed(town, text).map(({ shop, called }) => ({ rows: [shop], called, at: text.indexOf(called) })),
    traits: [{ said: /是不是[^，]*会员|是[^，]{0,8}会员(?=[吗么没不])|(?:入|加入)[过了]?会?(?=[吗没])/, called: '你加入了', not: '你还没加入', is: shop => Boolean(joined(shop)) }],
    values: [{ said: /加入|入会/, called: '', unit: '', most: '最早加入', least: '最晚加入', isEach: true, of: shop => -Date.parse(joined(shop) ?? ''), tell: (_, shop) => shop ? text(shop) : '' }],
    whole: text,
  })
}
