/** Something of the shop that stands one way or another: a setting, an agreement, a letter that waits for its answer. */
import type { Asked } from '../question'

export interface State {
  /** What names it. */
  said: RegExp
  /** Nothing, where it turns out not to be meant. */
  tell: (asked: Asked) => string | undefined
}

/** One of the things that are known of it, with the words that ask for it. */
export type Fact = [asked: RegExp, told: string]

/** What is asked, in the order of the question; else all that is known. */
export function tellFacts({ said: { about } }: Pick<Asked, 'said'>, facts: Fact[]): string {
  const found = facts.map(([said, told]) => ({ told, at: about.search(said) }))
  const wanted = found.filter(({ at }) => at >= 0).sort((a, b) => a.at - b.at)
  return `${[...new Set((wanted.length ? wanted : found).map(({ told }) => told))].join('，')}。`
}
