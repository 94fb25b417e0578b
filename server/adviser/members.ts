/** The shop's members: how many, who they are, who comes and who doesn't any more. */
import { and, desc, eq, gt, gte, isNotNull, lte, sql } from 'drizzle-orm'
import { daysUntil } from '../autopilot/calendar'
import { cards } from '../cards/tables'
import { usualRhythm } from '../customers/record'
import { daysSince, lastSeen, shareOf, stagesOf } from '../customers/standing'
import { shopFigures } from '../figures'
import { NUMBER, numberOf } from '../hearing/numbers'
import { type Period, periodsIn } from '../hearing/period'
import { membersOf, SLEEPS_AFTER } from '../members/membership'
import { type ShopMember, shopMembers } from '../members/tables'
import { whenText } from '../orders/in-words'
import { orders } from '../orders/tables'
import { type Bought, boughtBy } from '../purchases/list'
import { visits } from '../purchases/tables'
import { DAY, dayAfter, dayOf } from '../town-time'
import { type Abilities, type Asked, inFigures, money, sentences, within } from './ability'
import { memberNamed, nameOf } from './named'

/**
 * Caps the names told by tellAsleep and fading. tellAsleep takes its counts before the cut, so
 * twelve sleepers who have bought are told as 12 with five names and 等.
 */
const FEW = 5

/** Who has never bought anything is told apart: he can't have stayed away. */
function tellAsleep({ store, shop: { id: shopId }, question }: Asked): string {
  // "半个月没露面" says how long itself.
  const [span] = periodsIn(question).filter(({ name }) => name.startsWith('近'))
  // Both ends of a span are days that count, hence the 1: from the 1st to the 15th is 14 days
  // apart but makes 15. With no 近 span in the question the limit is SLEEPS_AFTER, divided by DAY
  // because it is kept in milliseconds.
  const days = span ? Math.round((Date.parse(span.to) - Date.parse(span.from)) / DAY) + 1 : SLEEPS_AFTER / DAY
  // Biggest spenders first. The filters below keep this order, so the few who get named are those
  // who spent most.
  const all = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent' })
  const [bought, gone] = [all.filter(({ purchases }) => purchases), all.filter(member => daysSince(lastSeen(member)) >= days)]
  // Together the two make up gone, whose length is the number told. Only left gives names; never
  // gives a bare count.
  const [left, never] = [gone.filter(({ purchases }) => purchases), gone.filter(({ purchases }) => !purchases)]
  const tell = (list: ShopMember[]) => list.slice(0, FEW).map(member => `${nameOf(store, member)}（${daysSince(lastSeen(member))}天没来）`).join('、')
  const told = `有${gone.length}位会员超过${days}天没来${left.length ? `：${tell(left)}${left.length > FEW ? '等' : ''}` : ''}${never.length ? `，${left.length ? `另外${never.length}位` : '都'}入会后一直没消费过` : ''}。`
  // When nobody who has bought is over the limit, the longest absent of them are named instead,
  // oldest lastSeen first. MOST stands further down the module, which works because it is read
  // only when a question is answered, after the module has loaded.
  const more = !left.length && bought.length ? `来过的客人里，隔得最久的是${tell(bought.toSorted((a, b) => lastSeen(a) < lastSeen(b) ? -1 : 1).slice(0, MOST))}。` : ''
  return told + more + (/怎么|如何|办法|法子|方案|咋|办$/.test(question) ? RECALL : '要不要请他们回来？问我“怎么召回老客”就行。')
}

const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

interface Buyer { name: string; times: number; spent: number }
const MOST = 3
const LIST = 10

/**
 * Reads the running totals on the member's own row, so it can't be narrowed to a period; bestIn
 * does that. Members who spent nothing are left out, so the list may be empty.
 */
const bestEver = ({ store, shop: { id: shopId } }: Asked, often: boolean): Buyer[] =>
  store.all(shopMembers, [{ shopId, leftAt: null }, gt(shopMembers.spent, 0)], { order: often ? '-purchases' : '-spent', limit: MOST })
    .map(member => ({ name: nameOf(store, member), times: member.purchases, spent: member.spent }))

/**
 * Adds up the rows of visits for each member, with the days from and to both included. One pair of
 * sums serves the select and the order, so what is ranked is also what is told. The isNotNull
 * condition is what makes memberId! hold below: without it the rows that have no member would form
 * a group of their own and could top the list.
 */
const bestIn = ({ store, shop }: Asked, { from, to }: Period, often: boolean, most = MOST): Buyer[] => {
  const [times, spent] = [sql<number>`sum(${visits.purchases})`, sql<number>`sum(${visits.spent})`]
  const known = and(eq(visits.shopId, shop.id), isNotNull(visits.memberId), gte(visits.day, from), lte(visits.day, to), gt(visits.purchases, 0))
  return store.db.select({ memberId: visits.memberId, times, spent }).from(visits).where(known).groupBy(visits.memberId).orderBy(desc(often ? times : spent)).limit(most).all()
    .map(({ memberId, times, spent }) => ({ name: nameOf(store, { memberId: memberId! }), times, spent }))
}

/** By the calendar: last night is yesterday. */
function agoText(time: string): string {
  const day = dayOf(time)
  // Both sides are calendar days parsed at midnight, so the hour plays no part: a visit at 23:30
  // asked about at 00:10 gives 1, not 0.
  const days = Math.round((Date.parse(dayOf()) - Date.parse(day)) / DAY)
  // Past the three words the index finds nothing and the date is told: 2024-03-05, nine days ago,
  // gives 3月5日（9天前）, where Number drops the leading zeros.
  return ['今天', '昨天', '前天'][days] ?? `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日（${days}天前）`
}

function tellPerson({ store, shop, question }: Asked): string {
  const named = memberNamed(store, shop, question)
  if (!named) return '本店会员里没有找到这个名字。可以在“会员列表”里按昵称或手机号搜。'
  const { row: member, called, others } = named
  if (/欠|赊/.test(question)) return `${nameOf(store, member)}欠不欠钱，App里不记；他一共付过${money(member.spent)}。`
  if (/订|单|约|取|拿/.test(question)) {
    // Matched by what he is called, not by id, so bookings of everybody whose name contains it are
    // told, each with its name and phone. Bookings without a member can't match.
    const booked = store.all(orders, { shopId: shop.id, state: 'booked' }).filter(({ memberId }) => memberId && nameOf(store, { memberId }).includes(called))
    if (booked.length) return `${booked.map(order => `${nameOf(store, { memberId: order.memberId! })}订了${order.lines.map(({ name }) => name).join('、') || '时间'}，${whenText(order) || '时间待定'}，电话${order.phone ?? '没留'}`).join('；')}。`
    // Only 订 and 约 end here without a booking. A question with 单, 取 or 拿 may mean something else
    // and goes on to purchases and cards.
    if (/订|约/.test(question)) return `${nameOf(store, member)}现在没有预订。`
  }
  const usualOf = ({ memberId }: ShopMember) => {
    // The title he bought most often. 到店消费 is passed over because it names no product; if no other
    // title is left, usual is undefined and its sentence falls away.
    const [usual] = store.db.all<Pick<Bought, 'title'>>(sql`select title from (${boughtBy(memberId, shop.id)}) where type = 'consume' and title <> '到店消费' group by title order by count(*) desc limit 1`)
    return usual && `买得最多的是${usual.title}`
  }
  // Cards that are disabled are left out. Kind 1 is told by its balance, kind 2 by the uses left,
  // other kinds by name alone.
  const cardsOf = ({ memberId }: ShopMember) => store.all(cards, { shopId: shop.id, memberId, disabled: false })
    .map(({ kind, name, balance, usesLeft }) => kind === 1 ? `${name}余额${money(balance)}` : kind === 2 ? `${name}剩${usesLeft}次` : name)
  // Whose money it is must be sure: all of one name are told, each with the end of his phone's number.
  if (others.length) {
    const told = [member, ...others].slice(0, FEW).map(one => [
      `${nameOf(store, one)}${one.phone ? `（尾号${one.phone.slice(-4)}）` : ''}来过${one.purchases}次，花了${money(one.spent)}`, one.lastPurchaseAt && `上次${agoText(one.lastPurchaseAt)}`, /[喝买吃点]|喜欢|口味/.test(question) ? usualOf(one) : cardsOf(one).join('、') || '没有会员卡',
    ].filter(Boolean).join('，'))
    return `叫“${called}”的有${others.length + 1}位：${told.join('；')}。`
  }
  const held = cardsOf(member)
  const usual = usualOf(member)
  return sentences(
    `${nameOf(store, member)}来消费过${member.purchases}次，一共${money(member.spent)}`,
    member.lastPurchaseAt ? `，上次是${agoText(member.lastPurchaseAt)}` : '，入会后还没有消费过', '。',
    usual && `${usual}。`,
    held.length && `有会员卡：${held.join('、')}。`,
    /电话|手机|号码|联系/.test(question) && (member.phone ? `电话是${member.phone}。` : '他没有把手机号授权给本店。'),
  )
}

/**
 * satisfies checks the shape against Abilities and still keeps the exact keys in the type of
 * members.
 */
export const members = {
  newMembers: {
    answer: inFigures('近30天', ({ newMembers, members }, when) => `${when}新增${newMembers}位会员，全店现在有${members}位。`),
  },
  members: {
    answer: ({ store, shop, question }) => {
      if (/学生|男|女|年纪|多大|年轻|老人|住|职业|上班族/.test(question)) return `会员资料里没有年龄、性别、职业和住址，只记来了几次、花了多少。全店有${stagesOf(store, shop.id).total}位会员。`
      const { total, active, new: fresh, dormant, lost } = stagesOf(store, shop.id)
      return `全店有${total}位会员：${active}位常来，${fresh}位是近30天新入会的，${dormant}位超过60天没来，${lost}位半年没来。`
    },
  },
  asleep: {
    answer: tellAsleep,
  },
  best: {
    answer: asked => {
      // The sum may stand after its word (满500) or before it (500以上), so it lands in the first or
      // the second group. NUMBER must hold no capturing group of its own, or least[2] would point
      // elsewhere.
      const least = new RegExp(`(?:满|超过|过了?|花了?)(${NUMBER})|(${NUMBER})[元块]?以上`).exec(asked.question)
      if (least && /几个|多少|几位|有没有/.test(asked.question)) {
        const sum = numberOf(least[1] ?? least[2])
        // The question speaks of yuan and spent is kept in cents: 满500 compares with 50000. The
        // sum itself is included.
        const count = asked.store.count(shopMembers, [{ shopId: asked.shop.id, leftAt: null }, gte(shopMembers.spent, sum * 100)])
        return `一共消费满${sum}元的会员有${count}位。`
      }
      const often = /勤|常来|次数|天天来|来得/.test(asked.question)
      const [period] = periodsIn(asked.question)
      // A period needs the daily rows; without one the member's running totals are enough.
      const best = period ? bestIn(asked, period, often) : bestEver(asked, often)
      const tell = ({ name, times, spent }: Buyer) => `${name}（${times}次，${money(spent)}）`
      if (!best.length) return `${period?.name ?? ''}还没有会员消费过。`
      const [first, ...others] = best
      return `${period?.name ?? ''}${often ? '来得最多' : '消费最多'}的是${tell(first)}${others.length ? `，后面是${others.map(tell).join('、')}` : ''}。`
    },
  },
  person: {
    answer: tellPerson,
  },
  visits: {
    answer: within('近30天', (period, asked) => {
      const { name, from, to } = period
      const { store, shop, question } = asked
      if (/谁|哪些人|哪[几个]位|名单/.test(question)) {
        const came = bestIn(asked, period, true, LIST)
        // The query stops at LIST, so a full list may have been cut and gets 等.
        return came.length ? `${name}来过的会员，来得多的在前：${came.map(({ name, times }) => `${name}${times}次`).join('、')}${came.length === LIST ? '等' : ''}。` : `${name}还没有会员来过。`
      }
      const { visits, repeatVisits, days } = shopFigures(store, shop.id, from, to)
      // Returning here also keeps the zero out of the average and the share below.
      if (!visits) return `${name}还没有人到店消费。`
      // The average has one decimal: 37 visits in 7 days are 5.28…, times ten rounds to 53, told
      // as 5.3. For a single day it would only repeat the count.
      return `${name}到店${visits}人次${days.length > 1 ? `，平均每天${Math.round(visits / days.length * 10) / 10}人` : ''}；其中${repeatVisits}人次是来过的老客，占${shareOf(repeatVisits, visits)}%。付现金的客人不在里面。`
    }),
  },
  onceOnly: {
    answer: ({ store, shop }) => {
      const all = membersOf(store, shop.id)
      const countOf = (times: number) => all.filter(({ purchases }) => purchases === times).length
      return `${all.length}位会员里，${countOf(1)}位只消费过一次，${countOf(0)}位入会后还没有消费过。`
    },
  },
  fading: {
    answer({ store, shop }) {
      const [today, month] = [dayOf(), 30]
      // The first day is left out and the last one counted, so two spans that share a day don't
      // both count it. Without coalesce a member with no row in the span would give null, and
      // whoever stopped coming altogether would fail the comparison in having.
      const spent = (from: string, to: string) => sql<number>`coalesce(sum(case when ${visits.day} > ${from} and ${visits.day} <= ${to} then ${visits.spent} end), 0)`
      // Thirty days each: on May 31 now covers May 2 to May 31, and before covers April 2 to May
      // 1.
      const [now, before] = [spent(dayAfter(today, -month), today), spent(dayAfter(today, -2 * month), dayAfter(today, -month))]
      // More than twice as much before as now: 300 yuan against 140 is told, 300 against 150 is
      // not. Those who lost the most money come first, not those with the steepest fall.
      const less = store.db.select({ memberId: visits.memberId, now, before }).from(visits).where(and(eq(visits.shopId, shop.id), isNotNull(visits.memberId))).groupBy(visits.memberId)
        .having(sql`${before} > 2 * ${now}`).orderBy(desc(sql`${before} - ${now}`)).limit(FEW).all()
      return less.length ? `近30天花得不到前30天一半的：${less.map(({ memberId, now, before }) => `${nameOf(store, { memberId: memberId! })}（${money(before)}变${money(now)}）`).join('、')}。给他们发张券最合适。` : '没有哪位常客明显买得少了。'
    },
  },
  rhythm: {
    answer: ({ store, shop }) => {
      const regulars = membersOf(store, shop.id).filter(({ purchases }) => purchases > 1)
      const days = usualRhythm(regulars)
      return days ? `来过两次以上的会员有${regulars.length}位，平均${days}天来一次。` : '还没有会员在不同的日子来过，看不出规律。'
    },
  },
  birthdays: {
    answer: ({ store, shop }) => {
      const known = membersOf(store, shop.id).filter(({ birthday }) => birthday)
      // Today is 0 days away, so today's birthdays lead this list and are named in it as well as
      // counted below.
      const soon = known.map(member => ({ member, days: daysUntil(member.birthday) })).filter(({ days }) => days <= 30).sort((a, b) => a.days - b.days)
      const today = soon.filter(({ days }) => !days).length
      return `${today ? `今天有${today}位会员过生日。` : '今天没有会员过生日。'}${soon.length
        ? `30天内有${soon.map(({ member, days }) => `${nameOf(store, member)}（${dayAfter(dayOf(), days).slice(5).replace('-', '月')}日）`).join('、')}。在“经营建议”里可以发生日祝福。`
        : `30天内也没有；登记了生日的会员有${known.length}位。`}`
    },
  },
} satisfies Abilities
