/** Numbers as people type them. */
import { typedNumber, typedYuan } from '@/shared/format'

export type Typed = string | number

const isEmpty = (typed: Typed) => String(typed).trim() === ''

export function priceFrom(typed: Typed, whose = ''): number {
  if (isEmpty(typed)) return 0
  const price = typedYuan(String(typed))
  if (price === undefined) throw `${whose}价格请填写数字，如 38`
  return price
}

export function countFrom(typed: Typed, usual: number): number {
  // What stands behind a number doesn't count: "30分钟".
  const count = Math.trunc(typedNumber(String(typed).replace(/\D+$/, '')))
  return Number.isNaN(count) ? usual : count
}
