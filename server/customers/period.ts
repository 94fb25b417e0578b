/** Which days a merchant's question is about. */
import { dayAfter, dayOf, monthOf, weekOf } from '../town-time'

interface Period { name: string; from: string; to: string }

const newYear = (day: string, years = 0) => `${Number(day.slice(0, 4)) + years}-01-01`

type Usual = '今天' | '开店以来'

/** The first that is said counts. */
const known: [said: RegExp, name: string, days: (today: string, opened: string) => [from: string, to: string]][] = [
  [/前天/, '前天', today => [dayAfter(today, -2), dayAfter(today, -2)]],
  [/昨/, '昨天', today => [dayAfter(today, -1), dayAfter(today, -1)]],
  [/上个?(周|星期|礼拜)/, '上周', today => [dayAfter(weekOf(today), -7), dayAfter(weekOf(today), -1)]],
  [/[本这]个?(周|星期|礼拜)/, '本周', today => [weekOf(today), today]],
  [/[近一]个?(周|星期|礼拜)|(?<!\d)7天|(?<!十)七天/, '近7天', today => [dayAfter(today, -6), today]],
  [/上个?月/, '上个月', today => [monthOf(dayAfter(monthOf(today), -1)), dayAfter(monthOf(today), -1)]],
  [/[本这当]个?月/, '本月', today => [monthOf(today), today]],
  [/(?<!\d)30天|三十天|[近一]个?月/, '近30天', today => [dayAfter(today, -29), today]],
  [/去年/, '去年', today => [newYear(today, -1), dayAfter(newYear(today), -1)]],
  [/今年/, '今年', today => [newYear(today), today]],
  [/今|现在|目前/, '今天' satisfies Usual, today => [today, today]],
  [/一共|总共|累计|以来/, '开店以来' satisfies Usual, (today, opened) => [opened, today]],
]
/** Sounds like one of them, and is another. */
const finer = /大前天|上上|下个?[周月]|[周期拜][一二三四五六日天末](?!共)|[\d一二三四五六七八九十][号日]/
const other = /[年月周天日号]|星期|礼拜|季度|小时|以前|之前/

/** `usual` is meant where no time is named. One that isn't known here gives nothing. */
export function periodIn(question: string, { opened, usual, today = dayOf() }: { opened: string; usual: Usual; today?: string }): Period | undefined {
  if (finer.test(question)) return undefined
  const found = known.find(([said]) => said.test(question)) ?? (other.test(question) ? undefined : known.find(([, name]) => name === usual))
  if (!found) return undefined
  const [, name, days] = found
  const [from, to] = days(today, opened)
  return { name, from, to }
}
