/** Who comes and buys: the best customers, and how many there were. */
import { and, desc, eq, gt, gte, isNotNull, lte, sql } from 'drizzle-orm'
import { clockOf, dayOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { shopMembers } from '../../loyalty/members/tables'
import { shopFigures } from '../../sales/figures'
import { visits } from '../../sales/purchases/tables'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { type Period, periodsIn } from '../../tools/hearing/period'
import { type Abilities, type Asked, money, within } from './ability'
import { nameOf } from './named'
import { compare } from './takings/compare'
import { daily } from './takings/daily'
import { tellPart } from './takings/hours'
import { countNamed, isThere, limitIn, wantsNames } from './wanted'

/**
 * Ranks and counts a shop's members by purchases or money spent, and tells how many visits a
 * period had. Without a period the ranking reads the running totals on the membership; with one it
 * sums the visit rows of those days, and both give the same Buyer shape, so the wording after them
 * is shared. Spending stays in hundredths of a yuan until it is worded. Questions pass through a
 * chain of pattern tests where the first match answers, so the order of the tests decides what a
 * mixed question gets.
 */
interface Buyer { name: string; times: number; spent: number }
const MOST = 3
const LIST = 10

/**
 * Members who have left or never spent anything are not ranked. bestIn makes no check on leaving,
 * so the two can name different people.
 */
const bestEver = ({ store, shop: { id: shopId } }: Asked, often: boolean, most: number): Buyer[] =>
  store.all(shopMembers, [{ shopId, leftAt: null }, gt(shopMembers.spent, 0)], { order: often ? '-purchases' : '-spent', limit: most })
    .map(member => ({ name: nameOf(store, member), times: member.purchases, spent: member.spent }))

/** Of those whom the shop knows. */
const came = ({ shop }: Asked, { from, to }: Period) => and(eq(visits.shopId, shop.id), isNotNull(visits.memberId), gte(visits.day, from), lte(visits.day, to), gt(visits.purchases, 0))

const bestIn = (asked: Asked, period: Period, often: boolean, most: number): Buyer[] => {
  // The same two expressions serve the selection and the ordering, so the ranking follows the very
  // sums that are returned.
  const [times, spent] = [sql<number>`sum(${visits.purchases})`, sql<number>`sum(${visits.spent})`]
  // The ! on memberId holds because came lets only rows with a member through; dropping that
  // condition would also gather unknown customers into one buyer.
  return asked.store.db.select({ memberId: visits.memberId, times, spent }).from(visits).where(came(asked, period)).groupBy(visits.memberId).orderBy(desc(often ? times : spent)).limit(most).all()
    .map(({ memberId, times, spent }) => ({ name: nameOf(asked.store, { memberId: memberId! }), times, spent }))
}

/**
 * The count in tellBeyond is the length of the fetched list, so this limit has to stay above the
 * number of buyers a shop can have.
 */
const ALL = 10_000

/** "消费超过一千的有几个人", "谁一个月来十次以上". */
function tellBeyond(asked: Asked, period?: Period): string | undefined {
  const { question } = asked
  const times = new RegExp(`(${NUMBER})[次回趟]`).exec(question)?.[1]
  // A number followed by 次, 回 or 趟 is a count of purchases and goes first; only without one is a
  // sum of money looked for.
  const limit = times ? numberOf(times) : limitIn(question)?.number
  // Undefined hands the question back to tellBest for a plain ranking. One purchase, or a sum
  // under 10 yuan, is too low to count as a threshold.
  if (!limit || limit < 2 || !times && limit < 10) return undefined
  // The limit itself is included, and money is scaled to the stored unit: 一千 becomes 100000, so a
  // buyer with exactly 1000 yuan counts.
  const found = (period ? bestIn(asked, period, Boolean(times), ALL) : bestEver(asked, Boolean(times), ALL)).filter(buyer => times ? buyer.times >= limit : buyer.spent >= limit * 100)
  return `${period?.name ?? ''}${times ? `买过${limit}次以上` : `一共消费满${limit}元`}的会员有${found.length}位${found.length && wantsNames(question) ? `：${found.slice(0, LIST).map(({ name }) => name).join('、')}${found.length > LIST ? '等' : ''}` : ''}。`
}

function tellBest(asked: Asked): string {
  const { question } = asked
  const [period] = periodsIn(question)
  const beyond = tellBeyond(asked, period)
  if (beyond) return beyond
  // A word about money or buying outweighs one about coming: “谁来得最多” ranks by purchases, “谁来买得最多”
  // by money spent.
  const often = /勤|常|次数|[来跑到]|光顾|活跃|铁/.test(question) && !/花|消费|钱|买/.test(question)
  const best = period ? bestIn(asked, period, often, countNamed(question, MOST)) : bestEver(asked, often, countNamed(question, MOST))
  const tell = ({ name, times, spent }: Buyer) => `${name}（${times}次，${money(spent)}）`
  if (!best.length) return `${period?.name ?? ''}还没有会员消费过。`
  const [first, ...others] = best
  return `${period?.name ?? ''}${often ? '来得最多' : '消费最多'}的是${tell(first)}${others.length ? `，后面是${others.map(tell).join('、')}` : ''}。`
}

/** Who was there last, or all who came. */
function tellWho(asked: Asked, period: Period): string {
  const { store, question } = asked
  // Rows without a time are left out, since both the latest and the earliest visitor are found by
  // ordering on gotAt.
  const [last] = store.all(visits, [came(asked, period)!, isNotNull(visits.gotAt)], { order: '-gotAt', limit: 1 })
  if (!last) return `${period.name}还没有会员来过。`
  if (/最近一个|刚才|刚刚|最后/.test(question)) return `最近来的是${nameOf(store, { memberId: last.memberId! })}，${dayOf(last.gotAt) === dayOf() ? '今天' : dayOf(last.gotAt)}${clockOf(last.gotAt)}。`
  const [first] = /第一个|最早/.test(question) ? store.all(visits, [came(asked, period)!, isNotNull(visits.gotAt)], { order: 'gotAt', limit: 1 }) : []
  if (first) return `${period.name}第一个来的会员是${nameOf(store, { memberId: first.memberId! })}，${clockOf(first.gotAt)}。`
  const all = bestIn(asked, period, true, LIST)
  return `${period.name}来过的会员，来得多的在前：${all.map(({ name, times }) => `${name}${times}次`).join('、')}${all.length === LIST ? '等' : ''}。`
}

const tellVisits = within('近30天', (period, asked) => {
  const { store, shop, question } = asked
  const { name, from, to } = period
  // Has to come before the counts below, or a question about who came would get only a number.
  if (wantsNames(question)) return tellWho(asked, period)
  if (/最[多少].{0,3}天|哪一?天/.test(question)) return daily.daily.answer(asked)
  if (/多了还是少了|变[多少]/.test(question)) return compare(asked)
  // "昨天下午有几个人来": only payments know the hour.
  const part = from === to ? tellPart(asked) : undefined
  if (part) return `${part}付现金的客人不在里面。`
  const { visits: comings, repeatVisits, days } = shopFigures(store, shop.id, from, to)
  // Leaves before the share and the daily average are worked out, so neither has to deal with zero
  // visits.
  if (!comings) return `${name}还没有人到店消费。`
  // Over several days one customer can come repeatedly, so the figure is worded as visits, not
  // heads.
  const unit = days.length > 1 ? '人次' : '位'
  if (/老|回头|复购|回购|熟|再来|第[一二]次|头一?[回次]|新/.test(question)) return `${name}到店的${comings}${unit}里，老客${repeatVisits}${unit}，占${shareOf(repeatVisits, comings)}%；第一次来的${comings - repeatVisits}${unit}。付现金的客人不在里面。`
  // Whoever came twice is one customer.
  const { people } = store.db.select({ people: sql<number>`count(distinct ${visits.memberId})` }).from(visits).where(came(asked, period)).get()!
  // The average keeps one decimal: 50 visits over 30 days are 1.67, times ten and rounded 17, so
  // 1.7 a day.
  return `${isThere(question, comings)}${name}来了${people}位客人${days.length > 1 ? `，一共${comings}人次，平均每天${Math.round(comings / days.length * 10) / 10}人` : ''}。付现金的客人不在里面。`
})

export const buyers = {
  best: {
    answer: tellBest,
  },
  visits: {
    answer: tellVisits,
  },
} satisfies Abilities
