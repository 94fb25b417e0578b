/** Single payments: whether somebody's money came, and the largest bills. */
import { lt } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import { clockOf, dayOf, HOUR } from '../../../core/town-time'
import { receivedOf } from '../../../sales/payments/settle'
import { type Payment, payments } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { limitText } from '../../../tools/hearing/said'
import { during, money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, isMeant, lately, notYet, whenText } from '../question'
import { inDigits } from '../sums'
import { daily } from '../takings/daily'
import { dayText } from '../takings/days'
import { thereIs } from '../yes-no'
import { type Rows, rowsMeant, tellRows } from './rows'

/**
 * Answers questions about single payments: whether a certain one came in, whether somebody paid
 * twice, which attempts did not go through, and which bills were the largest or smallest. Both
 * answers settle the span of days first, then read successful payments newest first, an order on
 * which the search for doubles and the picking of first and last depend. Sums are held in
 * hundredths of a yuan and compared by what was received. The question's words choose the branch,
 * and the first that fits returns.
 */
const FEW = 4
const MANY = 10

/**
 * Takes anything that carries a memberId, so orders and payments share it. Without an id the
 * person is simply 客人.
 */
export const customerOf = ({ store }: Asked, { memberId }: { memberId?: MemberId | null }) => memberId ? nameOf(store, { memberId }) : '客人'

/**
 * Later steps rely on the newest coming first: found[0] is the last payment and found.at(-1) the
 * first.
 */
const paidOn = (asked: Asked, days: Pick<Days, 'from' | 'to'>): Payment[] =>
  asked.store.all(payments, [{ shopId: asked.shop.id, state: 'success' }, during(payments.paidAt, days)], { order: '-paidAt' }).filter(({ paidAt }) => isMeant(asked, paidAt!))

const bills: Rows<Payment> = {
  unit: '笔', what: '收款', did: '付了款', usual: '近30天', all: paidOn, at: ({ paidAt }) => paidAt!, who: (payment, asked) => ({ id: payment.memberId, name: customerOf(asked, payment) }), worth: receivedOf,
  kinds: [
    { said: /微信/, what: '微信收款', did: '用微信付了款', is: ({ channel }) => channel === 'wechat' }, { said: /支付宝/, what: '支付宝收款', did: '用支付宝付了款', is: ({ channel }) => channel === 'alipay' },
  ],
}

function tellBiggest(asked: Asked): string {
  const { said: { about, limit, wants, most = 1 } } = asked
  // A share needs the whole set of payments to measure against, so it goes to tellRows instead of
  // being picked from a sorted list.
  if (wants.share) return tellRows(bills, asked)
  // "超过六百的日子有几天"
  if (limit && /日子|几天/.test(about)) return daily.daily.answer(asked)
  const days = daysMeant(asked, bills.usual)
  if (isAhead(days)) return notYet(days)
  const when = whenText(asked, days)
  const isLeast = wants.best === 'least'
  // Payments of which nothing was received are dropped, or they would win every question for the
  // smallest. The factor -1 turns the order round: with 3000 and 5000 the difference puts 5000
  // first, and for the least 3000.
  const all = rowsMeant(bills, asked, days).filter(payment => receivedOf(payment) > 0).sort((a, b) => (receivedOf(b) - receivedOf(a)) * (isLeast ? -1 : 1))
  const tell = (payment: Payment) => `${money(receivedOf(payment))}（${dayText(dayOf(payment.paidAt))}${clockOf(payment.paidAt!)}，${payment.memberId ? customerOf(asked, payment) : '没登录的客人'}付的）`
  // The limit is only put into words here; the count relies on rowsMeant having narrowed the rows
  // to it.
  if (limit) {
    const [way = ''] = /微信|支付宝/.exec(about) ?? []
    const what = `${way}${limitText(limit)}`
    return all.length ? `${thereIs(asked, 1)}${when}${what}的有${all.length}笔：${all.slice(0, FEW).map(tell).join('、')}${all.length > FEW ? '等' : ''}。` : `${thereIs(asked, 0)}${when}没有${what}的单子。`
  }
  // The question's number is capped at ten, and without one a single payment is told.
  const some = all.slice(0, Math.min(MANY, most))
  return some.length ? `${when}最${isLeast ? '小' : '大'}的${some.length > 1 ? `${some.length}笔` : '一笔'}是${some.map(tell).join('、')}。` : `${when}还没有收款。`
}

/**
 * Numbers that count something else than money, such as an hour, a date or a table, and set
 * phrases like 万一 and 一样. The lookahead leaves the counting word in place and takes out only the
 * number.
 */
const COUNTED = new RegExp(`第?${NUMBER}(?=个?[点月日号个次遍回单笔桌分天位下早])|万一|一[样直起定]`, 'g')

/** "一百二那笔", "付了28块五": the sum of a payment, in yuan. */
function sumIn(about: string): number | undefined {
  // In "3点付的28元" the 3 stands before 点 and is blanked, which leaves 28 as the sum.
  const sums = (inDigits(about).replace(COUNTED, ' ').match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)
  // A stray 一 reads as 1 and must not pass for a price, so sums of one yuan or less are not
  // searched for.
  return sums.find(sum => sum > 1)
}

/** The same sum from the same person within an hour. */
const paidTwice = (found: Payment[]) => found.filter((payment, index) => found.slice(index + 1).some(other =>
  other.memberId && other.memberId === payment.memberId && other.amount === payment.amount && Date.parse(payment.paidAt!) - Date.parse(other.paidAt!) < HOUR))

/** Whether somebody's money came: by its sum, twice from the same, or the last ones. */
function tellPaid(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about, days: named, wants } } = asked
  const sum = sumIn(about)
  // Who looks for a sum may not know the day.
  const days = sum && !named.length ? lately(7) : daysMeant(asked, '今天')
  const when = whenText(asked, days)
  const found = paidOn(asked, days)
  const tell = (payment: Payment) => `${days.from === days.to ? '' : dayText(dayOf(payment.paidAt))}${clockOf(payment.paidAt!)} ${customerOf(asked, payment)}付了${money(receivedOf(payment))}`
  const list = (some: Payment[]) => some.slice(0, FEW).map(tell).join('；')
  if (/[两2二][次遍回]|重复|付重|多[付收扣扫]/.test(about)) {
    // Each payment is compared with the earlier ones after it in the list, and the later of a pair
    // is kept. Equal payments at 12:00, 12:20 and 12:40 give two entries. Payments without a
    // member never pair.
    const twice = paidTwice(found)
    return twice.length ? `${when}有人一小时内付了两笔一样的：${list(twice)}。核对后用微信把多的转还给他。`
      : `${when}的${found.length}笔收款里，没有同一个人连着付两笔一样的。请客人翻微信账单，看付给本店的有几笔；真多付了，用微信转还给他。`
  }
  if (sum) {
    // Rounding is needed because 19.9 * 100 falls just short of 1990 in floating point and would
    // match nothing.
    const same = found.filter(payment => receivedOf(payment) === Math.round(sum * 100))
    return same.length ? `${thereIs(asked, 1)}${when}收到${same.length}笔${sum}元的：${list(same)}。` : `${when}没有收到${sum}元的。请客人看微信账单，是不是显示“支付成功”、收款方是不是本店。`
  }
  if (/失败|不成功|没付[成钱]|处理中|没到的/.test(about)) {
    // These are placed by when they were created, as they have not succeeded. A pending payment
    // counts as not paid, and rows stamped later than now are left out.
    const failed = store.all(payments, [{ shopId, state: ['pending', 'fail'] }, during(payments.createdAt, days), lt(payments.createdAt, new Date().toISOString())]).filter(({ createdAt }) => isMeant(asked, createdAt)).length
    return `${thereIs(asked, failed)}${when}没付成的有${failed}笔，付成的有${found.length}笔。没付成的请客人再付一次。`
  }
  // Past this point there is at least one payment, which the picks of first and last below take
  // for granted.
  if (!found.length) return `${when}还没有收到付款。`
  if (wants.first || /开[始张]|才有/.test(about)) return `${when}第一笔：${tell(found.at(-1)!)}。`
  if (wants.last && !/刚/.test(about)) return `${when}最后一笔：${tell(found[0])}。`
  return `${when}最近的收款：${list(found)}。没列出来的就是没付成，请客人看微信账单。`
}

export const bill = {
  paid: { answer: tellPaid },
  biggest: { answer: tellBiggest },
} satisfies Records
