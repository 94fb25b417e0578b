/** When the shop is busy: by hours, by parts of the day, by weekdays. */
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { payments } from '../../../sales/payments/tables'
import { type Hours, isWithin, type PartOfDay, partsOfDay } from '../../../tools/hearing/hours'
import type { Days } from '../../../tools/hearing/period'
import { money, type Records } from '../ability'
import { type Asked, lately, whenText } from '../question'
import { comers } from '../records/visits'
import { whether } from '../yes-no'
import { compare } from './compare'
import { daily } from './daily'
import { changeText, countDays, lengthOf } from './days'
import { tellPart } from './part'
import { paidBy, paidOn, type Sum, totalOf } from './receipts'

const LONG = 60

/** The last two months, or as long as it has been paid: a shop of ten days isn't measured by sixty. */
function since({ store, shop }: Asked): Days {
  const { from, to } = lately(LONG)
  const first = store.first(payments, { shopId: shop.id, state: 'success' }, 'paidAt')?.paidAt
  // Takes the later of the window's start and the day of the first successful payment. A shop
  // without any payment keeps the whole window.
  const begun = first && first > startOf(from) ? dayOf(first) : from
  // A first payment within the opening week still counts as two months. With a window from 1
  // March, a start on 7 March keeps it whole, while one on 8 March cuts it to the days since then
  // and names it by their number.
  return begun > dayAfter(from, 6) ? { name: `近${lengthOf({ from: begun, to })}天`, from: begun, to } : { name: '近两个月', from, to }
}

/**
 * Here part is the hour of the clock, 0 to 23, in rising order as paidBy returns it. An hour
 * without payments has no row at all, rather than a row of zeros.
 */
type ByHour = (Sum & { part: number })[]
/**
 * Spans are in minutes since midnight, so hour 14 is tested as 840. An hour is taken or left as a
 * whole, by its first minute.
 */
const during = (hours: ByHour, span: Pick<Hours, 'from' | 'to'>) => hours.filter(({ part }) => isWithin(part * 60, span))
/**
 * Unlike the hours, a part of the day without payments stays in the list with zero sums, so
 * callers that need a busy one filter it themselves.
 */
const partsOf = (hours: ByHour) => partsOfDay.map((part: PartOfDay) => ({ ...part, ...totalOf(during(hours, part)) }))

/** A day's sum, or what a day brings on average. */
const dailyText = (asked: Asked, sum: number, days: Days) => days.from === days.to ? money(sum) : `平均每天${money(Math.round(sum / countDays(asked, days)))}`

/** They look for a time to rest, to clean or to learn to drive. */
const QUIET = /[闲空淡差]|损失|冷清|人少|没[什有]?么?(?:人|生意)|最少|休息|歇|轮休|调休|关门|打扫|卫生|拖地|备料|进货|保养|学车|出去|吃饭|走开|影响|耽误|请假/
/**
 * Tested in byHour after the open-ended spans have had their turn, so a question that names an
 * hour to stay open until gets figures for that hour instead of a general closing time.
 */
const CLOSING = /关门|早关|打烊|收摊|收工|几点[关走]|开到几点|早点?回|几点(?:以后|过后|之后)/

/** "十点以后还有人吗" asks whether to stay open, "要不要开到十一点" for the last hour before it. */
function tellSide(asked: Asked, hours: Hours, all: ByHour, days: Days): string {
  const isUntil = /[开留]到·/.test(asked.said.about)
  // For "开到十一点" hours.from is 1380, so the span becomes 1320 to 1380, the hour from 22 to 23 that
  // staying open would add.
  const side = isUntil ? { from: hours.from - 60, to: hours.from } : hours
  // A span from midnight on means "before" some hour, and then its end is the hour to name; any
  // later start means "after".
  const isAfter = hours.from > 0
  const { takings, sales } = totalOf(during(all, side))
  const whole = totalOf(all).sales
  const share = shareOf(sales, whole)
  // The share is of the number of payments, not of the money. 4% says closing costs little, 5% to
  // 11% leaves it to the owner, and 12% or more says it is worth staying open.
  const verdict = share < 5 ? '关着也少不了多少' : share < 12 ? '不多，开不开看你累不累' : '不算少，值得开着'
  const name = isUntil ? `${side.from / 60}点到${side.to / 60}点` : `${Math.floor((isAfter ? side.from : side.to) / 60)}点以${isAfter ? '后' : '前'}`
  return `${name}平均每天收${money(Math.round(takings / countDays(asked, days)))}，占${share}%（${days.name}${whole}笔里的${sales}笔），${verdict}。`
}

/** "要不要早点关门": from which hour on next to nothing comes in. */
function tellClosing(asked: Asked, all: ByHour, days: Days): string {
  const { takings } = totalOf(all)
  // The end, 29 * 60, is five in the morning of the next day, so that takings after midnight
  // belong to the evening before.
  const after = (hour: number) => totalOf(during(all, { from: hour * 60, to: 29 * 60 })).takings
  // The first hour after which less than 8% of all takings is still to come. If 9% comes from 20
  // on and 7% from 21 on, the answer is 21. When even 23 keeps 8% or more, nothing is found and
  // the advice is to stay open.
  const late = [18, 19, 20, 21, 22, 23].find(hour => after(hour) < takings * 0.08)
  return late ? `${late}点以前别关，那之前还有生意；${late}点以后平均每天只收${money(Math.round(after(late) / countDays(asked, days)))}，那时关不可惜。` : '晚上一直有生意，早关不划算。'
}

/** "早上该几点开门": from which hour on there is something to do. */
function tellOpening(asked: Asked, all: ByHour, days: Days): string {
  const { hours: opened = '0' } = asked.shop
  const { sales } = totalOf(all)
  // A single stray payment shouldn't set the opening time, so an hour needs at least 2% of all
  // payments. Hours before five are left to the night. This relies on the rows being in order of
  // the hour.
  const first = all.find(({ part, sales: own }) => part >= 5 && shareOf(own, sales) >= 2)
  if (!first) return ''
  // Before it opens nobody can pay.
  const isFirst = first.part <= Number.parseFloat(opened)
  // The default '0' never gets its text shown here: the first hour found is at least 5, so isFirst
  // is false for a shop without opening hours.
  const earlier = isFirst ? `现在${opened.split('-')[0]}开门，更早有没有人来，要先早开半小时试一周才知道` : '更早几乎没有'
  return `${first.part}点起有生意：${first.part}点到${first.part + 1}点平均每天收${money(Math.round(first.takings / countDays(asked, days)))}，${earlier}。`
}

/** "晚上几点最忙" asks for an hour of that part. */
function tellHourWithin({ said: { about } }: Asked, { name, ...span }: Hours, all: ByHour, days: Days): string {
  // The filter in during has made a new array, so sorting in place leaves the caller's order of
  // hours alone.
  const own = during(all, span).sort((a, b) => b.sales - a.sales)
  const isQuiet = QUIET.test(about)
  // Busiest first, so the quietest is the last. As hours without payments have no row, it is the
  // quietest among those that had some.
  const found = own.at(isQuiet ? -1 : 0)
  return found ? `${name}${found.part}点到${found.part + 1}点人最${isQuiet ? '少' : '多'}，${days.name}${found.sales}笔，收款${money(found.takings)}。` : `${days.name}${name}没有收款。`
}

/** "中午忙不忙", "早上九点到十点有生意吗" */
function tellHours(asked: Asked, hours: Hours, all: ByHour, days: Days): string {
  if (/什么时候|啥时候|几点|哪个?[点时钟]/.test(asked.said.about)) return tellHourWithin(asked, hours, all, days)
  const whole = totalOf(all).sales
  // A span by the clock is summed anew by paidOn, which cuts to the minute, whereas the rows in
  // all know whole hours only.
  if (!hours.part) {
    const { takings, sales } = paidOn(asked, days)
    // Rounds to one decimal, since few payments a day would vanish in whole numbers: 100 payments
    // in 30 days give 33.3, rounded to 33, then 3.3.
    if (asked.said.counts === 'sales' && days.from !== days.to) return `平均每天大约${Math.round(sales / countDays(asked, days) * 10) / 10}笔：${days.name}${hours.name}一共${sales}笔，占${shareOf(sales, whole)}%。`
    return `${whether(asked, sales > 0, ['有', '没有'])}${days.name}${hours.name}${dailyText(asked, takings, days)}，${sales}笔，占${shareOf(sales, whole)}%。`
  }
  const told = ({ name, takings, sales }: ReturnType<typeof partsOf>[number]) => `${name}${dailyText(asked, takings, days)}（${sales}笔，占${shareOf(sales, whole)}%）`
  const busiest = partsOf(all).toSorted((a, b) => b.sales - a.sales)
  // Needs hours.part to be one of the names in partsOfDay, as the place found is used as an index
  // below.
  const place = busiest.findIndex(({ name }) => name === hours.part)
  // Only the first two places have words of their own; from the third on it's not busy.
  const verdict = ['最忙', '还行'][place] ?? '不忙'
  return `${hours.part}${verdict}：${days.name}${told(busiest[place])}${place ? `；最忙的是${told(busiest[0])}` : ''}。`
}

/** "中午还是晚上生意好" */
function compareHours(asked: Asked, sides: Hours[], all: ByHour, days: Days): string {
  const whole = totalOf(all).sales
  const sums = sides.map(side => ({ ...side, ...totalOf(during(all, side)) }))
  const [best, next] = sums.toSorted((a, b) => b.takings - a.takings)
  // The gap is spread over the days like the sums beside it, unless it is a single day. 60000
  // against 45000 fen over 30 days gives 500 fen a day.
  const more = asked.said.wants.difference ? `，多${money(Math.round((best.takings - next.takings) / (days.from === days.to ? 1 : countDays(asked, days))))}` : ''
  return `${best.name}好${more}：${days.name}${sums.map(({ name, takings, sales }) => `${name}${dailyText(asked, takings, days)}（${sales}笔，占${shareOf(sales, whole)}%）`).join('，')}。`
}

/**
 * Loads the whole day by hours once and hands it to the teller that fits the question. The tests
 * run from the special to the general, and what none of them takes gets the overview of parts and
 * hours at the end.
 */
function byHour(asked: Asked, span = since(asked)): string {
  const { shop, said: { about, hours, sides } } = asked
  const days = { ...span, name: whenText(asked.but({ hours: undefined }), span) }
  // The hours asked for are taken out, because the shares need the whole day to be measured
  // against. Other limits, such as weekdays, stay in force.
  const all = paidBy<number>(asked.but({ hours: undefined }), days, 'hour')
  // The code below takes the first of the sorted rows without asking, so an empty result has to
  // end here.
  if (!all.length) return `${days.name}还没有收款，看不出什么时候忙。`
  // An open-ended span, up to some hour or from one on, and not a named part of the day. On a
  // single day it passes on to the later tests, since tellSide speaks of averages.
  const isSide = hours && !hours.part && (hours.from === 0 || /后$/.test(hours.name) || /[开留]到·/.test(about))
  if (isSide && days.from !== days.to) return tellSide(asked, hours, all, days)
  if (CLOSING.test(about)) return tellClosing(asked, all, days)
  if (about.includes('开门')) return tellOpening(asked, all, days)
  if (sides.length) return compareHours(asked, sides, all, days)
  if (hours) return tellHours(asked, hours, all, days)
  if (/每个?(?:小时|钟头|钟点|点)/.test(about)) return `${days.name}每个钟点：${all.map(({ part, sales, takings }) => `${part}点${sales}笔${money(takings)}`).join('，')}。`
  const parts = partsOf(all).filter(({ sales }) => sales).sort((a, b) => b.sales - a.sales)
  // Sorts a copy, as all still has to be in order of the clock.
  const busiest = all.toSorted((a, b) => b.sales - a.sales)[0]
  const most = `${parts[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多`
  // Number.parseFloat stops at the colon, so "07:30-22:00" becomes 7 and 22. Closing after
  // midnight is written past 24, as in the default 29:00.
  const [opens, closes] = (shop.hours ?? '05:00-29:00').split('-').map(Number.parseFloat)
  // The hour of opening is left out, as it may be open for a part of it. A single day names no
  // quietest hour.
  const quiet = days.from === days.to ? undefined : all.filter(({ part }) => part > opens && part < closes).sort((a, b) => a.sales - b.sales).at(0)
  const least = quiet ? `${quiet.part}点到${quiet.part + 1}点人最少` : ''
  return `${days.name}${(QUIET.test(about) ? [least, most] : [most, least]).filter(Boolean).join('；')}。${parts.map(({ name, sales, takings }) => `${name}${sales}笔${money(takings)}`).join('、')}。`
}

/**
 * Sunday comes first, to match both getDay and the weekday number that SQLite's strftime gives.
 */
const WEEKDAYS = '日一二三四五六'

function byWeekday(asked: Asked): string {
  const { said: { about, days: named, wants, hours, weekdays: chosen } } = asked
  // Two weeks or less hold too few of each weekday to rank them, so such a span gives way to the
  // usual window.
  const long = named.find(one => !one.weekdays && lengthOf(one) > 2 * 7)
  const span = long ?? since(asked)
  // Without the weekday limit all seven can be ranked against each other. Hours stay in, so a
  // question about evenings ranks evenings.
  const days = paidBy<number>(asked.but({ weekdays: undefined }), span, 'weekday').sort((a, b) => b.takings - a.takings)
  if (!days.length) return `${span.name}还没有收款，看不出哪天忙。`
  // "周一到周五哪天最淡" asks among these alone.
  const among = (chosen?.days.length ?? 0) > 2 ? chosen!.days : named.find(({ weekdays }) => (weekdays?.length ?? 0) > 2)?.weekdays
  if (among && /哪/.test(about)) {
    // The filter keeps the falling order of takings, so the least is the last.
    const own = days.filter(({ part }) => among.includes(part))
    const [best] = QUIET.test(about) || wants.best === 'least' ? own.slice(-1) : own
    return `周${WEEKDAYS[best.part]}，${span.name}这几天里收得最${best === own[0] ? '多' : '少'}：${own.map(({ part, takings }) => `周${WEEKDAYS[part]}${money(takings)}`).join('，')}。`
  }
  const isWeekend = ({ part }: { part: number }) => part === 0 || part === 6
  // How many of each day of the week there were.
  const there = Array.from({ length: lengthOf(span) }, (_, ago) => new Date(`${dayAfter(span.to, -ago)}T12:00`).getDay())
  // Divides by the calendar days of those weekdays in the span, paid or not: 90000 fen over nine
  // Saturdays make 10000. A weekday without any payment has no row and isn't counted, so a weekly
  // closing day doesn't lower the average. The || 0 catches the NaN of an empty list.
  const average = (own: typeof days) => Math.round(totalOf(own).takings / there.filter(weekday => own.some(({ part }) => part === weekday)).length) || 0
  // Reads part, which is declared two lines further down, so it must not be called before that.
  const name = ({ part: weekday }: { part: number }) => `周${WEEKDAYS[weekday]}${part}`
  const [weekend, workdays] = [average(days.filter(isWeekend)), average(days.filter(day => !isWeekend(day)))]
  const part = hours?.name ?? ''
  const beside = `周末${part}平均每天${money(weekend)}，平时${part}每天${money(workdays)}`
  const weekday = chosen?.days ?? named.find(({ weekdays }) => weekdays)?.weekdays
  // "上周周末比平时多吗" asks first of that one.
  const own = chosen && named[0] && named[0].to <= dayOf() && countDays(asked, named[0]) ? `${whenText(asked, named[0])}${dailyText(asked, paidOn(asked, named[0]).takings, named[0])}。` : ''
  if (weekday?.length === 2 || /工作日|平时|平常/.test(about)) {
    // A yes or no is given where they ask for more or busier; equal averages count as no.
    const isMore = wants.yesNo && /忙|多|好/.test(about) ? weekend > workdays ? '是的，' : '没有，' : ''
    return `${own}${isMore}周末${part}比平时${changeText(weekend, workdays)}：${beside}。`
  }
  // With no weekday chosen the test is undefined for each row and the place is -1, which leads to
  // the general ranking below.
  const place = days.findIndex(({ part }) => weekday?.includes(part))
  if (place >= 0) return `${name(days[place])}平均每天收${money(average([days[place]]))}，在一周里从多到少排第${place + 1}；最多的是${name(days[0])}，最少的是${name(days.at(-1)!)}。`
  const [least, most] = [name(days.at(-1)!), name(days[0])]
  return `${long ? `${long.name}` : ''}一周里${QUIET.test(about) ? `${least}收得最少，${most}最多` : `${most}收得最多，${least}最少`}。${beside}。`
}

export const hours = {
  busyTimes: {
    // Decides which way of counting answers the question. The order matters: shares and
    // comparisons go first, because they name hours or weekdays too and would otherwise be caught
    // by the tests for those.
    answer(asked) {
      const { said: { about, days, wants, hours, weekdays, sides } } = asked
      if (wants.share && (hours ?? weekdays)) return tellPart(asked)
      if (wants.comparison && days.length > 1 && !sides.length && !/工作日|平时|平常/.test(about) || asked.said.weekdaySides.length) return compare(asked)
      // "周二下午一般有多少客人"
      const weekday = days.find(({ weekdays }) => weekdays)
      if (wants.people && wants.usual && (hours ?? weekday)) {
        // "上个周二" loses its "上个", and the day becomes a limit on weekdays, so the visits of
        // Tuesdays in general are counted instead of one date.
        return comers.visits.answer(asked.but(weekday ? { days: [], weekdays: { name: weekday.name.replace(/[上这]个/, ''), days: weekday.weekdays! } } : {}))
      }
      // Who asks for a day of the week wants no hours, and the other way round.
      const isOfWeek = days.some(({ weekdays }) => weekdays) || /周|星期|礼拜|哪[一两三几]?天|平时|工作日/.test(about) || wants.day
      const isWeekendBesideWork = (weekdays?.days.length === 2 || days.some(({ weekdays }) => weekdays?.length === 2)) && /工作日|平时|平常/.test(about)
      if (weekdays && !hours && !isWeekendBesideWork && /一天|每天|多少钱/.test(about)) return daily.daily.answer(asked)
      if (isWeekendBesideWork || isOfWeek && !hours && !/几点|时候|时段/.test(about)) return byWeekday(asked)
      // "周末晚上忙不忙" asks of all weekends.
      const usual = days.find(({ weekdays }) => weekdays)
      if (usual) return byHour(asked.but({ days: [], weekdays: { name: usual.name.replace(/[上这]个/, ''), days: usual.weekdays! } }))
      const day = days.find(({ to }) => to <= dayOf())
      // What they decide on for today goes by other days.
      const isKnown = day && !/要不要|该不该|能不能|可以/.test(about) && paidOn(asked, day).sales > 0
      // The hours are dropped for this check, so an empty afternoon on a day with other payments
      // isn't reported as a day without records.
      const isOver = day && !isKnown && day.to < dayOf() && !/会|要/.test(about) && !paidOn(asked.but({ hours: undefined }), day).sales
      // Of a single product only its day is known.
      const isOfOne = hours ?? sides.length ? asked.goods?.called : undefined
      // Passing undefined lets byHour fall back on its default span, so a day without figures is
      // answered from the last two months.
      return `${isOfOne ? `${isOfOne}几点卖的没有记录，只有全店的：` : ''}${isOver ? `${day.name}没有收款记录。` : ''}${byHour(asked, isKnown ? day : undefined)}`
    },
  },
} satisfies Records
