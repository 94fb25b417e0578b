import { monthDayText, toDate } from '@/utils/format'

const DAY = 86400000

/** "3天后过期" in the last week, before it the day. */
export function expiryText(end: string, now = Date.now()): string {
  const date = toDate(end)
  if (!date) return '长期有效'
  const days = Math.ceil((date.getTime() - now) / DAY)
  if (days <= 0) return '已过期'
  return days <= 7 ? `${days}天后过期` : `${monthDayText(date)}过期`
}
