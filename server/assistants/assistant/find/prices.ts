/** What so many of something cost: in the packs that the shop sells, with the extras that they want. */
import type { Fen } from '../../../../src/types/numbers'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { inFigures, UNIT } from '../hear/counts'
import type { Wanted, Ware } from './wares'

interface Pack { name: string; price: Fen; /** "10斤", "两个" */ holds: number; unit?: string }

const HOLDS = new RegExp(`(${NUMBER}) ?(${UNIT})`)
/** People count in other words than shelves. */
const SAME: Partial<Record<string, string>> = { 枚: '个', 回: '次', 趟: '次', 餐: '顿' }

function packOf(name: string, price: Fen): Pack {
  const [, holds, unit] = HOLDS.exec(inFigures(name)) ?? []
  return { name, price, holds: holds ? numberOf(holds) : 1, unit: SAME[unit] ?? unit }
}

/** "面窝（两个）" are two for one price. */
export const packsOf = ({ name, price, specs }: Pick<Ware, 'name' | 'price' | 'specs'>): Pack[] =>
  specs.length ? specs.map(spec => packOf(spec.name, spec.price as Fen)) : [packOf(/[（(].*/.exec(name)?.[0] ?? '', price)]

interface Cost { sum: Fen; /** How it is made up: "10斤×2". */ of: string }

interface Way { sum: number; packs: Pack[] }

/** For each number of pieces the cheapest packs that hold as many. */
function waysFor(packs: Pack[], count: number): Way[] {
  const costs: Way[] = [{ sum: 0, packs: [] }]
  for (let held = 1; held <= count; held++) {
    const ways = packs.map(pack => {
      const rest = costs[Math.max(0, held - Math.ceil(pack.holds))]
      return { sum: rest.sum + pack.price, packs: [...rest.packs, pack] }
    })
    costs.push(ways.reduce((best, way) => way.sum < best.sum ? way : best))
  }
  return costs
}

function costWith(packs: Pack[], count: number): Cost {
  const { sum, packs: chosen } = waysFor(packs, count)[count]
  const names = [...new Set(chosen.map(({ name }) => name))].map(name => ({ name: name.replace(/[（）()]/g, ''), often: chosen.filter(pack => pack.name === name).length }))
  return { sum: sum as Fen, of: names.map(({ name, often }) => often > 1 ? `${name}×${often}` : name).join('加') }
}

const MOST = 500

/** How many pieces one gets for so much money, at most. */
export function mostFor(ware: Ware, money: Fen): number {
  const packs = packsOf(ware)
  const cheapest = Math.min(...packs.map(({ price, holds }) => price / holds))
  return waysFor(packs, Math.min(MOST, Math.ceil(money / cheapest))).findLastIndex(({ sum }) => sum <= money)
}

/** Without what comes on top. */
function plainCost({ ware, count, unit = '', spec }: Wanted): Cost {
  if (spec) return { sum: spec.price * count as Fen, of: `${spec.name}${count > 1 ? `×${count}` : ''}` }
  const packs = packsOf(ware).filter(pack => pack.unit && pack.unit === (SAME[unit] ?? unit))
  if (packs.length && count <= MOST) return costWith(packs, Math.ceil(count))
  return { sum: ware.price * count as Fen, of: count > 1 ? `${count}${unit || '份'}` : '' }
}

export function costOf(wanted: Wanted): Cost {
  const { count, unit, extras } = wanted
  const more = extras.reduce((sum, { price, isOnce }) => sum + price * (isOnce || unit === '斤' ? 1 : count), 0)
  const { sum, of } = plainCost(wanted)
  return { sum: sum + more as Fen, of: [of, ...extras.map(({ name }) => name)].filter(Boolean).join('，') }
}
