/** What the shop was paid, at the counter and for cards. */
import { type SQL, sql } from 'drizzle-orm'
import type { Fen, MemberId } from '../../../../src/types/numbers'
import { clockOf, dayOf } from '../../../core/town-time'
import { cardMoves } from '../../../loyalty/cards/tables'
import { membersOf } from '../../../loyalty/members/membership'
import { payments, received } from '../../../sales/payments/tables'
import { source } from '../../records/answer'
import { dayText } from '../../records/asks'
import { money } from '../../records/measure'
import { boundsOf, lately, today, type When } from '../../records/when'
import { peopleIn, person, type Whose } from './whose'

interface Receipt { at: string; memberId?: MemberId; method: string; paid: Fen; isCard: number; claimId?: number; off: Fen; fromBalance: Fen }

function receiptsOf({ store, shop: { id } }: Whose, when: When): Receipt[] {
  const [from, until] = boundsOf(when)
  const during = (time: SQL) => sql`${time} >= ${from} and ${time} < ${until}`
  return store.db.all<Receipt>(sql`select ${payments.paidAt} as at, ${payments.memberId} as "memberId", ${payments.channel} as method, ${received} as paid, 0 as "isCard", ${payments.claimId} as "claimId", ${payments.discount} as off, ${payments.fromBalance} as "fromBalance"
      from ${payments} where ${payments.shopId} = ${id} and ${payments.state} = 'success' and ${during(sql`${payments.paidAt}`)}
    union all select ${cardMoves.at}, ${cardMoves.memberId}, ${cardMoves.method}, ${cardMoves.paid}, 1, null, 0, 0 from ${cardMoves}
      where ${cardMoves.shopId} = ${id} and ${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0 and ${during(sql`${cardMoves.at}`)} order by at desc`)
}

export function takings(whose: Whose) {
  const { store, shop } = whose
  const members = () => new Set(membersOf(store, shop.id).map(({ memberId }) => memberId))
  let known: Set<MemberId | undefined> | undefined
  const isMember = ({ memberId }: Receipt) => (known ??= members()).has(memberId)
  const way = (said: RegExp, called: string, method: string) => ({ said, called, kind: 'way', is: (one: Receipt) => one.method === method })
  return source<Receipt>('takings', {
    called: '收款', unit: '笔单', said: /收款|营业额|流水|生意|收入|进账|到账|单子|账|买单|付款|收|卖|付|钱/, isSum: true, usual: today(),
    rows: (when = lately(30)) => { return receiptsOf(whose, when) },
    at: ({ at }) => at, who: ({ memberId }) => person(store, memberId), people: peopleIn(whose),
    call: ({ at, memberId, paid }) => `${dayText(dayOf(at))}${clockOf(at)}${person(store, memberId).name}付的${money(paid)}`,
    traits: [
      way(/微信/, '微信付', 'wechat'), way(/支付宝/, '支付宝付', 'alipay'), way(/现金|现钱/, '现金付', 'cash'),
      { said: /卖[^，]{0,3}卡|办卡|充值|买[^，]{0,3}卡/, called: '卖卡充值', not: '不算卖卡充值', is: ({ isCard }) => Boolean(isCard) },
      { said: /用了?[^，]{0,3}券/, called: '用券', is: ({ claimId }) => Boolean(claimId) },
      { said: /会员(?!卡|折)/, called: '会员付', not: '不是会员付', kind: 'whom', is: isMember }, { said: /散客|非会员/, called: '其他客人付', kind: 'whom', is: one => !isMember(one) },
    ],
    values: [
      { said: /收|卖|付|营业额|流水|生意|花|进账|一笔|单子/, called: '收款', unit: '元块', most: '最大', least: '最小', of: ({ paid }) => paid },
      { said: /少收|[减让省]了?|优惠|便宜/, called: '券减了', unit: '元块', most: '减得最多', least: '减得最少', of: ({ off }) => off },
      { said: /零钱|余额|红包抵|抵/, called: '零钱抵了', unit: '元块', most: '抵得最多', least: '抵得最少', of: ({ fromBalance }) => fromBalance },
    ],
    more(rows) {
      const cards = rows.filter(({ isCard }) => isCard).reduce((sum, { paid }) => sum + paid, 0)
      return cards && rows.some(({ isCard }) => !isCard) ? `，其中卖会员卡和充值${money(cards)}` : ''
    },
  })
}
