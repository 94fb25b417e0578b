import type { Business } from '@/types/shop'
import { clockText } from './format'

const A_MINUTE = 60_000
const RANGE = /(\d{1,2}):(\d{2})\s*[-~至]\s*(\d{1,2}):(\d{2})/

/** The minutes of the day at which a shop opens and closes, by the first range of its hours. */
export function openingHours(text: string): { opens: number; closes: number } | undefined {
  const range = RANGE.exec(text)
  if (!range) return undefined
  const [openHour, openMinute, closeHour, closeMinute] = range.slice(1).map(Number)
  return { opens: openHour * 60 + openMinute, closes: closeHour * 60 + closeMinute }
}

/** Goes by the shop's hours, which may end past midnight; without them by what the shop says of itself. */
export function isOpen({ open_time, status }: Pick<Business, 'open_time' | 'status'>, now = new Date()): boolean {
  const hours = openingHours(open_time)
  if (!hours) return status === 1 || status === 2
  const { opens, closes } = hours
  const minute = now.getHours() * 60 + now.getMinutes()
  return opens <= closes ? opens <= minute && minute <= closes : minute >= opens || minute <= closes
}

/** Why nobody can come at a time such as "10:30"; nothing when the shop is open or doesn't say. */
export function closedText(hours: string, time: string): string {
  return hours && time && !isOpen({ open_time: hours, status: 1 }, new Date(`2026-01-01T${time}`)) ? `该时间不营业，营业时间为${hours}` : ''
}

/** The next full hour at which the shop is open and doesn't close yet, else when it opens next. */
export function nextOpening(hours: string, now = new Date()): Date {
  const next = new Date(now)
  next.setHours(now.getHours() + 1, 0, 0, 0)
  if (!closedText(hours, clockText(next.getTime() + A_MINUTE))) return next
  next.setHours(0, openingHours(hours)!.opens)
  if (next < now) next.setDate(next.getDate() + 1)
  return next
}

/** As forms send them: "09:00-21:00"; nothing unless both are known. */
export const hoursText = (opens: string, closes: string) => opens && closes ? `${opens}-${closes}` : ''
