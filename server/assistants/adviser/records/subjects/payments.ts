/** Single payments: "昨天二十块以上的有几笔，一共多少". */
import { clockOf, dayOf } from '../../../../core/town-time'
import { receivedOf } from '../../../../sales/payments/settle'
import { type Payment, payments } from '../../../../sales/payments/tables'
import { during, money } from '../../ability'
import { isMeant, lately } from '../../question'
import { dayText } from '../../takings/days'
import { customerOf } from '../payments'
import type { Figure, Subject, Trait } from './subject'

/**
 * All are isNow, so narrowedBy never gives them a time of their own. The days stay free and choose
 * the payments in all() instead.
 */
const traits: Trait<Payment>[] = [
  { said: /用了?[^，,]{0,3}券/, isNow: true, what: () => '用券', whose: () => ({ claimId }) => Boolean(claimId) },
  { said: /微信/, what: () => '微信付', isUsual: true, isNow: true, whose: () => ({ channel }) => channel === 'wechat' },
  { said: /支付宝/, what: () => '支付宝付', isUsual: true, isNow: true, whose: () => ({ channel }) => channel === 'alipay' },
]

/**
 * The second pattern, /./, fits any words, so it must come after the discount or that would never
 * be found. Its lookarounds keep "少收了多少" from also asking for the money received, and "多少笔" from
 * being heard as an amount.
 */
const figures: Figure<Payment>[] = [
  { said: /少收|[减让省]了|优惠/, asked: /少收|[减让省]了?[^，,]{0,2}多少/, called: '', unit: '', most: '减得最多', least: '减得最少', of: ({ discount }) => discount, tell: value => `减了${money(value)}`, isSum: true },
  { said: /./, asked: /(?<!少收了?|[减让省]了?)多少(?!笔|单)|[收付]了?几/, called: '', unit: '元', most: '最大', least: '最小', of: receivedOf, tell: money, isSum: true },
]

export const ofPayments: Subject<Payment> = {
  unit: '笔', called: '收款', traits, figures, alone: ['trait'],
  name: (payment, asked) => `${dayText(dayOf(payment.paidAt!))}${clockOf(payment.paidAt!)} ${customerOf(asked, payment)}`,
  // The default repeats usual() because tellEnough calls all() with the days as said, which may be
  // undefined.
  usual: () => lately(30), all: (asked, days = lately(30)) => asked.store.all(payments, [{ shopId: asked.shop.id, state: 'success' }, during(payments.paidAt, days)], { order: '-paidAt' }).filter(({ paidAt }) => isMeant(asked, paidAt!)),
}
