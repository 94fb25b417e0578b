/** The tables of records as a tool for the language model: it names one, days, and what must be true; lines, numbers and sums come back. */
import { jsonSchema, tool } from 'ai'
import { dayOf } from '../../core/town-time'
import { WEEKDAYS } from './aims'
import { comesWhole, gather, type Group } from './gathered'
import { type Amount, type AnyTable, described, naming, numbersText, rowTexts } from './row-text'
import type { Source } from './source'
import { type Asked, parts, read, type Wanted } from './wanted'
import { daysOf, type When } from './when'

const [MOST, USUAL] = [40, 10]

/** Who is wrong by a day hears of the row that lies nearest. */
function nearestTo(table: AnyTable, day: string): never | undefined {
  const { at } = table
  const away = (row: never) => Math.abs(Date.parse(dayOf(at!(row))) - Date.parse(day))
  return at && comesWhole(table) ? table.rows().toSorted((a, b) => away(a) - away(b)).at(0) : undefined
}

/** A bike is found where few things are listed, though it is called otherwise there. */
function missing(table: AnyTable, words: string): string {
  const all = table.at && !comesWhole(table) ? [] : table.rows()
  return `没有找到“${words}”：${all.length && all.length <= USUAL ? `这里只有${all.map(table.call).join('、')}` : '这几天没有，或者这张表不记这个，换一张查'}`
}

/** So many days lie in the time. Today is one where the sums have something of it. */
function daysIn({ from, to, weekdays }: When, since: string, hasToday: boolean): number {
  const [first, last] = [from > since ? from : since, to < dayOf() ? to : dayOf()]
  return Math.max(1, daysOf({ name: '', from: first, to: last, weekdays }).length + Number(hasToday && first < last))
}

/** Of three that are equal nobody is told one, unless they are many. */
function withEqual<Row>(rows: Row[], limit: number, sizeOf?: (row: Row) => number): number {
  if (!sizeOf || !limit) return limit
  const end = rows.findIndex((row, at) => at >= limit && sizeOf(row) !== sizeOf(rows[limit - 1]))
  return Math.max(limit, Math.min(end < 0 ? rows.length : end, USUAL))
}

/** Nothing is cut in silence, nor is what equals the last that is listed. */
function cut<Row>(rows: Row[], limit: number, told: string, sizeOf?: (row: Row) => number): string | undefined {
  if (rows.length <= limit) return undefined
  return sizeOf && limit && sizeOf(rows[limit]) === sizeOf(rows[limit - 1]) ? `${told}，后面还有一样的` : told
}

/** "他花的钱排第几": whom the words name stands among all others. */
async function placesOf(asked: Asked, rows: never[], sizeOf: (row: never) => number, since: string): Promise<number[]> {
  const sizes = rows.map(sizeOf)
  if (!asked.says) return sizes.map(size => sizes.indexOf(size) + 1)
  const places = sizes.map(() => 1)
  const isSo = (row: never) => {
    const size = asked.isSo(row) ? sizeOf(row) : -Infinity
    for (const [at, own] of sizes.entries()) if (size > own) places[at]++
    return false
  }
  await gather({ ...asked, isSo, says: undefined }, { since, limit: 0, summed: [], searched: () => '' })
  return places
}

interface Told { summed: Amount[]; since: string; nameOf: (row: never) => string; isApart: boolean }

/** How groups are told: "周日：106笔；收款：5819元；8天平均每天13.3笔，收款：727.38元". */
function groupTexts({ table, when, by, timeOf }: Asked, { summed, since, nameOf, isApart }: Told) {
  // Who comes counts once a day.
  const unit = !table.isOfPeople ? table.unit[0] : by === 'who' || isApart ? '次' : '人次'
  const meanOf = ({ sums }: Group, parts: number) => numbersText(summed.slice(0, 1), ({ key }) => sums[key] / parts)
  const days = ({ row }: Group, weekdays = when.weekdays) => timeOf ? daysIn({ ...when, weekdays }, since, dayOf(timeOf(row)) === dayOf()) : 1
  // Four Mondays are more than three.
  const daysOfKey = (group: Group) => by === 'weekday' ? days(group, { name: '', days: [WEEKDAYS.indexOf(String(group.key)[1])] }) : 1
  const daily = (group: Group, count: number) => count > 1 ? [`${count}天平均每天${Math.round(group.count / count * 10) / 10}${unit}`, meanOf(group, count)].filter(Boolean).join('，') : ''
  return {
    mean: (all: Group) => table.isSum || table.isOfPeople ? [`平均每${unit}${meanOf(all, all.count)}`, daily(all, days(all))].filter(Boolean).join('；') : '',
    weightOf: (group: Group, isOfSum: boolean) => (isOfSum ? Object.values(group.sums)[0] ?? group.count : group.count) / daysOfKey(group),
    tell(group: Group): string {
      const { key, row, count, people, sums } = group
      const name = [by === 'who' ? nameOf(row) || key : key, by !== 'who' && isApart && nameOf(row)].filter(Boolean).join('，')
      const each = by === 'who' && count > 1 ? meanOf(group, count) : ''
      const whose = table.at && by !== 'who' && !isApart && people.size > 0 && `${people.size}${table.whom ?? '人'}`
      return [`${name}：${count}${unit}`, whose, numbersText(summed.filter(({ key }, at) => !at || sums[key]), ({ key }) => sums[key]), daily(group, daysOfKey(group)), each && `平均每${unit}${each}`].filter(Boolean).join('；')
    },
  }
}

/** `from` is the first day of the records, but for a few. */
export async function lookUp(sources: Source[], wanted: Wanted, from: string): Promise<object> {
  const asked = read(sources, wanted)
  if ('error' in asked) return asked
  const { table, when, by, amounts, sorting, hasEnoughInAll = () => true, narrowed, unsure } = asked
  const since = table.since?.() ?? from
  const sign = wanted.least_first ? -1 : 1
  const sizeOf = sorting && ((row: never) => { const size = sorting.of(row); return Number.isNaN(size) ? -Infinity : size * sign })
  // Of thousands of people each value costs time: who sorts by one gets the sum of that.
  const summed = amounts.filter(one => !one.value.isEach && (!sorting || one === sorting))
  const nameOf = naming(table)
  const { tell, searched } = rowTexts(table, amounts, nameOf, when)
  const most = Math.max(0, Math.min(wanted.limit ?? USUAL, MOST))
  const { all, groups, first } = await gather(asked, { since, limit: Math.max(most, USUAL) + 1, sizeOf, summed, searched })
  const limit = withEqual(first, most, sizeOf)
  const count = all?.count ?? 0

  const persons = new Set(groups.map(({ person }) => person))
  const isApart = persons.size > 1 && !persons.has(undefined)
  const texts = groupTexts(asked, { summed, since, nameOf, isApart })
  const weightOf = (group: Group) => texts.weightOf(group, Boolean(table.isSum || sorting)) * sign
  const meant = groups.filter(hasEnoughInAll).sort((a, b) => weightOf(b) - weightOf(a))
  const listed = withEqual(meant, Math.max(0, Math.min(wanted.limit ?? MOST, MOST)) || MOST, weightOf)

  const shown = first.slice(0, limit)
  // Of payments and visits nobody asks it, and of what merely has the words in it they mean the first among those.
  const places = sizeOf && !table.at && !by && !(wanted.words && persons.has(undefined)) ? await placesOf(asked, shown, sizeOf, since) : []
  const placed = (text: string, at: number) => places[at] ? `${wanted.least_first ? '倒数' : ''}第${places[at]}：${text}` : text

  const isDated = wanted.from ?? wanted.to
  const nearest = !count && isDated ? nearestTo(table, isDated) : undefined
  const notes = [
    isApart && `“${wanted.words}”有${persons.size}${table.whom ?? '个人'}，各是各的：分开说，别加在一起`, by === 'is' && '一条可能在几组里，别把几组加起来',
    isDated && !table.at && (narrowed.length ? `“${narrowed.join('、')}”只看这几天，以前的不算` : '日期没有挑行，只管写着“这几天”的数'),
    table.meaning, table.note, ...amounts.map(({ value }) => value.note), !count && wanted.words && missing(table, wanted.words),
    !count && unsure.length && `没有记${unsure.join('、')}的不算`,
  ].filter(Boolean)
  return {
    ...table.at && { days: isDated ? `${wanted.from ?? '最早'}到${wanted.to ?? '最近'}` : '全部' }, ...table.since?.() && { records_since: since },
    // Of several people, of groups that were left out, and of a single record nobody wants the sum.
    ...!isApart && !asked.hasEnoughInAll && {
      // What isn't found may stand elsewhere: it is no nought.
      ...(all ?? !wanted.words) && { count }, ...all?.people.size && { who: `一共${all.people.size}${table.whom ?? '人'}` },
      ...all && (by ?? !(count === 1 && limit)) && { sums: numbersText(summed, ({ key }) => all.sums[key]) || undefined }, ...all && texts.mean(all) && { mean: texts.mean(all) },
    },
    ...notes.length && { notes: [...new Set(notes)] }, ...nearest !== undefined && { none_then_but: tell([nearest])[0] },
    // Where each of them has one record, that says it all.
    ...(by ?? (isApart && count > persons.size)) && {
      groups_in_all: meant.length, only: cut(meant, listed, `共${meant.length}组，只列出最${wanted.least_first ? '少' : '多'}的${listed}组`, weightOf), groups: meant.slice(0, listed).map(texts.tell),
    },
    ...!by && { only: cut(first, limit, `共${count}条，只列出${limit}条`, sizeOf), rows: tell(shown).map(placed) },
  }
}

const day = { type: 'string' as const, description: 'YYYY-MM-DD' }
const hour = { type: 'number' as const, minimum: 0, maximum: 24 }
const names = { type: 'array' as const, items: { type: 'string' as const } }
const tell = (sources: Source[]) => sources.map(described).join('\n')

/** `told` hears which table was read, and what came of it. */
export const lookUpTool = (sources: Source[], since: string, told?: (table: string, found: string) => void) => tool({
  description: `查记录。不写日期就是全部。有这些表：\n${tell(sources.filter(({ table }) => table.at))}\n下面的列出现在的全部，日期不挑行，只管“按日期的数”和入会、来过这样的条件：\n${tell(sources.filter(({ table }) => !table.at))}`,
  inputSchema: jsonSchema<Wanted>({
    type: 'object', required: ['table'],
    properties: {
      table: { type: 'string', enum: sources.map(({ name }) => name) }, from: day, to: { ...day, description: '只问一天就和from一样' },
      from_hour: hour, to_hour: hour, weekdays: { type: 'array', items: { type: 'number', minimum: 0, maximum: 7 }, description: '0是周日' },
      only: { ...names, description: '只要这些，照表里的“条件”写；各有各的日子就写在后面：入会2026-11' }, without: { ...names, description: '不要这些' }, words: { type: 'string', description: '名字或内容里有这几个字' },
      by: { type: 'string', enum: [...parts], description: '分组合计，多的在前；is是按“条件”分，part是按商品或种类' }, sort_by: { type: 'string', description: '“数”里的一个，从多到少，每条写着排第几' },
      at_least: { type: 'number', description: '这个数至少多少；分组时是每组的' }, at_most: { type: 'number' }, least_first: { type: 'boolean', description: '少的在前' }, limit: { type: 'number', minimum: 0, description: '列出几条，只要合计就写0' },
    },
  }),
  async execute(wanted) {
    const found = await lookUp(sources, wanted, dayOf(since))
    told?.(wanted.table, JSON.stringify(found))
    return found
  },
})
