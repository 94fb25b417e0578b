/** The kinds and sizes in which a thing comes. */
import type { Fen } from '../../../../src/types/numbers'
import type { Product, ProductChoice } from '../../../catalog/products/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'

const FIGURES = new RegExp(`${NUMBER}(?=寸|码|毫升|升|克|枝|枚|斤)`, 'g')
const inFigures = (text: string) => text.toLowerCase().replaceAll(' ', '').replace(FIGURES, said => String(numberOf(said)))

/** The kind that has this size, or the thing itself: "八寸" is "升级8寸", "L码" "L 码". */
export function ofSize({ name, price, specs, addons }: Pick<Product, 'name' | 'price' | 'specs' | 'addons'>, size: string): ProductChoice | undefined {
  const isIt = (text: string) => new RegExp(`(?<![\\da-z])${inFigures(size).replace('装', '')}`).test(inFigures(text))
  const addon = addons.find(({ name }) => isIt(name))
  return specs.find(({ name }) => isIt(name)) ?? (isIt(name) ? { id: 0, name, price } : addon && { ...addon, price: price + addon.price as Fen })
}
