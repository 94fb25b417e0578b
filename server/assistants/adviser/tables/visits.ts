/** Who was there, members or not, each once a day. */
import { and, eq, isNotNull, sql } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import { clockOf, dayOf } from '../../../core/town-time'
import { type Visit, visits as table } from '../../../sales/purchases/tables'
import { read } from '../../../tools/hearing/said'
import { dayText } from '../../records/aims'
import { source } from '../../records/source'
import { lately, today, type When, within } from '../../records/when'
import { clubOf, fewDaysAtOnce, nameIn, namesOf, NEVER, ofCustomers, servedBy, visitsIn, type Whose } from './whose'

const visitsOf = fewDaysAtOnce((store, { id: shopId }, when) => store.all(table, [{ shopId }, isNotNull(table.memberId), isNotNull(table.gotAt), visitsIn(when)], { order: '-gotAt' }))

const DAYS = 30

/** Whoever came in the afternoon and again at night bought less at night than on the whole day. */
const atHours = (when: When) => (visit: Visit): Visit[] => {
  const bought = visit.bought.filter(({ at }) => within(when)(at)).sort((a, b) => a.at.localeCompare(b.at))
  if (!bought.length) return visit.bought.length ? [] : [visit]
  return [{ ...visit, bought, gotAt: bought.at(-1)!.at, purchases: bought.length, spent: bought.reduce((sum, { amount }) => sum + amount, 0) }]
}

export function visits(whose: Whose, question: string) {
  const { store, shop: { id: shopId } } = whose
  let members: Set<MemberId | undefined> | undefined
  const isMember = ({ memberId }: Visit) => (members ??= new Set(clubOf(store, whose.shop).map(({ memberId }) => memberId))).has(memberId)
  let begun: Map<MemberId | null, string> | undefined
  const firstDayOf = ({ memberId }: Visit) => (begun ??= new Map(store.db.select({ id: table.memberId, day: sql<string>`min(${table.day})` }).from(table)
    .where(and(eq(table.shopId, shopId), isNotNull(table.gotAt))).groupBy(table.memberId).all().map(({ id, day }) => [id, day]))).get(memberId!)!
  // Who came for the first time in these days isn't old by coming again.
  const since = read(question).days.at(0)?.from ?? lately(DAYS).from
  return source<Visit>('visits', {
    untold: namesOf(servedBy(whose, question)),
    never: /几[点时]来(?!的|过|得)|还[有剩](?:几|多少)/, called: '客人', each: '每天来的客人', alone: '来的客人', isOfPeople: true, unit: '位人个',
    said: /客人|顾客|人|生意|客流|来|到店|光顾|[做接]了?(?=(?:几|多少)[个位]?(?:人|客))/,
    usual: today(),
    at: ({ gotAt }) => gotAt!, since: () => store.first(table, [{ shopId }, isNotNull(table.gotAt)], 'day')?.day,
    ...ofCustomers(whose),
    rows: (when = lately(DAYS)) => when.hours ? visitsOf(whose, when).flatMap(atHours(when)) : visitsOf(whose, when),
    call: ({ gotAt, memberId }) => `${nameIn(whose, { memberId })}${dayOf(gotAt) === dayOf() ? '' : dayText(dayOf(gotAt))}${clockOf(gotAt!)}`,
    traits: [
      { said: /第一次|头一?[回次]|生客|新顾?客人?|新面孔|新来的?|(?<=是|几个|多少)新的|^新的(?=是|有)/, called: '第一次来', not: '不是第一次来', kind: 'again', is: one => firstDayOf(one) === one.day },
      question
        ? { said: /老客|回头|复购|回购|熟客|熟人|再来|第二次|常客/, called: '不是头一回来', not: '头一回来', kind: 'again', is: one => firstDayOf(one) < since }
        : { said: NEVER, called: '老客', not: '新客', during: when => one => firstDayOf(one) < (when?.from ?? one.day) },
      { said: /(?:没|不是|非)(?:有)?(?:入会|加入|注册|会员)|散客/, called: '是会员', not: '没入会', kind: 'member', is: isMember },
      { said: /会员(?!卡)/, called: '是会员', not: '没入会', kind: 'member', is: isMember },
    ],
    values: [
      { said: /花|消费|付/, called: '花了', unit: '元块', most: '花得最多', least: '花得最少', of: ({ spent }) => spent },
      { said: /(?<=[几多少一二两三四五六七八九十\d])[次回趟]/, called: '来了', unit: '次回趟', most: '来得最多', least: '来得最少', of: () => 1 },
      { said: /买(?:了|过)?(?=[几多]少?[次回])/, called: '买了', unit: '次回', most: '买得最多', least: '买得最少', of: ({ purchases }) => purchases },
    ],
    facts: [{ said: /[买吃喝点](?:了|的|过)?(?:些|点|是)?(?:什么|啥)/, of: ({ bought }) => `买了${[...new Set(bought.map(({ title }) => title))].join('、')}` }],
    note: '付现金的客人不在里面。',
    meaning: '一人一天算来了一次。在柜台直接付的不记买了什么。',
    moments: ({ bought }) => bought.map(({ at }) => at),
  })
}
