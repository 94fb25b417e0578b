/** Which wares are meant where a price is asked: of the shops that they name, of those near, of neighbours, or of anybody in town. */
import type { Shop } from '../../../catalog/shops/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { plainly } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { type Bill, billIn } from '../hear/bill'
import type { Named } from '../hear/names'
import { isAsking } from '../hear/question'
import { waresLike, waresMeant } from '../hear/wanted'
import { needHeard } from '../hear/wishes'
import { isSet } from './menu'
import { shopOf } from './town'
import { type Wanted, wareOfService, waresAt } from './wares'

type Priced = ReturnType<typeof waresMeant>

/** `names` are those of the shops, as they said them. */
export function pricedIn(asker: Asker, bill: Bill, question: string, names: Named[]): Priced {
  const named = names.map(({ shop }) => shop)
  const need = needHeard(question)
  const here = waresAt(asker, named)
  // 樟树下热干面 sells what it is called by.
  const nameless = names.reduce((rest, { called }) => rest.replace(called, ' '), question)
  // "果篮多少钱，里面有几种水果" wants no other fruit beside it.
  const priced = nameless.split(/[，,。？?！!]/).filter(clause => !isAsking(plainly(clause)) || billIn(clause)).join('，')
  const ways = [
    () => sidesOf(asker, bill, question, named),
    () => onlyNamed(waresMeant(here, priced, need)),
    () => waresMeant(here, nameless, need),
    // Where no shop near has it, a neighbour may, or somebody further away.
    () => waresMeant(named.length ? [] : asker.town.services.flatMap(service => wareOfService(service) ?? []), question, need),
    () => waresMeant(named.length ? here : waresAt(asker, asker.town.shops), question),
  ]
  return firstOf(ways, found => found?.wanted.length) ?? { wanted: [], missing: [] }
}

const onlyNamed = (found: Priced) => found.wanted.some(({ isOfKind }) => isOfKind) ? { wanted: [], missing: [] } : found

function firstOf<Found>(ways: (() => Found)[], isFound: (found: Found) => unknown): Found | undefined {
  for (const way of ways) {
    const found = way()
    if (isFound(found)) return found
  }
  return undefined
}

/** "请李姐划算还是请亮堂划算": the same work at each of them. */
function sidesOf(asker: Asker, { wants }: Bill, question: string, named: Shop[]): Priced | undefined {
  const neighbours = wants.comparison ? asker.town.services.filter(({ contactName }) => contactName.length > 1 && question.includes(contactName)) : []
  if (!wants.comparison || new Set(neighbours.map(({ contactName }) => contactName)).size + named.length < 2) return undefined
  const text = [...neighbours.map(({ contactName }) => contactName), ...named.map(({ name }) => name)].reduce((rest, name) => rest.replaceAll(name, '这家'), question)
  const offers = [...neighbours.flatMap(service => wareOfService(service) ?? []), ...named.length ? waresAt(asker, named) : []]
  const wanted = [...new Set(offers.map(({ seller }) => seller))].flatMap(name => {
    const own = offers.filter(({ seller }) => seller === name)
    const [like] = waresLike(own, text, needHeard(text))
    return waresMeant(own, text, needHeard(text)).wanted.at(0) ?? (like && neighbours.length ? { ware: like, count: 1, extras: [], at: 0 } : [])
  })
  return wanted.length > 1 ? { wanted, missing: [] } : undefined
}

const FAMILY = new RegExp(`(${NUMBER})个?(?:成人|大人)[^ ]{0,2}?(${NUMBER})个?小孩`)

/** "三个人吃热干面" wants three of them, but of no large pot. */
function forEach({ town }: Asker, { people, often }: Bill, wanted: Wanted): Wanted {
  const { ware, count } = wanted
  // "每周打扫两小时，一个月多少"
  if (often && count === 1 && !ware.card) return { ...wanted, count: Math.round(often), unit: '次' }
  const isEach = [2, 4].includes(ware.type) && ware.price <= (shopOf(town, ware.shopId)?.averageSpend ?? 0) * 2 && !isSet(ware)
  return people && count === 1 && isEach ? { ...wanted, count: people } : wanted
}

/** A child's haircut is another than its father's: "两个大人一个伢都剪头发". */
function forFamily(asker: Asker, { text }: Bill, [{ ware, ...wanted }]: Wanted[]): Wanted[] | undefined {
  const [, grown, children] = FAMILY.exec(text) ?? []
  const kin = grown ? waresAt(asker, asker.town.shops.filter(({ id }) => id === ware.shopId)).filter(({ category }) => category === ware.category).sort((a, b) => b.sales - a.sales) : []
  const [adults, kids] = [false, true].map(isChild => kin.find(({ called }) => called.includes('小孩') === isChild))
  return adults && kids && [{ ...wanted, ware: adults, count: numberOf(grown) }, { ...wanted, ware: kids, count: numberOf(children) }]
}

/** As many of it as they are. */
export const forAll = (asker: Asker, bill: Bill, wanted: Wanted[]): Wanted[] =>
  forFamily(asker, bill, wanted) ?? (wanted.length === 1 ? [forEach(asker, bill, wanted[0])] : wanted)
