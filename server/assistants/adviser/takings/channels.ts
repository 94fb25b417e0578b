/** By which way the money came: the payment, the place, a member card. */
import { and, desc, eq, isNotNull, ne, sql } from 'drizzle-orm'
import { cardMoves } from '../../../loyalty/cards/tables'
import { shareOf } from '../../../loyalty/customers/standing'
import { shopMembers } from '../../../loyalty/members/tables'
import { shopFigures } from '../../../sales/figures'
import { orders } from '../../../sales/orders/tables'
import { payments, received } from '../../../sales/payments/tables'
import type { Period } from '../../../tools/hearing/period'
import { type Abilities, type Asked, during, money, within } from '../ability'
import { paidIn } from './measures'

const names = { wechat: '微信', alipay: '支付宝', cash: '现金' }

const tellChannels = within('近30天', (period, asked) => {
  const { store, question } = asked
  if (/外卖|外带|打包|堂食|送货|外送|配送|到店|店里|[线网]上|小程序|手机|下单/.test(question)) return tellPlaces(period, asked)
  if (/会员(?!卡)|散客/.test(question)) return tellMembers(period, asked)
  if (/卡里|储值|会员卡|[刷用].{0,3}卡|余额|以前存/.test(question)) return tellCardUses(period, asked)
  const sums = store.db.select({ channel: payments.channel, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments).where(paidIn(asked, period)).groupBy(payments.channel).orderBy(desc(sql`2`)).all()
  const elsewhere = /团购|美团|抖音|饿了么/.test(question) ? '团购和外卖平台的钱不经过App，这里没有。' : ''
  if (!sums.length) return `${elsewhere}${period.name}还没有收款。`
  const tell = ({ channel, sum, count }: typeof sums[number]) => `${names[channel]}${money(sum)}（${count}笔）`
  const named = sums.filter(({ channel }) => question.includes(names[channel]))
  const [missing] = Object.values(names).filter(one => one !== '现金' && question.includes(one) && !named.some(({ channel }) => names[channel] === one))
  if (missing && !named.length) return `${period.name}没有用${missing}付的。`
  const cash = sums.some(({ channel }) => channel === 'cash') ? '' : '柜台上直接收的现金App里不记。'
  if (named.length === 1 && !/现金|哪|比/.test(question)) return `${period.name}${tell(named[0])}，占${shareOf(named[0].sum, sums.reduce((all, { sum }) => all + sum, 0))}%。`
  return `${elsewhere}${/现金|现钱/.test(question) ? cash : ''}${period.name}${/哪|(?<!几)多(?!少)/.test(question) && sums.length > 1 ? `${names[sums[0].channel]}收得多：` : ''}${sums.map(tell).join('，')}。${/现金|现钱/.test(question) ? '' : cash}`
})

/** What is brought is known of what was ordered: nobody says at the counter where he eats. */
export function tellPlaces({ name, from, to }: Period, { store, shop, question }: Asked): string {
  const all = store.db.select({ isBrought: sql<number>`${isNotNull(orders.address)} and ${orders.address} <> ''`, count: sql<number>`count(*)`, sum: sql<number>`sum(${orders.total} - coalesce(${orders.discount}, 0))` }).from(orders)
    .where(and(eq(orders.shopId, shop.id), ne(orders.state, 'cancelled'), during(orders.createdAt, { from, to }))).groupBy(sql`1`).all()
  const [brought, fetched] = [1, 0].map(is => all.find(({ isBrought }) => isBrought === is) ?? { count: 0, sum: 0 })
  const { sales } = shopFigures(store, shop.id, from, to, { byDay: false })
  const ordered = brought.count + fetched.count
  if (/[线网]上|小程序|手机|下单/.test(question)) return `${name}在App里先下单的有${ordered}单，占全部${sales}笔收款的${Math.min(100, shareOf(ordered, sales))}%。`
  return `${name}在App里下单的，送上门${brought.count}单${money(brought.sum)}，到店${fetched.count}单${money(fetched.sum)}。在柜台直接付的不分堂食和外卖，别的外卖平台的单子也不在里面。`
}

/** What members brought, beside all others. */
function tellMembers(period: Period, asked: Asked): string {
  const own = sql`exists (select 1 from ${shopMembers} where ${shopMembers.shopId} = ${payments.shopId} and ${shopMembers.memberId} = ${payments.memberId} and ${shopMembers.leftAt} is null)`
  const sums = asked.store.db.select({ isMember: sql<number>`${own}`, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments).where(paidIn(asked, period)).groupBy(sql`1`).all()
  const [members, others] = [1, 0].map(is => sums.find(({ isMember }) => isMember === is) ?? { sum: 0, count: 0 })
  return `${period.name}会员付了${money(members.sum)}（${members.count}笔），其他客人${money(others.sum)}（${others.count}笔）。付现金的不在里面。`
}

function tellCardUses({ name, from, to }: Period, { store, shop }: Asked): string {
  const { count, worth } = store.db.select({ count: sql<number>`count(*)`, worth: sql<number>`coalesce(sum(${cardMoves.worth}), 0)` }).from(cardMoves)
    .where(and(eq(cardMoves.shopId, shop.id), eq(cardMoves.kind, 'use'), during(cardMoves.at, { from, to }))).get()!
  return `${name}用会员卡付的有${count}次，共${money(worth)}。这些钱在卖卡和充值时已经算过收款，不再算一遍。`
}

export const channels = {
  channels: {
    answer: tellChannels,
  },
} satisfies Abilities
