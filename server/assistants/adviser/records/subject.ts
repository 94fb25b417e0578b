/**
 * One engine for whatever a shop has many of: its members, goods, coupons, cards, staff, bookings.
 * A question narrows them step by step, by what it says of them: "上个月入会的人有几个用了券", "消费前三名里哪个最久没来".
 */
import { shareOf } from '../../../loyalty/customers/standing'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Days, TAKEN } from '../../../tools/hearing/period'
import type { Limit } from '../../../tools/hearing/said'
import { money } from '../ability'
import { type Asked, whenText } from '../question'
import { thereIs } from '../yes-no'
import { tellBeside } from './beside'
import { isLeftOut, listed } from './rows'

/** Something that is true of some of them. */
export interface Trait<Row> {
  said: RegExp | ((asked: Asked) => RegExp | undefined)
  /** 用过券, said after its days; those of whom it isn't true are called by 没 before it. */
  what: (asked: Asked, days?: Days) => string
  /** Where that would sound wrong. */
  not?: string
  whose: (asked: Asked, days?: Days) => (row: Row) => boolean
  /** The days that are meant where they name none. */
  usual?: (asked: Asked) => Days | undefined
  /** Their own record tells it alone. */
  isUsual?: boolean
  /** It is so now, whatever days are named beside it. */
  isNow?: boolean
}

/** Something that each of them has more or less of. */
export interface Figure<Row> {
  /** 花, 库存 */
  said: RegExp
  /** How it is asked for beside something else: "花了多少". */
  asked?: RegExp
  /** 消费, before a limit. */
  called: string
  /** In what a limit of it is counted. */
  unit?: string
  /** 花得最多 */
  most: string
  least: string
  of: (row: Row, asked: Asked, days?: Days) => number
  tell: (value: number, row: Row) => string
  /** What they have together makes sense. */
  isSum?: boolean
}

export interface Subject<Row> {
  /** 位 and 会员 */
  unit: string
  called: string
  all: (asked: Asked, days?: Days) => Row[]
  name: (row: Row, asked: Asked) => string
  /** Whether they leave it out by what it is, not by its name. */
  leaves?: (row: Row, asked: Asked) => boolean
  /** By what they may be left out, where it is more than their name. */
  words?: (row: Row, asked: Asked) => string
  /** Tells two of one name apart. */
  tail?: (row: Row) => string | undefined
  traits: Trait<Row>[]
  /** The last is the usual one. */
  figures: Figure<Row>[]
  /** Those that they name, to set them beside each other. */
  named?: (asked: Asked) => Row[]
  /** What these records leave out. */
  without?: string
  /** What is told here even where nothing else is said: their own record doesn't know it. */
  alone?: ('named' | 'trait' | 'not' | 'rank' | 'sum')[]
  /** How many there are is enough; nobody asks for each. */
  isCounted?: boolean
}

/** Each thing that is said narrows them further. */
interface Step<Row> {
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

const [FEW, MANY] = [4, 10]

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

const RANK = new RegExp(`前(${NUMBER})[名位个款样张]?|最(?!近(?!入|来)|后)(便宜|[^，,${TAKEN}的里])(?:没来|来|入?会)?(?:的?[那这前]?(${NUMBER})[个位名款样张种]?)?|(?:谁|哪[一]?[个位款张种样])[^，,]{0,6}(?:得|更|比较)(多|少|好|贵|便宜|久)(?!少)`)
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
  const figure = figures.filter(one => one.unit && (!unit || one.unit.includes(unit))).sort((a, b) => distance(a) - distance(b)).at(0)
  if (!figure) return []
  const from = distance(figure)
  rest.cut(limit.at - (from < 9 ? from : 0), limit.end)
  const scale = figure.unit === '元' ? 100 : 1
  return [{ at: limit.at, limited: figure, what: `${figure.called}${limitText(limit, figure.unit![0])}`, narrow: rows => rows.filter(row => isEnough(figure.of(row, asked, daysOf()) / scale, limit)) }]
}

const NOT = new RegExp(`(?:(?<!有)没有?|不|未)(?:再|怎么|人|在我这)?${TAKEN}*$`)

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
    return { at, trait, isUsual: trait.isUsual, what: `${when}${isNot ? trait.not ?? `没${what.replace('了', '')}` : what}`, all: isNot ? `${when}都${what}` : undefined, narrow: (rows: Row[]) => rows.filter(row => is(row) !== isNot) }
  })
  return { steps: steps.filter(({ what }, index) => steps.findIndex(other => other.what === what) === index), days: days.find(({ at }) => !ownerOf(at)) }
}

/** "珍珠奶茶比柠檬茶多卖几杯" */
function tellNamed<Row>({ figures, name, without = '' }: Subject<Row>, asked: Asked, rows: Row[]): string | undefined {
  const { about, days: [days, other] } = asked.said
  // Two times of two things are too much for one sentence.
  if (other) return undefined
  // "哪个卖得多，余下多少钱" compares by the first.
  const placed = figures.map(figure => ({ figure, at: about.search(figure.said) })).filter(({ at }) => at >= 0).sort((a, b) => a.at - b.at).map(({ figure }) => figure)
  const figure = figures.find(({ asked }) => asked?.test(about.split(/[，,]/)[0])) ?? placed.find(({ said }) => said.test(about.split(/[，,]/).find(part => /哪|谁|比|还是/.test(part)) ?? about)) ?? figures.at(-1)!
  const more = figures.filter(other => other !== figure && other.asked?.test(about))
  const things = rows.map(row => ({ name: name(row, asked), value: figure.of(row, asked, days), more: more.map(({ of, tell }) => tell(of(row, asked, days), row)).join('，') }))
  return `${days ? whenText(asked, days) : ''}${tellBeside(asked, things, value => figure.tell(value, rows[0]))}${figure.isSum ? without : ''}`
}

function tellSum<Row>({ name, called, without = '' }: Subject<Row>, asked: Asked, rows: Row[], { of, tell }: Figure<Row>, days?: Days): string {
  const when = days ? whenText(asked, days) : ''
  if (!rows.length) return `${when}没有${called}。`
  return `${when}一共${tell(rows.reduce((all, row) => all + of(row, asked, days), 0), rows[0])}：${listed(rows.map(row => `${name(row, asked)}${tell(of(row, asked, days), row)}`))}。${without}`
}

/** Nothing where only one thing is said of them: their own record tells that in its own words. */
export function tellSeveral<Row>(subject: Subject<Row>, asked: Asked): string | undefined {
  const { unit, called, figures } = subject
  const { about, wants } = asked.said
  // "哪天最多" asks for a day, not for one of them.
  if (wants.day || wants.month) return undefined
  const named = subject.named?.(asked) ?? []
  if (named.length > 1 && (wants.comparison || wants.sum || wants.difference || /哪|谁|几倍|还是/.test(about))) return tellNamed(subject, asked, named)
  if (named.length === 1 && subject.alone?.includes('named') && asked.said.days.length < 2) {
    const told = figures.filter(({ asked }) => asked?.test(about)).map(figure => `${figure.called}${figure.tell(figure.of(named[0], asked, asked.said.days[0]), named[0])}`)
    if (told.length) return `${subject.name(named[0], asked)}${asked.said.days[0]?.name ?? ''}${told.join('，')}。`
  }
  // "卡里的钱加起来够不够一千"
  const whole = wants.sum && asked.said.limit && about.includes('够') ? figures.find(({ unit, isSum, said }) => unit === '元' && isSum && said.test(about)) : undefined
  if (whole) {
    const sum = subject.all(asked, asked.said.days[0]).reduce((all, row) => all + whole.of(row, asked, asked.said.days[0]), 0)
    return `${sum >= asked.said.limit!.number * 100 ? '够' : '不够'}，一共${money(sum)}。`
  }
  const rest = new Rest(about)
  // Limits and ranks first: "消费最多" says more than that they bought something.
  const chosen = [...rankedBy(subject, asked, rest, () => free), ...limitedBy(subject, asked, rest, () => free)]
  const { steps: traits, days: free } = narrowedBy(subject, asked, rest)
  const columns = figures.filter(({ asked }) => asked?.test(rest.text))
  const known = subject.all(asked, free)
  const rows = known.filter(row => !subject.leaves?.(row, asked) && !isLeftOut(asked.said.without, (subject.words ?? subject.name)(row, asked)))
  const isLess = rows.length < known.length
  const isTogether = wants.sum || !wants.names && !wants.best && subject.alone?.includes('sum')
  const sums = isTogether ? columns.filter(({ isSum }) => isSum) : []
  const all = [...traits, ...chosen].sort((a, b) => a.at - b.at)
  const isTold = { named: false, not: all.some(({ all }) => all), sum: sums.length > 0, rank: all.some(({ figure }) => figure), trait: all.some(({ figure, isFew, isUsual }) => (!figure || isFew) && !isUsual) }
  if (all.length + Number(columns.length > 0) + 2 * Number(isLess) < 2 && !subject.alone?.some(one => isTold[one]) || !all.length && !(asked.said.days.length < 2 && (wants.sum && sums.length || isLess && !wants.best && subject.alone?.includes('trait')))) return undefined
  if (!all.length && !sums.length) return `除了${asked.said.without}，${free ? whenText(asked, free) : ''}${rows.length ? `还有${rows.length}${unit}：${listed(rows.map(row => subject.name(row, asked)))}` : '没有别的了'}。`
  if (!all.length) return tellSum(subject, asked, rows, sums[0], free)
  if (traits.length === 2 && (about.includes('还是') || wants.comparison)) return tellBeside(asked, traits.map(({ what, narrow }) => ({ name: `${what}的`, value: narrow(rows).length })), value => `${value}${unit}`)
  if (traits.length === 2 && about.includes('各')) return `${traits.map(({ what, narrow }) => `${what}的${narrow(rows).length}${unit}`).join('，')}。`
  // The best are chosen last, unless more is asked of them: "前三名里哪个没办卡".
  const isLate = (step: Step<Row>) => step.figure !== undefined && !step.isFew
  const steps = [...all.filter(step => !isLate(step)), ...all.filter(isLate)]
  const last = steps.at(-1)!
  const before = steps.slice(0, -1).reduce((rows, step) => step.narrow(rows), rows)
  const found = last.narrow(before)
  const tell = (row: Row) => {
    const name = subject.name(row, asked)
    const isTwice = found.some(other => other !== row && subject.name(other, asked) === name)
    const told = [isTwice && subject.tail?.(row), ...[last.figure ?? last.limited, ...columns].map(figure => figure?.tell(figure.of(row, asked, free), row))].filter(Boolean)
    return `${name}${told.length ? `（${[...new Set(told)].join('，')}）` : ''}`
  }
  const whose = steps.length > 1 ? `${steps.slice(0, -1).map(({ what }) => what).join('、')}的` : ''
  if (!before.length) return `${free?.name ?? ''}没有${whose}${called}。`
  const when = free ? whenText(asked, free) : ''
  if (sums.length && found.length) {
    const told = sums.map(({ of, tell }) => tell(found.reduce((all, row) => all + of(row, asked, free), 0), found[0])).join('，')
    return `一共${told}：${when}${whose}${last.what}的${found.length}${unit}${called}${called && sums[0].called && `${free ? '' : '到现在'}${sums[0].called}的`}。`
  }
  // "库存最多的是不是卖得最好的"
  const former = steps.at(-2)
  if (isLate(last) && former && isLate(former)) return `${wants.yesNo ? before.some(row => last.narrow(rows).includes(row)) ? '是，' : '不是，' : ''}${[former, last].map(({ what, figure, narrow }) => `${what}的是${narrow(rows).map(row => `${subject.name(row, asked)}（${figure!.tell(figure!.of(row, asked, free), row)}）`).join('和')}`).join('，')}。`
  // Where nobody has any, there is no first.
  if (last.figure && last.figure.isSum && found.every(row => !last.figure!.of(row, asked, free))) return undefined
  if (last.isFew) return `${whose && `${whose}${called}里，`}${last.what}的${found.length}${unit}是${found.map(tell).join('、')}。`
  if (last.figure && found.length) return `${found.map(tell).join('和')}${found.length > 1 && !last.isFew ? '一样' : ''}，在${whose}${before.length}${unit}${called}${whose && before.length <= FEW && before.length > found.length ? `（${before.map(row => subject.name(row, asked)).join('、')}）` : ''}里${last.what}。`
  if (!found.length && last.all && whose) return `${thereIs(asked, 0)}${whose}${before.length}${unit}${called}，${last.all}。`
  if (subject.isCounted) return `${thereIs(asked, found.length)}${when}${whose}${before.length}${unit}里，${last.what}的有${found.length}${unit}。`
  // "库存不到二十的" are none: then they hear of the one that comes nearest.
  const next = last.limited && !found.length ? before.toSorted((a, b) => (last.limited!.of(b, asked, free) - last.limited!.of(a, asked, free)) * (asked.said.limit!.isBelow ? -1 : 1)).at(0) : undefined
  const nearest = next ? `，最接近的是${subject.name(next, asked)}（${last.limited!.tell(last.limited!.of(next, asked, free), next)}）` : ''
  const share = wants.share ? `，占${shareOf(found.length, before.length)}%` : ''
  return `${thereIs(asked, found.length)}${when}${whose ? `${whose}${before.length}${unit}${called}里，` : ''}${last.what}的${found.length ? `有${found.length}${unit}${share}：${listed(found.map(tell), found.length > MANY ? FEW : MANY)}` : `一${unit}也没有${nearest}`}。`
}
