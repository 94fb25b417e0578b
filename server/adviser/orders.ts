/** Bookings and orders of the shop. */
import { and, eq, sql } from 'drizzle-orm'
import { isAhead, periodsIn } from '../hearing/period'
import { whenText } from '../orders/in-words'
import { type Order, orders } from '../orders/tables'
import { payments } from '../payments/tables'
import { dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { nameOf } from './named'

const FEW = 4

/** Of one that is still expected, so that whoever asks can call. */
const tellOrder = ({ store }: Asked, order: Order) =>
  [whenText(order) || '时间待定', order.memberId ? nameOf(store, { memberId: order.memberId }) : '客人', order.phone, order.lines.map(({ name }) => name).join('、')].filter(Boolean).join(' ')

/** "明天有几个预约" asks for what is to come on a day, "昨天有几个订单" for what was placed. */
function tellOrders(asked: Asked): string {
  const { store, shop: { id: shopId }, question } = asked
  const waiting = store.all(orders, { shopId, state: 'booked' }, { order: 'day' })
  const [period] = periodsIn(question)
  const list = (found: Order[]) => found.length ? `：${found.slice(0, FEW).map(order => tellOrder(asked, order)).join('；')}${found.length > FEW ? '等' : ''}` : ''
  if (period && (isAhead(period) || period.from === dayOf())) {
    const due = waiting.filter(({ day }) => day && day >= period.from && day <= period.to)
    const placed = isAhead(period) ? '' : `今天新下单的有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(dayOf())}`])}个预订；`
    return `${placed}约在${period.name}的有${due.length}个${list(due)}。一共还有${waiting.length}个等着核销。`
  }
  if (period) return `${period.name}有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(period.from)} and ${orders.createdAt} < ${startOf(dayAfter(period.to, 1))}`])}个预订，还有${waiting.length}个等着核销。`
  const coming = waiting.filter(({ day }) => !day || day >= dayOf())
  return `还有${waiting.length}个预订等着核销${list(coming)}。`
}

export const bookings = {
  orders: {
    asked: `有没有人订位/没核销的还有多少/还有几个订单没处理/有没有人订桌/今天有几个预约/预订有多少/今天有多少订单/明天有人预约吗/有没有新订单/待核销的有几个/有几桌预订/今天谁预约了/近7天有多少订单/有没有没做完的单子/等着处理的订单/明天有几个预约/有几个预约还没来/下周的预约
      有人下单吗/今天约了几个/明天下午有人约吗/昨天的单都处理了没/有没有新单/今晚有几桌/预约都有谁/还有谁没来/今天有人来吗预约的/明天几点有人/今天的预约给我看看/有没有人订东西/有订单没处理吗/这周约了多少人/下午有预约吗/待处理的单子/后天有没有人约
      有谁在等我处理订单/今天有人订吗/今天有几个客人约了/送货的单子有几个没送/还有单子没做吗/有几单要送/客人约的几点/明天要准备几单/有没有人约今天/预约名单/今天要来的客人/有没有漏掉的订单/接下来谁要来/这周末有人预订吗/有新的预约吗/看一下订单/订单多不多/下午三点有人约吗
      下午三点有没有空/今天还有空吗/今天约满了没/今儿有几个单要送/现在谁在等
      今天要送几家/今晚还有客人约吗/还有哪些单没弄/今天有几桌/谁订了东西/今天的单子/今天几点有客人/下一个客人几点/明天忙不忙有几个约的
      明天要送的有哪些/下午有没有空档/下午有没有人约/还有几单没做/今天晚上有人订吗/接下来有预约吗/明天上午有人吗/有没有要准备的单/新来的订单/今天几个预约/谁约了明天/后面几天有预约吗`,
    answer: tellOrders,
  },
  cancelled: {
    asked: `有没有取消的订单/取消了几单/有客人取消预约吗/今天有没有退款/退了多少钱/有人要退款吗/退款有几单/有没有人退货/多少人取消了/这个月取消了多少预约
      有人取消吗/退单多不多/多少人退了/昨天有人退款吗/有没有人不来了取消的/取消率高吗
      退了多少单/有没有人退单/客人取消的多吗/昨天谁取消了/取消的预约有几个/谁退款了
      谁取消了/有没有人不要了/退单的有谁
      有人退单吗/今天谁不来了/取消单多吗`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const cancelled = store.count(orders, [{ shopId: shop.id, state: 'cancelled' }, sql`${orders.createdAt} >= ${startOf(from)} and ${orders.createdAt} < ${startOf(dayAfter(to, 1))}`])
      return `${name}下的预订里取消了${cancelled}个。退款不经过App，要看微信支付的商户账单。`
    }),
  },
  failedPayments: {
    asked: `有没有没付成功的/有客人付款失败吗/客人说付了我没收到/有没有付款没到的/扫了码没付钱的有吗
      有笔钱没付成功/客人说付了钱我这没有/付款没成功的有几笔/有没有没付完的单
      客人付款没到账/客人付了钱没收到/扫码付了没到/钱没收到/有一笔没到账/付款不成功的有吗/客人说付过了我没看到
      顾客付了两次钱/客人说扣了两次/有没有重复付款/客人付款显示失败/扫码的时候显示错误`,
    answer: within('今天', ({ name, from, to }, { store, shop }) => {
      const open = store.db.select({ sum: payments.amount }).from(payments)
        .where(and(eq(payments.shopId, shop.id), sql`${payments.state} <> 'success' and ${payments.createdAt} >= ${startOf(from)} and ${payments.createdAt} < ${startOf(dayAfter(to, 1))}`)).all()
      return `${name}${open.length ? `有${open.length}笔没有付成，一共${money(open.reduce((all, { sum }) => all + sum, 0))}` : '没有付到一半的收款'}。到账的每一笔都在商户中心“今日收款”里。`
    }),
  },
} satisfies Abilities
