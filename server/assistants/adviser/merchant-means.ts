/** What a merchant's sentence means, and into which questions it falls. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import type { When } from '../records/when'
import { questionsIn } from '../talk/apart'
import { toldBy } from '../talk/readings'
import type { Reading } from '../talk/turn'
import { asksFigures } from './asks-figures'
import { hear, type Name } from './hearing'
import type { Question } from './question'
import { records } from './records'

/** So sure they must be, else they ask instead of guessing; who is sent to hospital though no rule hears a danger must have been plain. */
const [SURE, PLAIN] = [0.6, 0.85]

export interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where they aren't sure. */
  name?: Name
  /** What they ask, and what they asked before that, the first one first, if only that says what this is about. */
  said: string
  earlier: string[]
  /** Of which days they were told before all that. */
  when?: When
  /** Both in one. */
  question: string
}

const sureOf = ({ wishes: [{ name, sure }] }: Pick<Meaning, 'wishes'>): Name | undefined => sure >= (name === 'urgent' ? PLAIN : SURE) ? name : undefined

/** What this goes on with begins with a time, too. */
const timeBefore = ({ earlier, when }: Reading): When | undefined => earlier ? timeBefore(earlier) : when

const before = ({ earlier }: Reading): string[] => earlier ? [...before(earlier), ...earlier.isRecorded ? [earlier.text] : []] : []

export function merchantMeans(asked: Pick<Question, 'store' | 'shop'>, reading: Reading): Meaning {
  const { text, earlier: last } = reading
  const earlier = before(reading)
  const question = last ? `${toldBy(last.text)}${text}` : text
  const whole = hear(asked, question)
  const { about, without } = read(question)
  // Where the conditions of a sentence hide its wish, it is heard without them: "除了会员卡和充值，这个月收了多少".
  const bare = without || !sureOf(whole) ? hear(asked, about.replaceAll(TAKEN, '')) : whole
  const { wishes } = (sureOf(bare) ?? '') in records ? bare : whole
  return { said: text, earlier, when: timeBefore(reading), question, wishes, name: sureOf({ wishes }) }
}

/** "余额最多的是谁，他多久没来了" asks of the one who is named only in the answer. */
const POINTS_BACK = /^[他她](?![们家的])/

/** "几点最忙，晚上要不要多排个人" wants a figure, and then advice: each is answered by itself. Several figures the records tell together. */
export const wishesIn = (text: string): string[] => questionsIn(text).reduce<string[]>((parts, part) => {
  const before = parts.at(-1)
  return before && !POINTS_BACK.test(part) && asksFigures(before) === asksFigures(part) ? [...parts.slice(0, -1), `${before}，${part}`] : [...parts, part]
}, [])
