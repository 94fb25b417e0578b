/** What merchants are told as it stands, on the terms that they name. */
import { deedsIn } from '../../../tools/hearing/deeds'
import { STRANGER } from '../../../tools/hearing/words'
import { FixedAnswers } from '../../fixed-answers'
import { type Ability, wayIn } from '../ability'
import { withPlaces } from '../people-and-goods'
import type { Question } from '../question'
import { wishes } from '../tables/wishes'
import { filled } from './filled'
import { limited, terms } from './terms'

/** One that needs the shop's figures, or a number of theirs, may find none: then the next best is told. */
export type Telling = string | ((asked: Question) => string | undefined)

interface Topic extends Ability {
  answers: Record<string, Telling>
  /** What is said in place of any of them. */
  instead?: (asked: Question) => string | undefined
}

/** How something stands; reasons, and what to do about it, are asked beside that. */
export const FIGURES = [...Object.keys(wishes), 'judge', 'views']

export const fixed = new FixedAnswers<Topic>('merchants', { notes: terms, recorded: FIGURES, hearsElse: true, standIns: text => text.replace(STRANGER, '客人名'), alsoIn: deedsIn })

export function says(answers: Topic['answers'], instead?: Topic['instead']): Ability {
  const topic: Topic = fixed.add({ answers, instead, answer: asked => wayIn(asked.shop, tell(asked, nearestBeside(Object.keys(answers)[0], asked), 0)!.text) })
  return { answer: topic.answer }
}

/** Wishes whose answers all stand in the questions' files. */
export const asWritten = <Wish extends string>(...wishes: Wish[]) => Object.fromEntries(wishes.map(wish => [wish, says(fixed.written(wish))])) as Record<Wish, Ability>

/** The answer that a question is most like, out of those that stand beside the one that is named. */
export const nearestBeside = (name: string, { store, shop, words }: Question): string => fixed.nearest(withPlaces(store, shop, words), fixed.topics.get(name)) ?? name

/** Which answer, by which ability, and how surely it was meant whatever else was heard. */
export interface Told { name: string; text: string; by: Ability['answer']; sure: number }

/** So sure it must be to be told alone. */
export const SURE = 0.6
/** What is less likely nobody means. */
const LIKELY = 0.05

/** What of all that is told as it stands may be meant, the likeliest first; nothing where figures or a chat are likelier. */
export function tellFixed(asked: Question): Told[] {
  const words = withPlaces(asked.store, asked.shop, asked.words)
  const told = fixed.likely(words, LIKELY).flatMap(({ name, sure }) => tell(asked, name, (sure + fixed.listener.near(words, name)) / 2) ?? [])
  return told.map(one => ({ ...one, text: wayIn(asked.shop, one.text) })).sort((a, b) => b.sure - a.sure)
}

export function tell(asked: Question, name: string, sure: number): Told | undefined {
  const { answers, instead, answer: by } = fixed.topics.get(name)!
  const other = instead?.(asked)
  if (other) return { name, text: other, by, sure }
  const telling = answers[name]
  const text = typeof telling === 'function' ? telling(asked) : filled(asked, telling)
  if (!text) return undefined
  const onTerms = limited(asked, text, fixed.notesFor(name))
  // What speaks of their own terms is surely for them.
  return onTerms ? { name, text: onTerms, by, sure: Math.max(sure, SURE) } : { name, text: `${openingOf(asked, text, sure >= SURE && name !== Object.keys(answers)[0])}${text}`, by, sure }
}

/** How the way to a page begins. */
const WAY = /^(?:在|打开|点|回到)/
/** "要不要重做" asks for no leave. */
const MAY = /能|可以|可不可|行[吗么不]/

/** Whether something can be done is a yes only where this was written for just that. */
const openingOf = ({ words, said }: Question, text: string, isMeant: boolean) => isMeant && said.wants.yesNo && WAY.test(text) && MAY.test(words) ? '可以，' : ''
