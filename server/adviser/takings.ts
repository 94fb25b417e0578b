/** What the shop was paid: how much, when, and beside other days. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { averageSale, shopFigures, sumOf } from '../figures'
import { endOfMonth, type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { DAY, dayAfter, dayOf, monthOf, startOf } from '../town-time'
import { type Abilities, type Asked, inFigures, money, within } from './ability'

const daysOf = ({ from, to }: Period) => Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1

/** The same number of days before. */
const before = ({ from, to }: Period): Period => {
  const days = daysOf({ name: '', from, to })
  return { name: days === 1 ? '前一天' : `再往前${days}天`, from: dayAfter(from, -days), to: dayAfter(from, -1) }
}

const changeText = (now: number, before: number) =>
  !before ? '没有可比的数字' : now === before ? '持平' : `${now < before ? '少' : '多'}${Math.abs(Math.round((now / before - 1) * 100))}%`

/** "比去年好吗" names only what this year is compared with. */
const nowBeside = (then: Period): Period => periodsIn(then.name.includes('周') ? '本周' : then.name.includes('月') && daysOf(then) > 1 ? '本月' : then.name.includes('年') ? '今年' : '今天')[0]

function compare({ store, shop, question }: Asked): string {
  const named = periodsIn(question)
  const [first = { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() }, second = first.to < dayOf() && /比|跟|和|不如/.test(question) ? nowBeside(first) : before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  const [later, earlier] = first.from < second.from ? [second, first] : [first, second]
  const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(store, shop.id, from, to, { byDay: false }))
  const [length, lengthBefore] = [daysOf(later), daysOf(earlier)]
  // A week that has only begun is compared with as many days.
  const same = length < lengthBefore ? shopFigures(store, shop.id, earlier.from, dayAfter(earlier.from, length - 1), { byDay: false }) : then
  return `${later.name}${later.to === dayOf() ? '到现在' : ''}收款${money(now.takings)}，共${now.sales}笔；${earlier.name}${money(then.takings)}，共${then.sales}笔。`
    + (same === then ? `${later.name}比${earlier.name}${changeText(now.takings, then.takings)}。` : `和${earlier.name}同样的头${length}天（${money(same.takings)}）比，${changeText(now.takings, same.takings)}。`)
}

const LATELY = (): Period => ({ name: '近两个月', from: dayAfter(dayOf(), -59), to: dayOf() })

/** How the payments of some days fall on some part of their time. */
function byTime({ store, shop }: Asked, part: ReturnType<typeof sql<number>>, { from, to }: Period = LATELY()): { part: number; sum: number; count: number }[] {
  return store.db.select({ part, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
    .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).groupBy(sql`1`).all()
}

const parts: [name: string, said: RegExp, from: number, to: number][] = [
  ['早上', /早上|上午|今早|早晨/, 5, 11], ['中午', /中午/, 11, 14], ['下午', /下午/, 14, 17], ['晚上', /晚/, 17, 22], ['深夜', /深夜|半夜/, 22, 29],
]
const hourOf = sql<number>`cast(strftime('%H', ${payments.paidAt}, '+8 hours') as integer)`

const partsOf = (hours: ReturnType<typeof byTime>) => parts.map(([name, said, from, to]) => {
  const own = hours.filter(({ part }) => part >= from && part < to || part + 24 < to)
  return { name, said, sum: own.reduce((all, { sum }) => all + sum, 0), count: own.reduce((all, { count }) => all + count, 0) }
})

function byHour(asked: Asked, period = LATELY()): string {
  const hours = byTime(asked, hourOf, period)
  if (!hours.length) return `${period.name}还没有收款，看不出什么时候忙。`
  const day = partsOf(hours).filter(({ count }) => count).sort((a, b) => b.count - a.count)
  const busiest = hours.toSorted((a, b) => b.count - a.count)[0]
  return `${period.name}${day[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多；${day.length > 1 ? `${day.at(-1)!.name}最闲。` : ''}${day.map(({ name, sum, count }) => `${name}${count}笔${money(sum)}`).join('、')}。`
}

/** "昨晚收入" asks for a part of one day. */
function tellPart(asked: Asked): string | undefined {
  const { name, from, to } = periodIn(asked.question, { usual: '今天', opened: '' })
  const part = from === to ? partsOf(byTime(asked, hourOf, { name, from, to })).find(({ said }) => said.test(asked.question)) : undefined
  return part && `${name}${part.name}收款${money(part.sum)}，共${part.count}笔。`
}

function byWeekday(asked: Asked): string {
  const days = byTime(asked, sql<number>`cast(strftime('%w', ${payments.paidAt}, '+8 hours') as integer)`).sort((a, b) => b.sum - a.sum)
  if (!days.length) return ''
  const isWeekend = ({ part }: { part: number }) => part === 0 || part === 6
  const average = (own: typeof days, all: number) => money(Math.round(own.reduce((sum, day) => sum + day.sum, 0) / (60 * all / 7)))
  const name = ({ part }: { part: number }) => `周${'日一二三四五六'[part]}`
  return `一周里${name(days[0])}收得最多，${name(days.at(-1)!)}最少。周末平均每天${average(days.filter(isWeekend), 2)}，平时每天${average(days.filter(day => !isWeekend(day)), 5)}。`
}

const tellTakings = inFigures('今天', ({ takings, sales }, when) => sales || when === '今天' ? `${when}收款${money(takings)}，共${sales}笔。` : `${when}没有收款记录。`)

/** A day that has only begun says little by itself. */
const tellYesterday = ({ store, shop }: Asked) => `昨天全天${money(shopFigures(store, shop.id, dayAfter(dayOf(), -1), dayAfter(dayOf(), -1), { byDay: false }).takings)}。`

const dayText = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`

export const takings = {
  takings: {
    asked: `今天卖了多少钱/营业额/收入/流水/收款/今天生意怎么样/营业额多少/昨天营业额/这个月赚了多少/上个月卖了多少/这周生意怎么样/今年一共收了多少钱/收入多少/流水多少/今天进账多少/收款多少/今天卖得怎么样/最近生意怎么样/本月营收/店里今天怎么样
      今天做了多少生意/前天挣了多少/今天开张了吗/到现在收了多少/上周业绩怎么样/昨晚收入/今天卖了多少/上星期收了多少/12月营业额/一共赚了多少/今天有进账吗/上个月业绩/去年收入/今天多少单/今天几单/昨天有几笔收款/这周成交多少笔/今天有多少笔交易/卖了几单/本月单量/昨天卖了多少单
      目前为止收了几个钱/生意咋样今天/上周六卖了多少钱/去年这时候生意怎么样/今天生意好不好/今天赚钱了没/店里进了多少钱/昨天晚上卖得好吗/这几天收入/我这个月挣了几个钱/一共做了多少单/今天成交几笔/国庆那几天卖了多少/12月20号收了多少/开张到现在多少单/这个月流水有多少/到目前卖了多少/今天收钱多少/昨天总共多少营业额/上午收了多少
      店里这个月业绩/这礼拜总收入/今天有生意吗/今天有没有开单/钱收了多少了
      生意好不好昨天/前天收入/周末收了多少/今天到账多少钱/店里今天卖得咋样/营业到现在多少钱/星期六那天卖了多少/昨天一共几单/这个月到今天多少钱/一共卖了几杯/今天卖了几杯/今天卖了几份/圣诞节那天收了多少/中秋卖了多少/今天流水/本周营业额报一下/上半年收入/今天收成怎么样/今天有没有人买东西/昨天关门前收了多少/今天做了几个客人的生意
      给我报一下昨天的账
      老板今天赚了没/上个礼拜天卖得怎样/这三天加起来多少/昨儿个卖了几多钱/上午到现在有几单/前天到今天一共多少/最近三天收入/两天加起来卖了多少
      今天有多少进账/卖了几多/店里今天咋样/今天做了几多生意/今天到手多少/今天卖脱多少/昨天卖出去多少钱/给我算算今天的钱/现在卖了多少了/昨天加今天多少钱/礼拜六礼拜天一共多少/国庆七天收了多少/半个月收了多少/昨天进账几多/今天上午卖了多少/今天下午收了多少/这个月做了多少个钟/这星期一共几单/今天有几个人付钱/今天到账的钱在哪看
      店里一共收过多少钱/开店以来赚了多少
      看下最近一个月的销售情况/最近一个月卖得怎么样/销售情况/经营情况怎么样/今天做了几个客人/上个月的业绩给我看看/这几天赚了几个钱/本周情况/本月情况怎么样/给我汇报一下今天/昨天营业情况/店里现在怎么样/今天有没有卖出东西/到现在开了几单/今天第一单是几点/昨天一天收入/三号到五号收了多少/礼拜三那天多少钱/今年做了多少单
      今天生意淡吗/这个月按了几多人/做了几多个客人/这个月做了多少个客人
      下午三点到五点卖了多少/昨天下午卖了多少`,
    answer: asked => tellPart(asked) ?? `${tellTakings(asked)}${periodIn(asked.question, { usual: '今天', opened: '' }).from === dayOf() ? tellYesterday(asked) : ''}`,
  },
  forecast: {
    asked: `我这个月能破万吗/这个月目标能完成吗/照这样月底能收多少/这个月大概能卖多少/本月目标差多少/预计这个月营业额多少/年底前能赚到多少/能不能做到两万/下个月能卖多少/明天能卖多少钱/估计这个月收入
      下个月生意会怎么样/下周生意会好吗/这个月能有多少收入/预测一下下个月/按现在这样一个月能卖多少/离目标还差多少/这个月还能卖多少/今年能赚到三十万吗/明天生意怎么样/月底能有多少/估计能卖多少/年底能有多少
      我一个月能挣多少/圣诞节能不能多卖点/过年生意会不会好/这个月能挣几个钱
      今年目标三十万还差多少/能不能完成目标/还差多少到一万/照现在的势头能卖多少/下个星期大概能收多少/这个月能不能超过上个月/预估一下月底
      月底能到多少/这个月能有一万五吗/估算一下这个月/下个月能收多少/明年能赚多少/能不能破纪录`,
    answer: ({ store, shop, question }) => {
      const [today, first] = [dayOf(), monthOf(dayOf())]
      const sofar = shopFigures(store, shop.id, first, today, { byDay: false }).takings
      const daily = shopFigures(store, shop.id, dayAfter(today, -30), dayAfter(today, -1), { byDay: false }).takings / 30
      const left = daysOf({ name: '', from: today, to: endOfMonth(today) }) - 1
      if (/下个?月/.test(question)) return `近30天平均每天${money(Math.round(daily))}。照这个速度，下个月大约${money(Math.round(daily * 30 / 10000) * 10000)}；过节和天气会让它变。`
      return `本月到现在收款${money(sofar)}，近30天平均每天${money(Math.round(daily))}。照这个速度，到月底大约${money(Math.round((sofar + daily * left) / 10000) * 10000)}。`
    },
  },
  compare: {
    asked: `这周和上周比怎么样/11月和12月哪个月好/上个月和这个月哪个好/今天比昨天好还是差/这个月比上个月怎么样/生意是涨了还是跌了/最近生意变好了吗/趋势怎么样/环比多少/营业额下降了吗/比以前好吗/增长了多少/是不是越来越差/比上周多还是少
      分析最近7天的经营趋势/收入是涨是跌/生意有没有进步/跟去年比呢/今天生意比昨天少了吗/营业额涨了没有/最近生意是不是下滑了/对比一下这两个月
      这个月比上个月同期呢/昨天和前天哪天好/我们是在进步还是退步/比去年同期怎么样/是涨了还是少了/这两周有变化吗/最近越来越好了吗/这个星期是不是不如上个星期/今年和去年比/上个月跟再上个月比/收入变多了吗/收款少了多少/同比增长多少/跟昨天差多少/销售额有没有上升/本周营业额下滑了吗/比昨天多卖了多少
      生意比去年好吗/比昨天怎么样/比上周呢/这个月不如上个月吗/是不是比以前差了/今天比昨天怎么样/跟上周六比呢/是涨还是跌/最近有没有好转/生意在变好还是变坏/比前几天少了吗/这周比上周少多少/上个月比这个月多吗/今年比去年多赚多少/业绩下滑了多少/最近趋势
      最近是不是客人变少了/生意是不是不如以前/客人比以前少了吗
      这个星期比上个星期强不强/钱怎么少了/收入怎么变少了/这个月是不是差一点/比上个月强吗/最近是好是坏/跟前天比咋样/两个星期比一比/今年跟去年哪个好/越做越差了吗/涨了几成
      跟去年圣诞比怎么样/这两天比前两天少吗/最近一周和前一周/今年比去年同期/今天是不是比平时差/比平时好还是差/我们生意进步了吗/生意好了还是差了/这个月涨了没`,
    answer: compare,
  },
  daily: {
    asked: `最近7天每天多少/每天卖多少/每天的营业额/这周每天的收入/哪天生意最好/最好的一天卖了多少/平均每天收多少/日均营业额/一天平均卖多少钱/哪一天最差/最近一周每天的流水/这个月哪天收得最多/单日最高多少/每天大概收多少/哪天卖得最多
      哪天客人最多/一天几单啊/帮我算算一天平均挣多少/一天能卖多少钱/每天差不多多少钱/平均一天几百块/这周哪天最好/哪天收入最高/最高的一天卖了多少/列一下每天的收入/每天的流水给我看看/一天大概赚多少/一天平均多少单/最差的一天是哪天/这个月每天卖多少/日均收入
      每天平均多少单/这周哪天最差/哪天收得最少/一天大概多少单/一天能有多少客人花钱/最近几天每天多少/每天进账多少/把这几天的营业额列出来/哪天最好/上周每天卖了多少/日流水多少/最赚钱的是哪天
      一杯都没卖出去的是哪天/没有生意的是哪天/上个月哪天卖得最多/这个月最好的一天/哪一天没开张/一天最多能卖多少/哪天赚得最多/最近十天每天多少/每天几单/一天收几百块
      一天卖不到300块的有几天/哪天送货最多/一天最多做过几个/这周哪天人最多/昨天前天大前天各多少/每一天的数字给我/哪几天比较差/最忙的一天卖多少/这个星期一到现在每天多少`,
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
  monthly: {
    asked: `今年最好的一个月是哪个月/哪个月生意最好/每个月卖多少/每月营业额/平均一个月收多少/哪个月最差/今年每个月的收入/最赚钱的月份/一个月一般能卖多少/几月份生意最好/淡季是哪几个月/旺季是什么时候/月营业额最高是多少/列一下每个月的流水/一年里哪个月好
      这几个月哪个月最好/几月份最旺/上半年哪个月好/每个月收入多少/最近半年每个月多少`,
    answer({ store, shop }) {
      const months = store.db.select({ month: sql<string>`strftime('%Y-%m', ${payments.paidAt}, '+8 hours')`, sum: sql<number>`sum(${received})` }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'))).groupBy(sql`1`).orderBy(sql`1`).all().slice(-12)
      if (!months.length) return '还没有收款记录。'
      const told = ({ month, sum }: typeof months[number]) => `${Number(month.slice(5))}月${money(sum)}`
      const best = months.reduce((best, month) => month.sum > best.sum ? month : best)
      return `收得最多的是${told(best)}。${months.map(told).join('、')}${months.at(-1)!.month === dayOf().slice(0, 7) ? '（到今天）' : ''}。`
    },
  },
  average: {
    asked: `客单价多少/客人平均一次花多少钱/平均每单多少/人均消费/每笔平均多少钱/一个客人大概花多少/一单平均多少/客人平均花多少钱/平均客单/每个客人消费多少
      一个人一般花多少/平均下来一单多少钱/每位客人贡献多少/客人一次买多少钱的东西/人均多少/单价平均多少
      平均一个客人花多少钱/每个人大概消费多少/客人一般花几十块/单均多少/一个人来一次花多少/人均能到三十吗/客单价高不高/客单价是涨还是跌/平均一杯卖多少钱
      客人一次一般买多少钱/一个人平均买多少/客人出手大方吗/一桌平均多少/每次大概花多少/一单一般多少钱
      一个客人能花多少/客单多少/每个客人平均多少钱/平均一单/一个人消费几多/人均消费高吗`,
    answer: inFigures('近30天', (figures, when) => figures.sales ? `${when}平均每笔收款${money(averageSale(figures))}，共${figures.sales}笔。` : `${when}还没有收款。`),
  },
  biggest: {
    asked: `今天最大的一单多少钱/单笔最高是多少/最大一笔收款/最贵的一单/哪一单金额最大/这个月最大的一笔/收过最大的一单/最高的一单是多少
      最大一单是谁买的/最多的一笔是多少/今天最高的一笔/有没有大单/哪一笔最大
      有人一次买很多吗/金额最高的订单/最大的客单/一次花最多的是多少/哪笔钱最多/最大的一单是多少
      最贵的一笔/谁一次花得最多/哪单最大/单笔最多多少钱
      一次花得最多的`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const [most] = store.db.select({ sum: sql<number>`${received}`, at: payments.paidAt }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).orderBy(desc(sql`${received}`)).limit(1).all()
      return most ? `${name}最大的一笔是${money(most.sum)}，${dayText(dayOf(most.at!))}收的。` : `${name}还没有收款。`
    }),
  },
  busyTimes: {
    asked: `什么时候客人最多/中午还是晚上生意好/几点最忙/高峰期是几点/哪个时间段生意好/上午人多还是下午人多/什么时段最冷清/几点到几点没什么人/什么时候最忙/下午一般有生意吗/晚上几点以后没人/一天里什么时候最忙/哪个时段最闲/早上人多吗/忙的时候是几点
      周末和平时哪个好/星期几生意最好/周几人最多/周末生意怎么样/工作日和周末比/星期几最闲/周几最冷清/周末是不是更忙/星期一生意差吗/周末人多还是平时人多/一周里哪天最忙/周几最忙/哪天要多安排人手/客人一般几点来/什么点生意最旺
      哪个时段要加人/周几最适合休息/明天下午会忙吗/什么时候该多备点人/哪个时间段没生意/客人都是什么时候来/下午几点开始忙/上午有没有必要开门/晚上开到几点合适/什么时候关门合适/中午忙不忙/哪天适合放假/平时和周末差多少/早上开门早有没有用/最冷清的是哪天
      昨晚几点最忙/昨天什么时候人最多/一天中哪段时间最赚钱/上午生意好还是下午好/客人都是几点来的/晚上人多不多/要不要早点开门/几点可以关门/什么时间该多安排人/哪个钟点最清闲/几点来的人最多/周几生意好/礼拜几客人最少/周末要不要多请个人/周一能不能休息/什么时候打折比较好/什么时候人少/中午有没有必要开/周末和平时差多少
      怎么知道几点该关门/晚上十点后有生意吗/早上八点有人来吗/深夜有没有生意/开到几点划算
      哪个钟头人最多/几点钟人最多/店里周末要不要加人/晚上九点以后还有没有人买/昨天哪个时候人多/什么时候要人手/几点钟最清闲/一天哪个时候最旺/中午要不要多备人/哪个时辰生意好/下午是不是没人/什么时候去吃饭合适/放学时候人多吗/早高峰是几点
      早上九点到十点有生意吗/下午两点到四点人少吗/几点最赚钱/周末人多不多/哪天最适合搞活动/周二是不是最淡/晚上要不要留人/什么时候最该开着门/生意集中在几点/饭点人多吗/几点后就没客人了`,
    answer(asked) {
      const day = periodsIn(asked.question).find(({ from, to }) => from === to && to <= dayOf())
      return day ? byHour(asked, day) : `${byHour(asked)}${byWeekday(asked)}`
    },
  },
} satisfies Abilities
