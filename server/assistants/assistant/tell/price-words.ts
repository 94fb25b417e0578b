/** What goods cost, in words. */
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import type { Asker } from '../asker'
import { costOf } from '../find/prices'
import { shopOf } from '../find/town'
import type { Wanted } from '../hear/goods'

export const yuan = (fen: number) => `${inYuan(fen as Fen)}元`

/** Each with its price, and its shop where there are several. */
export function partsOf({ town }: Asker, wanted: Wanted[]): string {
  const sellerOf = ({ goods }: Wanted) => shopOf(town, goods.shopId)!.name
  const isOne = new Set(wanted.map(sellerOf)).size === 1
  const parts = wanted.map(one => {
    const { sum, of } = costOf(one)
    return `${one.goods.name}${of && `（${of}）`}${yuan(sum)}${isOne ? '' : `（${sellerOf(one)}）`}`
  })
  return `${isOne ? `${sellerOf(wanted[0])}的` : ''}${parts.join('，')}`
}
