/** The times of day that people speak of. */
import { numberOf } from '../../tools/hearing/numbers'

const HOUR = 60

/** Minutes of the day, with the words that named them; none where only the day is named. */
export interface TimeOfDay { minute?: number; said: string }

const periods: [words: string, hour: number][] = [
  ['大半夜|半夜|深夜|凌晨|通宵', 0.5],
  ['一大早|清早', 6.5],
  ['明早|早上|早晨', 9],
  ['上午', 10],
  ['中午|午饭|午餐|中饭', 12],
  ['下午', 15],
  ['今晚|晚上|夜里|晚点|傍晚|晚饭|晚餐', 18.5],
]
const DAYS = /明天|后天|周末|(?:周|星期)[一二三四五六日天]/
const CLOCK = '(\\d{1,2}|[一二两三四五六七八九十]{1,3})(?:点(半)?|[:：](\\d{2}))'

/** "晚上十点半" is 22:30; "晚上" alone is supper time. */
export function timeIn(text: string): TimeOfDay | undefined {
  for (const [words, hour] of periods) {
    const said = new RegExp(`(?:${words})(?:${CLOCK})?`).exec(text)
    if (said) return { said: said[0].replace(/[午中][饭餐]/, '中午').replace(/晚[饭餐]/, '晚上'), minute: said[1] ? minuteOf(said, hour) : hour * HOUR }
  }
  const clock = new RegExp(CLOCK).exec(text)
  // "便宜一点" is no time, and "五点吃饭" is said of the afternoon.
  if (clock && clock[0] !== '一点') return { said: clock[0], minute: minuteOf(clock, numberOf(clock[1]) < EARLIEST && !text.includes('早') ? 15 : 0) }
  const day = DAYS.exec(text)
  return day ? { said: day[0] } : undefined
}

/** Who speaks of an earlier hour says that it's in the morning. */
const EARLIEST = 8

function minuteOf([, hour, half, minutes]: RegExpExecArray, period: number): number {
  return hourOfDay(numberOf(hour), period) % 24 * HOUR + (half ? 30 : Number(minutes ?? 0))
}

/** "晚上一点" is after midnight, "晚上八点" before it. */
function hourOfDay(hour: number, period: number): number {
  const night = period === 0.5 || period === 18.5
  if (hour === 12) return night ? 0 : 12
  // "中午十一点半" is before noon.
  if (period === 12 && hour > 9) return hour
  const morning = period === 18.5 ? hour < 5 : period === 0.5 ? hour < 9 : period < 12
  return morning || hour > 12 ? hour : hour + 12
}
