import { dayText } from './format'

export const FARTHEST_DAYS = 365

/** The days that an order may be for, as a picker offers them. */
export const bookingDays = () => ({ min: dayText(new Date()), max: dayText(new Date().setDate(new Date().getDate() + FARTHEST_DAYS)) })
