/** What the shop was paid: how much, by whom, and what it may come to. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { averageSale, shopFigures } from '../figures'
import { endOfMonth, type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import * as spoken from '../product-editing/spoken-number'
import { products } from '../products/tables'
import { dayAfter, dayOf, monthOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { compared, tellUsual } from './compare'
import { before, changeText, daysOf, dayText, dayWithWeekday, nowBeside, tellCards } from './days'
import { hours, tellPart } from './hours'

function tellDays({ name, from, to }: Period, { store, shop }: Asked): string {
  const { takings, sales } = shopFigures(store, shop.id, from, to, { byDay: false })
  // Who counts his payments misses what cards brought.
  return sales || name === '今天' ? `${name}收款${money(takings)}，共${sales}笔${tellCards(store, shop, from, to)}。` : `${name}没有收款记录。`
}
const tellTakings = within('今天', tellDays)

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

/** "周三一般卖多少". */
function tellWeekday(asked: Asked): string | undefined {
  const [day] = periodsIn(asked.question)
  return day?.from === day?.to && /^周/.test(day?.name ?? '') && /一般|平时|通常|平均|往常/.test(asked.question) ? tellUsual(asked, { from: dayAfter(day.from, 7) }) : undefined
}

export const takings = {
  ...compared,
  ...hours,
  takings: {
    asked: `今天卖了多少钱/营业额/收入/流水/收款/今天生意怎么样/营业额多少/昨天营业额/这个月赚了多少/上个月卖了多少/这周生意怎么样/今年一共收了多少钱/收入多少/流水多少/今天进账多少/收款多少/今天卖得怎么样/最近生意怎么样/本月营收/店里今天怎么样
      今天做了多少生意/前天挣了多少/今天开张了吗/到现在收了多少/上周业绩怎么样/昨晚收入/今天卖了多少/上星期收了多少/12月营业额/一共赚了多少/今天有进账吗/上个月业绩/去年收入/今天多少单/今天几单/昨天有几笔收款/这周成交多少笔/今天有多少笔交易/卖了几单/本月单量/昨天卖了多少单
      目前为止收了几个钱/生意咋样今天/上周六卖了多少钱/去年这时候生意怎么样/今天生意好不好/今天赚钱了没/店里进了多少钱/昨天晚上卖得好吗/这几天收入/我这个月挣了几个钱/一共做了多少单/今天成交几笔/国庆那几天卖了多少/12月20号收了多少/开张到现在多少单/这个月流水有多少/到目前卖了多少/今天收钱多少/昨天总共多少营业额/上午收了多少
      店里这个月业绩/这礼拜总收入/今天有生意吗/今天有没有开单/钱收了多少了
      生意好不好昨天/前天收入/周末收了多少/今天到账多少钱/店里今天卖得咋样/营业到现在多少钱/星期六那天卖了多少/昨天一共几单/这个月到今天多少钱/一共卖了几杯/今天卖了几杯/今天卖了几份/圣诞节那天收了多少/中秋卖了多少/今天流水/本周营业额报一下/上半年收入/今天收成怎么样/今天有没有人买东西/昨天关门前收了多少/今天做了几个客人的生意
      给我报一下昨天的账
      老板今天赚了没/上个礼拜天卖得怎样/这三天加起来多少/昨儿个卖了几多钱/上午到现在有几单/前天到今天一共多少/最近三天收入/两天加起来卖了多少
      今天有多少进账/卖了几多/今天到手多少/今天卖脱多少/昨天卖出去多少钱/给我算算今天的钱/现在卖了多少了/昨天加今天多少钱/礼拜六礼拜天一共多少/国庆七天收了多少/半个月收了多少/昨天进账几多/今天上午卖了多少/今天下午收了多少/这个月做了多少个钟/这星期一共几单/今天有几个人付钱/今天到账的钱在哪看
      店里一共收过多少钱/开店以来赚了多少
      看下最近一个月的销售情况/最近一个月卖得怎么样/销售情况/经营情况怎么样/今天做了几个客人/上个月的业绩给我看看/这几天赚了几个钱/本周情况/本月情况怎么样/给我汇报一下今天/昨天营业情况/店里现在怎么样/今天有没有卖出东西/到现在开了几单/昨天一天收入/三号到五号收了多少/礼拜三那天多少钱/今年做了多少单
      今天生意淡吗/这个月按了几多人/做了几多个客人/这个月做了多少个客人
      下午三点到五点卖了多少/昨天下午卖了多少
      昨晚上一共搞了几个钱/报个数今天的/从早上到现在进了多少/今天柜台上收了几个/这个点做到多少了/上礼拜五的营业额报一下/五号那天进账/开门到现在几单了/今天赚没赚到饭钱/昨天的总数/月初到现在收了几多/中秋那天做了多少生意/今儿扫码扫进来多少/今天做成几个生意了/前两天合起来多少
      昨天我不在店里卖得怎么样啊/看一下昨天账上进了好多/双十二那天到底卖了多少来着/过去三天的营业额给我/我老婆问昨天多少钱/昨天的业绩拍给我看/今天有没有超过三百/前天晚上进账多少/这周一共收到几多钱/合计一下上周/从一号到今天收了多少/总流水/今天收到现在几多笔了
      昨天一天下来到手几个子儿/给我爸报一下上周的营业额/周五晚上收了多少/冬至那天生意多少钱/今天的战绩/昨天破五百没/礼拜三跟礼拜四一起多少/今早卖了几个钱/上个月总的/今天挣了几个/我们这礼拜做了多少/年初到现在一共/看看昨天的成绩/今天到目前为止有几个客人付了钱/双休日收了多少
      周三一般卖多少/昨天晚上七点到九点多少单/我们店开了几个月了一共赚了多少
      上次搞活动那天卖了多少/昨天关店前一共多少/二十号跟二十一号各多少/礼拜天一整天收了几多/这三天每天多少加起来呢/昨天上午和下午各收多少/十二月到现在/十月份做了多少/刚开业那个月收了多少
      把今天的账发我微信/把昨天的数发给我
      昨天几单多少钱/今天有没有两百/报一下这三天/现在多少钱了/昨天晚饭那阵子收了多少/店里今天有没有进钱
      昨天下午啥都没卖/前天晚上收了没有
      把今天的数字念一遍`,
    answer: asked => `${tellWeekday(asked) ?? tellPart(asked) ?? tellSeveral(asked) ?? `${tellTakings(asked)}${periodIn(asked.question, { usual: '今天', opened: '' }).from === dayOf() ? tellYesterday(asked) : ''}`}${tellCost(asked)}`,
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
} satisfies Abilities
