/** Of several things the one that still stands is meant: "咖啡卡还剩几次" isn't asked of the card that ran out. */
import { dayOf } from '../../core/town-time'
import type { Table } from './table'
import type { Step } from './traits'
import type { When } from './when'

/** "约过几次", "上次那张", "所有的券" */
const OF_OTHERS = /以前|所有|全部|历史|上一?[次回]|当时|那次|[老旧]的|过(?!期)|了几[次回]|省了?/

/** Nothing that they say speaks of what is over; "还没去的" are those that wait. */
export const speaksOfStanding = <Row>({ stands }: Table<Row>, about: string, steps: Step<Row>[], whens: When[]): boolean =>
  stands !== undefined && !OF_OTHERS.test(about) && !steps.some(({ trait, isNot }) => trait && !trait.isName && !isNot) && !whens.some(({ to }) => to < dayOf())

/** Who names one hears of it, however it stands: "鸡汤馆那张券还在吗". */
export function thoseThatStand<Row>({ stands }: Table<Row>, rows: Row[], isNamed: boolean): Row[] {
  const standing = rows.filter(stands!)
  return standing.length || !isNamed ? standing : rows
}
