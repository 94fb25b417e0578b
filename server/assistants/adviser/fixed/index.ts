/** What merchants are told as it stands, on the terms that they name. */
import { deedsIn } from '../../../tools/hearing/deeds'
import { TAKEN } from '../../../tools/hearing/period'
import { read } from '../../../tools/hearing/said'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { FixedAnswers } from '../../fixed-answers'
import { questionsIn } from '../../talk/apart'
import { type Ability, wayIn } from '../ability'
import { STRANGER, withPlaces } from '../named'
import type { Question } from '../question'
import { filled } from './filled'
import { limited, terms } from './terms'

/** One that needs the shop's figures, or a number of theirs, may find none: then the next best is told. */
export type Telling = string | ((asked: Question) => string | undefined)
interface Topic extends Ability {
  answers: Record<string, Telling>
  /** What is said in place of any of them. */
  instead?: (asked: Question) => string | undefined
}

export const fixed = new FixedAnswers<Topic>('merchants', { notes: terms, hearsElse: true, standIns: text => text.replace(STRANGER, '客人名'), alsoIn: deedsIn })

export function says(answers: Topic['answers'], instead?: Topic['instead']): Ability {
  const topic: Topic = fixed.add({ answers, instead, answer: asked => wayIn(asked.shop, (tellEach(asked, topic) ?? hear(asked, topic) ?? tell(asked, Object.keys(answers)[0], 0)!).text) })
  return { answer: topic.answer }
}

/** Wishes whose answers all stand in the questions' files. */
export const asWritten = <Wish extends string>(...wishes: Wish[]) => Object.fromEntries(wishes.map(wish => [wish, says(fixed.written(wish))])) as Record<Wish, Ability>

/** The answer that a question is most like, out of those that stand beside the one that is named. */
export const nearestBeside = (name: string, { store, shop, words }: Question): string => fixed.nearest(withPlaces(store, shop, words), fixed.topics.get(name)) ?? name

/** Which answer, by which ability, and how surely it was meant whatever else was heard. */
interface Told { name: string; text: string; by: Ability['answer']; sure: number }

/** What is surely asked for, whatever the sentence as a whole is like; none where it wants figures or a chat. */
export function tellFixed(asked: Question, heard?: Ability['answer']): Told | undefined {
  const topic = [...fixed.topics.values()].find(({ answer }) => answer === heard)
  const told = tellEach(asked, topic) ?? hear(asked, topic, SURE)
  return told && { ...told, text: wayIn(asked.shop, told.text) }
}

/** So sure it must be where nothing else speaks for it, and before they hear a yes. */
const SURE = 0.6

/** No figure answers these. */
const OUGHT = /要不要(?!钱)|该不该|值[得不]|(?<!还)能不能(?!看)|可不可以|适合|(?:我是|是(?:该|先)?[降涨做卖发送办搞请买开关停]|[砍撤停留]).*还是|也要|为[什啥]|怎么(?:还是?|老是?|都|这么|才|没人)/

function hear(asked: Question, topic?: Topic, least?: number): Told | undefined {
  const { store, shop, words } = asked
  return fixed.find(withPlaces(store, shop, words), topic, (name, sure) => tell(asked, name, sure), { least, mayWantElse: least === SURE && !OUGHT.test(words) })
}

export function tell(asked: Question, name: string, sure: number): Told | undefined {
  const { answers, instead, answer: by } = fixed.topics.get(name)!
  const other = instead?.(asked)
  if (other) return { name, text: other, by, sure }
  const telling = answers[name]
  const text = typeof telling === 'function' ? telling(asked) : filled(asked, telling)
  return text ? { name, text: limited(asked, text, fixed.notesFor(name)) ?? `${openingOf(asked, text, sure >= SURE && name !== Object.keys(answers)[0])}${text}`, by, sure } : undefined
}

/** What a question is about, as they call it. */
export const thingsIn = (question: string) => wordsIn(read(question).about.replaceAll(TAKEN, ' ')).filter(isNoun).join('')

/** "不发给别人" is no wish of its own. */
const NARROWS = /^(?:不|别|莫|只|但|以前|原来|平时|其[他它]|别人|老|新)/
const FOR_ALL = /[，,]((?:怎么|如何|咋|在哪里?)(?:弄|设|搞|办|调|改|设置)?)$/
/** "晚上十点以后不要响，白天声音小一点，怎么弄" asks the same of both. */
function wishesIn(words: string): string[] {
  const how = FOR_ALL.exec(words)
  const wishes = how ? words.slice(0, how.index).split(/[，,]/) : []
  return wishes.length === 2 && !NARROWS.test(wishes[1]) ? wishes.map(wish => `${wish}${how![1]}`) : questionsIn(words)
}

/** "怎么办次卡，卖了以后能退吗" asks twice: what the second doesn't name is that of the first. */
function tellEach(asked: Question, topic?: Topic): Told | undefined {
  const [first, ...more] = wishesIn(asked.words).map(question => asked.instead(question))
  const told = more.length ? [hear(first, topic, SURE), ...more.map(next => hear(next, topic, SURE) ?? hear(asked.instead(`${thingsIn(first.words)}${next.words}`), topic, SURE))] : []
  const [one] = told
  // The same twice is one question.
  const isOfOne = !FOR_ALL.test(asked.words) || told.every(next => next?.by === one?.by)
  return one && isOfOne && told.every((next, at) => next && !told.slice(0, at).some(before => before?.name === next.name)) ? { ...one, text: told.map(next => next!.text).join('\n') } : undefined
}

/** How the way to a page begins. */
const WAY = /^(?:在|打开|点|回到)/
const ORDER = /^(?:你|请)?(?:直接)?(?:帮我|替我|给我|把)(?!.{0,2}[看查算想])/
/** "能发红包吗" asks for nothing but the way. */
const PLAIN = 8

/** "要不要重做" asks for no leave. */
const MAY = /能|可以|可不可|行[吗么不]/

/** They open no page themselves, and say so to whoever tells them to. Whether something can be done is a yes only where this was written for just that. */
function openingOf({ words, said }: Question, text: string, isMeant: boolean): string {
  if (!WAY.test(text)) return ''
  if (said.wants.yesNo && MAY.test(words)) return isMeant ? '可以，' : words.length > PLAIN ? '能不能正好这样，我说不准。App里是这么做的：' : ''
  return ORDER.test(words) ? '这个要你自己来点：' : ''
}
