/** What a sentence asks for, among all that it says: its conditions, fears and circumstances are no wish. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { isNoun, wordsIn } from '../../tools/hearing/words'
import { hear, isHelp, type Name } from './hearing'
import { fits, kindOf, wanted, weigh } from './kinds'
import type { Question } from './question'
import { records } from './records'

export type Whose = Pick<Question, 'store' | 'shop'>

/** So sure they must be, else they ask instead of guessing. */
const SURE = 0.6
/** So sure of the nearer of two that are alike. */
const NEAR = 0.4
/** So sure of all that are alike. */
const ALIKE = 0.7
/** So sure of each of two things that are said in one sentence. */
export const PLAIN = 0.85

/** Where the conditions of a sentence hide its wish, it is heard without them: "工作日中午平均收多少". */
export function hearWish(asked: Whose, question: string): Heard<Name> {
  const plain = weigh(hear(asked, question), question)
  if (plain.wishes[0].name === 'urgent') return plain
  const all = plain.wishes[0].sure < PLAIN && FEAR.test(question) ? weigh(hear(asked, question.replace(FEAR, '')), question) : plain
  const clause = kindOf(all.wishes[0].name) && sureOf(all).length ? undefined : questionIn(question)
  const part = clause && weigh(hear(asked, clause), clause)
  const whole = part && sureOf(part).length && isHelp(part.wishes[0].name) ? part : all
  const { about, without } = read(question)
  const bare = about.replaceAll(TAKEN, '')
  // "除了会员卡和充值，这个月收了多少" is about neither.
  const rest = without && !about.includes(without) ? hear(asked, bare) : undefined
  if (rest && sureOf(rest).length && rest.wishes[0].name in records) return rest
  const [best] = whole.wishes
  if (best.sure >= PLAIN || bare.length === question.length || bare.length < SHORTEST) return whole
  const heard = hear(asked, bare)
  if (sureOf(whole).length) return heard.wishes[0].sure >= PLAIN && heard.wishes[0].name in records && best.name in records ? heard : whole
  return sureOf(heard).length && heard.wishes[0].name in records && whole.wishes.slice(0, 2).some(({ name }) => name in records) ? heard : whole
}
const SHORTEST = 4

/** What they are afraid of isn't what they ask: "想提价但怕老客跑了". */
const FEAR = /(?<=.{3})(?:[，,]|但是?|不过|又)+(?:就)?(?:怕|担心)[^，,]*/

const ASKS = /[吗么呢]$|多少|几|谁|哪|什么|啥|[怎咋]|为[什啥]|如何|(.)[不没]\1|有没有|[^不]不$/
/** Of a sentence that first tells something the clause that asks: "明天就我一个人看店，主推哪款不费事". */
function questionIn(sentence: string): string | undefined {
  const clauses = sentence.split(/[，,]/)
  const asking = clauses.filter(clause => ASKS.test(clause) && clause.length >= SHORTEST && wordsIn(clause).some(isNoun))
  return clauses.length > 1 && asking.length === 1 ? asking[0] : undefined
}

/** The rules have heard every danger that they know: who is sent to hospital without them must have been plain. */
export function sureOf({ wishes }: Heard<Name>): Name[] {
  const [{ name, sure }] = wishes
  // Where all would be answered from the records, or all by a way, the nearest serves better than asking back.
  const kind = kindOf(name)
  const ofKind = kind ? wishes.filter(one => kindOf(one.name) === kind).reduce((sum, { sure }) => sum + sure, 0) : 0
  return sure >= (name === 'urgent' ? PLAIN : SURE) || sure >= NEAR && ofKind >= ALIKE ? [name] : []
}

const CLAUSES = 8

/** Of a long story a plain part tells more than the whole. */
export function namesIn(asked: Whose, question: string, whole: Name[]): Name[] {
  if (whole.length) return whole
  const parts = question.split(/[，,]/)
  if (parts.length < 2 || parts.length > CLAUSES) return whole
  return parts.map(part => hear(asked, part).wishes[0]).filter(({ name, sure }) => sure >= PLAIN && isHelp(name) && fits(name, wanted(question))).map(({ name }) => name).slice(0, 1)
}
