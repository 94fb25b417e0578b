/** What they paid: when, where, for how much, and by what means. */
import type { Fen, ShopId } from '../../../../../src/types/numbers'
import { shops } from '../../../../catalog/shops/tables'
import type { Store } from '../../../../core/store'
import { dayOf } from '../../../../core/town-time'
import { claims, coupons } from '../../../../promotion/coupons/tables'
import { orders } from '../../../../sales/orders/tables'
import { chargeOf } from '../../../../sales/payments/settle'
import { type PayChannel, type Payment, payments } from '../../../../sales/payments/tables'
import { visits } from '../../../../sales/purchases/tables'
import { dayText } from '../../../records/aims'
import { money } from '../../../records/measure'
import type { Trait } from '../../../records/table'
import { EVER, lately } from '../../../records/when'
import { shopOf } from '../../find/town'
import { type Own } from '../shops'
import { namedBySum } from '../sum-named'
import { ofShops, ownTable } from '../table'

interface Spent {
  shopId: ShopId
  at: string
  title: string
  amount: Fen
  /** Nothing where it was paid at the counter. */
  means?: PayChannel | 'card'
  /** What went through it: a coupon and the balance may have paid the rest. */
  charged: Fen
  /** What a coupon took off, and what pocket money paid. */
  discount: Fen
  fromBalance: Fen
  /** "奶茶见面券减了5元" */
  saved: string[]
}

const titleOf = (store: Store, claimId?: number | null) => store.find(coupons, store.find(claims, claimId ?? undefined)?.couponId)?.title ?? '券'

const COUNTER = '到店消费'
const TIMES = / 使用(\d+)次$/

/** The latest first. */
function spentBy({ store, member }: Own): Spent[] {
  const paid = new Map(store.all(payments, { memberId: member.id, state: 'success' }).map(payment => [`payment-${payment.id}`, payment]))
  const isTold = new Set<string>()
  return store.all(visits, { memberId: member.id }).flatMap(({ shopId, bought }) => bought.map(({ id, at, title, amount, paidBy }): Spent => {
    // What paid for several orders at once is told with the first.
    const own = paidBy.filter(payer => !isTold.has(payer) && isTold.add(payer)).flatMap(payer => paid.get(payer) ?? [])
    const sum = (of: (payment: Payment) => Fen) => own.reduce((sum, payment) => sum + of(payment), 0)
    const order = id.startsWith('order-') ? store.find(orders, Number(id.slice(6))) : undefined
    const reduced = [...order ? [order] : [], ...own].filter(({ discount }) => discount)
    const fromBalance = sum(payment => payment.fromBalance)
    const saved = [...reduced.map(({ claimId, discount = 0 }) => `${titleOf(store, claimId)}减了${money(discount)}`), ...fromBalance ? [`零钱抵了${money(fromBalance)}`] : []]
    const [first = ''] = paidBy
    return {
      shopId, at, amount, discount: reduced.reduce((sum, { discount = 0 }) => sum + discount, 0), fromBalance, saved, title: title === COUNTER ? '' : title.replace(TIMES, '用了$1次'),
      means: first.startsWith('card-') ? 'card' : paid.get(first)?.channel, charged: paid.has(first) ? sum(chargeOf) : amount,
    }
  })).sort((a, b) => b.at.localeCompare(a.at))
}

const means = { wechat: '微信', alipay: '支付宝', cash: '现金', card: '会员卡' }
const way = (said: RegExp, own: keyof typeof means): Trait<Spent> => ({ said, called: `用${means[own]}付`, not: `不用${means[own]}付`, kind: 'way', is: row => row.means === own })
const RESTAURANT = 4
/** Asks of all that they ever paid; else of the last weeks. */
const OF_ANY_TIME = /最|超过|以[上下]|平均|哪|[几多]少?[次回家趟]|[过得]/

export function spending(asker: Own, question: string) {
  const { store, town } = asker
  // A shop that they leave out isn't in town for them.
  const all = spentBy(asker).filter(({ shopId }) => shopOf(town, shopId) ?? store.find(shops, shopId)?.closed)
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  // A coupon and the balance may have paid the rest.
  const isOfWay = /微信|支付宝/.test(question)
  const howPaid = ({ saved, means: own, charged }: Spent) => saved.length ? `${saved.join('，')}，${own ? means[own] : '当面'}付了${money(charged)}` : own ? `用${means[own]}付的` : '当面付的'
  return ownTable<Spent>('spending', {
    ...own, called: '消费', never: /ID|编号/i, unit: '次笔单回趟顿', isSum: true, none: '没有付款记录', usual: OF_ANY_TIME.test(question) ? EVER : lately(30),
    said: /消费|花[了过掉的得钱]?|用[了掉](?=多少|好多|几多)|付[了过的]?款?|买[了过的]?|刷[了过]?|[吃喝去来做][了过的]?|收[了过]?我?|单子|账单?|交易|光顾|那?家?店|[那这]?[次回笔]/,
    at: ({ at }) => at, named: text => namedBySum(text, all, ({ amount }) => amount),
    call: row => `${dayText(dayOf(row.at))}在${own.nameOf(row)}${row.title && `，${row.title}`}`,
    traits: [
      way(/微信/, 'wechat'), way(/支付宝/, 'alipay'), way(/现金|现钱/, 'cash'), way(/会员卡|储值卡|次卡|刷的?卡|用的?卡|卡[里付]/, 'card'),
      { said: /用了?[^，]{0,4}券/, called: '用了券', is: ({ discount }) => discount > 0 },
      { said: /^吃$|吃饭|吃喝|外[面头]吃|餐饮|吃的(?!$)|吃东西/, called: '吃喝', not: '不是吃喝', is: ({ shopId }) => store.find(shops, shopId)?.type === RESTAURANT },
    ],
    values: [
      { said: /花|用[了掉]|消费|付|买|刷|收|钱|贵|便宜/, called: '花了', isPlain: true, unit: '元块', most: '花得最多', least: '花得最少', of: ({ amount, charged }) => isOfWay ? charged : amount },
      { said: /[去来](?:得|过)|[勤常]|次数/, called: '去了', unit: '次回趟', most: '去得最多', least: '去得最少', of: () => 1 },
      { said: /(?:用?零钱|余额)抵[了过掉]?|抵[了过掉]/, called: '用零钱抵了', unit: '元块', most: '抵得最多', least: '抵得最少', of: ({ fromBalance }) => fromBalance },
      { said: /[省减]|优惠/, called: '省了', unit: '元块', most: '省得最多', least: '省得最少', of: ({ discount }) => discount },
    ],
    whole: row => `${money(row.amount)}，${howPaid(row)}`,
  })
}
