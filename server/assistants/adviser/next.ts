/** What merchants say next, as they are heard. */
import { type Lesson, lessonsOf } from '../../tools/hearing/lessons'
import { Listener } from '../../tools/hearing/listener'

/** They ask on ("几时过期"), ask the same of another ("那昨天呢"), want the text changed or sent, or something else. */
type Next = 'of' | 'otherwise' | 'text' | 'send' | 'anew'

/** Each so many-th of what they ask by itself is enough to tell it from what they ask on. */
const EACH = 15
const lessons = (): Lesson[] => [
  { wish: 'anew', questions: lessonsOf('merchants').flatMap(({ questions }) => questions).filter((question, at) => at % EACH === 0 && question.length > 6), words: [], frames: [] },
  ...lessonsOf('merchants-next'),
]

/** Learned from what merchants say next. */
export const nexts = new Listener<Next>('merchants-next', undefined, undefined, lessons)

/** How likely each of them is. */
export const nextLike = (text: string) => {
  const sureOf = (next: Next) => nexts.hear(text).wishes.find(({ name }) => name === next)?.sure ?? 0
  return { of: sureOf('of'), otherwise: sureOf('otherwise'), anew: sureOf('anew') }
}
