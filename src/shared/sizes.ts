/** Merchants name their specifications in groups; residents choose one of the combinations, each with its price. */
import type { Fen } from '@/types/numbers'
import { shortYuan } from './format'

/** As they are kept: a size with its values, such as "中杯", "大杯 16元" and "珍珠 +2元". */
export interface SpecGroup { name: string; values: string[] }
/** One of the combinations. */
export interface SpecChoice { id: number; name: string; price: Fen }

export const MOST_CHOICES = 100

/** The name of a value, and what stands in its field of price: "16", or "+2" for what adds to the others. */
export interface SpecValue { name: string; price: string }
const PRICED = /^(.+) (\+?\d+(?:\.\d\d?)?)元$/

export function readValue(kept: string): SpecValue {
  const [, name = kept, price = ''] = PRICED.exec(kept) ?? []
  return { name, price }
}
export const keptValue = ({ name, price }: SpecValue) => price ? `${name} ${price}元` : name

/** "大杯16元", "面值100元": only their merchant knows whether that is what it costs. */
const mayTellPrice = (name: string) => /\d元/.test(name)

/** What costs as much as the product follows its price. */
export function withoutUsual(kept: string, usual: Fen): string {
  const { name, price } = readValue(kept)
  return !price.startsWith('+') && Math.round(Number(price) * 100) === usual && !mayTellPrice(name) ? name : kept
}

/** What it adds to the product's price. */
interface Offered { name: string; more: Fen; isExtra: boolean }

function offeredIn({ values }: SpecGroup, price: Fen): Offered[] {
  const offered = values.map(readValue).map(({ name, price: typed }) => {
    const told = Math.round(Number(typed) * 100)
    return { name, more: typed.startsWith('+') ? told : typed ? told - price : 0, isExtra: typed.startsWith('+') && told > 0 }
  })
  // Who only names extras also sells it without.
  return offered.every(({ isExtra }) => isExtra) ? [{ name: '不加', more: 0, isExtra: false }, ...offered] : offered
}

/** What only their merchant knows, they are asked before anybody pays ¥2 for a drink with pearls. */
export function faultIn(groups: SpecGroup[], price: Fen): string | undefined {
  const kinds = groups.map(({ values }) => values.map(readValue))
  const unpriced = kinds.flat().find(({ name, price }) => !price && mayTellPrice(name))
  if (unpriced) return `“${unpriced.name}”卖多少钱？请写在它旁边`
  for (const values of kinds) {
    const lower = values.find(({ price: typed }) => typed && !typed.startsWith('+') && Math.round(Number(typed) * 100) < price)
    const usual = values.filter(({ price }) => !price).map(({ name }) => name).join('、')
    if (lower) return `“${lower.name}”比售价低：加价请写“+${lower.price}”，不是加价，就把售价改成最低的价格${usual && `，“${usual}”写上“${shortYuan(price / 100)}”`}`
  }
  const [one, other] = groups.flatMap(group => offeredIn(group, price).find(({ more, isExtra }) => more && !isExtra) ?? [])
  return other && `“${one.name}”和“${other.name}”不能都是总价：加价的请写“+”，如“+${shortYuan(other.more / 100)}”`
}

/** How many combinations the groups give. */
export const countChoices = (groups: SpecGroup[], price: Fen) => groups.length && groups.reduce((count, group) => count * offeredIn(group, price).length, 1)

/** What is called as before keeps its number. */
export function choicesOf(groups: SpecGroup[], price: Fen, before: SpecChoice[] = []): SpecChoice[] {
  let choices = groups.length ? [{ name: '', price }] : []
  for (const group of groups) {
    choices = choices.flatMap(choice => offeredIn(group, price).map(({ name, more }) => ({ name: `${choice.name} ${name}`.trim(), price: choice.price + more })))
  }
  let lastId = Math.max(0, ...before.map(({ id }) => id))
  return choices.map(choice => ({ id: before.find(({ name }) => name === choice.name)?.id ?? ++lastId, ...choice }))
}
