/** How an answer is laid out, so that one can skim it. */
import { literally } from '../shared/literally'

export interface Part { text: string; /** A name stands out, a number is never broken; a phone number can be called, an address for letters copied. */ as?: 'name' | 'number' | 'phone' | 'mail' }
export interface Line { kind: 'text' | 'point' | 'note'; mark?: string; parts: Part[] }

/** "· 手冲五杯卡：剩3次" */
const POINT = /^(·|\d+\.(?!\d)) ?(?=\S)/
/** What a point is about. */
const HEAD = /^[^：，（。]+/
const NOTE = /^（[^）]*）$/

/** "0715-5550101", "13800000004" */
const PHONE = String.raw`(?:0\d{2,3}-\d{7,8}|1[3-9]\d{9})(?!\d)`
/** "120", "96110": a phone number where one is told to call it. */
const SHORT_PHONE = /^(?:1\d{2,4}|9\d{4})$/
const TOLD_TO_CALL = /(?:[打拨] ?|1\d\d ?[或和、] ?)$/
const MAIL = String.raw`[\w.-]+@[\w.-]*\w`
/** "10:00-20:30", "3.5元" */
const NUMBER = String.raw`\d[\d.:-]*(?:km|m|%|[元折次笔份位张家人天年月日])?`

/** Takes the names that stand out where no point has a head of its own. */
export function lineReader(names: string[]): (line: string) => Line {
  const words = names.filter(name => name.length > 1).map(name => literally(name))
  const partsIn = (text: string, stress: string[]) => {
    const kinds = new RegExp([stress.length ? `(?<name>${stress.join('|')})` : '(?<name>(?!))', `(?<mail>${MAIL})`, `(?<phone>${PHONE})`, `(?<number>${NUMBER})`].join('|'), 'g')
    const parts: Part[] = []
    let end = 0
    for (const { 0: found, index, groups } of text.matchAll(kinds)) {
      if (index > end) parts.push({ text: text.slice(end, index) })
      const isCalled = SHORT_PHONE.test(found) && TOLD_TO_CALL.test(text.slice(0, index))
      parts.push({ text: found, as: isCalled ? 'phone' : (['name', 'mail', 'phone'] as const).find(kind => groups![kind]) ?? 'number' })
      end = index + found.length
    }
    return end < text.length ? [...parts, { text: text.slice(end) }] : parts
  }
  return line => {
    if (NOTE.test(line)) return { kind: 'note', parts: [{ text: line.slice(1, -1) }] }
    const mark = POINT.exec(line)
    if (!mark) return { kind: 'text', parts: partsIn(line, words) }
    const text = line.slice(mark[0].length)
    const head = HEAD.exec(text)?.[0]
    return { kind: 'point', mark: mark[1], parts: head ? [{ text: head, as: 'name' }, ...partsIn(text.slice(head.length), [])] : partsIn(text, []) }
  }
}
