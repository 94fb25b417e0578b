/** The shop's figures and states: whatever its records tell is answered by one engine from small tables. */
import type { Heard } from '../../tools/hearing/listener'
import { answerFromRecords, type RecordsAnswer } from '../records/answer-from-records'
import { whyOff } from '../records/off'
import type { When } from '../records/when'
import { once } from './once'
import { namesOfTimes } from './people-and-goods'
import type { Question } from './question'
import { tablesOf } from './tables'
import { peopleIn } from './tables/whose'
import { likelyOf } from './tables/wishes'

type Asking = Pick<Question, 'store' | 'shop' | 'words'>

/** Days and people in names are no days and people. */
const namesIn = ({ store, shop, words }: Asking) => [...namesOfTimes(store, shop, words), ...peopleIn({ store, shop }, words).map(({ called }) => called)]

/** "充500送150那个怎么客人看不到": why what they name is off. */
export const whyItsOff = once((store, shop, words: string): string | undefined => whyOff(tablesOf(store, shop, words), words, namesIn({ store, shop, words })))

/** What the records tell; `hear` says what each question of it is like. */
export function tellFigures(asked: Asking & { earlier?: string[]; when?: When }, hear?: (question: string) => Pick<Heard<string>, 'wishes'>): RecordsAnswer {
  // What they have named before is known, too.
  return answerFromRecords(tablesOf(asked.store, asked.shop, [...asked.earlier ?? [], asked.words].join('，')), asked.words, {
    likely: hear && (question => likelyOf(hear(question))),
    names: namesIn(asked),
    earlier: asked.earlier,
    when: asked.when,
  })
}
