/** By which way the money came: the payment, the place, a member card. */
import { and, eq, isNotNull, ne, sql } from 'drizzle-orm'
import { shareOf } from '../../../loyalty/customers/standing'
import { shopMembers } from '../../../loyalty/members/tables'
import { orders } from '../../../sales/orders/tables'
import { payments, received } from '../../../sales/payments/tables'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records } from '../ability'
import { type Asked, daysMeant, isAhead, isMeant, notYet, whenText } from '../question'
import { tellBeside } from '../records/beside'
import { cardMovesOn } from '../records/cards'
import { bill } from '../records/payments'
import { tellPart } from './part'
import { paidBy, paidOn } from './receipts'

/**
 * The keys are the methods as payments hold them, and `Channel` is drawn from them. The words
 * serve twice, to tell a sum and to find in the question which way is meant, so a new method needs
 * a word here that people really say.
 */
const names = { wechat: '微信', alipay: '支付宝', cash: '现金', transfer: '转账', gift: '赠送' }
type Channel = keyof typeof names

/**
 * Each of these words stands in `PLACES` too, and must: `tellChannels` goes to `tellPlaces` by
 * `PLACES` alone, and this narrower test is made only there.
 */
const IN_APP = /[线网]上|小程序|手机|下单/
/** What is brought is known of what was ordered: nobody says at the counter where they eat. */
const PLACES = /外卖|外带|打包|堂食|送货|外送|配送|到店|店里|[线网]上|小程序|手机|下单/

/**
 * The first test that fits gives the answer, so their order matters: place, limit, hour, members
 * and cards are tried before the sums by method, which take whatever is left.
 */
function tellChannels(asked: Asked): string {
  const { said: { about, wants, hours, limit } } = asked
  const days = daysMeant(asked, '近30天')
  if (isAhead(days)) return notYet(days)
  if (PLACES.test(about)) return tellPlaces(days, asked)
  if (limit && !limit.isTimes) return bill.biggest.answer(asked)
  // "晚上九点以后收的钱占多少" asks of the time, and of no way to pay.
  if (hours && wants.share && !/微信|支付宝|现金|卡|方式|会员/.test(about)) return tellPart(asked)
  // "会员卡" is kept out here, since it asks of the card and belongs to the card tests below.
  // "会员付了多少" stays.
  if (/会员(?!卡)|散客/.test(about)) return tellMembers(days, asked)
  // Must come before the next test: "没用会员卡" holds "会员卡" as well, and would be answered with what
  // cards paid, the opposite of what was asked.
  if (/没有?(?:用|刷)[^，,]{0,4}卡/.test(about)) { const { takings, sales } = paidOn(asked.but({ without: '卡' }), days); return `${whenText(asked, days)}没用会员卡付的有${sales}笔，${money(takings)}。` }
  if (/卡里|储值|会员卡|[刷用].{0,3}卡|余额|以前存/.test(about)) return tellCardUses(days, asked)
  // The greatest comes first, and the "收得多" further down relies on that when it names `sums[0]`.
  const sums = paidBy<Channel>(asked, days, 'method').sort((a, b) => b.takings - a.takings)
  const elsewhere = /团购|美团|抖音|饿了么/.test(about) ? '团购和外卖平台的钱不经过App，这里没有。' : ''
  const when = whenText(asked, days)
  if (!sums.length) return `${elsewhere}${when}还没有收款。`
  const tell = ({ part, takings, sales }: typeof sums[number]) => `${names[part]}${money(takings)}（${sales}笔）`
  const named = sums.filter(({ part }) => about.includes(names[part]))
  // Put in the order in which the question names them: "支付宝和微信哪个多" gives alipay, then wechat.
  const both = (['wechat', 'alipay'] as const).filter(one => about.includes(names[one])).sort((a, b) => about.indexOf(names[a]) - about.indexOf(names[b]))
  if (both.length === 2 && (wants.comparison || wants.difference || /哪/.test(about))) {
    const isSales = /笔|单/.test(about)
    // A way that brought nothing has no entry in `sums` and counts as 0, so the two can still be
    // set beside each other.
    const of = (one: Channel) => sums.find(({ part }) => part === one)?.[isSales ? 'sales' : 'takings'] ?? 0
    return `${when}${tellBeside(asked, both.map(one => ({ name: names[one], value: of(one) })), value => isSales ? `${value}笔` : money(value))}`
  }
  // Only these two can be said to be missing. Cash taken at the counter isn't recorded, so its
  // absence proves nothing, and `cash` below says so.
  const missing = (['wechat', 'alipay'] as const).find(one => about.includes(names[one]) && !named.some(({ part }) => part === one))
  if (missing && !named.length) return `${when}没有用${names[missing]}付的。`
  const isCash = /现金|现钱/.test(about)
  // The share is of all takings of the same days, not of the ways named. "哪" and comparisons go on
  // to the full list, since one way alone wouldn't answer them.
  if (named.length === 1 && !isCash && !/哪/.test(about) && !wants.comparison) return `${when}${tell(named[0])}，占${shareOf(named[0].takings, paidOn(asked, days).takings)}%。`
  const cash = sums.some(({ part }) => part === 'cash') ? '' : '柜台上直接收的现金App里不记。'
  // "多少" asks for an amount and "几多" likewise, so neither counts as asking which is more. With a
  // single way there is nothing to rank.
  const most = /哪|(?<!几)多(?!少)/.test(about) && sums.length > 1 ? `${names[sums[0].part]}收得多：` : ''
  return `${elsewhere}${isCash ? cash : ''}${when}${most}${sums.map(tell).join('，')}。${isCash ? '' : cash}`
}

export function tellPlaces(days: Days, asked: Asked): string {
  const { store, shop, said: { about } } = asked
  // The query narrows by shop, state and days. `isMeant` then drops the orders whose time of
  // creation the question doesn't mean.
  const all = store.all(orders, [{ shopId: shop.id }, ne(orders.state, 'cancelled'), during(orders.createdAt, days)]).filter(({ createdAt }) => isMeant(asked, createdAt))
  // The address decides: an order with one is brought, and one with null or an empty address is
  // fetched.
  const [brought, fetched] = [true, false].map(isBrought => all.filter(({ address }) => Boolean(address) === isBrought))
  // What is left to pay: the total less the discount, where a missing discount counts as 0.
  const sumOf = (some: typeof all) => money(some.reduce((sum, { total, discount }) => sum + total - (discount ?? 0), 0))
  const when = whenText(asked, days)
  const { sales } = paidOn(asked, days)
  // Orders are counted by when they were made, paid or not, and sales by payments. 12 orders
  // beside 10 payments would come to 120%, so the share stops at 100.
  if (IN_APP.test(about)) return `${when}在App里先下单的有${all.length}单，占全部${sales}笔收款的${Math.min(100, shareOf(all.length, sales))}%。`
  return `${when}在App里下单的，送上门${brought.length}单${sumOf(brought)}，到店${fetched.length}单${sumOf(fetched)}。在柜台直接付的不分堂食和外卖，别的外卖平台的单子也不在里面。`
}

/** What members brought, beside all others. */
function tellMembers(days: Days, asked: Asked): string {
  const { store, shop } = asked
  // Asks whether the payer is a member now, not whether they were one on the day they paid: who
  // has left counts among the others. A payment without a member matches no row and goes there
  // too. `exists` also keeps a payment single where a join could repeat it for several matching
  // rows.
  const own = sql`exists (select 1 from ${shopMembers} where ${shopMembers.shopId} = ${payments.shopId} and ${shopMembers.memberId} = ${payments.memberId} and ${shopMembers.leftAt} is null)`
  const all = store.db.select({ isMember: sql<number>`${own}`, at: payments.paidAt, sum: sql<number>`${received}` }).from(payments)
    .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), isNotNull(payments.paidAt), during(payments.paidAt, days))).all().filter(({ at }) => isMeant(asked, at!))
  // `exists` comes back from the database as 1 or 0 and not as a boolean, so the two halves are
  // told apart by number.
  const [members, others] = [1, 0].map(is => all.filter(({ isMember }) => isMember === is))
  const tell = (some: typeof all) => `${money(some.reduce((all, { sum }) => all + sum, 0))}（${some.length}笔）`
  return `${whenText(asked, days)}会员付了${tell(members)}，其他客人${tell(others)}。付现金的不在里面。`
}

function tellCardUses(days: Days, asked: Asked): string {
  // Only uses count. Other moves of a card, such as putting money on it, would swell what was paid
  // with it.
  const used = cardMovesOn(asked, days).filter(({ kind }) => kind === 'use')
  return `${whenText(asked, days)}用会员卡付的有${used.length}次，共${money(used.reduce((sum, { worth }) => sum + worth, 0))}。这些钱在卖卡和充值时已经算过收款，不再算一遍。`
}

export const channels = { channels: { answer: tellChannels } } satisfies Records
