import type { Business } from '@/types/town'

const RANGE = /(\d{1,2}):(\d{2})\s*[-~至]\s*(\d{1,2}):(\d{2})/

/** Goes by the first range of the shop's hours, which may end past midnight; without one by what the shop says of itself. */
export function isOpen({ open_time, status }: Pick<Business, 'open_time' | 'status'>, now = new Date()): boolean {
  const range = RANGE.exec(open_time)
  if (!range) return status === 1 || status === 2
  const [openHour, openMinute, closeHour, closeMinute] = range.slice(1).map(Number)
  const opens = openHour * 60 + openMinute
  const closes = closeHour * 60 + closeMinute
  const minute = now.getHours() * 60 + now.getMinutes()
  return opens <= closes ? opens <= minute && minute <= closes : minute >= opens || minute <= closes
}
