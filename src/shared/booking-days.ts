import { dayText } from './format'
import { closedText } from './opening-hours'

export const FARTHEST_DAYS = 365

/** The days that an order may be for, as a picker offers them. */
export const bookingDays = () => ({ min: dayText(new Date()), max: dayText(new Date().setDate(new Date().getDate() + FARTHEST_DAYS)) })

const A_MINUTE = 60_000

/** Why an order can't be for this day and hour; nothing where it can. */
export const missedText = (hours: string, day: string, time: string): string =>
  Date.parse(`${day}T${time || '23:59'}`) < Date.now() - A_MINUTE ? '预约时间已过，请重新选择' : closedText(hours, time)
