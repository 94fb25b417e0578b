/** Today and yesterday, and longer times: "最近三天", "上个月", "二季度", "去年". */
import { dayAfter, endOfMonth, monthBefore, monthOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../numbers'
import { type Found, MONTH, monthIn, monthNamed, one, pad, type Row, WEEK, YEAR, yearMeant, yearOf } from './found'

/**
 * Days to add to today, by what stands before 天, 晚 or 早.
 */
const relative: Record<string, number> = { 大前: -3, 前: -2, 昨: -1, 今: 0, 明: 1, 后: 2, 大后: 3 }

/**
 * Today counts as one of the days, hence `1 - days`: three days on the 10th run from the 8th to
 * the 10th.
 */
const lately = (days: number, today: string): Found => [`近${days}天`, dayAfter(today, 1 - days), today, 'lately']
/**
 * Weeks have no entry, as they have three names; `lengthOf` falls back to 7 for them. "半年" is 0.5
 * × 365 = 182.5, rounded to 183 days.
 */
const unitDays: Partial<Record<string, number>> = { 天: 1, 月: 30, 年: 365 }
/** "半个月", "两周" in days. */
const lengthOf = (count = '一', unit: string) => Math.max(1, Math.round((count === '半' ? 0.5 : numberOf(count)) * (unitDays[unit] ?? 7)))

/**
 * `from` has to be the first of a month, as only the end is worked out here.
 */
const monthFound = (name: string, from: string, again?: Found[3]): Found => [name, from, endOfMonth(from), again]

/** A quarter that hasn't begun is last year's. */
function quarter(number: number, today: string): Found {
  const first = number * 3 - 2
  // In May the third quarter begins in month 7, which is later than 5, so it is taken from the
  // year before; the second begins in month 4 and stays in this year.
  const from = `${yearOf(today) - Number(first > monthIn(today))}-${pad(first)}-01`
  // The first two months of a quarter have 59 to 62 days, so 62 days after its first day is in the
  // third month whichever quarter it is: July 1 leads to September 1, and one day less would still
  // be August.
  return [`第${'一二三四'[number - 1]}季度`, from, endOfMonth(dayAfter(from, 62))]
}
/**
 * May gives 5 / 3, rounded up to 2. For "上季度" in the first quarter, 1 - 1 is 0, which `|| 4` turns
 * into the fourth, and `quarter` then puts that into last year.
 */
const quarterOf = (day: string) => Math.ceil(monthIn(day) / 3)

/** What is paid for, put off or left closed so long is to come: "延长一个月", "放假三天"; and a child is "六个月了". */
const NO_PAST = '(?<![延长租押包养住假休歇停练]|宝宝|小孩|孩子|娃|伢|毛毛|怀孕|[\\d一二两三四五六七八九十百])'

/**
 * Order matters, because the first row that fits a place counts there. "上上个月" stands above "上个月",
 * which its words contain, and "去年下半年" above the bare year, which would otherwise take "去年" alone.
 */
export const spanRows: Row[] = [
  [`${YEAR}年?底`, ([which], today) => monthFound(`${which}年底`, `${yearMeant(which, today)}-12-01`)],
  ['明后两?天', (_, today) => ['明后两天', dayAfter(today, 1), dayAfter(today, 2)]],
  [`(?:${YEAR})?([上下])半年`, ([which = '今', half], today) => {
    // Without a year in the sentence `which` is 今, and the name then leaves the year out.
    const year = yearMeant(which, today)
    return [`${which === '今' ? '' : `${which}年`}${half}半年`, `${year}-${half === '上' ? '01' : '07'}-01`, `${year}-${half === '上' ? '06-30' : '12-31'}`]
  }],
  [`(?:最近|近|过去)(${NUMBER}|半)?多?个?多?(天|${WEEK}|月|年)`, ([count, unit], today) => lately(lengthOf(count, unit), today)],
  // "一天多少单" asks for no single day, "一周三次" for no week.
  [`${NO_PAST}(?<!最.的|哪|·|[上下])(?!一天|1天|半天)(${NUMBER}|半)(?:多?个多?(?=${WEEK}|月)|[多来]?(?=天|年|${WEEK}))(天|${WEEK}|月|年)(?![一二两三四五\\d]+[次回趟])`, ([count, unit], today) => lately(lengthOf(count, unit), today)],
  ['(?:这|最近|(?<!提)前|近)几天', (_, today) => lately(7, today)],
  ['(大前|大后|前|昨|今|明|后)(?:天|晚|早|日|儿)', ([which], today) => one(`${which}天`, dayAfter(today, relative[which]))],
  ['(?<!个)月初到(?:现在|今天)|[本这当]个?月', (_, today) => monthFound('本月', monthOf(today))],
  ['现在|目前|刚才|这会儿', (_, today) => one('今天', today, 'now')],
  ['上上个?月|前个月|大上个月|再上个?月', (_, today) => monthFound('上上个月', monthBefore(today, 2))],
  ['(?<!一)下个?月', (_, today) => monthFound('下个月', dayAfter(endOfMonth(monthOf(today)), 1))],
  ['上个?月', (_, today) => monthFound('上个月', monthBefore(today))],
  [`(?<!(?<!整)个)${MONTH}月份?`, ([month], today) => monthFound(`${numberOf(month)}月`, monthNamed(numberOf(month), today), 'year')],
  ['(?<!个)第?([一二三四])季度', ([number], today) => quarter(numberOf(number), today)],
  ['([上本这])一?个?季度?', ([which], today) => quarter(quarterOf(today) - Number(which === '上') || 4, today)],
  [YEAR.replace('的?', ''), ([which], today) => {
    const year = yearMeant(which, today)
    // The whole calendar year, so for 今年 the end may lie after today.
    return [`${which}年`, `${year}-01-01`, `${year}-12-31`]
  }],
  ['全年|整年|这一年|年底(?!了)|年终|年初到(?:现在|今天)|开年以来', (_, today) => ['今年', `${yearOf(today)}-01-01`, `${yearOf(today)}-12-31`]],
]
