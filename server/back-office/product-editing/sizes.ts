/** The sizes of a product as its merchant names them, and at what they are sold. */
import { isDeepStrictEqual } from 'node:util'
import { shortYuan } from '../../../src/shared/format'
import { choicesOf, faultIn, keptValue, type SpecGroup } from '../../../src/shared/sizes'
import type { Product } from '../../catalog/products/tables'
import { refuse } from '../../core/call'

type Sizes = Pick<Product, 'price' | 'specGroups' | 'specs'>

/** Sizes with their prices in yuan, of a product that costs `usual`. */
export const inOneGroup = (sizes: { name: string; price: number }[], usual: number, name = '规格'): SpecGroup =>
  ({ name, values: sizes.map(size => keptValue({ name: size.name, price: size.price === usual ? '' : shortYuan(size.price) })) })

/** Where the groups don't tell what is sold, as in products of earlier versions or of the sample, the combinations do. */
export function groupsOf({ price, specGroups, specs }: Sizes): SpecGroup[] {
  if (isDeepStrictEqual(choicesOf(specGroups, price, specs), specs)) return specGroups
  return [inOneGroup(specs.map(spec => ({ ...spec, price: spec.price / 100 })), price / 100, specGroups[0]?.name)]
}

export function sizesIn(options: unknown, price: Product['price'], before?: Product): Partial<Sizes> {
  const specGroups = readGroups(options)
  // Whoever corrects the stock changes no size, nor what it costs.
  if (before?.price === price && isDeepStrictEqual(specGroups, groupsOf(before))) return {}
  const why = faultIn(specGroups, price)
  if (why) refuse(why)
  return { specGroups, specs: choicesOf(specGroups, price, before?.specs) }
}

const VALUE = /^[^\n]+(?:\n\+?\d{1,6}(?:\.\d\d?)?)?$/

function readGroups(options: unknown = []): SpecGroup[] {
  if (!Array.isArray(options)) refuse('规格格式有误')
  return options.map(option => {
    const { name, values } = Object(option) as Partial<SpecGroup>
    if (typeof name !== 'string' || !Array.isArray(values) || !values.every(value => typeof value === 'string')) refuse('规格格式有误')
    const kept = values.map(value => value.trim()).filter(Boolean)
    if (!kept.every(value => VALUE.test(value))) refuse('规格的价格有误')
    return { name: name.trim(), values: kept }
  }).filter(({ name, values }) => name && values.length)
}
