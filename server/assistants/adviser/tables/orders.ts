/** Bookings and orders: by when they were placed, and by when somebody comes for them. */
import { between, isNotNull } from 'drizzle-orm'
import { literally } from '../../../../src/shared/literally'
import { technicians } from '../../../catalog/shops/tables'
import { clockOf, dayAfter, dayOf } from '../../../core/town-time'
import { isServed, knownToShop, linesText } from '../../../sales/orders/in-words'
import { dueOf } from '../../../sales/orders/paid-for'
import { orderStatus } from '../../../sales/orders/status'
import { type Order, orders as records } from '../../../sales/orders/tables'
import { isBrought } from '../../../sales/orders/ways'
import { type WriteOff, writeOffs } from '../../../sales/write-offs/tables'
import { dayText } from '../../records/aims'
import { source } from '../../records/source'
import type { Table, Trait } from '../../records/table'
import { EVER, today } from '../../records/when'
import { during, fewDaysAtOnce, nameIn, namesOf, NEVER, ofCustomers, servedBy, type Whose } from './whose'

/** Who books such a service is visited. */
const AT_HOME = 3
/**
 * Matches a preparation wish of two characters, such as 少糖 or 去冰. `common` takes the matched text
 * from the question and looks for that same text in the orders.
 */
const WISH = /[少多半无去加不全][糖冰辣]/

/** Who ordered from their cart hasn't said when they come. */
const dueAt = ({ day, time, createdAt }: Order) => day ? new Date(`${day}T${time ?? '12:00'}`).toISOString() : createdAt
/**
 * The cases go from what happened to what was planned. A done order with `doneAt` tells the day
 * and clock time it was collected; if `doneAt` is missing, it falls through to the planned day
 * like a booked one. With a day but no time only the day is said, and without a day the text
 * admits that none was given.
 */
const dueText = ({ day, time, type, state, doneAt }: Order) => state === 'done' && doneAt ? `${dayOf(doneAt) === dayOf() ? '今天' : dayText(dayOf(doneAt))}${clockOf(doneAt)}核销了` : day ? `${day === dayOf() ? '今天' : dayText(day)}${time ?? ''}${type === AT_HOME ? '上门' : '来取'}` : '没说哪天来'
const things = ({ lines }: Order) => lines.map(({ name }) => name)

/**
 * Shared by the address, remark and phone answers, so that withheld details are told apart from
 * details the customer never left.
 */
const HIDDEN = '订单已结束或过了一周，客人的电话、地址和送货备注不再显示'
/**
 * The order of the tests matters. An order the customer fetches needs no address at all, and a
 * served one must answer `HIDDEN` before the address is looked at; otherwise a withheld address
 * would be reported as one that was never left.
 */
const wherePeopleLive = (order: Order) => {
  if (!isBrought(order)) return '没有地址，客人自己来'
  const { address } = knownToShop(order)
  return isServed(order) ? HIDDEN : address ? `地址${address}` : '没留地址，打电话问问'
}
/**
 * `undefined` and an empty remark mean different things here: the first is answered with `HIDDEN`,
 * the second says nothing was written. A plain truthiness test would merge the two.
 */
const remarkOf = (order: Order) => {
  const { remark } = knownToShop(order)
  return remark === undefined ? HIDDEN : remark ? `备注“${remark}”` : '没写备注'
}

/** 待到店，待收¥19 */
const stateText = ({ store }: Whose, order: Order) => { const { state, pay } = orderStatus(store, order); return `${state}，${pay.paid || pay.shop}` }

/** When it was, nobody notes. */
const cancelled: Trait<Order> = {
  said: /取消|退单|退订|退[了掉]?(?=[^，款钱]{0,4}[单订])|(?<=[天时号里])退的/,
  called: '取消', not: '没取消',
  // Both known moments stand in for the missing one, so a cancelled order is tied to the day it
  // was placed and to the day it was due. Without a due day `dueAt` falls back to `createdAt`, and
  // the two are the same. Orders in other states give an empty list.
  on: order => order.state === 'cancelled' ? [order.createdAt, dueAt(order)] : [],
}

/**
 * The base that `orders` and `dueOrders` both spread into their own table. The `Omit` names the
 * members each of them must supply itself, because those depend on whether an order is looked at
 * by its placing or by its due day.
 */
function common(whose: Whose, question: string): Omit<Table<Order>, 'called' | 'said' | 'rows' | 'at' | 'call'> {
  const wish = WISH.exec(question)?.[0]
  const workers = servedBy(whose, question)
  // Worker traits are offered only if at least one order of this shop has a technician on it.
  // Otherwise they would match no order and give a misleading zero, so the names go into `untold`
  // instead. The count isn't run when the question names no worker.
  const isNoted = workers.length > 0 && whose.store.count(records, [{ shopId: whose.shop.id }, isNotNull(records.technicianId)]) > 0
  // Built anew for each question, since the wish and the worker traits come from its words. A
  // missing `people` becomes NaN rather than 0, so an unknown party size isn't passed off as an
  // empty one. An order without lines is called 预约.
  return {
    unit: '个单', ...ofCustomers(whose), whole: order => `${nameIn(whose, order)}的${things(order).join('、') || '预约'}，${dueText(order)}，${stateText(whose, order)}`, untold: isNoted ? undefined : namesOf(workers), text: order => linesText(order),
    traits: [
      ...isNoted
        ? workers.map(({ id, name }): Trait<Order> => ({
            said: new RegExp(literally(name)),
            called: `约${name}`,
            kind: 'worker',
            is: ({ technicianId }) => technicianId === id,
          }))
        : [],
      { said: /·下的?单?(?!午)/, called: '下单', on: ({ createdAt }) => createdAt },
      { said: /[订约](?:好|在|到)·*来?[拿取]?/, called: '来取', on: dueAt },
      { said: /(?<![要待没])核销(?:了|过|掉)?|(?<=没)[取拿]|[取拿](?:走|过|了)|都来了/, called: '核销了', not: '还没核销', is: ({ state }) => state === 'done' },
      { said: /送上门|外卖|上门|送货|要送|配送|送了?(?=[几多])/, called: '要送', is: isBrought },
      {
        said: /备注|(?:[少多半无去加不]|全)[糖冰辣]+(?=.*(?:订|单|取))|(?<=(?:订|单|取).*)(?:[少多半无去加不]|全)[糖冰辣]+/,
        called: wish ? `要${wish}` : '写了备注',
        // With 少糖 in the question, an order matches if its remark or its lines contain exactly 少糖.
        // Without a wish, a remark that isn't empty is enough. A withheld remark counts as none in
        // both cases, though the lines are still searched.
        is: order => wish ? `${knownToShop(order).remark ?? ''}${linesText(order)}`.includes(wish) : Boolean(knownToShop(order).remark),
      },
      { said: /用了?券/, called: '用券', is: ({ claimId }) => Boolean(claimId) },
    ],
    values: [
      { said: /[钱贵元块价]|损失|少收|值/, called: '一共', isPlain: true, unit: '元块', most: '最贵', least: '最便宜', of: order => dueOf(order) },
      { said: /[人位](?!(?:来)?[约订])/, called: '来', unit: '人位', most: '人最多', least: '人最少', of: ({ people }) => people ?? NaN },
      { said: /[杯份件]/, called: '一共', unit: '份杯件', most: '份数最多', least: '份数最少', of: ({ lines }) => lines.reduce((sum, { quantity }) => sum + quantity, 0) },
    ],
    facts: [
      { said: /(?<!没有?)(?:[付给]了?[钱款]?|结账|买单)了?(?=没|吗|不)/, of: order => stateText(whose, order) },
      { said: /退了?(?:多少|.{0,3}钱)/, of: () => '退款不经过App，退了多少要看微信账单' },
      { said: /地址|[送住][到在]?哪|哪里?住/, of: wherePeopleLive },
      { said: /电话|联系/, of: order => isServed(order) ? HIDDEN : order.phone ? `电话${order.phone}` : '没留电话' }, { said: /几点|什么时候来|几时来/, of: dueText },
      { said: /什么时候下|几点下|哪天下/, of: ({ createdAt }) => `${dayText(dayOf(createdAt))}${clockOf(createdAt)}下的` },
      { said: /[订点约做](?:了|的|过)?(?:些|点|是)?(?:什么|啥)/, of: order => things(order).join('、') || '没写要什么' },
      { said: NEVER, of: ({ technicianId }) => technicianId ? `约了${whose.store.find(technicians, technicianId)?.name ?? '一位师傅'}` : '' },
      { said: /备注/, of: remarkOf },
    ],
    parts: [{ said: /哪一?[款样种](?!·)|哪个(?:商品|东西)|[订买点]得最[多少]/, of: things }],
  }
}

/** With their states, by which the index has them. */
const ordersOf = fewDaysAtOnce((store, { id: shopId }, when) =>
  store.all(records, [{ shopId, state: ['booked', 'done', 'cancelled'] }, during(records.createdAt, when)], { order: '-createdAt' }))

export function orders(whose: Whose, question: string) {
  const table = common(whose, question)
  // The spread comes first so that the members below it win. `traits` is therefore rebuilt with
  // `cancelled` in front of the shared ones; leaving out `...table.traits!` would drop them all.
  return source<Order>('orders', {
    ...table,
    traits: [cancelled, ...table.traits!],
    never: /(?<!预)约|(?:几|多少)[个位人]*预[约订]|要(?:上门|送|来|取|做|核销)|待核销|有(?:什么|哪些|几个?|没有)?预[约订]|[没待](?:有)?(?:处理|弄|完成|做|发货?|送)/,
    called: '预订', each: '订单和预约，按下单的日子', details: order => orderStatus(whose.store, order).state, meaning: '按下单的日子算，不是取货的日子。取消的也在里面，不算它们就在without里写“取消”。客人没选师傅的，不知道是谁做的。',
    said: /[线网]上单?|(?<=[消订送]的)单|下的?单|[接订]了?单?|单子|订单|预[订定约]|[订约]/,
    // Must stay the same column as the one `ordersOf` filters by, or rows would be loaded for one
    // day and dated to another.
    at: ({ createdAt }) => createdAt,
    rows: when => ordersOf(whose, when),
    call: order => `${nameIn(whose, order)}的${things(order).join('、') || '预约'}`,
  })
}

/**
 * These lean on `dueOrders` loading booked and done orders only: whatever isn't booked counts as
 * collected, so a cancelled order would pass as 核销了. The last one compares UTC ISO strings, which
 * sort by time. An order booked for today 15:00 is late at 16:00, one with only a day is late
 * after 12:00, and a done one never is.
 */
const waiting: Trait<Order>[] = [
  { said: /[要待]核销/, called: '要核销', is: ({ state }) => state === 'booked' },
  { said: /没有?核销/, called: '核销了', not: '还没核销', is: ({ state }) => state !== 'booked' },
  { said: /没来?[取拿]|等着|[没待](?:有)?(?:处理|弄|完成|做|发货?|送)/, called: '来取了', not: '还没来取', is: ({ state }) => state !== 'booked' },
  { said: /没来|不来|爽约|鸽子|过时|超时/, called: '没过时间', not: '过了时间还没来', is: order => order.state !== 'booked' || dueAt(order) > new Date().toISOString() },
]

/** "明天下午有人约吗" */
export function dueOrders(whose: Whose, question: string) {
  const { store, shop: { id: shopId } } = whose
  const table = common(whose, question)
  return source<Order>('due', {
    ...table,
    never: /取消|退[单订]|[好很多]久没|以前|老客/,
    traits: [...waiting, ...table.traits!],
    called: '预订', each: '没取消的订单和预约，按来取的日子，不写日期是还没来的',
    said: /[来要]?[取拿](?:货|的)?|[订约](?:好|在|到)|预[订定约]|[订约]|(?<!订)单子?|位子|来|有空|空[吗没不]/,
    at: dueAt,
    usual: { ...today(), name: '', to: '2099-12-31' },
    isAhead: true,
    // Booked orders are what is usually asked for; done ones join when the span is over or the
    // question speaks of collecting. 今天有几单 takes in those done today, while 今天还有几单 asks for what
    // is left and gets booked ones only. The default span runs to 2099, so by itself it brings no
    // done orders.
    rows: when => {
      // A language model has no question here: it names days, and sees of each how it stands.
      const isOver = when && (when.to < dayOf() || when.to === dayOf() && (when.from < when.to || !/还/.test(question)) || !question && when.from > EVER.from) || /(?<![要待没])核销|来了|取了/.test(question)
      // Both conditions leave out done orders without a day, since a null day fails `between` as
      // well. `between` includes its ends, so the range reaches into the day after `when.to`.
      const fetched = isOver ? store.all(records, [{ shopId, state: 'done' }, when ? between(records.day, when.from, dayAfter(when.to, 1)) : isNotNull(records.day)]) : []
      // Booked orders are loaded whatever `when` says, including those without a day, which sort
      // first as empty strings. Within one day the id decides, not the time.
      return [...store.all(records, { shopId, state: 'booked' }), ...fetched].sort((a, b) => (a.day ?? '').localeCompare(b.day ?? '') || a.id - b.id)
    },
    // `linesText` may span several lines, so its breaks become 、 to keep the name of an order on
    // one line.
    call: order => `${nameIn(whose, order)}的${linesText(order).replaceAll('\n', '、') || '预约'}，${dueText(order)}${order.people ? `，${order.people}人` : ''}`,
  })
}

/** What was taken at the counter: orders and coupons. */
export function writtenOff(whose: Whose) {
  const { store, shop: { id: shopId } } = whose
  // Each record stands for an order or for a coupon, told apart by which of `orderId` and
  // `claimId` is set. With no day in the question only today's are meant.
  return source<WriteOff>('writeOffs', {
    called: '核销', meaning: '付款时用掉的券不在这里，查coupons。', unit: '次个单', never: /^(?!.*[核写]销)|[要待没]核销/, said: /[核写]销/, at: ({ at }) => at, usual: today(), ...ofCustomers(whose),
    rows: when => store.all(writeOffs, [{ shopId }, during(writeOffs.at, when)], { order: '-at' }),
    call: ({ memberId, claimId, at }) => `${nameIn(whose, { memberId })}${clockOf(at)}的${claimId ? '券' : '预订'}`,
    traits: [
      { said: /预订|订单/, called: '预订', isName: true, kind: 'what', is: ({ orderId }) => Boolean(orderId) },
      { said: /券/, called: '券', isName: true, kind: 'what', is: ({ claimId }) => Boolean(claimId) },
    ],
  })
}
