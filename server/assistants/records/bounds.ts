/** Of what a question names a limit: "消费过一千块以上", "库存不到二十", "办了两张卡的". */
import type { Limit } from '../../tools/hearing/limits'
import type { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { amountIn, nearest } from './measure'
import type { Table, Value } from './table'
import type { Step } from './understood'
import type { When } from './when'

/**
 * `value` stays undefined where none of the table's values fits the limit.
 */
export interface Bound<Row> { limit: Limit; value?: Value<Row> }

function isEnough(value: number, { number, upTo = Infinity, isBelow, isIncluded }: Limit): boolean {
  // The number itself turns on `isIncluded` alone, even where a range starts there; the upper end
  // of a range always counts.
  if (value === number) return isIncluded
  return isBelow ? value < number : value > number && value <= upTo
}

/**
 * Amounts in 元 are held in hundredths: 100000 divided by 100 is 1000, which passes "一千块以上" only
 * because that includes its own number.
 */
export const isWithinLimit = (value: number, limit: Limit, unit: string) => isEnough(value / (unit.startsWith('元') ? 100 : 1), limit)

export function limitText({ number, upTo, isBelow, isIncluded }: Limit, unit: string): string {
  if (upTo) return `${number}到${upTo}${unit}`
  return isIncluded ? `${number}${unit}以${isBelow ? '下' : '上'}` : `${isBelow ? '不到' : '超过'}${number}${unit}`
}

export function boundsIn<Row>({ values = [] }: Table<Row>, { about, limits }: Said, reading: Reading): Bound<Row>[] {
  return limits.map(limit => {
    const unit = limit.isTimes ? '次' : limit.unit
    // A limit without a unit leaves all values open.
    const counted = values.filter(value => !unit || value.unit.includes(unit))
    const near = nearest(counted, about, limit.at, limit.end)
    // Failing a near match, a unit is enough to take the first value that has it; a bare number
    // gets none.
    const value = near ?? (unit ? counted.at(0) : undefined)
    if (value) reading.mark(limit.at, limit.end)
    if (near) reading.cover(near.said)
    return { limit, value }
  })
}

export function limitedBy<Row>(limit: Limit, value: Value<Row>, when?: When): Step<Row> {
  return {
    at: limit.at, limited: value, what: `${value.isPlain ? '' : value.called}${limitText(limit, value.unit[0])}`,
    // A time given by the caller goes before the one that the step was made with.
    narrow(rows, other = when) {
      const of = amountIn(value, other)
      return rows.filter(row => isWithinLimit(of(row), limit, value.unit))
    },
  }
}
