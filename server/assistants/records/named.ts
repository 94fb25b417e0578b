/** Which rows a text names, by their whole name or what people say of it: 珍珠奶茶 is 金桂珍珠奶茶, 鸡蛋 散养土鸡蛋, and 肩颈十次卡 肩颈舒缓十次卡. */
import { isThing } from '../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { isRare } from '../../tools/hearing/words'
import type { Named } from './table'

/** So long a part of a name is no chance. */
const PLAIN = 3

/** What stands behind a name belongs to it no longer: 生日蛋糕 6寸, 面窝（两个）. */
const coreOf = (name: string) => name.replace(/[（(\s].*/, '')

/** A short part tells them apart where few say it, or where it is the thing itself. */
function tells(part: string, name: string, isBegun: boolean): boolean {
  if (part.length >= PLAIN || part === name || isRare(part) || isBegun && part.length > 1 && name.startsWith(part)) return true
  return coreOf(name).endsWith(part) && isThing(part)
}

/** How far a text begins with parts of the name, in their order. */
function stretchOf(text: string, name: string): string {
  for (let length = Math.min(name.length, text.length); length > 0; length--) {
    const part = text.slice(0, length)
    const at = name.indexOf(part)
    if (at >= 0) return part + stretchOf(text.slice(length), name.slice(at + length))
  }
  return ''
}

function partIn(text: string, name: string, isBegun: boolean): string | undefined {
  const parts = Array.from(text, (_, at) => stretchOf(text.slice(at), name)).filter(part => part && tells(part, name, isBegun))
  return parts.sort((a, b) => b.length - a.length || name.indexOf(a) - name.indexOf(b)).at(0)
}

/** In their order; `isBegun` where two signs that it begins with are enough: 全身 for 全身推拿. Rows that share what is said of their names are meant together: 奶茶 are all of them. */
export function namedIn<Row>(text: string, rows: Row[], nameOf: (row: Row) => string, isBegun = false): Named<Row>[] {
  const parts = new Map<string, Row[]>()
  for (const row of rows) {
    const part = partIn(text, nameOf(row), isBegun)
    if (part) parts.set(part, [...parts.get(part) ?? [], row])
  }
  // 米 is 双溪新米 where they have no other, and 茶 any of several.
  for (const [part, { length }] of parts) if (part.length === 1 && length > 1) parts.delete(part)
  const found: Named<Row>[] = []
  for (const [called, own] of [...parts].sort(([a], [b]) => b.length - a.length)) {
    const at = text.indexOf(called)
    if (!found.some(other => at < other.at + other.called.length && other.at < at + called.length)) found.push({ called, rows: own, at })
  }
  return found.sort((a, b) => a.at - b.at)
}

const SUMS = new RegExp(`满(${NUMBER})[元块]?[减送抵](${NUMBER})[元块]?|(${NUMBER})[元块]?(?:钱)?的?(?:那[个张种款档]|(?<=的)(?=[^，的]{0,4}[卡券]))`)

/** By what they cost or give: "三百的那个储值卡", "满150减30那张券". `sumsOf` is in fen. */
export function namedBySums<Row>(text: string, rows: Row[], sumsOf: (row: Row) => number[]): Named<Row>[] {
  const found = SUMS.exec(text)
  const sums = found?.slice(1).filter(Boolean).map(sum => numberOf(sum) * 100) ?? []
  const own = found ? rows.filter(row => sums.every(sum => sumsOf(row).includes(sum))) : []
  return own.length ? [{ rows: own, called: found![0], at: found!.index }] : []
}
