/** When the shop is busy: by hours, by parts of the day, by weekdays. */
import { and, eq, gte, lt, sql } from 'drizzle-orm'
import { NUMBER, numberOf } from '../hearing/numbers'
import { type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import * as spoken from '../product-editing/spoken-number'
import { dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money } from './ability'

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
export function tellPart(asked: Asked): string | undefined {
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

export const hours = {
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
