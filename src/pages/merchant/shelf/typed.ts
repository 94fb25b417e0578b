/** Numbers as people type them: what stands behind them doesn't count. */
export type Typed = string | number

const isEmpty = (typed: Typed) => String(typed).trim() === ''

export function priceFrom(typed: Typed, whose = ''): number {
  if (isEmpty(typed)) return 0
  const price = parseFloat(String(typed))
  if (Number.isNaN(price)) throw `${whose}价格请填写数字，如 38`
  return price
}

export function countFrom(typed: Typed, usual: number): number {
  const count = parseInt(String(typed))
  return Number.isNaN(count) ? usual : count
}
