/** Which wares are meant where a price is asked: of the shops that they name, of those near, of neighbours, or of anybody in town. */
import { plainly } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { billIn } from '../hear/bill'
import type { Named } from '../hear/names'
import { isAsking } from '../hear/question'
import { waresMeant } from '../hear/wanted'
import { needHeard } from '../hear/wishes'
import { wareOfService, waresAt } from './wares'

type Priced = ReturnType<typeof waresMeant>

/** `names` are those of the shops, as they said them. */
export function pricedIn(asker: Asker, question: string, names: Named[]): Priced {
  const need = needHeard(question)
  const here = names.length ? waresAt(asker, names.map(({ shop }) => shop)) : waresAt(asker, [], question)
  // 樟树下热干面 sells what it is called by.
  const nameless = names.reduce((rest, { called }) => rest.replace(called, ' '), question)
  // "果篮多少钱，里面有几种水果" wants no other fruit beside it.
  const priced = nameless.split(/[，,。？?！!]/).filter(clause => !isAsking(plainly(clause)) || billIn(clause)).join('，')
  const first = waresMeant(here, priced, need)
  if (first.wanted.length && !first.wanted.some(({ isOfKind }) => isOfKind)) return first
  const whole = waresMeant(here, nameless, need)
  if (whole.wanted.length || names.length) return whole
  // Where no shop near has it, a neighbour may, or somebody further away.
  const neighbours = waresMeant(asker.town.services.flatMap(service => wareOfService(service) ?? []), question, need)
  return neighbours.wanted.length ? neighbours : waresMeant(waresAt(asker, asker.town.shops, question), question)
}
