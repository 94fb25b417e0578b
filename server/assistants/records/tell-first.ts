/** Says who is first: "哪款卖得最好", "前三名里哪个最久没来". */
import { clockOf, dayOf } from '../../core/town-time'
import { dayText } from './aims'
import { isOfPerson } from './chosen'
import { amountIn, tellValue } from './measure'
import { headOf, inOrder, tellNone, timeText, withValues } from './phrases'
import { first } from './ranks'
import type { Rank, Told, Understood } from './understood'
import type { When } from './when'

const MANY = 10

/** 卖得最好, 最近 */
const bestOf = <Row>({ value, isLeast }: Rank<Row>): string => (isLeast ? value?.least : value?.most) ?? (isLeast ? '最早' : '最近')

export function tellFirst<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const { table, said: { wants }, steps, grouping } = one
  // "库存最多的那款是不是卖得最好的" hears both.
  if (wants.yesNo && one.ranks.length > 1) {
    const both = one.ranks.map(rank => tellFirst({ ...one, ranks: [rank] }, all, when))
    return { ...both[0], text: both.map(({ text }) => text).join('') }
  }
  // "前三名里哪个最久没来" chooses twice.
  const ranks = one.ranks.map(rank => rank.isOfTime ? rank : { ...rank, value: rank.value ?? table.values?.[0] }).sort((a, b) => b.count - a.count)
  const [last, former] = [ranks.at(-1)!, ranks.slice(0, -1)]
  const among = former.reduce((rows, rank) => first(rows, rank, when), all)
  const rows = first(among, last, when)
  if (!rows.length) return tellNone(one, when)
  const asks = one.aims.filter(({ measure }) => !measure || measure.value && measure.value !== last.value)
  const names = withValues(one, rows.slice(0, MANY), [last.value], asks, when).join('、')
  if (last.isOfTime) return { text: `${grouping?.isTime ? `${dayText(dayOf(table.at!(rows[0])))}${clockOf(table.at!(rows[0]))}，` : ''}${bestOf(last)}的是${names}。`, rows }
  const isAny = (row: Row) => last.isLeast || last.value!.isEach || amountIn(last.value!, when)(row) !== 0
  // Of nothing there is no best one.
  if (last.value && !rows.some(isAny)) {
    const none = `${headOf(one, when)}${last.value.called}${tellValue(last.value, 0)}。`
    return table.at || !when ? { text: none, rows } : { ...tellFirst(one, all), text: `${none}${tellFirst(one, all).text}` }
  }
  const next = last.value && last.count === 1 && rows.length === 1 && !wants.yesNo ? first(among, { ...last, count: 3 }, when).slice(1, 3).filter(isAny) : []
  const head = steps.every(isOfPerson) ? steps.map(({ what }) => what).join('') : `${headOf(one)}里，`
  const chosen = former.map(rank => `${bestOf(rank)}的${rank.count}${table.unit[0]}里，`).join('')
  return { text: `${head}${timeText({ ...one, ranks: [last] }, when)}${chosen}${bestOf(last)}的是${inOrder([names], withValues(one, next, [last.value], [], when))}。`, rows, all }
}
