/** What a shop sells is also called by its figures: "那个88的", "十五块的是什么面", "四个小时的". The sentence is told with its name. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Turn } from '../../talk/turn'
import type { Asker } from '../asker'
import { inFigures, UNIT } from '../hear/counts'
import { productsOf } from './town'

/** "36的那个", "十五块的"; a bare number with nothing that points is none: "二十的有吗". */
const PRICED = new RegExp(`那个?(${NUMBER})(?:元|块钱?)?的(?:那个)?|(${NUMBER})(?:元|块钱?)的(?:那个)?|(${NUMBER})的那[个款份碗杯]`, 'g')
const FIGURED = new RegExp(`${NUMBER}个?(?:${UNIT}|钟头)的(?:那个)?`, 'g')

const nameOf = (name: string) => name.replace(/[（(].*/, '')

export function withNames({ town }: Pick<Asker, 'town'>, said: string, turns: Turn[]): string {
  const shopId = turns.findLast(turn => turn.shopId)?.shopId
  const shelf = shopId ? productsOf(town, shopId) : []
  const only = (whole: string, isIt: (product: typeof shelf[number]) => boolean) => {
    const [found, ...others] = shelf.filter(isIt)
    return found && !others.length ? nameOf(found.name) : whole
  }
  return said
    .replace(PRICED, (whole: string, ...numbers: (string | undefined)[]) => only(whole, ({ price }) => price === numberOf(numbers.slice(0, 3).find(Boolean)!) * 100))
    .replace(FIGURED, whole => only(whole, ({ name }) => inFigures(name).startsWith(inFigures(whole).replace(/的.*/, ''))))
}
