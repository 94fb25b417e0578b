/** The days of the coming months on which shops do more business; those of the lunar calendar are looked up in it. */
import { DAY, dayAfter, dayOf } from './town-time'

interface Festival { day: string; name: string; desc: string }
interface MarketingDay extends Festival { daysLeft: number }

/** Month and day. */
const solar: Record<string, [name: string, desc: string]> = {
  '1-1': ['元旦', '新年第一波客流'], '2-14': ['情人节', '两个人的消费'], '3-8': ['妇女节', '女性消费高峰'], '5-1': ['劳动节', '假期出行'], '6-1': ['儿童节', '亲子消费'],
  '9-10': ['教师节', '谢师礼'], '10-1': ['国庆节', '黄金周大促'], '11-11': ['双十一', '囤券的日子'], '12-25': ['圣诞节', '年轻人聚会'],
}
const lunar: Record<string, [name: string, desc: string]> = {
  '1-1': ['春节', '全年最大的客流'], '1-15': ['元宵节', '全家一起出门'], '5-5': ['端午节', '走亲访友'], '7-7': ['七夕', '情侣消费旺季'], '8-15': ['中秋节', '礼盒营销机会'], '9-9': ['重阳节', '陪长辈出门'],
}
export const festivals = [...Object.values(solar), ...Object.values(lunar)].map(([name]) => name)

/** The new moon of that day comes four minutes before midnight; the runtime's calendar counts its month from the next day. */
const [FROM, UNTIL] = ['2027-02-06', '2027-03-08']
const asCounted = (day: string) => Date.parse(`${day >= FROM && day < UNTIL ? dayAfter(day, 1) : day}T12:00+08:00`)
const lunarDate = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric', timeZone: 'Asia/Shanghai' })

const WITHIN = 150

const years = new Map<number, Festival[]>()

function festivalsOf(year: number): Festival[] {
  const known = years.get(year) ?? lookUp(year)
  years.set(year, known)
  return known
}

let kept: { today: string; days: MarketingDay[] } | undefined

/** From the beginning of last year to the end of the next one. The cruise asks for each member, and a question may name a hundred festivals. */
function around(today: string): MarketingDay[] {
  const year = Number(today.slice(0, 4))
  if (kept?.today !== today) kept = { today, days: [year - 1, year, year + 1].flatMap(festivalsOf).map(festival => ({ ...festival, daysLeft: daysBetween(today, festival.day) })) }
  return kept.days
}

export const comingDays = (today = dayOf()): MarketingDay[] => around(today).filter(({ daysLeft }) => daysLeft >= 0 && daysLeft < WITHIN)
/** The last one that there was, today's too. */
export const lastFestival = (name: string, today = dayOf()): string => around(today).findLast(festival => festival.name === name && festival.daysLeft <= 0)!.day
/** The next one, today's too. */
export const nextFestival = (name: string, today = dayOf()): MarketingDay => around(today).find(festival => festival.name === name && festival.daysLeft >= 0)!

/** As people call some of them. */
const spoken: Record<string, string> = { 过年: '春节', 五一: '劳动节', 六一: '儿童节', 三八: '妇女节', 双11: '双十一', 圣诞: '圣诞节', 国庆: '国庆节', 中秋: '中秋节', 端午: '端午节', 元宵: '元宵节', 重阳: '重阳节' }
export const festivalCalled = (said: string): string => spoken[said] ?? said
export const festivalNames = [...festivals, ...Object.keys(spoken)]

function lookUp(year: number): Festival[] {
  const days = Array.from({ length: 366 }, (_, index) => dayAfter(`${year}-01-01`, index)).filter(day => day.startsWith(String(year)))
  return days.flatMap(day => {
    const parts = Object.fromEntries(lunarDate.formatToParts(asCounted(day)).map(({ type, value }) => [type, value]))
    const found = [solar[`${Number(day.slice(5, 7))}-${Number(day.slice(8))}`], lunar[`${parts.month}-${parts.day}`]]
    return found.flatMap(festival => festival ? [{ day, name: festival[0], desc: festival[1] }] : [])
  })
}

const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / DAY)

/** Days until a birthday, which may be in the next year. */
export function daysUntil(birthday: string | undefined, today = dayOf()): number {
  if (!birthday) return Infinity
  const day = birthday.slice(5, 10)
  const year = Number(today.slice(0, 4)) + Number(day < today.slice(5))
  return daysBetween(today, `${year}-${day}`)
}
