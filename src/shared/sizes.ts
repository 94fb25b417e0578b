/** Merchants name their specifications in groups; residents choose one of the combinations, each with its price. */
import type { Fen } from '@/types/numbers'

/** As merchants word them: a size with its values. */
export interface SpecGroup { name: string; values: string[] }
/** One of the combinations. */
export interface SpecChoice { id: number; name: string; price: Fen }

export const MOST_CHOICES = 100

/** How many combinations the groups give. */
export const countChoices = (groups: SpecGroup[]) => groups.length && groups.reduce((count, { values }) => count * values.length, 1)

interface SpecValue { name: string; price?: Fen; isMore: boolean }

/** "大杯 16元", "加珍珠 +2元". */
const PRICED = /^(|.*[^\d.])(\d{1,6}(?:\.\d\d?)?)元$/

function readValue(typed: string): SpecValue {
  const value = typed.trim()
  const [, before = value, yuan] = PRICED.exec(value) ?? []
  return { name: before.replace(/[\s:：+＋]+$/, ''), price: yuan ? Math.round(Number(yuan) * 100) : undefined, isMore: /[+＋]\s*$/.test(before) }
}

/** Without their prices "10元" would have no name, and "面值100元" the same as "面值200元". */
function readGroup({ values }: SpecGroup): SpecValue[] {
  const read = values.map(readValue)
  const isClear = (name: string) => name && read.filter(value => value.name === name).length === 1
  return read.map((value, place) => isClear(value.name) ? value : { ...value, name: values[place] })
}

/** Where one costs less than half of the product, they are additions without their plus: "珍珠 2元". */
function areWhole(values: SpecValue[], price: Fen): boolean {
  const prices = values.flatMap(value => value.isMore ? [] : value.price ?? [])
  return prices.length > 0 && Math.min(...prices) >= price / 2
}

/** The first group with whole prices says what the product costs in each size; whatever others say adds to it. What is called as before keeps its number. */
export function choicesOf(groups: SpecGroup[], price: Fen, before: SpecChoice[] = []): SpecChoice[] {
  const read = groups.map(readGroup)
  const sizes = read.find(values => areWhole(values, price))
  let choices = groups.length ? [{ name: '', price }] : []
  for (const values of read) {
    const added = ({ price: named, isMore }: SpecValue) => named === undefined ? 0 : values === sizes && !isMore ? named - price : named
    choices = choices.flatMap(choice => values.map(value => ({ name: `${choice.name} ${value.name}`.trim(), price: choice.price + added(value) })))
  }
  let lastId = Math.max(0, ...before.map(({ id }) => id))
  return choices.map(choice => ({ id: before.find(({ name }) => name === choice.name)?.id ?? ++lastId, ...choice }))
}
