/** What holds for every table of somebody's own things. */
import { type Source, source } from '../../records/source'
import type { Part, Table } from '../../records/table'
import { EVER } from '../../records/when'
import { type Own, shopName, shopsIn } from './shops'

/** One that is told whole says when it was, too. */
const WHEN = /几[点号时]|哪一?天|什么时候/

/** Of what they have or did all is meant, however long ago. */
export const ownTable = <Row>(name: string, table: Table<Row>): Source =>
  source<Row>(name, { usual: EVER, facts: table.whole && !table.isSum ? [{ said: WHEN, of: table.whole }] : undefined, ...table })

/** "去过哪几家" */
const byShop = <Row>(nameOf: (row: Row) => string): Part<Row> => ({ said: /哪[一几些]?个?[家店]|什么店|哪里|在哪|[几多]少?家|谁/, of: nameOf, unit: '家' })

/** Rows that are each of a shop: "慢桥那张", "是哪几家的". */
export function ofShops<Row>(asker: Own, all: Row[], shopOf: (row: Row) => number | null | undefined) {
  const nameOf = (row: Row) => shopName(asker, shopOf(row))
  return { rows: () => all, who: shopOf, whom: '家', nameOf, people: shopsIn(asker, () => all.map(shopOf)), parts: [byShop(nameOf)] }
}
