/** What a question says of them, step by step: what is true of them, what there is a limit of, and who is first. */
import { NUMBER, numberOf } from '../../../../tools/hearing/numbers'
import { type Days, TAKEN } from '../../../../tools/hearing/period'
import type { Limit } from '../../../../tools/hearing/said'
import { type Asked, whenText } from '../../question'
import type { Figure, Subject, Trait } from './subject'

/** Each thing that is said narrows them further. */
export interface Step<Row> {
  at: number
  what: string
  /** Said where it is true of nobody, since it refuses what is true of all. */
  all?: string
  narrow: (rows: Row[]) => Row[]
  /** It chooses the first of them. */
  figure?: Figure<Row>
  /** Of what there is a limit. */
  limited?: Figure<Row>
  trait?: Trait<Row>
  /** Several are chosen, of whom more may be asked. */
  isFew?: boolean
  isUsual?: boolean
}

/** A sentence from which words are taken as soon as they are understood. */
class Rest {
  constructor(public text: string) {}

  take(said: RegExp): RegExpExecArray | undefined {
    const match = said.exec(this.text) ?? undefined
    if (match) this.cut(match.index, match.index + match[0].length)
    return match
  }

  cut(from: number, to: number) {
    this.text = this.text.slice(0, from) + ' '.repeat(to - from) + this.text.slice(to)
  }
}

const RANK = new RegExp(`前(${NUMBER})[名位个款样张]?|最(?!近(?!入|来的))(便宜|受欢迎|[多少好差久早晚近勤高低大小贵惨淡新老火])(?:没来|来|入?会)?(?:的?[那这前]?(${NUMBER})[个位名款样张种]?)?|(?:谁|哪[一]?[个位款张种样])[^，,]{0,6}(?:得|更|比较)(多|少|好|贵|便宜|久)(?!少)`)
const LEAST = /少|低|差|惨|淡|便宜|[小近晚新]/

/** "最多的五个", "前三名", "哪个花得多" */
function rankedBy<Row>({ figures }: Subject<Row>, asked: Asked, rest: Rest, daysOf: () => Days | undefined): Step<Row>[] {
  const steps: Step<Row>[] = []
  for (let match = rest.take(RANK); match; match = rest.take(RANK)) {
    const { index: at, 0: words, 1: top, 2: how, 3: several, 4: which } = match
    const near = asked.said.about.slice(Math.max(0, at - 5), at + words.length + 3)
    const figure = figures.find(({ said }) => said.test(words)) ?? figures.find(({ said }) => said.test(near)) ?? figures.find(({ said }) => said.test(asked.said.about)) ?? figures.at(-1)!
    const isLeast = LEAST.test(how ?? which ?? '')
    const count = top || several ? numberOf(top ?? several) : 1
    const of = (row: Row) => figure.of(row, asked, daysOf())
    steps.push({
      at, what: isLeast ? figure.least : figure.most, figure, isFew: count > 1,
      narrow(rows) {
        const sorted = rows.toSorted((a, b) => (of(b) - of(a)) * (isLeast ? -1 : 1))
        const last = sorted.at(count - 1)
        // Who has as much as the last of them belongs to them.
        return last === undefined ? sorted : sorted.filter((row, index) => index < count || of(row) === of(last))
      },
    })
  }
  return steps
}

const isEnough = (value: number, { number, upTo = Infinity, isBelow, isIncluded }: Limit): boolean => isIncluded && value === number || (isBelow ? value < number : value > number && value <= upTo)
const limitText = ({ number, upTo, isBelow, isIncluded }: Limit, unit: string) => upTo ? `${number}到${upTo}${unit}` : !isIncluded ? `${isBelow ? '不到' : '超过'}${number}${unit}` : `${number}${unit}以${isBelow ? '下' : '上'}`

/** "消费过一千块以上", "库存不到二十" */
function limitedBy<Row>({ figures }: Subject<Row>, asked: Asked, rest: Rest, daysOf: () => Days | undefined): Step<Row>[] {
  const { limit, about } = asked.said
  if (!limit) return []
  const unit = limit.isTimes ? '次' : limit.unit
  const before = about.slice(0, limit.at)
  const distance = ({ said }: Figure<Row>) => { const clause = before.split(/[，,]/).at(-1)!; const at = clause.search(said); return at < 0 ? Infinity : clause.length - at }
  const figure = figures.filter(one => one.unit && (unit ? one.unit.includes(unit) : distance(one) < Infinity)).sort((a, b) => distance(a) - distance(b)).at(0)
  if (!figure) return []
  const from = distance(figure)
  rest.cut(limit.at - (from < 9 ? from : 0), limit.end)
  const scale = figure.unit === '元' ? 100 : 1
  return [{ at: limit.at, limited: figure, what: `${figure.called}${limitText(limit, figure.unit![0])}`, narrow: rows => rows.filter(row => isEnough(figure.of(row, asked, daysOf()) / scale, limit)) }]
}

const NOT = new RegExp(`(?:(?<!有)没有?|不|未)(?:再|怎么|人|来|在我这|是?(?:店员|员工))?${TAKEN}*$`)

/** All that is true of them, each with its own days; whatever days are left belong to the figures. */
function narrowedBy<Row>({ traits }: Subject<Row>, asked: Asked, rest: Rest): { steps: Step<Row>[]; days?: Days } {
  const { about, days } = asked.said
  const found: { trait: Trait<Row>; at: number; end: number; isNot: boolean }[] = []
  for (const trait of traits) {
    const said = typeof trait.said === 'function' ? trait.said(asked) : trait.said
    for (let match = said && rest.take(said); match; match = rest.take(said!)) {
      found.push({ trait, at: match.index, end: match.index + match[0].length, isNot: match[0].includes('没') || NOT.test(about.slice(0, match.index)) })
    }
  }
  found.sort((a, b) => a.at - b.at)
  // A time belongs to what comes after it: "上个月来过、这个月没来".
  const timed = found.filter(({ trait }) => !trait.isNow)
  const ownerOf = (at: number) => timed.find(one => one.end > at && !/[，,]/.test(about.slice(at, one.at))) ?? timed.findLast(one => one.at < at)
  // "这个月领的多还是用的多" means both of this month.
  const isEither = /还是|各/.test(about)
  const steps = found.map(one => {
    const { trait, at, isNot } = one
    const own = days.find(({ at }) => ownerOf(at) === one) ?? (isEither ? days.at(0) : undefined) ?? trait.usual?.(asked)
    const [is, what] = [trait.whose(asked, own), trait.what(asked, own)]
    const when = !own ? '' : days.length === 1 ? whenText(asked, own) : own.name
    return { at, trait, isUsual: trait.isUsual, what: `${when}${isNot ? trait.not ?? `没${what.replace('了', '')}` : what}`, all: isNot ? `${when}都${trait.not?.startsWith('不是') ? `是${what}的` : what}` : undefined, narrow: (rows: Row[]) => rows.filter(row => is(row) !== isNot) }
  })
  return { steps: steps.filter(({ what }, index) => steps.findIndex(other => other.what === what) === index), days: days.find(({ at }) => !ownerOf(at)) }
}

export interface Heard<Row> {
  /** What is true of them, or not. */
  traits: Step<Row>[]
  /** These and all others, in the order in which they are said. */
  steps: Step<Row>[]
  /** The days that belong to no trait. */
  days?: Days
  /** What is asked of each besides. */
  columns: Figure<Row>[]
}

export function stepsIn<Row>(subject: Subject<Row>, asked: Asked): Heard<Row> {
  const rest = new Rest(asked.said.about)
  // Limits and ranks first: "消费最多" says more than that they bought something.
  const chosen = [...rankedBy(subject, asked, rest, () => days), ...limitedBy(subject, asked, rest, () => days)]
  const { steps: traits, days } = narrowedBy(subject, asked, rest)
  return { traits, days, steps: [...traits, ...chosen].sort((a, b) => a.at - b.at), columns: subject.figures.filter(({ asked }) => asked?.test(rest.text)) }
}
