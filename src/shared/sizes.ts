/** Merchants name their specifications in groups; residents choose one of the combinations, each with its price. */
import type { Fen } from '@/types/numbers'

/** As merchants word them: a size with its values. */
export interface SpecGroup { name: string; values: string[] }
/** One of the combinations. */
export interface SpecChoice { id: number; name: string; price: Fen }

export const MOST_CHOICES = 100

interface SpecValue { name: string; price?: Fen; isMore: boolean }

/** "大杯 16元", "加珍珠 +2元". Nothing is taken off: "小杯 -3元" is a name. */
const PRICED = /^(|.*[^\d.-])(\d{1,6}(?:\.\d\d?)?)元$/
/** "加蛋 2元" needs no plus; 加大杯 is a size. */
const ADDS = /\+\s*$|^加(?![大长厚宽量])/

function readValue(typed: string): SpecValue {
  // Chinese keyboards have wide figures and signs of their own.
  const [, before, yuan] = PRICED.exec(typed.normalize('NFKC').trim()) ?? []
  return before === undefined ? { name: typed.trim(), isMore: false } : { name: before.replace(/[\s:+]+$/, ''), price: Math.round(Number(yuan) * 100), isMore: ADDS.test(before) }
}

/** Without their prices "10元" would have no name, and "面值100元" the same as "面值200元". */
function readGroup({ values }: SpecGroup): SpecValue[] {
  const read = values.map(readValue)
  const isClear = (name: string) => name && read.filter(value => value.name === name).length === 1
  return read.map((value, place) => isClear(value.name) ? value : { ...value, name: values[place] })
}

/** A bowl may cost half of the usual one, or twice as much; "珍珠 2元" adds to a drink of ¥12, also without its plus. */
function areWhole(values: SpecValue[], price: Fen): boolean {
  const prices = values.flatMap(value => value.isMore ? [] : value.price ?? [])
  return prices.includes(price) || Math.max(...prices) >= price / 2 && Math.min(...prices) >= price / 4
}

const WITHOUT: SpecValue = { name: '不加', isMore: false }

/** The first group with whole prices says what the product costs in each size; whatever others say adds to it. Who only names what adds also sells it without. */
function read(groups: SpecGroup[], price: Fen) {
  const named = groups.map(readGroup)
  const sizes = named.find(values => areWhole(values, price))
  const hasPlain = (values: SpecValue[]) => values === sizes || values.some(value => value.price === undefined)
  return { sizes, kinds: named.map(values => hasPlain(values) ? values : [WITHOUT, ...values]) }
}

/** How many combinations the groups give. */
export const countChoices = (groups: SpecGroup[], price: Fen) => groups.length && read(groups, price).kinds.reduce((count, values) => count * values.length, 1)

/** Where each size has a price of its own, nobody pays the product's: it costs what the cheapest does. */
export function usualPrice(groups: SpecGroup[], price: Fen): Fen {
  const prices = read(groups, price).sizes?.map(value => value.isMore ? price : value.price ?? price)
  return prices && !prices.includes(price) ? Math.min(...prices) : price
}

/** What is called as before keeps its number. */
export function choicesOf(groups: SpecGroup[], price: Fen, before: SpecChoice[] = []): SpecChoice[] {
  const { sizes, kinds } = read(groups, price)
  let choices = groups.length ? [{ name: '', price }] : []
  for (const values of kinds) {
    const added = ({ price: named, isMore }: SpecValue) => named === undefined ? 0 : values === sizes && !isMore ? named - price : named
    choices = choices.flatMap(choice => values.map(value => ({ name: `${choice.name} ${value.name}`.trim(), price: choice.price + added(value) })))
  }
  let lastId = Math.max(0, ...before.map(({ id }) => id))
  return choices.map(choice => ({ id: before.find(({ name }) => name === choice.name)?.id ?? ++lastId, ...choice }))
}
