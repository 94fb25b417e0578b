/** The shop's figures and states: whatever its records tell is answered by one engine from small tables. */
import type { Heard } from '../../tools/hearing/listener'
import { answer, type Answered } from '../records/answer'
import { namesOfTimes } from './named'
import type { Question } from './question'
import { tablesOf } from './tables'
import { peopleIn } from './tables/whose'
import { likelyOf } from './tables/wishes'

/** What the records tell; `heard` is what the sentence is like. */
export function tellFigures({ store, shop, words, earlier }: Pick<Question, 'store' | 'shop' | 'words'> & { earlier?: string }, heard?: Pick<Heard<string>, 'wishes'>): Answered {
  const whose = { store, shop }
  const names = [...namesOfTimes(store, shop, words), ...peopleIn(whose, words).map(({ called }) => called)]
  return answer(tablesOf(whose, words), words, { likely: heard && likelyOf(heard), names, earlier })
}
