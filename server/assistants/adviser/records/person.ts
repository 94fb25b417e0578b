/** One member, whom the question names: what it asks of them, or all that the shop knows. */
import { sql } from 'drizzle-orm'
import type { Store } from '../../../core/store'
import { DAY, dayOf } from '../../../core/town-time'
import { cards } from '../../../loyalty/cards/tables'
import { usualHour } from '../../../loyalty/customers/habits'
import type { ShopMember } from '../../../loyalty/members/tables'
import { claims, coupons } from '../../../promotion/coupons/tables'
import { linesText, waitingText } from '../../../sales/orders/in-words'
import { type Order, orders } from '../../../sales/orders/tables'
import { type Bought, boughtBy } from '../../../sales/purchases/list'
import { dueOf } from '../../../sales/purchases/pairs'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, isMeant, whenText as spanText } from '../question'
import { dayText } from '../takings/days'
import { spentBy } from './comings'

/**
 * Answers questions about one person whom the question names. For a known member it tries debts
 * first, then bookings, then a table that pairs word patterns with small functions, each giving
 * one clause. The clauses of all matching patterns are joined behind the name, and a usual set
 * stands in when none matches. Without a member, open bookings and customers who never joined are
 * searched before it says that nobody was found. Members who share a name are told side by side.
 */
const FEW = 5

/** By the calendar: last night is yesterday. */
function agoText(time: string): string {
  const day = dayOf(time)
  // Both sides are bare days, so the difference is in whole days: a visit at 23:50 asked about at
  // 00:10 gives 1, which is 昨天.
  const days = Math.round((Date.parse(dayOf()) - Date.parse(day)) / DAY)
  // Anything outside 0 to 2 finds no word in the list and falls back to the date with its count,
  // as in 14天前.
  return ['今天', '昨天', '前天'][days] ?? `${dayText(day)}（${days}天前）`
}

/**
 * A clause without a name or full stop, since tellPerson puts the name before it and joins several
 * with commas.
 */
type Fact = (member: ShopMember, asked: Asked) => string

const tellUsual: Fact = ({ memberId }, asked) => {
  const { store, shop, said: { days: [span] } } = asked
  if (span) {
    // The days are compared in code through dayOf, both ends included, and isMeant then narrows by
    // what else the question says of time.
    const then = store.db.all<Pick<Bought, 'title' | 'at'>>(sql`select title, at from (${boughtBy(memberId, shop.id)})`).filter(({ at }) => dayOf(at) >= span.from && dayOf(at) <= span.to && isMeant(asked, at))
    return `${spanText(asked, span)}${then.length ? `买了${[...new Set(then.map(({ title }) => title))].join('、')}` : '没买过东西'}`
  }
  // The title 到店消费 names no goods and would hide what the member likes, so it is left out before
  // counting. Between equally frequent titles the query does not settle which one comes first.
  const [usual] = store.db.all<Pick<Bought, 'title'>>(sql`select title from (${boughtBy(memberId, shop.id)}) where type = 'consume' and title <> '到店消费' group by title order by count(*) desc limit 1`)
  return usual ? `买得最多的是${usual.title}` : '买过什么没有记录'
}

const tellCards: Fact = ({ memberId }, { store, shop }) => {
  // Keyed by the kind of card: the first holds money, the second a number of uses, and the third
  // has nothing left to tell. A new kind needs an entry here, or the call below fails.
  const left = { 1: ({ balance }: { balance: number }) => `余额${money(balance)}`, 2: ({ usesLeft }: { usesLeft: number }) => `剩${usesLeft}次`, 3: () => '' }
  const held = store.all(cards, { shopId: shop.id, memberId, disabled: false }).map(card => `${card.name}${left[card.kind](card)}${card.expiresAt ? `（${dayOf(card.expiresAt)}到期）` : ''}`)
  return held.length ? `有会员卡：${held.join('、')}` : '没有会员卡'
}

const tellLast: Fact = ({ lastPurchaseAt }) => lastPurchaseAt ? `上次来是${agoText(lastPurchaseAt)}` : '入会后还没有消费过'

const tellSpent: Fact = (member, asked) => {
  const { days, hours, weekdays } = asked.said
  // With no time in the question the totals kept on the member are enough. Any day, hour or
  // weekday means adding up the purchases afresh.
  if (!days.length && !hours && !weekdays) return `来消费过${member.purchases}次，一共${money(member.spent)}`
  // "比上个月多吗" sets two spans beside each other.
  const spans = days.length > 1 ? days : [daysMeant(asked, '开店以来')]
  // When only hours or weekdays are given, the span is everything since opening. Two named spans
  // give two clauses to compare.
  return spans.map(span => ({ name: spanText(asked, span), ...spentBy(asked, member, span) })).map(({ name, purchases, spent }) => `${name}消费了${purchases}次，一共${money(spent)}`).join('，')
}

/**
 * Callers must pass at least one order, and only orders with a memberId: the name is looked up
 * without a check, and an empty list would leave a lone full stop.
 */
const tellBooked = (store: Store, booked: Order[]) =>
  `${booked.map(order => `${nameOf(store, { memberId: order.memberId! })}订了${waitingText(store, order).replaceAll('\n', '，')}，电话${order.phone ?? '没留'}`).join('；')}。`

/**
 * Without a day ahead any order passes. With one, an order that has no day cannot be on it.
 */
const isOn = ({ day }: Order, ahead?: Days) => !ahead || Boolean(day && day >= ahead.from && day <= ahead.to)

/** Who buys without having joined is known by what they pay and order. */
function tellCustomer(asked: Asked): string | undefined {
  const { store, shop: { id: shopId }, said: { about, days }, customer } = asked
  const ahead = days.find(isAhead)
  // No member was recognised, so the search runs the other way: the name behind each open booking
  // is looked for in the question's own text.
  const booked = ahead || /订|单|约/.test(about) ? store.all(orders, { shopId, state: 'booked' }).filter(order => isOn(order, ahead) && order.memberId && about.includes(nameOf(store, { memberId: order.memberId }))) : []
  if (booked.length) return tellBooked(store, booked)
  // The undefined result lets tellPerson give its own answer that nobody was found.
  if (!customer) return undefined
  if (ahead) return `${customer.name}${ahead.name}没有预订。`
  const span = daysMeant(asked, '开店以来')
  const { purchases, spent, last } = spentBy(asked, { memberId: customer.id }, span)
  // The span since opening goes without saying, so only a narrower one is put into words.
  const when = span.name === '开店以来' ? '' : spanText(asked, span)
  return `${customer.name}没有加入本店会员，${when}来消费过${purchases}次，一共${money(spent)}${last ? `，上次来是${agoText(last)}` : ''}。`
}

const tellHour: Fact = ({ memberId }, { store, shop }) => {
  const hour = usualHour(store, shop.id, memberId)
  // Compared with undefined, because hour 0 is a valid answer and falsy.
  return hour === undefined ? '什么时候来还看不出来' : `多半${hour}点左右来`
}

const tellCoupons: Fact = ({ memberId }, asked) => {
  const span = daysMeant(asked, '开店以来')
  // A red packet is money, not a coupon.
  const own = asked.store.all(coupons, { shopId: asked.shop.id }).filter(({ kind }) => kind !== 5).map(({ id }) => id)
  // Claims are tied to the shop through the ids of its coupons, so those used in another shop do
  // not count.
  const used = asked.store.count(claims, [{ memberId, couponId: own }, during(claims.usedAt, span)])
  return `${span.name === '开店以来' ? '一共' : spanText(asked, span)}用了${used}张券`
}

/** Who shared no number with the shop may have left one with what they ordered, until that is over. */
const tellPhone: Fact = ({ phone, memberId }, { store, shop }) => {
  if (phone) return `电话是${phone}`
  const order = store.first(orders, { shopId: shop.id, memberId, state: 'booked' }, '-id')
  // Covers both a member without an open booking and a booking that carries no phone.
  return order?.phone ? `没有把手机号授权给本店，现在的预订里留的是${order.phone}` : '没有把手机号授权给本店'
}

/** What may be asked of them. */
const facts: [said: RegExp, fact: Fact][] = [
  [/电话|手机|号码|联系/, tellPhone],
  [/券/, tellCoupons],
  [/生日/, ({ birthday }) => birthday ? `生日是${dayText(birthday.slice(0, 10))}` : '没有登记生日'],
  [/入会|加入|注册/, ({ joinedAt }) => `${dayOf(joinedAt)}入会`],
  [/卡|余额|[还剩].{0,4}[次钱]|充/, tellCards],
  [/喜欢|爱[吃喝点]|口味|[买吃喝点][过了]?(?:什么|啥)|平时.*买/, tellUsual],
  [/几点|(?:一般|平时|通常).{0,3}(?:什么时候|啥时候|几时)/, tellHour],
  [/上次|最近|多久|几时|什么时候来|哪天来|·来|[来露].{0,3}没|没.{0,2}[来露]/, tellLast],
  [/几次|多少次|几回|来过|几趟|多少趟|花|消费|来得|熟客|老客/, tellSpent],
]

function tellPerson(asked: Asked): string {
  const { store, shop, said: { about, days }, member: named } = asked
  // From here on a member is certain; all others are dealt with by tellCustomer or told as not
  // found.
  if (!named) return tellCustomer(asked) ?? '本店会员里没有找到这个名字。可能他没入会，或者昵称不一样；“会员列表”里能按消费和最近来的时间排着找。'
  const { row: member, called, others } = named
  const name = nameOf(store, member)
  if (/欠|赊|挂账/.test(about)) return `${name}欠不欠钱，App里不记；他一共付过${money(member.spent)}。`
  const ahead = days.find(isAhead)
  if (ahead || /订|单|约|取|拿|核销|外卖|送|备注/.test(about)) {
    const isBrought = /外卖|送/.test(about)
    // Matched by the name as spoken and not by id, so the bookings of everybody whose name
    // contains it are told, each with its own name: 小满 also finds 会做饭的小满.
    const booked = store.all(orders, { shopId: shop.id, state: 'booked' }).filter(order =>
      order.memberId && nameOf(store, { memberId: order.memberId }).includes(called) && (!isBrought || order.address) && isOn(order, ahead))
    if (booked.length) return `${/核销|送了|取了|拿了/.test(about) ? '还没核销：' : ''}${tellBooked(store, booked)}`
    // The last finished order is of use only when no coming day is asked for, and unlike the
    // bookings above it is looked up by this member's id alone.
    const done = ahead ? undefined : store.first(orders, { shopId: shop.id, memberId: member.memberId, state: 'done' }, '-id')
    if (done?.doneAt && /单|核销|外卖|送|取|拿/.test(about)) return `${name}最近的一单${agoText(done.doneAt)}核销了：${linesText(done).replaceAll('\n', '、') || '预约'}，${money(dueOf(done))}。`
    // Words such as 取 or 单 that found no order fall through to the facts below, while a question
    // about booking ends here.
    if (ahead || /订|约/.test(about)) return `${name}${ahead?.name ?? '现在'}没有预订。`
  }
  // The name is taken out first, as it may hold a word of the patterns: asked for the phone of 小花,
  // the 花 would bring in the spending as well.
  const asks = about.replace(called, '')
  const wanted = facts.filter(([said]) => said.test(asks)).map(([, fact]) => fact)
  const tell = (one: ShopMember, usual: Fact[]) => (wanted.length ? wanted : usual).map(fact => fact(one, asked)).join('，')
  if (!others.length) return `${name}${tell(member, [tellSpent, tellLast, tellUsual, tellCards])}。`
  // Whose money it is must be sure: all of one name are told, each with the end of their phone's number.
  const told = [member, ...others].slice(0, FEW).map(one => `${nameOf(store, one)}${one.phone ? `（尾号${one.phone.slice(-4)}）` : ''}${tell(one, [tellSpent, tellLast])}`)
  // The count covers all of that name though the list stops at five: with seven others it says 8位
  // and tells five.
  return `叫“${called}”的有${others.length + 1}位：${told.join('；')}。`
}

export const person = { person: { answer: tellPerson } } satisfies Records
