/** Merchants name their specifications in groups without prices; residents choose one of the combinations, each with its price. */
import type { ProductChoice, SpecGroup } from '../../catalog/products/tables'

interface Offer { groups: SpecGroup[]; price: number }

const combined = (groups: SpecGroup[]): string[][] =>
  groups.reduce<string[][]>((chosen, { values }) => chosen.flatMap(before => values.map(value => [...before, value])), [[]]).filter(({ length }) => length)

const nameOf = (values: string[]) => values.join(' ')
const within = (some: string[], all: string[]) => some.every(value => all.includes(value))

/** How many combinations the groups give. */
export const countChoices = (groups: SpecGroup[]) => groups.length && groups.reduce((count, { values }) => count * values.length, 1)

/** What stays keeps its difference from the selling price, also when a group joins it or leaves; what is new costs what the product costs. */
export function choicesOf({ groups, price }: Offer, before: Offer & { choices: ProductChoice[] }, newNames = new Map<string, string>()): ProductChoice[] {
  const earlier = combined(before.groups).flatMap(values => {
    const choice = before.choices.find(({ name }) => name === nameOf(values))
    return choice ? [{ values: values.map(value => newNames.get(value) ?? value), choice }] : []
  })
  let lastId = Math.max(0, ...before.choices.map(({ id }) => id))
  return combined(groups).map(values => {
    const name = nameOf(values)
    const same = earlier.find(({ values }) => nameOf(values) === name)
    const { choice } = same ?? earlier.find(({ values: others }) => within(others, values) || within(values, others)) ?? {}
    return { id: same?.choice.id ?? ++lastId, name, price: choice ? Math.max(0, price + choice.price - before.price) : price }
  })
}
