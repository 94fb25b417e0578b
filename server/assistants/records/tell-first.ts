/** Says who is first: "哪款卖得最好", "前三名里哪个最久没来", "哪款涨得快". */
import { clockOf, dayOf } from '../../core/town-time'
import { inWords } from '../../tools/hearing/numbers'
import { dayText } from './asks'
import { amountIn, tellValue } from './measure'
import { headOf, noneOf, withValues } from './phrases'
import { first, type Rank } from './ranks'
import { before } from './spans'
import type { Told } from './tell'
import type { Understood } from './understood'
import { lately, type When, whenText } from './when'

const MANY = 10

const mostOf = <Row>({ value, isLeast }: Rank<Row>): string | undefined => isLeast ? value?.least : value?.most

/** 卖得最好, 最近; "第二名" is 卖得第二好. */
function bestOf<Row>(rank: Rank<Row>): string {
  const best = mostOf(rank) ?? (rank.isLeast ? '最早' : '最近')
  return rank.place ? best.replace('最', `第${inWords(rank.place)}`) : best
}

export function tellFirst<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const { table, said: { wants }, steps, grouping } = one
  if (one.ranks[0].isChange) return tellChange(one, all, one.ranks[0], when ?? lately(30))
  if (wants.yesNo && one.ranks.length === 2) return tellBoth(one, all, when)
  // "前三名里哪个最久没来" chooses twice.
  const ranks = one.ranks.map(rank => rank.isOfTime ? rank : { ...rank, value: rank.value ?? table.values?.[0] }).sort((a, b) => b.count - a.count)
  const [last, former] = [ranks.at(-1)!, ranks.slice(0, -1)]
  const among = former.reduce((rows, rank) => first(rows, rank, when), all)
  const rows = first(among, last, when)
  if (!rows.length) return { text: `${noneOf(one, when)}。`, rows }
  const asks = one.asks.filter(({ measure }) => !measure || measure.value && measure.value !== last.value)
  const names = withValues(one, rows.slice(0, MANY), [last.value], asks, when).join('、')
  const day = last.isOfTime && grouping?.isTime ? `${dayText(dayOf(table.at!(rows[0])))}${clockOf(table.at!(rows[0]))}，` : ''
  const isAny = (row: Row) => last.isLeast || last.value!.isEach || amountIn(last.value!, when)(row) !== 0
  // Of nothing there is no best one.
  if (last.value && !rows.some(isAny)) return { text: `${headOf(one, when)}${last.value.called}${tellValue(last.value, 0)}。`, rows }
  if (last.isOfTime) return { text: `${day}${bestOf(last)}的是${names}。`, rows }
  const isOfOne = last.value && last.count === 1 && !last.place && rows.length === 1 && !wants.yesNo
  const next = isOfOne ? first(among, { ...last, count: 3 }, when).slice(1, 3).filter(isAny) : []
  const rest = next.length ? `，后面是${withValues(one, next, [last.value], [], when).join('、')}` : ''
  const head = steps.every(({ isPerson }) => isPerson) ? steps.map(({ what }) => what).join('') : `${headOf(one)}里，`
  const chosen = former.map(rank => `${mostOf(rank)}的${rank.count}${table.unit[0]}里，`).join('')
  return { text: `${head}${when ? whenText(when) : ''}${chosen}${bestOf(last)}的是${names}${rest}。`, rows, all, value: last.value }
}

/** "哪款涨得快", "谁最近买得少了" */
export function tellChange<Row>({ table }: Understood<Row>, all: Row[], rank: Rank<Row>, when: When, then = before(when), remark = ''): Told<Row> {
  const { isLeast, count, value = table.values!.find(({ during }) => during)! } = rank
  const [now, earlier] = [amountIn(value, when), amountIn(value, then)]
  const changed = all.map(row => ({ row, change: (now(row) - earlier(row)) * (isLeast ? -1 : 1) })).filter(({ change }) => change > 0).sort((a, b) => b.change - a.change).slice(0, count)
  const told = changed.map(({ row }) => `${table.call(row)}（${tellValue(value, earlier(row), row)}到${tellValue(value, now(row), row)}）`)
  const none = `没有哪${table.unit[0]}${isLeast ? '少' : '多'}了`
  const text = told.length ? `${isLeast ? '跌' : '涨'}得最多的是${told.join('、')}` : none
  return { text: `${whenText(when)}和${whenText(then).replace('再往', '')}比，${text}。${remark}`, rows: changed.map(({ row }) => row), value }
}

/** "库存最多的是不是卖得最好的" */
function tellBoth<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const both = one.ranks.map(rank => ({ rank, rows: first(all, rank, when) }))
  const isSame = both[0].rows.some(row => both[1].rows.includes(row))
  const told = both.map(({ rank, rows }) => `${mostOf(rank)}的是${withValues(one, rows, [rank.value], [], when).join('、')}`)
  return { text: `${isSame ? '是' : '不是'}，${told.join('，')}。`, rows: both[0].rows }
}
