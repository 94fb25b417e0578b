/** The tables of records as a tool for the language model: it names one, days, and what must be true; rows, numbers and sums come back. */
import { setImmediate } from 'node:timers/promises'
import { jsonSchema, tool } from 'ai'
import { literally } from '../../../src/shared/literally'
import { clockOf, dayAfter, dayOf } from '../../core/town-time'
import { amountIn, tellValue } from './measure'
import type { Source } from './source'
import type { PersonId, Table, Value } from './table'
import { isSo } from './traits'
import { daysOf, type When, within } from './when'

interface Wanted {
  table: string
  from?: string
  to?: string
  from_hour?: number
  to_hour?: number
  weekdays?: number[]
  only?: string[]
  without?: string[]
  words?: string
  by?: By
  sort_by?: string
  least_first?: boolean
  limit?: number
}
type By = 'day' | 'hour' | 'weekday' | 'month' | 'who' | 'part' | 'is'
type AnyTable = Table<never>

const [FIRST, LAST] = ['2000-01-01', '2099-12-31']
const MOST = 40

/** Two may share a name, such as what was received and how often. */
const keyOf = ({ called, unit }: Value<never>) => `${called}(${unit[0]})`
/** One may stand there twice, for two ways to ask for it. */
const valuesOf = ({ values = [] }: AnyTable) => [...new Map(values.filter(({ called, unit }) => called && unit).map(value => [keyOf(value), value])).values()]
const traitsOf = ({ traits = [] }: AnyTable) => traits.filter(({ is, on, during }) => is ?? on ?? during)
const holdingFor = (table: AnyTable, row: never) => [...new Set(traitsOf(table).flatMap(({ is, called, not }) => !is ? [] : is(row) ? called : not ?? []))]

/** What a model must know of a table to ask it. */
function described({ name, table }: Source): string {
  const [traits, values] = [new Set(traitsOf(table).map(({ called, not }) => not ? `${called}/${not}` : called)), valuesOf(table).map(keyOf)]
  return [`${name}：${table.called}`, !table.at && '（只有现在的状态，没有日期）', traits.size > 0 && `；条件：${[...traits].join('、')}`, values.length > 0 && `；数：${values.join('、')}`].filter(Boolean).join('')
}

/** All that there ever was, unless days are named. */
function timeOf({ from = FIRST, to = LAST, from_hour, to_hour, weekdays }: Wanted): When {
  const hours = from_hour === undefined && to_hour === undefined ? undefined : { name: '', from: (from_hour ?? 0) * 60, to: (to_hour ?? 24) * 60, at: 0 }
  return { name: '', from, to, hours, weekdays: weekdays && { name: '', days: weekdays } }
}

/** So many days are read at once: others are answered between them. */
const DAYS = 10

/** The latest days first. What is to come, and what was before `since`, is one piece each. */
function* spansOf({ from, to }: When, since: string): Iterable<When> {
  const span = (first: string, last: string): When[] => first <= to && last >= from ? [{ name: '', from: first > from ? first : from, to: last < to ? last : to }] : []
  yield* span(dayAfter(dayOf(), 1), LAST)
  let last = dayOf()
  for (; last >= since && last >= from; last = dayAfter(last, -DAYS)) yield* span(dayAfter(last, 1 - DAYS), last)
  yield* span(FIRST, last)
}

function* piecesOf(table: AnyTable, when: When, since: string): Iterable<never[]> {
  const { at, isAhead } = table
  if (!at) return yield table.rows(when)
  const isMeant = (row: never) => within(when)(at(row))
  // What is due depends on the days that are asked for.
  for (const span of isAhead || comesWhole(table) ? [when] : spansOf(when, since)) yield table.rows(span).filter(isMeant)
}

/** So many rows are read at once: of some people much is told. */
const ROWS = 50

function* partsOf(pieces: Iterable<never[]>): Iterable<never[]> {
  for (const piece of pieces) for (let from = 0; from < piece.length; from += ROWS) yield piece.slice(from, from + ROWS)
}

/** Some tables know their rows only as a whole, whatever days are asked for. */
const comesWhole = (table: AnyTable) => table.rows({ name: '', from: FIRST, to: FIRST }).length > 0

/** Who is wrong by a day hears of the row that lies nearest. */
function nearestTo(table: AnyTable, day: string): never | undefined {
  const { at } = table
  const away = (row: never) => Math.abs(Date.parse(dayOf(at!(row))) - Date.parse(day))
  return at && comesWhole(table) ? table.rows().toSorted((a, b) => away(a) - away(b)).at(0) : undefined
}

/** So many of these days lie in the time: four Mondays are more than three. Today is one where the sums have something of it. */
function daysIn(by: By, key: unknown, { from, to }: When, since: string, hasToday: boolean): number | undefined {
  if (by !== 'weekday') return undefined
  const [first, last] = [from > since ? from : since, to < dayOf() ? to : dayOf()]
  const weekdays = { name: '', days: ['日一二三四五六'.indexOf(String(key)[1])] }
  return daysOf({ name: '', from: first, to: last, weekdays }).length + Number(hasToday && first < last)
}

/** Which rows are meant; words that the table doesn't know are a fault that the model can mend. */
function conditionOf(table: AnyTable, { only = [], without = [] }: Wanted, when: When) {
  const traitCalled = (called: string) => traitsOf(table).find(one => one.called === called || one.not === called)
  const holds = (called: string) => {
    const trait = traitCalled(called)!
    const is = isSo(trait, when.from > FIRST || when.to < LAST ? when : undefined)
    return (row: never) => is(row) !== (trait.not === called)
  }
  const unknown = [...only, ...without].filter(called => !traitCalled(called))
  if (unknown.length) return { unknown }
  const [all, none] = [only.map(holds), without.map(holds)]
  return { is: (row: never) => all.every(is => is(row)) && !none.some(is => is(row)) }
}

/** Two of one name are two people: the second is called so. */
function naming({ nameOf, who }: AnyTable) {
  const ids = new Map<string, PersonId[]>()
  return (row: never): string => {
    const [name, id] = [nameOf!(row), who?.(row)]
    const same = ids.get(name) ?? []
    if (!same.includes(id)) ids.set(name, [...same, id])
    const place = ids.get(name)!.indexOf(id)
    return place ? `${name}（同名的第${place + 1}位）` : name
  }
}

const partOf: Record<By, (table: AnyTable, row: never) => unknown> = {
  day: ({ at }, row) => at && dayOf(at(row)), month: ({ at }, row) => at && dayOf(at(row)).slice(0, 7),
  hour: ({ at, moments }, row) => at && (moments?.(row) ?? [at(row)]).map(time => `${Number(clockOf(time).slice(0, 2))}点`), weekday: ({ at }, row) => at && `周${'日一二三四五六'[new Date(at(row)).getDay()]}`,
  is: holdingFor,
  who: ({ who, nameOf }, row) => (who ?? nameOf)?.(row), part: ({ parts, call }, row) => parts?.[0]?.of(row) ?? call(row),
}

interface Group { key: unknown; row: never; count: number; sums: Record<string, number> }

/** `since` is the first day of the records, but for a few. */
export async function lookUp(sources: Source[], wanted: Wanted, since: string): Promise<object> {
  const table = sources.find(({ name }) => name === wanted.table)?.table
  if (!table) return { error: `没有这张表，有：${sources.map(({ name }) => name).join('、')}` }
  const when = timeOf(wanted)
  const { is, unknown } = conditionOf(table, wanted, when)
  if (unknown) return { error: `这张表不分“${unknown.join('、')}”，能分的：${traitsOf(table).map(({ called }) => called).join('、') || '没有'}` }

  const values = valuesOf(table).map(value => ({ value, key: keyOf(value), of: amountIn(value, when) }))
  const sorting = values.find(({ key, value }) => [key, value.called].includes(wanted.sort_by ?? ''))
  // Of thousands of people each value costs time: who sorts by one gets the sum of that.
  const summed = values.filter(one => !one.value.isEach && (!sorting || one === sorting))
  const told = (amounts: Record<string, number>) => Object.fromEntries(values.flatMap(({ key, value }) => Number.isFinite(amounts[key]) ? [[key, tellValue({ unit: value.unit }, amounts[key])]] : []))
  const call = naming(table)
  const shown = (row: never) => ({
    what: table.call(row), ...table.at && { at: `${dayOf(table.at(row))} ${clockOf(table.at(row))}` }, ...table.nameOf && { who: call(row) },
    ...Object.fromEntries(values.flatMap(({ key, value, of }) => Number.isFinite(of(row)) ? [[key, tellValue(value, of(row), row)]] : [])),
    is: holdingFor(table, row).join('、'),
    more: [...new Set([table.details?.(row) ?? '', ...(table.facts ?? []).map(({ of }) => of(row, when))])].filter(Boolean).join('；').slice(0, 500),
  })

  // People shorten names: 肩颈十次卡 is 肩颈舒缓十次卡.
  const called = new RegExp(Array.from(wanted.words ?? '', literally).join('[^"，；]{0,4}'))
  const groups = new Map<unknown, Group>()
  const limit = Math.max(0, Math.min(wanted.limit ?? 10, MOST))
  const people = new Set<PersonId>()
  const size = sorting && ((row: never) => sorting.of(row))
  let count = 0
  let first: never[] = []
  const sums: Record<string, number> = {}
  const add = (to: Record<string, number>, row: never) => { for (const { key, of } of summed) to[key] = (to[key] ?? 0) + (of(row) || 0) }

  for (const piece of partsOf(piecesOf(table, when, table.since?.() ?? since))) {
    const rows = piece.filter(row => is(row) && (!wanted.words || called.test(JSON.stringify([shown(row), table.text?.(row)]))))
    for (const row of rows) {
      add(sums, row)
      if (table.isOfPeople) people.add(table.who?.(row))
      for (const key of wanted.by ? [partOf[wanted.by](table, row)].flat() : []) {
        const group = groups.get(key) ?? { key, row, count: 0, sums: {} }
        groups.set(key, group)
        group.count++
        // What several hours share belongs to none of them.
        if (!(wanted.by === 'hour' && table.moments)) add(group.sums, row)
      }
    }
    count += rows.length
    first = size ? [...first, ...rows].map(row => ({ row, by: size(row) })).sort((a, b) => b.by - a.by).slice(0, limit).map(({ row }) => row) : [...first, ...rows.slice(0, limit - first.length)]
    await setImmediate()
  }

  const nearest = !count && (wanted.from ?? wanted.to) ? nearestTo(table, wanted.from ?? wanted.to!) : undefined
  const isDated = wanted.from ?? wanted.to
  const notes = new Set([isDated && !table.at && '日期不挑这张表的行，只管“条件”和“数”：要挑，在only里写条件', table.meaning, table.note, ...values.map(({ value }) => value.note), !count && wanted.words && `没有找到“${wanted.words}”：这几天没有，或者这张表不记这个`].filter(Boolean))
  const all = {
    ...isDated && table.at && { days: `${wanted.from ?? '最早'}到${wanted.to ?? '最近'}` }, count, ...table.isOfPeople && { people: people.size }, sums: told(sums), ...nearest !== undefined && { none_then_but: shown(nearest) },
    ...notes.size > 0 && { notes: [...notes] }, ...table.since?.() && { records_since: table.since() },
  }
  if (!wanted.by) return { ...all, ...count > first.length && { only: `共${count}条，只列出${first.length}条` }, rows: first.map(shown) }
  // Those with most stay where there are too many.
  const weight = (group: Group) => table.isSum || sorting ? Object.values(group.sums)[0] ?? group.count : group.count
  const most = Math.min(wanted.limit ?? MOST, MOST)
  const largest = [...groups.values()].sort((a, b) => (weight(b) - weight(a)) * (wanted.least_first ? -1 : 1)).slice(0, most)
  const averageOf = ({ sums }: Group, days: number) => told(Object.fromEntries(Object.entries(sums).filter(([key]) => key.endsWith('(元)')).map(([key, sum]) => [key, Math.round(sum / Math.max(days, 1))])))
  return {
    ...all, groups_in_all: groups.size, ...groups.size > most && { only: `共${groups.size}组，只列出最${wanted.least_first ? '少' : '多'}的${most}组` },
    groups: largest.map(group => {
      const days = daysIn(wanted.by!, group.key, when, table.since?.() ?? since, table.at !== undefined && dayOf(table.at(group.row)) === dayOf())
      return { [wanted.by!]: wanted.by === 'who' && table.nameOf ? call(group.row) : group.key, days, count: group.count, ...told(group.sums), ...days ? { average_a_day: averageOf(group, days) } : wanted.by === 'who' && group.count > 1 && { average_each: averageOf(group, group.count) } }
    }),
  }
}

const day = { type: 'string' as const, description: 'YYYY-MM-DD' }
const names = { type: 'array' as const, items: { type: 'string' as const } }

/** `told` hears which table was read, and what came of it. */
export const lookUpTool = (sources: Source[], since: string, told?: (table: string, found: string) => void) => tool({
  description: `查记录。不写日期就是全部。有这些表：\n${sources.map(described).join('\n')}`,
  inputSchema: jsonSchema<Wanted>({
    type: 'object', required: ['table'],
    properties: {
      table: { type: 'string', enum: sources.map(({ name }) => name) }, from: day, to: { ...day, description: 'YYYY-MM-DD，只问一天就和from一样' },
      from_hour: { type: 'number' }, to_hour: { type: 'number' }, weekdays: { type: 'array', items: { type: 'number' }, description: '0是周日' },
      only: { ...names, description: '只要这些，照表里的“条件”写' }, without: { ...names, description: '不要这些' }, words: { type: 'string', description: '名字或内容里有这几个字' },
      by: { type: 'string', enum: Object.keys(partOf), description: '分组合计，多的在前；is是按“条件”分，part是按商品或种类' }, sort_by: { type: 'string', description: '“数”里的一个，从多到少' }, least_first: { type: 'boolean', description: '分组时少的在前' }, limit: { type: 'number', description: '列出几条，只要合计就写0' },
    },
  }),
  async execute(wanted) {
    const found = await lookUp(sources, wanted, dayOf(since))
    told?.(wanted.table, JSON.stringify(found))
    return found
  },
})
