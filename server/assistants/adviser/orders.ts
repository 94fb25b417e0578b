/** Bookings and orders of the shop. */
import { sql } from 'drizzle-orm'
import { clockOf, dayAfter, dayOf, startOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { unreadMessages } from '../../messaging/messages'
import { shopFigures } from '../../sales/figures'
import { whenText } from '../../sales/orders/in-words'
import { type Order, orders } from '../../sales/orders/tables'
import { receivedOf } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { type Period, periodsIn } from '../../tools/hearing/period'
import { type Abilities, type Asked, during, money, sentences, within } from './ability'
import { customerOf, paid } from './paid'
import { channels } from './takings/channels'
import { dayText } from './takings/days'
import { isThere, wantsNames } from './wanted'

const FEW = 4
const MANY = 10

/** Of one that is still expected, so that whoever asks can call. */
const tellOrder = (asked: Asked, order: Order) =>
  [whenText(order) || '时间待定', customerOf(asked, order), order.phone, order.lines.map(({ name }) => name).join('、'), order.address && `送到${order.address}`].filter(Boolean).join(' ')

const parts: [name: string, said: RegExp, from: string, to: string][] = [['上午', /上午|早上|明早/, '00:00', '11:59'], ['中午', /中午/, '11:00', '13:59'], ['下午', /下午/, '12:00', '17:59'], ['晚上', /晚/, '17:00', '23:59']]

/** "下午三点有人约没" asks for one hour, "明天上午" for a part of the day. */
function timesIn(question: string): { name: string; from: string; to: string } | undefined {
  const part = parts.find(([, said]) => said.test(question))
  const named = new RegExp(`(${NUMBER})点`).exec(question)?.[1]
  const hour = named && numberOf(named) + (numberOf(named) < 12 && /下午|晚/.test(question) || numberOf(named) < 7 ? 12 : 0)
  if (hour) return { name: `${hour}点`, from: `${String(hour).padStart(2, '0')}:00`, to: `${String(hour).padStart(2, '0')}:59` }
  return part && { name: part[0], from: part[2], to: part[3] }
}

/** Asks only for what is brought to somebody. */
const BROUGHT = /送|外卖|上门/
const called = (question: string) => BROUGHT.test(question) ? '要送的预订' : '预订'
const asBrought = (question: string, all: Order[]) => BROUGHT.test(question) ? all.filter(({ address }) => address) : all

const listed = (asked: Asked, found: Order[]) => found.length ? `：${found.slice(0, FEW).map(order => tellOrder(asked, order)).join('；')}${found.length > FEW ? '等' : ''}` : ''

function daysIn(question: string): Period | undefined {
  // "现在还有几单没做" asks for all that wait.
  const [named] = periodsIn(question.replace(/现在|目前/g, ''))
  // "周六有人约吗" means the next one.
  const isNext = named && named.to < dayOf() && /(?<![上这本])(?:周|星期|礼拜)[末一二三四五六日天]/.test(question)
  return isNext ? { name: `下一个${/末/.test(question) ? '周末' : named.name}`, from: dayAfter(named.from, 7), to: dayAfter(named.to, 7) } : named
}

/** "明天有几个预约" asks for what is to come on a day, "昨天有几个订单" for what was placed. */
function tellOrders(asked: Asked): string {
  const { store, shop: { id: shopId }, question } = asked
  if (/到店|堂食/.test(question)) return channels.channels.answer(asked)
  const period = daysIn(question)
  if (period && period.from < dayOf()) return tellPlaced(asked, period)
  const waiting = asBrought(question, store.all(orders, { shopId, state: 'booked' }, { order: 'day' }))
  const now = `${dayOf()} ${clockOf()}`
  const isMissed = ({ day, time }: Order) => Boolean(day) && `${day} ${time ?? '23:59'}` < now
  const coming = waiting.filter(order => !isMissed(order))
  if (/没来|不来|[没都]到|爽约|鸽子|过时|超时|过了|忘/.test(question)) {
    const missed = waiting.filter(isMissed)
    return `${isThere(question, missed.length)}过了时间还没来的有${missed.length}个${listed(asked, missed)}。`
  }
  if (/下一个|第一个|接下来/.test(question)) return tellNext(asked, coming, period)
  const times = timesIn(question)
  if (period ?? times) return tellDue(asked, waiting, period ?? { name: '今天', from: dayOf(), to: dayOf() }, times)
  const [newest] = /新|刚/.test(question) ? store.all(orders, { shopId }, { order: '-createdAt', limit: 1 }) : []
  const last = newest ? `最近一个是${dayText(dayOf(newest.createdAt))}${clockOf(newest.createdAt)}下的。` : ''
  return waiting.length ? `${isThere(question, 1)}${last}还有${waiting.length}个${called(question)}等着核销${listed(asked, coming)}。` : `${last}没有等着核销的${called(question)}。`
}

function tellPlaced({ store, shop, question }: Asked, { name, from, to }: Period): string {
  const placed = asBrought(question, store.all(orders, [{ shopId: shop.id }, during(orders.createdAt, { from, to })]))
  const open = placed.filter(({ state }) => state === 'booked').length
  return placed.length ? `${name}有${placed.length}个${called(question)}，${open ? `其中${open}个还没核销` : '没有等着核销的'}。` : `${name}没有${called(question)}。`
}

function tellNext(asked: Asked, coming: Order[], period?: Period): string {
  const next = coming.filter(({ day }) => day && (!period || day >= period.from && day <= period.to)).toSorted((a, b) => `${a.day} ${a.time}` < `${b.day} ${b.time}` ? -1 : 1)[0]
  return next ? `${/第一/.test(asked.question) ? '第一个' : '下一个'}是${tellOrder(asked, next)}。` : `${period?.name ?? '接下来'}还没有人约。`
}

/** Who comes on these days, or at this time of them. */
function tellDue(asked: Asked, waiting: Order[], { name, from, to }: Period, times: ReturnType<typeof timesIn>): string {
  const { store, shop: { id: shopId }, question } = asked
  const due = waiting.filter(({ day, time }) => day && day >= from && day <= to && (!times || time && time >= times.from && time <= times.to))
  const when = `${name}${times && !name.includes(times.name) ? times.name : ''}`
  const placed = from === dayOf() && !times && /单|新|下/.test(question) ? `今天有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(dayOf())}`])}个预订是新下的，付了款的有${shopFigures(store, shopId, dayOf(), dayOf(), { byDay: false }).sales}笔。` : ''
  const free = due.length && /空|满|位子|排/.test(question) ? '别的时间还没有人约。' : ''
  return `${placed}${due.length ? `${isThere(question, due.length)}约在${when}的${called(question)}有${due.length}个${listed(asked, due)}。` : `${when}还没有${BROUGHT.test(question) ? called(question) : '人约'}。`}${free}`
}

const tellCancelled = within('近30天', ({ name, from, to }, asked) => {
  const { store, shop, question } = asked
  const all = store.all(orders, [{ shopId: shop.id }, during(orders.createdAt, { from, to })], { order: '-createdAt' })
  const cancelled = all.filter(({ state }) => state === 'cancelled')
  const rate = /率|比例/.test(question) && all.length ? `，占${shareOf(cancelled.length, all.length)}%` : ''
  const who = cancelled.length && (wantsNames(question) || cancelled.length <= FEW) ? `：${cancelled.slice(0, MANY).map(order => `${customerOf(asked, order)}的${order.lines.map(({ name }) => name).join('、') || '预约'}（${dayText(dayOf(order.createdAt))}下的）`).join('、')}` : ''
  const told = `${name}下的预订里取消了${cancelled.length}个${rate}${who}。${/为什么|为啥|原因/.test(question) ? '为什么取消，App不问客人。' : ''}`
  return /退(?!订)/.test(question) ? `退款不经过App，退了多少要看微信支付的商户账单。${told}` : told
})

/** Whatever may have made the phone ring; who asks for messages hears of them first. */
function tellNew({ store, shop: { id: shopId }, question }: Asked): string {
  const [order] = store.all(orders, { shopId }, { order: '-createdAt', limit: 1 })
  const [payment] = store.all(payments, { shopId, state: 'success' }, { order: '-paidAt', limit: 1 })
  const unread = unreadMessages(store, 'shop', shopId)
  const when = (time: string) => `${dayOf(time) === dayOf() ? '今天' : dayText(dayOf(time))}${clockOf(time)}`
  const messages = unread ? `有${unread}条客户消息没看，点“客户消息”。` : '客户消息都看过了。'
  if (/消息|留言|联系|找我|回我/.test(question)) return messages
  return sentences(
    order ? `最近一个预定是${when(order.createdAt)}下的，在商户中心“今日预定”里看。` : '还没有人预定过。',
    payment && `最近一笔收款${when(payment.paidAt!)}，${money(receivedOf(payment))}。`,
    messages,
  )
}

export const bookings = {
  orders: {
    answer: tellOrders,
  },
  cancelled: {
    answer: tellCancelled,
  },
  ...paid,
  whatsNew: {
    answer: tellNew,
  },
} satisfies Abilities
