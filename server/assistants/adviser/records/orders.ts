/** Bookings and orders of the shop. */
import { clockOf, dayOf } from '../../../core/town-time'
import { unreadMessages } from '../../../messaging/messages'
import { linesText, whenText as orderTime } from '../../../sales/orders/in-words'
import { type Order, orders } from '../../../sales/orders/tables'
import { receivedOf } from '../../../sales/payments/settle'
import { payments } from '../../../sales/payments/tables'
import { type Days, toCome } from '../../../tools/hearing/period'
import { during, money, type Records, sentences } from '../ability'
import { type Asked, isMeant, today, whenText } from '../question'
import { channels } from '../takings/channels'
import { dayText, momentText } from '../takings/days'
import { paidOn } from '../takings/receipts'
import { thereIs } from '../yes-no'
import { members } from './members'
import { bill, customerOf } from './payments'
import { type Rows, tellRows } from './rows'
import { comers } from './visits'

/**
 * Answers questions about the shop's orders: how many were placed or cancelled, what is due or
 * missed, and what came in last. The main answer is a ladder of tests on the question's words in
 * which the first match returns, so the order of the tests is part of the logic. Days gone by go
 * to tellRows with the description of placed orders, days ahead to the list of what is due, and a
 * question without a day to the bookings still waiting. Questions that only sound like bookings
 * are handed to the records of members, channels, visits or bills.
 */
const FEW = 4

/** Of one that is still expected, so that whoever asks can call, and prepare what is wanted. */
const tellOrder = (asked: Asked, order: Order) =>
  [orderTime(order) || '时间待定', customerOf(asked, order), order.phone, linesText(order).replaceAll('\n', '、'), order.people && `${order.people}人`, order.address && `送到${order.address}`].filter(Boolean).join(' ')

/** Asks only for what is brought to somebody. */
const BROUGHT = /送|外卖|上门/
const called = ({ said }: Asked) => BROUGHT.test(said.about) ? '要送的预订' : '预订'

/**
 * Newest first and in whatever state, so cancelled orders count among the placed ones. Once the
 * question speaks of delivery, an order without an address drops out.
 */
const placedOn = (asked: Asked, days: Pick<Days, 'from' | 'to'>) => asked.store.all(orders, [{ shopId: asked.shop.id }, during(orders.createdAt, days)], { order: '-createdAt' }).filter(({ address }) => address || !BROUGHT.test(asked.said.about))

/**
 * Describes orders to tellRows. The time that counts is when the order was placed, not the day it
 * is booked for.
 */
const placed: Rows<Order> = {
  unit: '个', what: '预订', did: '订了东西', usual: '近30天', all: placedOn, at: ({ createdAt }) => createdAt, who: (order, asked) => ({ id: order.memberId, name: customerOf(asked, order) }), things: ({ lines }) => lines.map(({ name }) => name), worth: ({ total }) => total,
  kinds: [{ said: /取消|退/, what: '取消的预订', did: '取消了预订', is: ({ state }) => state === 'cancelled' }],
  tell(found, asked, when) {
    const open = found.filter(({ state }) => state === 'booked').length
    return found.length ? `${when}有${found.length}个${called(asked)}，${open ? `其中${open}个还没核销` : '没有等着核销的'}。` : `${when}没有${called(asked)}。`
  },
}

/**
 * The pattern /^/ matches any text, so this kind fits even when the question never says 取消.
 */
const cancelled: Rows<Order> = {
  ...placed, one: (order, asked) => `${customerOf(asked, order)}的${order.lines.map(({ name }) => name).join('、') || '预约'}（${dayText(dayOf(order.createdAt))}下的）`,
  kinds: [{ said: /^/, what: '取消的预订', did: '取消了预订', is: ({ state }) => state === 'cancelled' }],
}

function tellCancelled(asked: Asked): string {
  const { said: { about, wants } } = asked
  // Leaving the membership must be tested first, since the 退 in 退会 would otherwise bring in the
  // sentence on refunds.
  if (/退会|会员.{0,2}退/.test(about)) return members.members.answer(asked)
  // The lookahead tells money from bookings: 退款 matches, 退订 does not.
  const refund = /退(?!订)/.test(about) ? '退款不经过App，退了多少要看微信支付的商户账单。' : ''
  return `${refund}${tellRows(cancelled, asked)}${wants.why ? '为什么取消，App不问客人。' : ''}`
}

/**
 * Brings its own colon and is empty for no orders, so the caller's sentence can close right after
 * its count. Of six orders it tells four and adds 等.
 */
const listed = (asked: Asked, found: Order[]) => found.length ? `：${found.slice(0, FEW).map(order => tellOrder(asked, order)).join('；')}${found.length > FEW ? '等' : ''}` : ''

function tellOrders(asked: Asked): string {
  // Only the first span that the question names is used here.
  const { store, shop: { id: shopId }, said: { about, days: [named], hours, wants, limit } } = asked
  if (/到店|堂食/.test(about)) return channels.channels.answer(asked)
  // "周六有人约吗" asks for what is to come, "昨天有几个订单" for what was placed.
  const days = named && toCome(named)
  // "单子里有几单超过四十" speaks of what was paid.
  if (limit && !limit.isTimes && !/[订约]/.test(about)) return bill.biggest.answer(asked)
  // "昨天晚上有几个会员来" booked nothing.
  if (named && !days && /来/.test(about) && !/[订约单取送拿]|外卖|上门/.test(about)) return comers.visits.answer(asked)
  if (named && !days) return tellRows(placed, asked)
  const waiting = store.all(orders, { shopId, state: 'booked' }, { order: 'day' }).filter(({ address }) => address || !BROUGHT.test(about))
  const now = `${dayOf()} ${clockOf()}`
  // Day and clock are compared as text, which holds only while both sides are written in the same
  // padded form. A booking without a time counts until 23:59 of its day, and one without a day is
  // never missed.
  const isMissed = ({ day, time }: Order) => Boolean(day) && `${day} ${time ?? '23:59'}` < now
  const coming = waiting.filter(order => !isMissed(order))
  if (/没来|不来|[没都]到|爽约|鸽子|过时|超时|过了|忘/.test(about)) {
    const missed = waiting.filter(isMissed)
    return `${thereIs(asked, missed.length)}过了时间还没来的有${missed.length}个${listed(asked, missed)}。`
  }
  if (/付[了过]?[钱款]?(?:没|吗)|先付/.test(about)) return `${coming.length ? `还没付，来取的时候再付。等着的有${coming.length}个${listed(asked, coming)}。` : '现在没有等着的预订。'}`
  if (wants.first || /下一个|接下来/.test(about)) return tellNext(asked, coming, days)
  // An hour without a day means today. The whole waiting list is passed on, so a booking from
  // earlier today that is still open is told too.
  if (days ?? hours) return tellDue(asked, waiting, days ?? today())
  // The newest order is looked up only when the words ask for it, and in any state, because it may
  // be done already and so absent from the waiting ones.
  const [newest] = /新|刚|最近一|上一[个单]/.test(about) ? store.all(orders, { shopId }, { order: '-createdAt', limit: 1 }) : []
  const last = newest ? `最近一个是${dayText(dayOf(newest.createdAt))}${clockOf(newest.createdAt)}下的${newest.state === 'done' ? `，${customerOf(asked, newest)}的${newest.lines.map(({ name }) => name).join('、') || '预约'}，已经核销了` : ''}。` : ''
  // The count takes in bookings whose time has passed, as they are still open, while the list
  // names only those to come.
  return waiting.length ? `${thereIs(asked, 1)}${last}还有${waiting.length}个${called(asked)}等着核销${listed(asked, coming)}。` : `${last}没有等着核销的${called(asked)}。`
}

function tellNext(asked: Asked, coming: Order[], days?: Days): string {
  // A missing time becomes the text "null", which sorts after any digit, so a booking without a
  // time comes after the timed ones of its day. Bookings without a day cannot be next and are left
  // out.
  const next = coming.filter(({ day }) => day && (!days || day >= days.from && day <= days.to)).toSorted((a, b) => `${a.day} ${a.time}` < `${b.day} ${b.time}` ? -1 : 1).at(0)
  return next ? `${asked.said.wants.first ? '第一个' : '下一个'}是${tellOrder(asked, next)}。` : `${days?.name ?? '接下来'}还没有人约。`
}

/** Who comes on these days, or at this time of them. */
function tellDue(asked: Asked, waiting: Order[], days: Days): string {
  const { said: { about, hours } } = asked
  // When the question names an hour, a booking without a time cannot answer it and is dropped.
  // Otherwise noon stands in for the missing time, since isMeant is given a full moment.
  const due = waiting.filter(({ day, time }) => day && day >= days.from && day <= days.to && (!hours || time) && isMeant(asked, `${day}T${time ?? '12:00'}`))
  const when = whenText(asked, days)
  // A question such as "今天有几个新单" may mean orders placed today as well as those due today, so both
  // are told. An hour or a word for delivery rules out the first meaning.
  const isToday = days.from === dayOf() && !hours && /单|新|下/.test(about) && !BROUGHT.test(about)
  const fresh = isToday ? `今天有${placedOn(asked, today()).length}个预订是新下的，付了款的有${paidOn(asked, today()).sales}笔。` : ''
  const free = due.length && /空|满|位子|排/.test(about) ? '别的时间还没有人约。' : ''
  return `${fresh}${due.length ? `${thereIs(asked, due.length)}约在${when}的${called(asked)}有${due.length}个${listed(asked, due)}。` : `${when}还没有${BROUGHT.test(about) ? called(asked) : '人约'}。`}${free}`
}

/** Whatever may have made the phone ring; who asks for messages hears of them first. */
function tellNew({ store, shop: { id: shopId }, said: { about } }: Asked): string {
  const [order] = store.all(orders, { shopId }, { order: '-createdAt', limit: 1 })
  const [payment] = store.all(payments, { shopId, state: 'success' }, { order: '-paidAt', limit: 1 })
  const unread = unreadMessages(store, 'shop', shopId)
  const messages = unread ? `有${unread}条客户消息没看，点“客户消息”。` : '客户消息都看过了。'
  // Asked about messages, it answers with them alone; otherwise they come last, after the newest
  // order and payment.
  if (/消息|留言|联系|找我|回我/.test(about)) return messages
  return sentences(
    order ? `最近一个预定是${momentText(order.createdAt)}下的，在商户中心“今日预定”里看。` : '还没有人预定过。',
    payment && `最近一笔收款${momentText(payment.paidAt!)}，${money(receivedOf(payment))}。`,
    messages,
  )
}

export const bookings = {
  orders: { answer: tellOrders },
  cancelled: { answer: tellCancelled },
  whatsNew: { answer: tellNew },
} satisfies Records
