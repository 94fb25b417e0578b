/** What wares cost, in words. */
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { costOf } from '../find/prices'
import type { Wanted } from '../find/wares'

export const yuan = (fen: number) => `${inYuan(Math.round(fen) as Fen)}元`

/** Each with its price, and its seller where there are several. */
export function partsOf(wanted: Wanted[]): string {
  const [{ ware: { seller } }] = wanted
  const isOne = wanted.every(({ ware }) => ware.seller === seller)
  const parts = wanted.map(one => {
    const { sum, of } = costOf(one)
    return `${one.ware.name}${of && `（${of}）`}${yuan(sum)}${isOne ? '' : `（${one.ware.seller}）`}`
  })
  return `${isOne ? `${seller}的` : ''}${parts.join('，')}`
}
