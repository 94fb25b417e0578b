/** Answers what is asked of several things at once. */
import { shareOf } from '../../../../loyalty/customers/standing'
import type { Days } from '../../../../tools/hearing/period'
import { money } from '../../ability'
import { type Asked, whenText } from '../../question'
import { thereIs } from '../../yes-no'
import { tellBeside } from '../beside'
import { isLeftOut, listed } from '../rows'
import { type Heard, type Step, stepsIn } from './steps'
import type { Figure, Subject } from './subject'

/**
 * Up to ten finds are listed with a limit of MANY, but eleven or more with the shorter FEW. FEW
 * also bounds how many rivals tellFirst names in brackets.
 */
const [FEW, MANY] = [4, 10]

/** What each of them has on the days that are meant, in numbers and in words. */
class Telling<Row> {
  /**
   * Binding the days once makes every value, sum and name in an answer speak of the same time.
   */
  constructor(readonly subject: Subject<Row>, readonly asked: Asked, readonly days?: Days) {}

  get when(): string { return this.days ? whenText(this.asked, this.days) : '' }
  of(figure: Figure<Row>, row: Row): number { return figure.of(row, this.asked, this.days) }
  value(figure: Figure<Row>, row: Row): string { return figure.tell(this.of(figure, row), row) }
  name(row: Row): string { return this.subject.name(row, this.asked) }
  with(figure: Figure<Row>, row: Row): string { return `${this.name(row)}（${this.value(figure, row)}）` }
  sum(figure: Figure<Row>, rows: Row[]): number { return rows.reduce((all, row) => all + this.of(figure, row), 0) }

  /** Each with what is asked of them; two of one name are told apart. */
  each(rows: Row[], figures: (Figure<Row> | undefined)[]): string[] {
    return rows.map(row => {
      // Compared by the name as told, not by identity, so two rows that would read alike both get
      // their tail if the subject has one.
      const isTwice = rows.some(other => other !== row && this.name(other) === this.name(row))
      // The Set tells a value once when the limited figure is also asked for as a column. The
      // filter drops missing figures and empty texts, so no empty brackets appear.
      const told = new Set([isTwice && this.subject.tail?.(row), ...figures.map(figure => figure && this.value(figure, row))].filter(Boolean))
      return `${this.name(row)}${told.size ? `（${[...told].join('，')}）` : ''}`
    })
  }
}

/** Those that they name: "珍珠奶茶比柠檬茶多卖几杯", "常客储值卡卖了多少钱，还剩多少". */
function tellNamed<Row>(subject: Subject<Row>, asked: Asked): string | undefined {
  const { figures, without = '' } = subject
  const { about, days: [days, other], wants } = asked.said
  const rows = subject.named?.(asked) ?? []
  // Two times of two things are too much for one sentence.
  if (!rows.length || other) return undefined
  const telling = new Telling(subject, asked, days)
  const wanted = figures.filter(({ asked }) => asked?.test(about))
  if (rows.length === 1) {
    // A single name needs a figure that is asked for and a subject that lists 'named'; otherwise
    // the question goes on to be heard step by step.
    return subject.alone?.includes('named') && wanted.length ? `${telling.name(rows[0])}${days?.name ?? ''}${wanted.map(figure => `${figure.called}${telling.value(figure, rows[0])}`).join('，')}。` : undefined
  }
  if (!(wants.comparison || wants.sum || wants.difference || /哪|谁|几倍|还是/.test(about))) return undefined
  // "哪个卖得多，余下多少钱" compares by the first.
  const clauses = about.split(/[，,]/)
  const compared = clauses.find(part => /哪|谁|比|还是/.test(part)) ?? about
  // The figure is chosen in three tries: one asked for in the first clause, then the one whose
  // words come earliest in the question among those that fit the comparing clause, and at last the
  // subject's final figure.
  const figure = wanted.find(({ asked }) => asked!.test(clauses[0])) ?? figures.filter(({ said }) => said.test(compared)).sort((a, b) => about.search(a.said) - about.search(b.said)).at(0) ?? figures.at(-1)!
  const things = rows.map(row => ({ name: telling.name(row), value: telling.of(figure, row), more: wanted.filter(other => other !== figure).map(other => telling.value(other, row)).join('，') }))
  return `${telling.when}${tellBeside(asked, things, value => figure.tell(value, rows[0]))}${figure.isSum ? without : ''}`
}

/** "卡里的钱加起来够不够一千" */
function tellEnough<Row>(subject: Subject<Row>, asked: Asked): string | undefined {
  const { about, wants, limit, days: [days] } = asked.said
  // Only figures in yuan that can be added up qualify, because the limit is scaled as money below.
  const figure = wants.sum && limit && about.includes('够') ? subject.figures.find(({ unit, isSum, said }) => unit === '元' && isSum && said.test(about)) : undefined
  if (!figure) return undefined
  const sum = new Telling(subject, asked, days).sum(figure, subject.all(asked, days))
  // The limit is in yuan and the sum in hundredths: "一千" becomes 100000. A sum that equals the
  // limit is enough.
  return `${sum >= limit!.number * 100 ? '够' : '不够'}，一共${money(sum)}。`
}

/** Where nothing narrows them: what they make together, or who is there besides those that are left out. */
function tellAll<Row>(telling: Telling<Row>, rows: Row[], sum?: Figure<Row>): string {
  const { subject: { unit, called, without = '' }, asked, when } = telling
  // Two different texts are called without: asked.said.without is what the question leaves out,
  // while the subject's own is a remark put after a total.
  if (!sum) return `除了${asked.said.without}，${when}${rows.length ? `还有${rows.length}${unit}：${listed(telling.each(rows, []))}` : '没有别的了'}。`
  return rows.length ? `${when}一共${sum.tell(telling.sum(sum, rows), rows[0])}：${listed(rows.map(row => `${telling.name(row)}${telling.value(sum, row)}`))}。${without}` : `${when}没有${called}。`
}

/** Whether their own record would miss something: two things are said, or one that it doesn't know. */
function isTold<Row>({ alone = [] }: Subject<Row>, { said: { wants, days } }: Asked, { steps, columns }: Heard<Row>, isLess: boolean, isSum: boolean): boolean {
  // With no step heard there must be a total to give or something left out, and no more than one
  // time.
  if (!steps.length) return days.length < 2 && (wants.sum && isSum && alone.includes('sum') || isLess && !wants.best && alone.includes('trait'))
  // The keys are the words that a subject may list in alone. A limit counts as a trait, and so
  // does a rank that picks several; named is false since tellNamed has already had its turn.
  const known = {
    named: false, sum: isSum, not: steps.some(({ all }) => all), rank: steps.some(({ figure }) => figure), trait: steps.some(({ figure, isFew, isUsual }) => (!figure || isFew) && !isUsual),
  }
  // All columns together count as one thing: one trait with two columns makes 1 + 1 = 2, which is
  // enough.
  return isLess || steps.length + Number(columns.length > 0) > 1 || alone.some(one => known[one])
}

/** The best are chosen last, unless more is asked of them: "前三名里哪个没办卡". */
const isLate = <Row>(step?: Step<Row>) => step?.figure !== undefined && !step.isFew

/** Nothing where only one thing is said of them: their own record tells that in its own words. */
export function tellSeveral<Row>(subject: Subject<Row>, asked: Asked): string | undefined {
  const { unit } = subject
  const { about, wants, without } = asked.said
  // "哪天最多" asks for a day, not for one of them.
  if (wants.day || wants.month) return undefined
  // These two answer from the whole question and have to run before the steps, which would
  // otherwise narrow rows for something already settled.
  const direct = tellNamed(subject, asked) ?? tellEnough(subject, asked)
  if (direct) return direct
  const heard = stepsIn(subject, asked)
  const { traits, steps, columns, days = subject.usual?.() } = heard
  const known = subject.all(asked, days)
  const rows = known.filter(row => !subject.leaves?.(row, asked) && !isLeftOut(without, (subject.words ?? subject.name)(row, asked)))
  const isLess = rows.length < known.length
  // Figures that can be summed become one total here. Where this is false they are told beside
  // each row instead.
  const isTogether = wants.sum || isLess && !steps.length || !wants.names && !wants.best && subject.alone?.includes('sum')
  const sums = isTogether ? columns.filter(({ isSum }) => isSum) : []
  if (!isTold(subject, asked, heard, isLess, sums.length > 0)) return undefined
  const telling = new Telling(subject, asked, days)
  if (!steps.length) return tellAll(telling, rows, sums[0])
  // Both traits narrow the same full rows, not one after the other, so a row that fits both counts
  // on both sides.
  if (traits.length === 2 && (/还是|哪个?多/.test(about) || wants.comparison)) return tellBeside(asked, traits.map(({ what, narrow }) => ({ name: `${what}的`, value: narrow(rows).length })), value => `${value}${unit}`)
  if (traits.length === 2 && about.includes('各')) return `${traits.map(({ what, narrow }) => `${what}的${narrow(rows).length}${unit}`).join('，')}。`
  // Taking the best first could pick a row that a later trait then drops, leaving nobody. A rank
  // of several keeps its place, since more may be asked of those it chose.
  return tellSteps(telling, rows, [...steps.filter(step => !isLate(step)), ...steps.filter(isLate)], columns, sums)
}

function tellSteps<Row>(telling: Telling<Row>, rows: Row[], steps: Step<Row>[], columns: Figure<Row>[], sums: Figure<Row>[]): string | undefined {
  const { subject: { unit, called, isCounted }, asked, days, when } = telling
  const { wants } = asked.said
  const [former, last] = [steps.at(-2), steps.at(-1)!]
  // Each step works on what the one before it left. The last is held back so that the answer can
  // set its finds against those it chose from.
  const before = steps.slice(0, -1).reduce((some, step) => step.narrow(some), rows)
  const found = last.narrow(before)
  const whose = former ? `${steps.slice(0, -1).map(({ what }) => what).join('、')}的` : ''
  if (!before.length) return `${days?.name ?? ''}没有${whose}${called}。`
  // This comes before the ranks are told, so "前三名一共多少" adds up the three. When nothing is found it
  // falls through to the wording for none.
  if (sums.length && found.length) {
    const told = sums.map(figure => figure.tell(telling.sum(figure, found), found[0])).join('，')
    return `一共${told}：${when}${whose}${last.what}的${found.length}${unit}${called}${called && sums[0].called && `${days ? '' : '到现在'}${sums[0].called}的`}。`
  }
  if (last.figure) return tellFirst(telling, rows, before, steps, whose, columns)
  const begin = `${thereIs(asked, found.length)}${when}${whose && `${whose}${before.length}${unit}${called}`}`
  // If a refused trait leaves nobody, then it holds for all of them, and that is said in place of
  // a zero.
  if (!found.length && last.all && whose) return `${begin}，${last.all}。`
  if (isCounted && !wants.names) return `${begin}里，${last.what}的有${found.length}${unit}。`
  // The share is of those left before the last step, not of all rows.
  const share = wants.share ? `，占${shareOf(found.length, before.length)}%` : ''
  const told = found.length ? `有${found.length}${unit}${share}：${listed([...new Set(telling.each(found, [last.limited, ...columns]))], found.length > MANY ? FEW : MANY)}` : `一${unit}也没有${tellNearest(telling, before, last.limited)}`
  return `${begin}${whose && '里，'}${last.what}的${told}。`
}

/** "库存不到二十的" are none: then they hear of the one that comes nearest. */
function tellNearest<Row>(telling: Telling<Row>, rows: Row[], figure?: Figure<Row>): string {
  if (!figure) return ''
  // For "不到二十" with 35, 24 and 50 the rows are sorted upwards and 24 is named; for a lower bound
  // the greatest comes first. tellSteps has returned already if there are no rows, so the first
  // one exists.
  const way = telling.asked.said.limit!.isBelow ? 1 : -1
  return `，最接近的是${telling.with(figure, rows.toSorted((a, b) => (telling.of(figure, a) - telling.of(figure, b)) * way)[0])}`
}

/** Who has most of something, among those that are left. */
function tellFirst<Row>(telling: Telling<Row>, rows: Row[], before: Row[], steps: Step<Row>[], whose: string, columns: Figure<Row>[]): string | undefined {
  const { subject: { unit, called }, asked: { said: { wants } } } = telling
  const [former, last] = [steps.at(-2), steps.at(-1)!]
  const found = last.narrow(before)
  // "库存最多的是不是卖得最好的"
  if (isLate(last) && former && isLate(former)) {
    // Each rank is taken over all rows by itself. With ties, one shared row is enough for a yes.
    const isSame = former.narrow(rows).some(row => last.narrow(rows).includes(row))
    return `${wants.yesNo ? isSame ? '是，' : '不是，' : ''}${[former, last].map(({ what, figure, narrow }) => `${what}的是${narrow(rows).map(row => telling.with(figure!, row)).join('和')}`).join('，')}。`
  }
  // Where nobody has any, there is no first.
  if (last.what === last.figure!.most && found.every(row => !telling.of(last.figure!, row))) return undefined
  const told = telling.each(found, [last.figure, ...columns])
  if (!last.isFew && found.length > MANY) return `${found.length}${unit}${called}一样，都${last.what}：${listed(told)}。`
  if (last.isFew) return `${whose && `${whose}${called}里，`}${last.what}的${found.length}${unit}是${told.join('、')}。`
  // The rivals are named only if an earlier step narrowed them, at most four are left and somebody
  // lost: three with one winner are named, five are not.
  const among = whose && before.length <= FEW && before.length > found.length ? `（${before.map(row => telling.name(row)).join('、')}）` : ''
  // Only a rank of one gets here, so more than one find means a tie.
  return `${told.join('和')}${found.length > 1 ? '一样' : ''}，在${whose}${before.length}${unit}${called}${among}里${last.what}。`
}
