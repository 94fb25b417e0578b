/** What a resident has ordered: what waits, what is done, and what can still be changed. */
import { sql } from 'drizzle-orm'
import { inYuan } from '../../../billing/money/amounts'
import { shops } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import { dayAfter, dayOf, HOUR } from '../../../core/town-time'
import { linesText, whenText } from '../../../sales/orders/in-words'
import { type Order, orders } from '../../../sales/orders/tables'
import { type Bought, boughtBy } from '../../../sales/purchases/list'
import { dueOf } from '../../../sales/purchases/pairs'
import { type Days, toCome } from '../../../tools/hearing/period'
import type { Said } from '../../../tools/hearing/said'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import { lines } from '../tell/lines'
import { myFootprints, myOrders } from '../tell/pages'
import { opens } from '../tell/suggestions'
import type { Asked } from './asked'
import { tellBooking } from './bookings'
import { dateWords } from './rows'
import { callShops, type Meant, type Own, reach, shopCalled } from './shops'

/**
 * Caps what is listed, not what is counted: `tellWaiting` and `tellCounted` still give the full
 * number.
 */
const FEW = 3

/** Those to come first, then those whose day has passed. */
function booked({ store, member }: Own): Order[] {
  const waiting = store.all(orders, { memberId: member.id, state: 'booked' }, { order: 'day' })
  // An order without a day is never late, so it stays among those to come. Days are compared as
  // text, which works because the year comes first.
  const isLate = ({ day }: Order) => Boolean(day && day < dayOf())
  // The late ones are turned round so that the day passed most recently leads. On the 18th, orders
  // for the 10th, 15th and 20th come out as 20th, 15th, 10th.
  return [...waiting.filter(order => !isLate(order)), ...waiting.filter(isLate).reverse()]
}

/** With all that was chosen for it, as the shop reads it. */
const whatOf = (order: Order) => linesText(order).replaceAll('\n', '、')

function orderWords(store: Store, order: Order): string {
  const shop = store.find(shops, order.shopId)
  const what = whatOf(order)
  // Parts that are empty drop out before joining, so an order without details or a shop without a
  // phone leaves no stray comma. A shop that isn't found is still told, as 一家店.
  return [whenText(order) || '时间待定', `${shop?.name ?? '一家店'}${what && `的${what}`}`, `核销码${order.verifyCode}`, shop?.phone && `电话${shop.phone}`].filter(Boolean).join('，')
}

/** What is said to whoever asks how their order stands. */
export const standing: Rather[] = [
  [/自动取消/, '订单什么时候会自动取消', '不会自动取消：没去的一直留在“我的订单”里，不去了就打电话和店家说一声。'],
  [/已完成|已送达|显示送达|被退回|送错|送到.{0,6}对面|别人拿|给别人|影子都没/, '我的订单显示已完成,可是我根本没收到', '没拿到却显示完成了，马上打电话让店家查；说不通就打 12315。'],
  [/核销|二维码|取[餐货件]|预约码|券码|单号|编号|提货|到店怎么说/, '我的核销码是多少', '到店把核销码给店家看，报数字也行；点开订单还有二维码。'],
  [/删|藏|隐/, '能不能把订单藏起来,她会看我手机', '订单删不掉，也藏不起来，只有登录你的账号的人才看得到。'],
  [/没有?.{0,3}(?:勺|筷|餐具|吸管|工具)|少了|漏了/, '排对排到六十八号,现在叫到多少了', '少了东西，马上打电话让店家补送。'],
  [/叫什么名字|谁来|哪[个位]师傅|换人了|是不是你们的人/, '我约的阿姨叫什么名字', '派哪一位来，由店家安排：打电话问他叫什么、几点到，来了先对一下名字再开门。'],
  [/提醒/, '能提醒店家快点出餐吗', '我不会到时候来提醒你，在手机上定个闹钟最稳妥。'],
  [/导出|截图|发给我?爱人/, '订单能导出表格吗', '订单不能导出或转发，截个图就行。'],
  [/排队|叫号|几桌|排到|几号了|前面还?有?/, '怎么看我前面还排了几个人', '排到几号我看不到，问店里的人最快。'],
  [/放鸽子|爽约|会不会被/, '上次预约没去,会不会被拉黑', '没去成，打个电话和店家说一声就好，App里不会扣钱。'],
  [/谁(?:给我|下|点|取消|订)|我没[点买订]|没买过|(?:爱人|女儿|儿子|妈).{0,6}(?:给我|下的|订)|在我名下/, '那个取消了的理发是谁取消的', '这里只看得到你自己账号下的单；别人替你订的，问他一声，或者问送来的人是哪家店。'],
  [/有人.{0,4}[找约]我|接了?多少|接单了?没|找我修/, '有人找我下单怎么看', '街坊找你，会直接打你在便民服务里留的电话，App里没有接单记录；开了店的，在商户中心看。'],
  [/付款|待付|没付|扣了|付了|付过/, '昨天付了款没拿到东西', '预约不用先付钱；在店里付过的，都在“交易记录”里。'],
  [/到哪|几点[到来能]|几时|多久|几分钟|多长|快到|还没|没[到来送发人接]|催|崔|等了|迟到|怎么还|[上下]午了|几点了|不见人|人呢|不接|动静|反应|联系|打不通|骑手|外卖|物流|好了[没吗]|做好/, '我的订单到哪了', '做没做好、走到哪了，App里看不到，打电话问店家最快。'],
]

/** What is said to whoever wants their order otherwise. */
export const changing: Rather[] = [
  [/扣|要钱|收费|违约|定金/, '取消要扣钱吗', '取消不会在App里扣钱，因为还没付；另外交过定金的，退不退问店家。'],
  [/堵|晚到|来不及|迟到|要晚|晚半|晚二十|留[着到不]|过号|早些/, '约的时间来不及了', '先打个电话，说几点能到，请店家留着；留不留、留多久由他定。'],
  [/改|换|推迟|往后|晚点|提前|加|减|少订|多订|人数|写错|写成|填错|点错|地址|备注|数量|自提|停/, '预约填错人数了', 'App里还不能自己改，打电话告诉店家要改成什么，请他记下来。'],
]

const ON_ITS_WAY = /外卖|骑手|快递|早饭|盒饭|我的[饭餐菜]|刚|没[到送来]|到哪|送到|催|崔|等了|分钟|小时|取[餐货]|别?再?加/
/** Speaks of what is on its way or was ordered just now: an order of next week isn't meant. */
const isOfNow = ({ about, days, hours, wants }: Said) =>
  ON_ITS_WAY.test(about) || wants.last || hours?.part !== undefined || days.some(({ from, to }) => from === to && to >= dayAfter(dayOf(), -1) && to <= dayOf())

/**
 * Both ends of the period count, and an order without a day lies on none.
 */
const isOn = ({ day }: Order, { from, to }: Days) => Boolean(day && day >= from && day <= to)

const NOT_FOUND = {
  this: '你说的这一单，这里没查到，可能是打电话或在别的软件上订的，要直接找他们。',
  any: '你在这里没有等着的订单或预约。打电话约的、在别的软件上下的单，要直接找他们。',
}

/** The order that they speak of, else all that wait; nothing is passed off as what they meant. */
function tellWaiting(asker: Own, { said, clauses, shop }: Asked, advice: string, meantDays?: Days, isChange = false): Answer {
  const { store } = asker
  const waiting = booked(asker)
  const then = waiting.filter(order => meantDays && isOn(order, meantDays))
  // Where nothing waits on the days they named, all that waits takes its place, so the answer can
  // still show what there is.
  const all = then.length ? then : waiting
  const meant = shop(all.map(({ shopId }) => shopId))
  // Without a resolved shop this stays empty, and the steps below read that as no particular shop
  // having orders here.
  const there = all.filter(({ shopId }) => shopId === meant?.shop.id)
  const isJust = said.wants.last || said.about.includes('刚')
  // Due means no day set, or a day up to today. After "刚" or the like, an order made within the
  // last hour counts too, even if it is for a later day.
  const isDue = ({ day, createdAt }: Order) => !day || day <= dayOf() || isJust && Date.now() - Date.parse(createdAt) < HOUR
  // Narrowed only when no shop matched, nothing is to be changed and the question is about now.
  // "到哪了" with one order for next week leaves this empty, so that order isn't passed off as the
  // one on its way.
  const due = there.length || isChange || !isOfNow(said) ? all : all.filter(isDue)
  // A named shop where nothing waits is missing, whatever waits elsewhere; without a named shop it
  // is missing when nothing is due. The value may be the shop match itself, so use it only as true
  // or false.
  const isMissing = !there.length && (meant ?? !due.length)
  const done = isMissing && !meant ? tellDone(asker) : undefined
  // A named shop gets its own explanation, else the order finished lately, else the fixed
  // sentence: `this` if other orders wait, `any` if none do.
  const missing = !isMissing ? '' : meant ? missed(asker, meant) : done ?? NOT_FOUND[all.length ? 'this' : 'any']
  // The narrowest group that isn't empty. After a miss this falls through to all that wait, which
  // the answer then opens with 这里只有.
  const list = [there, due, all].find(({ length }) => length) ?? []
  // When they named a shop where nothing waits, that shop is the one to call, not the shops of the
  // orders listed below.
  const callees = meant && !there.length ? [meant.shop] : list.map(({ shopId }) => store.find(shops, shopId))
  // Details are looked up only for a single order, since with several it would be unclear whose
  // they are. If this finds something, it replaces the advice.
  const asked = !missing && !/自动/.test(said.about) && list.length === 1 ? tellBooking(list[0], clauses) : ''
  // What nobody wrote down is said to be unknown.
  const unknown = !missing && !asked && !advice && list.length === 1 && said.wants.yesNo ? '这一点预约里没有写，打电话问店家最快。' : ''
  // `then` can hold orders only if `meantDays` was given, and the assertions rest on that. A
  // single day reads 你那天有, a longer period is called by its name.
  const begins = missing ? '这里只有' : then.length ? meantDays!.from === meantDays!.to ? '你那天有' : `${meantDays!.name}你有` : '你有'
  const told = list.length ? `\n${begins}${list.length}个没用的预约：${lines(list.slice(0, FEW), order => orderWords(store, order))}` : ''
  return {
    text: `${missing}${asked || (all.length && !done ? advice : '') || unknown}${told}`.trim(),
    suggestions: [...callShops(callees), list.length === 1 ? opens('看订单', `/pages/my/my-order-detail?id=${list[0].id}`) : myOrders],
  }
}

/**
 * In days, the last one included: on the 18th an order written off on the 15th is still told, one
 * from the 14th is not.
 */
const LATELY = 3

/** Who asks after an order that was written off a while ago means that one. */
function tellDone({ store, member }: Own): string | undefined {
  const order = store.first(orders, { memberId: member.id, state: 'done' }, '-id')
  // Undefined sends `tellWaiting` on to its fixed sentences. Only the order with the highest id is
  // looked at, so an older one never stands in for it.
  if (!order?.doneAt || dayOf(order.doneAt) < dayAfter(dayOf(), -LATELY)) return undefined
  return `你最近的一单${dateWords(order.doneAt)}已经核销了：${shopCalled(store, order.shopId)}的${whatOf(order) || '预约'}，${inYuan(dueOf(order))}元。没收到的话，马上打电话给店家。`
}

/** None waits there: an earlier one, or how to ask. */
function missed(asker: Own, { shop }: Meant): string {
  // Orders of any state at this one shop, the highest id first. With none there, the answer allows
  // that they ordered elsewhere.
  const [past] = asker.store.all(orders, { memberId: asker.member.id, shopId: shop.id }, { order: '-id', limit: 1 })
  const state = past?.state === 'cancelled' ? '已经取消了，是谁取消的我看不到' : '已经完成了'
  return past ? `没查到新的：你在${shop.name}的${past.lines.map(({ name }) => name).join('、') || '预约'}（${whenText(past)}）${state}。有疑问问店家：${reach(shop, asker)}。`
    : `没查到你说的这一单，可能是打电话或在别处订的。要是${shop.name}的，${shop.phone ? `打${shop.phone}问` : '去店里问'}。`
}

const PAST = /以前|历史|买过|点过|做过|全部订单|已完成(?:的|订单)|老样子|再来|再约|再点|再订|一样的|(?:上次|上回)[^ ]{0,8}(?:叫|是哪|是什么|哪家|点的什么|那家|手[艺法]|蛮好)/
const WHAT_WAS_IT = /叫什么|是哪[家个位]|是什么|哪家|点的什么|那家|手[艺法]|蛮好/
/**
 * Past words suffice alone. A day before today needs a question of what or where it was: "昨天那家叫什么"
 * is past, while "昨天的订单到哪了" stays with the waiting orders.
 */
const isPast = ({ about, days }: Said) => PAST.test(about) || days.some(({ to }) => to < dayOf()) && WHAT_WAS_IT.test(about)
const AGAIN = /老样子|再来|再约|再点|再订|一样的|手[艺法]|蛮好/

/** What they have had: the same again is a tap on it. */
function tellPast(asker: Own, { said, shop }: Asked): Answer {
  const { store, member } = asker
  const meant = shop()
  // The shop narrows the list only when the match is sure; a doubtful one would hide purchases
  // made elsewhere. Sorting and limit lie outside the inner query, so they apply to its whole
  // result.
  const last = store.db.all<Bought>(sql`select * from (${boughtBy(member.id, meant?.sure ? meant.shop.id : undefined)}) order by at desc limit ${FEW}`)
  if (!last.length) return { text: '没查到你以前的订单。在这个App里订的、付的才会记下来。', suggestions: [myOrders] }
  const told = lines(last, ({ at, shopId, title, amount }) => `${dayOf(at)}，${shopCalled(store, shopId)}，${title}，${inYuan(amount)}元`)
  return {
    text: `你最近买过的：${told}\n${AGAIN.test(said.about) ? '我不能替你下单：打开那家店就能再订一次；订过的，在订单里点“再次预约”。' : '更早的在“我的订单”和“消费足迹”里。'}`,
    suggestions: [...last.slice(0, 1).map(({ shopId }) => opens(`再去${shopCalled(store, shopId)}`, `/pages/mall/business-detail?id=${shopId}`)), myOrders, myFootprints],
  }
}

/** The days to come that they ask about: "周日" is the next one. */
function daysAhead({ days: [day] }: Said): Days | undefined {
  const ahead = day && toCome(day)
  // Only the end is checked, so a period that has begun but still runs counts as ahead.
  return ahead && ahead.to >= dayOf() ? ahead : undefined
}

/** "明天有没有约什么", "除了保洁还约了别的没有" */
function tellFree(asker: Own, said: Said): string {
  const ahead = daysAhead(said)
  const { without } = said
  // Nothing else is booked if each waiting order either holds the excluded thing or lies off the
  // days asked about. For "明天除了保洁还约了别的没有", a massage on a later day doesn't count.
  if (without && /别的|其他|还[有约订]/.test(said.about)) return booked(asker).every(order => whatOf(order).includes(without) || ahead && !isOn(order, ahead)) ? `没有别的了，除了${without}。` : ''
  // An empty string means there is nothing to say here, and `tellOrders` then goes on to the
  // `standing` advice.
  return ahead && /约|安排|预定|订/.test(said.about) && !booked(asker).some(order => isOn(order, ahead)) ? `${ahead.name}没有预约。` : ''
}

/** "我今年约过几次推拿", "取消过几次" */
function tellCounted({ store, member }: Own, { said: { about, days: [period] }, shop }: Asked): Answer | undefined {
  // Without 过 it isn't a question of how often, and undefined lets `tellOrders` and `changeOrder`
  // go on to their other answers.
  if (!/(?:约|订|取消)过/.test(about)) return undefined
  const isCancelled = about.includes('取消')
  const all = store.all(orders, { memberId: member.id }, { order: '-id' })
  const meant = shop(all.map(({ shopId }) => shopId))
  // A period is held against the day the order was for, not the day it was made or cancelled, and
  // orders without a day drop out. For 约过 the cancelled ones count too and are marked in the list.
  const found = all.filter(order => (!isCancelled || order.state === 'cancelled') && (!meant || order.shopId === meant.shop.id) && (!period || isOn(order, period)))
  const did = isCancelled ? '取消过' : '约过'
  return { text: found.length ? `${found.length}次：${found.slice(0, FEW).map(order => `${whenText(order)}${shopCalled(store, order.shopId)}${!isCancelled && order.state === 'cancelled' ? '（取消了）' : ''}`).join('、')}。` : `${period?.name ?? ''}没有${did}。`, suggestions: [myOrders] }
}

/**
 * Counting is tried first, then the past, then what waits. A statement that a day is free takes
 * the place of the `standing` advice.
 */
export const tellOrders = (asker: Own, asked: Asked): Answer => tellCounted(asker, asked)
  ?? (isPast(asked.said) ? tellPast(asker, asked) : tellWaiting(asker, asked, tellFree(asker, asked.said) || (asked.rather(standing)?.text ?? ''), daysAhead(asked.said)))

/**
 * No days are handed on, so a day in the question narrows nothing: "改到周日" still looks among all
 * that wait. The last argument also switches off the narrowing to what is due now.
 */
export const changeOrder = (asker: Own, asked: Asked): Answer =>
  tellCounted(asker, asked) ?? tellWaiting(asker, asked, asked.rather(changing)?.text ?? 'App里还不能自己取消，打电话和店家说一声就行；没付过钱，不会扣钱。', undefined, true)

export const REMARK = '还没下单的，提交预约时写在“备注”里，忌口、口味、放哪里、几点送都行，店家会看到。'

const ORDERED = /刚|已经|那单|单子|订的|订单|改|漏|写错|忘|送来|送到|让他|骑手/

/** "不要香菜": what they want along with it goes into the remark, or to the shop. */
export function tellRemark(asker: Own, { said: { about } }: Asked): Answer {
  // Only words that point to an order already made bring one up, and it is the first of `booked`,
  // so one to come goes before one whose day has passed.
  const [next] = ORDERED.test(about) ? booked(asker) : []
  const never = /记住|每次|以后|默认|记一下|记得/.test(about) ? '我记不住你的口味，每次下单都要写一遍。' : ''
  return {
    text: `${never}${REMARK}已经下了单的，改不了备注，我也不能替你转告：马上打电话告诉店家。${next ? `你等着的是：${orderWords(asker.store, next)}。` : ''}`,
    suggestions: [...next ? callShops([asker.store.find(shops, next.shopId)]) : [], myOrders],
  }
}
