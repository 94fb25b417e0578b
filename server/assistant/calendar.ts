/** Days that people ask for: the lunar date, when a feast is, and how long until then. */
import { periodsIn } from '../hearing/period'
import { dayAfter } from '../town-time'

/** The first day of the first lunar year below. */
const FROM = '2026-02-17'
/** The months of each lunar year, of 30 days or of 29; 闰 is one that comes a second time. The machine's own calendar errs by a day in 2027 and 2030. */
const years = `
  大小大小小大小小大大大小 大大小大小小大小小大大小 大大大小大闰小小大小小大大小 大大小大小大小大小小大大 小大小大大小大小大小大小 小大大闰小大小大大小大小大小
  大小小大小大大小大大小大 小大小小大小大小大大大闰小大 小大小小大小大小大大小大 大小大小小大小小大大小大 大大小大小小闰大小小大小大大 大大小大小小大小小大小大
  大大小大小大小大小小大小 大大小大大闰小大小大小大小小 大小大大小大小大大小大小 小大小大小大大小大大小大 小大闰小小大小大小大大小大大 小大小小大小小大大小大大
  大小大小小大小闰小大小大大大 大小大小小大小小大小大大 大小大小大小大小小大小大 大小大大小闰大小大小小大小大 小大大小大大小大小小大小 大小大小大大小大大小大小`.trim().split(/\s+/)

const MONTHS = ['正月', '二月', '三月', '四月', '五月', '六月', '七月', '八月', '九月', '十月', '冬月', '腊月']
const ONES = [...'一二三四五六七八九']
const DAYS = [...ONES.map(one => `初${one}`), '初十', ...ONES.map(one => `十${one}`), '二十', ...ONES.map(one => `廿${one}`), '三十']

const ANIMALS = '鼠牛虎兔龙蛇马羊猴鸡狗猪'

interface LunarDay { /** "冬月十四" */ name: string; /** "马年" */ year: string }

let known: Map<string, LunarDay> | undefined
function lunarDays(): Map<string, LunarDay> {
  if (known) return known
  const days = years.flatMap((months, at) => {
    const year = `${ANIMALS[(Number(FROM.slice(0, 4)) + at - 4) % 12]}年`
    let count = 0
    return (months.match(/闰?[大小]/g) ?? []).flatMap(month => {
      const name = month.length > 1 ? `闰${MONTHS[count - 1]}` : MONTHS[count++]
      return DAYS.slice(0, month.endsWith('大') ? 30 : 29).map(day => ({ name: name + day, year }))
    })
  })
  return known = new Map(days.map((day, at) => [dayAfter(FROM, at), day]))
}
const lunarDay = (day: string): string | undefined => lunarDays().get(day)?.name

const NEW_YEAR = '正月初一'
const EVE = '除夕'
/** By the moon, or by the sun as month and day. */
const feasts: [said: RegExp, name: string, on: string][] = [
  [/除夕|年三十|三十夜/, '除夕', EVE], [/元宵|正月十五/, '元宵节', '正月十五'], [/二月二|龙抬头/, '二月二', '二月初二'], [/端午/, '端午节', '五月初五'],
  [/七夕/, '七夕', '七月初七'], [/中元|七月半/, '中元节', '七月十五'], [/中秋/, '中秋节', '八月十五'], [/重阳/, '重阳节', '九月初九'], [/腊八|腊月初八/, '腊八节', '腊月初八'],
  [/小年/, '小年（南方）', '腊月廿四'], [/春节|过年|大年初一|正月初一/, '春节', NEW_YEAR], [/元旦/, '元旦', '01-01'], [/情人节/, '情人节', '02-14'], [/妇女节|三八/, '妇女节', '03-08'],
  [/五一|劳动节/, '劳动节', '05-01'], [/六一|儿童节/, '儿童节', '06-01'], [/高考/, '高考第一天', '06-07'], [/教师节/, '教师节', '09-10'], [/国庆/, '国庆节', '10-01'], [/圣诞/, '圣诞节', '12-25'],
]

const isOn = (day: string, on: string) => /^\d/.test(on) ? day.endsWith(on) : on === EVE ? lunarDay(dayAfter(day, 1)) === NEW_YEAR : lunarDay(day) === on
const dateWords = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日星期${'日一二三四五六'[new Date(`${day}T12:00`).getDay()]}`
const A_YEAR = 400

/** "腊月二十四", as the table writes it. */
function lunarIn(question: string): string | undefined {
  const [, month, tens = '', one] = /(正月|冬月|腊月|(?<=农历|阴历|老历).{1,2}月)(初|二?十|廿|三(?=十))?([一二三四五六七八九十])(?![月天])/.exec(question) ?? []
  const day = tens === '二十' ? `廿${one}` : tens || one === '十' ? tens + one : `初${one}`
  return month && month + (day === '十' ? '初十' : day)
}

/** The feast or the day that was asked for. */
export function tellDay(question: string, today: string): string | undefined {
  const lunar = lunarIn(question)
  const [, name, on] = lunar ? [undefined, lunar, lunar] : feasts.find(([said]) => said.test(question)) ?? []
  if (name && on) {
    const away = Array.from({ length: A_YEAR }, (_, ahead) => ahead).find(ahead => isOn(dayAfter(today, ahead), on))
    if (away === undefined) return undefined
    const day = dayAfter(today, away)
    return `${name}是${day.slice(0, 4)}年${dateWords(day)}，${away ? `还有${away}天` : '就是今天'}。`
  }
  const [period] = /几号|星期几|周几|哪天|什么日子|农历/.test(question) ? periodsIn(question, today) : []
  return period && period.from === period.to && period.from !== today ? `${period.name}是${dateWords(period.from)}${lunarWords(period.from)}。` : undefined
}

/** "，农历马年冬月十四" */
export function lunarWords(day: string): string {
  const lunar = lunarDays().get(day)
  return lunar ? `，农历${lunar.year}${lunar.name}` : ''
}
