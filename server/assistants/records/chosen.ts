/** The rows that a question means; of several things those that still stand: "咖啡卡还剩几次" isn't asked of the card that ran out. */
import { dayOf } from '../../core/town-time'
import type { Table } from './table'
import type { Step, Understood } from './understood'
import { type When, within } from './when'

/** "约过几次", "上次那张", "所有的券" */
const OF_OTHERS = /以前|所有|全部|历史|上一?[次回]|当时|那次|[老旧]的|过(?!期)|了几[次回]|省了?|最[贵便]/

/** Nothing that they say speaks of what is over; "还没去的" are those that wait. */
export const speaksOfStanding = <Row>({ stands }: Table<Row>, about: string, steps: Step<Row>[], whens: When[]): boolean =>
  stands !== undefined && !OF_OTHERS.test(about) && !steps.some(({ trait, isNot }) => trait && !trait.isName && !isNot) && !whens.some(({ to }) => to < dayOf())

export const isOfPerson = <Row>({ isPerson, what }: Step<Row>): boolean => isPerson === true && what !== ''

/** Those that are meant, at this time. */
export function chosen<Row>({ table, base, named, steps, isOfStanding }: Pick<Understood<Row>, 'table' | 'base' | 'named' | 'steps' | 'isOfStanding'>, when?: When): Row[] {
  const { at, stands } = table
  const own = new Set(named.flatMap(({ rows }) => rows))
  // "点心卖得怎么样，吐司呢" asks of one of those.
  const among = base?.filter(row => !own.size || own.has(row))
  const all = among?.length ? among : own.size ? [...own] : base ?? table.rows(when)
  const isMeant = at && when && within(when)
  const meant = steps.reduce((some, { narrow }) => narrow(some, when), isMeant ? all.filter(row => isMeant(at(row))) : all)
  const standing = isOfStanding ? meant.filter(stands!) : meant
  // Who names one hears of it, however it stands: "鸡汤馆那张券还在吗".
  return standing.length || !own.size && !steps.some(isOfPerson) ? standing : meant
}
