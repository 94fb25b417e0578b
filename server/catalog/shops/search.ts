/** What people type, and what the assistant looks for, among shops and products. */
import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { placeOf } from '../../core/store/by-id'
import { amenities } from '../../tools/hearing/conditions'
import { needOf } from '../../tools/hearing/needs'
import { matching, refreshWordIndex, type Searched, type Wanted } from '../full-text/word-index'

/** Who types 理发 also means the shops that write 剪发, and who types 露天 those with 户外座位; who types 蓝莓 wants nothing else. */
export const wantedIn = (keyword: string): Wanted => keyword.toLowerCase().split(/\s+/).filter(Boolean).map(word => {
  const need = needOf(word)
  // A single thing is wanted itself.
  return [word, ...need?.verb === '买' && !need.any.includes(word) && need.name !== word ? [] : need?.found ?? amenities.get(word)?.found ?? []]
})

export interface Found<Row> { row: Row; weight: number }

/** Those of the rows, which stand in the order of their ids, that answer: the best first, so many at most. Without words that is everything. */
export function searchAmong<Row extends { id: number }>(store: Store, kind: Searched, rows: readonly Row[], wanted: Wanted, most = Infinity): Found<Row>[] {
  if (!wanted.length) return rows.map(row => ({ row, weight: 1 }))
  refreshWordIndex(store)
  // One text is read much faster than thousands of rows.
  const { found } = store.db.get<{ found: string }>(sql`select json_group_array(json_array(id, weight)) as found from (${matching(kind, wanted)})`)
  const answers: Found<Row>[] = []
  for (const [id, weight] of (JSON.parse(found) as [id: number, weight: number][]).sort((a, b) => b[1] - a[1] || a[0] - b[0])) {
    const row = rows[placeOf(rows, id)]
    if (row) answers.push({ row, weight })
    if (answers.length >= most) break
  }
  return answers
}
