/** The shop's members: how many, who they are, and who stays away. */
import { and, desc, eq, isNotNull, sql } from 'drizzle-orm'
import { daysUntil } from '../../../core/calendar'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { usualRhythm } from '../../../loyalty/customers/record'
import { daysSince, lastSeen, shareOf, stagesOf } from '../../../loyalty/customers/standing'
import { membersOf, SLEEPS_AFTER } from '../../../loyalty/members/membership'
import { type ShopMember, shopMembers } from '../../../loyalty/members/tables'
import { visits } from '../../../sales/purchases/tables'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, isAhead, isMeant, notYet, onlyDays, whenText } from '../question'
import { dayText, lengthOf } from '../takings/days'
import { thereIs, whether } from '../yes-no'
import { comingsOn } from './comings'
import { person } from './person'
import { listed, type Rows, tellRows } from './rows'
import { buyersOf, comers, STRANGERS } from './visits'

/**
 * Answers questions about the shop's members from their stored totals, such as purchases and
 * spent, and from visits where days matter. The entries at the end choose a teller, and each
 * teller tests the wording from special to general, handing over to another one or to comers when
 * the question is really about something else. Those who left have leftAt set and are kept out of
 * the lists read here, except in tellLeft. Members with no purchases are often counted apart,
 * since they would distort figures on coming back.
 */
const FEW = 5
const MOST = 3
/** Who was there within so many days isn't missed. */
const WHILE = 14
/** So many purchases make a regular. */
const REGULAR = 5

const names = ({ store }: Asked, all: ShopMember[]) => listed(all.map(member => nameOf(store, member)))

/**
 * Whoever has left since isn't counted, so the number for a past month can shrink later. The
 * newest come first.
 */
export const joinedOn = (asked: Asked, days: Pick<Days, 'from' | 'to'>): ShopMember[] =>
  asked.store.all(shopMembers, [{ shopId: asked.shop.id, leftAt: null }, during(shopMembers.joinedAt, days)], { order: '-joinedAt' }).filter(({ joinedAt }) => isMeant(asked, joinedAt))

/**
 * The kinds may overlap: a member with two purchases fits both "又来过" and "消费过".
 */
const joined: Rows<ShopMember> = {
  unit: '位', what: '新会员', did: '入会', usual: '近30天', all: joinedOn, at: ({ joinedAt }) => joinedAt, who: (member, { store }) => ({ id: member.id, name: nameOf(store, member) }), worth: ({ spent }) => spent,
  kinds: [
    { said: /没.{0,3}[买消]|从没来/, what: '还没消费过的新会员', did: '入会后没消费过', is: ({ purchases }) => !purchases }, { said: /又来|再来|回头|第二次/, what: '又来过的新会员', did: '入会后又来过', is: ({ purchases }) => purchases > 1 },
    { said: /买过|消费过|买了东西/, what: '消费过的新会员', did: '入会后消费过', is: ({ purchases }) => purchases > 0 }, { said: /店员|员工|推广/, what: '店员带来的新会员', did: '由店员带来', is: ({ staffId }) => Boolean(staffId) },
  ],
  one: (member, { store }) => `${nameOf(store, member)}（${dayText(dayOf(member.joinedAt))}）`,
  tell: (found, asked, when) => `${thereIs(asked, found.length)}${when}新增${found.length}位会员，全店现在有${membersOf(asked.store, asked.shop.id).length}位。`,
}

/** Who has never bought anything is told apart: they can't have stayed away. */
function tellAsleep(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { days: [span], about } } = asked
  // "上个月没来的" were away on those days, "半个月没露面" says how long itself.
  if (span && !span.name.startsWith('近')) return tellAway(asked, span)
  // A span such as "近30天" is read as a length of absence here, not as dates; without one the
  // general limit is converted to days.
  const days = span ? lengthOf(span) : SLEEPS_AFTER / DAY
  // "以前常来的" leaves out whoever came once.
  const isOfRegulars = /常来|常客|老客|老顾客|熟客/.test(about)
  // Sorted by money spent, so the few names shown further down are the best customers among those
  // away.
  const all = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent' }).filter(({ purchases }) => !isOfRegulars || purchases >= REGULAR)
  const gone = all.filter(member => daysSince(lastSeen(member)) >= days)
  const [left, never] = [gone.filter(({ purchases }) => purchases), gone.filter(({ purchases }) => !purchases)]
  const tell = (list: ShopMember[]) => list.slice(0, FEW).map(member => `${nameOf(store, member)}（${daysSince(lastSeen(member))}天没来）`).join('、')
  // The wording depends on who else is away: "另外" when buyers are among them, "都" when none of
  // them ever bought.
  const neverCame = never.length ? `，${left.length ? `另外${never.length}位` : '都'}入会后一直没消费过` : ''
  const whose = isOfRegulars ? `以前常来的会员里，有${gone.length}位` : `有${gone.length}位会员`
  const told = isOfRegulars && !gone.length ? `以前常来的会员，${days}天里都来过。` : `${whose}超过${days}天没来${left.length ? `：${tell(left)}${left.length > FEW ? '等' : ''}` : ''}${neverCame}。`
  // "怎么没来" asks for a reason, not a method, so it is kept out by the lookahead. For a real how-to
  // question the advice comes before the numbers.
  if (/怎么(?!没)|如何|办法|法子|方案|咋|办$/.test(about)) return `${RECALL}${told}`
  // Serves as a substitute when no buyer has passed the limit: up to three who have been away for
  // at least 14 days, the longest absence first.
  const longest = all.filter(member => member.purchases && daysSince(lastSeen(member)) >= WHILE).sort((a, b) => lastSeen(a) < lastSeen(b) ? -1 : 1).slice(0, MOST)
  return `${told}${!left.length && longest.length ? `来过的客人里，隔得最久的是${tell(longest)}。` : ''}要不要请他们回来？问我“怎么召回老客”就行。`
}

function tellAway(asked: Asked, days: Days): string {
  if (isAhead(days)) return notYet(days)
  const came = new Set(comingsOn(asked, days).map(({ memberId }) => memberId))
  // Who joined after the span ended couldn't have come in it and isn't counted as away.
  const away = membersOf(asked.store, asked.shop.id).filter(({ memberId, joinedAt }) => dayOf(joinedAt) <= days.to && !came.has(memberId)).sort((a, b) => b.spent - a.spent)
  return away.length ? `${whenText(asked, days)}没来过的会员有${away.length}位，平时买得多的在前：${names(asked, away)}。` : `${whenText(asked, days)}会员都来过。`
}

const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

/** "会员到一百没" asks whether, "活跃会员有多少" for one of the numbers. */
function tellMembers(asked: Asked): string {
  const { store, shop, said: { about, days: [day], wants, limit } } = asked
  const { total, active, new: fresh, asleep } = stagesOf(store, shop.id)
  const all = store.all(shopMembers, { shopId: shop.id, leftAt: null }, { order: '-spent' })
  if (/学生|男|女|年纪|多大|年轻|老人|住|职业|上班|外地|本地|附近/.test(about)) return `会员资料里没有年龄、性别、职业和住址，只记来了几次、花了多少。全店有${total}位会员。`
  if (/从哪里?来|怎么(?:知道|晓得|来)|带来/.test(about)) return `客人从哪里知道本店，App不记；会员里有${all.filter(({ staffId }) => staffId).length}位是店员推广带来的。`
  if (/电话|手机/.test(about)) {
    const known = all.filter(({ phone }) => phone).length
    return `${/没/.test(about) ? `没留手机号的会员有${total - known}位` : `留了手机号的会员有${known}位`}，全店一共${total}位。`
  }
  if (/退会|退出|退了会员/.test(about)) return tellLeft(asked, total)
  // Has to stand before the plain limit below, or a sum of money would be taken for a number of
  // members.
  if (limit && /花|消费|买|[元块]/.test(about)) return comers.best.answer(asked)
  // With 87 members and a limit of 100 the answer is that 13 are still to come; exactly 100 counts
  // as reached.
  if (limit) return `${total >= limit.number ? '到了' : `还没有，差${limit.number - total}位`}：全店有${total}位会员。`
  // Counts today's members by their joining day, so those who were there then but left since are
  // missing, which is why the sentence speaks of present members.
  if (day && day.to < dayOf()) return `到${day.name}结束，现在的会员里有${all.filter(({ joinedAt }) => dayOf(joinedAt) <= day.to).length}位已经加入；今天全店有${total}位。`
  if (wants.names) return `全店有${total}位会员，消费多的在前：${names(asked, all)}。全部在“会员列表”里。`
  if (/活跃|常来|老客|老顾客/.test(about)) return `常来的有${active}位，全店一共${total}位会员。`
  // The 60 is written into the sentence while the number comes from stagesOf, so both must be
  // changed together.
  if (/睡|流失/.test(about)) return `超过60天没来的有${asleep}位，全店一共${total}位会员。`
  return `全店有${total}位会员：${active}位常来，${fresh}位是近30天新入会的，${asleep}位超过60天没来。`
}

function tellLeft(asked: Asked, total: number): string {
  const { store, shop, said: { days: [days], wants } } = asked
  // Without days, everyone who ever left counts. The query has already excluded an empty leftAt,
  // which the two assertions rely on.
  const left = store.all(shopMembers, [{ shopId: shop.id }, isNotNull(shopMembers.leftAt)]).filter(({ leftAt }) => !days || dayOf(leftAt!) >= days.from && dayOf(leftAt!) <= days.to)
  const whom = left.length && wants.names ? `：${names(asked, left)}` : ''
  return `${days?.name ?? ''}退会的有${left.length}位${whom}，现在全店有${total}位会员。`
}

/** Of those who bought on these days. */
function tellOnceOn(asked: Asked): string {
  const { when, buyers } = buyersOf(asked)
  const [once, again] = [buyers.filter(({ times }) => times === 1), buyers.filter(({ times }) => times > 1)]
  const named = asked.said.wants.names && once.length ? `：${listed(once.map(({ name }) => name))}` : ''
  return `${when}买过东西的有${buyers.length}位，其中${once.length}位只买过一次${named}，${again.length}位买过两次以上。`
}

/** Who came back, who came once, and who only joined. */
function tellOnce(asked: Asked): string {
  const { said: { about, wants, days, limit } } = asked
  // The tests with days come first, because the totals further down know nothing of dates. Joining
  // is checked before absence, so "新会员没消费" stays a question about new members.
  if (days.length && /新|入会|加入|注册|进来|拉|扫/.test(about)) return tellRows(joined, asked)
  if (limit) return comers.best.answer(asked)
  if (days.length && /没.{0,2}(?:消费|买|来)/.test(about)) return tellAway(asked, days[0])
  if (days.length) return tellOnceOn(asked)
  const all = membersOf(asked.store, asked.shop.id)
  // Splits the members by 0, 1 and more purchases, so each member falls into exactly one group.
  const [never, once, again] = [all.filter(({ purchases }) => !purchases), all.filter(({ purchases }) => purchases === 1), all.filter(({ purchases }) => purchases > 1)]
  const tell = (what: string, found: ShopMember[]) => `${what}的有${found.length}位${wants.names && found.length ? `：${names(asked, found)}` : ''}`
  if (/从[来没不]|没消费|没买|没来过|光[占注]|注册|白加|没动静/.test(about)) return `${tell('入会后还没消费过', never)}，全店一共${all.length}位会员。`
  // The share is taken of those who bought at all: with 10 members, 4 without a purchase and 3 who
  // came again, it is 3 of 6, or 50%.
  if (/回头|第二次|再来|回来|老客/.test(about)) return `会员里${tell('来过两次以上', again)}，占买过东西的${shareOf(again.length, all.length - never.length)}%；只来过一次的有${once.length}位。`
  return `会员里${tell('只消费过一次', once)}，来过两次以上的有${again.length}位。`
}

function tellRhythm({ store, shop }: Asked): string {
  // A single purchase has no interval to measure, so those members are left out of the average.
  const regulars = membersOf(store, shop.id).filter(({ purchases }) => purchases > 1)
  const days = usualRhythm(regulars)
  return days ? `来过两次以上的会员有${regulars.length}位，平均${days}天来一次。` : '还没有会员在不同的日子来过，看不出规律。'
}

const MONTH = 30

/** Who buys less than they did. */
function tellFading({ store, shop }: Asked): string {
  const today = dayOf()
  // The start is excluded and the end included, so two windows can share a border day without
  // counting it twice. A sum over no matching rows is null in SQL, and coalesce makes it 0 so that
  // the comparison works.
  const spent = (from: string, to: string) => sql<number>`coalesce(sum(case when ${visits.day} > ${from} and ${visits.day} <= ${to} then ${visits.spent} end), 0)`
  const [now, before] = [spent(dayAfter(today, -MONTH), today), spent(dayAfter(today, -2 * MONTH), dayAfter(today, -MONTH))]
  // One pass per member compares both windows: 100 before and 40 now passes, as 100 is more than
  // 80, while 50 now doesn't. Who spent nothing in either window drops out, since 0 isn't more
  // than 0. The largest loss in money comes first.
  const less = store.db.select({ memberId: visits.memberId, now, before }).from(visits).where(and(eq(visits.shopId, shop.id), isNotNull(visits.memberId))).groupBy(visits.memberId)
    .having(sql`${before} > 2 * ${now}`).orderBy(desc(sql`${before} - ${now}`)).limit(FEW).all()
  return less.length ? `近${MONTH}天花得不到前${MONTH}天一半的：${less.map(({ memberId, now, before }) => `${nameOf(store, { memberId: memberId! })}（${money(before)}变${money(now)}）`).join('、')}。给他们发张券最合适。` : '没有哪位常客明显买得少了。'
}

/** Birthdays lie ahead: of this month all of it counts, whatever is over. */
function tellBirthdays(asked: Asked): string {
  const { store, shop, said: { about, days: [named] }, member } = asked
  const all = membersOf(store, shop.id)
  const known = all.filter(({ birthday }) => birthday)
  if (/没[填留登]|[填留]了|登记/.test(about)) return `登记了生日的会员有${known.length}位，没登记的有${all.length - known.length}位。生日由客人自己填。`
  if (member) return `${nameOf(store, member.row)}${member.row.birthday ? `的生日是${dayText(member.row.birthday.slice(0, 10))}` : '没有登记生日'}。`
  // Uses the upcoming reading of the named span, since birthdays are looked for ahead; without
  // one, the next 30 days from today.
  const { name, from, to } = named?.ahead ?? { name: `${MONTH}天内`, from: dayOf(), to: dayAfter(dayOf(), MONTH) }
  // Days are counted from the start of the span, not from today, and added back to it for the
  // date. For a span from May 1 to May 31, a birthday on May 20 is 19 days on and lies inside.
  const found = known.map(member => ({ member, days: daysUntil(member.birthday, from) })).filter(({ days }) => dayAfter(from, days) <= to).sort((a, b) => a.days - b.days)
  if (!found.length) return `${name}没有会员过生日，登记了生日的会员一共${known.length}位。`
  return `${whether(asked, true, ['有', '没有'])}${name}过生日的会员有${found.length}位：${listed(found.map(({ member, days }) => `${nameOf(store, member)}（${dayText(dayAfter(from, days))}）`))}。到那天在“经营建议”里可以发生日祝福。`
}

/**
 * The shared abilities are spread first, so the entries below take precedence. A question for the
 * very first member without days is passed on with isEver, because the joined rows otherwise have
 * the last 30 days as their usual span.
 */
export const members = {
  ...comers, ...person,
  newMembers: { answer: asked => STRANGERS.test(asked.said.about) ? comers.visits.answer(asked) : tellRows(joined, asked.said.wants.first && !asked.said.days.length ? asked.but({ isEver: true }) : asked) },
  // "晚上来的客人里会员占几成" is about who came.
  members: { answer: asked => asked.said.wants.share && asked.said.about.includes('客') ? comers.visits.answer(asked) : onlyDays(asked) + tellMembers(asked) },
  asleep: { answer: tellAsleep },
  onceOnly: { answer: tellOnce, never: 'hours' },
  fading: { answer: tellFading, never: 'time' },
  rhythm: { answer: asked => asked.member ? person.person.answer(asked) : tellRhythm(asked), never: 'time' },
  birthdays: { answer: tellBirthdays },
} satisfies Records
