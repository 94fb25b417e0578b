/** Parts of sentences that all answers have. */
import { dayOf } from '../../core/town-time'
import { dayText, tellAim } from './aims'
import { chosen } from './chosen'
import { amountIn, tellValue } from './measure'
import type { Named, Value } from './table'
import type { Aim, Told, Understood } from './understood'
import { EVER, isAhead, lately, type When, whenText } from './when'

const MANY = 10
/** What is longer ago nobody means. */
export const LATELY = 90
export const listed = (all: string[], most = MANY): string => `${all.slice(0, most).join('、')}${all.length > most ? '等' : ''}`

/** "A，后面是B、C" */
export const inOrder = (first: string[], others: string[]): string => `${first.join('、')}${others.length ? `，后面是${others.join('、')}` : ''}`

type Meant<Row> = Pick<Understood<Row>, 'table' | 'steps'> & Partial<Pick<Understood<Row>, 'named' | 'isOfStanding'>>

/** All that there was so far. */
export const TOTAL = '到现在'

/** Of which days a sum is: what has no days of its own is told up to now. */
export const timeText = <Row>({ aims, ranks }: Pick<Understood<Row>, 'aims' | 'ranks'>, when?: When): string => {
  const isTotal = [...aims.map(({ measure }) => measure?.value), ...ranks.map(({ value }) => value)].some(value => value?.during)
  return when ? whenText(when) : isTotal ? TOTAL : ''
}

/** 上周用过券的会员 */
export function headOf<Row>({ table, steps, named = [], isOfStanding }: Meant<Row>, when?: When, called?: string): string {
  const names = steps.filter(({ trait, isNot }) => trait?.isName && !isNot)
  const except = steps.filter(({ isExcept }) => isExcept).map(({ what }) => `${what}，`).join('')
  const nameOf = ({ rows, called, name }: Named<Row>) => name ?? (rows.length !== 1 || !table.call(rows[0]).includes(called) ? called : table.call(rows[0]))
  const those = named.map(nameOf).filter(Boolean)
  const whats = steps.filter(step => !names.includes(step) && !step.isExcept).map(({ what }) => what).filter(Boolean).join('、')
  // "储值卡和次卡" are of one kind, "储值卡充值" are not.
  const isOfKinds = new Set(names.map(({ trait }) => trait!.kind)).size > 1
  // Of all that there ever were not all can be used.
  const isAlone = !whats && (isOfStanding || !table.stands)
  const usual = isAlone && table.alone || table.called
  const own = called ?? ([...those, ...names.map(({ what }) => what)].join(isOfKinds ? '' : '和') || usual)
  const link = whats && own && !whats.endsWith('的') ? '的' : ''
  return `${except}${when ? whenText(when) : ''}${whats}${link}${own}`
}

/** 上周券一张也没有, 上周没花钱 */
export const noneOf = <Row>(one: Meant<Row>, when?: When): string =>
  one.table.none ? `${headOf(one, when, '')}${one.table.none}` : `${headOf(one, when)}一${one.table.unit[0]}也没有`

/** Who is told that there is none hears of the next or the last one, whenever that is. */
export function tellNone<Row>(one: Understood<Row>, when?: When, more = ''): Told<Row> {
  const { table: { at, call, unit }, base } = one
  const isToCome = when !== undefined && isAhead(when)
  const text = isToCome ? `${headOf(one, when)}还没有` : noneOf(one, when)
  const others = at && when && !base ? chosen({ ...one, isOfStanding: false }, isToCome ? { ...EVER, from: dayOf() } : lately(LATELY)) : []
  const near = others.toSorted((a, b) => at!(a).localeCompare(at!(b))).at(isToCome ? 0 : -1)
  if (!near) return { text: `${text}${more}。`, rows: [] }
  const [day, called] = [dayText(dayOf(at!(near))), call(near)]
  return { text: `${text}${more}，${isToCome ? '下' : '上'}一${unit[0]}是${called.includes(day) ? '' : day}${called}。`, rows: [] }
}

/** What each of them has, in brackets. */
export function withValues<Row>({ table }: Understood<Row>, rows: Row[], values: (Value<Row> | undefined)[], asks: Aim<Row>[], when?: When): string[] {
  const known = values.filter(value => value !== undefined).map(value => ({ value, of: amountIn(value, when) }))
  return rows.map(row => {
    const all = [...known.map(({ value, of }) => tellValue(value, of(row), row)), ...asks.map(ask => tellAim(ask, row, when, known.length > 0))]
    const told = [...new Set(all)].filter(one => !table.call(row).includes(one) && !all.some(other => other.startsWith(`${one}，`)))
    return `${table.call(row)}${told.length ? `（${told.join('，')}）` : ''}`
  })
}

/** What is said first where they ask for a yes or no. Who had more in mind than was looked for hears what was counted, and no yes. */
export function yes({ said: { wants, about }, goals, passed }: Pick<Understood<never>, 'said' | 'goals' | 'passed'>, isSo: boolean, isNot = '没有'): string {
  if (!wants.yesNo || goals.length || /够|空/.test(about)) return ''
  if (isSo && passed.length) return ''
  return `${isSo ? '有' : isNot}，`
}

/** "鸡汤暖胃券（12月20日过期了）": what is told of it anyway isn't said in brackets, too. */
export function withTold(called: string, told: string): string {
  if (told.startsWith(called)) return told
  const [, name, note] = /^(.+)（([^（）]+)）$/.exec(called) ?? []
  return `${note && told.includes(note) ? name : called}${told}`
}
