/** Sizes as their merchant types them. */
import { shortYuan, typedYuan } from '@/shared/format'
import { readList } from '@/shared/records/fields'
import { choicesOf, faultIn, keptValue, readValue, type SpecGroup, type SpecValue } from '@/shared/sizes'
import type { Question } from '@/utils/ui'
import { priceFrom } from './typed'

/** `was` is how the value was kept. */
interface TypedValue extends SpecValue { was?: string }
export interface TypedGroup { name: string; values: TypedValue[] }

export const newValue = (): TypedValue => ({ name: '', price: '' })
export const newGroup = (): TypedGroup => ({ name: '', values: [newValue()] })

export const readGroups = (options: unknown): TypedGroup[] =>
  (readList(options) as SpecGroup[]).map(({ name, values }) => ({ name, values: values.map(kept => ({ ...readValue(kept), was: kept })) }))

/** "16", "+2" or "加2". What costs the same as the product follows its price. */
function priceOf(typed: string, usual: string): string {
  const [, plus, sum] = /^\s*([+＋加]?)(.*)$/.exec(typed)!
  const price = sum.trim() && shortYuan(priceFrom(sum))
  return plus && price ? `+${price}` : price === usual ? '' : price
}

/** What is kept of them, if anything. */
export function groupsIn(groups: TypedGroup[], sellPrice: string): SpecGroup[] | undefined {
  const usual = shortYuan(typedYuan(sellPrice))
  const kept = groups.map(({ name, values }) => ({
    name: name.trim(),
    values: values.filter(({ name }) => name.trim()).map(({ name, price }) => keptValue({ name: name.trim(), price: priceOf(price, usual) })),
  })).filter(({ name, values }) => name && values.length)
  return kept.length ? kept : undefined
}

/** What customers will pay, or why it can't be saved: a slip shows before. */
export function pricesInWords(typed: TypedGroup[], sellPrice: string): string {
  const usual = Math.round((typedYuan(sellPrice) ?? 0) * 100)
  try {
    const groups = groupsIn(typed, sellPrice)
    if (!groups) return ''
    const why = faultIn(groups, usual)
    if (why) return why
    const prices = choicesOf(groups, usual).map(({ price }) => price)
    return `顾客付${[...new Set([Math.min(...prices), Math.max(...prices)])].map(price => `¥${shortYuan(price / 100)}`).join('至')}`
  } catch (why) {
    return String(why)
  }
}

/** "2" beside 珍珠 may be what it adds, "大杯16元" what it costs: only their merchant knows, and is asked once. */
export function doubtIn(typed: TypedGroup[], sellPrice: string): Question | undefined {
  const usual = typedYuan(sellPrice) ?? 0
  const doubtful = typed.flatMap(({ values }) => values).find(value =>
    value.was !== keptValue(value) && (value.price ? (typedYuan(value.price) ?? usual) < usual : /\d元/.test(value.name)))
  return doubtful && { content: `顾客选“${doubtful.name}”，总共只付¥${shortYuan(typedYuan(doubtful.price) ?? usual)}？`, cancelText: '不是', confirmText: '是' }
}
