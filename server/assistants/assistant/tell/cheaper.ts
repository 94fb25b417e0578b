/** Which of several things costs less, and what a card for several times comes to. */
import type { Asker } from '../asker'
import { costOf } from '../find/prices'
import { type Wanted, waresAt } from '../find/wares'
import type { Bill } from '../hear/bill'
import { partsOf, yuan } from './price-words'

/** "十次卡划算还是单次": each with what one time costs. */
function tellCards(asker: Asker, wanted: Wanted[]): string {
  const wares = wanted.map(({ ware }) => ware)
  const single = waresAt(asker).find(({ card, product }) => !card && product === wares.find(({ card }) => card)?.product)
  const ways = [...new Set([...wares, ...single ? [single] : []])].map(({ name, price, card }) => {
    const each = card?.uses ? `，合每次${yuan(price / card.uses)}` : card ? '，不限次' : ''
    return `${name}${yuan(price)}${each}`
  })
  return `${ways.join('；')}。`
}

export function tellCheaper(asker: Asker, { wants: { comparison } }: Bill, wanted: Wanted[]): string | undefined {
  if (!comparison) return undefined
  if (wanted.some(({ ware }) => ware.card)) return tellCards(asker, wanted)
  if (wanted.length < 2) return undefined
  const [first, next] = wanted.toSorted((a, b) => costOf(a).sum - costOf(b).sum)
  const called = ({ ware, spec }: Wanted) => first.ware === next.ware && spec ? spec.name : ware.name
  const less = costOf(next).sum - costOf(first).sum
  const which = comparison === 'dear' ? `${called(next)}贵，多${yuan(less)}` : `${called(first)}便宜，少${yuan(less)}`
  return `${less ? which : '一样贵'}：${partsOf(wanted)}。`
}
