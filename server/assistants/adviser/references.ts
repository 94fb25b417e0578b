/** What a question leaves to the talk before it: 他, 那天, 它. */
import { memberNamed, productsNamed } from './named'
import type { Question } from './question'
import type { Talk } from './understand'

const PERSON = /(?<!其)[他她](?!们)/
const DAY = /那一?天|当天/
const THING = /它(?!们)|那[款样](?!的)/

/** The answer tells first what it is about. */
const headOf = (answer: string) => answer.split(/[（：，、]/)[0]

/** "他有卡吗" after "消费最多的是谁" is "老徐有卡吗". */
export function spelledOut({ store, shop }: Pick<Question, 'store' | 'shop'>, question: string, { asked, answer }: Talk): string {
  const last = <Found>(find: (text: string) => Found | undefined) => [headOf(answer), ...asked.toReversed()].flatMap(text => find(text) ?? []).at(0)
  const person = PERSON.test(question) ? last(text => memberNamed(store, shop, text)?.called) : undefined
  const thing = THING.test(question) ? last(text => productsNamed(store, shop, text)?.called) : undefined
  const day = DAY.test(question) ? /\d+月\d+日/.exec(answer)?.[0] : undefined
  return question.replace(PERSON, said => person ?? said).replace(THING, said => thing ?? said).replace(DAY, said => day ?? said)
}
