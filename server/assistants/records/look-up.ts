/** The tables of records as a tool for the language model: it names one, days, and what must be true; lines, numbers and sums come back. */
import { setImmediate } from 'node:timers/promises'
import { jsonSchema, tool } from 'ai'
import { literally } from '../../../src/shared/literally'
import { clockOf, dayAfter, dayOf, endOfMonth } from '../../core/town-time'
import { weekdayOf } from './aims'
import { amountsOf, type AnyTable, described, naming, numbersText, rowTexts, standingFor, traitsOf } from './row-text'
import type { Source } from './source'
import type { PersonId } from './table'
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
  /** In yuan where it is money. */
  at_least?: number
  at_most?: number
  least_first?: boolean
  limit?: number
}
type By = 'day' | 'hour' | 'weekday' | 'month' | 'who' | 'part' | 'is'

const [FIRST, LAST] = ['2000-01-01', '2099-12-31']
const MOST = 40

/** "2026-11", "2026-11-01到2026-11-20" */
function daysSaid(text: string): When | undefined {
  const days = text.match(/\d{4}-\d\d(?:-\d\d)?/g) ?? []
  const last = days.at(-1)
  return last && { name: '', from: `${days[0]}-01`.slice(0, 10), to: last.length < 10 ? endOfMonth(`${last}-01`) : last } || undefined
}

/** All that there ever was, unless days are named. */
function timeOf({ from, to, from_hour, to_hour, weekdays }: Wanted): When | undefined {
  const [first, last] = [daysSaid(from ?? FIRST)?.from, daysSaid(to ?? LAST)?.to]
  const hours = from_hour === undefined && to_hour === undefined ? undefined : { name: '', from: (from_hour ?? 0) * 60, to: (to_hour ?? 24) * 60, at: 0 }
  return first && last ? { name: '', from: first, to: last, hours, weekdays: weekdays && { name: '', days: weekdays.map(day => day % 7) } } : undefined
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

/** So many days lie in the time, or of one weekday: four Mondays are more than three. Today is one where the sums have something of it. */
function daysIn({ from, to, weekdays }: When, since: string, hasToday: boolean): number {
  const [first, last] = [from > since ? from : since, to < dayOf() ? to : dayOf()]
  return Math.max(1, daysOf({ name: '', from: first, to: last, weekdays }).length + Number(hasToday && first < last))
}

/** "来过2026-11", "入会2026-11-01到2026-11-20": a condition may have days of its own. */
const OWN_DAYS = /[（(\s]*\d{4}-\d\d.*$/

/** Which rows are meant, and which conditions the days narrow. Words that the table doesn't know are a fault that the model can mend. */
function conditionsOf(table: AnyTable, wanted: Wanted, when: When) {
  // Small models write a single one without its list.
  const [only, without] = [[wanted.only ?? []].flat(), [wanted.without ?? []].flat()]
  const all = [...only, ...without].map((said, at) => {
    const called = said.replace(OWN_DAYS, '')
    return { called, own: daysSaid(said), isMeant: at < only.length, trait: traitsOf(table).find(one => one.called === called || one.not === called) }
  })
  const unknown = all.flatMap(({ trait, called }) => trait ? [] : called)
  // Who joined in those days may have come again at any time.
  const first = table.at ? undefined : all.find(({ trait, isMeant }) => isMeant && trait?.on)
  const isNarrowed = (one: typeof all[number]) => !one.own && (!first || one === first) && !one.trait?.is
  const conditions = all.flatMap(one => {
    if (!one.trait) return []
    const { trait, own, called, isMeant } = one
    const is = isSo(trait, own ?? (isNarrowed(one) && (when.from > FIRST || when.to < LAST) ? when : undefined))
    return (row: never) => (is(row) !== (trait.not === called)) === isMeant && (trait.can?.(row) ?? true)
  })
  return { unknown, is: (row: never) => conditions.every(is => is(row)), on: first?.trait?.on, narrowed: all.filter(isNarrowed).map(({ called }) => called) }
}

const partOf: Record<By, (table: AnyTable, row: never, time: string) => unknown> = {
  day: (_table, _row, time) => dayOf(time), month: (_table, _row, time) => dayOf(time).slice(0, 7), weekday: (_table, _row, time) => weekdayOf(dayOf(time)),
  hour: ({ moments }, row, time) => (moments?.(row) ?? [time]).map(one => `${Number(clockOf(one).slice(0, 2))}点`),
  is: standingFor, who: ({ who, nameOf }, row) => (who ?? nameOf)?.(row), part: ({ parts, call }, row) => parts?.[0]?.of(row) ?? call(row),
}
const OF_TIME: By[] = ['day', 'month', 'weekday', 'hour']

/** Rows that belong together, and of whom the words speak: several may be called so. */
interface Group { key: unknown; person: PersonId; row: never; count: number; sums: Record<string, number> }

/** `since` is the first day of the records, but for a few. */
export async function lookUp(sources: Source[], wanted: Wanted, since: string): Promise<object> {
  const table = sources.find(({ name }) => name === wanted.table)?.table
  if (!table) return { error: `没有这张表，有：${sources.map(({ name }) => name).join('、')}` }
  const { by, words = '', at_least: least = -Infinity, at_most: most = Infinity } = wanted
  const when = timeOf(wanted)
  if (!when) return { error: '日期写成2026-12-01这样' }
  const { unknown, is, on, narrowed } = conditionsOf(table, wanted, when)
  if (unknown.length) return { error: `这张表不分“${unknown.join('、')}”，能分的：${traitsOf(table).map(({ called }) => called).join('、') || '没有'}` }
  const begun = table.since?.()
  const timeAt = table.at ?? (on && ((row: never) => [on(row)].flat()[0]!))
  if (by && OF_TIME.includes(by) && !timeAt) return { error: `这张表没有日期，要按日子分，先在only里写一个：${traitsOf(table).flatMap(({ on, called }) => on ? called : []).join('、') || '没有能写的'}` }
  const amounts = amountsOf(table, when)
  const sorting = amounts.find(({ key, value }) => [key, value.called].includes(wanted.sort_by ?? ''))
  if (wanted.sort_by && !sorting) return { error: `这张表没有“${wanted.sort_by}”这个数，有：${amounts.map(({ key }) => key).join('、') || '没有'}` }

  // What several have together is limited together.
  const limited = least > -Infinity || most < Infinity ? sorting ?? amounts.at(0) : undefined
  const isOfGroups = by !== undefined && !limited?.value.isEach
  const isWithin = (number: number) => { const told = limited?.value.unit.startsWith('元') ? number / 100 : number; return told >= least && told <= most }
  const nameOf = naming(table)
  const { tell, searched } = rowTexts(table, amounts, nameOf, when)
  // People shorten names: 肩颈十次卡 is 肩颈舒缓十次卡.
  const called = new RegExp(Array.from(words, literally).join('[^，；：]{0,4}'))
  const isMeant = (row: never) => is(row) && (!limited || isOfGroups || isWithin(limited.of(row))) && (!words || called.test(searched(row)))

  const sign = wanted.least_first ? -1 : 1
  const sizeOf = (row: never) => { const size = sorting?.of(row) ?? 0; return Number.isNaN(size) ? -Infinity : size * sign }
  const limit = Math.max(0, Math.min(wanted.limit ?? 10, MOST))
  // Of thousands of people each value costs time: who sorts by one gets the sum of that.
  const summed = amounts.filter(one => !one.value.isEach && (!sorting || one === sorting))
  const add = (to: Group, row: never, own = summed) => { to.count++; for (const { key, of } of own) to.sums[key] = (to.sums[key] ?? 0) + (of(row) || 0) }
  const all: Group = { key: '', person: undefined, row: undefined as never, count: 0, sums: {} }
  const groups = new Map<string, Group>()
  const people = new Set<PersonId>()
  let first: never[] = []
  for (const piece of partsOf(piecesOf(table, when, begun ?? since))) {
    const rows = piece.filter(isMeant)
    for (const row of rows) {
      if (!all.count) all.row = row
      add(all, row)
      people.add(table.who?.(row))
      const person = words && table.nameOf && called.test(table.nameOf(row)) ? table.who?.(row) : undefined
      for (const key of by ? [partOf[by](table, row, timeAt?.(row) ?? '')].flat() : [all.key]) {
        const id = JSON.stringify([key, person])
        if (!groups.has(id)) groups.set(id, { key, person, row, count: 0, sums: {} })
        // What several hours share belongs to none of them.
        add(groups.get(id)!, row, by === 'hour' && table.moments ? [] : summed)
      }
    }
    first = [...first, ...rows].slice(0, sorting ? undefined : limit)
    if (sorting) first = first.map(row => ({ row, size: sizeOf(row) })).sort((a, b) => b.size - a.size).slice(0, limit + 1).map(({ row }) => row)
    await setImmediate()
  }

  const persons = new Set(Array.from(groups.values(), ({ person }) => person))
  const isApart = persons.size > 1 && !persons.has(undefined)
  const daysOfGroup = ({ key, row }: Group) => {
    const weekdays = by === 'weekday' && key ? { name: '', days: ['日一二三四五六'.indexOf(String(key)[1])] } : when.weekdays
    return by === 'weekday' || !key && timeAt ? daysIn({ ...when, weekdays }, begun ?? since, dayOf(timeAt!(row)) === dayOf()) : 1
  }
  const weightOf = (group: Group) => (table.isSum || sorting ? Object.values(group.sums)[0] ?? group.count : group.count) / daysOfGroup(group)
  const sorted = [...groups.values()].filter(({ sums }) => !limited || !isOfGroups || isWithin(sums[limited.key])).sort((a, b) => (weightOf(b) - weightOf(a)) * sign)
  const unitOf = table.isOfPeople && (by === 'who' || isApart) ? '天' : table.unit[0]
  const meanOf = ({ sums }: Group, parts: number) => numbersText(summed.slice(0, 1), ({ key }) => sums[key] / parts)
  const dailyText = (group: Group, days = daysOfGroup(group)) => days > 1 ? [`${days}天平均每天${Math.round(group.count / days * 10) / 10}${unitOf}`, meanOf(group, days)].filter(Boolean).join('，') : ''
  const groupText = (group: Group): string => {
    const { key, row, count, sums } = group
    return [
      `${[by === 'who' ? nameOf(row) || key : key, by !== 'who' && isApart && nameOf(row)].filter(Boolean).join('，')}：${count}${unitOf}`, numbersText(summed.filter(({ key }, at) => !at || sums[key]), ({ key }) => sums[key]),
      by === 'weekday' && dailyText(group), by === 'who' && count > 1 && meanOf(group, count) && `平均每${unitOf}${meanOf(group, count)}`,
    ].filter(Boolean).join('；')
  }
  const isTied = sorting && limit > 0 && first.length > limit && sizeOf(first[limit]) === sizeOf(first[limit - 1])
  const listed = Math.min(Math.max(0, wanted.limit ?? 0) || MOST, MOST)

  people.delete(undefined)
  const isDated = wanted.from ?? wanted.to
  const nearest = !all.count && isDated ? nearestTo(table, isDated) : undefined
  const notes = [...new Set([
    isApart && `叫“${words}”的有${persons.size}个，各是各的：分开说，别加在一起`, by === 'is' && '一条可能在几组里，别把几组加起来',
    isDated && !table.at && `日期只管这些：${[...narrowed, ...amounts.flatMap(({ value }) => value.during ? value.called : [])].join('、') || '没有'}`,
    table.meaning, table.note, ...amounts.map(({ value }) => value.note), !all.count && words && `没有找到“${words}”：这几天没有，或者这张表不记这个，换一张查`,
  ])].filter(Boolean)
  return {
    ...table.at && { days: isDated ? `${wanted.from ?? '最早'}到${wanted.to ?? '最近'}` : '全部' }, ...begun && { records_since: begun },
    // Of several people, and of groups that were left out, nobody wants the sum.
    ...!isApart && !(limited && isOfGroups) && { count: all.count, ...table.at && people.size && { who: `一共${people.size}个` }, sums: numbersText(summed, ({ key }) => all.sums[key] ?? 0) },
    ...!isApart && !limited && all.count && (table.isSum || table.isOfPeople) && dailyText(all) && { mean: dailyText(all) },
    ...notes.length && { notes }, ...nearest !== undefined && { none_then_but: tell(nearest) },
    // Where each has one record, that says it all.
    ...(by ?? (isApart && all.count > persons.size)) && { groups_in_all: sorted.length, ...sorted.length > listed && { only: `共${sorted.length}组，只列出最${wanted.least_first ? '少' : '多'}的${listed}组` }, groups: sorted.slice(0, listed).map(groupText) },
    ...!by && { ...all.count > limit && { only: `共${all.count}条，只列出${limit}条${isTied ? '，后面还有一样的' : ''}` }, rows: first.slice(0, limit).map(tell) },
  }
}

const day = { type: 'string' as const, description: 'YYYY-MM-DD' }
const names = { type: 'array' as const, items: { type: 'string' as const } }
const describedAll = (sources: Source[]) => sources.map(described).join('\n')

/** `told` hears which table was read, and what came of it. */
export const lookUpTool = (sources: Source[], since: string, told?: (table: string, found: string) => void) => tool({
  description: `查记录。不写日期就是全部。有这些表：\n${describedAll(sources.filter(({ table }) => table.at))}\n下面的只有现在的样子，没有日期：\n${describedAll(sources.filter(({ table }) => !table.at))}`,
  inputSchema: jsonSchema<Wanted>({
    type: 'object', required: ['table'],
    properties: {
      table: { type: 'string', enum: sources.map(({ name }) => name) }, from: day, to: { ...day, description: '只问一天就和from一样' },
      from_hour: { type: 'number' }, to_hour: { type: 'number' }, weekdays: { type: 'array', items: { type: 'number' }, description: '0是周日' },
      only: { ...names, description: '只要这些，照表里的“条件”写；各有各的日子就写在后面：入会2026-11' }, without: { ...names, description: '不要这些' }, words: { type: 'string', description: '名字或内容里有这几个字' },
      by: { type: 'string', enum: Object.keys(partOf), description: '分组合计，多的在前；is是按“条件”分，part是按商品或种类' }, sort_by: { type: 'string', description: '“数”里的一个，从多到少' },
      at_least: { type: 'number', description: '这个数至少多少；分组时是每组的' }, at_most: { type: 'number' }, least_first: { type: 'boolean', description: '少的在前' }, limit: { type: 'number', description: '列出几条，只要合计就写0' },
    },
  }),
  async execute(wanted) {
    const found = await lookUp(sources, wanted, dayOf(since))
    told?.(wanted.table, JSON.stringify(found))
    return found
  },
})
