/** Merchants name their specifications in groups; residents choose one of the combinations, each with its price. */
import type { Fen } from '@/types/numbers'

/** What a value is called, and what stands in its field of price: "16", "+2" for what adds, nothing where it costs what the product does. */
export interface SpecValue { name: string; price: string }
/** A size with its values as they are kept, the price in a second line: "中杯", "大杯\n16", "珍珠\n+2". */
export interface SpecGroup { name: string; values: string[] }
/** One of the combinations. */
export interface SpecChoice { id: number; name: string; price: Fen }

export const keptValue = ({ name, price }: SpecValue) => price ? `${name}\n${price}` : name
export function readValue(kept: string): SpecValue {
  const [name, price = ''] = kept.split('\n')
  return { name, price }
}

const isTotal = ({ price }: SpecValue) => price !== '' && !price.startsWith('+')

function offeredIn({ values }: SpecGroup, usual: Fen): { name: string; more: Fen }[] {
  const named = values.map(readValue)
  const offered = named.map(value => ({ name: value.name, more: Math.round(Number(value.price) * 100) - (isTotal(value) ? usual : 0) }))
  // Who only names extras also sells it without.
  return named.every(({ price }) => price.startsWith('+')) ? [{ name: '不加', more: 0 }, ...offered] : offered
}

/** What is called as before keeps its number. No other ever gets it: who had chosen what is gone would buy that. */
export function choicesOf(groups: SpecGroup[], price: Fen, before: SpecChoice[] = []): SpecChoice[] {
  let choices = groups.length ? [{ name: '', price }] : []
  for (const group of groups) {
    const offered = offeredIn(group, price)
    choices = choices.flatMap(choice => offered.map(({ name, more }) => ({ name: `${choice.name} ${name}`.trim(), price: choice.price + more })))
  }
  return choices.map(choice => ({ id: before.find(({ name }) => name === choice.name)?.id ?? Math.ceil(Math.random() * 1e9), ...choice }))
}

/** Why nobody can choose among them, if so. */
export function faultIn(groups: SpecGroup[], price: Fen): string | undefined {
  const kinds = groups.map(group => offeredIn(group, price))
  if (kinds.reduce((count, offered) => count * offered.length, 1) > 100) return '规格组合不能超过100种'
  if (kinds.reduce((length, offered) => length + Math.max(...offered.map(({ name }) => name.length)), 0) > 100) return '规格名称连起来不能超过100字'
  if (groups.filter(({ values }) => values.map(readValue).some(isTotal)).length > 1) return '加价的要写加号，如“+2”'
  const choices = choicesOf(groups, price)
  if (new Set(choices.map(({ name }) => name)).size < choices.length) return '规格不能重名'
  // Lists show this price: somebody must get it.
  if (choices.length && !choices.some(choice => choice.price === price)) return '售价要和其中一种规格的价格一样'
  return undefined
}
