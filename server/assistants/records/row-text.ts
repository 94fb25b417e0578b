/** What a language model reads of a table: what can be asked of it, and each row in a line. */
import { clockOf, dayOf } from '../../core/town-time'
import { dayText } from './aims'
import { amountIn, tellValue } from './measure'
import type { Source } from './source'
import type { PersonId, Table, Value } from './table'
import { EVER, isEver, type When } from './when'

export type AnyTable = Table<never>

export const traitsOf = ({ traits = [] }: AnyTable) => traits.filter(({ is, on, during }) => is ?? on ?? during)
const holdingFor = (table: AnyTable, row: never) => traitsOf(table).filter(({ is, can }) => is?.(row) && (can?.(row) ?? true))

/** What is so of a row, and what isn't; of several of one kind, such as 微信 and 支付宝, only the one that is. */
export function standingFor(table: AnyTable, row: never): string[] {
  const [all, holding] = [traitsOf(table), holdingFor(table, row)]
  const isOneOfKind = ({ kind, called }: typeof all[number]) => kind !== undefined && all.some(other => other.kind === kind && other.called !== called)
  const missing = all.filter(one => one.is && (one.can?.(row) ?? true) && !holding.some(({ called }) => called === one.called) && !isOneOfKind(one))
  return [...new Set([...holding.map(({ called }) => called), ...missing.flatMap(({ not }) => not ?? [])])]
}

/** What each row has so much of, in the days that are meant. */
export interface Amount { /** Two may share a name, such as what was received and how often. */ key: string; called: string; value: Value<never>; of: (row: never) => number }

/** Who reads it again for the next question sees that it isn't all there ever was. */
const inThose = (when: When, told: string) => told && !isEver(when) ? `这几天${told}` : told

const keyOf = ({ called, unit }: Value<never>) => `${called}(${unit[0]})`

/** One may stand there twice, for two ways to ask for it. */
export const amountsOf = ({ values = [] }: AnyTable, when: When = EVER): Amount[] => [...new Map(values.filter(({ called, unit }) => called && unit).map(value =>
  [keyOf(value), { key: keyOf(value), called: value.during ? inThose(when, value.called) : value.called, value, of: amountIn(value, when) }])).values()]

export function described({ name, table }: Source): string {
  const traits = new Set(traitsOf(table).map(({ called, not }) => not && !not.includes(called) ? `${called}/${not}` : called))
  const amounts = amountsOf(table)
  const keys = (isOfDays: boolean) => amounts.filter(({ value }) => Boolean(!table.at && value.during) === isOfDays).map(({ key }) => key).join('、')
  const [numbers, ofDays] = [keys(false), keys(true)]
  return [`${name}：${table.each ?? table.called}`, traits.size > 0 && `；条件：${[...traits].join('、')}`, numbers && `；数：${numbers}`, ofDays && `；按日期的数：${ofDays}`].filter(Boolean).join('')
}

/** "收款：33元，券减了：5元". Most payments have no discount: that isn't said of each. */
export const numbersText = (amounts: Amount[], numberOf: (amount: Amount) => number, row?: never): string => amounts.flatMap((one, at) => {
  const [{ value, called }, number] = [one, numberOf(one)]
  const isTold = Number.isFinite(number) && (number || !at || !value.unit.startsWith('元'))
  return isTold ? `${called}：${tellValue(row ? value : { unit: value.unit }, number, row)}` : []
}).join('，')

/** Two of one name are two people: the second is called so. */
export function naming({ nameOf, who }: AnyTable) {
  const ids = new Map<string, PersonId[]>()
  return (row: never): string => {
    if (!nameOf) return ''
    const [name, id] = [nameOf(row), who?.(row)]
    const same = ids.get(name) ?? []
    if (!same.includes(id)) ids.set(name, [...same, id])
    const place = ids.get(name)!.indexOf(id)
    return place ? `${name}（同名的第${place + 1}位）` : name
  }
}

/** So much is told of one besides its numbers, and of all together. */
const [LONGEST, ROOM] = [500, 1500]

export function rowTexts(table: AnyTable, amounts: Amount[], nameOf: (row: never) => string, when: When) {
  const { at, call, hasNoHours, whole, details, facts = [], text } = table
  const textOf = (row: never, traits: string[], own = facts, room = Infinity) => {
    const [day, clock] = at ? [dayOf(at(row)), hasNoHours ? '' : clockOf(at(row))] : ['', '']
    const what = call(row).replace(day && dayText(day), '').replace(clock, '').replace(/^的/, '')
    const name = table.nameOf?.(row) ?? ''
    // What has no time of its own has those of what happened to it: 卖出2026-11-03.
    const since = at ? [] : traitsOf(table).flatMap(({ on, called }) => [on?.(row) ?? []].flat().map(time => `${called}${dayOf(time)}`))
    const more = [...new Set([...since, table.isThing ? whole?.(row) ?? '' : '', details?.(row) ?? '', ...own.map(({ of, isTimed }) => isTimed ? inThose(when, of(row, when)) : of(row, when))])].filter(one => one && !traits.includes(one)).join('；')
    return [
      [day, clock, what.includes(name) ? what.replace(name, () => nameOf(row)) : `${nameOf(row)}，${what}`].filter(Boolean).join(' '),
      numbersText(amounts, ({ of }) => of(row), row), traits.join('、'), more.length > room ? `${more.slice(0, room)}…` : more,
    ].filter(Boolean).join('；')
  }
  return {
    /** Where many are told, less is told of each. */
    tell: (rows: never[]) => rows.map(row => textOf(row, standingFor(table, row), facts, Math.min(LONGEST, Math.round(ROOM / rows.length)))),
    /** What isn't so is looked for by nobody, and of what they bought only the most is told. */
    searched: (row: never) => `${textOf(row, holdingFor(table, row).map(({ called }) => called), facts.filter(({ isTimed }) => !isTimed))}；${text?.(row) ?? ''}`,
  }
}
