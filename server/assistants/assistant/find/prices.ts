/** What so many of something cost: in the packs that the shop sells, with the extras that they want. */
import type { Fen } from '../../../../src/types/numbers'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { inFigures, UNIT } from '../hear/counts'
import type { Wanted, Ware } from './wares'

interface Pack { name: string; price: Fen; /** "10斤", "两个" */ holds: number; unit?: string }

const HOLDS = new RegExp(`(${NUMBER}) ?(${UNIT})`)
/** People count in other words than shelves. */
const SAME: Partial<Record<string, string>> = { 枚: '个', 回: '次', 趟: '次', 节: '次', 餐: '顿' }

function packOf(name: string, price: Fen): Pack {
  const [, holds, unit] = HOLDS.exec(inFigures(name)) ?? []
  return { name, price, holds: holds ? numberOf(holds) : 1, unit: SAME[unit] ?? unit }
}

/** "面窝（两个）" are two for one price. */
export const packsOf = ({ name, price, specs }: Pick<Ware, 'name' | 'price' | 'specs'>): Pack[] =>
  specs.length ? specs.map(spec => packOf(spec.name, spec.price as Fen)) : [packOf(/[（(].*/.exec(name)?.[0] ?? '', price)]

interface Cost { sum: Fen; /** How it is made up: "10斤×2". */ of: string }

/** As many packs of one kind as hold so many. */
function inPacks({ name, price, holds }: Pack, count: number): Cost {
  const often = Math.ceil(count / holds)
  return { sum: price * often as Fen, of: `${name.replace(/[（）()]/g, '')}${often > 1 ? `×${often}` : ''}` }
}

/** Without what comes on top. */
function plainCost({ ware, count, unit = '', spec }: Wanted): Cost {
  if (spec) return { sum: spec.price * count as Fen, of: `${spec.name}${count > 1 ? `×${count}` : ''}` }
  const packs = packsOf(ware).filter(pack => pack.unit && pack.unit === (SAME[unit] ?? unit))
  if (packs.length) return packs.map(pack => inPacks(pack, count)).sort((a, b) => a.sum - b.sum)[0]
  return { sum: ware.price * count as Fen, of: count > 1 ? `${count}${unit || '份'}` : '' }
}

export function costOf(wanted: Wanted): Cost {
  const { count, unit, extras } = wanted
  const more = extras.reduce((sum, { price, isOnce }) => sum + price * (isOnce || unit === '斤' ? 1 : count), 0)
  const { sum, of } = plainCost(wanted)
  return { sum: sum + more as Fen, of: [of, ...extras.map(({ name }) => name)].filter(Boolean).join('，') }
}

/** What one costs in the pack that they chose: a pound, a piece. */
export function eachOf({ spec }: Wanted): { sum: number; unit?: string } {
  const { price, holds, unit } = spec ? packOf(spec.name, spec.price as Fen) : { price: 0, holds: 1 }
  return { sum: price / holds, unit }
}
