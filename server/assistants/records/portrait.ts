/** All that matters of one whom or what they speak of: what they ask in words of their own stands in it. */
import { amountIn, tellValue } from './measure'
import type { Source } from './source'
import type { Named, PersonId, Table } from './table'
import { EVER, lately } from './when'

type AnyTable = Table<never>

const DAYS = 30

/** What it has, and how much of that is new. */
function tellRow({ values = [], facts = [], details }: AnyTable, row: never): string {
  const told = values.filter(({ isMain }) => isMain).flatMap(value => {
    const amount = amountIn(value)(row)
    if (!amount || !Number.isFinite(amount)) return []
    const newly = value.during ? `（近${DAYS}天${tellValue(value, value.during(lately(DAYS))(row), row)}）` : ''
    return `${value.called}${tellValue(value, amount, row)}${newly}`
  })
  return [...facts.filter(({ isMain }) => isMain).map(({ of }) => of(row)), ...told, details?.(row)].filter(Boolean).join('，')
}

/** Each row that `isMeant` with all that matters of it. */
export const rowsTold = (sources: Source[], isMeant: (table: AnyTable, row: never) => boolean): string[] => sources.flatMap(({ table }) =>
  table.rows(EVER).filter(row => isMeant(table, row)).map(row => [table.call(row), tellRow(table, row)].filter(Boolean).join('：')))

/** What belongs to somebody, or stands with some shop. */
export const belongingTo = (sources: Source[], id: PersonId, called = ''): string[] => id === undefined ? []
  : rowsTold(sources.filter(({ table }) => table.belongs), (table, row) => table.who!(row) === id && table.belongs!(row)).map(told => told.replace(`${called}的`, '').replace(called, ''))

const FEW = 2

/** The one that a text names, and what belongs to him; nothing where it names none, or many. */
export function portraitIn(sources: Source[], text: string): string | undefined {
  const isTold = ({ values = [], facts = [] }: AnyTable) => [...values, ...facts].some(({ isMain }) => isMain)
  const [found] = sources.filter(({ table }) => isTold(table) && !table.belongs).flatMap(({ table }) => (table.named?.(text) ?? []).map((one: Named<never>) => ({ table, ...one })))
    .filter(({ rows }) => rows.length <= FEW).sort((a, b) => Number(Boolean(b.table.who)) - Number(Boolean(a.table.who)) || b.called.length - a.called.length)
  if (!found) return undefined
  const { table, rows: [row] } = found
  const called = table.call(row)
  return `关于${[`${called}：${tellRow(table, row).replace(called, '')}。`, ...belongingTo(sources, table.who?.(row), called)].join('\n· ')}${table.way ? `\n${table.way}` : ''}`
}
