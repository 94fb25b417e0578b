/**
 * Answers that are told as they stand, each under one question that must get it.
 * They stand with the other ways to ask for them in `hearing/questions`; only what must be found out first is in the code, under the same question.
 * What a sentence is most like wins, wherever it stands.
 */
import { StartupError } from '../core/startup-error'
import { answersOf, type Lesson, type Listeners, type Written, writtenFor } from '../tools/hearing/lessons'
import { Listener } from '../tools/hearing/listener'

/** Whatever else people want: figures, a text, a chat. */
export const ELSE = ''

/** So much more likely is an answer of the topic that they were heard to speak of. */
const OF_TOPIC = 3
/** Less likely than this, the usual one is meant. */
const LEAST = 0.5

/** What may stand with an answer, and in braces in it; without `places` that is any question. The usual question of a wish in `recorded` the records answer. */
interface Known { notes: readonly string[]; places?: readonly string[]; recorded?: readonly string[] }

/** `hearsElse` has them learn what no fixed answer is for, too; the rest is as a `Listener` has it. */
interface Manner extends Known {
  hearsElse?: boolean
  standIns?: (text: string) => string
  alsoIn?: (text: string) => string[]
  /** Adds how an answer is asked for after something else was told. */
  next?: (lessons: Lesson[]) => Lesson[]
}

/** A topic holds what belongs together, the usual answer first. */
export class FixedAnswers<Topic extends { answers: object }> {
  /** By the questions that name their answers. */
  readonly topics = new Map<string, Topic>()
  readonly listener: Listener<string>
  private readonly files: Written[]

  constructor(whose: Listeners, { hearsElse, next, standIns, alsoIn, ...known }: Manner) {
    this.files = writtenFor(whose)
    const lessons = () => {
      const faults = faultsIn(this.files, this.topics, known)
      if (faults.length) throw new StartupError(`The answers for ${whose} don't fit together:\n${faults.join('\n')}`)
      const all = answersOf(whose).flatMap(lesson => this.topics.has(lesson.wish) ? lesson : hearsElse ? { ...lesson, wish: ELSE, least: 0 } : [])
      return next ? next(all) : all
    }
    this.listener = new Listener(whose, standIns, `${whose}-answers`, lessons, alsoIn)
  }

  add(topic: Topic): Topic {
    for (const question of Object.keys(topic.answers)) this.topics.set(question, topic)
    return topic
  }

  /** What the files tell under these wishes. */
  written(...wishes: string[]): Record<string, string> {
    const told = this.files.flatMap(({ name, wish: of, text }) => wishes.includes(of) && text ? [[name, text]] : [])
    if (!told.length) throw new StartupError(`No answer stands under "# ${wishes.join(', ')}" in the questions: write one below it, after "= ".`)
    return Object.fromEntries(told)
  }

  /** What is written with an answer, or with the usual one of its topic. */
  notesFor(name: string): Written['notes'] {
    const usual = Object.keys(this.topics.get(name)!.answers)[0]
    return [name, usual].map(of => this.files.find(({ name }) => name === of)!.notes).find(notes => Object.keys(notes).length) ?? {}
  }

  /** Those whose questions a text is most like, whatever they are about. */
  likeliest(text: string, most: number): string[] {
    return this.listener.hear(text).wishes.map(({ name }) => name).filter(name => name !== ELSE).slice(0, most)
  }

  /** Those that a text is like, the likeliest first, down to where something else is likelier. */
  likely(text: string, least: number) {
    const wishes = this.listener.hear(text).wishes.filter(({ sure }) => sure >= least)
    const other = wishes.findIndex(({ name }) => name === ELSE)
    return other < 0 ? wishes : wishes.slice(0, other)
  }

  /** Of one topic, if it is named. */
  nearest(text: string, topic?: Topic): string | undefined {
    return this.listener.hear(text).wishes.find(({ name }) => name !== ELSE && (!topic || this.topics.get(name) === topic))?.name
  }

  /** What `tell` makes of the likeliest answer that has something to say; nothing where something else is likelier still. */
  find<Told>(text: string, topic: Topic | undefined, tell: (name: string, sure: number) => Told | undefined, least = LEAST): Told | undefined {
    const weigh = ({ name, sure }: { name: string; sure: number }) => sure * (topic && this.topics.get(name) === topic ? OF_TOPIC : 1)
    const likely = this.listener.hear(text).wishes.filter(one => weigh(one) >= least).sort((a, b) => weigh(b) - weigh(a))
    for (const { name, sure } of likely) {
      const told = name === ELSE ? undefined : tell(name, sure)
      if (told || name === ELSE) return told
    }
    return undefined
  }
}

/** Each question that names an answer has one, in its file or in the code. What doesn't fit is said to whoever wrote it. */
export function faultsIn(files: Written[], topics: ReadonlyMap<string, { answers: object }>, known: Known): string[] {
  const names = files.map(({ name }) => name)
  const isTold = new Set(files.filter(({ text, wish }) => text && !known.recorded?.includes(wish)).map(({ wish }) => wish))
  return [
    ...files.flatMap(({ name, wish, isUsual, text, notes }, at) => {
      const told = (topics.get(name)?.answers as Record<string, unknown> | undefined)?.[name]
      return [
        names.indexOf(name) < at && `“${name}” names two answers in the questions.`,
        !text && !told && (!isUsual || isTold.has(wish)) && `“${name}” has no answer: write it below its "#", after "= ".`,
        text && !told && `“${name}” has an answer that nobody tells: the code doesn't name the wish "# ${wish}".`,
        text && told && told !== text && `“${name}” has two answers: one in the questions and one in the code.`,
        ...Object.keys(notes).filter(note => !known.notes.includes(note)).map(note => `“${name}” has a note that nobody knows: "=${note}".`),
        ...Array.from(text?.matchAll(/\{(.+?)\}/g) ?? [], ([, place]) => !(known.places?.includes(place) ?? true) && `“${name}” has a place that nobody fills: {${place}}.`),
      ].filter(fault => typeof fault === 'string')
    }),
    ...[...topics.keys()].filter(name => !names.includes(name)).map(name => `“${name}” has an answer in the code, and stands nowhere in the questions: add it after "## ", with other ways to ask it.`),
  ]
}
