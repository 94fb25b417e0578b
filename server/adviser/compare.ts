/** How days did beside others, and what such a day usually brings. */
import { and, eq, gte, lt, sql } from 'drizzle-orm'
import { shopFigures, sumOf } from '../figures'
import { type Period, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { before, changeText, daysOf, dayText, dayWithWeekday, nowBeside, tellCards, weekdayOf } from './days'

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
  const cards = tellCards(store, shop, later.from, later.to)
  return `${later.name}${isToday ? '到现在' : ''}比${earlier.name}${isPart ? `的头${length}天` : isToday ? '全天' : ''}${changeText(now.takings, then.takings)}：${money(now.takings)}（${now.sales}笔）对${money(then.takings)}（${then.sales}笔）。`
    + (cards ? `${later.name}${cards.slice(1)}，不算它要少一些。` : '') + (isToday ? '今天还没过完。' : '')
}

const WEEKS = 4

/** What a day had brought by this time. */
const untilNow = ({ store, shop }: Asked, date: string) => store.db.select({ sum: sql<number>`coalesce(sum(${received}), 0)`, count: sql<number>`count(*)` }).from(payments)
  .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(date)), lt(payments.paidAt, new Date(Date.parse(startOf(date)) + Date.now() - Date.parse(startOf(dayOf()))).toISOString()))).get()!

/** Beside the same weekday of the weeks before; a day that isn't over, up to the same time. */
function judge(asked: Asked): string {
  const { store, shop, question, before: earlier = '' } = asked
  const [day = { name: '今天', from: dayOf(), to: dayOf() }] = periodsIn(`${question} ${earlier}`)
  if (/哪一?天/.test(question)) return compared.daily.answer(asked)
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

/** What such a day usually brings, for who has to prepare for it. */
export function tellUsual({ store, shop }: Asked, { from }: Pick<Period, 'from'>): string {
  const before = Array.from({ length: WEEKS }, (_, week) => dayAfter(from, -7 * (week + 1 + Math.floor(Math.max(0, (Date.parse(from) - Date.parse(dayOf())) / DAY / 7)))))
  const figures = before.map(day => shopFigures(store, shop.id, day, day, { byDay: false }))
  const mean = (name: 'sales' | 'takings') => Math.round(figures.reduce((all, day) => all + day[name], 0) / WEEKS)
  return `前${WEEKS}个${weekdayOf(from)}平均${mean('sales')}笔，收款${money(mean('takings'))}。`
}

export const compared = {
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
  judge: {
    asked: `昨天怎么这么少/上周六咋那么冷清啊/今天怎么才两单是不是系统坏了/为什么昨天生意那么差/今天怎么没人来/前天怎么回事只收了两百/今天这么少正常吗/昨天算好还是算差/这个点还没开张正常不/周一怎么掉这么多/星期天为什么突然多了/今天是不是特别淡/昨天怎么那么多钱/怎么到现在才几十块/今天怎么一个人都没有/上周三怎么那么惨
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
      几月份要开始准备过年的货/元旦三天备多少货/明天下雨少备点行不/周五下午学生放学备多少/明天要不要多泡点茶/圣诞夜要多准备几份/明早几点开始备料
      这个礼拜天我要多叫个人不/周六要不要加人手`,
    answer(asked) {
      const [day = { name: '明天', from: dayAfter(dayOf(), 1) }] = periodsIn(asked.question).filter(({ from }) => from >= dayOf())
      return `${day.name}可以照平时备：${tellUsual(asked, day)}天气和过节会差多少，记录里看不出来，先备八成，留一成料随时能补。`
    },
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
} satisfies Abilities
