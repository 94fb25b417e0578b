/** Which rows a text names, by their whole name or a part that tells them apart: 珍珠奶茶 is 金桂珍珠奶茶. */
import { isRare } from '../../tools/hearing/words'
import type { Named } from './table'

/** So long a part of a name is no chance. */
const PLAIN = 3

/** The longest part of a name that the text holds. */
function partIn(text: string, name: string): string | undefined {
  for (let length = name.length; length > 1; length--) {
    for (let at = 0; at + length <= name.length; at++) {
      const part = name.slice(at, at + length)
      if (text.includes(part) && (length === name.length || length >= PLAIN || isRare(part))) return part
    }
  }
  return undefined
}

/** In their order. Rows that share what is said of their names are meant together: 奶茶 are all of them. */
export function namedIn<Row>(text: string, rows: Row[], nameOf: (row: Row) => string): Named<Row>[] {
  const parts = new Map<string, Row[]>()
  for (const row of rows) {
    const part = partIn(text, nameOf(row))
    if (part) parts.set(part, [...parts.get(part) ?? [], row])
  }
  const found: Named<Row>[] = []
  for (const [called, own] of [...parts].sort(([a], [b]) => b.length - a.length)) {
    const at = text.indexOf(called)
    if (!found.some(other => at < other.at + other.called.length && other.at < at + called.length)) found.push({ called, rows: own, at })
  }
  return found.sort((a, b) => a.at - b.at)
}
