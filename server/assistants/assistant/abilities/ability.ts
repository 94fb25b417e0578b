/** What the assistant can do besides looking for things. Its answers stand in `hearing/questions/residents`, under the name of the ability; here is only what must be found out first. */
import { operator } from '../../../../src/legal/operator'
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Danger } from '../../../tools/hearing/danger'
import { type Lesson, lessonsOf } from '../../../tools/hearing/lessons'
import { ELSE, FixedAnswers } from '../../fixed-answers'
import type { Asker } from '../asker'
import { kinds } from '../own/asked'
import { fromRecords } from '../own/records'
import { onShop, review } from '../own/trouble'
import { onOrder } from '../own/waiting'
import type { Answer } from '../reply'
import { callsHelp } from '../tell/suggestions'
import { buttonsIn, withoutButtons } from './buttons'
import type { Ability, Question, Telling } from './telling'

/** What a written answer ends with in braces is looked up: "没做好的，让店家免费返工。{那家店}" goes on with how to reach that shop. */
const endings: Record<string, (text: string) => Telling> = { 那张订单: onOrder, 那家店: onShop, 去评价: review, ...Object.fromEntries(kinds.map(kind => [kind, () => fromRecords(kind)])) }

/** Whom to write to, and whose the app is. */
const ofOperator = { 平台邮箱: operator.email, 平台公司: operator.company }

interface Topic { answers: Record<string, string | Telling> }
export const fixed = new FixedAnswers<Topic>('residents', { hearsElse: true, next: withNext, notes: ['buttons'], places: [...Object.keys(endings), ...Object.keys(ofOperator)] })

/** So sure it must be. */
const SURE = 0.5

/** Which of their records tells it. */
const kindTold = (name: string) => kinds.find(kind => fixed.topics.get(name)?.answers[name] === `{${kind}}`)

/** Each is also asked after something else was told, and often of that, in few words: "我的零钱 用完了没". By themselves these say nothing. */
function withNext(lessons: Lesson[]): Lesson[] {
  const next = lessonsOf('residents-own')
  const all = [...kinds, ...lessons.flatMap(({ wish }) => wish !== ELSE && !kindTold(wish) ? wish : [])]
  return [...lessons.map(lesson => {
    const own = kindTold(lesson.wish)
    const few = own ? next.find(({ wish }) => wish === own)!.questions : []
    // What belongs together is mostly asked one after the other.
    const topic = own ? [own] : Object.keys(fixed.topics.get(lesson.wish)?.answers ?? {}).map(name => kindTold(name) ?? name)
    const befores = own ? [[own]] : [topic, kinds, all].filter(({ length }) => length)
    const asked = [...few, ...few, ...few, ...lesson.questions].map((question, at) => {
      const before = befores[at % befores.length]
      return `${before[Math.floor(at / befores.length) % before.length]} ${question}`
    })
    return { ...lesson, questions: [...lesson.questions, ...asked] }
  }), {
    wish: ELSE, words: [], frames: [],
    questions: next.flatMap(({ wish, questions }) => wish === 'else' ? kinds.flatMap(own => questions.map(question => `${own} ${question}`)) : questions.filter(question => !question.includes('我'))),
  }]
}

/** Which answer they want, where something was told before: "用完了没" after their pocket money. */
export function answerAsked(text: string, last?: string): string | undefined {
  const [alone] = fixed.listener.hear(text).wishes
  // What was taught as it stands needs no guessing.
  const [{ name, sure }] = last && (alone.sure < 1 || alone.name === ELSE) ? fixed.listener.hear(`${last} ${text}`).wishes : [alone]
  return sure >= SURE && fixed.topics.has(name) && (last || kindTold(name)) ? name : undefined
}

export function says(answers: Topic['answers']): Ability {
  const topic = fixed.add({ answers })
  return { answer: (asker, question) => tell(topic, asker, question) }
}

/** Abilities whose answers are all written. */
export const asWritten = <Wish extends string>(...wishes: Wish[]) => Object.fromEntries(wishes.map(wish => [wish, says(fixed.written(wish))])) as Record<Wish, Ability>

function tellWritten(written: string, asker: Asker, question: Question): Answer | undefined {
  const text = Object.entries(ofOperator).reduce((told, [place, words]) => told.replaceAll(`{${place}}`, words), withoutButtons(written))
  const [, words, ending] = /^(.*)\{(.+)\}$/s.exec(text) ?? []
  return ending ? endings[ending](words)(asker, question) : { text, suggestions: buttonsIn(written) }
}

/** Numbers that an answer names are called with a tap; "120元" is none. */
const DIALLED = /(?<![\d.¥])(?:1(?:10|19|20|22)|12\d{3}|9\d{4})(?!\.?\d|\s?[元块米克毫公斤个只单笔次分秒天张份件平多%])/g
export const dials = (text: string) => [...new Set(text.match(DIALLED))].map((phone): ChatSuggestion => ({ text: `打 ${phone}`, action: 'call_service', params: { phone }, display_type: 2 }))

/** The answer to one of the questions that name them. */
export function tellOne(name: string, asker: Asker, question: Question): Answer | undefined {
  const telling = fixed.topics.get(name)!.answers[name]
  const answer = typeof telling === 'string' ? tellWritten(telling, asker, question) : telling(asker, question)
  if (!answer) return undefined
  const suggestions = [...answer.suggestions, ...dials(answer.text), ...buttonsIn(fixed.notesFor(name).buttons ?? '')]
  return { about: name, ...answer, suggestions: suggestions.filter(({ text }, at) => suggestions.findIndex(other => other.text === text) === at) }
}

function tell(topic: Topic, asker: Asker, question: Question): Answer {
  const one = (name: string) => tellOne(name, asker, question)
  // "刚才付的钱小票在哪" sounds like their spending, which holds none: how one gets a receipt is written.
  const find = (name: string) => {
    const told = one(name)
    return told?.isMissing && fixed.topics.get(name) !== topic ? undefined : told
  }
  const told = fixed.find(question.text, topic, find) ?? one(Object.keys(topic.answers)[0])
  if (!told) throw new Error(`Nothing is said to ${question.text}`)
  return told
}

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => callsHelp(whom, phone)) })
