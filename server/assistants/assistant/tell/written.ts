/** What written words say to a question, whoever wrote them: yes or no, and whether that holds then, for them and for so many. */
import { read, type Said } from '../../../tools/hearing/said'

const FREE = /免费|(?<!不)含|全包|满\d+元[^，。]{0,4}送|由[^，]*准备|可以借|(?:我们?|都)带|自带工具|就免|包[退赔邮]|照赔/
const NEEDS = /需|要看|未拆|须|要(?!求)|请|只接|出示|提前|自带|自备|加收|收费|费?\d+(?:\.\d+)?元/
const GRANTS = /可|能|免费|包[退赔邮]|照赔|即赔|赔两|有|支持|送|收|含|随|换|管够|就免|也行|[也都][接做停]/
const DENIES = /勿|谢绝|别|另算|自己来|自备/
/** "不用办年卡", "大多不伤锁"; but "不合适就换" and "没做过也行" grant it all the same. */
const LACKS = /(?:不(?!限)|没|无(?!泪))(?![^，。]*(?:包|免费|也|都|可|能|换|退|修|返工|赔|就))/

/** Nothing where they say neither. Who asks for a need hears whether there is one: "要经验吗". */
export function saysYes(text: string, isNeed?: true): boolean | undefined {
  if (!isNeed) return DENIES.test(text) || LACKS.test(text) ? false : GRANTS.test(text) || undefined
  return FREE.test(text) || /不|没/.test(text) ? false : NEEDS.test(text) || undefined
}

export type When = Pick<Said, 'days' | 'weekdays' | 'hours'>

/** The days of the week that a text names. */
function weekdaysOf({ days, weekdays }: When): number[] | undefined {
  const named = days.flatMap(({ weekdays = [], from, to, ahead }) => {
    if (weekdays.length) return weekdays
    return from === to ? [new Date(`${ahead.from}T12:00`).getDay()] : []
  })
  const all = [...named, ...weekdays?.days ?? []]
  return all.length ? all : undefined
}

/** When somebody could work: "晚上", "周末". */
export const timeAsked = ({ hours, weekdays, days }: When): string | undefined =>
  hours?.name ?? weekdays?.name ?? days.find(({ weekdays }) => weekdays)?.name.replace(/[这上下]个?(?=周)/, '')

/** None of these lines names a day that is asked for, and one names another. */
export function isOtherDay(lines: string[], clauses: Said[]): boolean {
  const asked = clauses.flatMap(({ days }) => days.map(({ ahead }) => ahead))
  const named = lines.flatMap(line => read(line).days.map(({ ahead }) => ahead))
  return asked.length > 0 && named.length > 0 && !named.some(({ from, to }) => asked.some(day => from <= day.to && day.from <= to))
}

const DAY = 24 * 60

/** "工作日下午两点后可以包场" holds for no Saturday; nothing where it names no time, or they don't. */
export function holdsThen(line: string, asked: When): boolean | undefined {
  const written = read(line)
  const [days, then] = [weekdaysOf(written), weekdaysOf(asked)]
  if (days && then && !days.some(one => then.includes(one))) return false
  const hours = written.hours ?? written.sides.at(0)
  // Who comes in the evening may come at night; whether, they say themselves.
  if (!hours || !asked.hours || hours.part === '晚上' && asked.hours.part === '深夜') return days && then ? true : undefined
  const { from, to } = asked.hours
  // A night goes on after midnight.
  return [0, DAY].some(later => from + later < hours.to && hours.from < to + later)
}
