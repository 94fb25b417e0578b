/**
 * What a sentence says besides its wish, read once and the same for everybody: days, hours, how much, how many, without what, and what kind of answer is wanted.
 * Whoever answers gets this record. In what is left of the sentence no time stands any more, so nobody reads one alone.
 */
import { dayOf } from '../../core/town-time'
import { type Hours, hoursIn } from './hours'
import { type Limit, limitsIn } from './limits'
import { daysIn, type Period, TAKEN } from './period'
import { scoreIn, withoutScore } from './score'
import { type Wants, wantsOf } from './wants'
import { type Weekdays, weekdaysAmong, weekdaySidesAmong, WORKDAYS } from './weekdays'
import { withoutIn } from './without'

export interface Said {
  /** The sentence without its days, hours and exceptions: what it is about. */
  about: string
  /** The days that it names, in their order. */
  days: Period[]
  /** All that there ever was. */
  isEver: boolean
  /** "现在", "到现在" */
  isNow: boolean
  hours?: Hours
  /** Those that they set beside each other: "中午还是晚上". */
  sides: Hours[]
  /** The days of the week that count alone: "上个月的周末". */
  weekdays?: Weekdays
  /** Those that they set beside each other among longer days: "这个月周六和周日". */
  weekdaySides: Weekdays[]
  /** "超过五百", "三次以上"; the first of all that are named. */
  limit?: Limit
  limits: Limit[]
  /** "四点五分以上" */
  score?: number
  /** What they want none of, in their words: "除了奶茶", "不要烧烤". */
  without?: string
  wants: Wants
}

/** What is said here, in the words that everybody has. None gets longer or shorter: all that is read keeps its place. */
const local: [form: RegExp, usual: string][] = [
  [/[冇没莫]得/g, '没有'], [/冇|冒(?=[来去得有用买到见])/g, '没'], [/几多|好多(?=[钱杯份张个笔单人次位天元块]|$)/g, '多少'], [/么[事子]|啥子/g, '什么'], [/莫(?=[算要把])/g, '别'], [/里头/g, '里面'], [/前头/g, '前面'],
]
const inUsualWords = (text: string) => local.reduce((told, [form, usual]) => told.replace(form, usual), text)

const EVER = /一共|总共|所有|累计|(?<!可)以来|开业到|至今|总的|历史|从来|纪录/
const NOW = /现在|目前|刚才|这会儿|这个点(?!子|评|餐|单|收)/

const HIDDEN = '＊'

/** What neither days nor hours have taken; hidden names stand there again. */
function withoutTimes(sentence: string, dayless: string, hourless: string): string {
  const left = (sign: string, at: number) => sign === HIDDEN ? sentence[at] : sign
  return Array.from({ length: dayless.length }, (_, at) => hourless[at] === TAKEN ? TAKEN : left(dayless[at], at)).join('')
}

/** `names` are of things that stand in it: "圣诞红包" names no day, and "夜宵拼盘" no hour. */
export function read(words: string, today = dayOf(), names: string[] = []): Said {
  const sentence = inUsualWords(words)
  const nameless = names.reduce((rest, name) => rest.replaceAll(name, HIDDEN.repeat(name.length)), sentence)
  const { rest: dayless, ...named } = daysIn(nameless, today)
  const { all: hours, rest: hourless } = hoursIn(nameless)
  const chosen = weekdaysAmong(named, sentence)
  const timeless = withoutTimes(sentence, dayless, hourless).replace(chosen.weekdays === WORKDAYS ? WORKDAYS.name : TAKEN, said => TAKEN.repeat(said.length))
  const { without, rest: about } = withoutIn(timeless)
  const limits = limitsIn(withoutScore(timeless))
  return {
    about, without,
    ...chosen, weekdaySides: weekdaySidesAmong(named.days, sentence),
    isEver: EVER.test(timeless), isNow: NOW.test(sentence),
    hours: hours.length === 1 ? hours[0] : undefined, sides: hours.length > 1 ? hours : [],
    limit: limits.at(0), limits, score: scoreIn(sentence),
    wants: wantsOf(sentence),
  }
}
