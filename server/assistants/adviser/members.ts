/** The shop's members: how many, who they are, and who stays away. */
import { and, desc, eq, isNotNull, sql } from 'drizzle-orm'
import { daysUntil } from '../../core/calendar'
import { DAY, dayAfter, dayOf, weekOf } from '../../core/town-time'
import { usualRhythm } from '../../loyalty/customers/record'
import { daysSince, lastSeen, shareOf, stagesOf } from '../../loyalty/customers/standing'
import { membersOf, SLEEPS_AFTER } from '../../loyalty/members/membership'
import { type ShopMember, shopMembers } from '../../loyalty/members/tables'
import { visits } from '../../sales/purchases/tables'
import { endOfMonth, type Period, periodsIn } from '../../tools/hearing/period'
import { type Abilities, type Asked, money, within } from './ability'
import { buyers } from './buyers'
import { memberNamed, nameOf } from './named'
import { person } from './person'
import { dayText, nowBeside } from './takings/days'
import { isThere, limitIn, wantsNames, yesOrNo } from './wanted'

const FEW = 5
const MOST = 3
const LIST = 10
/** Who was there within so many days isn't missed. */
const WHILE = 14

/** Who has never bought anything is told apart: he can't have stayed away. */
function tellAsleep({ store, shop: { id: shopId }, question }: Asked): string {
  // "半个月没露面" says how long itself.
  const [span] = periodsIn(question).filter(({ name }) => name.startsWith('近'))
  const days = span ? Math.round((Date.parse(span.to) - Date.parse(span.from)) / DAY) + 1 : SLEEPS_AFTER / DAY
  const all = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent' })
  const [bought, gone] = [all.filter(({ purchases }) => purchases), all.filter(member => daysSince(lastSeen(member)) >= days)]
  const [left, never] = [gone.filter(({ purchases }) => purchases), gone.filter(({ purchases }) => !purchases)]
  const tell = (list: ShopMember[]) => list.slice(0, FEW).map(member => `${nameOf(store, member)}（${daysSince(lastSeen(member))}天没来）`).join('、')
  const told = `有${gone.length}位会员超过${days}天没来${left.length ? `：${tell(left)}${left.length > FEW ? '等' : ''}` : ''}${never.length ? `，${left.length ? `另外${never.length}位` : '都'}入会后一直没消费过` : ''}。`
  const longest = bought.filter(member => daysSince(lastSeen(member)) >= WHILE).sort((a, b) => lastSeen(a) < lastSeen(b) ? -1 : 1).slice(0, MOST)
  const more = !left.length && longest.length ? `来过的客人里，隔得最久的是${tell(longest)}。` : ''
  if (/怎么(?!没)|如何|办法|法子|方案|咋|办$/.test(question)) return `${RECALL}${told}`
  return `${told}${more}要不要请他们回来？问我“怎么召回老客”就行。`
}

const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

const listed = ({ store }: Asked, all: ShopMember[], tell = (member: ShopMember) => nameOf(store, member)) => `${all.slice(0, LIST).map(tell).join('、')}${all.length > LIST ? '等' : ''}`

const tellNew = within('近30天', ({ name, from, to }, asked) => {
  const { store, shop, question } = asked
  const joined = store.all(shopMembers, { shopId: shop.id, leftAt: null }, { order: '-joinedAt' })
  const said = periodsIn(question)
  const named = said.length === 1 && question.includes('比') ? [nowBeside(said[0]), said[0]] : said
  if (named.length > 1) return `${named.map(days => `${days.name}新增${joined.filter(({ joinedAt }) => dayOf(joinedAt) >= days.from && dayOf(joinedAt) <= days.to).length}位会员`).join('，')}。`
  const fresh = joined.filter(({ joinedAt }) => dayOf(joinedAt) >= from && dayOf(joinedAt) <= to)
  const tell = (member: ShopMember) => `${nameOf(store, member)}（${dayText(dayOf(member.joinedAt))}）`
  const who = wantsNames(question) ? fresh.length ? `：${listed(asked, fresh, tell)}` : joined.length ? `，最近一位是${tell(joined[0])}` : '' : ''
  return `${isThere(question, fresh.length)}${name}新增${fresh.length}位会员${who}，全店现在有${joined.length}位。`
})

/** "会员到一百没" asks whether, "活跃会员有多少" for one of the numbers. */
function tellMembers(asked: Asked): string {
  const { store, shop, question } = asked
  const { total, active, new: fresh, asleep } = stagesOf(store, shop.id)
  if (/学生|男|女|年纪|多大|年轻|老人|住|职业|上班|外地|本地|附近/.test(question)) return `会员资料里没有年龄、性别、职业和住址，只记来了几次、花了多少。全店有${total}位会员。`
  if (/从哪里?来|怎么(?:知道|晓得|来)|带来/.test(question)) return `客人从哪里知道本店，App不记；会员里有${store.count(shopMembers, [{ shopId: shop.id, leftAt: null }, isNotNull(shopMembers.staffId)])}位是店员推广带来的。`
  if (/电话|手机/.test(question)) return `留了手机号的会员有${store.count(shopMembers, [{ shopId: shop.id, leftAt: null }, isNotNull(shopMembers.phone)])}位，全店一共${total}位。`
  if (/退会|退出|退了会员/.test(question)) return `退会的有${store.count(shopMembers, [{ shopId: shop.id }, isNotNull(shopMembers.leftAt)])}位，现在全店有${total}位会员。`
  const goal = limitIn(question.replace(/[够到]/g, '超过'))
  if (goal && /花|消费|买/.test(question)) {
    const spenders = store.all(shopMembers, { shopId: shop.id, leftAt: null }, { order: '-spent' }).filter(({ spent }) => goal.isBelow ? spent < goal.number * 100 : spent >= goal.number * 100)
    return `一共花了${goal.number}元${goal.isBelow ? '以下' : '以上'}的会员有${spenders.length}位${spenders.length ? `：${listed(asked, spenders)}` : ''}。`
  }
  if (goal && goal.number > 1) return `${total >= goal.number ? '到了' : `还没有，差${goal.number - total}位`}：全店有${total}位会员。`
  if (wantsNames(question)) return `全店有${total}位会员，消费多的在前：${listed(asked, store.all(shopMembers, { shopId: shop.id, leftAt: null }, { order: '-spent' }))}。全部在“会员列表”里。`
  if (/活跃|常来|老客|老顾客/.test(question)) return `常来的有${active}位，全店一共${total}位会员。`
  if (/睡|流失/.test(question)) return `超过60天没来的有${asleep}位，全店一共${total}位会员。`
  return `全店有${total}位会员：${active}位常来，${fresh}位是近30天新入会的，${asleep}位超过60天没来。`
}

/** Who came back, who came once, and who only joined. */
function tellOnce(asked: Asked): string {
  const { question } = asked
  const all = membersOf(asked.store, asked.shop.id)
  const [never, once, again] = [all.filter(({ purchases }) => !purchases), all.filter(({ purchases }) => purchases === 1), all.filter(({ purchases }) => purchases > 1)]
  const tell = (what: string, found: ShopMember[]) => `${what}的有${found.length}位${wantsNames(question) && found.length ? `：${listed(asked, found)}` : ''}`
  if (/从[来没不]|没消费|没买|没来过|光[占注]|注册|白加|没动静/.test(question)) return `${tell('入会后还没消费过', never)}，全店一共${all.length}位会员。`
  if (/回头|第二次|再来|回来|老客/.test(question)) return `会员里${tell('来过两次以上', again)}，占买过东西的${shareOf(again.length, all.length - never.length)}%；只来过一次的有${once.length}位。`
  return `会员里${tell('只消费过一次', once)}，来过两次以上的有${again.length}位。`
}

function tellRhythm({ store, shop }: Asked): string {
  const regulars = membersOf(store, shop.id).filter(({ purchases }) => purchases > 1)
  const days = usualRhythm(regulars)
  return days ? `来过两次以上的会员有${regulars.length}位，平均${days}天来一次。` : '还没有会员在不同的日子来过，看不出规律。'
}

/** Whole months and weeks, whatever of them is over; else the days to come. */
function birthdaySpan(question: string): Period {
  const today = dayOf()
  const [named] = periodsIn(question)
  if (!named) return { name: '30天内', from: today, to: dayAfter(today, 30) }
  return { ...named, to: named.name.endsWith('月') ? endOfMonth(named.from) : named.name === '本周' ? dayAfter(weekOf(today), 6) : named.to }
}

function tellBirthdays(asked: Asked): string {
  const { store, shop, question } = asked
  const all = membersOf(store, shop.id)
  const known = all.filter(({ birthday }) => birthday)
  if (/没[填留登]|[填留]了|登记/.test(question)) return `登记了生日的会员有${known.length}位，没登记的有${all.length - known.length}位。生日由客人自己填。`
  const named = memberNamed(store, shop, question)?.row
  if (named) return `${nameOf(store, named)}${named.birthday ? `的生日是${dayText(named.birthday.slice(0, 10))}` : '没有登记生日'}。`
  const { name, from, to } = birthdaySpan(question)
  const found = known.map(member => ({ member, days: daysUntil(member.birthday, from) })).filter(({ days }) => dayAfter(from, days) <= to).sort((a, b) => a.days - b.days)
  return found.length ? `${yesOrNo(question, true, ['有', '没有'])}${name}过生日的会员有${found.length}位：${found.slice(0, LIST).map(({ member, days }) => `${nameOf(store, member)}（${dayText(dayAfter(from, days))}）`).join('、')}${found.length > LIST ? '等' : ''}。到那天在“经营建议”里可以发生日祝福。`
    : `${name}没有会员过生日，登记了生日的会员一共${known.length}位。`
}

export const members = {
  ...buyers,
  ...person,
  newMembers: {
    answer: tellNew,
  },
  members: {
    answer: tellMembers,
  },
  asleep: {
    answer: tellAsleep,
  },
  onceOnly: {
    answer: tellOnce,
  },
  fading: {
    answer({ store, shop }) {
      const [today, month] = [dayOf(), 30]
      const spent = (from: string, to: string) => sql<number>`coalesce(sum(case when ${visits.day} > ${from} and ${visits.day} <= ${to} then ${visits.spent} end), 0)`
      const [now, before] = [spent(dayAfter(today, -month), today), spent(dayAfter(today, -2 * month), dayAfter(today, -month))]
      const less = store.db.select({ memberId: visits.memberId, now, before }).from(visits).where(and(eq(visits.shopId, shop.id), isNotNull(visits.memberId))).groupBy(visits.memberId)
        .having(sql`${before} > 2 * ${now}`).orderBy(desc(sql`${before} - ${now}`)).limit(FEW).all()
      return less.length ? `近30天花得不到前30天一半的：${less.map(({ memberId, now, before }) => `${nameOf(store, { memberId: memberId! })}（${money(before)}变${money(now)}）`).join('、')}。给他们发张券最合适。` : '没有哪位常客明显买得少了。'
    },
  },
  rhythm: {
    answer: asked => memberNamed(asked.store, asked.shop, asked.question) ? person.person.answer(asked) : tellRhythm(asked),
  },
  birthdays: {
    answer: tellBirthdays,
  },
} satisfies Abilities
