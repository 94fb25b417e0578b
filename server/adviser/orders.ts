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
  const waiting = store.all(orders, { shopId, state: 'booked' }, { order: 'day' })
  const [period] = periodsIn(question)
  const list = (found: Order[]) => found.length ? `：${found.slice(0, FEW).map(order => tellOrder(asked, order)).join('；')}${found.length > FEW ? '等' : ''}` : ''
  if (period && (isAhead(period) || period.from === dayOf())) {
    const due = waiting.filter(({ day }) => day && day >= period.from && day <= period.to)
    const placed = isAhead(period) ? '' : `今天新下单的有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(dayOf())}`])}个预订；`
    return `${placed}约在${period.name}${due.length ? `的有${due.length}个${list(due)}` : '的还没有'}。一共还有${waiting.length}个等着核销。`
  }
  if (period) return `${period.name}有${store.count(orders, [{ shopId }, sql`${orders.createdAt} >= ${startOf(period.from)} and ${orders.createdAt} < ${startOf(dayAfter(period.to, 1))}`])}个预订，还有${waiting.length}个等着核销。`
  const coming = waiting.filter(({ day }) => !day || day >= dayOf())
  return `还有${waiting.length}个预订等着核销${list(coming)}。`
}

const HOUR = 60 * 60_000

/** Whether somebody's money came: by its sum, twice from the same, or the last ones. */
function tellPaid({ store, shop: { id: shopId }, question }: Asked): string {
  const { name, from, to } = periodIn(question, { usual: '今天', opened: '' })
  const found = store.all(payments, [{ shopId, state: 'success' }, sql`${payments.paidAt} >= ${startOf(from)} and ${payments.paidAt} < ${startOf(dayAfter(to, 1))}`], { order: '-paidAt' })
  const tell = (payment: Payment) => `${from === to ? '' : dayOf(payment.paidAt)}${clockOf(payment.paidAt)} ${payment.memberId ? nameOf(store, { memberId: payment.memberId }) : '客人'}付了${money(receivedOf(payment))}`
  const list = (some: Payment[]) => some.slice(0, FEW).map(tell).join('；')
  if (/[两2二][次遍回]|重复|多[付收扣]/.test(question)) {
    const twice = found.filter((payment, index) => found.slice(index + 1).some(other => other.memberId && other.memberId === payment.memberId && other.amount === payment.amount && Date.parse(payment.paidAt!) - Date.parse(other.paidAt!) < HOUR))
    return twice.length ? `${name}有人一小时内付了两笔一样的：${list(twice)}。核对后用微信把多的转还给他。`
      : `${name}的${found.length}笔收款里，没有同一个人连着付两笔一样的。请客人翻微信账单，看付给本店的有几笔；真多付了，用微信转还给他。`
  }
  const sum = /(\d+(?:\.\d+)?)/.exec(question.replace(/\d+[月日号点]/g, ''))?.[1]
  if (sum) {
    const same = found.filter(payment => receivedOf(payment) === Math.round(Number(sum) * 100))
    return same.length ? `${name}收到${same.length}笔${sum}元的：${list(same)}。` : `${name}没有收到${sum}元的。请客人看微信账单，是不是显示“支付成功”、收款方是不是本店。`
  }
  if (!found.length) return `${name}还没有收到付款。`
  return /第一/.test(question) ? `${name}第一笔：${tell(found.at(-1)!)}。` : `${name}最近的收款：${list(found)}。没列出来的就是没付成，请客人看微信账单。`
}

/** Whatever may have made the phone ring. */
function tellNew({ store, shop: { id: shopId } }: Asked): string {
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
    asked: `有没有人订位/没核销的还有多少/还有几个订单没处理/有没有人订桌/今天有几个预约/预订有多少/今天有多少订单/明天有人预约吗/有没有新订单/待核销的有几个/有几桌预订/今天谁预约了/近7天有多少订单/有没有没做完的单子/等着处理的订单/明天有几个预约/有几个预约还没来/下周的预约
      有人下单吗/今天约了几个/明天下午有人约吗/昨天的单都处理了没/有没有新单/今晚有几桌/预约都有谁/还有谁没来/今天有人来吗预约的/明天几点有人/今天的预约给我看看/有没有人订东西/有订单没处理吗/这周约了多少人/下午有预约吗/待处理的单子/后天有没有人约
      有谁在等我处理订单/今天有人订吗/今天有几个客人约了/送货的单子有几个没送/还有单子没做吗/有几单要送/客人约的几点/明天要准备几单/有没有人约今天/预约名单/今天要来的客人/有没有漏掉的订单/接下来谁要来/这周末有人预订吗/有新的预约吗/看一下订单/订单多不多/下午三点有人约吗
      下午三点有没有空/今天还有空吗/今天约满了没/今儿有几个单要送/现在谁在等
      今天要送几家/今晚还有客人约吗/还有哪些单没弄/今天有几桌/谁订了东西/今天的单子/今天几点有客人/下一个客人几点/明天忙不忙有几个约的
      明天要送的有哪些/下午有没有空档/下午有没有人约/还有几单没做/今天晚上有人订吗/接下来有预约吗/明天上午有人吗/有没有要准备的单/新来的订单/今天几个预约/谁约了明天/后面几天有预约吗
      今晚几点有人来拿东西/后天有没有人订/今晚有几个人订了东西要来拿都是啥/下午谁约了/还有哪几单没来取/明早有人订早餐没/今天要做几个预订的蛋糕/哪个客人约了三点/现在手上还有几张单/有没有上门的单子/今天要去几家
      晚上六点是不是有人来取/预约本上今天还有谁/接下来几点有客/现在有没有等着做的单/明天第一个预约几点/有没有人预定蛋糕/今天有哪几个人要来做头发/待会儿谁来/还有没有没送的货/周末订桌的多不多/这两天有预约吗/后面还排着几个人
      今天是不是还有两个没来拿的/有人预定了吗/晚上几桌/明天的预约有哪些/有没有客人约了下午/今天要做的单子列一下/下一个要来拿东西的是谁/谁订了六点/圣诞那天有人订吗
      晚上六点来拿商品名的是谁电话多少/订商品名的那位什么时候来/六点那单是谁的/明早来拿蛋糕的人电话
      给我看看昨天的订单/订单怎么少了
      有个预约是六点的商品名客人电话多少我想问他要不要冰/订了今晚的那位号码多少
      有没有人订今晚的/今天的预约几点开始/还有什么没交的单/明天第一个客人几点到/预订今天来几个
      明天下午两点到四点谁来`,
    answer: tellOrders,
  },
  cancelled: {
    asked: `有没有取消的订单/取消了几单/有客人取消预约吗/今天有没有退款/退了多少钱/有人要退款吗/退款有几单/有没有人退货/多少人取消了/这个月取消了多少预约
      有人取消吗/退单多不多/多少人退了/昨天有人退款吗/有没有人不来了取消的/取消率高吗
      退了多少单/有没有人退单/客人取消的多吗/昨天谁取消了/取消的预约有几个/谁退款了
      谁取消了/有没有人不要了/退单的有谁
      有人退单吗/今天谁不来了/取消单多吗
      有没有人订了又不要的/谁把单退了/约了又反悔的有几个/这礼拜跑了几单/有人临时不来吗取消了的
      这个月放我鸽子的有几个/有人约了又取消没/昨天退掉几单/谁临时不来了/取消的单子多吗
      有人取消了没有/退单率高不高/最近取消的是哪些
      取消的单子怎么有六个为啥取消/怎么有人取消了`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const cancelled = store.count(orders, [{ shopId: shop.id, state: 'cancelled' }, sql`${orders.createdAt} >= ${startOf(from)} and ${orders.createdAt} < ${startOf(dayAfter(to, 1))}`])
      return `${name}下的预订里取消了${cancelled}个。退款不经过App，要看微信支付的商户账单。`
    }),
  },
  paid: {
    asked: `刚才那笔到账了吗/客人说付了我没收到/最后一笔是多少钱/刚刚那个人付了没有/有没有收到一笔88的/客人说付过了我没看到/扫了码没听到响到底付没付/最近一笔收款是几点/他说转了15块你帮我看看到了没/刚才谁付的钱/客人走了不知道付没付/有没有付款没到的/钱没收到
      客人说他昨天付了两次钱你帮我查哈/顾客付了两次钱/客人说扣了两次/有没有重复付款/同一个人付了两遍吗/是不是多收了人家一次/有客人付款失败吗/扫了码没付钱的有吗/付款不成功的有吗/客人付款显示失败/今天第一单是几点/今天第一笔是谁/帮我找一笔二十八块五的收款/上午那个穿红衣服的付了没
      刚才有个人说扫了二十块到了没/有个客人说多付了一遍/他说付了可我没听见/看看刚才那笔进来没/刚走那个付钱了吗/是不是有人扫了两次/有一笔钱我对不上帮我找找/查一下有没有三十六块的/他给我看付款成功可我没收到/今天最后一笔几点/第一个客人是几点来的/客人说钱扣了我这没显示
      看看有没有一笔五十六的进来/穿校服的小孩说付过了真的假的/他说扫了我没听到响/刚才那桌结账了没/刚刚收了多少/有没有收到一百二/上一笔是谁的/客人说重复扣款了/她截图说付了两遍/刚走的那个给钱了没/有一单好像没收到钱
      有个老头说他给了钱我没印象你看看/下午那笔四十五是谁买的/刚刚进账没有/看下刚才的钱到了没/客人讲付了三十我没看到/最近几笔收款/第一笔生意是几点开张的/帮我查一下六十八那笔/有没有人付了两遍
      早上第一个付钱的是谁/昨天最后一单多少/那个戴帽子的付没付/他说多扫了五块/一百二那笔是谁的
      今天的单是谁买的买了啥/今天谁付了钱`,
    answer: tellPaid,
  },
  whatsNew: {
    asked: `有什么新消息/刚刚叮了一声是不是来单子了在哪看呀/刚才响了一下是什么/手机响了是有人下单吗/有没有新的动静/有没有什么要我处理的/谁给我留言了/有人找我吗/有没有人留言/谁发消息给我了/有新单吗刚才好像响了/我一上午没看手机有什么事/现在有什么要弄的/刚才那个提示是什么意思
      手机刚才响了一下是啥/刚叮咚一声怎么回事/有没有人联系我/有没有漏看的东西/我刚才在忙有什么事没/好像有消息进来/来单了吗
      有人给我发消息了吗/刚才叮了一下/有啥新情况/出去一趟回来有没有什么事/手机一直在震是怎么了/我错过什么了吗
      有没有新情况/刚刚好像来消息了/我离开这会儿有啥事/有人找吗/刚响的那一声
      有没有人下单刚才没听见/现在有什么等着我弄的/客人有没有发消息来/早上到现在有啥事`,
    answer: tellNew,
  },
} satisfies Abilities
