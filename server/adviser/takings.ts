/** What the shop was paid: how much, when, and beside other days. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { averageSale, shopFigures, sumOf } from '../figures'
import { type Period, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, inFigures, money, within } from './ability'

const daysOf = ({ from, to }: Period) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1

/** The same number of days before. */
const before = ({ from, to }: Period): Period => {
  const days = daysOf({ name: '', from, to })
  return { name: days === 1 ? '前一天' : `再往前${days}天`, from: dayAfter(from, -days), to: dayAfter(from, -1) }
}

const changeText = (now: number, before: number) =>
  !before ? '没有可比的数字' : now === before ? '持平' : `${now < before ? '少' : '多'}${Math.abs(Math.round((now / before - 1) * 100))}%`

function compare({ store, shop, question }: Asked): string {
  const named = periodsIn(question)
  const [first = { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() }, second = before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  const [later, earlier] = first.from < second.from ? [second, first] : [first, second]
  const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(store, shop.id, from, to, { byDay: false }))
  const [length, lengthBefore] = [daysOf(later), daysOf(earlier)]
  // A week that has only begun is compared with as many days.
  const same = length < lengthBefore ? shopFigures(store, shop.id, earlier.from, dayAfter(earlier.from, length - 1), { byDay: false }) : then
  return `${later.name}${later.to === dayOf() ? '到现在' : ''}收款${money(now.takings)}，共${now.sales}笔；${earlier.name}${money(then.takings)}，共${then.sales}笔。`
    + (same === then ? `${later.name}比${earlier.name}${changeText(now.takings, then.takings)}。` : `和${earlier.name}同样的头${length}天（${money(same.takings)}）比，${changeText(now.takings, same.takings)}。`)
}

/** How the payments of the last two months fall on some part of their time. */
function byTime({ store, shop }: Asked, part: ReturnType<typeof sql<number>>): { part: number; sum: number; count: number }[] {
  return store.db.select({ part, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
    .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(dayAfter(dayOf(), -59))))).groupBy(sql`1`).all()
}

const parts: [name: string, from: number, to: number][] = [['早上', 5, 11], ['中午', 11, 14], ['下午', 14, 17], ['晚上', 17, 22], ['深夜', 22, 29]]

function byHour(asked: Asked): string {
  const hours = byTime(asked, sql<number>`cast(strftime('%H', ${payments.paidAt}, '+8 hours') as integer)`)
  if (!hours.length) return '近两个月还没有收款，看不出什么时候忙。'
  const day = parts.map(([name, from, to]) => {
    const own = hours.filter(({ part }) => part >= from && part < to || part + 24 < to)
    return { name, sum: own.reduce((all, { sum }) => all + sum, 0), count: own.reduce((all, { count }) => all + count, 0) }
  }).filter(({ count }) => count).sort((a, b) => b.count - a.count)
  const busiest = hours.toSorted((a, b) => b.count - a.count)[0]
  return `近两个月${day[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多；${day.length > 1 ? `${day.at(-1)!.name}最闲。` : ''}${day.map(({ name, sum, count }) => `${name}${count}笔${money(sum)}`).join('、')}。`
}

function byWeekday(asked: Asked): string {
  const days = byTime(asked, sql<number>`cast(strftime('%w', ${payments.paidAt}, '+8 hours') as integer)`).sort((a, b) => b.sum - a.sum)
  if (!days.length) return ''
  const isWeekend = ({ part }: { part: number }) => part === 0 || part === 6
  const average = (own: typeof days, all: number) => money(Math.round(own.reduce((sum, day) => sum + day.sum, 0) / (60 * all / 7)))
  const name = ({ part }: { part: number }) => `周${'日一二三四五六'[part]}`
  return `一周里${name(days[0])}收得最多，${name(days.at(-1)!)}最少。周末平均每天${average(days.filter(isWeekend), 2)}，平时每天${average(days.filter(day => !isWeekend(day)), 5)}。`
}

const dayText = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`

export const takings = {
  takings: {
    asked: `今天卖了多少钱/营业额/收入/流水/收款/今天生意怎么样/营业额多少/昨天营业额/这个月赚了多少/上个月卖了多少/这周生意怎么样/今年一共收了多少钱/收入多少/流水多少/今天进账多少/收款多少/今天卖得怎么样/最近生意怎么样/本月营收/店里今天怎么样
      今天做了多少生意/前天挣了多少/今天开张了吗/到现在收了多少/上周业绩怎么样/昨晚收入/今天卖了多少/上星期收了多少/12月营业额/一共赚了多少/今天有进账吗/上个月业绩/去年收入/今天多少单/今天几单/昨天有几笔收款/这周成交多少笔/今天有多少笔交易/卖了几单/本月单量/昨天卖了多少单`,
    answer: inFigures('今天', ({ takings, sales }, when) => `${when}收款${money(takings)}，共${sales}笔。`),
  },
  compare: {
    asked: `这周和上周比怎么样/11月和12月哪个月好/上个月和这个月哪个好/今天比昨天好还是差/这个月比上个月怎么样/生意是涨了还是跌了/最近生意变好了吗/趋势怎么样/环比多少/营业额下降了吗/比以前好吗/增长了多少/是不是越来越差/比上周多还是少
      分析最近7天的经营趋势/收入是涨是跌/生意有没有进步/跟去年比呢/今天生意比昨天少了吗/营业额涨了没有/最近生意是不是下滑了/对比一下这两个月`,
    answer: compare,
  },
  daily: {
    asked: `最近7天每天多少/每天卖多少/每天的营业额/这周每天的收入/哪天生意最好/最好的一天卖了多少/平均每天收多少/日均营业额/一天平均卖多少钱/哪一天最差/最近一周每天的流水/这个月哪天收得最多/单日最高多少/每天大概收多少/哪天卖得最多`,
    answer: within('近30天', ({ name, from, to }, { store, shop, question }) => {
      const span = name === '近30天' && !/30|月/.test(question) ? { name: '近7天', from: dayAfter(to, -6) } : { name, from }
      const { days } = shopFigures(store, shop.id, span.from, to, { withVisits: false })
      // Today isn't over.
      const whole = days.filter(({ day }) => day !== dayOf())
      if (!whole.length) return `今天到现在收款${money(days[0].takings)}。`
      const [best, ...others] = whole.toSorted((a, b) => b.takings - a.takings)
      const each = days.length <= 10 ? `${days.map(({ day, takings }) => `${dayText(day)}${money(takings)}`).join('、')}${whole.length < days.length ? '（今天到现在）' : ''}。` : ''
      return `${span.name}平均每天收款${money(Math.round(sumOf(whole, 'takings') / whole.length))}，最好的是${dayText(best.day)}（${money(best.takings)}）${others.length ? `，最少的是${dayText(others.at(-1)!.day)}（${money(others.at(-1)!.takings)}）` : ''}。${each}`
    }),
  },
  average: {
    asked: `客单价多少/客人平均一次花多少钱/平均每单多少/人均消费/每笔平均多少钱/一个客人大概花多少/一单平均多少/客人平均花多少钱/平均客单/每个客人消费多少`,
    answer: inFigures('近30天', (figures, when) => figures.sales ? `${when}平均每笔收款${money(averageSale(figures))}，共${figures.sales}笔。` : `${when}还没有收款。`),
  },
  biggest: {
    asked: `今天最大的一单多少钱/单笔最高是多少/最大一笔收款/最贵的一单/哪一单金额最大/这个月最大的一笔/收过最大的一单/最高的一单是多少`,
    answer: within('今天', ({ name, from, to }, { store, shop }) => {
      const [most] = store.db.select({ sum: sql<number>`${received}`, at: payments.paidAt }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).orderBy(desc(sql`${received}`)).limit(1).all()
      return most ? `${name}最大的一笔是${money(most.sum)}，${dayText(dayOf(most.at!))}收的。` : `${name}还没有收款。`
    }),
  },
  busyTimes: {
    asked: `什么时候客人最多/中午还是晚上生意好/几点最忙/高峰期是几点/哪个时间段生意好/上午人多还是下午人多/什么时段最冷清/几点到几点没什么人/什么时候最忙/下午一般有生意吗/晚上几点以后没人/一天里什么时候最忙/哪个时段最闲/早上人多吗/忙的时候是几点
      周末和平时哪个好/星期几生意最好/周几人最多/周末生意怎么样/工作日和周末比/星期几最闲/周几最冷清/周末是不是更忙/星期一生意差吗/周末人多还是平时人多/一周里哪天最忙/周几最忙/哪天要多安排人手/客人一般几点来/什么点生意最旺`,
    answer: asked => `${byHour(asked)}${byWeekday(asked)}`,
  },
} satisfies Abilities
