/** How amounts, distances and times are shown. A page picks the variant; it writes no other. */

import type { Fen, Yuan } from '@/types/numbers'

/** In yuan, as a number or as its text. */
type Amount = Yuan | string | null | undefined

const toNumber = (value: number | string | null | undefined) => Number(value) || 0

/** Yuan with two decimals: 12 → "12.00". */
export const yuanText = (amount: Amount) => toNumber(amount).toFixed(2)

/** Yuan for a center's own wallet: 1234567.8 → "1,234,567.80". */
export const groupedYuan = (amount: Amount) => toNumber(amount).toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })

/** A wallet's sum with its sign where it is less than nothing, such as what a refund takes back: "-¥1,250.00". */
export const balanceYuan = (amount: Amount) => `${toNumber(amount) < 0 ? '-' : ''}¥${groupedYuan(Math.abs(toNumber(amount)))}`

/** Yuan without cents where there are none: 12 → "12", 12.5 → "12.50". */
export const shortYuan = (amount: Amount) => yuanText(amount).replace(/\.00$/, '')

/** A figure behind its sign: sums that come as numbers are written like all sums. */
export const figureText = (figure: string | number | undefined, before?: string) => before === '¥' && typeof figure === 'number' ? shortYuan(figure) : figure

/** What isn't money, with as many decimals as it needs: the 8.5 of "8.5折". */
export const shortNumber = (value: number) => String(Math.round(value * 100) / 100)

/** What came in or went out again: "+¥12.00", "-¥12.00". */
export const signedYuan = (amount: Amount) => `${toNumber(amount) < 0 ? '-' : '+'}¥${yuanText(Math.abs(toNumber(amount)))}`

/** Fen shown as yuan with two decimals: 1250 → "12.50". */
export const fenToYuan = (fen: Fen | string | null | undefined) => yuanText(toNumber(fen) / 100)

/** "138****0001"; what is too short to be a number stays as it is. */
export const maskPhone = (phone: string) => phone.length < 7 ? phone : `${phone.slice(0, 3)}****${phone.slice(7)}`

/** How often something was seen: "999", "1.2k", "3.4万". */
export function shortCount(count: number): string {
  if (count >= 10000) return `${(count / 10000).toFixed(1)}万`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count)
}

/** Metres: "350m" below a kilometre, "1.2km" above; nothing for a distance that isn't known. */
export function distanceText(metres: number, [near, far] = ['m', 'km']): string {
  if (!Number.isFinite(metres)) return ''
  return metres < 1000 ? `${Math.round(metres)}${near}` : `${(metres / 1000).toFixed(1)}${far}`
}

/** "350米" or "1.2公里". */
export const distanceInWords = (metres: number) => distanceText(metres, ['米', '公里'])

interface Spot { latitude?: number; longitude?: number }

const isPlaced = (spot: Spot): spot is Required<Spot> => spot.latitude !== undefined && spot.longitude !== undefined

const radians = (degrees: number) => degrees * Math.PI / 180
const half = (from: number, to: number) => Math.sin(radians(to - from) / 2) ** 2

/** The metres between two positions; infinite when one of them isn't known. */
export function distanceBetween(a: Spot, b: Spot): number {
  if (!isPlaced(a) || !isPlaced(b)) return Infinity
  const chord = half(a.latitude, b.latitude) + Math.cos(radians(a.latitude)) * Math.cos(radians(b.latitude)) * half(a.longitude, b.longitude)
  return 2 * 6371000 * Math.asin(Math.sqrt(chord))
}

type Time = string | number | Date | null | undefined

/** Reads the server's times too: "2026-12-22 09:30:00" is a local time, and "2026-12-22" begins at local midnight. */
export function toDate(time: Time): Date | undefined {
  if (time === null || time === undefined || time === '') return undefined
  const date = new Date(typeof time === 'string' ? time.replace(/^\d{4}-\d\d-\d\d$/, '$& 00:00').replace(/^(\d{4}-\d\d-\d\d) /, '$1T') : time)
  return Number.isNaN(date.getTime()) ? undefined : date
}

const two = (value: number) => String(value).padStart(2, '0')

/** "2026-12-22", in local time. */
export function dayText(time: Time): string {
  const date = toDate(time)
  return date ? `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}` : ''
}

/** "09:30". */
export function clockText(time: Time): string {
  const date = toDate(time)
  return date ? `${two(date.getHours())}:${two(date.getMinutes())}` : ''
}

/** "2026-12-22 09:30". */
export const timeText = (time: Time) => toDate(time) ? `${dayText(time)} ${clockText(time)}` : ''

/** "周五". */
export const weekdayText = (time: Time) => `周${'日一二三四五六'[toDate(time)?.getDay() ?? 0]}`

/** "12月22日". */
export function monthDayText(time: Time): string {
  const date = toDate(time)
  return date ? `${date.getMonth() + 1}月${date.getDate()}日` : ''
}

const isToday = (time: Time) => dayText(time) === dayText(new Date())

function slashedDay(time: Time): string {
  const date = toDate(time)
  return date ? `${date.getMonth() + 1}/${date.getDate()}` : ''
}

/** "09:30" today, "3/7" on any other day. */
export const clockOrDayText = (time: Time) => isToday(time) ? clockText(time) : slashedDay(time)

/** "09:30" today, "3/7 09:30" on any other day. */
export const clockAndDayText = (time: Time) => isToday(time) ? clockText(time) : slashedTimeText(time)

/** "3/7 09:30". */
export const slashedTimeText = (time: Time) => `${slashedDay(time)} ${clockText(time)}`.trim()

const MINUTE = 60000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

function agoText(age: number): string {
  if (age < MINUTE) return '刚刚'
  if (age < HOUR) return `${Math.floor(age / MINUTE)}分钟前`
  if (age < DAY) return `${Math.floor(age / HOUR)}小时前`
  return `${Math.floor(age / DAY)}天前`
}

/** "12-3". */
export function shortDayText(time: Time): string {
  const date = toDate(time)
  return date ? `${date.getMonth() + 1}-${date.getDate()}` : ''
}

const countedFor = (most: number, dayOf: (time: Time) => string) => (time: Time, now = Date.now()): string => {
  const date = toDate(time)
  if (!date) return ''
  const age = now - date.getTime()
  return age < most ? agoText(age) : dayOf(date)
}

/** How long ago: "刚刚", "5分钟前", "3小时前", "2天前", after a week the day: "12月3日". */
export const ageText = countedFor(7 * DAY, monthDayText)
/** As above with a short day: "12-3". */
export const shortAgeText = countedFor(7 * DAY, shortDayText)
/** As above with the day as "12/3". */
export const slashedAgeText = countedFor(7 * DAY, slashedDay)
/** As above with the time of that day: "12-03 09:30". */
export const exactAgeText = countedFor(7 * DAY, time => timeText(time).slice(5))
/** As above, but only hours are counted. */
export const dayAgeText = countedFor(DAY, shortDayText)

const countedForAMonth = (dayOf: (time: Time) => string) => (time: Time, now = Date.now()): string => {
  const age = now - (toDate(time)?.getTime() ?? NaN)
  return age >= 0 && age < 30 * DAY ? agoText(age) : dayOf(time)
}

/** As above, but days are counted for a month, and the day is short: "12-3". */
export const longAgeText = countedForAMonth(shortDayText)
/** As above with the day in words: "12月3日". */
export const longAgeInWords = countedForAMonth(monthDayText)

const midnight = (time: Date | number) => new Date(time).setHours(0, 0, 0, 0)
/** By the calendar: who came last evening came yesterday. */
const daysSince = (date: Date, now: number) => Math.round((midnight(now) - midnight(date)) / DAY)

/** When somebody was there: "今天", "昨天", then the day: "12月3日". */
export function visitAgeText(time: Time, now = Date.now()): string {
  const date = toDate(time)
  if (!date) return '未知'
  const days = daysSince(date, now)
  return days < 1 ? '今天' : days === 1 ? '昨天' : monthDayText(date)
}

/** The sum that somebody typed, in yuan; none where it can't be read or is below zero. */
export function typedYuan(typed: string): number | undefined {
  const amount = Math.round(typedNumber(typed) * 100) / 100
  return amount >= 0 ? amount : undefined
}

/** A sum that may be left out, and is nothing then. One that can't be read is never taken for nothing: it fails with what to say. */
export function optionalYuan(typed: string): number {
  const amount = typed.trim() ? typedYuan(typed) : 0
  if (amount === undefined) throw `“${typed.trim()}”不是金额，请输入如 12.50`
  return amount
}

/** The number that somebody typed; NaN for anything else, also for what only a machine would read as one: "1e3". */
export const typedNumber = (typed: string): number => Number(plainDigits(typed) || NaN)

/**
 * What somebody typed as a number, in plain digits: "１，２５０元/份" → "1250", "12块5" and "12,50" → "12.5" and "12.50".
 * Nothing where it can't be read: digits that stand apart are never joined, a sum would grow tenfold.
 */
export function plainDigits(typed: string): string | undefined {
  const digits = typed.normalize('NFKC').replace('。', '.').replace(/^\s*¥?\s*|\s*[元块]?\s*(\/\D+)?$/g, '')
    .replace(/^-?[1-9]\d{0,2}(,\d{3})+(?=\.|$)/, thousands => thousands.replaceAll(',', ''))
    .replace(/^(\d+)[元块,](?=\d{0,2}$)/, '$1.').replace(/\.$/, '')
  return /^-?\d*\.?\d*$/.test(digits) ? digits : undefined
}

/** A code as somebody reads it from a phone, without their gaps and small letters: "mc3905 241516" → "MC3905241516". */
export const plainCode = (typed: string) => typed.normalize('NFKC').replace(/[^\p{L}\p{N}]/gu, '').toUpperCase()

/** How many days ago somebody came: "今天", "昨天", "3天前", "2周前", and after a month as `later` words it: "12-3" by default. */
export function sinceText(time: Time, later: (date: Date, days: number) => string = shortDayText, now = Date.now()): string {
  const date = toDate(time)
  if (!date) return ''
  const days = daysSince(date, now)
  if (days < 1) return '今天'
  if (days === 1) return '昨天'
  if (days < 7) return `${days}天前`
  return days < 30 ? `${Math.floor(days / 7)}周前` : later(date, days)
}

/** "2个月前", "1年前". */
export const monthsAgo = (_: Date, days: number) => days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`

/** Yuan for a narrow column: "980", "1.5k", "1.2万". */
export function narrowYuan(amount: Amount): string {
  const value = toNumber(amount)
  if (value >= 10000) return `${(value / 10000).toFixed(1)}万`
  return value >= 1000 ? `${(value / 1000).toFixed(1)}k` : String(Math.round(value))
}

/** How wide a text is, in letters as wide as they are high: Latin ones and digits are about half of that. */
export const emsOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter > '\xff' ? 1 : 0.58), 0)
