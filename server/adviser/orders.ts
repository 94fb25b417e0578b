/** Bookings and orders of the shop. */
import { sql } from 'drizzle-orm'
import { isAhead, periodIn, periodsIn } from '../hearing/period'
import { unreadMessages } from '../messages'
import { whenText } from '../orders/in-words'
import { type Order, orders } from '../orders/tables'
import { receivedOf } from '../payments/settle'
import { type Payment, payments } from '../payments/tables'
import { clockOf, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, sentences, within } from './ability'
import { nameOf } from './named'

const FEW = 4

/** Of one that is still expected, so that whoever asks can call. */
const tellOrder = ({ store }: Asked, order: Order) =>
  [whenText(order) || '时间待定', order.memberId ? nameOf(store, { memberId: order.memberId }) : '客人', order.phone, order.lines.map(({ name }) => name).join('、')].filter(Boolean).join(' ')

/** "明天有几个预约" asks for what is to come on a day, "昨天有几个订单" for what was placed. */
function tellOrders(asked: Asked): string {
  const { store, shop: { id: shopId }, question } = asked
  // Every booking still waiting, whatever its day. Its length is the total told in each answer,
  // while the lists below are narrowed from it.
  const waiting = store.all(orders, { shopId, state: 'booked' }, { order: 'day' })
  const [period] = periodsIn(question)
  const list = (found: Order[]) => found.length ? `：${found.slice(0, FEW).map(order => tellOrder(asked, order)).join('；')}${found.length > FEW ? '等' : ''}` : ''
  if (period && (isAhead(period) || period.from === dayOf())) {
    // Both ends of the period count. A booking without a day can't be said to fall into it and is
    // left out here.
    const due = waiting.filter(({ day }) => day && day >= period.from && day <= period.to)
    // Today can be meant either way, so the bookings placed today are told beside those due today.
    // For a day to come there are none placed yet.
    const placed = isAhead(period) ? '' : `今天新下单的有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(dayOf())}`])}个预订；`
    return `${placed}约在${period.name}${due.length ? `的有${due.length}个${list(due)}` : '的还没有'}。一共还有${waiting.length}个等着核销。`
  }
  // A past period counts bookings by when they were placed, in whatever state they are now. The
  // end is the start of the day after, so the whole last day is in.
  if (period) return `${period.name}有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(period.from)} and ${orders.createdAt} < ${startOf(dayAfter(period.to, 1))}`])}个预订，还有${waiting.length}个等着核销。`
  // Bookings whose day has passed aren't listed but stay in the total: of 6 waiting with 2 from
  // earlier days, 6 are told and the names come from the other 4.
  const coming = waiting.filter(({ day }) => !day || day >= dayOf())
  return `还有${waiting.length}个预订等着核销${list(coming)}。`
}

const HOUR = 60 * 60_000

/** Whether somebody's money came: by its sum, twice from the same, or the last ones. */
function tellPaid({ store, shop: { id: shopId }, question }: Asked): string {
  const { name, from, to } = periodIn(question, { usual: '今天', opened: '' })
  // Newest first. The search for doubles, the list of recent ones and the first payment at the end
  // all rely on this order.
  const found = store.all(payments, [{ shopId, state: 'success' }, sql`${payments.paidAt} >= ${startOf(from)} and ${payments.paidAt} < ${startOf(dayAfter(to, 1))}`], { order: '-paidAt' })
  const tell = (payment: Payment) => `${from === to ? '' : dayOf(payment.paidAt)}${clockOf(payment.paidAt)} ${payment.memberId ? nameOf(store, { memberId: payment.memberId }) : '客人'}付了${money(receivedOf(payment))}`
  const list = (some: Payment[]) => some.slice(0, FEW).map(tell).join('；')
  if (/[两2二][次遍回]|重复|多[付收扣]/.test(question)) {
    // Each payment is compared with the older ones after it, so the time difference isn't negative
    // and only the later of a pair is kept: 12:00 and 12:05 give one entry, 12:05. Payments
    // without a member are not paired, since two unknown payers would otherwise count as the same
    // person.
    const twice = found.filter((payment, index) => found.slice(index + 1).some(other => other.memberId && other.memberId === payment.memberId && other.amount === payment.amount && Date.parse(payment.paidAt!) - Date.parse(other.paidAt!) < HOUR))
    return twice.length ? `${name}有人一小时内付了两笔一样的：${list(twice)}。核对后用微信把多的转还给他。`
      : `${name}的${found.length}笔收款里，没有同一个人连着付两笔一样的。请客人翻微信账单，看付给本店的有几笔；真多付了，用微信转还给他。`
  }
  // Numbers that belong to a date or an hour are taken out first: from 3号收到25.5元了吗 only 25.5 is
  // left to be the sum.
  const sum = /(\d+(?:\.\d+)?)/.exec(question.replace(/\d+[月日号点]/g, ''))?.[1]
  if (sum) {
    // Rounding is needed because 19.99 * 100 is a little under 1999 in floating point and would
    // equal no whole number of cents.
    const same = found.filter(payment => receivedOf(payment) === Math.round(Number(sum) * 100))
    return same.length ? `${name}收到${same.length}笔${sum}元的：${list(same)}。` : `${name}没有收到${sum}元的。请客人看微信账单，是不是显示“支付成功”、收款方是不是本店。`
  }
  if (!found.length) return `${name}还没有收到付款。`
  // The list isn't empty here, so its last entry is the earliest payment of the period.
  return /第一/.test(question) ? `${name}第一笔：${tell(found.at(-1)!)}。` : `${name}最近的收款：${list(found)}。没列出来的就是没付成，请客人看微信账单。`
}

/** Whatever may have made the phone ring. */
function tellNew({ store, shop: { id: shopId } }: Asked): string {
  // The newest booking in any state, whereas a payment must have succeeded to be told.
  const [order] = store.all(orders, { shopId }, { order: '-createdAt', limit: 1 })
  const [payment] = store.all(payments, { shopId, state: 'success' }, { order: '-paidAt', limit: 1 })
  const unread = unreadMessages(store, 'shop', shopId)
  const when = (time: string) => `${dayOf(time) === dayOf() ? '今天' : `${Number(dayOf(time).slice(5, 7))}月${Number(dayOf(time).slice(8))}日`}${clockOf(time)}`
  return sentences(
    order ? `最近一个预定是${when(order.createdAt)}下的，在商户中心“今日预定”里看。` : '还没有人预定过。',
    payment && `最近一笔收款${when(payment.paidAt!)}，${money(receivedOf(payment))}。`,
    unread ? `有${unread}条客户消息没看，点“客户消息”。` : '客户消息都看过了。',
  )
}

export const bookings = {
  orders: {
    answer: tellOrders,
  },
  cancelled: {
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      // Goes by the day a booking was placed, not the day it was cancelled: placed on the 1st and
      // cancelled on the 20th, it belongs to the 1st.
      const cancelled = store.count(orders, [{ shopId: shop.id, state: 'cancelled' }, sql`${orders.createdAt} >= ${startOf(from)} and ${orders.createdAt} < ${startOf(dayAfter(to, 1))}`])
      return `${name}下的预订里取消了${cancelled}个。退款不经过App，要看微信支付的商户账单。`
    }),
  },
  paid: {
    answer: tellPaid,
  },
  whatsNew: {
    answer: tellNew,
  },
} satisfies Abilities
