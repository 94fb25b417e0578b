/**
 * Answers that are told as they stand, each under one question that must get it.
 * How else people ask for it stands in `hearing/questions/merchants` under the same question: what a sentence is most like wins, wherever it stands here.
 */
import { answersOf } from '../../../tools/hearing/lessons'
import { Listener } from '../../../tools/hearing/listener'
import { questionsIn } from '../../records/clauses'
import { type Ability, wayIn } from '../ability'
import { STRANGER, withPlaces } from '../named'
import type { Question } from '../question'
import { limited, type Limits } from './terms'

/** One that needs the shop's figures, or a number of theirs, may find none: then the next best is told. */
export type Telling = string | ((asked: Question) => string | undefined)
/** One with terms of its own. */
interface OnTerms { telling: Telling; limits: Limits }

/** What belongs together. The usual answer comes first. */
interface Topic { answers: Record<string, Telling | OnTerms>; /** What all of it can be limited by. */ limits?: Limits }

/** By the questions that name their answers. */
export const topics = new Map<string, Topic>()

export const answers = new Listener<string>('merchants', text => text.replace(STRANGER, '客人名'), 'merchants-answers', whose => answersOf(whose).filter(({ wish }) => topics.has(wish)))

export const onTerms = (limits: Limits, telling: Telling): OnTerms => ({ limits, telling })

export function says(told: Topic['answers'], limits?: Limits): Ability {
  const topic = { answers: told, limits }
  for (const question of Object.keys(told)) topics.set(question, topic)
  return { answer: asked => tellAll(asked, topic) }
}

/** So much more likely is an answer of the topic that they were heard to speak of. */
const OF_TOPIC = 3
/** Less sure than this, the usual one is meant. */
const LEAST = 0.5
/** So sure it must be before they hear a yes. */
const SURE = 0.6

interface Heard { text: string; sure: number }

function hear(asked: Question, topic: Topic): Heard {
  const { store, shop, words } = asked
  const heard = answers.hear(withPlaces(store, shop, words)).wishes.map(({ name, sure }) => ({ name, sure, weight: topics.get(name) === topic ? sure * OF_TOPIC : sure }))
    .filter(({ weight }) => weight >= LEAST).sort((a, b) => b.weight - a.weight)
  for (const { name, sure } of [...heard, { name: Object.keys(topic.answers)[0], sure: 0 }]) {
    const { answers: told, limits: usual } = topics.get(name)!
    const answer = told[name]
    const { telling, limits } = typeof answer === 'object' ? answer : { telling: answer, limits: usual }
    const text = typeof telling === 'function' ? telling(asked) : telling
    if (text) return { text: limited(asked, text, limits) ?? `${openingOf(asked, text, sure >= SURE && name !== Object.keys(told)[0])}${text}`, sure }
  }
  return { text: '', sure: 0 }
}

/** "怎么办次卡，卖了以后能退吗" asks twice: what the second doesn't name is that of the first. */
function tellAll(asked: Question, topic: Topic): string {
  const [first, ...more] = questionsIn(asked.words)
  const told = more.length ? [asked.instead(first), ...more.map(question => asked.instead(question))].map(question => hear(question, topic)) : []
  const parts = told.length && told.every(({ sure }) => sure >= SURE) ? told : [hear(asked, topic)]
  return wayIn(asked.shop, [...new Set(parts.map(({ text }) => text))].join('\n'))
}

/** How the way to a page begins. */
const WAY = /^(?:在|打开|点|回到)/
const ORDER = /^(?:你|请)?(?:直接)?(?:帮我|替我|给我|把)(?!.{0,2}[看查算想])/
/** "能发红包吗" asks for nothing but the way. */
const PLAIN = 8

/** They open no page themselves, and say so to whoever tells them to. Whether something can be done is a yes only where this was written for just that. */
function openingOf({ words, said }: Question, text: string, isMeant: boolean): string {
  if (!WAY.test(text)) return ''
  if (said.wants.yesNo) return isMeant ? '可以，' : words.length > PLAIN ? '能不能正好这样，我说不准。App里是这么做的：' : ''
  return ORDER.test(words) ? '这个要你自己来点：' : ''
}
