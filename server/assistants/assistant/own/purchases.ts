/** What a resident has bought, as a table: when, where, for how much, and by what means they paid. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import type { Store } from '../../../core/store'
import { claims, coupons } from '../../../promotion/coupons/tables'
import { orders } from '../../../sales/orders/tables'
import { chargeOf } from '../../../sales/payments/settle'
import { type PayChannel, payments } from '../../../sales/payments/tables'
import { visits } from '../../../sales/purchases/tables'
import { dateWords, type Rows, type Sort, yuan } from './rows'
import { type Own, shopCalled } from './shops'

export interface Spent {
  shopId: ShopId
  at: string
  /**
   * Empty for a plain 到店消费, so that `one` names just the day and shop. A card use such as "推拿
   * 使用2次" becomes "推拿用了2次".
   */
  title: string
  amount: Fen
  /** Nothing where it was paid at the counter. */
  means?: PayChannel | 'card'
  /** What went through it: a coupon and the balance may have paid the rest. */
  charged: Fen
  /** Before anything was taken off. */
  price: Fen
  /** What a coupon took off. */
  discount: Fen
  /** "奶茶见面券减了5元" */
  saved: string[]
}

/**
 * A purchase without a claim, or whose claim or coupon isn't found, still gets a word for it, so
 * `saved` never names an undefined coupon.
 */
const titleOf = (store: Store, claimId?: number | null) => store.find(coupons, store.find(claims, claimId ?? undefined)?.couponId)?.title ?? '券'

/** The latest first. */
export function spentBy({ store, member }: Own): Spent[] {
  // One visit may hold several purchases, and each becomes a row. Only the first entry of `paidBy`
  // is read for the means; the empty default lets the prefix tests run where there is none.
  return store.all(visits, { memberId: member.id }).flatMap(({ shopId, bought }) => bought.map(({ id, at, title, amount, paidBy: [first = ''] }) => {
    // The id follows the prefix of eight characters: "payment-42" gives 42. Any other prefix
    // leaves no payment, and the figures below then come from the order or the purchase itself.
    const payment = first.startsWith('payment-') ? store.find(payments, Number(first.slice(8))) : undefined
    const order = id.startsWith('order-') ? store.find(orders, Number(id.slice(6))) : undefined
    // `||` rather than `??`, so a payment with a discount of 0 still falls through to that of the
    // order.
    const discount = (payment?.discount || order?.discount || 0) as Fen
    return {
      shopId, at, title: title === '到店消费' ? '' : title.replace(/ 使用(\d+)次$/, '用了$1次'), amount, means: first.startsWith('card-') ? 'card' as const : payment?.channel,
      charged: payment ? chargeOf(payment) : amount, price: payment?.amount ?? order?.total ?? amount, discount,
      saved: [discount ? `${titleOf(store, payment?.claimId ?? order?.claimId)}减了${yuan(discount)}` : '', payment?.fromBalance ? `零钱抵了${yuan(payment.fromBalance)}` : ''].filter(Boolean),
    }
  })).sort((a, b) => a.at < b.at ? 1 : -1)
}

const meansCalled = { wechat: '微信', alipay: '支付宝', cash: '现金', card: '会员卡' }
/**
 * While such a sort applies, a row is worth what went through that means, not its whole amount:
 * "微信付了多少" leaves out what the balance covered. The assertion holds for the four means passed in
 * below.
 */
const paidBy = (means: Spent['means'], said: RegExp): Sort<Spent> => ({ said, called: `用${meansCalled[means!]}付的`, is: row => row.means === means, worth: ({ charged }) => charged })

/**
 * Rows without a means are told as unrecorded, not guessed to be cash.
 */
const meansWords = ({ means }: Spent) => means ? `${meansCalled[means]}付的` : '怎么付的没有记录，多半是在店里付的'

/**
 * The store is bound here because shop names are looked up for each row as it is told. `worth` is
 * the full amount and serves until a sort brings its own.
 */
export const purchases = (store: Store): Rows<Spent> => ({
  unit: '次', whether: ['花了', '没有花钱'], at: ({ at }) => at, shop: ({ shopId }) => shopCalled(store, shopId), worth: ({ amount }) => amount,
  one: ({ shopId, at, title }) => `${dateWords(at)}在${shopCalled(store, shopId)}${title && `，${title}`}`,
  sorts: [paidBy('wechat', /微信/), paidBy('alipay', /支付宝/), paidBy('cash', /现金/), paidBy('card', /会员卡|储值卡|次卡|刷的?卡|用的?卡|卡[里付]/)],
  facets: [
    { said: /(?:用|拿|靠)的?什么.{0,2}付|怎么付的|付款方式|(?:微信|刷卡|现金)还是/, tell: meansWords },
    { said: /没.{0,4}(?:抵|自动减|用零钱)/, tell: () => '零钱要自己打开才会抵：付款时点开“使用零钱抵扣”，填上想抵多少。那一笔没抵' },
    { said: /(?:用|有|减|拿).{0,3}券|优惠|只付|少付|便宜了|减了|抵了|怎么少|为什么少/, tell: row => row.saved.length ? `${row.saved.join('，')}，${row.means ? meansCalled[row.means] : '当面'}付了${yuan(row.charged)}` : '没用券，零钱也没抵' },
  ],
})
