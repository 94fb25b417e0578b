/** What of the shop a text names, for whoever makes whole what is half said. */
import { type Names, type Part, SPENDS } from '../talk/parts'
import { toldIn } from '../talk/told'
import type { Ears } from '../talk/turn'
import { productsNamed, workerNamed } from './named'
import { couponTitles } from './tables/coupons'
import { peopleIn, type Whose } from './tables/whose'
import { OTHERWISE } from './writing/manner'
import { wantsText } from './writing/told'

export const namesIn = (whose: Whose): Names => said => {
  const text = said.replace(SPENDS, '＊')
  const { store, shop } = whose
  const worker = workerNamed(store, shop, text)
  const people = worker ? [{ called: worker, at: text.indexOf(worker) }] : peopleIn(whose, text)
  const goods = productsNamed(store, shop, text)
  const part = (kind: string) => ({ called, at }: { called: string; at: number }): Part => ({ kind, called, at })
  return [...people.map(part('person')), ...goods ? [part('thing')({ called: goods.called, at: text.indexOf(goods.called) })] : [], ...couponTitles(whose, text).map(part('coupon'))]
}

export const earsOf = (whose: Whose): Ears => ({ names: namesIn(whose), told: toldIn, bareIn: (text, last) => text.length <= SHORT && OTHERWISE.test(text) && !/怎么|[吗呢]$/.test(text) && wantsText(last) ? 'condition' : undefined })
const SHORT = 12
