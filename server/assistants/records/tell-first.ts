/** Says who is first: "哪款卖得最好", "前三名里哪个最久没来", "哪款涨得快". */
import { clockOf, dayOf } from '../../core/town-time'
import { dayText } from './asks'
import { isOfPerson } from './chosen'
import { amountIn, tellValue } from './measure'
import { headOf, inOrder, noneOf, withValues } from './phrases'
import { first } from './ranks'
import { before, fairly } from './spans'
import type { Rank, Told, Understood } from './understood'
import { lately, type When, whenText } from './when'

const MANY = 10

/** 卖得最好, 最近 */
const bestOf = <Row>({ value, isLeast }: Rank<Row>): string => (isLeast ? value?.least : value?.most) ?? (isLeast ? '最早' : '最近')

export function tellFirst<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const { table, said: { wants }, steps, grouping } = one
  if (wants.yesNo && one.ranks.length === 2) return tellBoth(one, all, when)
  // "前三名里哪个最久没来" chooses twice.
  const ranks = one.ranks.map(rank => rank.isOfTime ? rank : { ...rank, value: rank.value ?? table.values?.[0] }).sort((a, b) => b.count - a.count)
  const [last, former] = [ranks.at(-1)!, ranks.slice(0, -1)]
  const among = former.reduce((rows, rank) => first(rows, rank, when), all)
  const rows = first(among, last, when)
  if (!rows.length) return { text: `${noneOf(one, when)}。`, rows }
  const asks = one.asks.filter(({ measure }) => !measure || measure.value && measure.value !== last.value)
  const names = withValues(one, rows.slice(0, MANY), [last.value], asks, when).join('、')
  if (last.isOfTime) return { text: `${grouping?.isTime ? `${dayText(dayOf(table.at!(rows[0])))}${clockOf(table.at!(rows[0]))}，` : ''}${bestOf(last)}的是${names}。`, rows }
  const isAny = (row: Row) => last.isLeast || last.value!.isEach || amountIn(last.value!, when)(row) !== 0
  // Of nothing there is no best one.
  if (last.value && !rows.some(isAny)) return { text: `${headOf(one, when)}${last.value.called}${tellValue(last.value, 0)}。`, rows }
  const next = last.value && last.count === 1 && rows.length === 1 && !wants.yesNo ? first(among, { ...last, count: 3 }, when).slice(1, 3).filter(isAny) : []
  const head = steps.every(isOfPerson) ? steps.map(({ what }) => what).join('') : `${headOf(one)}里，`
  const chosen = former.map(rank => `${bestOf(rank)}的${rank.count}${table.unit[0]}里，`).join('')
  return { text: `${head}${when ? whenText(when) : ''}${chosen}${bestOf(last)}的是${inOrder([names], withValues(one, next, [last.value], [], when))}。`, rows, all }
}

/** "哪款涨得快", "这个月比上个月哪款卖得多" */
export function tellChange<Row>({ table, ranks: [rank], whens }: Understood<Row>, all: Row[]): Told<Row> {
  const { isLeast, count, value = table.values!.find(({ during }) => during)! } = rank
  const [when = lately(30), other = before(when)] = whens
  const [now, then, remark] = whens.length === 2 ? fairly(when, other) : [when, other, '']
  const [own, earlier] = [amountIn(value, now), amountIn(value, then)]
  const changed = all.map(row => ({ row, change: (own(row) - earlier(row)) * (isLeast ? -1 : 1) })).filter(({ change }) => change > 0).sort((a, b) => b.change - a.change).slice(0, count)
  const told = changed.map(({ row }) => `${table.call(row)}（${tellValue(value, earlier(row), row)}到${tellValue(value, own(row), row)}）`)
  const text = told.length ? `${isLeast ? '跌' : '涨'}得最多的是${told.join('、')}` : `没有哪${table.unit[0]}${isLeast ? '少' : '多'}了`
  return { text: `${whenText(now)}和${whenText(then).replace('再往', '')}比，${text}。${remark}`, rows: changed.map(({ row }) => row) }
}

/** "库存最多的是不是卖得最好的" */
function tellBoth<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const both = one.ranks.map(rank => ({ rank, rows: first(all, rank, when) }))
  const isSame = both[0].rows.some(row => both[1].rows.includes(row))
  const told = both.map(({ rank, rows }) => `${bestOf(rank)}的是${withValues(one, rows, [rank.value], [], when).join('、')}`)
  return { text: `${isSame ? '是' : '不是'}，${told.join('，')}。`, rows: both[0].rows }
}
