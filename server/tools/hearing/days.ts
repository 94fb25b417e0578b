/** How people name days: each way to say it, and which days it means. */
import { dateRows } from './days/dates'
import { festivalRows } from './days/festivals'
import { type Row, WEEK } from './days/found'
import { spanRows } from './days/spans'
import { weekRows } from './days/weeks'

/** "比再前一个周末" is the one before that which was just named. */
const before: Row = [`(?:再|往)*[前上]一个?(周末|${WEEK}|月|天)(?![一二三四五六日天])`, ([unit], today) => {
  const last = { 月: '上个月', 天: '昨天', 周末: '上个周末' }[unit] ?? '上周'
  const { said, days } = dayPatterns.find(({ said }) => last.search(said) >= 0)!
  const [name, from, to] = days(new RegExp(said.source).exec(last)!.slice(1), today)
  return [name, from, to, 'before']
}]

/** The first row that fits a place of the sentence counts there. */
export const dayPatterns = [...festivalRows, ...dateRows, before, ...weekRows, ...spanRows].map(([said, days]) => ({ said: new RegExp(said, 'g'), days }))
