/** What a merchant's sentence means, and into which questions it falls. */
import type { Heard } from '../../tools/hearing/listener'
import { read } from '../../tools/hearing/said'
import { questionsIn } from '../talk/apart'
import { toldBy } from '../talk/readings'
import type { Reading } from '../talk/turn'
import type { Name } from './hearing'
import { asksFigures } from './kinds'
import { isUnrecorded } from './unknown'
import { hearWish, namesIn, sureOf, type Whose } from './wish'

export interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where they aren't sure. */
  names: Name[]
  /** What they ask, and what they asked before that, if only that says what this is about. */
  said: string
  earlier?: string
  /** Both in one. */
  question: string
}

export function understand(asked: Whose, { text, earlier }: Reading): Meaning {
  const question = earlier ? `${toldBy(earlier)}${text}` : text
  const { wishes } = hearWish(asked, question)
  return { said: text, earlier, question, wishes, names: namesIn(asked, question, sureOf({ wishes, words: [] })) }
}

/** "怎么把他账号停掉，他以前的业绩还在不在" asks what comes of it. */
const OUTCOME = /还[在算能]|已经/

const UNTIL = /开到[^，,]{1,3}点/
/** "余额最多的是谁，他多久没来了" asks of the one who is named only in the answer. */
const POINTS_BACK = /^[他她](?![们家的])/

function belongs(part: string, before: string): boolean {
  const isFigure = asksFigures(before) || before.endsWith('呢')
  // "晚上九点以后还有没有生意，值不值得开到十点半" speaks of one span.
  const isOneSpan = UNTIL.test(part) && read(before).hours !== undefined
  const isOutcome = !isFigure && OUTCOME.test(part)
  // "哪天最差，是不是下雨" gets its day all the same.
  const isApart = POINTS_BACK.test(part) || isUnrecorded(part) && !isUnrecorded(before)
  return isOneSpan || isOutcome || !isApart && isFigure === asksFigures(part)
}

/** "几点最忙，晚上要不要多排个人" wants a figure, and then advice: each is answered by itself. Several figures the records tell together. */
export const wishesIn = (text: string): string[] => questionsIn(text).reduce<string[]>((parts, part) => {
  const before = parts.at(-1)
  return before && belongs(part, before) ? [...parts.slice(0, -1), `${before}，${part}`] : [...parts, part]
}, [])
