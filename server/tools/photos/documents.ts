/** What stands on an identity card, a licence or a bank card. What isn't sure is left out, and a number is told only when its check digits hold. */
import { isCardNumber, isCreditCode, isIdNumber } from './check-digits'
import { inOneRow, type Line, middleOf } from './lines'

export type DocumentKind = 'idcard-front' | 'idcard-back' | 'license' | 'bankcard'
export type DocumentField = 'name' | 'id_number' | 'valid_date' | 'company_name' | 'credit_code' | 'legal_person' | 'card_number' | 'bank_name'
export type DocumentFields = Partial<Record<DocumentField, string>>

const LABEL = /^(名称|类型|法定代表人|经营者|负责人|投资人|执行事务合伙人|经营范围|经营场所|主要经营场所|营业场所|住所|注册资本|成立日期|注册日期|营业期限|合伙期限|组成形式|登记机关|姓名|性别|民族|出生|住址|公民身份号码|签发机关|有效期限|居民身份证|统一社会信用代码|[名称类型住所姓]$)/
export const isLabel = (text: string) => LABEL.test(text)

const signs: Record<DocumentKind, RegExp> = {
  license: /营业执照|社会信用代码/,
  'idcard-front': /公民身份|^姓名|^住址|^性别|^出生\d/,
  'idcard-back': /签发机关|有效期限|居民身份证/,
  bankcard: /银联|UnionPay|银行|信用社/i,
}
/** People write across the copy of a document what it is for, such as a licence. */
const isMark = (text: string) => /仅[供限]|无效/.test(text)
export const kindOf = (lines: Line[], wanted: DocumentKind) =>
  [wanted, ...Object.keys(signs) as DocumentKind[]].find(kind => lines.some(({ text }) => signs[kind].test(text) && !isMark(text)))

const fieldsOf: Record<DocumentKind, (lines: Line[]) => DocumentFields> = {
  'idcard-front': lines => ({ name: personBehind(lines, /^姓名/), id_number: numberIn(lines, /\d{17}[\dX]/g, isIdNumber) }),
  'idcard-back': lines => ({ valid_date: lines.map(({ text }) => validity(text)).find(Boolean) }),
  license: lines => ({
    company_name: textOf(linesBehind(lines, /^(名称|名$|称)/)),
    credit_code: numberIn(lines, /[0-9A-Z]{18}/g, isCreditCode),
    legal_person: personBehind(lines, /^(法定代表人|经营者|负责人|投资人|执行事务合伙人)/),
  }),
  bankcard: lines => ({
    card_number: numberIn([...lines, ...figuresInRows(lines)], /\d{16,}/g, isCardNumber),
    bank_name: lines.map(({ text }) => /[\u4e00-\u9fff]{2,12}(银行|信用社|信用合作联社)/.exec(text)?.[0]).find(Boolean),
  }),
}

export function fieldsOn(found: Line[], kind: DocumentKind): DocumentFields {
  // Marks that people write across a copy lie askew.
  const lines = found.filter(({ sure, askew }) => sure > 0.6 && Math.abs(askew) < 0.15).map(line => ({ ...line, text: line.text.replace(/\s/g, '') }))
  return fieldsOf[kind](withWholeLabels(lines))
}

/** A card holds for 5, 10 or 20 years, or for good. */
function validity(text: string): string | undefined {
  const [, from, year, day] = /((?:19|20)\d\d\.\d\d\.\d\d)[-—~一至]*(?:(20\d\d)(\.\d\d\.\d\d)|长期)/.exec(text) ?? []
  if (!from || year && ![5, 10, 20].includes(Number(year) - Number(from.slice(0, 4)))) return undefined
  return `${from}-${year ? year + day : '长期'}`
}

/** One blurred number in thirty has the right check digit by chance: then the reader itself is in doubt. */
const numberIn = (lines: Line[], pattern: RegExp, isRight: (text: string) => boolean) =>
  lines.filter(({ sure }) => sure > 0.9).flatMap(({ text }) => text.toUpperCase().match(pattern) ?? []).find(isRight)

/** The groups of a card's number stand so wide apart that they may be found one by one. */
const figuresInRows = (lines: Line[]): Line[] => lines.filter(({ text }) => /^\d{3,}$/.test(text)).map((first, _, groups) => {
  const row = groups.filter(other => inOneRow(first, other)).sort((one, other) => one.left - other.left)
  return { ...first, text: row.map(({ text }) => text).join(''), sure: Math.min(...row.map(({ sure }) => sure)) }
})

/** Words have no check digit. This is about how many letters of a line may be wrong; a rare one that the reader doesn't know shows here. */
const MOST_WRONG = 0.1
/** How sure the reader is of a clear letter. */
const CLEAR = 0.995
const textOf = (lines: Line[]) => lines.length && lines.every(({ sure, text }) => (CLEAR - sure) * text.length < MOST_WRONG) ? lines.map(({ text }) => text).join('') : undefined
const personBehind = (lines: Line[], label: RegExp) => /^[\u3400-\u9fff]{2,14}(·[\u3400-\u9fff]+)*$/.exec(textOf(linesBehind(lines, label).slice(0, 1)) ?? '')?.[0]

/** The two letters of a short label stand so wide apart that they are often found as two lines. */
function withWholeLabels(lines: Line[]): Line[] {
  const ends: Record<string, string> = { 名: '称', 类: '型', 住: '所', 姓: '名' }
  const joined = new Set<Line>()
  return lines.map(line => {
    const end = lines.find(other => ends[line.text] === other.text[0] && inOneRow(line, other) && other.left > line.left && other.left < line.left + line.height * 5)
    if (end) joined.add(end)
    return end ? { ...line, text: line.text + end.text, right: end.right } : line
  }).filter((_, at) => !joined.has(lines[at]))
}

/** What a label names: in its own line or the next to the right, and on below that up to the next label. */
function linesBehind(lines: Line[], label: RegExp): Line[] {
  // The whole label before a part of it.
  const [from] = lines.filter(({ text }) => label.test(text)).sort((one, other) => label.exec(other.text)![0].length - label.exec(one.text)![0].length)
  if (!from) return []
  const text = from.text.replace(label, '').replace(/^[:：]/, '')
  // Right behind a label that may be the gap between the two; a closer look often parts them.
  if (text.length > 1 && text.startsWith('一')) return []
  const first = text.length > 1 ? { ...from, text, left: from.right - (from.right - from.left) * text.length / from.text.length }
    : lines.filter(line => line.left > from.left + (from.right - from.left) * 0.7 && inOneRow(from, line)).sort((one, other) => one.left - other.left)[0]
  const found: Line[] = []
  for (let line: Line | undefined = first; line && !isLabel(line.text);) {
    found.push(line)
    const above: Line = line
    const next = lines.find(({ left, ...place }) => {
      const down = middleOf({ left, ...place }) - middleOf(above)
      return down > above.height * 0.6 && down < above.height * 1.5 && left > first.left - above.height * 0.7 && left < first.left + above.height * 4
    })
    line = next && !lines.some(other => isLabel(other.text) && other.left < next.left && other.left > from.left - above.height * 2 && inOneRow(other, next)) ? next : undefined
  }
  return found
}
