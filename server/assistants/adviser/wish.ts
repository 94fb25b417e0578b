/** What a sentence asks for, among all that it says. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { hear, type Name } from './hearing'
import type { Question } from './question'
import { records } from './records'

export type Whose = Pick<Question, 'store' | 'shop'>

/** So sure they must be, else they ask instead of guessing. */
const SURE = 0.6
/** So sure that nothing else is to be considered. */
export const PLAIN = 0.85

/** Where the conditions of a sentence hide its wish, it is heard without them: "工作日中午平均收多少", "除了会员卡和充值，这个月收了多少". */
export function hearWish(asked: Whose, question: string): Heard<Name> {
  const whole = hear(asked, question)
  const { about, without } = read(question)
  if (!without && sureOf(whole)) return whole
  const bare = hear(asked, about.replaceAll(TAKEN, ''))
  return sureOf(bare) && bare.wishes[0].name in records ? bare : whole
}

/** What they want, where that is sure. The rules have heard every danger that they know: who is sent to hospital without them must have been plain. */
export const sureOf = ({ wishes: [{ name, sure }] }: Pick<Heard<Name>, 'wishes'>): Name | undefined => sure >= (name === 'urgent' ? PLAIN : SURE) ? name : undefined
