/**
 * Answers that are told as they stand, each under one question that must get it.
 * How else people ask for it stands in `hearing/questions` under the same question: what a sentence is most like wins, wherever it stands in the code.
 */
import { answersOf, type Listeners } from '../tools/hearing/lessons'
import { Listener } from '../tools/hearing/listener'

/** Whatever else people want: figures, a text, a chat. */
const ELSE = ''

/** So much more likely is an answer of the topic that they were heard to speak of. */
const OF_TOPIC = 3
/** Less likely than this, the usual one is meant. */
const LEAST = 0.5

/** A topic holds what belongs together, the usual answer first. */
export class FixedAnswers<Topic extends { answers: object }> {
  /** By the questions that name their answers. */
  readonly topics = new Map<string, Topic>()
  readonly listener: Listener<string>

  /** `hearsElse` has them learn what no fixed answer is for, too; the rest is as a `Listener` has it. */
  constructor(whose: Listeners, hearsElse = false, standIns?: (text: string) => string, alsoIn?: (text: string) => string[]) {
    const lessons = () => answersOf(whose).flatMap(lesson => this.topics.has(lesson.wish) ? lesson : hearsElse ? { ...lesson, wish: ELSE, least: 0 } : [])
    this.listener = new Listener(whose, standIns, `${whose}-answers`, lessons, alsoIn)
  }

  add(topic: Topic): Topic {
    for (const question of Object.keys(topic.answers)) this.topics.set(question, topic)
    return topic
  }

  /** Those whose questions a text is most like, whatever they are about. */
  likeliest(text: string, most: number): string[] {
    return this.listener.hear(text).wishes.map(({ name }) => name).filter(name => name !== ELSE).slice(0, most)
  }

  /** Of one topic, if it is named. */
  nearest(text: string, topic?: Topic): string | undefined {
    return this.listener.hear(text).wishes.find(({ name }) => name !== ELSE && (!topic || this.topics.get(name) === topic))?.name
  }

  /** What `tell` makes of the likeliest answer that has something to say; nothing where something else is likelier still. */
  find<Told>(text: string, topic: Topic | undefined, tell: (name: string, sure: number) => Told | undefined, { least = LEAST, mayWantElse = false } = {}): Told | undefined {
    const { wishes } = this.listener.hear(text)
    const rest = mayWantElse ? 1 : 1 - (wishes.find(({ name }) => name === ELSE)?.sure ?? 0)
    const likely = wishes.filter(({ name }) => mayWantElse || name !== ELSE)
      .map(({ name, sure }) => ({ name, sure: sure / rest, weight: sure / rest * (topic && this.topics.get(name) === topic ? OF_TOPIC : 1) }))
      .filter(({ weight }) => weight >= least).sort((a, b) => b.weight - a.weight)
    for (const { name, sure } of likely) {
      const told = name === ELSE ? undefined : tell(name, sure)
      if (told || name === ELSE) return told
    }
    return undefined
  }
}
