/** What the shop was paid: how much, when, and beside other days. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { cardMoves } from '../cards/tables'
import { averageSale, shopFigures, sumOf } from '../figures'
import { NUMBER, numberOf } from '../hearing/numbers'
import { endOfMonth, type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import * as spoken from '../product-editing/spoken-number'
import { products } from '../products/tables'
import type { Shop } from '../shops/tables'
import type { Store } from '../store'
import { DAY, dayAfter, dayOf, monthOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'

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

function compare(asked: Asked): string {
  const { store, shop, question, before: earlierQuestion = '' } = asked
  // "这两个礼拜天" are the last two that there were.
  const [twice] = periodsIn(/两个?((?:周|星期|礼拜)[一二三四五六日天])/.exec(question)?.[1] ?? '')
  const own = twice ? [twice, { name: `上一个${twice.name}`, from: dayAfter(twice.from, -7), to: dayAfter(twice.to, -7) }] : periodsIn(question)
  // "比前天多还是少" after a question about yesterday compares these two.
  const named = own.length === 1 ? [...own, ...periodsIn(earlierQuestion).filter(({ from }) => from !== own[0].from)] : own
  const [first = { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() }, second = first.to < dayOf() && /比|跟|和|不如/.test(question) ? nowBeside(first) : before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  const [later, earlier] = first.from < second.from ? [second, first] : [first, second]
  if (later.from > dayOf()) return `${later.name}还没到，到时候再比。${earlier.name}收款${money(shopFigures(store, shop.id, earlier.from, earlier.to, { byDay: false }).takings)}。`
  if (later.from === dayOf() && earlier.from === earlier.to && /这个?(?:时候|点|钟点|时间)|这会儿/.test(question)) {
    const [now, then] = [later, earlier].map(({ from }) => untilNow(asked, from))
    return `今天到现在比${earlier.name}这个时候${changeText(now.sum, then.sum)}：${money(now.sum)}（${now.count}笔）对${money(then.sum)}（${then.count}笔）。`
  }
  const figuresIn = ({ from, to }: Pick<Period, 'from' | 'to'>) => shopFigures(store, shop.id, from, to, { byDay: false })
  const [length, lengthBefore] = [daysOf(later), daysOf(earlier)]
  // A week that has only begun is compared with as many days.
  const isPart = length > 1 && length < lengthBefore
  const [now, then] = [figuresIn(later), figuresIn(isPart ? { from: earlier.from, to: dayAfter(earlier.from, length - 1) } : earlier)]
  const isToday = length === 1 && later.to === dayOf()
  return `${later.name}${isToday ? '到现在' : ''}比${earlier.name}${isPart ? `的头${length}天` : isToday ? '全天' : ''}${changeText(now.takings, then.takings)}：${money(now.takings)}（${now.sales}笔）对${money(then.takings)}（${then.sales}笔）。`
    + (isToday ? '今天还没过完。' : '')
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

/** "十点以后还有人吗" asks for one side of an hour. */
function afterHour({ question }: Asked, hours: ReturnType<typeof byTime>): string {
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(以?后|过后|之后|以?前|之前|再开|才开|开门)`).exec(question)
  if (!found) return ''
  const named = numberOf(found[1])
  const isAfter = found[2].includes('后')
  const hour = named < 12 && (isAfter && /晚|夜|下午|关|打烊/.test(question) || named < 6) ? named + 12 : named
  const isIn = ({ part }: { part: number }) => isAfter ? part >= hour || part < 5 : part < hour && part >= 5
  const all = hours.reduce((sum, { count }) => sum + count, 0)
  const count = hours.filter(isIn).reduce((sum, { count }) => sum + count, 0)
  const daily = Math.round(hours.filter(isIn).reduce((all, { sum }) => all + sum, 0) / 60)
  const share = Math.round(count / all * 100)
  return `${hour}点以${isAfter ? '后' : '前'}平均每天收${money(daily)}，占${share}%（近两个月${all}笔里的${count}笔），${share < 5 ? '关着也少不了多少' : share < 12 ? '不多，开不开看你累不累' : '不算少，值得开着'}。`
}

/** "要不要早点关门": from which hour on next to nothing comes in. */
function lateHours({ question }: Asked, hours: ReturnType<typeof byTime>): string {
  if (!/关门|早关|打烊|收摊|收工|几点[关走]|早点?回/.test(question)) return ''
  const all = hours.reduce((sum, hour) => sum + hour.sum, 0)
  const after = (hour: number) => hours.filter(({ part }) => part >= hour || part < 5).reduce((sum, hour) => sum + hour.sum, 0)
  const late = [18, 19, 20, 21, 22, 23].find(hour => after(hour) < all * 0.08)
  return late ? `${late}点以前别关，那之前还有生意；${late}点以后平均每天只收${money(Math.round(after(late) / 60))}，那时关不可惜。` : '晚上一直有生意，早关不划算。'
}

function byHour(asked: Asked, period = LATELY()): string {
  const hours = byTime(asked, hourOf, period)
  const side = hours.length ? afterHour(asked, hours) || lateHours(asked, hours) : ''
  if (side) return side
  if (/每个?(?:小时|钟头|钟点|点)/.test(asked.question)) return `${period.name}每个钟点：${hours.toSorted((a, b) => a.part - b.part).map(({ part, sum, count }) => `${part}点${count}笔${money(sum)}`).join('，')}。`
  if (!hours.length) return `${period.name}还没有收款，看不出什么时候忙。`
  const day = partsOf(hours).filter(({ count }) => count).sort((a, b) => b.count - a.count)
  const busiest = hours.toSorted((a, b) => b.count - a.count)[0]
  return `${period.name}${day[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多；${day.length > 1 ? `${day.at(-1)!.name}最闲。` : ''}${day.map(({ name, sum, count }) => `${name}${count}笔${money(sum)}`).join('、')}。`
}

/** "晚上七点到九点" means those two hours. */
function hoursIn(question: string): [from: number, to: number] | undefined {
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(?:到|至|-)(${NUMBER})点`).exec(question)
  if (!found) return undefined
  const [from, to] = found.slice(1).map(numberOf)
  const isLate = /晚|下午|夜/.test(question) && from < 12 || from < 6
  return isLate ? [from + 12, to + 12] : [from, to < from ? to + 12 : to]
}

/** "昨晚收入" asks for a part of one day. */
function tellPart(asked: Asked): string | undefined {
  const { name, from, to } = periodIn(asked.question.replace(new RegExp(`(?:${NUMBER})点`, 'g'), ''), { usual: '今天', opened: '' })
  const hours = hoursIn(asked.question)
  if (hours) {
    const within = byTime(asked, hourOf, { name, from, to }).filter(({ part }) => part >= hours[0] && part < hours[1])
    return `${name}${hours[0]}点到${hours[1]}点收款${money(within.reduce((all, { sum }) => all + sum, 0))}，共${within.reduce((all, { count }) => all + count, 0)}笔。`
  }
  const part = from === to ? partsOf(byTime(asked, hourOf, { name, from, to })).find(({ said }) => said.test(asked.question)) : undefined
  return part && `${name}${part.name}收款${money(part.sum)}，共${part.count}笔。`
}

/** "雇个早班四千一个月，养得起不": what that part of the day brings in a month. */
function tellWage(asked: Asked): string | undefined {
  const named = new RegExp(spoken.NUMBER, 'g')
  const wage = Math.max(0, ...(asked.question.replace(/一?个月/g, '').match(named) ?? []).map(spoken.numberOf))
  const part = partsOf(byTime(asked, hourOf)).find(({ name, said }) => said.test(asked.question) || asked.question.includes(name[0]))
  if (wage < 500 || !part || !/[雇请招养]|工资|班/.test(asked.question)) return undefined
  const month = Math.round(part.sum / 2)
  return `${month > 3 * wage * 100 ? '养得起' : month > wage * 100 ? '很勉强，料钱还没减' : '养不起'}：${part.name}一个月大约收${money(month)}（${Math.round(part.count / 2)}笔），工资要${wage}元。`
}

function byWeekday(asked: Asked): string {
  const days = byTime(asked, sql<number>`cast(strftime('%w', ${payments.paidAt}, '+8 hours') as integer)`).sort((a, b) => b.sum - a.sum)
  if (!days.length) return ''
  const isWeekend = ({ part }: { part: number }) => part === 0 || part === 6
  const average = (own: typeof days, all: number) => money(Math.round(own.reduce((sum, day) => sum + day.sum, 0) / (60 * all / 7)))
  const name = ({ part }: { part: number }) => `周${'日一二三四五六'[part]}`
  return `一周里${name(days[0])}收得最多，${name(days.at(-1)!)}最少。周末平均每天${average(days.filter(isWeekend), 2)}，平时每天${average(days.filter(day => !isWeekend(day)), 5)}。`
}

function tellDays({ name, from, to }: Period, { store, shop }: Asked): string {
  const { takings, sales } = shopFigures(store, shop.id, from, to, { byDay: false })
  // Who counts his payments misses what cards brought.
  return sales || name === '今天' ? `${name}收款${money(takings)}，共${sales}笔${tellCards(store, shop, from, to)}。` : `${name}没有收款记录。`
}
const tellTakings = within('今天', tellDays)

function tellCards(store: Store, shop: Shop, from: string, to: string): string {
  const { paid } = store.db.select({ paid: sql<number>`coalesce(sum(${cardMoves.paid}), 0)` }).from(cardMoves)
    .where(and(eq(cardMoves.shopId, shop.id), gte(cardMoves.at, startOf(from)), lt(cardMoves.at, startOf(dayAfter(to, 1))))).get()!
  return paid ? `，其中卖会员卡和充值${money(paid)}` : ''
}

/** "周六和周日一共多少" wants both, and what they make together. */
function tellSeveral(asked: Asked): string | undefined {
  const { store, shop, question } = asked
  const all = periodsIn(question)
  if (all.length < 2) return undefined
  // "这礼拜的钱，礼拜一到现在" names one span, and what it lies in.
  const holds = (one: Period, other: Period) => one.from <= other.from && other.to <= one.to
  const named = all.filter((one, index) => !all.some((other, at) => at !== index && holds(one, other) && (at > index || !holds(other, one))))
  if (named.length === 1) return tellDays(named[0], asked)
  // A day that lies in two of them would be counted twice, and "月的15号" is a part of it.
  if (/[月周期拜年]的/.test(question) || named.some((one, index) => named.slice(index + 1).some(other => one.from <= other.to && other.from <= one.to))) return '没听准是哪几天。说成“12月1日到12月10日”这样，我再算。'
  const told = named.map(({ name, from, to }) => ({ name, ...shopFigures(store, shop.id, from, to, { byDay: false }) }))
  return `一共${money(told.reduce((all, { takings }) => all + takings, 0))}：${told.map(({ name, takings, sales }) => `${name}${money(takings)}（${sales}笔）`).join('，')}。`
}

/** A day that has only begun says little by itself. */
const tellYesterday = ({ store, shop }: Asked) => `昨天全天${money(shopFigures(store, shop.id, dayAfter(dayOf(), -1), dayAfter(dayOf(), -1), { byDay: false }).takings)}。`

/** What came in is no profit. */
const tellCost = ({ question }: Asked) => /[赚挣落]|利润/.test(question) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''

const WEEKS = 4

/** What a day had brought by this time. */
const untilNow = ({ store, shop }: Asked, date: string) => store.db.select({ sum: sql<number>`coalesce(sum(${received}), 0)`, count: sql<number>`count(*)` }).from(payments)
  .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(date)), lt(payments.paidAt, new Date(Date.parse(startOf(date)) + Date.now() - Date.parse(startOf(dayOf()))).toISOString()))).get()!

/** Beside the same weekday of the weeks before; a day that isn't over, up to the same time. */
function judge(asked: Asked): string {
  const { store, shop, question, before: earlier = '' } = asked
  const [day = { name: '今天', from: dayOf(), to: dayOf() }] = periodsIn(`${question} ${earlier}`)
  if (/哪一?天/.test(question)) return takings.daily.answer(asked)
  if (day.from !== day.to) return compare(asked)
  if (day.from > dayOf()) return `${day.name}还没到，${tellUsual(asked, day)}`
  const isToday = day.from === dayOf()
  const on = (date: string) => {
    if (isToday) return untilNow(asked, date)
    const { takings: sum, sales: count } = shopFigures(store, shop.id, date, date, { byDay: false })
    return { sum, count }
  }
  const own = on(day.from)
  const usual = Array.from({ length: WEEKS }, (_, week) => on(dayAfter(day.from, -7 * (week + 1))).sum).reduce((all, sum) => all + sum, 0) / WEEKS
  const change = usual ? Math.round((own.sum / usual - 1) * 100) : 0
  const verdict = Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `不算差，比平时多${change}%` : `确实比平时少${-change}%`
  return `${day.name}${isToday ? '到现在' : day.name.includes('月') ? '' : `（${dayText(day.from)}）`}收款${money(own.sum)}，共${own.count}笔${isToday ? '' : tellCards(store, shop, day.from, day.to)}；前${WEEKS}个${weekdayOf(day.from)}${isToday ? '到这个钟点' : ''}平均${money(Math.round(usual))}：${verdict}。`
    + (isToday ? '系统没有坏，到账一笔记一笔。' : change < -9 ? '原因记录里看不出来，天气、假期和附近的活动你更清楚。' : '')
}

const weekdayOf = (day: string) => `周${'日一二三四五六'[new Date(`${day}T12:00`).getDay()]}`

/** "周三一般卖多少". */
function tellWeekday(asked: Asked): string | undefined {
  const [day] = periodsIn(asked.question)
  return day?.from === day?.to && /^周/.test(day?.name ?? '') && /一般|平时|通常|平均|往常/.test(asked.question) ? tellUsual(asked, { from: dayAfter(day.from, 7) }) : undefined
}

/** What such a day usually brings, for who has to prepare for it. */
function tellUsual({ store, shop }: Asked, { from }: Pick<Period, 'from'>): string {
  const before = Array.from({ length: WEEKS }, (_, week) => dayAfter(from, -7 * (week + 1 + Math.floor(Math.max(0, (Date.parse(from) - Date.parse(dayOf())) / DAY / 7)))))
  const figures = before.map(day => shopFigures(store, shop.id, day, day, { byDay: false }))
  const mean = (name: 'sales' | 'takings') => Math.round(figures.reduce((all, day) => all + day[name], 0) / WEEKS)
  return `前${WEEKS}个${weekdayOf(from)}平均${mean('sales')}笔，收款${money(mean('takings'))}。`
}

const dayText = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`
const dayWithWeekday = (day: string) => `${dayText(day)}${weekdayOf(day)}`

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
      下午三点到五点卖了多少/昨天下午卖了多少
      昨晚上一共搞了几个钱/报个数今天的/从早上到现在进了多少/今天柜台上收了几个/这个点做到多少了/上礼拜五的营业额报一下/五号那天进账/开门到现在几单了/今天赚没赚到饭钱/昨天的总数/月初到现在收了几多/中秋那天做了多少生意/今儿扫码扫进来多少/今天做成几个生意了/前两天合起来多少
      昨天我不在店里卖得怎么样啊/看一下昨天账上进了好多/双十二那天到底卖了多少来着/过去三天的营业额给我/我老婆问昨天多少钱/昨天的业绩拍给我看/今天有没有超过三百/前天晚上进账多少/这周一共收到几多钱/合计一下上周/从一号到今天收了多少/总流水/今天收到现在几多笔了
      昨天一天下来到手几个子儿/给我爸报一下上周的营业额/周五晚上收了多少/冬至那天生意多少钱/今天的战绩/昨天破五百没/礼拜三跟礼拜四一起多少/今早卖了几个钱/上个月总的/今天挣了几个/我们这礼拜做了多少/年初到现在一共/看看昨天的成绩/今天到目前为止有几个客人付了钱/双休日收了多少
      周三一般卖多少/昨天晚上七点到九点多少单/我们店开了几个月了一共赚了多少
      上次搞活动那天卖了多少/昨天关店前一共多少/二十号跟二十一号各多少/礼拜天一整天收了几多/这三天每天多少加起来呢/昨天上午和下午各收多少/十二月到现在/十月份做了多少/刚开业那个月收了多少
      把今天的账发我微信/把昨天的数发给我
      昨天几单多少钱/今天有没有两百/报一下这三天/现在多少钱了/昨天晚饭那阵子收了多少/店里今天有没有进钱`,
    answer: asked => `${tellWeekday(asked) ?? tellPart(asked) ?? tellSeveral(asked) ?? `${tellTakings(asked)}${periodIn(asked.question, { usual: '今天', opened: '' }).from === dayOf() ? tellYesterday(asked) : ''}`}${tellCost(asked)}`,
  },
  judge: {
    asked: `昨天怎么这么少/上周六咋那么冷清啊/昨天怎么这么少/今天怎么才两单是不是系统坏了/为什么昨天生意那么差/今天怎么没人来/前天怎么回事只收了两百/今天这么少正常吗/昨天算好还是算差/这个点还没开张正常不/周一怎么掉这么多/星期天为什么突然多了/今天是不是特别淡/昨天怎么那么多钱/怎么到现在才几十块/今天怎么一个人都没有/上周三怎么那么惨
      三百块一天算少吗/今天怎么还没开张/昨天那个数对吗感觉不对/是不是漏记了我觉得不止这么多/今天比平常差好多怎么回事/这都几点了才三单/昨天咋个搞的这么点/大前天是不是出了什么事生意那么低/周末反而没人是为什么
      今天咋一个鬼都没得/礼拜一那天怎么就两百多块钱/我怎么觉得这两天冷冷清清的/今天这点钱算少吧/昨天是不是撞鬼了就那几单/怎么今天门口一个人影都没有/平常这时候早有人了今天咋没/今天是不是比往常慢/昨天生意好得不正常为什么/上个礼拜天怎么突然那么多人
      昨天明明人很多怎么才三百多/为啥礼拜天这么火/今天一个上午才二十几块正不正常/昨天那么忙结果钱不多为什么/我看昨天很冷清是不是/周三怎么低成那样/今天怎么还一分钱没有
      前天下大雪是不是没几个人来/今天怎么这么安静/昨天怎么突然翻倍了/今天才这么点钱是系统没记吧/那天为什么一笔都没有/十二号怎么那么低/今天的生意算正常吗/生意咋还起不来/上礼拜天怎么那么好你知道原因吗
      昨天下午怎么没什么人/今天上午怎么一个都没有/这礼拜一怎么这么惨/昨天那么冷怎么还卖了三百多/圣诞前一天怎么没人/为什么二十一号收得那么少/周末两天差这么多怎么回事
      二十号那天怎么收了八百多哪来的/上周二为啥只有十来单/十六号怎么才一百多/那天怎么多出三百块
      昨天生意算正常吗/今天有点冷清吧/这个数字是不是偏低/昨天比平常好吗`,
    answer: judge,
  },
  prepare: {
    asked: `明天要备多少货/今天备多少珍珠合适/明天要备多少料/今天下雨备多少货好/明天大概会来多少人/周末要准备多少份/明天要不要多煮一锅/后天周六备几斤肉/今天该做多少个馒头/面发多少合适/明天要不要多叫个人来帮忙/明天会忙吗/礼拜天大概能卖多少/圣诞节那天会不会很多人/今晚要准备几桌的菜/明天生意怎么样你估一下
      明天我要不要多叫个人/礼拜六备几多茶底/周日要和多少面/后天大概几单我好备料/今天外头下雨备多少商品名合适/初一要备多少货/晚上还要不要再煮一锅/明早蒸几笼/明天买几斤菜/周末要不要多进点水果
      明天周五牛奶订几箱/周日要不要多备一倍/明天准备几条鱼/要不要提前多洗点毛巾/明天大概几个客人来剪头发/今晚泡多少豆子/圣诞节那天备多少料/明天该留几个人上班
      明天是平安夜杯子够不够用要备多少/后天周末牛肉准备多少斤/明天大概做几单我好订花/今晚和多少面明早用/明天中午几个人吃饭大概/周末几个师傅上班够/小年那天该备多少货/明天早上要煮几锅茶
      几月份要开始准备过年的货/元旦三天备多少货/明天下雨少备点行不/周五下午学生放学备多少/明天要不要多泡点茶/圣诞夜要多准备几份/明早几点开始备料`,
    answer(asked) {
      const [day = { name: '明天', from: dayAfter(dayOf(), 1) }] = periodsIn(asked.question).filter(({ from }) => from >= dayOf())
      return `${day.name}可以照平时备：${tellUsual(asked, day)}天气和过节会差多少，记录里看不出来，先备八成，留一成料随时能补。`
    },
  },
  channels: {
    asked: `微信付的多还是支付宝付的多/现金收了多少/有多少是扫码付的/支付宝收了多少钱/微信收款多少/客人用什么付钱的多/现金和扫码各多少/今天微信进来多少`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const names = { wechat: '微信', alipay: '支付宝', cash: '现金' }
      const sums = store.db.select({ channel: payments.channel, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).groupBy(payments.channel).orderBy(desc(sql`2`)).all()
      return sums.length ? `${name}${sums.map(({ channel, sum, count }) => `${names[channel]}${money(sum)}（${count}笔）`).join('，')}。柜台上直接收的现金App里不记。` : `${name}还没有收款。`
    }),
  },
  summary: {
    asked: `把这个月做个总结给合伙的表哥看/帮我把今天的数据整理成一句话/给我做个月报/总结一下这个月/写个经营总结/这周的情况汇总一下/年底总结帮我写/给老板汇报一下这个月/一句话告诉我今天怎么样/简单说说最近的经营/给我个周报/数据汇总/经营报告给我看看
      跟我说说这个月总的情况/给合伙人看的数据整理一下/这周干得怎么样总结一下/今年总的怎么样
      跟我讲讲我店里现在啥情况三句话/我店里总体怎么样你说两句/把店里的情况捋一捋`,
    answer: within('近30天', (period, asked) => {
      const { store, shop } = asked
      const { takings: sum, sales, newMembers, members, days } = shopFigures(store, shop.id, period.from, period.to)
      const best = days.toSorted((a, b) => b.takings - a.takings)[0]
      const earlier = before(period)
      const then = shopFigures(store, shop.id, earlier.from, earlier.to, { byDay: false })
      const [hot] = store.all(products, { shopId: shop.id, deletedAt: null }, { order: '-sales', limit: 1 })
      return `${period.name}收款${money(sum)}，共${sales}笔，比${earlier.name}${changeText(sum, then.takings)}。`
        + `${days.length > 1 ? `最好的是${dayWithWeekday(best.day)}（${money(best.takings)}）；` : ''}${hot ? `卖得最好的是${hot.name}；` : ''}新增${newMembers}位会员，一共${members}位。`
    }),
  },
  forecast: {
    asked: `我这个月能破万吗/这个月目标能完成吗/照这样月底能收多少/这个月大概能卖多少/本月目标差多少/预计这个月营业额多少/年底前能赚到多少/能不能做到两万/下个月能卖多少/估计这个月收入
      下个月生意会怎么样/下周生意会好吗/这个月能有多少收入/预测一下下个月/按现在这样一个月能卖多少/离目标还差多少/这个月还能卖多少/今年能赚到三十万吗/明天生意怎么样/月底能有多少/估计能卖多少/年底能有多少
      我一个月能挣多少/我这个店一个月能赚几多/一个月能落几个钱/圣诞节能不能多卖点/过年生意会不会好/这个月能挣几个钱
      今年目标三十万还差多少/能不能完成目标/还差多少到一万/照现在的势头能卖多少/下个星期大概能收多少/这个月能不能超过上个月/预估一下月底
      月底能到多少/这个月能有一万五吗/估算一下这个月/下个月能收多少/明年能赚多少/能不能破纪录
      照这样过年前能不能攒到三万/这个月还能不能到一万二/按这个势头下个月多少/离我定的目标差多少/到年底还能做多少/这么下去一年能有几万/月底能凑够房租吗/这个月估计能到多少
      年前能赚够五万不/一个月下来大概多少/今年全年能做多少/按现在的速度几时能到一万/下半个月还能收几多
      按现在这个卖法一年能有多少/这个月最后能收多少/冲不冲得到一万/下个月大概什么水平/离三万还差几多/估一下元旦前能收多少
      这个月还差多少到一万/离两万还有多远
      今年能不能到两万/这个月要破纪录还差多少/照这样一天一天做到月底`,
    answer: asked => {
      const { store, shop, question } = asked
      const [today, first] = [dayOf(), monthOf(dayOf())]
      const sofar = shopFigures(store, shop.id, first, today, { byDay: false }).takings
      const daily = shopFigures(store, shop.id, dayAfter(today, -30), dayAfter(today, -1), { byDay: false }).takings / 30
      const left = daysOf({ name: '', from: today, to: endOfMonth(today) }) - 1
      const named = Math.max(0, ...(question.match(new RegExp(spoken.NUMBER, 'g')) ?? []).map(spoken.numberOf))
      if (named >= 1000 && !/年/.test(question)) {
        const missing = named * 100 - sofar
        return missing <= 0 ? `已经到了：本月收款${money(sofar)}。` : `还差${money(missing)}。本月到现在收款${money(sofar)}，剩${left}天，照近30天平均每天${money(Math.round(daily))}，月底大约${money(Math.round((sofar + daily * left) / 10000) * 10000)}，${sofar + daily * left >= named * 100 ? '够得到' : '还够不到'}。`
      }
      if (/下个?月/.test(question)) return `近30天平均每天${money(Math.round(daily))}。照这个速度，下个月大约${money(Math.round(daily * 30 / 10000) * 10000)}；过节和天气会让它变。${tellCost(asked)}`
      return `本月到现在收款${money(sofar)}，近30天平均每天${money(Math.round(daily))}。照这个速度，到月底大约${money(Math.round((sofar + daily * left) / 10000) * 10000)}。${tellCost(asked)}`
    },
  },
  compare: {
    asked: `这周和上周比怎么样/11月和12月哪个月好/上个月和这个月哪个好/今天比昨天好还是差/这个月比上个月怎么样/生意是涨了还是跌了/最近生意变好了吗/趋势怎么样/环比多少/营业额下降了吗/比以前好吗/增长了多少/是不是越来越差/比上周多还是少
      分析最近7天的经营趋势/收入是涨是跌/生意有没有进步/跟去年比呢/今天生意比昨天少了吗/营业额涨了没有/最近生意是不是下滑了/对比一下这两个月
      这个月比上个月同期呢/昨天和前天哪天好/我们是在进步还是退步/比去年同期怎么样/是涨了还是少了/这两周有变化吗/最近越来越好了吗/这个星期是不是不如上个星期/今年和去年比/上个月跟再上个月比/收入变多了吗/收款少了多少/同比增长多少/跟昨天差多少/销售额有没有上升/本周营业额下滑了吗/比昨天多卖了多少
      生意比去年好吗/比昨天怎么样/比上周呢/这个月不如上个月吗/是不是比以前差了/今天比昨天怎么样/跟上周六比呢/是涨还是跌/最近有没有好转/生意在变好还是变坏/比前几天少了吗/这周比上周少多少/上个月比这个月多吗/今年比去年多赚多少/业绩下滑了多少/最近趋势
      最近是不是客人变少了/生意是不是不如以前/客人比以前少了吗
      这个星期比上个星期强不强/钱怎么少了/收入怎么变少了/这个月是不是差一点/比上个月强吗/最近是好是坏/跟前天比咋样/两个星期比一比/今年跟去年哪个好/越做越差了吗/涨了几成
      跟去年圣诞比怎么样/这两天比前两天少吗/最近一周和前一周/今年比去年同期/今天是不是比平时差/比平时好还是差/我们生意进步了吗/生意好了还是差了/这个月涨了没
      这半个月是走上坡还是走下坡/生意比刚开张那会儿怎样/跟上个月同一天比多了还是少了/比前天多还是少/这礼拜强过上礼拜没/是往上走还是往下走/我是越做越好还是越做越差/和去年冬天比呢/两个月放一起看哪个多/少了几成/同样是周六哪个好/差了多少钱/一年比一年怎样/比起上个礼拜是赢了还是输了
      跟上上个礼拜比起来呢/我感觉越来越不行了是不是真的/这个月有没有长进/比起刚开店那阵子/现在和夏天哪个好/是多了还是少了/进步了多少/生意滑坡了吗
      最近是涨是跌给句痛快话/十一月跟十月哪个月强/这礼拜是不是输给上礼拜/今天比上个礼拜四怎样/生意起来了没有/比去年这时候/这两个星期差多少/跟以前没法比了吧/这个月有没有超过上个月
      最近什么东西涨得快
      中秋和国庆哪个卖得好/热天和冷天差多少/这个礼拜天比上个礼拜天/我是不是一天不如一天/和刚开店的时候比强了没/上半月和下半月哪个好/昨天和前天差多少
      最近好还是前阵子好/跟上礼拜比怎样/上个月好还是这个月好
      这两个礼拜天哪个好
      今天到现在比昨天这个时候多还是少`,
    answer: compare,
  },
  daily: {
    asked: `最近7天每天多少/每天卖多少/每天的营业额/这周每天的收入/哪天生意最好/最好的一天卖了多少/平均每天收多少/日均营业额/一天平均卖多少钱/哪一天最差/最近一周每天的流水/这个月哪天收得最多/单日最高多少/每天大概收多少/哪天卖得最多
      哪天客人最多/一天几单啊/帮我算算一天平均挣多少/一天能卖多少钱/每天差不多多少钱/平均一天几百块/这周哪天最好/哪天收入最高/最高的一天卖了多少/列一下每天的收入/每天的流水给我看看/一天大概赚多少/一天平均多少单/最差的一天是哪天/这个月每天卖多少/日均收入
      每天平均多少单/这周哪天最差/哪天收得最少/一天大概多少单/一天能有多少客人花钱/最近几天每天多少/每天进账多少/把这几天的营业额列出来/哪天最好/上周每天卖了多少/日流水多少/最赚钱的是哪天
      一杯都没卖出去的是哪天/没有生意的是哪天/上个月哪天卖得最多/这个月最好的一天/哪一天没开张/一天最多能卖多少/哪天赚得最多/最近十天每天多少/每天几单/一天收几百块
      一天卖不到300块的有几天/哪天送货最多/一天最多做过几个/这周哪天人最多/昨天前天大前天各多少/每一天的数字给我/哪几天比较差/最忙的一天卖多少/这个星期一到现在每天多少
      哪天破了纪录/把这个礼拜每天的数给我列一下/一天一天报给我听/历史上哪天卖得最多/最惨的是哪天/从周一开始每天多少/最近哪天超过五百/哪几天没过三百/给个每日清单/平均下来一天能有几百/一天到晚能收几个钱
      哪天卖得最猛/按天列给我/这一周每天各多少/最高一天多少钱/平均每天能收到四百不
      最近一个礼拜一天一天的账/哪天卖得最差劲/昨天和前天分别多少/每日营业额走势/一天平均卖几杯啊/每天大概接几单/平常一天几个钱
      上个月最差的是哪天那天为什么差/这个月最好的一天是星期几/哪天最旺为啥
      最差那天是几号/最好那天是几号/最高的那天是哪天
      有没有哪天一分钱没收/哪几天特别差/有没有哪天过千/最近三天每天多少`,
    answer: within('近30天', ({ name, from, to }, { store, shop, question }) => {
      const span = name === '近30天' && !/30|月/.test(question) ? { name: '近7天', from: dayAfter(to, -6) } : { name, from }
      const { days } = shopFigures(store, shop.id, span.from, to, { withVisits: false })
      // Today isn't over.
      const whole = days.filter(({ day }) => day !== dayOf())
      if (!whole.length) return `今天到现在收款${money(days[0].takings)}。`
      if (/[杯份件单笔桌]|个(?:客|人|头)/.test(question)) return `${span.name}平均每天${Math.round(sumOf(whole, 'sales') / whole.length)}笔收款，最多的一天${Math.max(...whole.map(({ sales }) => sales))}笔。一笔可能买了几份，在柜台付的不记买了什么。`
      const [best, ...others] = whole.toSorted((a, b) => b.takings - a.takings)
      const each = days.length <= 10 ? `${days.map(({ day, takings }) => `${dayText(day)}${money(takings)}`).join('、')}${whole.length < days.length ? '（今天到现在）' : ''}。` : ''
      return `${span.name}平均每天收款${money(Math.round(sumOf(whole, 'takings') / whole.length))}，最好的是${dayWithWeekday(best.day)}（${money(best.takings)}${tellCards(store, shop, best.day, best.day)}）${others.length ? `，最少的是${dayWithWeekday(others.at(-1)!.day)}（${money(others.at(-1)!.takings)}）` : ''}。${each}`
    }),
  },
  monthly: {
    asked: `今年最好的一个月是哪个月/哪个月生意最好/每个月卖多少/每月营业额/平均一个月收多少/哪个月最差/今年每个月的收入/最赚钱的月份/一个月一般能卖多少/几月份生意最好/淡季是哪几个月/旺季是什么时候/月营业额最高是多少/列一下每个月的流水/一年里哪个月好
      这几个月哪个月最好/几月份最旺/上半年哪个月好/每个月收入多少/最近半年每个月多少
      每个月的数列出来我看看/几月份淡几月份旺/去年到今年每月怎么样/哪个月最惨/一月一月报给我
      十月十一月十二月各多少/今年哪个月最旺/把每个月的营业额排一排
      我想知道这一年哪个节日生意最好`,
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
      一个客人能花多少/客单多少/每个客人平均多少钱/平均一单/一个人消费几多/人均消费高吗
      一般人进来掏多少钱/一个人头能收几块/大家每次花得多不多/进门一个人值多少钱/每单多大/客人一次大概消费几十/平均一桌吃多少/每张单子多少钱
      客人手笔大不大/来一个人能赚他几块/平均一单多少钱/人家一次买几多
      平均一个人消费几块/一单能有二十块吗/客人每回花得多还是少/每个进来的人大概买多少钱的
      平均一个人花几块钱比上个月高了没/客单价比之前低了吗`,
    answer: within('近30天', (period, { store, shop, question }) => {
      // "比上个月高了没" names only what this month is compared with.
      const [later, earlier] = /[比跟]/.test(question) && period.to < dayOf() ? [nowBeside(period), period] : [period, before(period)]
      const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(store, shop.id, from, to, { byDay: false }))
      if (!now.sales) return `${later.name}还没有收款。`
      const change = averageSale(now) - averageSale(then)
      return `${later.name}平均每笔收款${money(averageSale(now))}，共${now.sales}笔${/比|高|低|涨|跌|变/.test(question) && then.sales ? `；${earlier.name}是${money(averageSale(then))}，${change > 0 ? '高了' : '低了'}${money(Math.abs(change))}` : ''}。`
    }),
  },
  biggest: {
    asked: `今天最大的一单多少钱/单笔最高是多少/最大一笔收款/最贵的一单/哪一单金额最大/这个月最大的一笔/收过最大的一单/最高的一单是多少
      最大一单是谁买的/最多的一笔是多少/今天最高的一笔/有没有大单/哪一笔最大
      有人一次买很多吗/金额最高的订单/最大的客单/一次花最多的是多少/哪笔钱最多/最大的一单是多少
      最贵的一笔/谁一次花得最多/哪单最大/单笔最多多少钱
      一次花得最多的
      有没有人一次买过一百多的/最豪的一单/今年最大的一笔生意/有没有上千的单子/哪次收得最多一下子/单笔最大的客人是谁
      最大的单子是谁下的/一次花最多钱的那位
      这个月最大手笔的是哪单/最贵的一笔卖了多少/有过两百以上的单子没`,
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
      早上九点到十点有生意吗/下午两点到四点人少吗/几点最赚钱/周末人多不多/哪天最适合搞活动/周二是不是最淡/晚上要不要留人/什么时候最该开着门/生意集中在几点/饭点人多吗/几点后就没客人了
      我想晚点开门早上有人来买吗/中午那一个钟头能有几个人/一个星期里哪天最闲/客人都扎堆在几点/几点以后就没什么人了/哪天休息损失最小/礼拜几生意最差我想那天关门/上班高峰是几点到几点/夜里还有人买吗值不值得守着/清早那会儿忙不忙/哪个时段最好卖/饭点过后还有人没/周末是不是忙不过来/我什么时候可以去接孩子
      我想找个时间去学车哪个时段店里最清闲/晚上八点钟过后还有没有必要留两个人/几点到几点最要人手/客人一般啥时候来剪头/下雨不算一般几点没人/星期几可以让员工轮休/早市还是晚市好/什么时候去进货不耽误生意/几点以后可以收摊了
      我要去接娃四点钟走得开吗/哪天调休比较合适/晚上几点关门合适十点以后好像没什么人/早上七点开门有没有意义/几点钟排队最长/一天里头哪会儿能歇口气/哪天人手要加一个/周几去进货最好/下班那阵子人多不多/什么时候做保养机器不耽误/吃午饭那会儿人多吗
      你觉得我该不该多开一小时/要不要延长营业到十一点/早点关门会不会少赚/值不值得早上提前开
      雇个早班四千一个月早上那点生意养得起不/晚上请个人两千块划算不/我今天能早点下班吗/几点可以把店交给员工名
      我今天要不要开到十一点/圣诞夜人会多吗要不要晚点关/我一天要站十二个小时值得吗/我想看客人都在几点下单
      圣诞节那天要加人吗/明天几点开门合适/外面下雨要不要早点关门
      十点半再开会少赚多少/晚一个钟头开门损失多少/早上八点以前有生意吗
      中午来的人多还是晚上来的人多/什么时候备货不影响做生意/几点钟最适合打扫卫生/哪个时段可以少开一台机器/礼拜几适合做活动/哪天客人少我好请师傅来修/什么钟点打折不亏/一个人看店哪几个钟头忙不过来
      周末那两天平均收几多平时呢/周末和平时各收多少
      上周六晚上忙不忙/昨天中午人多吗/圣诞节多少人会来/每个月哪几天人最多/周末晚上是不是特别忙/哪个钟头客人最少/下午茶那会儿有人吗/早上头一个钟头有几个人
      生意差的时候要不要干脆早点关门省电/我要看每个小时卖多少/每个钟头几单`,
    answer(asked) {
      const wage = tellWage(asked)
      if (wage) return wage
      const day = periodsIn(asked.question).find(({ from, to }) => from === to && to < dayOf())
      if (day) return byHour(asked, day)
      // Who asks for a day of the week wants no hours, and the other way round.
      if (/周|星期|礼拜|哪一?天|平时/.test(asked.question)) return byWeekday(asked)
      return /[几半]?点|时段|时候|早|晚|中午|下午|上午|钟/.test(asked.question) ? byHour(asked) : `${byHour(asked)}${byWeekday(asked)}`
    },
  },
} satisfies Abilities
